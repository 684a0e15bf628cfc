/*
 * Keeps a tree of pixi.js containers in step with a tile map: one per layer, in it one per chunk,
 * and in that the meshes. `update` compares the revision and animation frame that each needed
 * chunk was built for with the current ones, and rebuilds those that differ. Chunks of a grid are
 * built once they come into the area, and are hidden, not destroyed, when they leave it. Sources
 * and shaders are cached for the whole drawing and outlive single chunks, until `clear` drops
 * them.
 */
import { Container, type Geometry, Mesh, type Shader, type Texture, type TextureSource } from 'pixi.js';
import { emptyCell, getCellTileId } from './cells';
import type { EditableTileMap, TileDefinition } from './EditableTileMap';
import { everywhere, type MapArea } from './findHitBoxes';
import { chunkSize, type PlacedTile, TileLayer, type TileMapLayer } from './layers';
import { removeColor } from './removeColor';
import { type DrawnTile, makeTileGeometry, makeTileShader, mostImages } from './tileMeshes';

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
  /**
   * A running count: each animated tile takes the remainder by its own number of frames, so 7
   * shows the frame at index 1 of three.
   */
  readonly animationFrame?: number;
}

/** Part of a layer, drawn with as few meshes as its images allow. */
interface Chunk {
  readonly view: Container;
  readonly revision: number;
  /** The frame that it was built for; null when none of its tiles is animated. */
  readonly animationFrame: number | null;
}

interface DrawnLayer {
  readonly view: Container;
  /**
   * By row times the number of chunk columns, plus column. A layer without a grid uses only the
   * key 0.
   */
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
  /** By the name of the image. */
  private readonly sources = new Map<string, TextureSource>();
  /** By the ids of the images that they draw from. */
  private readonly shaders = new Map<string, Shader>();

  /**
   * @param view gets a child for each layer
   * @param getTexture returns the texture of an image that the map names
   */
  constructor(
    private readonly view: Container,
    private readonly getTexture: (image: string, map: EditableTileMap) => Texture,
  ) {}

  update(map: EditableTileMap | null, options: DrawingOptions = {}): void {
    // Chunks refer to the sources they were built with, so another map or a replaced image
    // discards them all. Passing null after a map clears the drawing in the same way.
    if (map !== this.map || this.wasImageReplaced()) this.clear();
    this.map = map;
    if (!map) return;
    const { displayMode = 'all', layerIndex = 0, area = everywhere, animationFrame = 0 } = options;
    for (const layer of map.getLayers()) {
      const drawn = this.getDrawnLayer(layer);
      // For a mode other than "index" and "all", the layer's own visibility decides.
      drawn.view.visible =
        displayMode === 'index' ? layer.id === layerIndex : displayMode === 'all' || layer.isVisible();
      // A hidden layer may keep outdated chunks. They are compared again once it is shown.
      if (!drawn.view.visible) continue;
      drawn.view.alpha = layer.alpha;
      drawn.view.tint = layer.tint;
      if (layer instanceof TileLayer) this.updateGrid(map, layer, drawn, area, animationFrame);
      else if (!isCurrent(drawn.chunks.get(0), 0, animationFrame))
        this.buildChunk(map, drawn, 0, 0, animationFrame, layer.tiles, true);
    }
  }

  /**
   * `getTexture` has to keep returning the same source for an unchanged image, or every update
   * would rebuild the whole drawing.
   */
  private wasImageReplaced(): boolean {
    for (const [image, source] of this.sources)
      if (this.map && this.getTexture(image, this.map).source !== source) return true;
    return false;
  }
  /** To call before the view is destroyed. */
  clear(): void {
    // Chunks go first, through `destroyChunk`, since destroying the layer's view alone would leave
    // their geometries behind. Sources are only forgotten, as they came from `getTexture`.
    for (const { view, chunks } of this.layers.values()) {
      chunks.forEach(destroyChunk);
      view.destroy();
    }
    for (const shader of this.shaders.values()) shader.destroy();
    this.layers.clear();
    this.sources.clear();
    this.shaders.clear();
  }

  private getDrawnLayer(layer: TileMapLayer): DrawnLayer {
    let drawn = this.layers.get(layer);
    if (!drawn) {
      // Chunks are added as they come into view, in any order. Sorting by `zIndex`, which is the
      // chunk's index, restores the order of the map where tiles overhang. The offsets are read
      // only here.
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
    // Compared by identity. Under another grid an old index can mean another place: 5 is row 1,
    // column 1 with four chunk columns, but row 0, column 5 with eight.
    if (drawn.chunkRevisions !== chunkRevisions) {
      chunks.forEach(destroyChunk);
      chunks.clear();
      drawn.chunkRevisions = chunkRevisions;
    }
    const width = chunkSize * map.tileWidth;
    const height = chunkSize * map.tileHeight;
    const columns = layer.getChunkColumns();
    const { overhang } = map;
    // The overhang widens the range, as tiles of a chunk outside the area can reach into it. With
    // chunks 512 wide, an overhang of 16, no offset and an area from 600 to 1100, the first column
    // is floor(584 / 512) = 1 and the end is 1116 / 512 = 2.18, so columns 1 and 2 are visited. An
    // infinite area is cut to the grid.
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
          this.buildChunk(
            map,
            drawn,
            index,
            revision,
            frame,
            getChunkTiles(map, layer, column, row),
            overhang > 0,
          );
        const chunk = chunks.get(index)!;
        chunk.view.visible = true;
        shown.add(chunk);
      }
    // A rebuilt chunk is a new object, so `drawn.shown` may still hold its destroyed predecessor,
    // which must not be touched.
    for (const chunk of drawn.shown)
      if (!chunk.view.destroyed && !shown.has(chunk)) chunk.view.visible = false;
    drawn.shown = shown;
  }

  /**
   * Replaces the chunk at `index`. One without any tiles is stored too, with an empty view, so
   * that it counts as current and isn't built again on each update.
   */
  private buildChunk(
    map: EditableTileMap,
    drawn: DrawnLayer,
    index: number,
    revision: number,
    frame: number,
    tiles: readonly PlacedTile[],
    mayOverlap: boolean,
  ): void {
    const drawnTiles: DrawnTile[] = [];
    let isAnimated = false;
    for (const placed of tiles) {
      let tile = map.getTileDefinition(getCellTileId(placed.cell));
      // The frame's definition replaces the tile's, while `placed` keeps position and flips. With
      // the frames 4 and 9, count 5 gives index 1 and thus tile 9.
      if (tile?.frames?.length) {
        isAnimated = true;
        tile = map.getTileDefinition(tile.frames.at(frame % tile.frames.length)!);
      }
      if (tile) drawnTiles.push({ placed, tile, source: this.getSource(tile, map) });
    }

    const view = new Container({ zIndex: index });
    for (const [images, ofImages] of splitByImages(drawnTiles, mayOverlap))
      view.addChild(
        new Mesh({ geometry: makeTileGeometry(ofImages, images), shader: this.getShader(images) }),
      );
    const previous = drawn.chunks.get(index);
    if (previous) destroyChunk(previous);
    drawn.chunks.set(index, {
      view: drawn.view.addChild(view),
      revision,
      animationFrame: isAnimated ? frame : null,
    });
  }

  /**
   * The cache holds the source from before `removeColor`, because `wasImageReplaced` compares it
   * with what `getTexture` returns.
   */
  private getSource({ image, transparentColor }: TileDefinition, map: EditableTileMap): TextureSource {
    const source = this.sources.get(image) ?? this.getTexture(image, map).source;
    this.sources.set(image, source);
    return transparentColor === undefined ? source : removeColor(source, transparentColor);
  }
  /**
   * The order of the images counts: the ids "3,7" and "7,3" make two shaders. The geometry is made
   * from the same array.
   */
  private getShader(images: readonly TextureSource[]): Shader {
    const key = images.map(({ uid }) => uid).join();
    const shader = this.shaders.get(key) ?? makeTileShader(images);
    this.shaders.set(key, shader);
    return shader;
  }
}

/** Groups the tiles by the images that one mesh can draw from. Tiles that overlap keep their order. */
function splitByImages(
  tiles: DrawnTile[],
  mayOverlap: boolean,
): [images: TextureSource[], tiles: DrawnTile[]][] {
  // Without overlap the order doesn't matter, and sorting brings tiles of one image together,
  // which makes fewer groups. It reorders the caller's array in place.
  if (!mayOverlap) tiles.sort((a, b) => a.source.uid - b.source.uid);
  const groups: [TextureSource[], DrawnTile[]][] = [];
  // Only the last group can grow. If two images were the limit, tiles from A, B, A, C, A would
  // give one group for A and B with three tiles, and one for C and A with two. Adding the last
  // tile to the first group would draw it below C.
  for (const tile of tiles) {
    const [images, ofImages] = groups.at(-1) ?? [];
    if (images?.includes(tile.source)) ofImages!.push(tile);
    else if (images && images.length < mostImages) {
      images.push(tile.source);
      ofImages!.push(tile);
    } else groups.push([[tile.source], [tile]]);
  }
  return groups;
}

/**
 * A chunk without animation has a null frame and so fits any `frame`. A missing chunk is never
 * current.
 */
const isCurrent = (chunk: Chunk | undefined, revision: number, frame: number): boolean =>
  chunk?.revision === revision && (chunk.animationFrame ?? frame) === frame;

/**
 * Chunks at the right and bottom edges can reach past the map, so this relies on `getCell` giving
 * `emptyCell` there. Tiles are placed by their lower left corner: with cells of 16 pixels, column
 * 2 and row 3 give left 32 and bottom 64.
 */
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
  // The geometries are collected before this, because it removes the children. The shaders stay,
  // as other chunks may share them.
  view.destroy({ children: true });
  for (const geometry of geometries) geometry.destroy(true);
}
