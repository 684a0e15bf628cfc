import type { Cell } from '@editor/project/tileMap/TileMapTileSelection';

/** The top left and the bottom right tile, both included. */
export type Block = [Cell, Cell];

export const getBlockBetween = (a: Cell, b: Cell): Block => [
  { x: Math.min(a.x, b.x), y: Math.min(a.y, b.y) },
  { x: Math.max(a.x, b.x), y: Math.max(a.y, b.y) },
];

export const getTileKey = ({ x, y }: Cell): string => `${x},${y}`;

/** Removes the tiles of a block that are in the list, and adds the others at its end. */
export function toggleTileCoordinates(tiles: readonly Cell[], [first, last]: Block): Cell[] {
  const chosen = new Map(tiles.map((tile) => [getTileKey(tile), tile]));
  for (let y = first.y; y <= last.y; y++)
    for (let x = first.x; x <= last.x; x++) {
      const key = getTileKey({ x, y });
      if (!chosen.delete(key)) chosen.set(key, { x, y });
    }
  return [...chosen.values()];
}
