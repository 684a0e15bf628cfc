import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { delay } from '@foundation/async/delay';
import { runInPool } from '@foundation/async/runInPool';
import { sha256 } from '@foundation/files/hashes';
import { optionalRequire } from '@foundation/optionalRequire';
import { fetchResourceFile } from './fetchResourceFile';
import { getLocalResourceFullPath } from './localResourceFiles';
import { ResourcesLoader } from './ResourcesLoader';
import { editResources, urlOriginName } from './resourceEdits';
import { getEmbeddedResourcesMapping } from './resourceMetadata';

/** A file that is about to be added, as the store has it. */
export interface StoreFile {
  originName: string;
  originIdentifier: string;
  url: string;
}

const mostAtOnce = 6;
/** In milliseconds. The user waits for it. */
const longestComparison = 15_000;

/**
 * A file of a store that is in the project already isn't added twice. But another program may have changed it there, or
 * removed it: then it loses its origin, so that it stays the user's, and what is added gets the store's file.
 */
export async function disownChangedFiles(project: Project, files: readonly StoreFile[]): Promise<void> {
  const fs = optionalRequire('fs')?.promises;
  if (!fs || files.length === 0) return;
  const toKey = (name: string, identifier: string) => JSON.stringify([name, identifier]);
  const urls = new Map(files.map((file) => [toKey(file.originName, file.originIdentifier), file.url]));
  const { resources } = project.getResourcesManager();
  const added = resources.flatMap((resource) => {
    const [originName, identifier] = [resource.getOriginName(), resource.getOriginIdentifier()];
    const url = identifier && originName !== urlOriginName && urls.get(toKey(originName, identifier));
    return url && !isURL(resource.getFile()) ? [{ name: resource.getName(), url }] : [];
  });

  const changed = new Set<unknown>();
  const comparison = runInPool(added, mostAtOnce, async ({ name, url }) => {
    try {
      const originalUrl = ResourcesLoader.getFullUrl(project, url, { isResourceForCanvas: true });
      const original = await sha256(await fetchResourceFile(originalUrl));
      const own = await fs.readBytes(getLocalResourceFullPath(project, name)).then(
        (bytes) => sha256(new Uint8Array(bytes)),
        () => null,
      );
      if (own !== original) changed.add(name);
    } catch (error) {
      console.warn(`Unable to compare the resource "${name}" with the store's file:`, error);
    }
  });
  // A file that the store hasn't sent by then counts as unchanged.
  await Promise.race([comparison, delay(longestComparison)]);
  if (changed.size === 0 || !project.isAlive) return;
  editResources(project, () => {
    for (const resource of resources) {
      // A map or an atlas shows the changed file, too.
      const embedded = Object.values(getEmbeddedResourcesMapping(resource) ?? {});
      if ([resource.getName(), ...embedded].some((name) => changed.has(name))) resource.setOrigin('', '');
    }
  });
}
