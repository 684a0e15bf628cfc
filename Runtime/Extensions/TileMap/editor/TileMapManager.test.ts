/*
 * Checks that the cells of damaged maps count towards the project's limit, so that a further map
 * is refused before it is unpacked.
 */
import type { Project } from '@core/library';
import type { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import { expect, test, vi } from 'vitest';
import { TileMapManager } from './TileMapManager';

test('objects that show one large map in many ways, even a damaged one, are refused once there are too many', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const layers = [{ type: 'tilelayer', compression: 'zlib', data: btoa('damaged') }];
  const data = Promise.resolve({ width: 4096, height: 4096, tilesets: [], layers });
  const loader = { getResourceJsonData: () => data } as unknown as typeof CanvasResourcesLoader;
  const project = { getResourcesManager: () => ({ findResource: () => null }) } as unknown as Project;
  const manager = TileMapManager.getManager(project);
  // The level index is part of the key, so nine levels of one file make nine loads instead of one
  // shared one.
  const maps = Array.from({ length: 9 }, (_, levelIndex) =>
    manager.getOrLoadTileMap(loader, { tilemapJsonFile: 'map', tilesetJsonFile: '', levelIndex }),
  );
  // A failed load fulfils settled too, so this waits for all nine.
  await Promise.all(maps.map(({ settled }) => settled));
  expect(maps.map(({ problem }) => problem?.includes('too large'))).toEqual([...Array(8).fill(false), true]);
});
