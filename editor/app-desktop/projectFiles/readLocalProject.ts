import { readJSONFile } from '@foundation/files/readJSONFile';
import { spellResourcesAsOnDisk } from './findAsSpelled';
import { getCheckedPartialFilePath } from './partialFiles';
import { resolveSplitReferences } from './splitProject';

export interface LocalProject {
  content: object;
  partialFiles: string[];
}

/** Reads a project, whether it is one file or several. */
export async function readLocalProject(projectFile: string): Promise<LocalProject> {
  const content = (await readJSONFile(projectFile)) as object;
  const partialFiles: string[] = [];
  await resolveSplitReferences(content, async (reference) => {
    const partialFile = await getCheckedPartialFilePath(projectFile, reference);
    partialFiles.push(partialFile);
    return readJSONFile(partialFile);
  });
  await spellResourcesAsOnDisk(projectFile, content);
  return { content, partialFiles };
}

/** The partial files of a project that isn't read. None when its main file is damaged. */
export async function findPartialFiles(projectFile: string): Promise<string[]> {
  const partialFiles: string[] = [];
  try {
    await resolveSplitReferences(await readJSONFile(projectFile), async (reference) => {
      partialFiles.push(await getCheckedPartialFilePath(projectFile, reference));
      return null;
    });
  } catch (error) {
    console.warn('Unable to find the files of the project:', error);
  }
  return partialFiles;
}
