/** What running games have to load again after a change. */
export interface HotReloadRequest {
  /** Scenes, objects, instances. */
  shouldReloadProjectData: boolean;
  /** The code made of events and extensions. */
  shouldReloadLibraries: boolean;
  shouldReloadResources: boolean;
  /** The game starts again, rather than being changed while it runs. */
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
  reasons: [...a.reasons, ...b.reasons],
});
