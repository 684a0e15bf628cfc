/** Tracks the projects that this window opened or saved, to detect changes by another program or window. */
import { optionalRequire } from '@foundation/optionalRequire';

interface FilesOnDisk {
  partialFiles: string[];
  version: string;
  digest: string;
}

const known = new Map<string, FilesOnDisk>();

const getFiles = () => optionalRequire('fs')!.promises;

export async function rememberFiles(projectFile: string, partialFiles: string[]): Promise<void> {
  const paths = [projectFile, ...partialFiles];
  const [version, digest] = await Promise.all([getFiles().getVersion(paths), getFiles().getDigest(paths)]);
  known.set(projectFile, { partialFiles, version, digest });
}

export const getKnownPartialFiles = (projectFile: string): string[] =>
  known.get(projectFile)?.partialFiles ?? [];

/** A file that was only touched, or written again as it was, hasn't changed. */
export async function wereFilesChangedElsewhere(projectFile: string): Promise<boolean> {
  const files = known.get(projectFile);
  if (!files) return false;
  const paths = [projectFile, ...files.partialFiles];
  if (files.version === (await getFiles().getVersion(paths))) return false;
  return files.digest !== (await getFiles().getDigest(paths));
}
