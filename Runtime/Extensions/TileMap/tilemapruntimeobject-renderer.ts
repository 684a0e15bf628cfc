import { PixiObjectRenderer, registerObjectRenderer, type Surroundings } from '@runtime/pixi';
import { Bounds, Container, Matrix, Sprite } from 'pixi.js';
import type { AbstractTileMapRuntimeObject } from './AbstractTileMapRuntimeObject';
import { TileMapHelper } from './helper/TileMapHelper';

class TileMapRenderer extends PixiObjectRenderer<AbstractTileMapRuntimeObject, Container> {
  /** A render group, so that chunks that come and go don't make PixiJS batch the rest of the layer again. */
  private readonly tiles = this.view.addChild(new Container({ isRenderGroup: true }));
  private readonly drawing = new TileMapHelper.TileMapDrawing(this.tiles, (image) =>
    this.surroundings.gameRenderer.images.get(this.object.getImageResourceName(image)),
  );
  private readonly placeholder = new Sprite(this.surroundings.gameRenderer.images.get(''));
  private readonly screenToMap = new Matrix();
  private readonly seenArea = new Bounds();

  constructor(object: AbstractTileMapRuntimeObject, surroundings: Surroundings) {
    super(object, surroundings, new Container());
    this.view.addChild(this.placeholder);
    // What is on screen changes with the camera, of which objects aren't told.
    this.view.onRender = () => this.drawTiles();
  }

  protected updateView(): void {
    const { object, view, placeholder } = this;
    const [width, height] = [object.getOriginalWidth(), object.getOriginalHeight()];
    view.pivot.set(width / 2, height / 2);
    view.scale.set(object.getScaleX(), object.getScaleY());
    placeholder.visible = !object.map;
    placeholder.setSize(width, height);
  }
  private drawTiles(): void {
    const { object, view, seenArea, screenToMap } = this;
    if (!view.visible) return;
    const { game } = this.surroundings.gameRenderer;
    view.getGlobalTransform(screenToMap, false).invert();
    seenArea.clear().addFrame(0, 0, game.getResolutionWidth(), game.getResolutionHeight(), screenToMap);
    this.drawing.update(object.map, { ...object.getDrawingOptions(), area: seenArea });
  }

  override destroy(): void {
    this.drawing.clear();
    super.destroy();
  }
}

for (const type of ['TileMap::TileMap', 'TileMap::SimpleTileMap'])
  registerObjectRenderer<AbstractTileMapRuntimeObject>(type, (...made) => new TileMapRenderer(...made));
