/*
 * Draws external tile maps and their collision masks in the scene editor. In both classes, update
 * first gets the map for the current files, then redraws it, then places it, because the placement
 * depends on the size of the map. Tile maps also share one budget of tiles across all their
 * instances, which the masks don't use.
 */
import { Graphics } from 'pixi.js';
import type { ObjectsRenderingService } from '../../JsExtension';
import { type CollisionMaskContent, updateCanvasCollisionMask } from '../internal/drawCollisionMask';
import type { EditableTileMap } from '../internal/EditableTileMap';
import { getImageResourceName } from '../internal/readTileMapFiles';
import { TileMapDrawing } from '../internal/TileMapDrawing';
import { maskIcons } from './declareCollisionMask';
import { makeMapRenderer } from './makeMapRenderer';
import { icon } from './sharedRows';

const noFiles = { tilemapJsonFile: '', tilesetJsonFile: '', levelIndex: 0 };

/**
 * In all maps that are drawn at once. Each takes 200 bytes, and as many on the graphics card: a file of some kilobytes can
 * hold millions, and a scene many instances of it.
 */
const mostTiles = 5_000_000;
/**
 * The sum of ownTiles over the instances. It stays right only if both change together, as they do
 * in claimTiles.
 */
let drawnTiles = 0;

export function makeTileMapRenderer(service: ObjectsRenderingService) {
  const fallbacks = { ...noFiles, tilemapAtlasImage: '', displayMode: 'visible', layerIndex: 0 };

  return class RenderedTileMapInstance extends makeMapRenderer(service, icon, fallbacks) {
    private readonly drawing = new TileMapDrawing(this.view, (image, map) => {
      const name = getImageResourceName(map, image, this.getContent().tilemapAtlasImage);
      return this._canvasResourcesLoader.getCanvasTexture(this._project, name);
    });
    private ownTiles = 0;
    private isTooLarge = false;

    override update(): void {
      const content = this.getContent();
      this.followFiles(content);
      this.claimTiles(this.map?.getTileCount() ?? 0);
      // A null map brings up the error image. The loaded map stays in the manager, so the next
      // update tries again and succeeds once other instances have freed enough tiles.
      if (this.isTooLarge) this.map = null;
      this.drawing.update(this.map ?? null, content);
      this.placeMap();
    }
    private claimTiles(count: number): void {
      // The old share is given back first. With 4,000,000 tiles drawn, 1,500,000 of them here, a
      // new map of 2,000,000 makes 4,500,000 and fits. Counting the old share too would refuse it.
      drawnTiles -= this.ownTiles;
      this.isTooLarge = drawnTiles + count > mostTiles;
      this.ownTiles = this.isTooLarge ? 0 : count;
      drawnTiles += this.ownTiles;
    }
    protected override getProblem(): string {
      return this.isTooLarge
        ? 'The tile maps here are too large for the editor together.'
        : super.getProblem();
    }
    override onRemovedFromScene(): void {
      // Without this, the tiles of removed instances would use up the budget for good.
      this.claimTiles(0);
      this.drawing.clear();
      super.onRemovedFromScene();
    }
  };
}

export function makeCollisionMaskRenderer(service: ObjectsRenderingService) {
  const fallbacks: Partial<CollisionMaskContent> & typeof noFiles = noFiles;

  return class RenderedCollisionMaskInstance extends makeMapRenderer(service, maskIcons.icon, fallbacks) {
    private readonly drawing = this.view.addChild(new Graphics());
    private drawn: { map?: EditableTileMap | null; contentKey?: string } = {};

    override update(): void {
      const content = this.getContent();
      this.followFiles(content);
      const { map } = this;
      const contentKey = JSON.stringify(content);
      // Drawing a mask again is skipped while neither the map nor a property has changed. The
      // first update always gets through, as contentKey is still undefined.
      if (map !== this.drawn.map || contentKey !== this.drawn.contentKey) {
        this.drawn = { map, contentKey };
        if (map) updateCanvasCollisionMask(this.drawing, map, content, service.rgbOrHexToHexNumber);
        else this.drawing.clear();
      }
      this.placeMap();
    }
    protected override getAlpha(): number {
      return 1;
    }
  };
}
