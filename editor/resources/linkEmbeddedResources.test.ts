/*
 * Runs linkEmbeddedResources on projects of the core library and checks the mapping that it leaves
 * in the metadata of a resource. The cases are a map whose images are found by path or by name, a
 * skeleton that finds its atlas through its own name, and a server that doesn't answer. Two of
 * them go on to the removal of unused images and the choice of a new file, which depend on that
 * mapping.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, it, vi } from 'vitest';
import { linkEmbeddedResources } from './linkEmbeddedResources';
import type { ResourceManagementProps } from './ResourceManagementProps';
import type { ResourceSource } from './ResourceSource';
import { removeUnusedResources, renameResource } from './resourceEdits';
import { getEmbeddedResourcesMapping } from './resourceMetadata';
import { chooseNewFile } from './sources/chooseResources';

// The tests create projects and resources through the global vn, so it must exist before they run.
vi.stubGlobal('vn', createCoreLibrary());

// On disk, "../art/tiles.png" seen from "maps/level.json" becomes "art/tiles.png", which is the
// file of the image. With URLs only the last part, "tiles.png", is compared with the names of the
// images.
it.each([
  ['beside their map, on this computer', 'maps/level.json', 'art/tiles.png'],
  ['by their names, in a browser', 'data:application/json,', 'blob:1'],
])('finds images that were added apart from their map: %s', async (_place, mapFile, imageFile) => {
  // No resource belongs to gone.png, so it must not appear in the mapping.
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
  // Only other.png goes. The icon set above keeps the map in use, and the mapping of the map keeps
  // tiles.png.
  expect(removeUnusedResources(project, ['image'])).toBe(1);
});

it('finds the atlas of a skeleton, which keeps it with another file', async () => {
  const project = new vn.Project();
  const resources = [
    { kind: 'spine', name: 'hero-pro.json', file: 'blob:1' },
    { kind: 'atlas', name: 'villain.atlas', file: 'blob:2' },
    { kind: 'atlas', name: 'hero.atlas', file: 'blob:3' },
  ];
  project.load({ resources: { resources } });
  // Its name gives two candidates, "hero-pro.atlas" and "hero.atlas". Only the second exists, and
  // villain.atlas must be passed over.
  const skeleton = project.getResourcesManager().getResource('hero-pro.json');
  const expectAtlas = () =>
    expect(getEmbeddedResourcesMapping(skeleton)).toEqual({ 'hero.atlas': 'hero.atlas' });
  await linkEmbeddedResources(project);
  expectAtlas();

  // The new name leads only to "Hero.atlas", which matches nothing. The mapping must therefore
  // survive the choice of a new file, as it couldn't be found again.
  renameResource(project, skeleton, 'Hero');
  const replacement = new vn.SpineResource();
  replacement.setFile('blob:4');
  const source = { name: 'upload', kind: 'spine', shouldCreateResource: true } as ResourceSource;
  const management = {
    resourceSources: [source],
    getStorageProvider: () => ({}),
    onChooseResource: async () => ({ selectedResources: [replacement], selectedSourceName: 'upload' }),
    onFetchNewlyAddedResources: async () => {},
  } as unknown as ResourceManagementProps;
  await chooseNewFile(project, management, source, skeleton);
  expect(skeleton.getFile()).toBe('blob:4');
  expectAtlas();
});

it('waits no longer for a server that never answers, and asks again the next time', async () => {
  const fetch = vi.fn(() => new Promise<never>(() => {}));
  vi.stubGlobal('fetch', fetch);
  // The signal is aborted from the start, so the wait ends at once instead of after a minute.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => AbortSignal.abort());
  const project = new vn.Project();
  const file = 'https://silent.example/level.json';
  project.load({ resources: { resources: [{ kind: 'tilemap', name: 'Level', file }] } });
  await linkEmbeddedResources(project);
  await linkEmbeddedResources(project);
  // The second request shows that the failed read was forgotten. A remembered promise would have
  // answered without a fetch.
  expect(fetch).toHaveBeenCalledTimes(2);
});
