import type { SceneData } from '@core/tables/savedFormat';
import { reportError } from '../reportError';
import { RuntimeScene, type SceneRequest } from '../scene/RuntimeScene';
import type { RuntimeGame } from './RuntimeGame';

/** In milliseconds, when the events of the next scene were lost on their way. */
const retryDelay = 2000;

/** The scenes that are open: the last one plays, the others wait under it. */
export class SceneStack {
  _stack: RuntimeScene[] = [];
  /** Set while the resources of the next scene load: nothing plays then. */
  private loading: symbol | null = null;

  constructor(private readonly game: RuntimeGame) {}

  getCurrentScene(): RuntimeScene | null {
    return this._stack.at(-1) ?? null;
  }
  isLoading(): boolean {
    return this.loading !== null;
  }

  step(elapsedTime: number): void {
    const scene = this.getCurrentScene();
    if (!scene || this.isLoading()) return;
    scene.step(elapsedTime);
    const { request } = scene;
    scene.request = null;
    if (request) this.handle(request);
  }

  private handle(request: SceneRequest): void {
    if (request.kind === 'stopGame') this.game.stop();
    else if (request.kind === 'pop') this.pop();
    else if (request.kind === 'push') this.push(request.sceneName);
    else this.replace(request.sceneName, request.stopsOthers);
  }

  /** Starts a scene on top of the others, which wait. */
  push(sceneName: string, externalLayoutName?: string): void {
    this.open(sceneName, (data) => {
      const paused = this.getCurrentScene();
      paused?.onPaused();
      this.start(data, externalLayoutName, paused);
    });
  }
  /** Starts a scene in place of the current one, or of all. */
  replace(sceneName: string, stopsOthers = false, externalLayoutName?: string): void {
    this.open(sceneName, (data) => {
      const closed = stopsOthers ? this._stack.splice(0).reverse() : this._stack.splice(-1);
      for (const scene of closed) scene.unload();
      this.start(data, externalLayoutName);
      for (const scene of closed)
        this.game.resources.unloadScene(this.game.data, scene.data, this.getOpenScenes());
    });
  }
  /** Goes back to the scene under the current one. The last scene stays. */
  pop(): void {
    if (this._stack.length < 2) return;
    const scene = this._stack.pop()!;
    scene.unload();
    this.game.resources.unloadScene(this.game.data, scene.data, this.getOpenScenes());
    this.game.showSceneSettings();
    const resumed = this.getCurrentScene()!;
    this.game.sounds.resumeWith(resumed);
    resumed.onResumed();
  }
  /** Shows a scene in place of all others without playing it: everything stays as it was placed in the editor. */
  show(data: SceneData): RuntimeScene {
    this.clear();
    const scene = new RuntimeScene(this.game, data);
    this._stack.push(scene);
    scene.createInstances(data.instances ?? []);
    this.game.showSceneSettings();
    return scene;
  }
  clear(): void {
    this.loading = null;
    for (const scene of this._stack.splice(0).reverse()) scene.unload();
  }
  private getOpenScenes(): SceneData[] {
    return this._stack.map((scene) => scene.data);
  }

  private open(sceneName: string, start: (data: SceneData) => void): void {
    const data = this.game.findScene(sceneName);
    if (!data) {
      reportError(`There is no scene "${sceneName}" to go to: the current one goes on.`);
      return;
    }
    this.loading = null;
    if (this.game.resources.isSceneLoaded(data)) {
      start(data);
      return;
    }
    const loading = Symbol(sceneName);
    this.loading = loading;
    void this.load(data, loading).then(() => {
      // The game may have been stopped or sent elsewhere meanwhile.
      if (this.loading !== loading) return;
      this.loading = null;
      // By its name again: a hot reload may have brought another version meanwhile.
      this.open(sceneName, start);
    });
  }
  /** No scene starts without its events: nothing would happen there, and none would lead out of it. */
  private async load(data: SceneData, loading: symbol): Promise<void> {
    await this.game.loadScene(data);
    while (this.loading === loading && !this.game.resources.isSceneLoaded(data)) {
      await new Promise((done) => setTimeout(done, retryDelay));
      await this.game.loadScene(data);
    }
  }

  private start(data: SceneData, externalLayoutName?: string, paused?: RuntimeScene | null): void {
    const { sounds } = this.game;
    if (data.stopSoundsOnStartup ?? true) paused ? sounds.pauseWith(paused) : sounds.stopHeard();
    const scene = new RuntimeScene(this.game, data);
    this._stack.push(scene);
    this.game.showSceneSettings();
    scene.start(externalLayoutName);
    this.game.resources.onSceneStarted(this.game.data, data);
  }

  onResolutionChanged(oldWidth: number, oldHeight: number): void {
    for (const scene of this._stack) scene.onResolutionChanged(oldWidth, oldHeight);
  }
}
