import { type JsonRecord, readBoolean } from '../../serialization/json';
import { SerializerElement } from '../../serialization/SerializerElement';
import { findBehaviorImplementation } from '../types';
import { BehaviorContent } from './BehaviorContent';
import type { ContentImplementation } from './JsContentImplementation';

/**
 * A behavior of an object. An instance can hold overrides of the same names: they only have the values that differ from
 * the object's.
 */
export class Behavior extends BehaviorContent {
  static override readonly trackedName = 'Behavior';

  /** Whether it is a default behavior of the object's type, which isn't stored with the object. */
  isDefault = false;
  synchronizedOverNetwork = true;

  isDefaultBehavior(): boolean {
    return this.isDefault;
  }
  isSynchronizedOverNetwork(): boolean {
    return this.synchronizedOverNetwork;
  }
  setSynchronizedOverNetwork(isSynchronized: boolean): void {
    this.synchronizedOverNetwork = isSynchronized;
  }

  protected findImplementation(): ContentImplementation | undefined {
    return findBehaviorImplementation(this.type, this.project);
  }

  // --- Instance overrides

  hasPropertyValue(name: string): boolean {
    return this.findKeysOf(name).some((key) => this.content.hasChild(key));
  }
  removeProperty(name: string): void {
    for (const key of this.findKeysOf(name)) this.content.removeChild(key);
  }
  /** Only the behavior's type knows where the content stores a property: changing it reveals the location. */
  private findKeysOf(name: string): string[] {
    const implementation = this.findImplementation();
    if (!implementation) return [name];
    const content = new SerializerElement();
    implementation.fillContent(content);
    const value = implementation.propertiesOf(content).items.get(name)?.value;
    const changed = new SerializerElement();
    if (value === undefined || !implementation.changeProperty(changed, name, value)) return [name];
    return changed.getChildrenNames();
  }

  override save(): JsonRecord {
    const data = super.save();
    if (!this.synchronizedOverNetwork) data['synchronizedOverNetwork'] = false;
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.synchronizedOverNetwork = readBoolean(data, 'synchronizedOverNetwork', true);
  }
}
