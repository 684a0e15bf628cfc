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
    const { layer, container, view } = this;
    const { game } = this.gameRenderer;
    view.visible = layer.isVisible();
    if (!view.visible) return;
    container.pivot.set(layer.getCameraX(), layer.getCameraY());
    container.position.set(game.getResolutionWidth() / 2, game.getResolutionHeight() / 2);
    container.scale.set(layer.getCameraZoom());
    container.rotation = -toRadians(layer.getCameraRotation());
    this.filters.update();
  }
}
