import type { Cell, PaintingTileMapTileSelection } from './TileMapTileSelection';

/** A block of tiles of the atlas, as it is painted: mirrored when the selection says so. */
export class TileBlock {
  readonly width: number;
  readonly height: number;
  private readonly topLeft: Cell;

  constructor(private readonly selection: PaintingTileMapTileSelection) {
    const [topLeft, bottomRight] = selection.coordinates;
    this.topLeft = topLeft;
    this.width = bottomRight.x - topLeft.x + 1;
    this.height = bottomRight.y - topLeft.y + 1;
  }

  get isSingleTile(): boolean {
    return this.selection.kind === 'rectangle' && this.width === 1 && this.height === 1;
  }

  /** The tile at a place of the block, counted from its top left. */
  tileAt(column: number, row: number): Cell {
    const { flipHorizontally, flipVertically } = this.selection;
    return {
      x: this.topLeft.x + (flipHorizontally ? this.width - column - 1 : column),
      y: this.topLeft.y + (flipVertically ? this.height - row - 1 : row),
    };
  }

  /**
   * The tile for a cell of a painted rectangle, given by its distances from the edges: corners take the corners of the
   * block, edges and inside repeat those of the block.
   */
  tileInRectangle(edges: { left: number; top: number; right: number; bottom: number }): Cell {
    const { left, top, right, bottom } = edges;
    if (left === 0 && top === 0) return this.tileAt(0, 0);
    if (right === 0 && bottom === 0) return this.tileAt(this.width - 1, this.height - 1);
    return this.tileAt(repeat(left, right, this.width), repeat(top, bottom, this.height));
  }
}

/** Along one axis: first, inside again and again, last. */
function repeat(fromStart: number, fromEnd: number, length: number): number {
  if (fromStart === 0 || length === 1) return 0;
  if (fromEnd === 0 || length === 2) return length - 1;
  return 1 + ((fromStart - 1) % (length - 2));
}
