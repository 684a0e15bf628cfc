/** Tracks the projects that this window opened or saved, to detect changes by another program or window. */
import { optionalRequire } from '@foundation/optionalRequire';

interface FilesOnDisk {
  partialFiles: string[];
  version: string;
  /** Null if the files have changed before it was taken. */
  digest: Promise<string | null>;
}

const known = new Map<string, FilesOnDisk>();

const getFiles = () => optionalRequire('fs')!.promises;

async function takeDigest(paths: string[], version: string): Promise<string | null> {
  const digest = await getFiles().getDigest(paths);
  return version === (await getFiles().getVersion(paths)) ? digest : null;
}

/** Returns a function that remembers them as they are now. */
export async function noteFiles(projectFile: string, partialFiles: string[]): Promise<() => void> {
  const paths = [projectFile, ...partialFiles];
  const version = await getFiles().getVersion(paths);
  // Nobody waits for the digest: that of a large project takes a while.
  const files = { partialFiles, version, digest: takeDigest(paths, version) };
  return () => void known.set(projectFile, files);
}

export const rememberFiles = async (...files: Parameters<typeof noteFiles>): Promise<void> =>
  (await noteFiles(...files))();

export const getKnownPartialFiles = (projectFile: string): string[] =>
  known.get(projectFile)?.partialFiles ?? [];

/** A file that was only touched, or written again as it was, hasn't changed. */
export async function wereFilesChangedElsewhere(projectFile: string): Promise<boolean> {
  const files = known.get(projectFile);
  if (!files) return false;
  const paths = [projectFile, ...files.partialFiles];
  if (files.version === (await getFiles().getVersion(paths))) return false;
  return (await files.digest) !== (await getFiles().getDigest(paths));
}
