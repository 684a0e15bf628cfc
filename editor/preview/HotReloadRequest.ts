/** What running games have to reload after a change. */
export interface HotReloadRequest {
  /** Scenes, objects, instances. */
  shouldReloadProjectData: boolean;
  /** The code generated from events and extensions. */
  shouldReloadLibraries: boolean;
  shouldReloadResources: boolean;
  /** Restarts the game instead of patching it while it runs. */
  shouldHardReload: boolean;
  /** For the logs: each sender adds its own. */
  reasons: string[];
}

export const noHotReloadRequest: HotReloadRequest = {
  shouldReloadProjectData: false,
  shouldReloadLibraries: false,
  shouldReloadResources: false,
  shouldHardReload: false,
  reasons: [],
};

export const mergeHotReloadRequests = (a: HotReloadRequest, b: HotReloadRequest): HotReloadRequest => ({
  shouldReloadProjectData: a.shouldReloadProjectData || b.shouldReloadProjectData,
  shouldReloadLibraries: a.shouldReloadLibraries || b.shouldReloadLibraries,
  shouldReloadResources: a.shouldReloadResources || b.shouldReloadResources,
  shouldHardReload: a.shouldHardReload || b.shouldHardReload,
  // Hours of editing on the canvas give the same few reasons.
  reasons: [...new Set([...a.reasons, ...b.reasons])],
});

export const needsHotReload = (request: HotReloadRequest): boolean =>
  request.shouldReloadProjectData ||
  request.shouldReloadLibraries ||
  request.shouldReloadResources ||
  request.shouldHardReload;
