import type { GameData, ObjectData, ResourceData, SceneData } from '@core/tables/savedFormat';
import { resourceLoaders } from '../registry';
import { reportError } from '../reportError';
import { FontLoader } from './FontLoader';
import { getKnownFileUrl } from './fileUrls';
import { JsonLoader } from './JsonLoader';
import { waitForLibraries } from './libraries';
import { isFileLost } from './loadFile';
import { TextLoader } from './TextLoader';

/** Loads, caches and provides the resources of some kinds. */
export interface ResourceLoader {
  load(resource: ResourceData, url: string): Promise<void>;
  /** What is shown can still be drawn afterwards: until the changed file has loaded, the game goes on with the old one. */
  unload(resource: ResourceData, isShown?: boolean): void;
}

/** Provides image sizes. Without a renderer all have the size of the placeholder. */
export interface Images {
  getSize(name: string): { width: number; height: number };
  isLoaded(name: string): boolean;
}

interface Load {
  resource: ResourceData;
  done: Promise<void>;
  /** One that was lost on its way is loaded again when something asks for it. One that is missing for good isn't. */
  state: 'loading' | 'lost' | 'settled';
  /** Since it first failed, by `performance.now()`. */
  lostSince?: number;
  retryAt?: number;
}

/**
 * In milliseconds, between attempts to load a lost file while the game plays without it. They grow with the time that it
 * has been lost: some files are blocked for good.
 */
const retryPause = { shortest: 5000, longest: 30_000 };

/** The maximum number of concurrent downloads. */
const parallelLoads = 16;

/** The files of a game: which there are, which are loaded, and what loads each kind. */
export class ResourceManager {
  private readonly resources = new Map<string, ResourceData>();
  private readonly loaders = new Map<string, ResourceLoader>();
  /**
   * By name: loaded or in flight, with the data that it was loaded from, which the editor may have changed or deleted
   * since. One that failed stays, and its loader returns a placeholder.
   */
  private readonly loads = new Map<string, Load>();
  /**
   * The names of files that were lost when the game needed them. It goes on without them, and doesn't wait for them again:
   * they are loaded in the background.
   */
  private readonly missed = new Set<string>();
  /** Called when one of them has arrived. */
  onMissedFile: () => void = () => {};
  /** By their data: one that the editor has changed can need other files. */
  private readonly scenes = new WeakMap<SceneData, 'incomplete' | 'loaded'>();
  private readonly loadedObjects = new WeakSet<ObjectData>();
  images: Images = { getSize: () => ({ width: 32, height: 32 }), isLoaded: () => true };
  readonly json = new JsonLoader();
  readonly texts = new TextLoader();
  readonly fonts = new FontLoader();

  constructor(
    resources: readonly ResourceData[],
    private readonly token?: { addressPrefix: string; token: string },
  ) {
    this.setResources(resources);
    for (const kind of ['json', 'tilemap', 'tileset']) this.setLoader(kind, this.json);
    for (const kind of ['bitmapFont', 'atlas']) this.setLoader(kind, this.texts);
    this.setLoader('font', this.fonts);
  }

  setResources(resources: readonly ResourceData[]): void {
    this.resources.clear();
    for (const resource of resources) this.resources.set(resource.name, resource);
  }
  setLoader(kind: string, loader: ResourceLoader): void {
    this.loaders.set(kind, loader);
  }
  private findLoader(kind: string): ResourceLoader | undefined {
    return this.loaders.get(kind) ?? resourceLoaders.get(kind);
  }

  find(name: string): ResourceData | undefined {
    return this.resources.get(name);
  }
  /** The resource of that name, or the one for that file. */
  findByNameOrFile(name: string): ResourceData | undefined {
    return this.find(name) ?? [...this.resources.values()].find(({ file }) => file === name);
  }
  getAll(kind: string): ResourceData[] {
    return [...this.resources.values()].filter((resource) => resource.kind === kind);
  }
  /** For a file that refers to other files: the names of their resources, by their paths inside of it. */
  getEmbeddedResources(name: string): Readonly<Record<string, string>> {
    try {
      return JSON.parse(this.find(name)?.metadata || '{}').embeddedResourcesMapping ?? {};
    } catch (error) {
      reportError(`The metadata of the resource "${name}" is malformed.`, error);
      return {};
    }
  }
  /** For code that loads a file by itself. In some previews that only works once the game has loaded it, too. */
  getUrl(resource: ResourceData): string {
    return getKnownFileUrl(this.getPath(resource));
  }
  private getPath({ file }: ResourceData): string {
    if (!this.token || !file.startsWith(this.token.addressPrefix)) return file;
    return `${file}${file.includes('?') ? '&' : '?'}vn_resource_token=${encodeURIComponent(this.token.token)}`;
  }

  /** Loads a resource unless it is cached. A failure is reported and never ends the game. */
  load(name: string): Promise<void> {
    const known = this.loads.get(name);
    if (known && known.state !== 'lost') return known.done;
    const resource = this.find(name);
    const loader = resource && this.findLoader(resource.kind);
    if (!loader) return Promise.resolve();
    const load: Load = { resource, done: Promise.resolve(), state: 'loading' };
    this.loads.set(name, load);
    load.done = loader.load(resource, this.getPath(resource)).then(
      () => {
        load.state = 'settled';
        if (this.missed.delete(name)) this.onMissedFile();
      },
      (error: unknown) => {
        load.state = isFileLost(error) ? 'lost' : 'settled';
        const now = performance.now();
        load.lostSince = known?.lostSince ?? now;
        const pause = Math.max(retryPause.shortest, now - load.lostSince);
        load.retryAt = now + Math.min(retryPause.longest, pause);
        const reason = error instanceof Error ? error.message : String(error);
        reportError(`The ${resource.kind} "${name}" can't be loaded (${resource.file}): ${reason}`);
      },
    );
    return load.done;
  }
  /** Tries again for as long as it is lost and still needed. */
  async loadWhileNeeded(name: string, isNeeded: () => boolean): Promise<void> {
    await this.load(name);
    for (let load = this.loads.get(name); load?.state === 'lost' && isNeeded(); load = this.loads.get(name)) {
      const pause = load.retryAt! - performance.now();
      await new Promise((done) => setTimeout(done, pause));
      if (isNeeded()) await this.load(name);
    }
  }
  private unload(name: string, isShown = false): void {
    const load = this.loads.get(name);
    if (!load) return;
    this.loads.delete(name);
    this.findLoader(load.resource.kind)?.unload(load.resource, isShown);
  }
  /** It was changed or deleted while the game runs. */
  async reload(name: string): Promise<void> {
    const isMissed = this.missed.has(name);
    // The old file could arrive after the changed one, and take its place.
    const reloading = Promise.resolve(this.loads.get(name)?.done).then(() => {
      this.unload(name, true);
      if (isMissed) this.missed.add(name);
      return this.load(name);
    });
    if (!isMissed) await reloading;
  }
  getLoadedNames(): string[] {
    return [...this.loads.keys()];
  }

  /** Waits for them, except for those that the game already goes on without. */
  async loadAll(names: readonly string[], onProgress?: (part: number) => void): Promise<void> {
    const awaited = names.filter((name) => !this.missed.has(name));
    this.retryMissed(names);
    await this.loadEach(awaited, onProgress);
  }
  /** In the background. */
  private retryMissed(names: readonly string[]): void {
    if (this.missed.size > 0) void this.loadEach(names.filter((name) => this.missed.has(name)));
  }
  /** Called in each frame. What was freed since isn't loaded again. */
  retryLost(): void {
    if (this.missed.size === 0) return;
    const loads = [...this.missed].flatMap((name) => this.loads.get(name) ?? []);
    const free = parallelLoads - loads.filter(({ state }) => state === 'loading').length;
    const now = performance.now();
    const due = loads.filter(({ state, retryAt = 0 }) => state === 'lost' && retryAt <= now);
    for (const { resource } of due.slice(0, Math.max(0, free))) void this.load(resource.name);
  }
  /** Which of these aren't there, and have yet to be waited for. Something else may be loading them again. */
  private findLost(names: readonly string[]): string[] {
    const isThere = (name: string) => (this.loads.get(name)?.state ?? 'settled') === 'settled';
    return names.filter((name) => !this.missed.has(name) && !isThere(name));
  }
  /** Called once the game has waited for them. */
  private goOnWithoutLost(names: readonly string[]): void {
    for (const name of this.findLost(names)) this.missed.add(name);
  }
  private async loadEach(
    names: readonly string[],
    onProgress: (part: number) => void = () => {},
  ): Promise<void> {
    const waiting = names.slice();
    let done = 0;
    const loadNext = async (): Promise<void> => {
      for (let name = waiting.shift(); name !== undefined; name = waiting.shift()) {
        await this.load(name);
        onProgress(++done / names.length);
      }
    };
    await Promise.all(Array.from({ length: parallelLoads }, loadNext));
  }

  // --- Scenes

  /** Loads the code of a scene's events. */
  loadEvents: (sceneName: string) => Promise<unknown> = async () => {};

  isSceneLoaded(scene: SceneData): boolean {
    return this.scenes.get(scene) === 'loaded';
  }
  /** For a scene that the game waits for: it starts with placeholders for the files that were lost. */
  async loadScene(game: GameData, scene: SceneData, onProgress?: (part: number) => void): Promise<void> {
    const hasEvents = await this.loadEventsAndFiles(game, scene, onProgress);
    this.goOnWithoutLost(this.getNamesFor(game, scene));
    // Without its events, it loads again when the game gets there.
    if (hasEvents) this.scenes.set(scene, 'loaded');
  }
  /** Returns whether the events are there. */
  private async loadEventsAndFiles(
    game: GameData,
    scene: SceneData,
    onProgress?: (part: number) => void,
  ): Promise<boolean> {
    if (!this.isSceneLoaded(scene)) this.scenes.set(scene, 'incomplete');
    const events = this.loadEvents(scene.name).then(
      () => true,
      (error: unknown) => {
        reportError(`The events of "${scene.name}" can't be loaded.`, error);
        return false;
      },
    );
    await this.loadAll(this.getNamesFor(game, scene), onProgress);
    await waitForLibraries();
    return events;
  }
  async preloadScenes(game: GameData, scenes: readonly SceneData[]): Promise<void> {
    for (const scene of scenes) {
      if (this.isSceneLoaded(scene)) continue;
      const hasEvents = await this.loadEventsAndFiles(game, scene);
      // What was lost is tried again when the game gets there.
      const isWhole = this.findLost(this.getNamesFor(game, scene)).length === 0;
      if (hasEvents && isWhole) this.scenes.set(scene, 'loaded');
    }
  }
  onSceneStarted(game: GameData, scene: SceneData): void {
    this.retryMissed(this.getNamesFor(game, scene));
  }
  /** Frees what only a closed scene needed, when its settings say so. Scenes that were preloaded keep theirs. */
  unloadScene(game: GameData, scene: SceneData, openScenes: readonly SceneData[]): void {
    const { resourcesUnloading = 'inherit' } = scene;
    const mode =
      resourcesUnloading === 'inherit' ? game.properties?.sceneResourcesUnloading : resourcesUnloading;
    if (mode !== 'at-scene-exit' || openScenes.includes(scene)) return;
    const findAll = (each: SceneData) => [
      ...this.getNamesFor(game, each),
      ...(each.objects ?? []).flatMap(getUsedNames),
    ];
    this.scenes.delete(scene);
    const preloaded = (game.layouts ?? []).filter((other) => this.scenes.has(other));
    const needed = new Set([...openScenes, ...preloaded].flatMap(findAll));
    for (const name of findAll(scene)) if (!needed.has(name)) this.unload(name);
    for (const object of scene.objects ?? []) this.loadedObjects.delete(object);
  }
  /** Data without such lists, as a game written by hand may have, needs everything. */
  private getNamesFor(game: GameData, scene: SceneData): string[] {
    if (!scene.usedResources) return [...this.resources.keys()];
    return [...(game.usedResources ?? []), ...scene.usedResources].map(({ name }) => name);
  }

  // --- Objects that don't come with their scene

  /** Whether it can play, if with placeholders. */
  isObjectLoaded(object: ObjectData): boolean {
    return !object.usedResources || this.loadedObjects.has(object);
  }
  async loadObject(object: ObjectData): Promise<void> {
    const names = getUsedNames(object);
    await this.loadAll(names);
    this.goOnWithoutLost(names);
    // Its scene may have been closed meanwhile, which frees them.
    const isFreed = (name: string) => !this.loads.has(name) && this.findLoader(this.find(name)?.kind ?? '');
    if (!names.some(isFreed)) this.loadedObjects.add(object);
  }
}

const getUsedNames = ({ usedResources = [] }: ObjectData): string[] => usedResources.map(({ name }) => name);
