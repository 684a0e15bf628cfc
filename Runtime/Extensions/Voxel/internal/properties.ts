/*
 * Holds the properties of a voxel world with their defaults, and turns stored properties of
 * unknown shape into complete ones.
 */
import { chunkSize } from './blocks';

export const worldType = 'Voxel::VoxelWorld';

export const defaultContent = {
  seed: 1234,
  terrainStyle: 'hills',
  treeDensity: 0.5,
  caves: true,
  plants: true,
  worldHeight: 128,
  blockSize: 64,
  atlasImage: '',
  viewDistance: 8,
  fogStart: 0.6,
  aoStrength: 0.85,
  drawSky: true,
  lightOtherObjects: true,
  timeOfDay: 10,
  dayLength: 0,
  aimDistance: 6,
  aimMode: 'center',
  showOutline: true,
  workers: 0,
};
export type WorldContent = typeof defaultContent;

/** Fields that are missing or of another type get their default. */
export function readContent(stored: unknown): WorldContent {
  const entries = Object.entries(defaultContent).map(([name, fallback]) => {
    const value = (stored as Record<string, unknown> | undefined)?.[name];
    // Only the type is compared: a number out of range or an unknown `aimMode` passes, while '8'
    // for a number gives the default. Names without a default are dropped.
    return [name, typeof value === typeof fallback ? value : fallback];
  });
  return Object.fromEntries(entries);
}

/** One layer of one chunk, in pixels. */
export function getDefaultSize(content?: { blockSize?: unknown } | null) {
  const stored = content?.blockSize;
  // Zero, negative numbers and NaN fall back too, so the size is never empty.
  const blockSize = typeof stored === 'number' && stored > 0 ? stored : defaultContent.blockSize;
  return { width: chunkSize * blockSize, height: chunkSize * blockSize, depth: blockSize };
}
