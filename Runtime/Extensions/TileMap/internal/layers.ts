import { emptyCell, getCellTileId } from './cells';

/** Grids are drawn in square chunks of this many cells a side: a change rebuilds one, and those off screen cost nothing. */
export const chunkSize = 32;

/** A tile where it is drawn. */
export interface PlacedTile {
  readonly cell: number;
  /** The position of its bottom left corner, where Tiled aligns tiles that are larger than their cell. */
  readonly left: number;
  readonly bottom: number;
  readonly alpha?: number;
  /** The size of a tile that is stretched. */
  readonly width?: number;
  readonly height?: number;
}

export interface LayerSettings {
  readonly id: number;
  readonly visible?: boolean;
  readonly alpha?: number;
  /** Multiplies the colors of its tiles. */
  readonly tint?: number;
  readonly offsetX?: number;
  readonly offsetY?: number;
}

abstract class MapLayer {
  readonly id: number;
  readonly offsetX: number;
  readonly offsetY: number;
  readonly tint: number;
  alpha: number;
  private readonly visible: boolean;

  constructor({ id, visible = true, alpha = 1, tint = 0xffffff, offsetX = 0, offsetY = 0 }: LayerSettings) {
    this.id = id;
    this.tint = tint;
    this.visible = visible;
    this.alpha = alpha;
    this.offsetX = offsetX;
    this.offsetY = offsetY;
  }
  isVisible(): boolean {
    return this.visible;
  }
  setAlpha(alpha: number): void {
    this.alpha = alpha;
  }
  protected getSettings(): LayerSettings {
    const { id, visible, alpha, tint, offsetX, offsetY } = this;
    return { id, visible, alpha, tint, offsetX, offsetY };
  }
}

/** One tile, or none, for each cell of a grid. */
export class TileLayer extends MapLayer {
  /** By chunk, row by row: counts its changes. Replaced when the grid gets another size. */
  chunkRevisions: Uint32Array;
  private tileCount = 0;

  constructor(
    settings: LayerSettings,
    public columns: number,
    public rows: number,
    /** Row by row. */
    private cells: Int32Array = new Int32Array(columns * rows).fill(emptyCell),
  ) {
    super(settings);
    this.chunkRevisions = this.onCellsReplaced();
  }
  private onCellsReplaced(): Uint32Array {
    this.tileCount = 0;
    for (const cell of this.cells) if (cell !== emptyCell) this.tileCount++;
    return new Uint32Array(this.getChunkColumns() * Math.ceil(this.rows / chunkSize));
  }

  getChunkColumns(): number {
    return Math.ceil(this.columns / chunkSize);
  }
  getTileCount(): number {
    return this.tileCount;
  }
  private contains(x: number, y: number): boolean {
    return x >= 0 && y >= 0 && x < this.columns && y < this.rows;
  }
  getCell(x: number, y: number): number {
    return this.contains(x, y) ? (this.cells[y * this.columns + x] ?? emptyCell) : emptyCell;
  }
  /** -1 for none. */
  getTileId(x: number, y: number): number {
    return getCellTileId(this.getCell(x, y));
  }
  setCell(x: number, y: number, cell: number): void {
    const previous = this.getCell(x, y);
    if (!this.contains(x, y) || cell === previous) return;
    this.cells[y * this.columns + x] = cell;
    this.tileCount += Number(cell !== emptyCell) - Number(previous !== emptyCell);
    this.chunkRevisions[Math.floor(y / chunkSize) * this.getChunkColumns() + Math.floor(x / chunkSize)]!++;
  }

  /** Gives the grid another size, and moves its tiles. Those that end up outside are dropped. */
  resize(columns: number, rows: number, shiftX: number, shiftY: number): void {
    const cells = new Int32Array(columns * rows).fill(emptyCell);
    const [firstX, endX] = [Math.max(0, -shiftX), Math.min(this.columns, columns - shiftX)];
    for (let y = Math.max(0, -shiftY); firstX < endX && y < Math.min(this.rows, rows - shiftY); y++) {
      const row = this.cells.subarray(y * this.columns + firstX, y * this.columns + endX);
      cells.set(row, (y + shiftY) * columns + firstX + shiftX);
    }
    Object.assign(this, { cells, columns, rows });
    this.chunkRevisions = this.onCellsReplaced();
  }
  clone(): TileLayer {
    return new TileLayer(this.getSettings(), this.columns, this.rows, this.cells.slice());
  }
}

/** A shape that collides, in the pixels of its tile or map. */
export interface TaggedHitBox {
  /** Its class in Tiled. */
  readonly tag: string;
  /** Convex: x and y of each corner in turn. */
  readonly polygon: readonly number[];
}

/** Tiles and shapes that keep to no grid: LDtk's tiles, which can be stacked, and the shapes of Tiled's objects. */
export class FreeLayer extends MapLayer {
  constructor(
    settings: LayerSettings,
    readonly tiles: readonly PlacedTile[],
    readonly hitBoxes: readonly TaggedHitBox[] = [],
  ) {
    super(settings);
  }
  getTileCount(): number {
    return this.tiles.length;
  }
  /** It never changes. */
  clone(): this {
    return this;
  }
}

export type TileMapLayer = TileLayer | FreeLayer;
