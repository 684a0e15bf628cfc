import type { PanelSpriteObject } from '@core/library';
import { PanelPieces } from '@runtime/drawing/panel/PanelPieces';
import { Container } from 'pixi.js';
import { RenderedInstance } from '../../RenderedInstance';

export class RenderedPanelSpriteInstance extends RenderedInstance<PanelSpriteObject> {
  private readonly view = this.setCanvasObject(new Container());
  private readonly pieces = new PanelPieces(this.view);

  override update(): void {
    const panel = this._associatedObjectConfiguration;
    const width = this.getWidth();
    const height = this.getHeight();
    this.pieces.update(this._canvasResourcesLoader.getCanvasTexture(this._project, panel.getTexture()), {
      width,
      height,
      margins: {
        left: panel.getLeftMargin(),
        top: panel.getTopMargin(),
        right: panel.getRightMargin(),
        bottom: panel.getBottomMargin(),
      },
      isTiled: panel.isTiled(),
    });
    this.view.pivot.set(width / 2, height / 2);
    this.placeAtCenter(this.view);
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.pieces.clear();
    this.view.destroy();
  }

  override getDefaultWidth(): number {
    return this._associatedObjectConfiguration.getWidth();
  }
  override getDefaultHeight(): number {
    return this._associatedObjectConfiguration.getHeight();
  }
}
