/** Adds to the property tables what one property does to the others. */
import type { CoreLibrary } from '@core/initialize';
import { readVertices } from '@core/tables/physicsShape2D';
import { withPropertyTable } from '@core/tables/propertyTable';
import type { Translate } from '../../JsExtension';
import { bodyProperties, worldProperties } from '../internal/bodyProperties';

function parseVertices(text: string) {
  try {
    return readVertices(JSON.parse(text));
  } catch {
    return null;
  }
}

export function makeBodyImplementation(vn: CoreLibrary, translate: Translate) {
  const implementation = withPropertyTable(new vn.BehaviorJsImplementation(), vn, bodyProperties, translate);
  const table = implementation.clone();

  implementation.initializeContent = (content) => {
    for (const { name, value } of bodyProperties)
      content.getOrCreateChild(name).setPlain(name === 'vertices' ? [] : value);
  };

  implementation.updateProperty = (content, name, text) => {
    if (name !== 'vertices') return table.changeProperty(content, name, text);
    const vertices = parseVertices(text);
    if (vertices) content.getOrCreateChild(name).setPlain(vertices.map((vertex) => ({ ...vertex })));
    return !!vertices;
  };

  implementation.getProperties = (content) => {
    const properties = table.propertiesOf(content);
    const shape = properties.get('shape').getValue();
    const [first, second] = [properties.get('shapeDimensionA'), properties.get('shapeDimensionB')];
    first.setHidden(shape === 'Polygon');
    second.setHidden(shape === 'Polygon' || shape === 'Circle');
    if (shape === 'Circle') first.setLabel(translate('Radius'));
    if (shape === 'Edge') {
      first.setLabel(translate('Length'));
      second.setLabel(translate('Angle')).setMeasurementUnit(vn.MeasurementUnit.getDegreeAngle());
    }
    properties.get('polygonOrigin').setHidden(shape !== 'Polygon');
    const vertices = content.hasChild('vertices')
      ? readVertices(content.getChild('vertices').toPlain())
      : null;
    properties
      .get('vertices')
      .setValue(JSON.stringify(vertices ?? []))
      .setHidden(true);
    return properties;
  };
  return implementation;
}

const axisScales = ['scaleX', 'scaleY'];

export function makeWorldImplementation(vn: CoreLibrary) {
  const shown = worldProperties.filter(({ name }) => !axisScales.includes(name));
  const implementation = withPropertyTable(new vn.BehaviorSharedDataJsImplementation(), vn, shown);
  const table = implementation.clone();

  implementation.initializeContent = (content) => {
    for (const { name, value } of worldProperties) content.getOrCreateChild(name).setValue(value);
  };

  implementation.updateProperty = (content, name, text) => {
    if (!table.changeProperty(content, name, text)) return false;
    if (name === 'worldScale')
      for (const axis of axisScales)
        content.getOrCreateChild(axis).setValue(content.getChild(name).getDoubleValue());
    return true;
  };

  implementation.getProperties = (content) => {
    if (!content.hasChild('worldScale') && axisScales.every((axis) => content.hasChild(axis))) {
      const area = content.getChild('scaleX').getDoubleValue() * content.getChild('scaleY').getDoubleValue();
      content.addChild('worldScale').setValue(Math.sqrt(Math.abs(area)));
    }
    return table.propertiesOf(content);
  };
  return implementation;
}
