// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { expect, it, vi } from 'vitest';
import { fetchCloudProjectResources } from './cloudTransfers';

/**
 * Mock factories are moved above the imports, so what they use has to be hoisted too. The default
 * answer has 5 bytes, within the limit of 10 that is set below.
 */
const download = vi.hoisted(() => vi.fn(async () => new Blob(['small'])));
vi.mock('@foundation/files/downloadUrlsToBlobs', () => ({
  // Calls the mock once per URL, so a test can count the downloads and replace single answers.
  downloadUrlsToBlobs: ({ urlContainers }: { urlContainers: object[] }) =>
    Promise.all(urlContainers.map(async (item) => ({ item, blob: await download() }))),
}));
const upload = vi.hoisted(() =>
  vi.fn(async (_session: unknown, _id: string, _files: File[]) => [] as object[]),
);
vi.mock('@editor/storage/cloud/cloudFiles', () => ({
  cloudProjectResourceMaxSize: 10,
  uploadProjectResourceFiles: upload,
}));
vi.mock('@editor/storage/cloud/openCloudProject', () => ({ getSession: async () => ({}) }));

/**
 * Each resource is named after its file, so names that are reported as failed can be compared
 * directly with the list of files.
 */
function makeProject(...files: string[]): Project {
  globalThis.vn = createCoreLibrary();
  const project = vn.ProjectHelper.createNewVNRTProject();
  for (const file of files) {
    const resource = new vn.ImageResource();
    resource.setName(file);
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  return project;
}

/**
 * Runs one whole transfer and returns the names of the resources that it reports as failed.
 */
async function fetchResources(project: Project): Promise<string[]> {
  const { erroredResources } = await fetchCloudProjectResources({
    project,
    fileMetadata: { fileIdentifier: 'moon' },
    authenticatedUser: signedOutUser,
    storageProvider: {} as StorageProvider,
    storageProviderOperations: {},
    onProgress() {},
  });
  return erroredResources.map(({ resourceName }) => resourceName);
}

it("uploads what only this page has, but no files of this computer's servers, which others can name", async () => {
  // A blob of this page, a file from the page's own server, and one from another server on this
  // computer. Only the first two may be fetched.
  const files = ['blob:drawing', `${window.location.origin}/hero.png`, 'http://127.0.0.1:9999/private.png'];
  const project = makeProject(...files);
  // 13 bytes each, over the limit of 10, so both files are downloaded and then refused.
  download
    .mockResolvedValueOnce(new Blob(['far too large']))
    .mockResolvedValueOnce(new Blob(['far too large']));
  expect(await fetchResources(project)).toEqual(files.slice(0, 2));
  // Later additions don't tell the user again what is too large.
  expect(await fetchResources(project)).toEqual([]);
  // Still two after both runs: the third file was never fetched, and the refused ones weren't
  // tried again.
  expect(download).toHaveBeenCalledTimes(2);
});

it('leaves resources alone that an agent deletes or changes during the transfer', async () => {
  const project = makeProject('blob:unneeded', 'blob:kept', 'blob:deleted', 'blob:changed');
  const resources = project.getResourcesManager();
  // Only the first download deletes something. The other three get the default answer.
  download.mockImplementationOnce(async () => {
    resources.removeResource('blob:unneeded');
    return new Blob(['small']);
  });
  // By now the files are on their way, so the answer still has a URL for a resource that is
  // deleted and for one that has got another file.
  upload.mockImplementationOnce(async (_session, _id, files) => {
    resources.removeResource('blob:deleted');
    resources.getResource('blob:changed').setFile('blob:newer');
    return files.map((_, index) => ({ url: `https://cloud/${index}`, error: null }));
  });
  expect(await fetchResources(project)).toEqual([]);
  // The kept resource gets index 0, so the one deleted during the download wasn't uploaded. The
  // changed one keeps its newer file instead of the URL of the outdated upload.
  expect(resources.resources.map((resource) => resource.getFile())).toEqual([
    'https://cloud/0',
    'blob:newer',
  ]);
});

// An upload can fail in two ways: it resolves with an error for a single file, or it rejects as a
// whole.
it.each([
  ['one file', async () => [{ url: null, error: new Error('500') }]],
  ['all files', () => Promise.reject(new Error('500'))],
])(
  'keeps bundled templates in the page, for the next save, when the upload of %s fails',
  async (_, answer) => {
    const project = makeProject(`${window.location.origin}/templates/hero.png`);
    const [hero] = project.getResourcesManager().resources;
    hero!.setName('hero');
    upload.mockImplementationOnce(answer);
    // The transfer itself may reject here. What matters is the state in which it leaves the
    // resource.
    await fetchResources(project).catch(() => {});
    // The template's address has been replaced by a blob that holds the downloaded content, which
    // the next transfer can upload.
    expect(hero!.getFile()).toMatch(/^blob:/);
    // The URL is built from the name of the uploaded file, so the last check also covers that
    // name.
    upload.mockImplementationOnce(async (_session, _id, [file]) => [{ url: `https://cloud/${file!.name}` }]);
    expect(await fetchResources(project)).toEqual([]);
    expect(hero!.getFile()).toBe('https://cloud/hero.png');
  },
);
