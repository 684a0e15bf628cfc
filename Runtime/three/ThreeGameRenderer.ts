/*
 * Draws a scene's layers in order onto one canvas, with Pixi for 2D and three for 3D. Starting it
 * picks antialiasing and falls back to the 2D renderer without WebGL 2. A frame with no 3D layer
 * takes the plain 2D path; otherwise the background is cleared once and each layer is drawn over
 * the last. Work in three goes through one method that resets the cached state of both renderers.
 */
import { Container } from 'pixi.js';
import { WebGLRenderer as ThreeRenderer } from 'three';
import { MaterialCache } from '../drawing/box/MaterialCache';
import { resetWhenRestored } from '../drawing/resetWhenRestored';
import type { RuntimeGame, RuntimeScene } from '../engine';
import { PixiGameRenderer, startPixi } from '../pixi';
import { ThreeContainerRenderer } from './ThreeContainerRenderer';

type PixiRenderer = PixiGameRenderer['renderer'];

/**
 * Rendering this empties the screen to the background colour and draws nothing.
 */
const nothing = new Container();

/**
 * A laptop with a touch screen has touch points, but its main pointer is fine, so it doesn't count
 * as mobile.
 */
const isMobile = (): boolean => navigator.maxTouchPoints > 0 && matchMedia('(pointer: coarse)').matches;

/** Renders games in 2D and 3D, layer after layer, with two renderers that share one context. */
export class ThreeGameRenderer extends PixiGameRenderer {
  readonly three: ThreeRenderer;
  readonly materials = new MaterialCache(this.images);
  /** The statistics since they were last read. */
  private counted = { frames: 0, calls: 0, triangles: 0 };

  private constructor(
    game: RuntimeGame,
    pixi: PixiRenderer,
    readonly isAntialiased: boolean,
  ) {
    super(game, pixi);
    // Materials made from an image are forgotten when the image is unloaded.
    this.images.onUnload = (source) => this.materials.forget(source);
    const context = pixi.gl as WebGL2RenderingContext;
    // The other renderer expects a pristine WebGL state.
    context.pixelStorei(context.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    this.three = new ThreeRenderer({ canvas: pixi.canvas, context });
    // Otherwise each 3D render would erase the layers below it.
    this.three.autoClear = false;
    // One frame can hold several renders, so the counts add up until the end of the draw resets
    // them.
    this.three.info.autoReset = false;
    this.three.shadowMap.enabled = true;
    this.resizeThree();
    // Creating the other renderer changed the WebGL state, which Pixi would otherwise believe
    // unchanged.
    pixi.resetState();
    resetWhenRestored(pixi);
  }

  static async start(game: RuntimeGame, canvas: HTMLCanvasElement): Promise<PixiGameRenderer> {
    const { antialiasingMode = 'MSAA', antialisingEnabledOnMobile = false } = game.data.properties ?? {};
    // On mobile, the default mode alone gives no antialiasing; the project has to enable it there
    // too.
    const antialias = antialiasingMode === 'MSAA' && (antialisingEnabledOnMobile || !isMobile());
    const pixi = await startPixi(game, canvas, { antialias });
    // Without WebGL 2 the game is at least seen in 2D.
    if (pixi.context.webGLVersion < 2) return new PixiGameRenderer(game, pixi);
    return new ThreeGameRenderer(game, pixi, antialias);
  }

  protected override makeSceneRenderer(scene: RuntimeScene, onDestroyed: () => void): ThreeContainerRenderer {
    return new ThreeContainerRenderer(this, scene, onDestroyed);
  }

  override draw(scene: RuntimeScene): void {
    const layers = (scene.renderer as ThreeContainerRenderer).getLayerRenderers();
    this.counted.frames++;
    // Such a frame is counted but adds no draw calls, which lowers the averages.
    if (!layers.some((layer) => layer.isIn3D())) {
      super.draw(scene);
      return;
    }
    this.renderer.render({ container: nothing, clearColor: scene.backgroundColor });
    for (const layer of layers) {
      if (!layer.view.visible) continue;
      if (layer.isIn3D()) layer.draw();
      else this.renderer.render({ container: layer.view, clear: false });
    }
    const { render } = this.three.info;
    this.counted.calls += render.calls;
    this.counted.triangles += render.triangles;
    this.three.info.reset();
  }
  /** Both renderers cache the WebGL state, which the other one has changed since. */
  drawInThree(draw: (three: ThreeRenderer) => void): void {
    this.three.resetState();
    draw(this.three);
    this.three.resetState();
    this.renderer.resetState();
  }

  override resize(): void {
    super.resize();
    this.resizeThree();
  }
  private resizeThree(): void {
    // False leaves the CSS size of the canvas alone.
    this.three.setSize(this.game.getResolutionWidth(), this.game.getResolutionHeight(), false);
  }
  override is3DRenderingAvailable(): boolean {
    return true;
  }
  getStatistics(): Record<string, number> {
    const { frames, calls, triangles } = this.counted;
    const { memory, programs } = this.three.info;
    // Reading starts a new period: 50 calls in 10 frames give an average of 5, and a second read
    // right after gives 0.
    this.counted = { frames: 0, calls: 0, triangles: 0 };
    return {
      averageDrawCallsCount: calls / Math.max(1, frames),
      averageTrianglesCount: triangles / Math.max(1, frames),
      geometriesCount: memory.geometries,
      texturesCount: memory.textures,
      shaderProgramsCount: programs?.length ?? 0,
    };
  }
  override destroy(): void {
    this.three.dispose();
    super.destroy();
  }
}
