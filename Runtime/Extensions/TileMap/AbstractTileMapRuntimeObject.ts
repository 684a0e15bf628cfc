import { guard, registerCapability } from '@runtime/engine';
import { countChange, type HasPieces } from '../internal/pieces';
import { TransformedTileMap } from './collision/TransformedTileMap';
import { TileMapHelper } from './helper/TileMapHelper';
import type { EditableTileMap } from './internal/EditableTileMap';
import type { TileLayer } from './internal/layers';
import type { DrawingOptions } from './internal/TileMapDrawing';

/** Online games share the tiles of a layer in squares of this many cells a side. */
const pieceSize = 16;
/** For a grid that another player has made larger. */
const mostSharedCells = 1024 * 1024;

/** A map that is seen, and whose tiles events can read and change. */
export abstract class AbstractTileMapRuntimeObject extends TransformedTileMap implements HasPieces {
  static override readonly notSaved: readonly string[] = ['pieceChanges', 'awaitingMap'];

  /** By the id of the layer, and the column and row of the first cell. */
  readonly pieceChanges = new Map<string, number>();
  /** How far its position has moved because its grid grew. */
  private grownX = 0;
  private grownY = 0;
  /** The tiles of a save, while the file of the map is missing. */
  protected awaitingMap: string | null = null;

  abstract getDrawingOptions(): DrawingOptions;
  /** The resource of an image that the map names. */
  abstract getImageResourceName(image: string): string;

  /** The layer that events read and change. */
  protected getEditedLayer(): TileLayer | undefined {
    return this.map?.getTileLayers()[0];
  }
  /** Called before each change of the map. */
  protected prepareChange(): void {}

  /** As one text, which a save needn't go through cell by cell. */
  getSaveState(): string | null {
    return this.map ? JSON.stringify(this.map.toJSObject()) : this.awaitingMap;
  }
  onRestored(tiles: string | null): void {
    this.awaitingMap = this.map ? null : tiles;
    if (!this.map || !tiles) return;
    this.prepareChange();
    this.map.loadTiles(JSON.parse(tiles));
    this.countAllPieces();
    this.markResized();
  }
  protected override setMap(map: EditableTileMap | null): void {
    super.setMap(map);
    if (map && this.awaitingMap) this.onRestored(this.awaitingMap);
  }

  // --- Online games

  private countPiece(layerId: number, column: number, row: number): void {
    const [left, top] = [column, row].map((at) => at - (at % pieceSize));
    countChange(this.pieceChanges, `${layerId} ${left} ${top}`);
  }
  private countAllPieces(): void {
    for (const { id, columns, rows } of this.map?.getTileLayers() ?? [])
      for (let row = 0; row < rows; row += pieceSize)
        for (let column = 0; column < columns; column += pieceSize) this.countPiece(id, column, row);
  }
  /** The size of the grid, then the cells row by row. */
  readPiece(name: string): number[] | null {
    const [layerId = 0, left = 0, top = 0] = name.split(' ').map(Number);
    const layer = this.map?.getTileLayer(layerId);
    if (!layer) return null;
    const cells = Array.from({ length: pieceSize ** 2 }, (_, index) =>
      layer.getCell(left + (index % pieceSize), top + Math.floor(index / pieceSize)),
    );
    return [layer.columns, layer.rows, ...cells];
  }
  writePiece(name: string, value: unknown): void {
    const [layerId = 0, left = 0, top = 0] = name.split(' ').map(Number);
    const own = this.readPiece(name);
    if (!own || !Array.isArray(value) || value.length !== own.length || !value.every(Number.isInteger))
      return;
    const [columns = 0, rows = 0, ...cells]: number[] = value;
    const [ownColumns, ownRows] = [this.getGridColumnCount(), this.getGridRowCount()];
    const isPlace = (at: number, end: number) => at >= 0 && at < end && at % pieceSize === 0;
    if (!isPlace(left, columns) || !isPlace(top, rows)) return;
    if (columns * rows > Math.max(mostSharedCells, ownColumns * ownRows)) return;
    if (value.every((each, index) => each === own[index])) return;
    this.prepareChange();
    if (columns !== ownColumns || rows !== ownRows)
      this.map?.increaseDimensions(columns - ownColumns, 0, rows - ownRows, 0);
    const layer = this.map?.getTileLayer(layerId);
    for (const [index, cell] of cells.entries())
      layer?.setCell(left + (index % pieceSize), top + Math.floor(index / pieceSize), cell);
    this.countPiece(layerId, left, top);
    this.markResized();
  }

  // --- Between the grid and the scene

  private getTileCenter(column: number, row: number): [x: number, y: number] {
    const { tileWidth = 0, tileHeight = 0 } = this.map ?? {};
    return this.toScene((column + 0.5) * tileWidth, (row + 0.5) * tileHeight);
  }
  private getCellAt(x: number, y: number): [column: number, row: number] {
    const { tileWidth = 1, tileHeight = 1 } = this.map ?? {};
    const [mapX, mapY] = this.toMap(x, y);
    return [Math.floor(mapX / tileWidth), Math.floor(mapY / tileHeight)];
  }
  getSceneXCoordinateOfTileCenter(column: number, row: number): number {
    return this.getTileCenter(column, row)[0];
  }
  getSceneYCoordinateOfTileCenter(column: number, row: number): number {
    return this.getTileCenter(column, row)[1];
  }
  getColumnIndexAtPosition(x: number, y: number): number {
    return this.getCellAt(x, y)[0];
  }
  getRowIndexAtPosition(x: number, y: number): number {
    return this.getCellAt(x, y)[1];
  }

  // --- Size of the grid

  getGridColumnCount(): number {
    return this.map?.getDimensionX() ?? 0;
  }
  getGridRowCount(): number {
    return this.map?.getDimensionY() ?? 0;
  }
  setGridColumnCount(count: number): void {
    if (count >= 1) this.growGrid(Math.floor(count) - this.getGridColumnCount(), 0, 0, 0);
  }
  setGridRowCount(count: number): void {
    if (count >= 1) this.growGrid(0, 0, Math.floor(count) - this.getGridRowCount(), 0);
  }
  /** The tiles stay where they are on the scene. Returns false when the grid would be too large. */
  private growGrid(right: number, left: number, bottom: number, top: number): boolean {
    if (!right && !left && !bottom && !top) return true;
    this.prepareChange();
    const [oldX, oldY] = this.getTileCenter(0, 0);
    const hasGrown = guard(`"${this.name}" can't grow`, () => {
      this.map?.increaseDimensions(right, left, bottom, top);
      return true;
    });
    if (!hasGrown) return false;
    // The tiles move on the grid when it grows at the left or the top.
    if (left || top) this.countAllPieces();
    else this.countPiece(this.getEditedLayer()?.id ?? 0, 0, 0);
    const [newX, newY] = this.getTileCenter(left, top);
    this.grownX += oldX - newX;
    this.grownY += oldY - newY;
    this.setPosition(this.x + oldX - newX, this.y + oldY - newY);
    this.markResized();
    return true;
  }
  override getContentPosition(): { x: number; y: number } {
    return { x: this.x - this.grownX, y: this.y - this.grownY };
  }

  // --- Tiles on the grid

  private getCell(column: number, row: number): number {
    return this.getEditedLayer()?.getCell(Math.floor(column), Math.floor(row)) ?? -1;
  }
  private changeCell(
    column: number,
    row: number,
    change: (x: number, y: number, layerId: number) => void,
  ): void {
    const layer = this.getEditedLayer();
    if (!layer) return;
    this.prepareChange();
    const [x, y] = [Math.floor(column), Math.floor(row)];
    const before = this.getCell(x, y);
    change(x, y, layer.id);
    if (this.getCell(x, y) !== before) this.countPiece(layer.id, x, y);
    this.markResized();
  }
  /** -1 for none. */
  getTileAtGridCoordinates(column: number, row: number): number {
    return this.getEditedLayer()?.getTileId(Math.floor(column), Math.floor(row)) ?? -1;
  }
  /** The grid grows to hold a tile outside of it. */
  setTileAtGridCoordinates(tileId: number, column: number, row: number): void {
    if (tileId === -1) this.removeTileAtGridCoordinates(column, row);
    if (!this.getEditedLayer() || !this.map?.getTileDefinition(tileId)) return;
    const [x, y] = [Math.floor(column), Math.floor(row)];
    const [left, top] = [Math.max(0, -x), Math.max(0, -y)];
    const [right, bottom] = [
      Math.max(0, x + 1 - this.getGridColumnCount()),
      Math.max(0, y + 1 - this.getGridRowCount()),
    ];
    if (this.growGrid(right, left, bottom, top))
      this.changeCell(x + left, y + top, (...cell) => this.map?.setTile(...cell, tileId));
  }
  removeTileAtGridCoordinates(column: number, row: number): void {
    this.changeCell(column, row, (...cell) => this.map?.removeTile(...cell));
  }
  flipTileOnXAtGridCoordinates(column: number, row: number, isFlipped: boolean): void {
    this.changeCell(column, row, (...cell) => this.map?.flipTileOnX(...cell, isFlipped));
  }
  flipTileOnYAtGridCoordinates(column: number, row: number, isFlipped: boolean): void {
    this.changeCell(column, row, (...cell) => this.map?.flipTileOnY(...cell, isFlipped));
  }
  isTileFlippedOnXAtGridCoordinates(column: number, row: number): boolean {
    return TileMapHelper.hasFlip(this.getCell(column, row), TileMapHelper.flippedOnX);
  }
  isTileFlippedOnYAtGridCoordinates(column: number, row: number): boolean {
    return TileMapHelper.hasFlip(this.getCell(column, row), TileMapHelper.flippedOnY);
  }

  // --- Tiles at a position of the scene

  getTileAtPosition(x: number, y: number): number {
    return this.getTileAtGridCoordinates(...this.getCellAt(x, y));
  }
  setTileAtPosition(tileId: number, x: number, y: number): void {
    this.setTileAtGridCoordinates(tileId, ...this.getCellAt(x, y));
  }
  removeTileAtPosition(x: number, y: number): void {
    this.removeTileAtGridCoordinates(...this.getCellAt(x, y));
  }
  flipTileOnXAtPosition(x: number, y: number, isFlipped: boolean): void {
    this.flipTileOnXAtGridCoordinates(...this.getCellAt(x, y), isFlipped);
  }
  flipTileOnYAtPosition(x: number, y: number, isFlipped: boolean): void {
    this.flipTileOnYAtGridCoordinates(...this.getCellAt(x, y), isFlipped);
  }
  isTileFlippedOnXAtPosition(x: number, y: number): boolean {
    return this.isTileFlippedOnXAtGridCoordinates(...this.getCellAt(x, y));
  }
  isTileFlippedOnYAtPosition(x: number, y: number): boolean {
    return this.isTileFlippedOnYAtGridCoordinates(...this.getCellAt(x, y));
  }
}

/** Its instructions are the methods above. */
registerCapability('TileMap::TileMapBehavior');
