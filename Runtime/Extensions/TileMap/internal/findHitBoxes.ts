import { emptyCell, flippedDiagonally, flippedOnX, flippedOnY, getCellTileId, hasFlip } from './cells';
import type { EditableTileMap, TileDefinition } from './EditableTileMap';
import { TileLayer, type TileMapLayer } from './layers';

export interface HitBoxFilter {
  /**
   * A class. Without one, the shapes that were drawn on tiles count, whatever their class; in a map without any class
   * or shape, all tiles.
   */
  readonly tag: string;
  /** Null for all layers. */
  readonly layerId: number | null;
}

/** In the pixels of a map. */
export interface MapArea {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export const everywhere: MapArea = { left: -Infinity, top: -Infinity, right: Infinity, bottom: Infinity };

/**
 * At least the hit boxes that touch an area, as new convex polygons in the pixels of the map. It stops soon after the
 * `limit`: a small file can have a hundred million.
 */
export function findHitBoxes(
  map: EditableTileMap,
  filter: HitBoxFilter,
  area: MapArea,
  limit = Infinity,
): number[][] {
  const found: number[][] = [];
  for (const layer of map.getLayers())
    for (const polygon of findHitBoxesOfLayer(map, layer, filter, area, limit - found.length))
      found.push(polygon);
  return found;
}

/** Those of one layer. What keeps to no grid is returned for any area. */
export function findHitBoxesOfLayer(
  map: EditableTileMap,
  layer: TileMapLayer,
  { tag, layerId }: HitBoxFilter,
  area: MapArea,
  limit = Infinity,
): number[][] {
  if (layerId !== null && layer.id !== layerId) return [];
  if (layer instanceof TileLayer) return findTileHitBoxes(map, layer, tag, area, limit);
  const { hitBoxes, offsetX, offsetY } = layer;
  return hitBoxes
    .filter((hitBox) => hitBox.tag === tag)
    .map(({ polygon }) => polygon.map((at, i) => at + (i % 2 ? offsetY : offsetX)));
}

/**
 * Full tiles that lie side by side become one rectangle: that makes far fewer polygons, and what slides along a wall
 * doesn't catch on the seams.
 */
function findTileHitBoxes(
  map: EditableTileMap,
  layer: TileLayer,
  tag: string,
  area: MapArea,
  limit: number,
): number[][] {
  const found: number[][] = [];
  const { tileWidth, tileHeight, overhang } = map;
  const { offsetX, offsetY } = layer;
  const firstX = Math.max(0, Math.floor((area.left - offsetX - overhang) / tileWidth) - 1);
  const lastX = Math.min(layer.columns - 1, Math.floor((area.right - offsetX + overhang) / tileWidth) + 1);
  const firstY = Math.max(0, Math.floor((area.top - offsetY - overhang) / tileHeight) - 1);
  const lastY = Math.min(layer.rows - 1, Math.floor((area.bottom - offsetY + overhang) / tileHeight) + 1);

  /** The rectangles that end in the row above, by their first column. */
  let above = new Map<number, number[]>();
  for (let y = firstY; y <= lastY; y++) {
    const top = offsetY + y * tileHeight;
    const bottom = top + tileHeight;
    const current = new Map<number, number[]>();
    let runStart = -1;
    for (let x = firstX; x <= lastX + 1 && found.length < limit; x++) {
      const cell = x > lastX ? emptyCell : layer.getCell(x, y);
      const tile = cell === emptyCell ? undefined : map.getTileDefinition(getCellTileId(cell));
      const left = offsetX + x * tileWidth;
      if (tile?.fullHitBoxTag === tag) {
        if (runStart < 0) runStart = x;
        continue;
      }
      if (tile?.hitBoxes)
        for (const hitBox of tile.hitBoxes)
          if (!tag || hitBox.tag === tag) found.push(placePolygon(hitBox.polygon, tile, cell, left, bottom));
      if (runStart < 0) continue;

      let rectangle = above.get(runStart);
      if (rectangle?.[2] === left) rectangle[5] = rectangle[7] = bottom;
      else {
        const start = offsetX + runStart * tileWidth;
        rectangle = [start, top, left, top, left, bottom, start, bottom];
        found.push(rectangle);
      }
      current.set(runStart, rectangle);
      runStart = -1;
    }
    above = current;
  }
  return found;
}

function placePolygon(
  polygon: readonly number[],
  tile: TileDefinition,
  cell: number,
  left: number,
  bottom: number,
) {
  const isSwapped = hasFlip(cell, flippedDiagonally);
  const [width, height] = isSwapped ? [tile.height, tile.width] : [tile.width, tile.height];
  const placed: number[] = [];
  for (let i = 0; i < polygon.length; i += 2) {
    const x = polygon[isSwapped ? i + 1 : i]!;
    const y = polygon[isSwapped ? i : i + 1]!;
    placed.push(
      left + (tile.offsetX ?? 0) + (hasFlip(cell, flippedOnX) ? width - x : x),
      bottom - height + (tile.offsetY ?? 0) + (hasFlip(cell, flippedOnY) ? height - y : y),
    );
  }
  return placed;
}
