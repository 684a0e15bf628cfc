/** What running games have to reload after a change. */
export interface HotReloadRequest {
  /** Data and code. Games find by themselves which scripts have changed. */
  shouldReload: boolean;
  shouldReloadResources: boolean;
  /** Restarts the game instead of patching it while it runs. */
  shouldHardReload: boolean;
  /** For the logs: each sender adds its own. */
  reasons: string[];
}

export const noHotReloadRequest: HotReloadRequest = {
  shouldReload: false,
  shouldReloadResources: false,
  shouldHardReload: false,
  reasons: [],
};

export const mergeHotReloadRequests = (a: HotReloadRequest, b: HotReloadRequest): HotReloadRequest => ({
  shouldReload: a.shouldReload || b.shouldReload,
  shouldReloadResources: a.shouldReloadResources || b.shouldReloadResources,
  shouldHardReload: a.shouldHardReload || b.shouldHardReload,
  // Hours of editing on the canvas give the same few reasons.
  reasons: [...new Set([...a.reasons, ...b.reasons])],
});

export const needsHotReload = (request: HotReloadRequest): boolean =>
  request.shouldReload || request.shouldReloadResources || request.shouldHardReload;
