/*
 * Gathers the declarations of a list of extensions into maps, so that metadata can be found by
 * type without searching each extension. The maps are filled once: what an extension declares
 * afterwards is missing until a new index is built. The metadata objects themselves are shared
 * with the extensions, not copied.
 */
import type { BehaviorMetadata } from './BehaviorMetadata';
import type { EffectMetadata } from './EffectMetadata';
import type { ExpressionMetadata } from './ExpressionMetadata';
import { ExtensionAndMetadata } from './ExtensionAndMetadata';
import type { InstructionMetadata } from './InstructionMetadata';
import type { ObjectMetadata } from './ObjectMetadata';
import type { PlatformExtension } from './PlatformExtension';

type ByType<Metadata> = Map<string, Metadata>;

/** Everything that extensions declare, by type. Of expressions, only the free ones have a type of their own. */
export interface PlatformIndex {
  readonly objects: ByType<ExtensionAndMetadata<ObjectMetadata>>;
  readonly behaviors: ByType<ExtensionAndMetadata<BehaviorMetadata>>;
  readonly effects: ByType<EffectMetadata>;
  readonly actions: ByType<InstructionMetadata>;
  readonly conditions: ByType<InstructionMetadata>;
  readonly expressions: ByType<ExpressionMetadata>;
  readonly strExpressions: ByType<ExpressionMetadata>;
}

export function indexExtensions(extensions: readonly PlatformExtension[]): PlatformIndex {
  const index: PlatformIndex = {
    objects: new Map(),
    behaviors: new Map(),
    effects: new Map(),
    actions: new Map(),
    conditions: new Map(),
    expressions: new Map(),
    strExpressions: new Map(),
  };
  // Order matters: when two extensions declare the same type, the later one replaces the earlier.
  for (const extension of extensions) {
    const { objects, behaviors, effects, expressions, strExpressions } = extension;
    addAll(index.effects, effects);
    addAll(index.expressions, expressions.items);
    addAll(index.strExpressions, strExpressions.items);
    // Wrapped together with its extension, so that a lookup by type also tells where the object
    // type comes from.
    for (const [type, object] of objects)
      index.objects.set(type, new ExtensionAndMetadata(extension, object));
    for (const [type, behavior] of behaviors)
      index.behaviors.set(type, new ExtensionAndMetadata(extension, behavior));
    // Instructions can belong to the extension itself, to an object type or to a behavior type.
    // All end up in the same two maps, and for equal types the behavior's entry wins because it is
    // added last.
    for (const { actions, conditions } of [extension, ...objects.values(), ...behaviors.values()]) {
      addAll(index.actions, actions.items);
      addAll(index.conditions, conditions.items);
    }
  }
  return index;
}

function addAll<Metadata>(all: ByType<Metadata>, more: ByType<Metadata>): void {
  for (const [type, metadata] of more) all.set(type, metadata);
}
