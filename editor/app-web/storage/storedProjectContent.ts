import type { Project } from '@core/library';
import { readPageFiles, restorePageFiles } from '@editor/project/pageFiles';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import type { StoredProjectContent } from '@editor/storage/browserProjectsDatabase';

/** The project as it is at the time of the call, with the files that only this page has. */
export async function packProject(project: Project): Promise<StoredProjectContent> {
  const json = serializeToJSON(project);
  return { json, files: await readPageFiles(project) };
}

/** Returns the project's data, in which the stored files have URLs of this page. */
export function unpackProject({ json, files = {} }: StoredProjectContent): object {
  const content: object = JSON.parse(json);
  restorePageFiles(content, files);
  return content;
}
