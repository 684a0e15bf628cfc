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
 * The file system that the library works with. The page assigns all functions; they are synchronous and never throw.
 */
export class AbstractFileSystemJS extends BoundObject {
  /** Creates the folder with its parents. */
  declare mkDir: (path: string) => unknown;
  declare dirExists: (path: string) => boolean;
  declare fileExists: (path: string) => boolean;
  declare clearDir: (path: string) => unknown;
  declare getTempDir: () => string;
  declare fileNameFrom: (path: string) => string;
  declare dirNameFrom: (path: string) => string;
  /** URLs count as absolute, and are left unchanged by the next two. */
  declare isAbsolute: (path: string) => boolean;
  declare makeAbsolute: (path: string, base: string) => string;
  declare makeRelative: (path: string, base: string) => string;
  declare copyFile: (source: string, destination: string) => boolean;
  declare writeToFile: (path: string, text: string) => boolean;
  declare readFile: (path: string) => string;
  declare readDir: (path: string, extension: string) => VectorString;
  /** Optional: the files that a 3D model needs beside it, as paths from its folder. */
  declare getCompanionFiles?: (modelPath: string) => readonly string[];

  /** Throws a plain string, before doing anything, if the page left a function unassigned. */
  assertComplete(): void {
    for (const member of members)
      if (!this[member])
        throw `a JSImplementation must implement all functions, you forgot AbstractFileSystemJS::${member}.`;
  }
}
