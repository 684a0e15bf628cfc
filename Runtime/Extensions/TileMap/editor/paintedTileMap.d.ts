/* What the scene editor's painting knows of this extension. */
import type { EditableTileMap } from '../internal/EditableTileMap';

export type { EditableTileMap };

export interface PaintedTileMapRenderer {
  /** The very map that is drawn, to be changed in place. Null without an atlas image, or when it can't be read. */
  getEditableTileMap(): EditableTileMap | null;
  /** Redraws what changed in the map, and takes its size. */
  updateCanvasTileMap(): void;
}
