/*
 * Implements the editor's file system interface with synchronous Node calls. `fileNameFrom` and
 * `makeAbsolute` return web addresses unchanged, and the results of `path` go through `slashes`
 * where folders remain in them.
 */
import * as fs from 'node:fs';
import * as path from 'node:path';
import { isAddress } from '../analysis/resources/freeFileName';
import { VectorString } from '../binding/collections';
import { AbstractFileSystemJS } from '../export/AbstractFileSystemJS';

const slashes = (file: string) => file.replaceAll('\\', '/');
/**
 * The error itself is dropped, so callers learn of a failed folder, copy or write only from the
 * result. `readFile` and `clearDir` don't use this and throw.
 */
const succeeds = (act: () => void): boolean => {
  try {
    act();
    return true;
  } catch {
    return false;
  }
};

/** The files of this computer, as the desktop editor offers them for previews: what is on the web stays there. */
export const makeDiskFiles = (): AbstractFileSystemJS =>
  Object.assign(new AbstractFileSystemJS(), {
    mkDir: (folder: string) => succeeds(() => fs.mkdirSync(folder, { recursive: true })),
    dirExists: fs.existsSync,
    fileExists: fs.existsSync,
    // Removes the folder itself too. With `force`, a missing one is no error.
    clearDir: (folder: string) => fs.rmSync(folder, { recursive: true, force: true }),
    getTempDir: () => '/tmp',
    fileNameFrom: (file: string) => (isAddress(file) ? file : path.basename(file)),
    dirNameFrom: (file: string) => slashes(path.dirname(file)),
    isAbsolute: (file: string) => isAddress(file) || path.isAbsolute(file),
    makeAbsolute: (file: string, base: string) =>
      isAddress(file) ? file : slashes(path.resolve(base, file)),
    // Node takes the base first: `/a/b/c.png` with base `/a` gives `b/c.png`.
    makeRelative: (file: string, base: string) => slashes(path.relative(base, file)),
    copyFile: (source: string, destination: string) => succeeds(() => fs.copyFileSync(source, destination)),
    writeToFile: (file: string, text: string) => succeeds(() => fs.writeFileSync(file, text)),
    readFile: (file: string) => fs.readFileSync(file, 'utf8'),
    readDir: () => new VectorString(),
  });
