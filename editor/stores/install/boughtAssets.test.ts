/*
 * Runs a bought asset through its whole path against test services: it is purchased, fetched,
 * added to a new project and then uploaded to a cloud project. Between adding and uploading, the
 * resource holds a private URL, which the upload replaces with one under the cloud project's id.
 * Both upload attempts share one project and one options object, so the second starts from
 * whatever the failed first one left behind.
 */
import { createCoreLibrary } from '@core/initialize';
import { makeUser } from '@editor/account/testing/makeUser';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { fetchCloudProjectResources } from '@editor/resources/cloud/cloudTransfers';
import { withOpenBoughtFiles } from '@editor/resources/withOpenBoughtFiles';
import { projectApi } from '@editor/services/project';
import { startTestServices } from '@editor/services/testing/startTestServices';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { forgetBoughtFiles } from '@foundation/files/boughtFiles';
import { expect, it, vi } from 'vitest';
import { getCatalogue } from '../../../services/catalogue';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import { PrivateAssets } from '../assets/PrivateAssets';
import { addAssetToProject } from './addAssetToProject';

// Node.js has no `XMLHttpRequest`.
vi.mock('@foundation/files/uploads', () => ({
  // Resolves to the status for refused requests as well, since fetch rejects only when no response
  // arrives at all.
  sendBlob: async (
    body: Blob,
    url: string,
    { method, contentType }: { method: string; contentType: string },
  ) => (await fetch(url, { method, body, headers: { 'Content-Type': contentType } })).status,
}));
// The install code reads `vn` as a global when it is called, for example for `new
// vn.ResourcesRenamer`, so it has to exist before the test body runs.
vi.stubGlobal('vn', createCoreLibrary());
const stored = new Map<string, string>();
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, text: string) => stored.set(key, text),
});
vi.stubGlobal('window', { location: new URL('http://editor.example.org') });
const services = await startTestServices();

it('gives the files of a bought asset to all who work on the cloud project, without the token', async () => {
  const session = await signIn(services, people.ada);
  const { record, headers } = getCatalogue().privatePacks[0]!;
  const [purchase] = services.state.purchases;
  // Copies an existing purchase to get its remaining fields, so the services' state must start
  // with at least one. The receiver has to be the person who signed in above.
  services.state.purchases.push({ ...purchase!, id: 'new', productId: record.id, receiverId: people.ada.id });
  const planet = headers.find(({ name }) => name === 'Planet')!;
  const asset = await new PrivateAssets().fetchAsset(session, planet);

  const project = vn.ProjectHelper.createNewVNRTProject();
  const objectsContainer = project.getObjects();
  const place = { project, objectsContainer, globalObjectsContainer: null };
  addAssetToProject({ place, accessor: new ProjectScopedContainersAccessor({ project }) }, asset);
  const readFiles = () => project.getResourcesManager().resources.map((resource) => resource.getFile());
  // `[^?]+$` allows no question mark up to the end, so a URL with a query string would fail here.
  expect(readFiles()).toEqual([expect.stringMatching(/\/private-assets\/[^?]+$/)]);

  const body = { name: 'Sky', gameId: project.getProjectUuid() };
  const { id } = await projectApi('POST /project', { session, body });
  const options = {
    project,
    fileMetadata: { fileIdentifier: id },
    authenticatedUser: makeUser({ session }),
    storageProvider: {} as StorageProvider,
    storageProviderOperations: {},
    onProgress() {},
  };
  // A function, because the upload runs twice: first refused, then repeated on the same project.
  const upload = () => withOpenBoughtFiles(options, () => fetchCloudProjectResources(options));
  services.failNext('project POST /project/:id/action/create-presigned-urls', new Refusal(500));
  await expect(upload()).rejects.toThrow('500');
  // The user comes back on another day.
  services.state.assetTokens.clear();
  // Together with the cleared tokens, this takes away what the first attempt could have reused, so
  // the retry has to manage without it.
  forgetBoughtFiles();
  expect((await upload()).erroredResources).toEqual([]);
  expect(readFiles()).toEqual([expect.stringMatching(`/${id}/resources/[^?]+\\.png$`)]);
  expect(JSON.stringify(project.save())).not.toContain('token');
});
