/** The 3D renderer script. It loads after the 2D one, which it builds on. */
import { setRendererFactory } from '../engine';
import { ThreeGameRenderer } from './ThreeGameRenderer';

export * as three from './exports';
export { type Effect3DMaker, type RunningEffect3D, registerEffect3D } from './LayerEffects3D';
export type { ImageInput, ImagePass } from './LayerPicture';
export type { LayerRenderer3D } from './LayerRenderer3D';
export { ShaderPass } from './ShaderPass';
export { registerObject3DRenderer, type Surroundings3D } from './surroundings';
export { ThreeGameRenderer };

setRendererFactory((game, canvas) => ThreeGameRenderer.start(game, canvas));
