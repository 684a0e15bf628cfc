/*
 * Draws the hit boxes of a tile map into one graphics object, and turns the stored content of a
 * mask into the filter that selects them. Fields that are absent from the content get defaults in
 * both steps.
 */
import type { Graphics } from 'pixi.js';
import type { EditableTileMap } from './EditableTileMap';
import { everywhere, findHitBoxes, type HitBoxFilter } from './findHitBoxes';

/** The content of a collision mask object. */
export interface CollisionMaskContent {
  tilemapJsonFile: string;
  tilesetJsonFile: string;
  collisionMaskTag: string;
  layerIndex: number;
  useAllLayers: boolean;
  debugMode: boolean;
  fillColor: string;
  outlineColor: string;
  fillOpacity: number;
  outlineOpacity: number;
  outlineSize: number;
}

/**
 * `useAllLayers` wins over `layerIndex`. With neither set, the layer with the id 1 is searched.
 */
export const getMaskFilter = (content: Partial<CollisionMaskContent>): HitBoxFilter => ({
  tag: content.collisionMaskTag ?? '',
  layerId: content.useAllLayers ? null : (content.layerIndex ?? 1),
});

/** More would take minutes to draw. */
const mostDrawn = 100_000;

/** Replaces a drawing by the hit boxes of a map. */
export function updateCanvasCollisionMask(
  drawing: Graphics,
  map: EditableTileMap,
  content: Partial<CollisionMaskContent>,
  readColor: (text: string) => number,
): void {
  const { fillColor = '255;255;255', outlineColor = '255;255;255' } = content;
  const { fillOpacity = 32, outlineOpacity = 64, outlineSize = 0 } = content;
  // Opacities run from 0 to 255: the default 32 becomes about 0.13, and 300 is cut to 1.
  const toAlpha = (opacity: number) => Math.min(1, Math.max(0, opacity / 255));
  drawing.clear();
  // The polygons are gathered into one path, so that one fill and one stroke cover them all.
  for (const polygon of findHitBoxes(map, getMaskFilter(content), everywhere, mostDrawn))
    drawing.poly(polygon);
  drawing.fill({ color: readColor(fillColor), alpha: toAlpha(fillOpacity) });
  if (outlineSize > 0)
    drawing.stroke({ width: outlineSize, color: readColor(outlineColor), alpha: toAlpha(outlineOpacity) });
}
