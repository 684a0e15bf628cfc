/** Resource files that only this page has: their "blob:" URLs end with it, so they are stored with the project. */
import type { Project } from '@core/library';
import { isBlobURL } from './resourceUrls';

/** By their URLs. */
export type PageFiles = Record<string, Blob>;

/** Their URLs. The user was told so once: they stay on this computer, and nobody tries to upload them again. */
export const pageFilesTooLargeForCloud = new Set<string>();

/** `findStored` may still have a file that this page can't read any more. */
export async function readPageFiles(
  project: Project,
  findStored?: (url: string) => Promise<Blob | undefined>,
): Promise<PageFiles> {
  const urls = project.getResourcesManager().resources.map((resource) => resource.getFile());
  const files: PageFiles = {};
  await Promise.all(
    [...new Set(urls.filter(isBlobURL))].map(async (url) => {
      const file = await fetch(url).then(
        (response) => response.blob(),
        () => findStored?.(url),
      );
      // A URL from an earlier page is already lost, which must not keep the rest from being saved.
      if (file) files[url] = file;
      else console.warn(`The resource file ${url} no longer exists.`);
    }),
  );
  return files;
}

/** Gives the stored files URLs of this page in the project's data. Returns them by the former ones. */
export function restorePageFiles(
  content: { resources?: { resources?: { file: string }[] } },
  files: PageFiles,
): Map<string, string> {
  const newUrls = new Map(Object.entries(files).map(([url, blob]) => [url, URL.createObjectURL(blob)]));
  for (const resource of content.resources?.resources ?? [])
    resource.file = newUrls.get(resource.file) ?? resource.file;
  return newUrls;
}
