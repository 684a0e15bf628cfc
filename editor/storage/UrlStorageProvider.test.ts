// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { expect, it, vi } from 'vitest';
import { fetchRelativeUrlResources } from './fetchRelativeUrlResources';
import { UrlStorageProvider } from './UrlStorageProvider';

/**
 * The dialog functions can be empty, as this provider opens projects without asking anything.
 */
const { onOpen } = UrlStorageProvider.createOperations({
  setDialog() {},
  closeDialog() {},
  authenticatedUser: signedOutUser,
});

it.each([
  ['http://localhost:8080/game.json', true],
  ['http://[::1]/game.json', true],
  ['data:application/json,{}', true],
  ['http://localhost.evil.example/game.json', false],
  ['https://elsewhere.example/game.json', false],
  ['example://platformer', false],
  ['http://', false],
])('while the online services are off, %s can be opened: %s', async (fileIdentifier, isAllowed) => {
  // Makes a new response for each call, because a body can be read only once.
  const fetch = vi.fn(async () => new Response('{"vnVersion": {}}'));
  vi.stubGlobal('fetch', fetch);
  // Not awaited yet, so that the refused cases can check the rejection.
  const opening = onOpen!({ fileIdentifier });
  if (isAllowed) expect((await opening).content).toEqual({ vnVersion: {} });
  else await expect(opening).rejects.toThrow('This project is on another website');
  // Zero calls means that the address is refused before any request goes out.
  expect(fetch).toHaveBeenCalledTimes(isAllowed ? 1 : 0);
});

it('understands URLs on the command line, and nothing else', () => {
  // Without a project the list is empty, which has to give null and not an error.
  const read = (...projects: string[]) =>
    UrlStorageProvider.getFileMetadataFromAppArguments!({ _: projects });
  expect(read('https://host.example/a.json')).toEqual({ fileIdentifier: 'https://host.example/a.json' });
  expect(read('/games/a.json')).toBeNull();
  expect(read()).toBeNull();
});

it('gives the resources of such a project URLs of their own, if they can be fetched', async () => {
  vi.stubGlobal('vn', createCoreLibrary());
  // Counts the bodies that are given up. The four calls expected below match the four relative
  // files, the failing one included.
  const cancel = vi.fn(async () => {});
  vi.stubGlobal('fetch', async (url: string) => ({
    ok: !url.includes('gone'),
    status: 404,
    body: { cancel },
  }));
  // Uses the global `vn` stubbed above, so the stub has to come first.
  const project = vn.ProjectHelper.createNewVNRTProject();
  for (const file of [
    'assets/a.png',
    '../b.png',
    '100% #1.png',
    'gone.png',
    'https://other.example/c.png',
    '',
  ]) {
    const resource = new vn.ImageResource();
    resource.setName(file || 'none');
    resource.setFile(file);
    project.getResourcesManager().addResource(resource);
  }
  const { erroredResources } = await fetchRelativeUrlResources({
    project,
    fileMetadata: { fileIdentifier: 'https://host.example/games/game.json' },
    onProgress() {},
  });
  // Relative files resolve against the folder of game.json, so "../b.png" ends up at the root of
  // the host. In "100% #1.png" the percent sign, space and hash are escaped; a bare hash would
  // start a fragment and cut the name short. The file that can't be fetched, the absolute URL and
  // the empty one stay as they were.
  expect(project.getResourcesManager().resources.map((resource) => resource.getFile())).toEqual([
    'https://host.example/games/assets/a.png',
    'https://host.example/b.png',
    'https://host.example/games/100%25%20%231.png',
    'gone.png',
    'https://other.example/c.png',
    '',
  ]);
  expect(erroredResources.map(({ resourceName }) => resourceName)).toEqual(['gone.png']);
  // An unread response holds a connection, and browsers allow only six.
  expect(cancel).toHaveBeenCalledTimes(4);
});
