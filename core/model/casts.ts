import { castObject } from '../binding/BoundObject';
import { AdMobObject } from './objects/AdMobObject';
import { CustomObjectConfiguration } from './objects/CustomObjectConfiguration';
import { Model3DObjectConfiguration } from './objects/Model3DObjectConfiguration';
import type { ObjectConfiguration } from './objects/ObjectConfiguration';
import { ObjectJsImplementation } from './objects/ObjectJsImplementation';
import { PanelSpriteObject } from './objects/PanelSpriteObject';
import { ParticleEmitterObject } from './objects/ParticleEmitterObject';
import { ShapePainterObject } from './objects/ShapePainterObject';
import { SpineObjectConfiguration } from './objects/SpineObjectConfiguration';
import { SpriteObject } from './objects/sprites/SpriteObject';
import { TextEntryObject } from './objects/TextEntryObject';
import { TextObject } from './objects/TextObject';
import { TiledSpriteObject } from './objects/TiledSpriteObject';
import { ImageResource } from './resources/ImageResource';
import type { Resource } from './resources/Resource';

/* Casts an object configuration, or a resource, to the class of its type. */

export const asSpriteConfiguration = (object: ObjectConfiguration): SpriteObject =>
  castObject(object, SpriteObject);
export const asTiledSpriteConfiguration = (object: ObjectConfiguration): TiledSpriteObject =>
  castObject(object, TiledSpriteObject);
export const asPanelSpriteConfiguration = (object: ObjectConfiguration): PanelSpriteObject =>
  castObject(object, PanelSpriteObject);
export const asTextObjectConfiguration = (object: ObjectConfiguration): TextObject =>
  castObject(object, TextObject);
export const asShapePainterConfiguration = (object: ObjectConfiguration): ShapePainterObject =>
  castObject(object, ShapePainterObject);
export const asAdMobConfiguration = (object: ObjectConfiguration): AdMobObject =>
  castObject(object, AdMobObject);
export const asTextEntryObject = (object: ObjectConfiguration): TextEntryObject =>
  castObject(object, TextEntryObject);
export const asParticleEmitterConfiguration = (object: ObjectConfiguration): ParticleEmitterObject =>
  castObject(object, ParticleEmitterObject);
export const asObjectJsImplementation = (object: ObjectConfiguration): ObjectJsImplementation =>
  castObject(object, ObjectJsImplementation);
export const asCustomObjectConfiguration = (object: ObjectConfiguration): CustomObjectConfiguration =>
  castObject(object, CustomObjectConfiguration);
export const asModel3DConfiguration = (object: ObjectConfiguration): Model3DObjectConfiguration =>
  castObject(object, Model3DObjectConfiguration);
export const asSpineConfiguration = (object: ObjectConfiguration): SpineObjectConfiguration =>
  castObject(object, SpineObjectConfiguration);
export const asImageResource = (resource: Resource): ImageResource => castObject(resource, ImageResource);
