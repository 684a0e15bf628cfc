// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { declareExtensions } from '@core/testing/declareExtensions';
import { action, always } from '@core/testing/writeEvents';
import { ProductConfig } from '@foundation/ProductConfig';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { saveProjectAsWithStorageProvider } from './saveProjectAs';
import { makeProvider, makeTestFrame, openFile } from './testing/makeTestFrame';

// The helpers of this file make projects through the global `vn`, so it has to be there before a
// test calls them.
globalThis.vn = createCoreLibrary();

function makeGameWithLeaderboard(): object {
  const project = new vn.Project();
  // The argument is an expression, so the id carries quotes of its own: `"board"` in the event
  // becomes `board` in the state of the dialog. The function is declared below, with a parameter
  // of the type that marks leaderboards.
  project.load({ layouts: [{ name: 'Level', events: [always(action('Arcade::Send', '', '"board"', ''))] }] });
  const functions = project.insertNewEventsFunctionsExtension('Arcade', 0).eventsFunctions;
  const send = functions.insertNewEventsFunction('Send', 0);
  send.setFunctionType(vn.EventsFunction.Action);
  send.parameters.insertNewParameter('Board', 0).setType('leaderboardId');
  project.setProjectUuid('old-game');
  declareExtensions(project);
  return project.save();
}

beforeEach(() => void vi.spyOn(console, 'info').mockImplementation(() => {}));
afterEach(() => {
  vi.restoreAllMocks();
  ProductConfig.servicesUrl = '';
});

it.each([
  { generateNewProjectUuid: true, isOffered: true },
  { generateNewProjectUuid: false, isOffered: false },
])('offers leaderboards to a copy that is a game of its own: %j', async ({ isOffered, ...saveAsOptions }) => {
  // `setUpGame` returns at once when there is no play service, so the test gives the services an
  // address, and `afterEach` takes it back.
  ProductConfig.servicesUrl = 'http://127.0.0.1:8787';
  const disk = makeProvider('Disk', {
    onOpen: async () => ({ content: makeGameWithLeaderboard() }),
    onChooseSaveProjectAsLocation: async () => ({
      saveAsLocation: { fileIdentifier: '/copy' },
      saveAsOptions,
    }),
    onSaveProjectAs: async () => ({ wasSaved: true, fileMetadata: { fileIdentifier: '/copy' } }),
  });
  const { frame } = makeTestFrame([disk]);
  await openFile(frame, { fileIdentifier: '/game' });
  // With a new identity, the save ends in `setUpGame`. It gets `old-game`, which was read before
  // the open project took over the identity of the copy. Without one, that call is skipped and no
  // dialog opens.
  await saveProjectAsWithStorageProvider(frame);
  expect(frame.store.getState().openedDialog).toEqual(
    isOffered
      ? { name: 'replace leaderboards', sourceGameId: 'old-game', leaderboardsToReplace: ['board'] }
      : null,
  );
});
