import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { isFetchableUrl, isURL } from '@editor/project/resourceUrls';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { runInPool } from '@foundation/async/runInPool';
import {
  type FetchAllProjectResourcesOptions,
  type ResourceTransferResult,
  reportFailure,
} from './ResourceTransfers';

const mostAtOnce = 20;
/** In milliseconds. */
const timeout = 3000;

/** In the name of a file, a URL would take "#" for the beginning of its fragment. */
const encodeFile = (file: string): string => file.replace(/#|%(?![\da-f]{2})/gi, encodeURIComponent);

/** Resolves the relative resource paths of a project at a web URL to absolute URLs. */
export async function fetchRelativeUrlResources({
  project,
  fileMetadata: { fileIdentifier },
  onProgress,
  signal,
}: Pick<
  FetchAllProjectResourcesOptions,
  'project' | 'fileMetadata' | 'onProgress' | 'signal'
>): Promise<ResourceTransferResult> {
  const erroredResources: ResourceTransferResult['erroredResources'] = [];
  const baseAddress = fileIdentifier.slice(0, fileIdentifier.lastIndexOf('/') + 1);
  if (!isFetchableUrl(baseAddress)) return { erroredResources };

  const relative = project.getResourcesManager().resources.filter(({ file }) => file && !isURL(file));
  let done = 0;
  await runInPool(relative, mostAtOnce, async (resource) => {
    try {
      signal?.throwIfAborted();
      const file = resource.getFile();
      const address = new URL(encodeFile(file), baseAddress).href;
      // Some have waited for the others: a busy computer, or a slow connection, is no missing file.
      const response = await retryIfFailed({ times: 2 }, () =>
        fetch(address, { signal: AbortSignal.timeout(timeout) }),
      );
      // Only its existence matters. Cancel the body: unread responses would use up the browser's connections.
      await response.body?.cancel();
      if (!response.ok) throw new Error(`${address} can't be read (status: ${response.status}).`);
      replaceResourceFile(resource, file, address);
    } catch (error) {
      erroredResources.push(...reportFailure(resource, error as Error));
    }
    onProgress(done++, relative.length);
  });
  return { erroredResources };
}
