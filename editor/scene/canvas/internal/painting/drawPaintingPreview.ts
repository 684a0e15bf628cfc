/*
 * Draws the patches of a stroke over the scene, before anything is painted. The canvas is moved,
 * turned and scaled to match the tile map, so each patch becomes a plain rectangle in units of
 * tiles. Its fill is a repeating pattern of one tile, made once for each tile in a call.
 */
import type { Project } from '@core/library';
import type { TileMapTilePatch } from '@editor/project/tileMap/getTileMapTilePatches';
import type { PaintingTileMapTileSelection } from '@editor/project/tileMap/TileMapTileSelection';
import { isTileSetBadlyConfigured, type TileSet } from '@editor/project/tileMap/tileSet';
import { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import { getDrawable } from '@runtime/drawing/pixels';
import type { ViewPosition } from '../../../geometry/ViewPosition';
import type { Overlay } from '../overlays/Overlay';
import type { TileMapPlacement } from './paintTileMap';

type Context = CanvasRenderingContext2D;

export interface PaintingPreview {
  project: Project;
  tileSet: TileSet;
  placement: TileMapPlacement;
  /**
   * Their corners are cells of the map, which can be negative where the grid would grow.
   */
  patches: readonly TileMapTilePatch[];
  /** Null for the eraser. */
  selection: PaintingTileMapTileSelection | null;
}

function makePattern(context: Context, size: number, draw: (tile: Context) => void): CanvasPattern | string {
  // A canvas has whole pixels, so callers pass a rounded size.
  const tile = Object.assign(document.createElement('canvas'), { width: size, height: size });
  draw(tile.getContext('2d')!);
  return context.createPattern(tile, 'repeat') ?? 'transparent';
}

function makeFill(
  context: Context,
  { project, tileSet, selection }: PaintingPreview,
  patch: TileMapTilePatch,
) {
  const size = Math.ceil(tileSet.tileSize);
  // A flat colour, since no tile can be cut out of the atlas.
  if (isTileSetBadlyConfigured(tileSet)) return 'rgba(255, 0, 255, 0.6)';
  // The eraser, and patches that name no tile, show a checkerboard whose other squares are
  // see-through.
  if (!selection || !patch.tileCoordinates)
    return makePattern(context, size, (tile) => {
      tile.fillStyle = '#d9d9d9';
      tile.fillRect(0, 0, size / 2, size / 2);
      tile.fillRect(size / 2, size / 2, size / 2, size / 2);
    });

  const { x, y } = patch.tileCoordinates;
  const atlas = getDrawable(CanvasResourcesLoader.getCanvasTexture(project, tileSet.atlasImage).source);
  return makePattern(context, size, (tile) => {
    // With the origin in the middle of the tile, a flip mirrors it in place instead of moving it
    // out of the canvas.
    tile.translate(size / 2, size / 2);
    tile.scale(selection.flipHorizontally ? -1 : 1, selection.flipVertically ? -1 : 1);
    const { tileSize } = tileSet;
    // With tiles of 10, the tile at 2,1 is cut out at 20,10.
    tile.drawImage(atlas, x * tileSize, y * tileSize, tileSize, tileSize, -size / 2, -size / 2, size, size);
  });
}

/** Shows what a release would paint or erase: each patch is one rectangle, filled with its tile. */
export function drawPaintingPreview(
  { context }: Overlay,
  view: ViewPosition,
  preview: PaintingPreview,
): void {
  const { placement, tileSet } = preview;
  // This corner already includes the turn around the middle of the map, so the canvas can simply
  // rotate around it.
  const origin = view.toCanvasCoordinates(placement.toScene({ x: 0, y: 0 }));
  const size = Math.ceil(tileSet.tileSize);
  // Makes up for the rounding: tiles of 10.5 get a pattern of 11 pixels, drawn at 10.5 / 11 of the
  // zoom.
  const zoom = (view.getZoomFactor() * tileSet.tileSize) / size;
  context.save();
  context.translate(origin.x, origin.y);
  context.rotate((placement.angle * Math.PI) / 180);
  context.scale(placement.scale.x * zoom, placement.scale.y * zoom);
  context.imageSmoothingEnabled = false;

  const fills = new Map<string, CanvasPattern | string>();
  for (const patch of preview.patches) {
    // Patches without a tile share the key `undefined`. Flips needn't be part of it, as one
    // selection applies to the whole call.
    const key = JSON.stringify(patch.tileCoordinates);
    const fill = fills.get(key) ?? makeFill(context, preview, patch);
    fills.set(key, fill);
    const { topLeftCorner: from, bottomRightCorner: to } = patch;
    context.fillStyle = fill;
    // Both corners are included, hence the + 1: cells 2 to 4 are three tiles wide.
    context.fillRect(from.x * size, from.y * size, (to.x - from.x + 1) * size, (to.y - from.y + 1) * size);
  }
  context.restore();
}
