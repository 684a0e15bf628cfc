import { Container } from 'pixi.js';
import { type Layer, toRadians } from '../engine';
import { FilterList } from './FilterList';
import type { PixiGameRenderer } from './PixiGameRenderer';

/** Where a camera stands that looks straight at the scene. */
export interface FlatView {
  x: number;
  y: number;
  zoom: number;
}

/** Shows a layer as its camera sees it. */
export class LayerRenderer {
  /** What the scene shows. */
  readonly view = new Container();
  /** Holds the objects, in the coordinates of the layer. */
  readonly container = new Container({ sortableChildren: true });
  private readonly filters: FilterList;

  constructor(
    protected readonly gameRenderer: PixiGameRenderer,
    protected readonly layer: Layer,
  ) {
    this.view.addChild(this.container);
    this.filters = new FilterList(gameRenderer, this.view, layer.effects);
  }

  update(): void {
    this.view.visible = this.layer.isVisible();
    if (!this.view.visible) return;
    if (this.layer.hasCamera()) this.lookFrom(this.getFlatView());
    this.filters.update();
  }
  protected getFlatView(): FlatView {
    const { layer } = this;
    return { x: layer.getCameraX(), y: layer.getCameraY(), zoom: layer.getCameraZoom() };
  }
  private lookFrom({ x, y, zoom }: FlatView): void {
    const { container } = this;
    const { game } = this.gameRenderer;
    container.pivot.set(x, y);
    container.position.set(game.getResolutionWidth() / 2, game.getResolutionHeight() / 2);
    container.scale.set(zoom);
    container.rotation = -toRadians(this.layer.getCameraRotation());
  }
}
