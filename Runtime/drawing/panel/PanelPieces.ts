import { type Container, Rectangle, Sprite, Texture, TilingSprite } from 'pixi.js';
import type { PanelMargins } from '../../engine';
import { cutTile, tileBorder } from './cutTile';
import { layOutPanel } from './panelLayout';

export interface PanelLook {
  width: number;
  height: number;
  margins: PanelMargins;
  isTiled: boolean;
}

/** Fills a container with the nine pieces of a panel, from 0;0 to its size. */
export class PanelPieces {
  /** The inputs that the pieces were built from. */
  private look = '';
  private texture: Texture | null = null;

  constructor(private readonly view: Container) {}

  update(texture: Texture, look: PanelLook): void {
    const { width, height, margins, isTiled } = look;
    const key = `${width} ${height} ${margins.left} ${margins.top} ${margins.right} ${margins.bottom} ${isTiled}`;
    if (texture === this.texture && key === this.look) return;
    this.texture = texture;
    this.look = key;
    this.clear();
    for (const { from, to } of layOutPanel(texture, look, margins)) {
      if (from.width <= 0 || from.height <= 0 || to.width <= 0 || to.height <= 0) continue;
      const frame = new Rectangle(from.x, from.y, from.width, from.height);
      const repeatsX = isTiled && from.width !== to.width;
      const repeatsY = isTiled && from.height !== to.height;
      if (repeatsX || repeatsY) {
        const tile = new TilingSprite({ texture: cutTile(texture.source, frame, repeatsX, repeatsY), ...to });
        tile.tilePosition.set(repeatsX ? 0 : -tileBorder, repeatsY ? 0 : -tileBorder);
        this.view.addChild(tile);
      } else
        this.view.addChild(Object.assign(new Sprite(new Texture({ source: texture.source, frame })), to));
    }
  }

  /** The tile textures belong to the image; the others were created here. */
  clear(): void {
    for (const piece of this.view.removeChildren()) piece.destroy({ texture: piece instanceof Sprite });
  }
}
