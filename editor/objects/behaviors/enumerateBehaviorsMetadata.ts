import type {
  BehaviorMetadata,
  EventsFunctionsExtension,
  Platform,
  PlatformExtension,
  Project,
} from '@core/library';
import { isDeprecatedSinceProjectCreation } from '@editor/project/isDeprecatedSinceProjectCreation';
import { mapVector } from '@editor/project/mapFor';

export interface EnumeratedBehaviorMetadata {
  extension: PlatformExtension;
  behaviorMetadata: BehaviorMetadata;
  type: string;
  defaultName: string;
  fullName: string;
  description: string;
  previewIconUrl: string;
  /** The only type of object that can have it; empty for any. */
  objectType: string;
  category: string;
  tags: string[];
}

export const getBehaviorMetadata = (type: string): BehaviorMetadata =>
  vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), type);

/** Private behaviors are only listed inside their own extension. */
export const enumerateBehaviorsMetadata = (
  platform: Platform,
  project: Project,
  editedExtension: EventsFunctionsExtension | null,
): EnumeratedBehaviorMetadata[] =>
  mapVector(platform.getAllPlatformExtensions(), (extension) => extension)
    .filter((extension) => !isDeprecatedSinceProjectCreation(project, extension))
    .flatMap((extension) =>
      extension
        .getBehaviorsTypes()
        .toJSArray()
        .map((type) => {
          const behaviorMetadata = extension.getBehaviorMetadata(type);
          return {
            extension,
            behaviorMetadata,
            type,
            defaultName: behaviorMetadata.getDefaultName(),
            fullName: behaviorMetadata.getFullName(),
            description: behaviorMetadata.getDescription(),
            previewIconUrl: behaviorMetadata.getIconFilename(),
            objectType: behaviorMetadata.getObjectType(),
            category: extension.getCategory(),
            tags: extension.getTags().toJSArray(),
          };
        }),
    )
    .filter(
      ({ extension, behaviorMetadata }) =>
        !behaviorMetadata.isPrivate() || extension.getName() === editedExtension?.getName(),
    );

/** Capabilities come with a type of object, and can't be added. */
export const isBehaviorCapability = (metadata: BehaviorMetadata): boolean =>
  metadata.getName().includes('Capability') || metadata.getName() === 'Scene3D::Base3DBehavior';

/** The types that it requires directly, or through others. */
export function getAllRequiredBehaviorTypes(type: string, found = new Set<string>()): string[] {
  for (const required of getBehaviorMetadata(type).getRequiredBehaviorTypes().toJSArray())
    if (!found.has(required)) getAllRequiredBehaviorTypes(required, found.add(required));
  return [...found];
}

/** What a new behavior is chosen for. */
export interface BehaviorOwner {
  /** Empty for objects of several types. */
  objectType: string;
  objectBehaviorsTypes: readonly string[];
  isChildObject: boolean;
  /** For parameters and properties, which can ask for any capability. */
  shouldShowCapabilityBehaviors?: boolean;
}

const isRelevantForChildren = (type: string) => getBehaviorMetadata(type).isRelevantForChildObjects();

/** Whether a behavior, with all that it requires, works inside a custom object. */
export const isUsableByChildren = (type: string): boolean =>
  [type, ...getAllRequiredBehaviorTypes(type)].every(isRelevantForChildren);

/** The store declares them of behaviors that the project doesn't have. */
interface BehaviorRequirements {
  type: string;
  objectType: string;
  allRequiredBehaviorTypes?: readonly string[];
}

export const getBehaviorRequirements = (type: string): BehaviorRequirements => ({
  type,
  objectType: getBehaviorMetadata(type).getObjectType(),
  allRequiredBehaviorTypes: getAllRequiredBehaviorTypes(type),
});

export function isBehaviorCompatible(
  { type, objectType: restriction, allRequiredBehaviorTypes: required = [] }: BehaviorRequirements,
  owner: BehaviorOwner,
): boolean {
  const { objectType, objectBehaviorsTypes, isChildObject } = owner;
  const isMissingCapability = (each: string) =>
    getBehaviorMetadata(each).isHidden() && !objectBehaviorsTypes.includes(each);
  return (
    (!restriction || restriction === objectType) &&
    (!isChildObject || [type, ...required].every(isRelevantForChildren)) &&
    (!!owner.shouldShowCapabilityBehaviors || !required.some(isMissingCapability))
  );
}
