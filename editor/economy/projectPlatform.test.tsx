// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { setPlatformSession } from '@editor/platform/platformSession';
import { getProjectGame } from '@editor/platform/projectGame';
import { checkSignedText } from '@editor/platform/projectPlatform';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { ProjectPropertiesDialog } from '@editor/project-settings/ProjectPropertiesDialog';
import { TokenPanelsContext } from '@editor/project-settings/TokenPanelsContext';
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import { type PreviewsState, PreviewsStateContext } from '@editor/workbench/usePreviews';
import { ProductConfig } from '@foundation/ProductConfig';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, onTestFinished, test, vi } from 'vitest';
import { tokenPanels } from './tokenPanels';

// The helper below creates its projects through this global, so it has to exist before a test
// runs.
globalThis.vn = createCoreLibrary();
const gameId = '0123abcd-0123-0123-0123-0123456789ab';

/**
 * Opens the properties of a new project that names the given platform. Unless a test passes its
 * own answer, every request fails as if there were no network.
 */
function openProperties(
  apiUrl: string,
  initialTab: 'icons' | 'blockchain',
  answer = async (_url: string): Promise<Response> => Promise.reject(new Error('There is no network.')),
) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.getExtensionProperties().setValue('Blockchain', 'ApiUrl', apiUrl);
  const fetch = vi.fn(answer);
  // Replaced before rendering, so that requests sent by the first effects reach the mock, too.
  vi.stubGlobal('fetch', fetch);
  const resources = { resourceSources: [], resourceExternalEditors: [], getStorageProvider: () => ({}) };
  const { user, unmount } = renderWidget(
    <PreviewsStateContext value={{} as PreviewsState}>
      <ResourceManagementContext value={resources as unknown as ResourceManagementProps}>
        <TokenPanelsContext value={tokenPanels}>
          <ProjectPropertiesDialog
            {...{ project, initialTab }}
            onClose={() => unmount()}
            onApply={async () => true}
            onPropertiesApplied={() => unmount()}
          />
        </TokenPanelsContext>
      </ResourceManagementContext>
    </PreviewsStateContext>,
  );
  return { project, user, fetch };
}

test('without a games platform, the project properties show nothing of it', () => {
  // An empty address stands for a project without a platform; the list of tabs must then be
  // exactly the usual three.
  openProperties('', 'icons');
  expect(screen.getAllByRole('tab').map((tab) => tab.textContent)).toEqual([
    ...['Properties', 'Loading screen', 'Icons'],
  ]);
});

test('a platform that only the project names gets nothing before the user has agreed to it', async () => {
  const { user, fetch } = openProperties('https://games.example', 'blockchain');
  await screen.findByText(/is not the one of this editor: games\.example/);
  // Looked at only once the notice is on the screen: by then the panel has loaded and could have
  // sent something.
  expect(fetch).not.toHaveBeenCalled();
  await user.click(screen.getByText('Use this platform'));
  await screen.findByText('Connect wallet and sign in');
  expect(fetch).toHaveBeenCalledWith('https://games.example/v1/networks', expect.anything());
});

test.each([
  ['Apply', gameId],
  ['Cancel', ''],
])('the id of a game that was put on the platform comes after %s', async (button, expectedId) => {
  const apiUrl = 'https://games.example';
  // The session belongs to the same address as the project, so the test gets past the sign-in and
  // straight to registering the game.
  setPlatformSession({ token: 'token', wallet: 'Ada', nickname: 'Ada', apiUrl });
  const { project, user, fetch } = openProperties(apiUrl, 'blockchain');
  await user.click(await screen.findByText('Use this platform'));
  // Collects the kind of each edit, to tell whether the late answer changed the project through an
  // edit.
  const edits: string[] = [];
  onTestFinished(subscribeToEdits(({ target }) => void edits.push(target.kind)));
  let answer = (_: Response) => {};
  // Applies to the next request only, so it is set up right before the click that registers the
  // game. The request stays open until the test calls `answer`, which lets the dialog close first.
  fetch.mockReturnValueOnce(new Promise<never>((resolve) => (answer = resolve as unknown as typeof answer)));
  await user.click(await screen.findByText('Put this game on the platform'));
  await user.click(screen.getByText(button));
  await expect.poll(() => screen.queryByText('Game properties')).toBeNull();
  // Applying the dialog may report edits of its own. Only those that follow the answer count
  // below.
  edits.length = 0;
  answer(Response.json({ id: gameId, name: 'Game', creator: 'Ada', alreadyRegistered: false }));
  // After Cancel nothing should happen, so there is no change to poll for. A short pause gives an
  // unwanted write the time to show up.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(getProjectGame(project).gameId).toBe(expectedId);
  // After Apply the late ID arrives as exactly one edit of the properties. After Cancel the
  // project keeps its empty ID and no edit is reported.
  expect(edits).toEqual(expectedId ? ['properties'] : []);
});

test('what was typed about a token stays when nothing can be read any more', async () => {
  const apiUrl = 'https://games.example';
  setPlatformSession({ token: 'token', wallet: 'Ada', nickname: 'Ada', apiUrl });
  const network = {
    key: 'solana',
    name: 'Solana',
    chainId: 101,
    nativeCurrency: { symbol: 'SOL', decimals: 9 },
  };
  const config = { network, token: null, writes: { enabled: true } };
  const game = { id: gameId, name: 'Game', creator: 'Ada', alreadyRegistered: true };
  // Two answers are enough here: the chain configuration for addresses that end with it, and the
  // game for all others.
  const { user, fetch } = openProperties(apiUrl, 'blockchain', async (url) =>
    Response.json(url.endsWith('/chain-config') ? config : game),
  );
  await user.click(await screen.findByText('Use this platform'));
  await user.click(await screen.findByText('Put this game on the platform'));
  await user.click(await screen.findByText('Use this game'));
  const signature = await screen.findByLabelText<HTMLInputElement>(/^Creation transaction signature/);
  await user.type(signature, 'proof');
  await user.type(screen.getByLabelText(/^Solana mint/), `${'1'.repeat(31)}2`);
  // Replaces the answers from here on, after the panel has loaded and the fields are filled in.
  fetch.mockRejectedValue(new Error('There is no network.'));
  const requests = fetch.mock.calls.length;
  await user.click(screen.getByText('Check'));
  // Checking sends three more requests. Waiting for all of them makes sure that each failure had
  // its chance to disturb the form.
  await expect.poll(() => fetch.mock.calls.length).toBe(requests + 3);
  await screen.findAllByText(/The platform cannot be reached/);
  // The very same input must still be in the document. A form that was taken down and built again
  // would have a new element, and the typed text would be gone.
  expect(signature.isConnected && signature.value).toBe('proof');
});

test('what a wallet signs for such a platform says its name', () => {
  // Returns a function, because `toThrow` has to make the call itself to catch the error.
  const check = (text: string) => () => checkSignedText(text, 'https://games.example/api');
  expect(check('games.example wants you to sign in')).not.toThrow();
  expect(check('another.example wants you to sign in')).toThrow('Nothing was signed.');
  // Ends with the platform's host but is another one, so merely finding the host somewhere in the
  // text must not be enough.
  expect(check('mygames.example wants you to sign in')).toThrow('Nothing was signed.');
  // The host doesn't have to open the text: here it is named later in the sentence and in the URI.
  expect(
    check('The editor wants you to sign in to games.example.\nURI: https://games.example/'),
  ).not.toThrow();
  // Once the website has an address of its own, a text that names it as the target is refused,
  // even though it starts with the platform's host.
  ProductConfig.websiteUrl = 'https://site.example';
  expect(check('games.example wants you to sign in to site.example')).toThrow('Nothing was signed.');
});
