/**
 * The core script: the whole engine except the renderers. All that is exported here is on the global `vnrt`, for the
 * scripts of extensions, generated code and code events. Another script that imports this file finds it there.
 */
import { registerBuiltInBehaviors } from './behaviors/builtInBehaviors';
import { registerBuiltInObjects } from './objects/builtInObjects';

export * from './angles';
export { ConfiguredBehavior } from './behaviors/ConfiguredBehavior';
export { EventsBasedBehavior } from './behaviors/EventsBasedBehavior';
export { FloorWatch } from './behaviors/FloorWatch';
export { type HeldPart, RuntimeBehavior, restingReach } from './behaviors/RuntimeBehavior';
export { castRay, isPointInPolygon, isPolygonNear, type Polygon } from './collisions/polygons';
export * from './colors';
export { readTextLook, type TextLook } from './drawing/textLook';
export { type Effect, EffectList, getEffectParameters, makeEffectData } from './effects/EffectList';
export { addGameCompanion, GamePage, setRendererFactory, startGame } from './game/GamePage';
export { getLocalStorage } from './game/localStorage';
export { type FrameProfiler, type GameRenderer, RuntimeGame } from './game/RuntimeGame';
export { getStorageKey, setStorageOwner } from './game/storageKeys';
export { focusField, isTrying, stopTrying, tryUntilGranted } from './input/gestures';
export { InputManager, type Touch } from './input/InputManager';
export { NamedItems } from './NamedItems';
export * from './numbers';
export { AnimationChoices } from './objects/AnimationChoices';
export { BoxRuntimeObject } from './objects/BoxRuntimeObject';
export { CustomRuntimeObject } from './objects/custom/CustomRuntimeObject';
export { getChangedValues } from './objects/custom/properties';
export { Forces } from './objects/Forces';
export { getInitialVariables, withOwnProperties } from './objects/ownValues';
export { type PanelMargins, PanelSpriteRuntimeObject } from './objects/PanelSpriteRuntimeObject';
export {
  type EmittedParticle,
  ParticleEmitterRuntimeObject,
} from './objects/ParticleEmitterRuntimeObject';
export { type ObjectRenderer, RuntimeObject, type SeenPoint } from './objects/RuntimeObject';
export { type Brush, type Shape, ShapePainterRuntimeObject } from './objects/ShapePainterRuntimeObject';
export * from './objects/sceneCoordinates';
export { SpriteRuntimeObject } from './objects/sprite/SpriteRuntimeObject';
export { type TextRenderer, TextRuntimeObject } from './objects/TextRuntimeObject';
export { TiledSpriteRuntimeObject } from './objects/TiledSpriteRuntimeObject';
export * from './random';
export * from './registry';
export { forgetReportedErrors, guard, reportError, setFailureListener } from './reportError';
export { type FileProvider, findFileUrl, setFileProvider } from './resources/fileUrls';
export { type Library, loadLibrary, waitForLibraries } from './resources/libraries';
export { LostFileError, loadFile } from './resources/loadFile';
export { runScript, type ScriptFile } from './resources/loadScript';
export { type ResourceLoader, ResourceManager } from './resources/ResourceManager';
export * from './savedClasses';
export {
  AsyncTask,
  getOutcomes,
  ManualTask,
  type Outcomes,
  PreloadTask,
  PromiseTask,
  TaskGroup,
  WaitTask,
} from './scene/AsyncTask';
export { type EventsFunctionArguments, EventsFunctionContext } from './scene/EventsFunctionContext';
export { followEvents, type Waits } from './scene/followEvents';
export { type ContainerRenderer, InstanceContainer } from './scene/InstanceContainer';
export { Layer, type Point } from './scene/Layer';
export { OnceTriggers } from './scene/OnceTriggers';
export { perScene, savedSceneStates } from './scene/perScene';
export { RuntimeScene, readBackground } from './scene/RuntimeScene';
export { Timers } from './scene/Timer';
export { makeMediaFile, releaseMediaElement } from './sounds/mediaElements';
export { evtTools } from './tools/index';
export { Variable } from './variables/Variable';
export { VariablesContainer } from './variables/VariablesContainer';

registerBuiltInObjects();
registerBuiltInBehaviors();
