/** Tracks the projects that this window opened or saved, to detect changes by another program or window. */
import { optionalRequire } from '@foundation/optionalRequire';

interface FilesOnDisk {
  partialFiles: string[];
  /** Null for files that this window hasn't read: only the digest tells whether they have changed. */
  version: string | null;
  /** Null if the files have changed before it was taken. */
  digest: Promise<string | null>;
}

const known = new Map<string, FilesOnDisk>();

const getFiles = () => optionalRequire('fs')!.promises;

/** Always in the same order, for the digest. */
const getPaths = (projectFile: string, partialFiles: string[]): string[] => [
  projectFile,
  ...partialFiles.toSorted(),
];

async function takeDigest(paths: string[], version: string): Promise<string | null> {
  const digest = await getFiles().getDigest(paths);
  return version === (await getFiles().getVersion(paths)) ? digest : null;
}

/** Returns a function that remembers them as they are now. */
export async function noteFiles(projectFile: string, partialFiles: string[]): Promise<() => void> {
  const paths = getPaths(projectFile, partialFiles);
  const version = await getFiles().getVersion(paths);
  // Nobody waits for the digest: that of a large project takes a while.
  const files = { partialFiles, version, digest: takeDigest(paths, version) };
  return () => void known.set(projectFile, files);
}

/** What the project was when it was opened or saved here. Undefined if it wasn't. */
export const getKnownDigest = (projectFile: string): Promise<string | null> | undefined =>
  known.get(projectFile)?.digest;

/** For a project that was changed in an earlier window, which knew it with this digest. */
export const rememberDigest = (projectFile: string, partialFiles: string[], digest: string | null): void =>
  void known.set(projectFile, { partialFiles, version: null, digest: Promise.resolve(digest) });

export const rememberFiles = async (...files: Parameters<typeof noteFiles>): Promise<void> =>
  (await noteFiles(...files))();

export const getKnownPartialFiles = (projectFile: string): string[] =>
  known.get(projectFile)?.partialFiles ?? [];

/** Whether the files are still those of a digest. */
export const haveDigest = async (
  projectFile: string,
  partialFiles: string[],
  digest: string | null,
): Promise<boolean> => digest === (await getFiles().getDigest(getPaths(projectFile, partialFiles)));

/** A file that was only touched, or written again as it was, hasn't changed. */
export async function wereFilesChangedElsewhere(projectFile: string): Promise<boolean> {
  const files = known.get(projectFile);
  if (!files) return false;
  const { partialFiles, version, digest } = files;
  if (version === (await getFiles().getVersion(getPaths(projectFile, partialFiles)))) return false;
  return !(await haveDigest(projectFile, partialFiles, await digest));
}
