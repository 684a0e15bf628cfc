import { createCoreLibrary } from '@core/initialize';
import { expect, it, vi } from 'vitest';
import { linkEmbeddedResources } from './linkEmbeddedResources';
import { removeUnusedResources } from './resourceEdits';
import { getEmbeddedResourcesMapping } from './resourceMetadata';

vi.stubGlobal('vn', createCoreLibrary());

it.each([
  ['beside their map, on this computer', 'maps/level.json', 'art/tiles.png'],
  ['by their names, in a browser', 'data:application/json,', 'blob:1'],
])('finds images that were added apart from their map: %s', async (_place, mapFile, imageFile) => {
  const map = JSON.stringify({
    layers: [],
    tilesets: [{ image: '../art/tiles.png' }, { image: 'gone.png' }],
  });
  vi.stubGlobal('fetch', async () => new Response(map));
  const project = new vn.Project();
  project.load({
    resources: {
      resources: [
        { kind: 'tilemap', name: 'Level', file: mapFile },
        { kind: 'image', name: 'tiles.png', file: imageFile },
        { kind: 'image', name: 'other.png', file: 'other.png' },
      ],
    },
  });
  project.getPlatformSpecificAssets().set('desktop', 'icon-512', 'Level');
  await linkEmbeddedResources(project);
  expect(getEmbeddedResourcesMapping(project.getResourcesManager().getResource('Level'))).toEqual({
    '../art/tiles.png': 'tiles.png',
  });
  expect(removeUnusedResources(project, ['image'])).toBe(1);
});
