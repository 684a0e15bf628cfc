import { capabilities as capabilitiesOfObjects } from '@core/tables/capabilities';
import type { BehaviorData, GameData, InstanceData, ObjectData } from '@core/tables/savedFormat';
import type { RuntimeBehavior } from './behaviors/RuntimeBehavior';
import type { RuntimeObject } from './objects/RuntimeObject';
import type { ResourceLoader } from './resources/ResourceManager';
import type { InstanceContainer } from './scene/InstanceContainer';
import type { RuntimeScene } from './scene/RuntimeScene';

export type ObjectClass = new (
  container: InstanceContainer,
  data: ObjectData,
  instance?: InstanceData,
) => RuntimeObject;
export type BehaviorClass = new (owner: never, data: BehaviorData) => RuntimeBehavior;

/** The per-frame function of the events of a scene. */
export type SceneEvents = () => void;
export type SceneCode = (scene: RuntimeScene) => SceneEvents;
export type SharedCode = (scene: RuntimeScene, firstTrigger: number) => SceneEvents;
/**
 * Hashes of the events that saves and running scenes refer to. The ids in the code follow from where an event is: an
 * update of the game or a hot reload can change them.
 */
export interface EventHashes {
  /** Of each "trigger once". Their ids begin with 1. */
  readonly onceTriggers: readonly number[];
  /** By id. The names of the events' variables that a continuation takes follow the hash. */
  readonly continuations: Readonly<Record<string, readonly [hash: number, ...locals: string[]]>>;
}

export interface ExtensionCallbacks {
  /** Before the scene has any instance. */
  onFirstSceneLoaded?(scene: RuntimeScene): void;
  onSceneLoaded?(scene: RuntimeScene): void;
  onScenePreEvents?(scene: RuntimeScene): void;
  onScenePostEvents?(scene: RuntimeScene): void;
  /** The views are up to date. What only changes the look for this frame is applied here, and undone after drawing. */
  onBeforeDraw?(scene: RuntimeScene): void;
  onAfterDraw?(scene: RuntimeScene): void;
  onScenePaused?(scene: RuntimeScene): void;
  onSceneResumed?(scene: RuntimeScene): void;
  onSceneUnloading?(scene: RuntimeScene): void;
  /** No more frames are played until the game goes on. */
  onGamePaused?(scene: RuntimeScene): void;
}

/** What the scripts of a page have added to the runtime. Registering again replaces: that is how code is reloaded. */
export const objectClasses = new Map<string, ObjectClass>();
export const behaviorClasses = new Map<string, BehaviorClass>();
/** Capabilities: looking one up as a behavior returns the object itself. */
export const capabilities = new Set<string>();
export const resourceLoaders = new Map<string, ResourceLoader>();
export const sceneCodes = new Map<string, SceneCode>();
const sharedCodes = new Map<string, SharedCode>();
export const eventHashes = new Map<string, EventHashes>();
export const extensionCallbacks = new Map<string, ExtensionCallbacks>();
const gameDataParts = new Map<string, GameData>();

export function registerObject(type: string, objectClass: ObjectClass): void {
  objectClasses.set(type, objectClass);
}
export function registerBehavior(type: string, behaviorClass: BehaviorClass): void {
  behaviorClasses.set(type, behaviorClass);
}
export function registerCapability(type: string): void {
  capabilities.add(type);
}
/** For a kind of resource that only an extension can use. */
export function registerResourceLoader(kind: string, loader: ResourceLoader): void {
  resourceLoaders.set(kind, loader);
}
/** The code of a scene's events, by the scene's name. */
export function registerSceneCode(
  sceneName: string,
  code: SceneCode,
  hashes: EventHashes = { onceTriggers: [], continuations: {} },
): void {
  sceneCodes.set(sceneName, code);
  eventHashes.set(sceneName, hashes);
}
/**
 * The code of events that several scenes have. Their "trigger once" ids follow `firstTrigger`; the scenes register the
 * hashes.
 */
export function registerSharedEvents(name: string, code: SharedCode): void {
  sharedCodes.set(name, code);
}
export const startSharedEvents = (name: string, scene: RuntimeScene, firstTrigger: number): SceneEvents =>
  sharedCodes.get(name)!(scene, firstTrigger);
/** A preview has its data in several scripts, of which an update loads those that have changed. */
export function registerGameData(name: string, part: GameData): void {
  gameDataParts.set(name, part);
}
/**
 * The scenes and external layouts are in the order of their scripts; all else is in the first. Scenes and their objects are
 * copied: the game notes by them what it has loaded, and an update can change the events of a scene without its data.
 */
export function joinGameData(scripts: readonly { name: string }[]): GameData {
  const [common, ...others] = scripts.map(({ name }) => gameDataParts.get(name) ?? {});
  const scenes = others.flatMap(({ layouts = [] }) => layouts);
  return {
    ...common,
    layouts: scenes.map(({ objects = [], ...scene }) => ({
      ...scene,
      objects: objects.map((object) => ({ ...object })),
    })),
    externalLayouts: others.flatMap(({ externalLayouts = [] }) => externalLayouts),
  };
}
/**
 * Lifecycle functions of an extension. Each can come in a script of its own. Scripts that have the same function need
 * different names here: registering again replaces.
 */
export function registerExtensionCallbacks(extensionName: string, callbacks: ExtensionCallbacks): void {
  extensionCallbacks.set(extensionName, { ...extensionCallbacks.get(extensionName), ...callbacks });
}

for (const capability of capabilitiesOfObjects) registerCapability(capability);
