import { BoundObject } from '../../binding/BoundObject';
import type { PropertiesContainer } from '../../events/properties/PropertiesContainer';
import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import type { SerializerElement } from '../../serialization/SerializerElement';
import { readPropertyText } from '../../tables/propertyValues';
import type { ContentImplementation } from './JsContentImplementation';

/**
 * Keeps the values of properties that users declared in an extension of their own: each under its name, as a number, a
 * boolean or a string. A missing value defaults to the declared one.
 */
export class PropertiesImplementation extends BoundObject implements ContentImplementation {
  constructor(private readonly declared: PropertiesContainer) {
    super();
  }

  propertiesOf(content: SerializerElement): MapStringPropertyDescriptor {
    const map = new MapStringPropertyDescriptor();
    for (const declared of this.declared.properties) {
      const { name, value } = declared;
      const own = content.hasChild(name) ? content.getChild(name).getStringValue() : value;
      map.set(name, declared.withValue(own));
    }
    return map;
  }
  changeProperty(content: SerializerElement, name: string, text: string): boolean {
    const declared = this.declared.properties.find((property) => property.name === name);
    const value = declared && readPropertyText(declared.type, text);
    if (value === undefined) return false;
    content.getOrCreateChild(name).setValue(value);
    return true;
  }

  fillContent(content: SerializerElement): void {
    for (const { name, type, value } of this.declared.properties)
      content.getOrCreateChild(name).setValue(readPropertyText(type, value) ?? 0);
  }
}
