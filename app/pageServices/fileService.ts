/*
 * Answers the file requests of editor pages: reading, writing, listing, comparing and whole
 * batches of operations. The service object at the end maps each request to a helper, either one
 * from here or an imported one, and mostly drops the event that comes with it. Only batches use
 * the event, to find what is already known about files for the window that asks. Reads of content
 * first check that the path is a regular file. Functions that look at many files turn a failure of
 * a single one into a marker or leave it out, so that the rest still gets an answer.
 */
import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { appendFile, readdir, readFile, stat } from 'node:fs/promises';
import { dirname, join, relative, sep } from 'node:path';
import { buffer } from 'node:stream/consumers';
import type { ShellWindow } from '@shell/api';
import type { FileStats, FileSurvey, FilesChange, FolderEntry } from '../channels';
import { askAboutAll } from '../files/askAboutAll';
import { claimForExport, findExportedFiles } from '../files/claimForExport';
import { copyBesideOthers } from '../files/copyBesideOthers';
import { exists } from '../files/exists';
import { makeFolder } from '../files/makeFolder';
import { remove, rename } from '../files/moveAndRemove';
import { findFilesOutside, isFileOfProject, isReallyInside } from '../files/realPaths';
import { replaceFile } from '../files/replaceFile';
import { assertReplaceable, finishReplacing, replaceTogether } from '../files/replaceTogether';
import type { ServiceFunctions } from '../mainChannels';
import { applyOperations, copy, type KnownFiles } from './fileOperations';

/**
 * Projects name files, and bring links along. A device may never end, and opening a pipe waits for ever: a few of them
 * would keep this process from all other files. Returns the path.
 */
async function requireRegularFile(path: string): Promise<string> {
  // stat follows links, so a link counts as what it points to. The check has to come before
  // opening, because opening a pipe would already wait.
  if (!(await stat(path)).isFile()) throw new Error(`${path} is not a regular file.`);
  return path;
}
const readText = async (path: string): Promise<string> => readFile(await requireRegularFile(path), 'utf8');
/**
 * The end of a stream is inclusive: a length of 10 reads the bytes 0 to 9.
 */
const readFirstBytes = async (path: string, length: number): Promise<Uint8Array> =>
  buffer(createReadStream(await requireRegularFile(path), { end: length - 1 }));

async function getStats(path: string): Promise<FileStats> {
  // As bigint, stat also gives times in nanoseconds, and inode numbers above 2^53 keep all their
  // digits. The modification time is turned into milliseconds with a fraction: 1,500,000 ns become
  // 1.5.
  const stats = await stat(path, { bigint: true });
  const { ino, birthtimeNs } = stats;
  return {
    isFile: stats.isFile(),
    isDirectory: stats.isDirectory(),
    size: Number(stats.size),
    modified: Number(stats.mtimeNs) / 1e6,
    // The system gives the number of a deleted file to the next one.
    identity: birthtimeNs > 0n ? `${ino}-${birthtimeNs}` : null,
  };
}

const toEntry = (entry: { name: string; isFile(): boolean; isDirectory(): boolean }): FolderEntry => ({
  name: entry.name,
  isFile: entry.isFile(),
  isDirectory: entry.isDirectory(),
});

/** Everything below a folder, with absolute paths. Folders in it that can't be read count as empty. */
async function listTree(folder: string): Promise<{ files: string[]; folders: string[] }> {
  // Failing to read the folder itself rejects; only failures further down are caught below.
  // Entries tell their own type, so a link is neither file nor folder here. It isn't followed, and
  // links in a circle can't cause endless recursion.
  const entries = await readdir(folder, { withFileTypes: true });
  const getPaths = (isMeant: (entry: (typeof entries)[number]) => boolean): string[] =>
    entries.filter(isMeant).map((entry) => join(folder, entry.name));
  const trees = await Promise.all(
    getPaths((entry) => entry.isDirectory()).map((path) =>
      listTree(path).catch(() => ({ files: [], folders: [path] })),
    ),
  );
  // The folder itself is part of the result and comes before those below it. A subfolder that
  // can't be read is listed too, just without files.
  return {
    files: [...getPaths((entry) => entry.isFile()), ...trees.flatMap((tree) => tree.files)],
    folders: [folder, ...trees.flatMap((tree) => tree.folders)],
  };
}

/**
 * A cheap fingerprint that reads no contents: time and size of each file, in the order of the
 * paths. Two paths, of which the second can't be found, give something like "1000-5,missing".
 */
const getVersion = async (paths: string[]): Promise<string> => {
  const versions = await askAboutAll(paths, (path) =>
    stat(path).then(
      ({ mtimeMs, size }) => `${mtimeMs}-${size}`,
      () => 'missing',
    ),
  );
  return versions.join();
};

/**
 * Unlike getVersion, this depends on contents and not on times. The files go into one hash one
 * after another, so the same files in another order give another digest.
 */
async function getDigest(paths: string[]): Promise<string> {
  const digest = createHash('sha256');
  // Names count relative to the folder of the first path, so a project that is moved as a whole
  // keeps its digest. With /p/game.json first, /p/img/a.png counts as "img/a.png", with forward
  // slashes on each system.
  const folder = dirname(paths[0] ?? '');
  for (const path of paths) {
    digest.update(`${relative(folder, path).replaceAll(sep, '/')}\0`);
    try {
      // Reading in pieces of 1 MiB keeps large files from being held in memory as a whole.
      const content = createReadStream(await requireRegularFile(path), { highWaterMark: 2 ** 20 });
      for await (const chunk of content) digest.update(chunk);
    } catch {
      // Reading may also fail midway. The pieces read until then stay in the hash, and this marker
      // follows them.
      digest.update('missing');
    }
  }
  return digest.digest('hex');
}

async function findMissing(paths: string[]): Promise<string[]> {
  // The answers come in the order of the paths, which is why the index can link them.
  const areThere = await askAboutAll(paths, exists);
  return paths.filter((_path, index) => !areThere[index]);
}

async function findFiles(folder: string, extensions: string[]): Promise<string[]> {
  // Both sides are compared in lower case, so ".png" also finds "a.PNG". An extension has to
  // include its dot, as it is matched against the end of the whole path.
  const endings = extensions.map((extension) => extension.toLowerCase());
  const { files } = await listTree(folder);
  // A game that was exported there has copies of them.
  const exported = await findExportedFiles(files);
  return files.filter(
    (path) => !exported.has(path) && endings.some((ending) => path.toLowerCase().endsWith(ending)),
  );
}

async function survey(request: { folders: string[]; texts: string[] }): Promise<FileSurvey> {
  // Missing folders are taken out first, because listTree rejects for them and one would make the
  // whole survey fail.
  const missing = new Set(await findMissing(request.folders));
  const trees = await Promise.all(request.folders.filter((folder) => !missing.has(folder)).map(listTree));
  const files = await Promise.all(
    trees
      .flatMap((tree) => tree.files)
      .map(async (path) => {
        // Other programs may remove files meanwhile.
        const stats = await stat(path).catch(() => null);
        // One entry or none, as an array, so that flat() drops the files that have vanished.
        return stats ? [{ path, size: stats.size, modified: stats.mtimeMs }] : [];
      }),
  );
  const texts = await Promise.all(
    request.texts.map(async (path) => {
      // A text that can't be read is left out of the result, while an empty file stays in it with
      // an empty text. Hence the comparison with null.
      const text = await readText(path).catch(() => null);
      return text === null ? [] : [[path, text] as const];
    }),
  );
  return {
    files: files.flat(),
    folders: trees.flatMap((tree) => tree.folders),
    texts: Object.fromEntries(texts.flat()),
  };
}

/**
 * What batches have learned about files, kept apart for each window. The weak keys let an entry go
 * together with its window.
 */
const knownFiles = new WeakMap<ShellWindow, KnownFiles>();

/** The files of this computer, for editor pages. Paths come from the user's projects and choosers. */
export const fileService: ServiceFunctions<'fs'> = {
  readText: (_event, path) => readText(path),
  readBytes: async (_event, path) => readFile(await requireRegularFile(path)),
  readFirstBytes: (_event, path, length) => readFirstBytes(path, length),
  // The content goes to a file that replaceFile hands over, so readers don't meet a half-written
  // one. Appending below changes the file in place instead.
  write: (_event, path, content) => replaceFile(path, (file) => file.writeFile(content)),
  append: (_event, path, content) => appendFile(path, content),
  exists: (_event, path) => exists(path),
  findMissing: (_event, paths) => findMissing(paths),
  stat: (_event, path) => getStats(path),
  readFolder: async (_event, path) => (await readdir(path, { withFileTypes: true })).map(toEntry),
  makeFolder: (_event, path) => makeFolder(path),
  remove: (_event, path) => remove(path),
  copy: (_event, source, destination) => copy(source, destination),
  copyBesideOthers: (_event, copies) => copyBesideOthers(copies),
  rename: (_event, source, destination) => rename(source, destination),
  findFiles: (_event, folder, extensions) => findFiles(folder, extensions),
  survey: (_event, request) => survey(request),
  apply({ window }, operations) {
    // The map is stored before the batch runs, so the next batch of this window gets the same one
    // and can tell which copies are still up to date.
    const known = knownFiles.get(window) ?? new Map();
    knownFiles.set(window, known);
    return applyOperations(operations, known);
  },
  replaceTogether: (_event, mainFile, change) => replaceTogether(mainFile, change as FilesChange),
  assertReplaceable: (_event, path) => assertReplaceable(path),
  finishReplacing: (_event, mainFile, choice) => finishReplacing(mainFile, choice),
  isFileOfProject: (_event, mainFile, path) => isFileOfProject(mainFile, path),
  isReallyInside: (_event, folder, path) => isReallyInside(folder, path),
  findFilesOutside: (_event, folder, paths) => findFilesOutside(folder, paths),
  claimForExport: (_event, claim) => claimForExport(claim),
  getVersion: (_event, paths) => getVersion(paths),
  getDigest: (_event, paths) => getDigest(paths),
};
