import type { BehaviorContent, BehaviorData, CustomBehaviorTypeData } from '@core/tables/savedFormat';
import { type PropertyValue, type PropertyValues, readProperties } from '../objects/custom/properties';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { perScene } from '../scene/perScene';
import { RuntimeBehavior } from './RuntimeBehavior';

/** The base class of the code generated for a custom behavior. Its functions are methods of that class. */
export class EventsBasedBehavior extends RuntimeBehavior {
  static override readonly changesOwner = true;

  private readonly properties: PropertyValues;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.properties = readProperties(this.findType()?.propertyDescriptors, data.content);
  }
  override onHotReloading(changed: BehaviorContent): void {
    Object.assign(this.properties, changed);
  }
  private findType(): CustomBehaviorTypeData | undefined {
    const [extension = '', behavior] = this.type.split('::');
    const types = this.owner.getGame().findExtension(extension)?.eventsBasedBehaviors;
    return types?.find(({ name }) => name === behavior);
  }

  getProperty(name: string): PropertyValue {
    // The editor may have added some since the game started.
    return this.properties[name] ?? readProperties(this.findType()?.propertyDescriptors)[name] ?? 0;
  }
  setProperty(name: string, value: PropertyValue): void {
    this.properties[name] = value;
  }

  /** The values that all behaviors of the same name share on the scene. */
  private getSharedProperties(): PropertyValues {
    const scene = this.getScene();
    const ofScene = getSharedPropertiesByName(scene).values;
    const known = ofScene.get(this.name);
    if (known) return known;
    const { content } = scene.getBehaviorSharedData(this.name) ?? {};
    const made = readProperties(this.findType()?.sharedPropertyDescriptors, content);
    ofScene.set(this.name, made);
    return made;
  }
  getSharedProperty(name: string): PropertyValue {
    return this.getSharedProperties()[name] ?? 0;
  }
  setSharedProperty(name: string, value: PropertyValue): void {
    this.getSharedProperties()[name] = value;
  }
}

const getSharedPropertiesByName = perScene(
  () => ({ values: new Map<string, PropertyValues>() }),
  'shared properties',
);
