import { MetadataProvider } from './MetadataProvider';
import type { Platform } from './Platform';

export class ObjectTools {
  /**
   * Whether objects of a type can have a behavior. What a behavior requires can be added with it, except for
   * capabilities: an object has them because of its type, or never.
   */
  static isBehaviorCompatibleWithObject(
    platform: Platform,
    objectType: string,
    behaviorType: string,
  ): boolean {
    const behavior = MetadataProvider.getBehaviorMetadata(platform, behaviorType);
    if (behavior.objectType && behavior.objectType !== objectType) return false;
    const { defaultBehaviors } = MetadataProvider.getObjectMetadata(platform, objectType);
    return behavior
      .getRequiredBehaviorTypes()
      .items.every(
        (type) =>
          defaultBehaviors.includes(type) || !MetadataProvider.getBehaviorMetadata(platform, type).hidden,
      );
  }
}
