import { Container, Rectangle, Sprite, Texture, TilingSprite } from 'pixi.js';
import type { PanelSpriteRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { cutTile, tileBorder } from './cutTile';
import { PixiObjectRenderer } from './PixiObjectRenderer';
import { layOutPanel } from './panelLayout';

export class PanelSpriteRenderer extends PixiObjectRenderer<PanelSpriteRuntimeObject> {
  /** What the pieces were made from. */
  private cut = '';
  private texture: Texture | null = null;

  constructor(object: PanelSpriteRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Container());
  }

  protected updateView(): void {
    const { object, view } = this;
    const texture = this.surroundings.gameRenderer.images.get(object.texture);
    const size = { width: object.getWidth(), height: object.getHeight() };
    const cut = JSON.stringify([size, object.margins, object.isTiled]);
    if (texture !== this.texture || cut !== this.cut) {
      this.texture = texture;
      this.cut = cut;
      this.cutPieces(texture, size);
    }
    view.tint = object.tint;
    view.pivot.set(size.width / 2, size.height / 2);
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1);
  }

  private cutPieces(texture: Texture, size: { width: number; height: number }): void {
    const { object, view } = this;
    this.removePieces();
    for (const { from, to } of layOutPanel(texture, size, object.margins)) {
      if (from.width <= 0 || from.height <= 0 || to.width <= 0 || to.height <= 0) continue;
      const frame = new Rectangle(from.x, from.y, from.width, from.height);
      const repeatsX = object.isTiled && from.width !== to.width;
      const repeatsY = object.isTiled && from.height !== to.height;
      if (repeatsX || repeatsY) {
        const tile = new TilingSprite({ texture: cutTile(texture.source, frame, repeatsX, repeatsY), ...to });
        tile.tilePosition.set(repeatsX ? 0 : -tileBorder, repeatsY ? 0 : -tileBorder);
        view.addChild(tile);
      } else view.addChild(Object.assign(new Sprite(new Texture({ source: texture.source, frame })), to));
    }
  }
  /** The textures of tiles belong to the image, the others were made here. */
  private removePieces(): void {
    for (const piece of this.view.removeChildren()) piece.destroy({ texture: piece instanceof Sprite });
  }
  override destroy(): void {
    this.removePieces();
    super.destroy();
  }
}
