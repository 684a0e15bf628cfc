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

export function makeTileMapRenderer(service: ObjectsRenderingService) {
  const fallbacks = { ...noFiles, tilemapAtlasImage: '', displayMode: 'visible', layerIndex: 0 };

  return class RenderedTileMapInstance extends makeMapRenderer(service, icon, fallbacks) {
    private readonly drawing = new TileMapDrawing(this.view, (image, map) => {
      const name = getImageResourceName(map, image, this.getContent().tilemapAtlasImage);
      return this._canvasResourcesLoader.getCanvasTexture(this._project, name);
    });

    override update(): void {
      const content = this.getContent();
      this.followFiles(content);
      this.drawing.update(this.map ?? null, content);
      this.placeMap();
    }
    override onRemovedFromScene(): void {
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
