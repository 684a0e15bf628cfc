import type { BehaviorData, InstanceData, SceneData } from '@core/tables/savedFormat';
import { makeColor } from '../colors';
import type { RuntimeGame } from '../game/RuntimeGame';
import type { HeldInput } from '../input/InputManager';
import {
  type EventHashes,
  type ExtensionCallbacks,
  eventHashes,
  extensionCallbacks,
  type SceneEvents,
  sceneCodes,
} from '../registry';
import { guard } from '../reportError';
import type { VariablesContainer } from '../variables/VariablesContainer';
import { VariablesContainer as Variables } from '../variables/VariablesContainer';
import type { AsyncTask, ManualTask } from './AsyncTask';
import {
  AsyncTasksManager,
  type Continuation,
  type LocalVariables,
  type PickedObjects,
} from './AsyncTasksManager';
import { followEvents } from './followEvents';
import { type Area, InstanceContainer } from './InstanceContainer';
import { OnceTriggers } from './OnceTriggers';
import { TimeManager } from './TimeManager';
import type { Timers } from './Timer';

/** The scene change that events requested; it happens at the end of their frame. */
export type SceneRequest =
  | { kind: 'replace'; sceneName: string; stopsOthers: boolean }
  | { kind: 'push'; sceneName: string }
  | { kind: 'pop' }
  | { kind: 'stopGame' };

/** A running scene, or one paused under another. */
export class RuntimeScene extends InstanceContainer {
  static readonly notSaved: readonly string[] = [
    '_name',
    'data',
    'request',
    'wasJustResumed',
    '_variables',
    'extensionVariables',
    'endOfStep',
    'hashes',
    '_instances',
    '_objects',
    '_layers',
    'deletedSince',
    'layersInOrder',
    'latestLayer',
    'allInstances',
    'changedObjects',
    'deletedObjects',
    'renderer',
  ];

  readonly _name: string;
  _variables: VariablesContainer;
  _timeManager = new TimeManager();
  _asyncTasksManager = new AsyncTasksManager();
  /** 0xRRGGBB */
  backgroundColor: number;
  request: SceneRequest | null = null;
  /** Whose objects a preview has added to those of the scene. */
  externalLayoutName = '';

  private events: SceneEvents = () => {};
  /** Those of the events that run. */
  private hashes: EventHashes | undefined;
  readonly onceTriggers = new OnceTriggers();
  private readonly extensionVariables = new Map<string, VariablesContainer>();
  readonly #startOfEvents: (() => void)[] = [];
  private readonly endOfStep: (() => void)[] = [];
  private frameNumber = 0;
  private wasJustResumed = false;
  /** What the player let go of while another scene was open over this one counts as released in the first frame after it. */
  #heldBeforePause: HeldInput | null = null;

  constructor(
    readonly game: RuntimeGame,
    public data: SceneData,
  ) {
    super();
    this._name = data.name;
    this._variables = new Variables(data.variables);
    this.backgroundColor = readBackground(data);
    this.declareObjects([...(game.data.objects ?? []), ...(data.objects ?? [])]);
    this.declareLayers(data.layers ?? []);
    this.renderer = game.renderer?.addScene(this) ?? null;
  }

  /** Fills the scene. Behaviors and `onSceneLoaded` may rely on all of its instances. */
  start(externalLayoutName = ''): void {
    this.externalLayoutName = externalLayoutName;
    // What extensions set up for the game is there when objects are created.
    if (this.game.isFirstSceneStart()) this.callExtensions('onFirstSceneLoaded');
    this.createInstances(this.getPlacedInstances());
    if (externalLayoutName) this.createObjectsFromExternalLayout(externalLayoutName, 0, 0, 0);
    this.startEvents();
    this.callExtensions('onSceneLoaded');
  }
  /** Runs at the start, and after the code of the events was reloaded. */
  startEvents(): void {
    const code = sceneCodes.get(this._name);
    this.events = code
      ? (guard(`The events of "${this._name}" couldn't start`, () => code(this)) ?? (() => {}))
      : () => {};
    const tasks = this._asyncTasksManager;
    tasks.tasksWithCallback = followEvents(this, tasks.tasksWithCallback, this.hashes);
    this.hashes = eventHashes.get(this._name);
  }

  /** One frame. `realElapsedTime` is in milliseconds. */
  step(realElapsedTime: number): void {
    this.frameNumber++;
    this._timeManager.update(realElapsedTime);
    const { profiler, input } = this.game;
    if (this.#heldBeforePause) input.noteReleases(this.#heldBeforePause);
    profiler?.begin('Objects (before events)');
    this.forEachInstance((object) => object.stepPreEvents());
    profiler?.end();
    profiler?.begin('Events');
    this.callExtensions('onScenePreEvents');
    for (const run of this.#startOfEvents.splice(0)) run();
    guard(`An event of "${this._name}" failed`, () => {
      this._asyncTasksManager.update(this.getElapsedTime());
      this.events();
    });
    this.callExtensions('onScenePostEvents');
    profiler?.end('Events');
    profiler?.begin('Objects (after events)');
    this.forEachInstance((object) => object.stepPostEvents());
    for (const run of this.endOfStep.splice(0)) guard(`The end of a frame of "${this._name}" failed`, run);
    this.forgetDeletedObjects();
    profiler?.end();
    this.wasJustResumed = false;
    this.#heldBeforePause = this.request?.kind === 'push' ? input.getHeld() : null;
  }

  /** Runs once, when physics has moved all bodies in this frame, and events have moved nothing yet. */
  runBeforeEvents(run: () => void): void {
    this.#startOfEvents.push(run);
  }
  /** Runs once, after all objects and behaviors have had this frame's step. */
  runAtEndOfStep(run: () => void): void {
    this.endOfStep.push(run);
  }

  /** Updates the renderers of the scene, without rendering yet. */
  render(): void {
    for (const layer of this.layersInOrder) layer.followBaseLayer();
    this.renderObjects();
    this.renderer?.updateLayers();
  }
  /** In place of `render` in a frame that isn't drawn, so that the game plays the same. */
  updateCameras(): void {
    for (const layer of this.layersInOrder) layer.followBaseLayer();
    this.renderer?.updateCameras();
  }

  onPaused(): void {
    this.callExtensions('onScenePaused');
  }
  onResumed(): void {
    this.wasJustResumed = true;
    this.callExtensions('onSceneResumed');
  }
  /** Nothing of the scene is used after this. */
  unload(): void {
    this.callExtensions('onSceneUnloading');
    this.game.sounds.stopWith(this);
    this.deleteInstances();
    this.destroyRenderer();
  }

  callExtensions(name: keyof ExtensionCallbacks): void {
    for (const [extension, callbacks] of extensionCallbacks)
      if (callbacks[name])
        guard(`${name} of the extension ${extension} failed`, () => callbacks[name]!(this));
  }

  resetBackgroundColor(): void {
    this.backgroundColor = readBackground(this.data);
  }

  getRenderer3DWorldScale(): number {
    const { renderer3DWorldScale: scale = 1 } = this.data;
    return scale > 0 ? scale : 1;
  }
  getName(): string {
    return this._name;
  }
  getScene(): RuntimeScene {
    return this;
  }
  getGame(): RuntimeGame {
    return this.game;
  }
  getPlacedInstances(): readonly InstanceData[] {
    return this.data.instances ?? [];
  }
  getVariables(): VariablesContainer {
    return this._variables;
  }
  /** The scene variables of an extension. */
  getExtensionVariables(extensionName: string): VariablesContainer {
    let variables = this.extensionVariables.get(extensionName);
    if (!variables) {
      variables = new Variables(this.game.findExtension(extensionName)?.sceneVariables);
      this.extensionVariables.set(extensionName, variables);
    }
    return variables;
  }
  /** What all behaviors of that name share on this scene. */
  getBehaviorSharedData(behaviorName: string): BehaviorData | undefined {
    return this.data.behaviorsSharedData?.find(({ name }) => name === behaviorName);
  }

  // --- Time

  /** The elapsed time of this frame, scaled by the scene's time scale. In milliseconds. */
  getElapsedTime(): number {
    return this._timeManager.getElapsedTime();
  }
  getTimeManager(): TimeManager {
    return this._timeManager;
  }
  getTimers(): Timers {
    return this._timeManager.getTimers();
  }
  /** From 1. */
  getFrameNumber(): number {
    return this.frameNumber;
  }
  hasJustBegun(): boolean {
    return this.frameNumber <= 1;
  }
  hasJustResumed(): boolean {
    return this.wasJustResumed;
  }

  // --- For generated code

  /** "Trigger once": true if it wasn't called in the previous frame. */
  triggerOnce(id: number): boolean {
    return this.onceTriggers.trigger(id, this.frameNumber);
  }
  /** Returns the function that waits for a task and then runs the continuation. */
  registerContinuation(
    id: string,
    continuation: Continuation,
  ): (task: AsyncTask, picked: PickedObjects, locals?: LocalVariables) => void {
    this._asyncTasksManager.register(id, continuation);
    return (task, picked, locals = {}) => this._asyncTasksManager.add(task, id, { picked, locals });
  }
  /** For functions, whose events can't be found again by an id. Asynchronous ones pass their own task. */
  runAfter(task: AsyncTask, run: () => void, ownTask?: ManualTask): void {
    this._asyncTasksManager.addCallback(task, run, ownTask);
  }

  // --- Objects

  getAnchorArea(layer: string, isOriginal: boolean): Area {
    return this.getLayer(layer).getUnmovedView(isOriginal);
  }
  onResolutionChanged(oldWidth: number, oldHeight: number): void {
    for (const layer of this.layersInOrder) layer.onResolutionChanged(oldWidth, oldHeight);
  }
}

export const readBackground = ({ r = 0, v = 0, b = 0 }: SceneData): number => makeColor(r, v, b);
