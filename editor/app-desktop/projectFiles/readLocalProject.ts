import { readJSONFile } from '@foundation/files/readJSONFile';
import { optionalRequire } from '@foundation/optionalRequire';
import { getPartialFilePath } from './partialFiles';
import { resolveSplitReferences } from './splitProject';

export interface LocalProject {
  content: object;
  partialFiles: string[];
}

/** Reads a project, whether it is one file or several. */
export async function readLocalProject(projectFile: string): Promise<LocalProject> {
  // A save may have been interrupted.
  await optionalRequire('fs')?.promises.finishReplacing(projectFile);
  const content = (await readJSONFile(projectFile)) as object;
  const partialFiles: string[] = [];
  await resolveSplitReferences(content, (reference) => {
    const partialFile = getPartialFilePath(projectFile, reference);
    partialFiles.push(partialFile);
    return readJSONFile(partialFile);
  });
  return { content, partialFiles };
}

/** The partial files of a project that isn't read. None when its main file is damaged. */
export async function findPartialFiles(projectFile: string): Promise<string[]> {
  const partialFiles: string[] = [];
  try {
    await resolveSplitReferences(await readJSONFile(projectFile), async (reference) => {
      partialFiles.push(getPartialFilePath(projectFile, reference));
      return null;
    });
  } catch (error) {
    console.warn('Unable to find the files of the project:', error);
  }
  return partialFiles;
}
