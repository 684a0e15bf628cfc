import { emptyCell, flippedOnX, flippedOnY } from './cells';
import { type TaggedHitBox, TileLayer, type TileMapLayer } from './layers';

export interface TileDefinition {
  /** The image that holds it, as the map names it, and where in there. */
  readonly image: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  /** The color of the image that stands for transparency. */
  readonly transparentColor?: number;
  /** How far from its place it is drawn. */
  readonly offsetX?: number;
  readonly offsetY?: number;
  /** The ids of the tiles that it shows in turn. */
  readonly frames?: readonly number[];
  readonly hitBoxes?: readonly TaggedHitBox[];
  /** The class under which the whole cell of a tile without shapes of its own collides. */
  readonly fullHitBoxTag?: string;
}

/** What an instance of a painted tile map stores, as JSON. */
export interface PaintedTileMapRecord {
  tileWidth: number;
  tileHeight: number;
  dimX: number;
  dimY: number;
  layers: { id: number; alpha: number; tiles: number[][] }[];
}

/** How many columns and rows were removed at the left and top (shifted), and at the right and bottom (popped). */
export interface Trimming {
  shiftedColumns: number;
  shiftedRows: number;
  poppedColumns: number;
  poppedRows: number;
}

/** A layer of that many cells takes 64 MB: larger sizes come from damaged files or from mistakes in events. */
export const maxCellCount = 4096 * 4096;

/** The limit for a painted map, whose missing cells are empty. */
const mostMissingCells = 256 * 256;

export function checkDimensions(columns: number, rows: number): void {
  const isValid = [columns, rows].every((count) => Number.isInteger(count) && count >= 0);
  if (!isValid || Math.max(1, columns) * Math.max(1, rows) > maxCellCount)
    throw new Error(`A tile map can't have ${columns} by ${rows} cells.`);
}

/** A tile map, wherever it came from: layers of tiles, and what each tile looks like and collides with. */
export class EditableTileMap {
  readonly tileWidth: number;
  readonly tileHeight: number;
  /** The image for which the atlas image of an object stands in. */
  readonly atlasImage: string | null;
  /** How far tiles can reach beyond their cells, in pixels. */
  readonly overhang: number;
  /** Why some of its layers are empty. */
  readonly problem: string;
  private readonly findTile: (id: number) => TileDefinition | undefined;
  private readonly layers: readonly TileMapLayer[];
  private columns: number;
  private rows: number;

  constructor(
    private readonly parts: {
      tileWidth: number;
      tileHeight: number;
      columns: number;
      rows: number;
      /** From the back to the front. */
      layers: readonly TileMapLayer[];
      findTile(id: number): TileDefinition | undefined;
      atlasImage?: string | null;
      overhang?: number;
      problem?: string;
    },
  ) {
    if (!(parts.tileWidth > 0 && parts.tileHeight > 0)) throw new Error('The tiles of the map have no size.');
    this.tileWidth = parts.tileWidth;
    this.tileHeight = parts.tileHeight;
    this.columns = parts.columns;
    this.rows = parts.rows;
    this.layers = parts.layers;
    this.findTile = parts.findTile;
    this.atlasImage = parts.atlasImage ?? null;
    this.overhang = parts.overhang ?? 0;
    this.problem = parts.problem ?? '';
  }
  clone(): EditableTileMap {
    const { parts, columns, rows, layers } = this;
    return new EditableTileMap({ ...parts, columns, rows, layers: layers.map((layer) => layer.clone()) });
  }

  getWidth(): number {
    return this.columns * this.tileWidth;
  }
  getHeight(): number {
    return this.rows * this.tileHeight;
  }
  getDimensionX(): number {
    return this.columns;
  }
  getDimensionY(): number {
    return this.rows;
  }
  /** In all layers: each takes four bytes. */
  getCellCount(): number {
    return this.columns * this.rows * this.getTileLayers().length;
  }
  getTileCount(): number {
    return this.layers.reduce((sum, layer) => sum + layer.getTileCount(), 0);
  }
  getLayers(): readonly TileMapLayer[] {
    return this.layers;
  }
  getTileLayers(): TileLayer[] {
    return this.layers.filter((layer) => layer instanceof TileLayer);
  }
  getTileLayer(id: number): TileLayer | null {
    return this.getTileLayers().find((layer) => layer.id === id) ?? null;
  }
  getTileDefinition(id: number): TileDefinition | undefined {
    return this.findTile(id);
  }
  isEmpty(): boolean {
    return this.getTileCount() === 0;
  }

  /** The new tile isn't flipped. An id without a tile changes nothing. */
  setTile(x: number, y: number, layerId: number, tileId: number): void {
    if (this.findTile(tileId)) this.getTileLayer(layerId)?.setCell(x, y, tileId);
  }
  removeTile(x: number, y: number, layerId: number): void {
    this.getTileLayer(layerId)?.setCell(x, y, emptyCell);
  }
  flipTileOnX(x: number, y: number, layerId: number, isFlipped: boolean): void {
    this.flipTile(x, y, layerId, flippedOnX, isFlipped);
  }
  flipTileOnY(x: number, y: number, layerId: number, isFlipped: boolean): void {
    this.flipTile(x, y, layerId, flippedOnY, isFlipped);
  }
  private flipTile(x: number, y: number, layerId: number, flip: number, isFlipped: boolean): void {
    const layer = this.getTileLayer(layerId);
    const cell = layer?.getCell(x, y) ?? emptyCell;
    if (cell !== emptyCell) layer?.setCell(x, y, isFlipped ? cell | flip : cell & ~flip);
  }

  /** Adds columns and rows at each side, or removes them for negative counts. Throws when the map would be too large. */
  increaseDimensions(right: number, left: number, bottom: number, top: number): void {
    const columns = this.columns + left + right;
    const rows = this.rows + top + bottom;
    checkDimensions(columns, rows);
    for (const layer of this.getTileLayers()) layer.resize(columns, rows, left, top);
    this.columns = columns;
    this.rows = rows;
  }
  /** Removes the edges where a layer has no tiles. An empty layer leaves its top left cell. */
  trimEmptyColumnsAndRowToFitLayer(layerId: number): Trimming | undefined {
    const layer = this.getTileLayer(layerId);
    if (!layer) return undefined;
    const hasTiles = layer.getTileCount() > 0;
    let [left, top, right, bottom] = hasTiles ? [this.columns, this.rows, 0, 0] : [0, 0, 0, 0];
    for (let y = 0; y < this.rows; y++)
      for (let x = 0; x < this.columns; x++) {
        if (layer.getCell(x, y) === emptyCell) continue;
        left = Math.min(left, x);
        top = Math.min(top, y);
        right = Math.max(right, x);
        bottom = y;
      }
    const [poppedColumns, poppedRows] = [this.columns - 1 - right, this.rows - 1 - bottom];
    if (left || top || poppedColumns || poppedRows)
      this.increaseDimensions(-poppedColumns, -left, -poppedRows, -top);
    return { shiftedColumns: left, shiftedRows: top, poppedColumns, poppedRows };
  }

  /** Takes the size and the tiles of what `toJSObject` returned. Throws when the map would be too large. */
  loadTiles({ dimX, dimY, layers }: PaintedTileMapRecord): void {
    // Each instance has a map of its own, so many short texts could ask for more memory than there is.
    const storedCount = layers
      .flatMap(({ tiles = [] }) => tiles)
      .reduce((sum, row) => sum + (row?.length ?? 0), 0);
    if (dimX * dimY > Math.max(mostMissingCells, 2 * storedCount))
      throw new Error('The tiles of the map are incomplete.');
    this.increaseDimensions(dimX - this.columns, 0, dimY - this.rows, 0);
    for (const { id = 0, alpha = 1, tiles = [] } of layers) {
      const layer = this.getTileLayer(id);
      if (!layer) continue;
      layer.setAlpha(alpha);
      for (let y = 0; y < dimY; y++)
        for (let x = 0; x < dimX; x++) layer.setCell(x, y, (tiles[y]?.[x] ?? emptyCell) | 0);
    }
  }
  toJSObject(): PaintedTileMapRecord {
    const { tileWidth, tileHeight, columns, rows } = this;
    const toUnsigned = (cell: number) => (cell === emptyCell ? cell : cell >>> 0);
    const layers = this.getTileLayers().map((layer) => ({
      id: layer.id,
      alpha: layer.alpha,
      tiles: Array.from({ length: rows }, (_, y) =>
        Array.from({ length: columns }, (_, x) => toUnsigned(layer.getCell(x, y))),
      ),
    }));
    return { tileWidth, tileHeight, dimX: columns, dimY: rows, layers };
  }
}
