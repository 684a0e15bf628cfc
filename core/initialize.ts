import type { BoundObject } from './binding/BoundObject';
import { byteMemory } from './binding/memory';
import { setTranslator } from './binding/translation';
import { assertAlive, patchClassesForUseAfterFreeDetection } from './binding/useAfterFreeDetection';
import * as library from './library';

const moduleFunctions = {
  /** Throws `UseAfterFreeError` when the object can't be used any more. */
  assertObjectAlive(object: BoundObject & { _memoryTrackedClassName?: string }): void {
    assertAlive(object, 'assertObjectAlive', object._memoryTrackedClassName);
  },
  _malloc: (length: number): number => byteMemory.reserve(length),
  _free: (address: number): void => byteMemory.free(address),
  get HEAPU8(): Uint8Array {
    return byteMemory.bytes;
  },
  /** Set by the page: translates the texts of the built-in vocabulary. */
  getTranslation: undefined as ((text: string) => string) | undefined,
};

/** What `vn` is. */
export type CoreLibrary = typeof library & typeof moduleFunctions;

let vn: CoreLibrary | undefined;

/** Initializes the library: each page, worker or process has one instance. */
export function createCoreLibrary(): CoreLibrary {
  if (vn) return vn;
  const module = Object.defineProperties({ ...library }, Object.getOwnPropertyDescriptors(moduleFunctions));
  patchClassesForUseAfterFreeDetection(module);
  vn = module as CoreLibrary;
  setTranslator(() => vn?.getTranslation);
  return vn;
}
