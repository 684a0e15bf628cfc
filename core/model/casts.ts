/*
 * Narrows a general object configuration to a concrete class, with one function for each class it
 * supports. Each function hands its argument to castObject together with the class itself, so the
 * classes are imported as values, while ObjectConfiguration serves only as a type. Nothing here
 * looks at which type the object has: the caller picks the function, and so has to know the type
 * beforehand.
 */
import { castObject } from '../binding/BoundObject';
import { CustomObjectConfiguration } from './objects/CustomObjectConfiguration';
import { Model3DObjectConfiguration } from './objects/Model3DObjectConfiguration';
import type { ObjectConfiguration } from './objects/ObjectConfiguration';
import { ObjectJsImplementation } from './objects/ObjectJsImplementation';
import { PanelSpriteObject } from './objects/PanelSpriteObject';
import { SpineObjectConfiguration } from './objects/SpineObjectConfiguration';
import { SpriteObject } from './objects/sprites/SpriteObject';
import { TiledSpriteObject } from './objects/TiledSpriteObject';

/* Casts an object configuration, or a resource, to the class of its type. */

export const asSpriteConfiguration = (object: ObjectConfiguration): SpriteObject =>
  castObject(object, SpriteObject);
/**
 * The result type follows from the class that is passed, so a new cast needs the same class in
 * both places.
 */
export const asTiledSpriteConfiguration = (object: ObjectConfiguration): TiledSpriteObject =>
  castObject(object, TiledSpriteObject);
export const asPanelSpriteConfiguration = (object: ObjectConfiguration): PanelSpriteObject =>
  castObject(object, PanelSpriteObject);
export const asObjectJsImplementation = (object: ObjectConfiguration): ObjectJsImplementation =>
  castObject(object, ObjectJsImplementation);
export const asCustomObjectConfiguration = (object: ObjectConfiguration): CustomObjectConfiguration =>
  castObject(object, CustomObjectConfiguration);
export const asModel3DConfiguration = (object: ObjectConfiguration): Model3DObjectConfiguration =>
  castObject(object, Model3DObjectConfiguration);
export const asSpineConfiguration = (object: ObjectConfiguration): SpineObjectConfiguration =>
  castObject(object, SpineObjectConfiguration);
