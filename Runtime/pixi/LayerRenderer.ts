import { AlphaFilter, Container, Rectangle, Sprite, Texture } from 'pixi.js';
import { type Layer, toRadians } from '../engine';
import { FilterList } from './FilterList';
import type { PixiGameRenderer } from './PixiGameRenderer';

/** The position of a camera that looks straight at the scene. */
export interface FlatView {
  x: number;
  y: number;
  zoom: number;
}

/** Renders a layer as its camera sees it. */
export class LayerRenderer {
  /** What the scene shows. */
  readonly view = new Container();
  /** Holds the objects, in the coordinates of the layer. */
  readonly container: Container;
  private readonly screen = new Rectangle();
  private readonly filters: FilterList;
  /** The ambient darkness of a lighting layer, which its objects light up. */
  private readonly dark: Sprite | null = null;

  constructor(
    protected readonly gameRenderer: PixiGameRenderer,
    protected readonly layer: Layer,
  ) {
    // A render group moves with the camera as a whole, without an update of each object.
    this.container = new Container({ sortableChildren: true, isRenderGroup: layer.hasCamera() });
    let effectsView = this.view;
    if (layer.isLightingLayer()) {
      this.dark = new Sprite(Texture.WHITE);
      effectsView = new Container({ children: [this.dark, this.container] });
      this.view.addChild(effectsView);
      // Multiplies the layers below by this one.
      this.view.filters = new AlphaFilter({ alpha: 1, blendMode: 'multiply' });
    } else this.view.addChild(this.container);
    // Effects cover the whole screen, however few objects the layer has.
    if (layer.hasCamera()) effectsView.filterArea = this.screen;
    this.filters = new FilterList(gameRenderer, {
      owner: layer,
      view: effectsView,
      objects: this.container,
      getScreenParent: (zOrder) => this.getScreenParent(zOrder),
    });
  }

  update(): void {
    const { view, dark, layer } = this;
    view.visible = layer.isVisible();
    if (!view.visible) return;
    if (layer.hasCamera()) this.lookFrom(this.getFlatView());
    if (dark) {
      const { game } = this.gameRenderer;
      dark.setSize(game.getResolutionWidth(), game.getResolutionHeight());
      dark.tint = layer.ambientColor;
    }
    this.filters.update();
  }
  /** In 2D, the layer knows by itself what its camera sees. */
  updateCamera(): void {}
  /** In 2D, it is among the objects. */
  protected getScreenParent(_zOrder: number): Container {
    return this.container;
  }
  protected getFlatView(): FlatView {
    const { layer } = this;
    return { x: layer.getCameraX(), y: layer.getCameraY(), zoom: layer.getCameraZoom() };
  }
  private lookFrom({ x, y, zoom }: FlatView): void {
    const { container } = this;
    const { game } = this.gameRenderer;
    container.pivot.set(x, y);
    const { shake } = this.layer;
    this.screen.width = game.getResolutionWidth();
    this.screen.height = game.getResolutionHeight();
    container.position.set(this.screen.width / 2 + shake.x, this.screen.height / 2 + shake.y);
    container.scale.set(zoom);
    container.rotation = -toRadians(this.layer.getCameraRotation() + shake.angle);
  }
}
