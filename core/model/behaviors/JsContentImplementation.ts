import { BoundObject } from '../../binding/BoundObject';
import { callPage } from '../../binding/memory';
import type { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import type { SerializerElement } from '../../serialization/SerializerElement';

/** What a behavior type does with the content that each of its behaviors, or each scene, keeps for it. */
export interface ContentImplementation {
  propertiesOf(content: SerializerElement): MapStringPropertyDescriptor;
  /** False when the value is refused. */
  changeProperty(content: SerializerElement, name: string, value: string): boolean;
  fillContent(content: SerializerElement): void;
}

/**
 * A behavior type written in a script: its author assigns the three functions to the object. A missing one is thrown as
 * a plain string, which modules show as is.
 */
export abstract class JsContentImplementation extends BoundObject implements ContentImplementation {
  declare getProperties?: (content: SerializerElement) => MapStringPropertyDescriptor;
  declare updateProperty?: (content: SerializerElement, name: string, value: string) => unknown;
  declare initializeContent?: (content: SerializerElement) => void;

  protected abstract get className(): string;

  propertiesOf(content: SerializerElement): MapStringPropertyDescriptor {
    const { getProperties } = this;
    if (!getProperties) throw this.notDefined('getProperties');
    const properties = callPage(() => getProperties.call(this, content));
    if (!properties) throw `getProperties returned nothing in a vn::${this.className}.`;
    return properties;
  }
  changeProperty(content: SerializerElement, name: string, value: string): boolean {
    const { updateProperty } = this;
    if (!updateProperty) throw this.notDefined('updateProperty');
    return Boolean(callPage(() => updateProperty.call(this, content, name, value)));
  }
  fillContent(content: SerializerElement): void {
    const { initializeContent } = this;
    if (!initializeContent) throw this.notDefined('initializeContent');
    callPage(() => initializeContent.call(this, content));
  }
  private notDefined(member: string): string {
    return `${member} is not defined on a ${this.className}.`;
  }

  /** A copy with the same functions. */
  clone(): this {
    const copy = new (this.constructor as new () => this)();
    const { getProperties, updateProperty, initializeContent } = this;
    return Object.assign(copy, { getProperties, updateProperty, initializeContent });
  }
}
