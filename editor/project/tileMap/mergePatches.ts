/*
 * Reduces single-cell patches to fewer, larger ones in one greedy pass. Each patch not yet covered
 * grows to the right and down, and the cells it takes leave the shared map, so that no later patch
 * claims them.
 */
import type { TileMapTilePatch } from './getTileMapTilePatches';
import type { Cell } from './TileMapTileSelection';

const keyOf = (x: number, y: number): string => `${x},${y}`;
/**
 * Two missing tiles count as the same.
 */
const isSameTile = (a?: Cell, b?: Cell): boolean => a?.x === b?.x && a?.y === b?.y;

/** Joins patches of one cell each, column by column, into larger ones where the same tile fills a rectangle. */
export function mergePatches(patches: TileMapTilePatch[]): TileMapTilePatch[] {
  const waiting = new Map(
    patches.map((patch) => [keyOf(patch.topLeftCorner.x, patch.topLeftCorner.y), patch]),
  );
  const merged: TileMapTilePatch[] = [];
  for (const first of patches) {
    const { x, y } = first.topLeftCorner;
    if (!waiting.has(keyOf(x, y))) continue;
    const isSame = (column: number, row: number) => {
      const patch = waiting.get(keyOf(column, row));
      return !!patch && isSameTile(patch.tileCoordinates, first.tileCoordinates);
    };
    let right = x;
    // Growth follows only the top row and the left column; isFull then tests the cells between
    // them.
    while (isSame(right + 1, y)) right++;
    let bottom = y;
    while (isSame(x, bottom + 1)) bottom++;
    // A rectangle with a gap stays in pieces.
    if (!isFull(x, y, right, bottom, isSame)) [right, bottom] = [x, y];
    // With equal tiles at 0,0, 1,0 and 0,1 but none at 1,1, only 0,0 is removed here, and the
    // other two wait for their own turn.
    for (let column = x; column <= right; column++)
      for (let row = y; row <= bottom; row++) waiting.delete(keyOf(column, row));
    merged.push({ ...first, bottomRightCorner: { x: right, y: bottom } });
  }
  return merged;
}

function isFull(
  left: number,
  top: number,
  right: number,
  bottom: number,
  isSame: (column: number, row: number) => boolean,
): boolean {
  for (let column = left; column <= right; column++)
    for (let row = top; row <= bottom; row++) if (!isSame(column, row)) return false;
  return true;
}
