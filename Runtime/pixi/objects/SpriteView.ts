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
    // For whoever asks for the local transform.
    this._didContainerChangeTick++;
    // Sprites have an anchor and no pivot, so this is all that a position changes.
    this.groupTransform.tx = point.x;
    this.groupTransform.ty = point.y;
    this.quad._batcher.updateElement(this.quad);
  }
  /**
   * Nothing but its position has changed since, and the view is directly on a layer, so that no other transform counts.
   * Its vertices are still its own: when any view of the layer comes, goes or is hidden, they are dealt out anew.
   */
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
