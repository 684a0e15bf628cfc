/** The code that games share with the editor, as one script: a second copy would have classes of its own. */
import { flippedOnX, flippedOnY, hasFlip } from '../internal/cells';
import { getMaskFilter, updateCanvasCollisionMask } from '../internal/drawCollisionMask';
import { everywhere, findHitBoxesOfLayer } from '../internal/findHitBoxes';
import { completeTileSet, paintedHitBoxTag, readPaintedTileMap } from '../internal/readPaintedTileMap';
import { getImageResourceName, readTileMapFiles } from '../internal/readTileMapFiles';
import { TileMapDrawing } from '../internal/TileMapDrawing';

export const TileMapHelper = {
  completeTileSet,
  everywhere,
  findHitBoxesOfLayer,
  flippedOnX,
  flippedOnY,
  getImageResourceName,
  getMaskFilter,
  hasFlip,
  paintedHitBoxTag,
  readPaintedTileMap,
  readTileMapFiles,
  TileMapDrawing,
  updateCanvasCollisionMask,
};
