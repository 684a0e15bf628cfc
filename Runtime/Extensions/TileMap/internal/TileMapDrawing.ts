import { Container, type Geometry, Mesh, type Shader, type Texture, type TextureSource } from 'pixi.js';
import { emptyCell, getCellTileId } from './cells';
import type { EditableTileMap, TileDefinition } from './EditableTileMap';
import { everywhere, type MapArea } from './findHitBoxes';
import { chunkSize, type PlacedTile, TileLayer, type TileMapLayer } from './layers';
import { makeTileGeometry, makeTileShader } from './tileMeshes';

/** The content of an external tile map object. */
export interface TileMapContent {
  tilemapJsonFile: string;
  tilesetJsonFile: string;
  tilemapAtlasImage: string;
  displayMode: string;
  layerIndex: number;
  levelIndex: number;
  animationSpeedScale: number;
  animationFps: number;
  collisionMaskTag: string;
  isCollisionMaskEnabled: boolean;
}

export interface DrawingOptions {
  /** "visible", "all", or "index" for the layer whose id is `layerIndex`. */
  readonly displayMode?: string;
  readonly layerIndex?: number;
  /** What is on screen. The rest is neither built nor drawn. */
  readonly area?: MapArea;
  readonly animationFrame?: number;
}

/** Part of a layer, drawn with a mesh for each image. */
interface Chunk {
  readonly view: Container;
  readonly revision: number;
  /** The frame that it was built for; null when none of its tiles is animated. */
  readonly animationFrame: number | null;
}

interface DrawnLayer {
  readonly view: Container;
  readonly chunks: Map<number, Chunk>;
  /** The revisions of the grid that the chunks were cut from. */
  chunkRevisions: Uint32Array | null;
  /** The chunks of the grid that are visible. */
  shown: Set<Chunk>;
}

/** Draws a tile map, in games and in the editor. Each update rebuilds only what changed since the last one. */
export class TileMapDrawing {
  private map: EditableTileMap | null = null;
  private readonly layers = new Map<TileMapLayer, DrawnLayer>();
  private readonly shaders = new Map<string, { source: TextureSource; shader: Shader }>();

  /**
   * @param view gets a child for each layer
   * @param getTexture returns the texture of an image that the map names
   */
  constructor(
    private readonly view: Container,
    private readonly getTexture: (image: string, map: EditableTileMap) => Texture,
  ) {}

  update(map: EditableTileMap | null, options: DrawingOptions = {}): void {
    if (map !== this.map || this.wasImageReplaced()) this.clear();
    this.map = map;
    if (!map) return;
    const { displayMode = 'all', layerIndex = 0, area = everywhere, animationFrame = 0 } = options;
    for (const layer of map.getLayers()) {
      const drawn = this.getDrawnLayer(layer);
      drawn.view.visible =
        displayMode === 'index' ? layer.id === layerIndex : displayMode === 'all' || layer.isVisible();
      if (!drawn.view.visible) continue;
      drawn.view.alpha = layer.alpha;
      if (layer instanceof TileLayer) this.updateGrid(map, layer, drawn, area, animationFrame);
      else if (!isCurrent(drawn.chunks.get(0), 0, animationFrame))
        this.buildChunk(map, drawn, 0, 0, animationFrame, layer.tiles);
    }
  }

  private wasImageReplaced(): boolean {
    for (const [image, { source }] of this.shaders)
      if (this.map && this.getTexture(image, this.map).source !== source) return true;
    return false;
  }
  /** To call before the view is destroyed. */
  clear(): void {
    for (const { view, chunks } of this.layers.values()) {
      chunks.forEach(destroyChunk);
      view.destroy();
    }
    for (const { shader } of this.shaders.values()) shader.destroy();
    this.layers.clear();
    this.shaders.clear();
  }

  private getDrawnLayer(layer: TileMapLayer): DrawnLayer {
    let drawn = this.layers.get(layer);
    if (!drawn) {
      const view = new Container({ x: layer.offsetX, y: layer.offsetY, sortableChildren: true });
      drawn = { view: this.view.addChild(view), chunks: new Map(), chunkRevisions: null, shown: new Set() };
      this.layers.set(layer, drawn);
    }
    return drawn;
  }

  private updateGrid(
    map: EditableTileMap,
    layer: TileLayer,
    drawn: DrawnLayer,
    area: MapArea,
    frame: number,
  ): void {
    const { chunks } = drawn;
    const { chunkRevisions } = layer;
    if (drawn.chunkRevisions !== chunkRevisions) {
      chunks.forEach(destroyChunk);
      chunks.clear();
      drawn.chunkRevisions = chunkRevisions;
    }
    const width = chunkSize * map.tileWidth;
    const height = chunkSize * map.tileHeight;
    const columns = layer.getChunkColumns();
    const { overhang } = map;
    const firstColumn = Math.max(0, Math.floor((area.left - overhang - layer.offsetX) / width));
    const firstRow = Math.max(0, Math.floor((area.top - overhang - layer.offsetY) / height));
    const endColumn = Math.min(columns, (area.right + overhang - layer.offsetX) / width);
    const endRow = Math.min(
      chunkRevisions.length / columns,
      (area.bottom + overhang - layer.offsetY) / height,
    );
    const shown = new Set<Chunk>();
    for (let row = firstRow; row < endRow; row++)
      for (let column = firstColumn; column < endColumn; column++) {
        const index = row * columns + column;
        const revision = chunkRevisions[index]!;
        if (!isCurrent(chunks.get(index), revision, frame))
          this.buildChunk(map, drawn, index, revision, frame, getChunkTiles(map, layer, column, row));
        const chunk = chunks.get(index)!;
        chunk.view.visible = true;
        shown.add(chunk);
      }
    for (const chunk of drawn.shown)
      if (!chunk.view.destroyed && !shown.has(chunk)) chunk.view.visible = false;
    drawn.shown = shown;
  }

  private buildChunk(
    map: EditableTileMap,
    drawn: DrawnLayer,
    index: number,
    revision: number,
    frame: number,
    tiles: readonly PlacedTile[],
  ): void {
    const byImage = new Map<string, [PlacedTile, TileDefinition][]>();
    let isAnimated = false;
    for (const placed of tiles) {
      let tile = map.getTileDefinition(getCellTileId(placed.cell));
      if (tile?.frames?.length) {
        isAnimated = true;
        tile = map.getTileDefinition(tile.frames.at(frame % tile.frames.length)!);
      }
      if (!tile) continue;
      if (!byImage.has(tile.image)) byImage.set(tile.image, []);
      byImage.get(tile.image)!.push([placed, tile]);
    }

    const view = new Container({ zIndex: index });
    for (const [image, quads] of byImage)
      view.addChild(new Mesh({ geometry: makeTileGeometry(quads), shader: this.getShader(image, map) }));
    const previous = drawn.chunks.get(index);
    if (previous) destroyChunk(previous);
    drawn.chunks.set(index, {
      view: drawn.view.addChild(view),
      revision,
      animationFrame: isAnimated ? frame : null,
    });
  }

  private getShader(image: string, map: EditableTileMap): Shader {
    if (!this.shaders.has(image)) {
      const { source } = this.getTexture(image, map);
      this.shaders.set(image, { source, shader: makeTileShader(source) });
    }
    return this.shaders.get(image)!.shader;
  }
}

const isCurrent = (chunk: Chunk | undefined, revision: number, frame: number): boolean =>
  chunk?.revision === revision && (chunk.animationFrame ?? frame) === frame;

function getChunkTiles(map: EditableTileMap, layer: TileLayer, column: number, row: number): PlacedTile[] {
  const tiles: PlacedTile[] = [];
  for (let y = row * chunkSize; y < (row + 1) * chunkSize; y++)
    for (let x = column * chunkSize; x < (column + 1) * chunkSize; x++) {
      const cell = layer.getCell(x, y);
      if (cell !== emptyCell) tiles.push({ cell, left: x * map.tileWidth, bottom: (y + 1) * map.tileHeight });
    }
  return tiles;
}

function destroyChunk({ view }: Chunk): void {
  // Meshes don't free their geometry.
  const geometries = (view.children as Mesh<Geometry, Shader>[]).map(({ geometry }) => geometry);
  view.destroy({ children: true });
  for (const geometry of geometries) geometry.destroy(true);
}
