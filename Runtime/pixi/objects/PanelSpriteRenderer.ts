import { Container } from 'pixi.js';
import { PanelPieces } from '../../drawing/panel/PanelPieces';
import type { PanelSpriteRuntimeObject } from '../../engine';
import type { Surroundings } from '../objectRenderers';
import { PixiObjectRenderer } from './PixiObjectRenderer';

export class PanelSpriteRenderer extends PixiObjectRenderer<PanelSpriteRuntimeObject> {
  private readonly pieces = new PanelPieces(this.view);

  constructor(object: PanelSpriteRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Container());
  }

  protected updateView(): void {
    const { object, view } = this;
    const texture = this.surroundings.gameRenderer.images.get(object.texture);
    const width = object.getWidth();
    const height = object.getHeight();
    this.pieces.update(texture, { width, height, margins: object.margins, isTiled: object.isTiled });
    view.tint = object.tint;
    view.pivot.set(width / 2, height / 2);
    view.scale.set(object.isXFlipped ? -1 : 1, object.isYFlipped ? -1 : 1);
  }

  override destroy(): void {
    this.pieces.clear();
    super.destroy();
  }
}
