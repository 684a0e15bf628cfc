/*
 * Runs `swapAsset` from end to end on a real project of the core library, with the services and
 * the texture loader replaced. A sprite with a small image gets an asset with a large one, and the
 * test reads the saved form of the object and the edit that was announced.
 */
import { createCoreLibrary } from '@core/initialize';
import { subscribeToEdits } from '@editor/project/edits/edit';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { AssetShortHeader } from '@editor/services/asset';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { AssetInstallServices } from '../install/installAssets';
import { swapAsset } from './swapAsset';

// Sizes come from the image's name: 32 pixels a side for "small", 512 for others. The invalid
// texture is null, which neither of these equals, so both sizes count as known.
vi.mock('@editor/rendering/CanvasResourcesLoader', () => ({
  CanvasResourcesLoader: {
    loadCanvasTexture: async (_project: unknown, image: string) =>
      image === 'small' ? { width: 32, height: 32 } : { width: 512, height: 512 },
    getInvalidCanvasTexture: () => null,
  },
}));

// The test body reaches the library through the global `vn`, so it must exist before the test
// runs.
globalThis.vn = createCoreLibrary();

const makeSprite = (image: string) => {
  const point = { name: '', x: 0, y: 0 };
  const frame = { image, points: [], originPoint: point, centerPoint: { ...point, automatic: true } };
  return { name: 'Ship', type: 'Sprite', animations: [{ name: '', directions: [{ sprites: [frame] }] }] };
};

it('keeps the size of a sprite, also when the store knows no size of the asset', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const objectsContainer = project.getObjects();
  const object = objectsContainer.insertNewObject(project, 'Sprite', 'Ship', 0);
  unserializeFromJSObject(object, makeSprite('small'), 'unserializeFrom', project);
  const asset = { id: 'ship', name: 'Ship', objectAssets: [{ object: makeSprite('large') }] };
  const services = {
    stores: { assets: { fetchPublicAsset: async () => asset } },
    installExtension: async () => true,
    async onFetchNewlyAddedResources() {},
  } as unknown as AssetInstallServices;
  const place = { project, objectsContainer, globalObjectsContainer: null } as unknown as ObjectsPlace;
  // Without `width` and `height` here, `swapAsset` has to measure the asset's first image.
  const assetShortHeader = { id: 'ship', name: 'Ship', previewImageUrls: [] } as unknown as AssetShortHeader;
  const onEdit = vi.fn();
  onTestFinished(subscribeToEdits(onEdit));
  expect(await swapAsset(services, { place, object, assetShortHeader })).toBe(true);
  // The new image is 512 / 32 = 16 times as large, so the scale becomes 1 / 16. It is below 0.5
  // and therefore isn't rounded, which would give 0.
  expect(serializeToJSObject(object)).toMatchObject({ preScale: 1 / 16 });
  // Games in which the scene is edited have no file that wasn't in use.
  expect(onEdit.mock.lastCall?.[0]).toMatchObject({ target: { object, hasResourceChanged: true } });
});
