import { BoundObject } from '../../binding/BoundObject';
import { MapStringPropertyDescriptor } from '../../events/properties/MapStringPropertyDescriptor';
import type { PropertiesContainer } from '../../events/properties/PropertiesContainer';
import type { SerializerElement } from '../../serialization/SerializerElement';
import type { ContentImplementation } from './JsContentImplementation';

/**
 * Keeps the values of properties that people declared in an extension of their own: each under its name, as
 * a number, a boolean or a text. A value that isn't there is the declared one.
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
  changeProperty(content: SerializerElement, name: string, value: string): boolean {
    const declared = this.declared.properties.find((property) => property.name === name);
    if (!declared) return false;
    content.getOrCreateChild(name).setValue(typedValue(declared.type, value));
    return true;
  }
  fillContent(content: SerializerElement): void {
    for (const { name, type, value } of this.declared.properties)
      content.getOrCreateChild(name).setValue(typedValue(type, value));
  }
}

function typedValue(type: string, value: string): string | number | boolean {
  if (type.toLowerCase() === 'number') return Number.parseFloat(value) || 0;
  if (type.toLowerCase() === 'boolean') return value === 'true' || value === '1';
  return value;
}
