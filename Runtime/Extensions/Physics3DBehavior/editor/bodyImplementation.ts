import type { CoreLibrary } from '@core/initialize';
import { withPropertyTable } from '@core/tables/propertyTable';
import type { Translate } from '../../JsExtension';
import { bodyProperties } from '../internal/bodyProperties';

/** Has no value of its own: it shows the upper four bits of `layers`. */
const movingLayers = 'layersIfDynamicOrKinematic';

/** The properties that only some shapes have. */
const shapesByProperty: Record<string, readonly string[]> = {
  meshShapeResourceName: ['Mesh'],
  shapeOrientation: ['Capsule', 'Cylinder'],
  shapeDimensionA: ['Box', 'Capsule', 'Sphere', 'Cylinder'],
  shapeDimensionB: ['Box', 'Capsule', 'Cylinder'],
  shapeDimensionC: ['Box'],
};

/** Adds to the property table what one property does to the others. */
export function makeBodyImplementation(vn: CoreLibrary, translate: Translate) {
  const implementation = withPropertyTable(new vn.BehaviorJsImplementation(), vn, bodyProperties, translate);
  const table = implementation.clone();

  implementation.initializeContent = (content) => {
    for (const { name, value } of bodyProperties)
      if (name !== movingLayers) content.getOrCreateChild(name).setValue(value);
  };

  implementation.updateProperty = (content, name, text) => {
    if (!table.changeProperty(content, name === movingLayers ? 'layers' : name, text)) return false;
    const read = (child: string) =>
      content.hasChild(child) ? content.getChild(child).getStringValue().toLowerCase() : '';
    // A mesh has no volume, and so no mass: the property that was just chosen wins.
    if (read('shape') === 'mesh' && read('bodyType') !== 'static') {
      if (name === 'shape') table.changeProperty(content, 'bodyType', 'Static');
      if (name === 'bodyType') table.changeProperty(content, 'shape', 'Box');
    }
    return true;
  };

  implementation.getProperties = (content) => {
    const properties = table.propertiesOf(content);
    const shape = properties.get('shape').getValue();
    for (const [name, shapes] of Object.entries(shapesByProperty))
      properties.get(name).setHidden(!shapes.includes(shape));
    if (shape !== 'Box') {
      properties.get('shapeDimensionA').setLabel(translate('Radius'));
      properties.get('shapeDimensionB').setLabel(translate('Depth'));
    }
    properties.get(movingLayers).setValue(properties.get('layers').getValue());
    return properties;
  };
  return implementation;
}
