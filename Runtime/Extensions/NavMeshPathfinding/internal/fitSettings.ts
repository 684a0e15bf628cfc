import { clamp } from '@runtime/engine';
import { recastLibrary } from '../recast-navigation';
import type { NavGeometry, NavSettings } from './NavGeometry';

/** In pixels, where levels have no terrain. */
const levelCellSize = 10;
const leastRasterCell = 5;
const largestRasterCell = 80;
/** Recast stores heights in 13 bits. */
const mostLevels = 8000;
/** In cells. Whoever is wider finds ways as if they weren't: around each tile, so much more has to be built. */
const widestWalker = 100;

export interface FittedSettings extends NavSettings {
  /** Only slopes, models and terrains have a raster. */
  rasterCellSize: number;
}
/** Cells as large as tiles need them, and the lowest steps that can be climbed then. */
export function fitSettings(geometry: NavGeometry): FittedSettings {
  const { settings, terrains } = geometry;
  const { lowest, highest } = geometry.getExtent();
  const hasTerrain = terrains.length > 0;
  const step = Math.max(0, ...terrains.map(({ terrain }) => terrain.getStep()));
  const cellDepth = Math.max(1, settings.cellDepth, (highest - lowest) / mostLevels, step / 8);
  const rasterCellSize = hasTerrain
    ? Math.max(1, settings.cellSize, step / 4)
    : clamp(settings.cellSize, leastRasterCell, largestRasterCell);
  const cellSize = hasTerrain ? rasterCellSize : levelCellSize;
  return {
    ...settings,
    ...{ cellSize, rasterCellSize, cellDepth },
    walkableRadius: Math.min(settings.walkableRadius, widestWalker * cellSize),
    // Characters who couldn't climb a block of a terrain would be caught by the first slope.
    stairHeightMax: Math.max(settings.stairHeightMax, hasTerrain ? step + 2 * cellDepth : 0),
  };
}

export type RasterConfig = ReturnType<typeof makeRasterConfig>;
export function makeRasterConfig(settings: FittedSettings, tileSize: number) {
  const recast = recastLibrary.api!;
  const { rasterCellSize, cellDepth } = settings;
  const tileLength = Math.round(tileSize / rasterCellSize);
  const cellSize = tileSize / tileLength;
  return recast.buildTiledNavMeshRcConfig({
    recastConfig: {
      ...recast.recastConfigDefaults,
      cs: cellSize,
      ch: cellDepth,
      walkableSlopeAngle: clamp(settings.slopeMaxAngle, 0.1, 89),
      walkableHeight: Math.max(3, Math.ceil(settings.walkableDepth / cellDepth)),
      walkableClimb: Math.max(0, Math.floor(settings.stairHeightMax / cellDepth)),
      walkableRadius: Math.ceil(settings.walkableRadius / cellSize),
      maxEdgeLen: 60,
      maxSimplificationError: 1,
      minRegionArea: 2,
      tileSize: tileLength,
    },
    navMeshBounds: [
      [0, 0, 0],
      [tileSize, 1, tileSize],
    ],
  }).config;
}
