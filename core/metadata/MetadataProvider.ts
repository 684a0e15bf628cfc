/*
 * Answers lookups from the index of the platform, or from the maps of a single object or behavior
 * type for their own expressions. Each lookup ends in a placeholder from `unknownMetadata` when
 * nothing matches, so callers can read the result without a null check and use the `isBad...`
 * methods to learn whether it was found. Those methods compare by identity, which ties them to the
 * very placeholders that the lookups return.
 */
import type { BehaviorMetadata } from './BehaviorMetadata';
import type { EffectMetadata } from './EffectMetadata';
import type { ExpressionMetadata } from './ExpressionMetadata';
import { ExtensionAndMetadata } from './ExtensionAndMetadata';
import type { InstructionMetadata } from './InstructionMetadata';
import type { ObjectMetadata } from './ObjectMetadata';
import type { Platform } from './Platform';
import { PlatformExtension } from './PlatformExtension';
import {
  unknownBehavior,
  unknownEffect,
  unknownExpression,
  unknownInstruction,
  unknownObject,
} from './unknownMetadata';

/** Looks up declarations by type. An unknown type returns the "bad" metadata, never an error. */
export class MetadataProvider {
  static getActionMetadata(platform: Platform, type: string): InstructionMetadata {
    return platform.index.actions.get(type) ?? unknownInstruction();
  }
  static getConditionMetadata(platform: Platform, type: string): InstructionMetadata {
    return platform.index.conditions.get(type) ?? unknownInstruction();
  }
  /**
   * An action and a condition can share one type, so the type alone doesn't tell which is meant
   * and the flag picks the map.
   */
  static getInstructionMetadata(platform: Platform, type: string, isCondition: boolean): InstructionMetadata {
    return isCondition
      ? MetadataProvider.getConditionMetadata(platform, type)
      : MetadataProvider.getActionMetadata(platform, type);
  }
  static getExpressionMetadata(platform: Platform, name: string): ExpressionMetadata {
    return platform.index.expressions.get(name) ?? unknownExpression();
  }
  static getStrExpressionMetadata(platform: Platform, name: string): ExpressionMetadata {
    return platform.index.strExpressions.get(name) ?? unknownExpression();
  }

  static getObjectMetadata(platform: Platform, type: string): ObjectMetadata {
    return platform.index.objects.get(type)?.metadata ?? unknownObject();
  }
  static getExtensionAndObjectMetadata(
    platform: Platform,
    type: string,
  ): ExtensionAndMetadata<ObjectMetadata> {
    // The metadata of the pair is still the shared placeholder, so `isBadObjectMetadata` works on
    // it as it does on the result of `getObjectMetadata`.
    return platform.index.objects.get(type) ?? withoutExtension(unknownObject());
  }
  static getBehaviorMetadata(platform: Platform, type: string): BehaviorMetadata {
    return platform.index.behaviors.get(type)?.metadata ?? unknownBehavior();
  }
  static getExtensionAndBehaviorMetadata(
    platform: Platform,
    type: string,
  ): ExtensionAndMetadata<BehaviorMetadata> {
    return platform.index.behaviors.get(type) ?? withoutExtension(unknownBehavior());
  }
  static getEffectMetadata(platform: Platform, type: string): EffectMetadata {
    return platform.index.effects.get(type) ?? unknownEffect();
  }

  static getBehaviorExpressionMetadata(
    platform: Platform,
    behaviorType: string,
    name: string,
  ): ExpressionMetadata {
    // An unknown behavior type needs no check: its placeholder is searched like a real one. Unlike
    // for objects, there is no second place to look.
    const behavior = MetadataProvider.getBehaviorMetadata(platform, behaviorType);
    return behavior.expressions.items.get(name) ?? unknownExpression();
  }
  static getBehaviorStrExpressionMetadata(
    platform: Platform,
    behaviorType: string,
    name: string,
  ): ExpressionMetadata {
    const behavior = MetadataProvider.getBehaviorMetadata(platform, behaviorType);
    // Numbers and texts are in separate maps, so an expression declared with `addExpression` isn't
    // found here.
    return behavior.strExpressions.items.get(name) ?? unknownExpression();
  }
  /** Looks in the object type itself, then in the base of all objects. */
  static getObjectExpressionMetadata(
    platform: Platform,
    objectType: string,
    name: string,
  ): ExpressionMetadata {
    // The callback picks the map, which lets the number and text variants share the same search
    // order.
    return findForObject(platform, objectType, ({ expressions }) => expressions.items.get(name));
  }
  static getObjectStrExpressionMetadata(
    platform: Platform,
    objectType: string,
    name: string,
  ): ExpressionMetadata {
    return findForObject(platform, objectType, ({ strExpressions }) => strExpressions.items.get(name));
  }

  static hasEveryObjectExpression(platform: Platform, name: string): boolean {
    // Asks the same base type that `findForObject` falls back to, and accepts a name from either
    // map, whichever type it returns.
    const { expressions, strExpressions } = MetadataProvider.getObjectMetadata(platform, '');
    return expressions.items.has(name) || strExpressions.items.has(name);
  }

  static isBadInstructionMetadata(metadata: InstructionMetadata): boolean {
    // Holds only as long as `unknownInstruction` hands out one shared object; a copy of the
    // placeholder would pass for a real declaration.
    return metadata === unknownInstruction();
  }
  static isBadExpressionMetadata(metadata: ExpressionMetadata): boolean {
    return metadata === unknownExpression();
  }
  static isBadObjectMetadata(metadata: ObjectMetadata): boolean {
    return metadata === unknownObject();
  }
  static isBadBehaviorMetadata(metadata: BehaviorMetadata): boolean {
    return metadata === unknownBehavior();
  }
  static isBadEffectMetadata(metadata: EffectMetadata): boolean {
    return metadata === unknownEffect();
  }
}

/**
 * Makes a new, blank extension on each call, so two failed lookups give different extensions: test
 * the metadata to detect a failure, not the extension.
 */
const withoutExtension = <Metadata>(metadata: Metadata) =>
  new ExtensionAndMetadata(new PlatformExtension(), metadata);

/**
 * The object's own type comes first, so its declaration wins over one of the same name in the
 * base. For a type that isn't known, the first search goes through the placeholder, and the base
 * is still tried: an expression that all objects share is found even then.
 */
const findForObject = (
  platform: Platform,
  type: string,
  find: (metadata: ObjectMetadata) => ExpressionMetadata | undefined,
): ExpressionMetadata =>
  find(MetadataProvider.getObjectMetadata(platform, type)) ??
  find(MetadataProvider.getObjectMetadata(platform, '')) ??
  unknownExpression();
