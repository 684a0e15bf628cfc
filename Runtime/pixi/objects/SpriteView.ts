import {
  BatchableSprite,
  ExtensionType,
  extensions,
  type InstructionSet,
  type ObservablePoint,
  type Renderer,
  type RenderPipe,
  Sprite,
} from 'pixi.js';

/**
 * The display object of a sprite. Thousands may move in each frame: PixiJS lists them and updates them in a second pass,
 * when their memory has left the CPU's caches. Here, a new position is written to the vertices at once.
 */
export class SpriteView extends Sprite {
  override readonly renderPipeId = 'spriteView';
  readonly quad = new BatchableSprite();

  /** Called by the position and the other points when they change. */
  override _onUpdate(point?: ObservablePoint): void {
    if (point !== this._position || !this.isDrawnAsLastTime()) {
      super._onUpdate(point);
      return;
    }
    this._didContainerChangeTick++;
    this.groupTransform.tx = point.x;
    this.groupTransform.ty = point.y;
    this.quad._batcher.updateElement(this.quad);
  }
  /** Nothing else has changed, and the view is directly on a layer: its own transform is all that counts. */
  private isDrawnAsLastTime(): boolean {
    const { parentRenderGroup: layer } = this;
    return (
      !this.didChange &&
      layer?.root === this.parent &&
      !layer.structureDidChange &&
      this.globalDisplayStatus === 7
    );
  }
}

class SpriteViewPipe implements RenderPipe<SpriteView> {
  static readonly extension = { type: [ExtensionType.WebGLPipes], name: 'spriteView' };

  constructor(private readonly renderer: Renderer) {}

  addRenderable(view: SpriteView, instructions: InstructionSet): void {
    const { quad } = view;
    quad.renderable = view;
    quad.transform = view.groupTransform;
    quad.texture = view.texture;
    quad.bounds = view.visualBounds;
    quad.roundPixels = (this.renderer._roundPixels | view._roundPixels) as 0 | 1;
    this.renderer.renderPipes.batch.addToBatch(quad, instructions);
  }
  updateRenderable({ quad, texture, visualBounds }: SpriteView): void {
    quad.texture = texture;
    quad.bounds = visualBounds;
    quad._batcher.updateElement(quad);
  }
  validateRenderable({ quad, texture }: SpriteView): boolean {
    return !quad._batcher.checkAndUpdateTexture(quad, texture);
  }
  destroy(): void {}
}
extensions.add(SpriteViewPipe);
