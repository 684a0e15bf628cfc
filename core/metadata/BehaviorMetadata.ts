import type { BoundObject } from '../binding/BoundObject';
import { VectorString } from '../binding/collections';
import type { Behavior } from '../model/behaviors/Behavior';
import type { BehaviorsSharedData } from '../model/behaviors/BehaviorsSharedData';
import type { ContentImplementation } from '../model/behaviors/JsContentImplementation';
import { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import { SerializerElement } from '../serialization/SerializerElement';
import { TypeMetadata } from './TypeMetadata';

/** What a module declares a behavior type with: plain ones have no properties. */
export type BehaviorTemplate = Behavior | (BoundObject & ContentImplementation);
export type SharedDataTemplate = BehaviorsSharedData | (BoundObject & ContentImplementation);

/** A type of behavior. */
export class BehaviorMetadata extends TypeMetadata {
  protected override readonly ownParametersCount = 2;
  defaultName = '';
  group = '';
  /** Which objects can have it; all when empty. */
  objectType = '';
  private relevantForChildObjects = true;
  /** Files that go with the game but aren't scripts to load, with their extension. */
  readonly requiredFiles: string[] = [];

  constructor(
    namespace: string,
    readonly behavior: BehaviorTemplate,
    readonly sharedData: SharedDataTemplate,
  ) {
    super(namespace);
  }

  /** What the behavior was declared with. */
  get(): BehaviorTemplate {
    return this.behavior;
  }
  getSharedDataInstance(): SharedDataTemplate {
    return this.sharedData;
  }
  get implementation(): ContentImplementation | undefined {
    return 'propertiesOf' in this.behavior ? this.behavior : undefined;
  }
  get sharedImplementation(): ContentImplementation | undefined {
    return 'propertiesOf' in this.sharedData ? this.sharedData : undefined;
  }
  /** With their default values, like the shared ones. */
  getProperties(): MapStringPropertyDescriptor {
    return defaultProperties(this.implementation);
  }
  getSharedProperties(): MapStringPropertyDescriptor {
    return defaultProperties(this.sharedImplementation);
  }
  /** The behaviors that an object must have for this one to work. */
  getRequiredBehaviorTypes(): VectorString {
    const types = new VectorString();
    for (const { type, extraInfo } of this.getProperties().items.values())
      if (type.toLowerCase() === 'behavior' && extraInfo.items[0]) types.push_back(extraInfo.items[0]);
    return types;
  }

  /** What a new behavior of the type is called. */
  getDefaultName(): string {
    return this.localize(this.defaultName);
  }
  getGroup(): string {
    return this.group;
  }
  getObjectType(): string {
    return this.objectType;
  }
  setObjectType(type: string): this {
    this.objectType = type;
    return this;
  }
  isRelevantForChildObjects(): boolean {
    return this.relevantForChildObjects;
  }
  markAsIrrelevantForChildObjects(): this {
    this.relevantForChildObjects = false;
    return this;
  }
  addRequiredFile(path: string): this {
    this.requiredFiles.push(path);
    return this;
  }
}

function defaultProperties(implementation?: ContentImplementation): MapStringPropertyDescriptor {
  if (!implementation) return new MapStringPropertyDescriptor();
  const content = new SerializerElement();
  implementation.fillContent(content);
  return implementation.propertiesOf(content);
}
