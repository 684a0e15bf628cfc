import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { getFileUrl } from '@foundation/desktopBridge';
import { getOpenUrl } from '@foundation/files/boughtFiles';
import { optionalRequire } from '@foundation/optionalRequire';
import { getResource3DPreviewOrRequest } from './resource3DPreview/previewCache';

export interface ResourceUrlOptions {
  /** Marks the request, so that browsers don't answer it with what they cached for an `<img>`, without CORS. */
  isResourceForCanvas?: boolean;
  disableCacheBurst?: boolean;
}

/** The URLs of local files, by their path in the project. They only change when they are burst. */
class ResourceUrlCache {
  readonly #projectCache = new WeakMap<Project, Map<string, string>>();

  getCachedUrl(project: Project, filePath: string): string | undefined {
    return this.#projectCache.get(project)?.get(filePath);
  }

  burstUrl(project: Project, filePath: string): void {
    this.#projectCache.get(project)?.delete(filePath);
  }

  cacheLocalFileUrl(project: Project, filePath: string, url: string, disableCacheBurst: boolean): string {
    const cachedUrl = disableCacheBurst ? url : `${url}?cache=${getCacheStamp()}`;
    const urls = this.#projectCache.get(project) ?? new Map<string, string>();
    this.#projectCache.set(project, urls.set(filePath, cachedUrl));
    return cachedUrl;
  }
}

let cache = new ResourceUrlCache();
let lastStamp = 0;

/** The time, but never the same twice: a file that is burst within a millisecond must still get a new URL. */
function getCacheStamp(): number {
  lastStamp = Math.max(Date.now(), lastStamp + 1);
  return lastStamp;
}

/** The one place where the file of a resource becomes a URL that the page can load. */
export const ResourcesLoader = {
  getFullUrl(project: Project, filePath: string, options: ResourceUrlOptions = {}): string {
    const path = optionalRequire('path');
    if (path && !isURL(filePath))
      return (
        cache.getCachedUrl(project, filePath) ??
        cache.cacheLocalFileUrl(
          project,
          filePath,
          getFileUrl(path.resolve(path.dirname(project.getProjectFile()), filePath)),
          !!options.disableCacheBurst,
        )
      );

    const url = getOpenUrl(filePath);
    if (!options.isResourceForCanvas || /^(data|blob):/.test(url)) return url;
    return `${url}${url.includes('?') ? '&' : '?'}vnUsage=canvas`;
  },

  /** A name that isn't that of a resource is returned as it is: it can be a URL. */
  getResourceFullUrl(project: Project, resourceName: string, options: ResourceUrlOptions = {}): string {
    const resources = project.getResourcesManager();
    if (!resources.hasResource(resourceName)) return resourceName;
    return ResourcesLoader.getFullUrl(project, resources.getResource(resourceName).getFile(), options);
  },

  /** The thumbnail of a 3D model, or null until it is rendered: see `useResource3DPreviewUpdates`. */
  getModel3DPreviewUrl(project: Project, resourceName: string): string | null {
    if (!project.getResourcesManager().hasResource(resourceName)) return null;
    return getResource3DPreviewOrRequest(ResourcesLoader.getResourceFullUrl(project, resourceName));
  },

  /** Gives files that were rewritten new URLs, so that every cache keyed by URL loads them again. */
  burstUrlsCacheForResources(project: Project, resourceNames: readonly string[]): void {
    const resources = project.getResourcesManager();
    for (const name of resourceNames)
      if (resources.hasResource(name)) cache.burstUrl(project, resources.getResource(name).getFile());
  },

  burstAllUrlsCache(): void {
    cache = new ResourceUrlCache();
  },
};
