/** Tracks the projects that this window opened or saved, to detect changes by another program or window. */
import { optionalRequire } from '@foundation/optionalRequire';

interface FilesOnDisk {
  partialFiles: string[];
  version: string;
}

const known = new Map<string, FilesOnDisk>();

const getVersion = (projectFile: string, partialFiles: string[]): Promise<string> =>
  optionalRequire('fs')!.promises.getVersion([projectFile, ...partialFiles]);

export async function rememberFiles(projectFile: string, partialFiles: string[]): Promise<void> {
  known.set(projectFile, { partialFiles, version: await getVersion(projectFile, partialFiles) });
}

export const getKnownPartialFiles = (projectFile: string): string[] =>
  known.get(projectFile)?.partialFiles ?? [];

export async function wereFilesChangedElsewhere(projectFile: string): Promise<boolean> {
  const files = known.get(projectFile);
  return !!files && files.version !== (await getVersion(projectFile, files.partialFiles));
}
