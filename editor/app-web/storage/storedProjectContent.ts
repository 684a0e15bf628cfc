import type { Project } from '@core/library';
import { isBlobURL } from '@editor/project/resourceUrls';
import { serializeToJSON } from '@editor/project/serialization/serialization';
import { getAllResources } from '@editor/resources/getAllResources';
import type { StoredProjectContent } from '@editor/storage/browserProjectsDatabase';

/** The project as it is at the time of the call, with the files that only this page has. */
export async function packProject(project: Project): Promise<StoredProjectContent> {
  const json = serializeToJSON(project);
  const urls = getAllResources(project.getResourcesManager()).map((resource) => resource.getFile());
  const files: Record<string, Blob> = {};
  await Promise.all(
    [...new Set(urls.filter(isBlobURL))].map(async (url) => {
      // A URL from an earlier page is already lost, which must not keep the rest from being saved.
      const response = await fetch(url).catch(() =>
        console.warn(`The resource file ${url} no longer exists.`),
      );
      if (response) files[url] = await response.blob();
    }),
  );
  return { json, files };
}

/** Returns the project's data, in which the stored files have URLs of this page. */
export function unpackProject({ json, files = {} }: StoredProjectContent): object {
  const content: { resources?: { resources?: { file: string }[] } } = JSON.parse(json);
  const newUrls = new Map(Object.entries(files).map(([url, blob]) => [url, URL.createObjectURL(blob)]));
  for (const resource of content.resources?.resources ?? [])
    resource.file = newUrls.get(resource.file) ?? resource.file;
  return content;
}
