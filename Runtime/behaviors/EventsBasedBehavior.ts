import type { BehaviorContent, BehaviorData, CustomBehaviorTypeData } from '@core/tables/savedFormat';
import {
  getChangedValues,
  type PropertyValue,
  type PropertyValues,
  readProperties,
} from '../objects/custom/properties';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { perScene } from '../scene/perScene';
import { RuntimeBehavior } from './RuntimeBehavior';

/** The base class of the code generated for a custom behavior. Its functions are methods of that class. */
export class EventsBasedBehavior extends RuntimeBehavior {
  static override readonly changesOwner = true;
  static override readonly notSaved = ['behaviorType', 'content', 'initialSharedProperties'];

  private behaviorType: CustomBehaviorTypeData | undefined;
  /** The values that its object or its instance has for its properties. */
  private content: BehaviorContent | undefined;
  private readonly properties: PropertyValues;
  /** Null until they are used. */
  private initialSharedProperties: PropertyValues | null = null;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.behaviorType = this.findType();
    this.content = data.content;
    this.properties = this.readInitialProperties();
  }
  private readInitialProperties(): PropertyValues {
    return readProperties(this.behaviorType?.propertyDescriptors, this.content);
  }
  /** Not only its own values may have changed, but also the defaults of its type. */
  override followReload(content: BehaviorContent | undefined): void {
    const old = this.readInitialProperties();
    this.behaviorType = this.findType();
    this.content = content;
    Object.assign(this.properties, getChangedValues(old, this.readInitialProperties()));
    this.initialSharedProperties = null;
  }
  private findType(): CustomBehaviorTypeData | undefined {
    const [extension = '', behavior] = this.type.split('::');
    const types = this.owner.getGame().findExtension(extension)?.eventsBasedBehaviors;
    return types?.find(({ name }) => name === behavior);
  }

  getProperty(name: string): PropertyValue {
    // The game may have got some since it was saved.
    return this.properties[name] ?? this.readInitialProperties()[name] ?? 0;
  }
  setProperty(name: string, value: PropertyValue): void {
    this.properties[name] = value;
  }

  /** All behaviors of the same name share these on the scene. */
  getSharedProperty(name: string): PropertyValue {
    return getChangedSharedProperties(this)[name] ?? this.getInitialSharedProperties()[name] ?? 0;
  }
  setSharedProperty(name: string, value: PropertyValue): void {
    getChangedSharedProperties(this)[name] = value;
  }
  private getInitialSharedProperties(): PropertyValues {
    this.initialSharedProperties ??= readProperties(
      this.behaviorType?.sharedPropertyDescriptors,
      this.getScene().getBehaviorSharedData(this.name)?.content,
    );
    return this.initialSharedProperties;
  }
}

/** Those that events have set, by the names of the behaviors. */
const getSharedPropertiesByName = perScene(
  () => ({ values: new Map<string, PropertyValues>() }),
  'shared properties',
);
function getChangedSharedProperties(behavior: EventsBasedBehavior): PropertyValues {
  const { values } = getSharedPropertiesByName(behavior.getScene());
  let changed = values.get(behavior.name);
  if (!changed) {
    changed = Object.create(null) as PropertyValues;
    values.set(behavior.name, changed);
  }
  return changed;
}
