import { Container } from 'pixi.js';
import { type Layer, toRadians } from '../engine';
import { FilterList } from './FilterList';
import type { PixiGameRenderer } from './PixiGameRenderer';

/** Shows a layer as its camera sees it. */
export class LayerRenderer {
  /** What the scene shows. */
  readonly view = new Container();
  /** Holds the objects, in the coordinates of the layer. */
  readonly container = new Container({ sortableChildren: true });
  private readonly filters: FilterList;

  constructor(
    private readonly gameRenderer: PixiGameRenderer,
    private readonly layer: Layer,
  ) {
    this.view.addChild(this.container);
    this.filters = new FilterList(gameRenderer, this.view, layer.effects);
  }

  update(): void {
    this.view.visible = this.layer.isVisible();
    if (!this.view.visible) return;
    if (this.layer.hasCamera()) this.lookThroughCamera();
    this.filters.update();
  }
  private lookThroughCamera(): void {
    const { layer, container } = this;
    const { game } = this.gameRenderer;
    container.pivot.set(layer.getCameraX(), layer.getCameraY());
    container.position.set(game.getResolutionWidth() / 2, game.getResolutionHeight() / 2);
    container.scale.set(layer.getCameraZoom());
    container.rotation = -toRadians(layer.getCameraRotation());
  }
}
