// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { EmptyStorageProvider } from '@editor/storage/EmptyStorageProvider';
import { browserIndexedDBStorageProviderName } from '@editor/storage/storageProviderNames';
import { openBoughtFile } from '@foundation/files/boughtFiles';
import { expect, it, vi } from 'vitest';
import { BrowserResourceFetcher } from './resourceTransfers';

// Runs four URLs through the fetcher: a file of the editor's site, a bought file, a foreign one
// and one that can't be parsed. The first two have to become "blob:" URLs, the others have to
// stay.
it('copies what only this page can load into projects of the browser, and leaves other URLs alone', async () => {
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  const bought = 'https://store.example/bought.png';
  // Registers the URL with the token '1', which the request at the end must carry.
  openBoughtFile(bought, '1');
  // Makes a new response for each call, because a body can be read only once.
  const request = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('pixels'));
  for (const file of [
    new URL('templates/ship.png', location.href).href,
    bought,
    'https://a.example/b.png',
    'http://',
  ]) {
    const resource = new vn.ImageResource();
    resource.setName(file);
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  // The internal name of the provider stands for a project stored in the browser. The spread
  // provider supplies the rest.
  await BrowserResourceFetcher.fetchAllProjectResources({
    project,
    fileMetadata: { fileIdentifier: 'moon' },
    authenticatedUser: signedOutUser,
    storageProvider: { ...EmptyStorageProvider, internalName: browserIndexedDBStorageProviderName },
    storageProviderOperations: {},
    onProgress() {},
  });
  // Read in the order in which the resources were added, so the list below matches the URLs one by
  // one.
  const files = project.getResourcesManager().resources.map((resource) => resource.getFile());
  expect(files).toEqual([
    expect.stringMatching(/^blob:/),
    expect.stringMatching(/^blob:/),
    'https://a.example/b.png',
    'http://',
  ]);
  // The resource itself held the plain URL, so the token is added only for the download.
  expect(request).toHaveBeenCalledWith(`${bought}?token=1&vnUsage=export`, expect.anything());
});
