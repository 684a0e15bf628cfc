/*
 * Type lookups for the model: object and behavior types are declared by the platform's extensions, or by the project's
 * events-based ones.
 */
import type { BehaviorMetadata } from '../metadata/BehaviorMetadata';
import { laterParts } from '../metadata/laterParts';
import { MetadataProvider } from '../metadata/MetadataProvider';
import type { Project } from '../project/Project';
import type { ContentImplementation } from './behaviors/JsContentImplementation';
import { PropertiesImplementation } from './behaviors/PropertiesImplementation';

const metadataOf = (type: string): BehaviorMetadata =>
  MetadataProvider.getBehaviorMetadata(laterParts.getPlatform(), type);

export function findBehaviorImplementation(
  type: string,
  project?: Project,
): ContentImplementation | undefined {
  const behavior = project?.findEventsBasedBehavior(type);
  return behavior ? new PropertiesImplementation(behavior.properties) : metadataOf(type).implementation;
}

export function findSharedDataImplementation(
  type: string,
  project?: Project,
): ContentImplementation | undefined {
  const behavior = project?.findEventsBasedBehavior(type);
  return behavior
    ? new PropertiesImplementation(behavior.sharedProperties)
    : metadataOf(type).sharedImplementation;
}

/** The behaviors that come with a type of object, and what they are called there. */
export function defaultBehaviorsOf(objectType: string): { type: string; name: string }[] {
  const { defaultBehaviors } = MetadataProvider.getObjectMetadata(laterParts.getPlatform(), objectType);
  return defaultBehaviors.map((type) => ({
    type,
    name: metadataOf(type).defaultName || (type.split('::')[1] ?? type),
  }));
}
