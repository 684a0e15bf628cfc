/* A cell holds the id of its tile in its low 29 bits, and its flips in the bits that Tiled uses for them. */

export const emptyCell = -1;
export const flippedOnX = 0x80000000 | 0;
export const flippedOnY = 0x40000000;
/** X and Y are swapped, before the other flips. With one of those, it is a quarter turn. */
export const flippedDiagonally = 0x20000000;

export const getCellTileId = (cell: number): number => (cell === emptyCell ? -1 : cell & 0x1fffffff);
export const hasFlip = (cell: number, flip: number): boolean => cell !== emptyCell && (cell & flip) !== 0;
