import { BoundObject } from '../binding/BoundObject';
import type { VectorString } from '../binding/collections';

const members = [
  'mkDir',
  'dirExists',
  'fileExists',
  'clearDir',
  'getTempDir',
  'fileNameFrom',
  'dirNameFrom',
  'isAbsolute',
  'makeAbsolute',
  'makeRelative',
  'copyFile',
  'writeToFile',
  'readFile',
  'readDir',
] as const;

/**
 * The files that the library works with. The page assigns all functions; they answer at once, and none of them
 * throws.
 */
export class AbstractFileSystemJS extends BoundObject {
  /** Makes the folders above, too. */
  declare mkDir: (path: string) => unknown;
  declare dirExists: (path: string) => boolean;
  declare fileExists: (path: string) => boolean;
  declare clearDir: (path: string) => unknown;
  declare getTempDir: () => string;
  declare fileNameFrom: (path: string) => string;
  declare dirNameFrom: (path: string) => string;
  /** Addresses count as absolute, and stay what they are in the next two. */
  declare isAbsolute: (path: string) => boolean;
  declare makeAbsolute: (path: string, base: string) => string;
  declare makeRelative: (path: string, base: string) => string;
  declare copyFile: (source: string, destination: string) => boolean;
  declare writeToFile: (path: string, text: string) => boolean;
  declare readFile: (path: string) => string;
  declare readDir: (path: string, extension: string) => VectorString;

  /** Raises what the page forgot, as a plain text, before anything is done. */
  assertComplete(): void {
    for (const member of members)
      if (!this[member])
        throw `a JSImplementation must implement all functions, you forgot AbstractFileSystemJS::${member}.`;
  }
}
