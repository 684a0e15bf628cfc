/*
 * Connects the type names in object data to the classes that run them, for the types that need no
 * extension script.
 */
import { registerObject } from '../registry';
import { PanelSpriteRuntimeObject } from './PanelSpriteRuntimeObject';
import { ParticleEmitterRuntimeObject } from './ParticleEmitterRuntimeObject';
import { ShapePainterRuntimeObject } from './ShapePainterRuntimeObject';
import { SpriteRuntimeObject } from './sprite/SpriteRuntimeObject';
import { TextEntryRuntimeObject } from './TextEntryRuntimeObject';
import { TextRuntimeObject } from './TextRuntimeObject';
import { TiledSpriteRuntimeObject } from './TiledSpriteRuntimeObject';

/** The types of objects that every game can have, without the script of an extension. */
export function registerBuiltInObjects(): void {
  // The strings are what an object's `type` holds, as 'TextObject::Text' does in the tests. A
  // class can be renamed freely, but a changed string would no longer match the objects that carry
  // it.
  registerObject('Sprite', SpriteRuntimeObject);
  registerObject('TiledSpriteObject::TiledSprite', TiledSpriteRuntimeObject);
  registerObject('PanelSpriteObject::PanelSprite', PanelSpriteRuntimeObject);
  registerObject('TextObject::Text', TextRuntimeObject);
  registerObject('TextEntryObject::TextEntry', TextEntryRuntimeObject);
  registerObject('ParticleSystem::ParticleEmitter', ParticleEmitterRuntimeObject);
  registerObject('PrimitiveDrawing::Drawer', ShapePainterRuntimeObject);
}
