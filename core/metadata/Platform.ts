import { BoundObject, castObject } from '../binding/BoundObject';
import { Vector } from '../binding/collections';
import { translate } from '../binding/translation';
import { InstructionOrExpressionGroupMetadata } from './InstructionOrExpressionGroupMetadata';
import type { PlatformExtension } from './PlatformExtension';
import { indexExtensions, type PlatformIndex } from './platformIndex';

export class VectorPlatformExtension extends Vector<PlatformExtension> {}

/** All loaded extensions: the built-in ones, and those that the open project is made with. */
export class Platform extends BoundObject {
  /** In the order in which they were loaded. */
  readonly extensions: PlatformExtension[] = [];
  /** The built-in ones of which the project has an extension of the same name. */
  private readonly hidden = new Map<string, PlatformExtension>();
  private currentIndex?: PlatformIndex;

  /** Keeps a copy, in place of an extension of the same name. The caller frees its own. */
  addNewExtension(extension: PlatformExtension): void {
    const position = this.extensions.findIndex(({ name }) => name === extension.name);
    const former = this.extensions[position];
    if (former && !former.isOfProject && extension.isOfProject) this.hidden.set(former.name, former);
    const copy = extension.clone();
    if (position < 0) this.extensions.push(copy);
    else this.extensions[position] = copy;
    this.currentIndex = undefined;
  }
  /** A built-in one that it has hidden comes back. */
  removeExtension(name: string): void {
    const position = this.extensions.findIndex((extension) => extension.name === name);
    const hidden = this.hidden.get(name);
    this.hidden.delete(name);
    if (position >= 0) this.extensions.splice(position, 1, ...(hidden ? [hidden] : []));
    this.currentIndex = undefined;
  }
  getAllPlatformExtensions(): VectorPlatformExtension {
    return new VectorPlatformExtension([...this.extensions]);
  }

  /** The group of that name, as declared or as users read it. */
  getInstructionOrExpressionGroupMetadata(name: string): InstructionOrExpressionGroupMetadata {
    for (const { groups } of this.extensions)
      for (const [group, metadata] of groups)
        if (group === name || translate(group) === name) return metadata;
    return new InstructionOrExpressionGroupMetadata();
  }

  /** Rebuilt after the extensions change: events look up thousands of types. */
  get index(): PlatformIndex {
    this.currentIndex ??= indexExtensions(this.extensions);
    return this.currentIndex;
  }
}

export const asPlatform = (platform: BoundObject): Platform => castObject(platform, Platform);
