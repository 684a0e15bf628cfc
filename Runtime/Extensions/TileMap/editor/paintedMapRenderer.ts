/*
 * Draws painted tile maps in the scene editor and hands the map to the painting tools. The tiles
 * come from the instance's tilemap property instead of a file, so followInstance takes the place
 * of followFiles. It compares the property and the tileset with what was read last, and builds a
 * new map when they differ. A placeholder stands in while there is no atlas image or no tile.
 */
import type { ObjectJsImplementation, Project } from '@core/library';
import type { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { Container, Graphics, Text } from 'pixi.js';
import type { ObjectsRenderingService } from '../../JsExtension';
import type { EditableTileMap } from '../internal/EditableTileMap';
import { completeTileSet, readPaintedTileMap } from '../internal/readPaintedTileMap';
import { TileMapDrawing } from '../internal/TileMapDrawing';
import { makeMapRenderer } from './makeMapRenderer';
import type { PaintedTileMapRenderer } from './paintedTileMap';

/** Tells the user what to do while there is nothing to draw. */
class Placeholder {
  readonly text = new Text({
    anchor: 0.5,
    y: 30,
    style: { fontFamily: 'Arial', fontSize: 16, align: 'center', padding: 5 },
  });
  readonly view: Container;

  constructor() {
    const stairs = new Graphics({ x: -16, y: -30 });
    // The first two rows start further right, which makes the steps: row 0 fills columns 2 and 3,
    // row 1 columns 1 to 3, and the rest all four. From row 2 on, 2 - row is no longer positive.
    for (let row = 0; row < 4; row++)
      for (let column = Math.max(0, 2 - row); column < 4; column++)
        stairs.rect(column * 8, row * 8, 8, 8).fill((row + column) % 2 ? '#243286' : '#2C7EA1');
    this.view = new Container({ children: [this.text, stairs] });
  }
}

export function makeSimpleTileMapRenderer(service: ObjectsRenderingService) {
  const Base = makeMapRenderer(service, '', completeTileSet());

  return class RenderedSimpleTileMapInstance extends Base implements PaintedTileMapRenderer {
    private readonly drawing = new TileMapDrawing(this.view, (image) =>
      this._canvasResourcesLoader.getCanvasTexture(this._project, image),
    );
    private placeholder: Placeholder | null = null;
    /** What the map was read from. */
    private painting = '';
    private tileSetKey = '';

    static override getThumbnail(
      project: Project,
      resourcesLoader: typeof ResourcesLoader,
      { content }: ObjectJsImplementation,
    ): string {
      return resourcesLoader.getResourceFullUrl(project, completeTileSet(content).atlasImage, {});
    }

    getEditableTileMap(): EditableTileMap | null {
      // A tool may ask before the next update, for instance after an undo, and has to get the map
      // that matches the instance.
      this.followInstance();
      return this.map ?? null;
    }
    /** Undo and tools change the instance: a map that is kept after that would be written back by the next stroke. */
    private followInstance(): void {
      const tileSet = this.getContent();
      const tileSetKey = JSON.stringify(tileSet);
      const painting = this._instance.getRawStringProperty('tilemap');
      // After a stroke is stored, the property differs from the text read last but equals what the
      // map itself serializes to, so the map is kept. The costly serializing is skipped when the
      // text is unchanged.
      const isCurrent =
        tileSetKey === this.tileSetKey &&
        (painting === this.painting || painting === JSON.stringify(this.map?.toJSObject()));
      // Remembered before reading, so that a painting that can't be read is tried and logged once,
      // not at each update.
      this.painting = painting;
      this.tileSetKey = tileSetKey;
      if (isCurrent) return;
      try {
        // Without an atlas image the map is undefined rather than null, which leads to the
        // placeholder instead of the error image.
        this.map = tileSet.atlasImage ? readPaintedTileMap(painting, tileSet) : undefined;
      } catch (error) {
        console.error('Could not load tilemap:', error);
        this.map = null;
      }
    }

    override update(): void {
      this.followInstance();
      this.updateCanvasTileMap();
    }
    /**
     * Draws the map as it stands, without looking at the instance. The placeholder comes last
     * because it uses the pivot and scale that placeMap sets.
     */
    updateCanvasTileMap(): void {
      this.drawing.update(this.map ?? null);
      this.placeMap();
      this.updatePlaceholder();
    }
    private updatePlaceholder(): void {
      const { map, view } = this;
      // A map that can't be read is null and counts as not empty here, since the error image
      // already shows.
      const isShown = map === undefined || (map?.isEmpty() ?? false);
      if (isShown) this.placeholder ??= new Placeholder();
      const { placeholder } = this;
      if (!placeholder) return;
      if (!placeholder.view.parent) view.addChild(placeholder.view);
      placeholder.view.visible = isShown;
      placeholder.text.text = map
        ? 'Select this instance\nto start painting'
        : 'Set up an atlas image\nin the tilemap object.';
      // The pivot is the middle of the map, so the placeholder is centered on the instance, and
      // the inverse scale keeps it from being stretched.
      placeholder.view.position.copyFrom(view.pivot);
      placeholder.view.scale.set(1 / (view.scale.x || 1), 1 / (view.scale.y || 1));
    }

    override onRemovedFromScene(): void {
      this.drawing.clear();
      super.onRemovedFromScene();
    }
  };
}
