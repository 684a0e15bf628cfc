// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { expect, it, vi } from 'vitest';
import { fetchCloudProjectResources } from './cloudTransfers';

vi.mock('@foundation/files/downloadUrlsToBlobs', () => ({
  downloadUrlsToBlobs: vi.fn(async ({ urlContainers }: { urlContainers: object[] }) =>
    urlContainers.map((item) => ({ item, blob: new Blob(['too large']) })),
  ),
}));
vi.mock('@editor/storage/cloud/cloudFiles', () => ({
  cloudProjectResourceMaxSize: 5,
  uploadProjectResourceFiles: async () => [],
}));
vi.mock('@editor/storage/cloud/openCloudProject', () => ({ getSession: async () => ({}) }));

it("uploads what only this page has, but no files of this computer's servers, which others can name", async () => {
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const files = ['blob:drawing', `${window.location.origin}/hero.png`, 'http://127.0.0.1:9999/private.png'];
  for (const file of files) {
    const resource = new vn.ImageResource();
    resource.setName(file);
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  const fetchResources = async () => {
    const { erroredResources } = await fetchCloudProjectResources({
      project,
      fileMetadata: { fileIdentifier: 'moon' },
      authenticatedUser: signedOutUser,
      storageProvider: {} as StorageProvider,
      storageProviderOperations: {},
      onProgress() {},
    });
    return erroredResources.map(({ resourceName }) => resourceName);
  };
  expect(await fetchResources()).toEqual(files.slice(0, 2));
  // Later additions don't tell the user again what is too large.
  expect(await fetchResources()).toEqual([]);
  expect(downloadUrlsToBlobs).toHaveBeenCalledOnce();
});
