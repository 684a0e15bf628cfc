export { Behavior } from './behaviors/Behavior';
export { BehaviorJsImplementation } from './behaviors/BehaviorJsImplementation';
export { BehaviorSharedDataJsImplementation } from './behaviors/BehaviorSharedDataJsImplementation';
export { BehaviorsSharedData } from './behaviors/BehaviorsSharedData';
export * from './casts';
export { EditorSettings } from './EditorSettings';
export { NamedEasing } from './easings/NamedEasing';
export { NamedEasingsContainer } from './easings/NamedEasingsContainer';
export { Effect } from './effects/Effect';
export { EffectsContainer } from './effects/EffectsContainer';
export { ExternalEventsFolderOrExternalEvents } from './folders/ExternalEventsFolderOrExternalEvents';
export { ExternalLayoutFolderOrExternalLayout } from './folders/ExternalLayoutFolderOrExternalLayout';
export { LayoutFolderOrLayout } from './folders/LayoutFolderOrLayout';
export { ObjectFolderOrObject } from './folders/ObjectFolderOrObject';
export { TestFolderOrTest } from './folders/TestFolderOrTest';
export { Polygon2d, removeFromVectorPolygon2d, VectorPolygon2d } from './geometry/Polygon2d';
export { removeFromVectorVector2f, Vector2f, VectorVector2f } from './geometry/Vector2f';
export { HighestZOrderFinder } from './instances/HighestZOrderFinder';
export { InitialInstance } from './instances/InitialInstance';
export { InitialInstanceJSFunctor } from './instances/InitialInstanceJSFunctor';
export { InitialInstancesContainer } from './instances/InitialInstancesContainer';
export { Layer } from './layers/Layer';
export { LayersContainer } from './layers/LayersContainer';
export { AdMobObject } from './objects/AdMobObject';
export { BehaviorDefaultFlagClearer } from './objects/BehaviorDefaultFlagClearer';
export { Model3DAnimation, SpineAnimation } from './objects/ClipAnimation';
export { CustomObjectConfiguration } from './objects/CustomObjectConfiguration';
export { Model3DObjectConfiguration } from './objects/Model3DObjectConfiguration';
export { ObjectConfiguration } from './objects/ObjectConfiguration';
export { ObjectGroup } from './objects/ObjectGroup';
export { ObjectGroupsContainer } from './objects/ObjectGroupsContainer';
export {
  deepClone as _deepCloneForObjectJsImplementationContent,
  ObjectJsImplementation,
} from './objects/ObjectJsImplementation';
export { ObjectsContainer } from './objects/ObjectsContainer';
export { PanelSpriteObject } from './objects/PanelSpriteObject';
export { ParticleEmitterObject } from './objects/ParticleEmitterObject';
export { ShapePainterObject } from './objects/ShapePainterObject';
export { SpineObjectConfiguration } from './objects/SpineObjectConfiguration';
export { Animation } from './objects/sprites/Animation';
export { Direction } from './objects/sprites/Direction';
export { Point } from './objects/sprites/Point';
export { Sprite } from './objects/sprites/Sprite';
export { SpriteAnimationList } from './objects/sprites/SpriteAnimationList';
export { SpriteObject } from './objects/sprites/SpriteObject';
export { TextEntryObject } from './objects/TextEntryObject';
export { TextObject } from './objects/TextObject';
export { TiledSpriteObject } from './objects/TiledSpriteObject';
export { vnObject, vnObject as Object } from './objects/vnObject';
export { ImageResource } from './resources/ImageResource';
export {
  AtlasResource,
  AudioResource,
  BitmapFontResource,
  FontResource,
  JavaScriptResource,
  JsonResource,
  Model3DResource,
  SpineResource,
  TilemapResource,
  TilesetResource,
  VideoResource,
} from './resources/kinds';
export { Resource } from './resources/Resource';
export { ResourcesContainer, ResourcesContainer as ResourcesManager } from './resources/ResourcesContainer';
export { Test } from './tests/Test';
export { TestsContainer } from './tests/TestsContainer';
export { Variable } from './variables/Variable';
export { VariablesContainer } from './variables/VariablesContainer';
