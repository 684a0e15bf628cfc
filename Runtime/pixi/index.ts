/** The 2D renderer script. */
import 'pixi.js/filters';
import {
  type CustomRuntimeObject,
  type PanelSpriteRuntimeObject,
  type ParticleEmitterRuntimeObject,
  type ShapePainterRuntimeObject,
  type SpriteRuntimeObject,
  setRendererFactory,
  type TextRuntimeObject,
  type TiledSpriteRuntimeObject,
} from '../engine';
import { registerObjectRenderer } from './objectRenderers';
import { CustomObjectRenderer } from './objects/CustomObjectRenderer';
import { PanelSpriteRenderer } from './objects/PanelSpriteRenderer';
import { ParticleEmitterRenderer } from './objects/ParticleEmitterRenderer';
import { ShapePainterRenderer } from './objects/ShapePainterRenderer';
import { SpriteRenderer } from './objects/SpriteRenderer';
import { TextRenderer } from './objects/TextRenderer';
import { TiledSpriteRenderer } from './objects/TiledSpriteRenderer';
import { PixiGameRenderer, startPixi } from './PixiGameRenderer';

export { makeTextStyle } from '../drawing/textStyle';
export * as pixi from './exports';
export { type FilterMaker, type FilterTarget, type RunningFilter, registerFilter } from './FilterList';
export { ImageLoader } from './ImageLoader';
export { type FlatView, LayerRenderer } from './LayerRenderer';
export { registerObjectRenderer, type Surroundings } from './objectRenderers';
export { CustomObjectRenderer } from './objects/CustomObjectRenderer';
export { getObjectView, PixiObjectRenderer } from './objects/PixiObjectRenderer';
export { PixiContainerRenderer } from './PixiContainerRenderer';
export { PixiGameRenderer, startPixi } from './PixiGameRenderer';
export { makeShaderFilter, makeUniforms, toRgb } from './shaders';

setRendererFactory(async (game, canvas) => new PixiGameRenderer(game, await startPixi(game, canvas)));

registerObjectRenderer<SpriteRuntimeObject>('Sprite', (...made) => new SpriteRenderer(...made));
registerObjectRenderer<TiledSpriteRuntimeObject>(
  'TiledSpriteObject::TiledSprite',
  (...made) => new TiledSpriteRenderer(...made),
);
registerObjectRenderer<TextRuntimeObject>('TextObject::Text', (...made) => new TextRenderer(...made));
registerObjectRenderer<PanelSpriteRuntimeObject>(
  'PanelSpriteObject::PanelSprite',
  (...made) => new PanelSpriteRenderer(...made),
);
registerObjectRenderer<ParticleEmitterRuntimeObject>(
  'ParticleSystem::ParticleEmitter',
  (...made) => new ParticleEmitterRenderer(...made),
);
registerObjectRenderer<ShapePainterRuntimeObject>(
  'PrimitiveDrawing::Drawer',
  (...made) => new ShapePainterRenderer(...made),
);
registerObjectRenderer<CustomRuntimeObject>('CustomObject', (...made) => new CustomObjectRenderer(...made));
