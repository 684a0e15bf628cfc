import type { Project } from '@core/library';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { getAllResources } from '@editor/resources/getAllResources';
import { updateResourceJsonMetadata } from '@editor/resources/resourceMetadata';
import { type ResourceTransferResult, reportFailure } from '@editor/storage/ResourceTransfers';
import { isBoughtFile } from '@foundation/files/boughtFiles';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { isFileOfEditor } from '@foundation/files/editorSite';
import {
  extractFilenameFromProjectResourceUrl,
  isProjectResourcesUrl,
} from '@foundation/files/projectResourcesUrls';
import { extname } from 'pathe';

/**
 * Gives the project files of its own: "blob:" URLs, whose content is saved with it. Those in the cloud go with the project
 * that it was copied from, those of templates can change with the next version of the editor, and bought ones only open in
 * this page.
 */
export async function keepResourcesInBrowser({
  project,
  onProgress,
  signal,
}: {
  project: Project;
  onProgress(done: number, total: number): void;
  signal?: AbortSignal;
}): Promise<ResourceTransferResult> {
  const urlContainers = getAllResources(project.getResourcesManager()).flatMap((resource) => {
    const url = resource.getFile();
    return isProjectResourcesUrl(url) || isFileOfEditor(url) || isBoughtFile(url) ? { resource, url } : [];
  });
  const results = await downloadUrlsToBlobs({ urlContainers, onProgress, signal });
  return {
    erroredResources: results.flatMap(({ item: { resource, url }, blob, error }) => {
      if (!blob) return reportFailure(resource, error);
      if (replaceResourceFile(resource, url, URL.createObjectURL(blob)))
        updateResourceJsonMetadata(resource, {
          extension: extname(extractFilenameFromProjectResourceUrl(url)),
        });
      return [];
    }),
  };
}
