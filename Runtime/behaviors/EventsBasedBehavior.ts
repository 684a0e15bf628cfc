import type { BehaviorContent, BehaviorData, CustomBehaviorTypeData } from '@core/tables/savedFormat';
import { type PropertyValue, type PropertyValues, readProperties } from '../objects/custom/properties';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { perScene } from '../scene/perScene';
import { RuntimeBehavior } from './RuntimeBehavior';

/** The base class of the code generated for a custom behavior. Its functions are methods of that class. */
export class EventsBasedBehavior extends RuntimeBehavior {
  static override readonly changesOwner = true;
  static override readonly notSaved = ['defaults'];

  /** Those that the object or its instance has, and those that events have set. */
  private readonly properties: PropertyValues;
  private defaults: PropertyValues;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.properties = { ...(data.content as PropertyValues) };
    this.defaults = this.readDefaults();
  }
  private readDefaults(): PropertyValues {
    return readProperties(this.findType()?.propertyDescriptors);
  }
  override followReload(): void {
    this.defaults = this.readDefaults();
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
    return this.properties[name] ?? this.defaults[name] ?? 0;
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
