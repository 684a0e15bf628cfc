import type { Easing } from '@core/tables/easings';
import type { CustomObjectTypeData, ExtensionData, GameData, SceneData } from '@core/tables/savedFormat';
import { findEasing } from '../easings';
import { InputManager } from '../input/InputManager';
import type { RuntimeOptions } from '../options';
import { guard, reportError } from '../reportError';
import { loadScript } from '../resources/loadScript';
import { ResourceManager } from '../resources/ResourceManager';
import type { ContainerRenderer } from '../scene/InstanceContainer';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { SoundManager } from '../sounds/SoundManager';
import { Variable } from '../variables/Variable';
import { VariablesContainer } from '../variables/VariablesContainer';
import { adaptResolution, type Size } from './resolution';
import { SceneStack } from './SceneStack';
import { setStorageOwner } from './storageKeys';

/** Renders the game. Without one it runs headless: that is how its rules are tested. */
export interface GameRenderer {
  addScene(scene: RuntimeScene): ContainerRenderer;
  /** Draws the scene on the canvas. */
  draw(scene: RuntimeScene): void;
  /** The game's size changed. */
  resize(): void;
  is3DRenderingAvailable(): boolean;
  /** Average rendering statistics of the last frames, for the profiler. */
  getStatistics?(): Record<string, number>;
  destroy(): void;
}

/** Measures the sections of a frame, while the debugger asks for it. */
export interface FrameProfiler {
  begin(section: string): void;
  /** With a name, also ends the sections inside of it that an error left open. */
  end(section?: string): void;
  endFrame(): void;
}

/** A running game. What happens in a page (canvas, loading screen, frames) is up to `GamePage`. */
export class RuntimeGame {
  _variables: VariablesContainer;
  _sceneStack = new SceneStack(this);
  readonly resources: ResourceManager;
  readonly input = new InputManager();
  readonly sounds: SoundManager;
  renderer: GameRenderer | null = null;
  profiler: FrameProfiler | null = null;
  private readonly extensionVariables = new Map<string, VariablesContainer>();

  private resolution: Size;
  /** What the project and the window make of it. Events can set another. */
  private ownResolution: Size;
  private isRatioKept = true;
  private lastObjectId = 0;
  private wasAnySceneStarted = false;
  private paused = false;
  private hidden = false;
  private cursorShown = true;
  private isStopped = false;

  /** Called with the progress, from 0 to 1, while a scene waits for its resources; with null once it has them. */
  onLoading: (progress: number | null) => void = () => {};
  /** Called when the current scene changes, and with it what the window shows around the game. */
  onSceneChanged: (scene: RuntimeScene) => void = () => {};
  onResolutionChanged: () => void = () => {};
  onCursorShown: (isShown: boolean) => void = () => {};
  onStopped: () => void = () => {};

  constructor(
    public data: GameData,
    public options: RuntimeOptions = {},
  ) {
    Variable.unsetText = data.properties?.useDeprecatedZeroAsDefaultStringVariable ? '0' : '';
    setStorageOwner(data.properties?.savesOwner || data.properties?.projectUuid);
    this._variables = new VariablesContainer(data.variables);
    this.resources = new ResourceManager(data.resources?.resources ?? [], options.resourceToken);
    this.resources.loadEvents = (sceneName) =>
      Promise.all((this.options.sceneScripts?.[sceneName] ?? []).map(loadScript));
    this.resources.onMissedFile = () => {
      guard('A file that arrived late could not be shown', () => this.showAgain());
      this.onPictureOutdated();
    };
    this.sounds = new SoundManager(this.resources);
    this.resolution = { width: this.getOriginalWidth(), height: this.getOriginalHeight() };
    this.ownResolution = this.resolution;
  }

  // --- Playing

  /** Loads what the first scene needs and starts it. */
  async start(): Promise<void> {
    const first = this.findFirstScene();
    if (!first) {
      reportError('The game has no scene to start with.');
      return;
    }
    await this.loadScene(first);
    this._sceneStack.replace(first.name, true, this.options.externalLayoutName);
    this.preloadScenes();
  }
  /** From the first scene, as if the game had just been opened. */
  async restart(): Promise<void> {
    this._sceneStack.clear();
    this.sounds.stopAll();
    this.input.reset();
    this._variables = new VariablesContainer(this.data.variables);
    this.extensionVariables.clear();
    this.setResolution(this.ownResolution.width, this.ownResolution.height);
    this.setKeepsRatio(true);
    this.showCursor(true);
    this.sounds.setGlobalVolume(100);
    this.wasAnySceneStarted = false;
    this.isStopped = false;
    await this.start();
  }
  private findFirstScene(): SceneData | undefined {
    const { layouts = [], firstLayout } = this.data;
    const find = (name?: string) => layouts.find((scene) => scene.name === name);
    return find(this.options.sceneName) ?? find(firstLayout) ?? layouts[0];
  }
  async loadScene(scene: SceneData): Promise<void> {
    this.onLoading(0);
    await this.resources.loadScene(this.data, scene, this.onLoading);
    this.onLoading(null);
  }
  /** In the background, in the order of the project, so that going there takes no time. */
  preloadScenes(): void {
    const mode = this.data.properties?.sceneResourcesPreloading ?? 'at-startup';
    const scenes = (this.data.layouts ?? []).filter(({ resourcesPreloading = 'inherit' }) =>
      resourcesPreloading === 'inherit' ? mode === 'at-startup' : resourcesPreloading === 'at-startup',
    );
    void this.resources.preloadScenes(this.data, scenes);
  }

  /** One frame. `realElapsedTime` is in milliseconds. */
  step(realElapsedTime: number): void {
    this.resources.retryLost();
    if (!this.paused && !this.isStopped) this._sceneStack.step(this.limitTime(realElapsedTime));
    this.input.onFrameEnded();
  }
  /** Clamps the delta time: no frame lasts longer than the minimum frame rate allows. */
  private limitTime(elapsedTime: number): number {
    const { minFPS = 20 } = this.data.properties ?? {};
    return minFPS > 0 ? Math.min(elapsedTime, 1000 / minFPS) : elapsedTime;
  }
  render(): void {
    const scene = this._sceneStack.getCurrentScene();
    if (!scene) return;
    scene.render();
    scene.callExtensions('onBeforeDraw');
    this.renderer?.draw(scene);
    scene.callExtensions('onAfterDraw');
  }

  /** Called when something to show arrives between frames, for a host that doesn't draw all the time. */
  onPictureOutdated = (): void => {};

  /** Fields were changed externally: invalidates all caches. */
  showAgain(): void {
    for (const scene of this._sceneStack._stack) scene.showAgain();
  }

  isPaused(): boolean {
    return this.paused;
  }
  pause(isPaused: boolean): void {
    if (isPaused === this.paused) return;
    this.paused = isPaused;
    this.updateSounds();
    if (isPaused) this._sceneStack.getCurrentScene()?.callExtensions('onGamePaused');
  }
  /** Browsers pause the animation frames of a hidden page, but not its music. */
  onVisibilityChanged(isHidden: boolean): void {
    this.hidden = isHidden;
    this.updateSounds();
  }
  private updateSounds(): void {
    if (this.paused || this.hidden) this.sounds.pauseAll();
    else this.sounds.resumeAll();
  }
  /** Whether the mouse's cursor is seen on the game. */
  isCursorShown(): boolean {
    return this.cursorShown;
  }
  showCursor(isShown: boolean): void {
    this.cursorShown = isShown;
    this.onCursorShown(isShown);
  }
  stop(): void {
    if (this.isStopped) return;
    this.isStopped = true;
    this.sounds.stopAll();
    this.onStopped();
  }
  wasStopped(): boolean {
    return this.isStopped;
  }
  /** Frees everything that the garbage collector doesn't. */
  dispose(): void {
    this.isStopped = true;
    this._sceneStack.clear();
    this.sounds.stopAll();
    this.renderer?.destroy();
    this.renderer = null;
  }

  // --- What scenes ask for

  takeObjectId(): number {
    return ++this.lastObjectId;
  }
  isFirstSceneStart(): boolean {
    const isFirst = !this.wasAnySceneStarted;
    this.wasAnySceneStarted = true;
    return isFirst;
  }
  showSceneSettings(): void {
    const scene = this._sceneStack.getCurrentScene();
    if (scene) this.onSceneChanged(scene);
  }
  areNewObjectsAtZOrderZero(): boolean {
    return this.data.properties?.useDeprecatedZeroAsDefaultZOrder ?? false;
  }
  findScene(name: string): SceneData | undefined {
    return this.data.layouts?.find((scene) => scene.name === name);
  }
  /** By its full type, `Extension::Object`. */
  findCustomObjectType(type: string): CustomObjectTypeData | undefined {
    const [extension = '', object] = type.split('::');
    return this.findExtension(extension)?.eventsBasedObjects?.find(({ name }) => name === object);
  }
  findExtension(name: string): ExtensionData | undefined {
    return this.data.eventsFunctionsExtensions?.find((extension) => extension.name === name);
  }

  getVariables(): VariablesContainer {
    return this._variables;
  }
  /** The global variables of an extension. */
  getExtensionVariables(extensionName: string): VariablesContainer {
    let variables = this.extensionVariables.get(extensionName);
    if (!variables) {
      variables = new VariablesContainer(this.findExtension(extensionName)?.globalVariables);
      this.extensionVariables.set(extensionName, variables);
    }
    return variables;
  }
  /** A value that the project gives to an extension, for the whole game. */
  getExtensionProperty(extensionName: string, propertyName: string): string {
    return this.data.properties?.extensionProperties?.[extensionName]?.[propertyName] ?? '';
  }
  /** Resolves an easing: one of the project, a built-in one or a cubic-bezier string. */
  getEasing(name: string): Easing {
    return findEasing(name, this.data.namedEasings);
  }
  getSceneStack(): SceneStack {
    return this._sceneStack;
  }

  // --- Size. The game is rendered at its resolution, then stretched to the window.

  getOriginalWidth(): number {
    return this.data.properties?.windowWidth || 800;
  }
  getOriginalHeight(): number {
    return this.data.properties?.windowHeight || 600;
  }
  getResolutionWidth(): number {
    return this.resolution.width;
  }
  getResolutionHeight(): number {
    return this.resolution.height;
  }
  setResolution(width: number, height: number): void {
    const old = this.resolution;
    const size = { width: Math.max(1, Math.round(width)), height: Math.max(1, Math.round(height)) };
    if (size.width === old.width && size.height === old.height) return;
    this.resolution = size;
    this._sceneStack.onResolutionChanged(old.width, old.height);
    this.renderer?.resize();
    this.onResolutionChanged();
  }
  /** Whether the game keeps its aspect ratio when it is stretched to the window. */
  keepsRatio(): boolean {
    return this.isRatioKept;
  }
  setKeepsRatio(isRatioKept: boolean): void {
    this.isRatioKept = isRatioKept;
    this.onResolutionChanged();
  }
  /** The window was resized. At the start the resolution follows it; later only when the project says so. */
  onWindowResized(size: Size, isStart = false): void {
    const { sizeOnStartupMode = '', adaptGameResolutionAtRuntime = false } = this.data.properties ?? {};
    if (!isStart && !adaptGameResolutionAtRuntime) return;
    const original = { width: this.getOriginalWidth(), height: this.getOriginalHeight() };
    const { width, height } = adaptResolution(sizeOnStartupMode, original, size);
    if (!sizeOnStartupMode) return;
    this.setResolution(width, height);
    this.ownResolution = this.resolution;
  }
}
