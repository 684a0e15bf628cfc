import type { BehaviorData } from '../data';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { RuntimeBehavior } from './RuntimeBehavior';

type PropertyValue = string | number | boolean;

/** What the code generated for a custom behavior extends. Its functions are methods of that class. */
export class EventsBasedBehavior extends RuntimeBehavior {
  private readonly properties: Record<string, PropertyValue>;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.properties = { ...(data.content as Record<string, PropertyValue>) };
  }
  override onHotReloading(data: BehaviorData): void {
    Object.assign(this.properties, data.content);
  }

  getProperty(name: string): PropertyValue {
    return this.properties[name] ?? 0;
  }
  setProperty(name: string, value: PropertyValue): void {
    this.properties[name] = value;
  }
  /** The values that all behaviors of the same name share on the scene. */
  private getSharedProperties(): Record<string, PropertyValue> {
    const scene = this.getScene();
    let shared = sharedProperties.get(scene)?.get(this.name);
    if (!shared) {
      shared = { ...(scene.getBehaviorSharedData(this.name)?.content as Record<string, PropertyValue>) };
      const ofScene = sharedProperties.get(scene) ?? new Map();
      sharedProperties.set(scene, ofScene.set(this.name, shared));
    }
    return shared;
  }
  getSharedProperty(name: string): PropertyValue {
    return this.getSharedProperties()[name] ?? 0;
  }
  setSharedProperty(name: string, value: PropertyValue): void {
    this.getSharedProperties()[name] = value;
  }
}

const sharedProperties = new WeakMap<object, Map<string, Record<string, PropertyValue>>>();
