import { posix } from 'node:path';
import { isAddress } from '../analysis/resources/freeFileName';
import { VectorString } from '../binding/collections';
import { AbstractFileSystemJS } from '../export/AbstractFileSystemJS';

export interface WebFiles {
  readonly fileSystem: AbstractFileSystemJS;
  /** By path. */
  readonly texts: Map<string, string>;
  /** The URLs from which files are downloaded later, by the paths where they go. */
  readonly downloads: Map<string, string>;
}

/**
 * Files kept in memory, as the editor in a browser offers them.
 *
 * @param texts the files of the runtime that were fetched before, by their URLs
 * @param isPreview previews leave everything where it is on the web; whole games take it along
 */
export function makeWebFiles(texts: Map<string, string>, isPreview: boolean): WebFiles {
  const downloads = new Map<string, string>();
  const lastPart = (path: string) => path.slice(path.lastIndexOf('/') + 1);
  const fileSystem = Object.assign(new AbstractFileSystemJS(), {
    mkDir: () => true,
    dirExists: () => true,
    fileExists: (path: string) => isPreview || isAddress(path) || texts.has(path) || downloads.has(path),
    clearDir: () => true,
    getTempDir: () => '/tmp',
    fileNameFrom: (path: string) =>
      isPreview && isAddress(path) ? path : decodeURIComponent(lastPart(path)),
    dirNameFrom: (path: string) => (isAddress(path) ? '' : posix.dirname(path)),
    isAbsolute: (path: string) => isAddress(path) || path.startsWith('/'),
    makeAbsolute: (path: string, base: string) => (isAddress(path) ? path : posix.resolve('/', base, path)),
    makeRelative: (path: string, base: string) => (isAddress(path) ? path : posix.relative(base, path)),
    copyFile: (source: string, destination: string) => {
      if (isAddress(source)) downloads.set(destination, source);
      return true;
    },
    writeToFile: (path: string, text: string) => texts.set(path, text).has(path),
    readFile: (path: string) => texts.get(path) ?? '',
    readDir: () => new VectorString(),
  });
  return { fileSystem, texts, downloads };
}
