import { GlProgram, roundPixelsBitGl, WebGLRenderer } from 'pixi.js';
import { roundingOffset } from '../drawing/pixels';
import { resetWhenRestored } from '../drawing/resetWhenRestored';
import type { GameRenderer, RuntimeGame, RuntimeScene } from '../engine';
import { ImageLoader } from './ImageLoader';
import { PixiContainerRenderer } from './PixiContainerRenderer';

/** PixiJS keeps the name of each text that it has ever drawn: those of a clock would fill the memory within days. */
function forgetOldTexts({ canvasText }: WebGLRenderer): void {
  const textures: object = Reflect.get(canvasText, '_activeTextures');
  const release = canvasText.decreaseReferenceCount.bind(canvasText);
  canvasText.decreaseReferenceCount = (name) => {
    release(name);
    if (canvasText.getReferenceCount(name) === 0) Reflect.deleteProperty(textures, name);
  };
}

function roundHalvesAlike(): void {
  const { vertex } = roundPixelsBitGl;
  vertex.header = vertex.header.replace('targetSize) + 0.5)', `targetSize) + ${roundingOffset})`);
}

export async function startPixi(
  game: RuntimeGame,
  canvas: HTMLCanvasElement,
  { antialias = false } = {},
): Promise<WebGLRenderer> {
  // On phones, pictures would fall into blocks: with the 16 bits that PixiJS asks for, no pixel of a large one is found.
  GlProgram.defaultOptions.preferredFragmentPrecision = 'highp';
  roundHalvesAlike();
  const renderer = new WebGLRenderer();
  await renderer.init({
    canvas,
    antialias,
    width: game.getResolutionWidth(),
    height: game.getResolutionHeight(),
    preferWebGLVersion: 2,
    roundPixels: game.data.properties?.pixelsRounding ?? false,
    clearBeforeRender: true,
    backgroundAlpha: 1,
  });
  forgetOldTexts(renderer);
  resetWhenRestored(renderer);
  return renderer;
}

/** Renders a game in 2D. */
export class PixiGameRenderer implements GameRenderer {
  readonly images = new ImageLoader(
    (name) => this.game.resources.find(name) !== undefined,
    () => this.renderer.gl.getParameter(this.renderer.gl.MAX_TEXTURE_SIZE),
  );
  private readonly scenes = new Map<RuntimeScene, PixiContainerRenderer>();

  constructor(
    readonly game: RuntimeGame,
    readonly renderer: WebGLRenderer,
  ) {
    game.resources.setLoader('image', this.images);
    game.resources.images = this.images;
  }

  addScene(scene: RuntimeScene): PixiContainerRenderer {
    const sceneRenderer = this.makeSceneRenderer(scene, () => this.scenes.delete(scene));
    this.scenes.set(scene, sceneRenderer);
    return sceneRenderer;
  }
  protected makeSceneRenderer(scene: RuntimeScene, onDestroyed: () => void): PixiContainerRenderer {
    return new PixiContainerRenderer(this, scene, onDestroyed);
  }
  draw(scene: RuntimeScene): void {
    const container = this.scenes.get(scene)?.view;
    if (!container) return;
    this.renderer.render({ container, clearColor: scene.backgroundColor });
  }
  resize(): void {
    this.renderer.resize(this.game.getResolutionWidth(), this.game.getResolutionHeight());
  }
  is3DRenderingAvailable(): boolean {
    return false;
  }
  destroy(): void {
    this.renderer.destroy();
  }
}
