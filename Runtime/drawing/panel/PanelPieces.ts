import { type Container, Rectangle, Sprite, Texture, TilingSprite } from 'pixi.js';
import type { PanelMargins } from '../../engine';
import { getTile } from '../tiles';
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
      const isWhole = from.width === to.width && from.height === to.height;
      if (isTiled && !isWhole) {
        const tile = getTile(texture, from.width < to.width, from.height < to.height, frame);
        this.view.addChild(new TilingSprite({ texture: tile, ...to }));
      } else
        this.view.addChild(Object.assign(new Sprite(new Texture({ source: texture.source, frame })), to));
    }
  }

  /** The tile textures belong to the image; the others were created here. */
  clear(): void {
    for (const piece of this.view.removeChildren()) piece.destroy({ texture: piece instanceof Sprite });
  }
}
