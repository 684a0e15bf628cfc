/** A column and a row, of a tile map's grid or of its atlas image. */
export interface Cell {
  x: number;
  y: number;
}

/** A block of tiles of the atlas to paint with. */
export interface PaintingTileMapTileSelection {
  kind: 'rectangle' | 'freehand' | 'floodfill';
  /** The top left and the bottom right tile of the block. */
  coordinates: [Cell, Cell];
  flipHorizontally: boolean;
  flipVertically: boolean;
}

/** What the user chose in the tile set picker. */
export type TileMapTileSelection =
  | PaintingTileMapTileSelection
  | { kind: 'erase' }
  /** Takes the tile under the pointer. */
  | { kind: 'picker' }
  /** The tiles that have a hit box. */
  | { kind: 'multiple'; coordinates: Cell[] };

/** The selection when something can be painted with it, else null. */
export const getPaintingTileMapTileSelection = (
  selection: TileMapTileSelection | null | undefined,
): PaintingTileMapTileSelection | null =>
  selection?.kind === 'rectangle' || selection?.kind === 'freehand' || selection?.kind === 'floodfill'
    ? selection
    : null;

export interface TileFlips {
  horizontal: boolean;
  vertical: boolean;
}

/** Other tiles for the previous painting tool, with its flips. After any other tool, a rectangle with the given flips. */
export function createPaintingTileMapTileSelection(
  previous: TileMapTileSelection | null | undefined,
  coordinates: [Cell, Cell],
  flips: TileFlips,
): PaintingTileMapTileSelection {
  const tool = getPaintingTileMapTileSelection(previous) ?? {
    kind: 'rectangle',
    flipHorizontally: flips.horizontal,
    flipVertically: flips.vertical,
  };
  return { ...tool, coordinates };
}
