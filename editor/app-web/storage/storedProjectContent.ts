import type { Project } from '@core/library';
import { readPageFiles, restorePageFiles } from '@editor/project/pageFiles';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { getBrowserProject, type StoredProjectContent } from '@editor/storage/browserProjectsDatabase';

/**
 * The project as it is at the time of the call, with the files that only this page has. What the browser can't read any more
 * is taken over from the record of the last save.
 */
export async function packProject(
  project: Project,
  id: string,
  json: string | Blob = serializeToJSON(project),
): Promise<StoredProjectContent> {
  let record: ReturnType<typeof getBrowserProject> | undefined;
  const findStored = async (url: string) => {
    record ??= getBrowserProject(id);
    return (await record)?.files?.[url];
  };
  return { json, files: await readPageFiles(project, findStored) };
}

/** Returns the project's data, in which the stored files have URLs of this page. */
export async function unpackProject({ json, files = {} }: StoredProjectContent): Promise<object> {
  const content: object = JSON.parse(typeof json === 'string' ? json : await json.text());
  restorePageFiles(content, files);
  return content;
}
