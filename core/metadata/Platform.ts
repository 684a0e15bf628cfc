import { BoundObject, castObject } from '../binding/BoundObject';
import { Vector } from '../binding/collections';
import { translate } from '../binding/translation';
import type { ExpressionMetadata } from './ExpressionMetadata';
import type { InstructionMetadata } from './InstructionMetadata';
import { InstructionOrExpressionGroupMetadata } from './InstructionOrExpressionGroupMetadata';
import type { InstructionsOwner } from './InstructionsOwner';
import type { PlatformExtension } from './PlatformExtension';

export class VectorPlatformExtension extends Vector<PlatformExtension> {}

/** Instructions and free expressions of all extensions, by type. */
interface Index {
  readonly actions: Map<string, InstructionMetadata>;
  readonly conditions: Map<string, InstructionMetadata>;
  readonly expressions: Map<string, ExpressionMetadata>;
  readonly strExpressions: Map<string, ExpressionMetadata>;
}

/** All loaded extensions: the built-in ones, and those that the open project is made with. */
export class Platform extends BoundObject {
  /** In the order in which they were loaded. */
  readonly extensions: PlatformExtension[] = [];
  private currentIndex?: Index;

  /** Keeps a copy, in the place of an extension of the same name. The caller frees its own. */
  addNewExtension(extension: PlatformExtension): void {
    const position = this.extensions.findIndex(({ name }) => name === extension.name);
    const copy = extension.clone();
    if (position < 0) this.extensions.push(copy);
    else this.extensions[position] = copy;
    this.currentIndex = undefined;
  }
  removeExtension(name: string): void {
    const position = this.extensions.findIndex((extension) => extension.name === name);
    if (position >= 0) this.extensions.splice(position, 1);
    this.currentIndex = undefined;
  }
  getAllPlatformExtensions(): VectorPlatformExtension {
    return new VectorPlatformExtension([...this.extensions]);
  }

  /** The group of that name, as declared or as people read it. */
  getInstructionOrExpressionGroupMetadata(name: string): InstructionOrExpressionGroupMetadata {
    for (const { groups } of this.extensions)
      for (const [group, metadata] of groups)
        if (group === name || translate(group) === name) return metadata;
    return new InstructionOrExpressionGroupMetadata();
  }

  /** Built anew after the extensions have changed: events ask for thousands of types. */
  get index(): Index {
    this.currentIndex ??= makeIndex(this.extensions);
    return this.currentIndex;
  }
}

export const asPlatform = (platform: BoundObject): Platform => castObject(platform, Platform);

function makeIndex(extensions: readonly PlatformExtension[]): Index {
  const index: Index = {
    actions: new Map(),
    conditions: new Map(),
    expressions: new Map(),
    strExpressions: new Map(),
  };
  for (const extension of extensions) {
    const owners: InstructionsOwner[] = [
      extension,
      ...extension.objects.values(),
      ...extension.behaviors.values(),
    ];
    for (const { actions, conditions } of owners) {
      for (const [type, action] of actions.items) index.actions.set(type, action);
      for (const [type, condition] of conditions.items) index.conditions.set(type, condition);
    }
    for (const [name, expression] of extension.expressions.items) index.expressions.set(name, expression);
    for (const [name, expression] of extension.strExpressions.items)
      index.strExpressions.set(name, expression);
  }
  return index;
}
