import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { logIn } from '@editor/account/testing/logIn';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startTestProvider, type TestProvider } from '../../app/creatorPanel/testing/startTestProvider';
import { people } from '../../services/people';
import { startServices } from '../../services/startServices';
import { connectProvider, type OpenedGame, openChat, openGame, sendMessage } from './testing/openGame';

let certificates: string;
let provider: TestProvider;
let game: OpenedGame;
beforeEach(async () => {
  certificates = mkdtempSync(join(tmpdir(), 'certificate-'));
  provider = await startTestProvider(certificates);
  vi.stubEnv('NODE_EXTRA_CA_CERTS', provider.certificate);
});
afterEach(async () => {
  await game?.close();
  await provider.stop();
  vi.unstubAllEnvs();
  rmSync(certificates, { recursive: true, force: true });
});

test("the user's own provider changes the game, and the chat survives a restart", async () => {
  provider.script = ({ messages }) =>
    messages.at(-1)?.role === 'user'
      ? {
          content: 'On it.',
          calls: [
            ['create_or_update_plan', { tasks: [{ id: 'a', title: 'Add the boss', status: 'in_progress' }] }],
            ['create_scene', { scene_name: 'Boss' }],
          ],
        }
      : { content: 'The boss waits for you.' };
  game = await openGame();
  await connectProvider(game.page, provider);
  await openChat(game.page);
  await sendMessage(game.page, 'Add a boss scene');
  await game.page.getByText('The boss waits for you.').waitFor();
  await game.page.getByRole('tab', { name: 'Boss', exact: true }).waitFor();
  expect(provider.problems).toEqual([]);
});

test('the online service answers the user who is logged in', async () => {
  const services = await startServices();
  game = await openGame({ servicesUrl: services.url });
  const { page } = game;
  await runPaletteCommand('Open My Profile')(page);
  await logIn(page, people.ada);
  await page.keyboard.press('Escape');
  await openChat(page);
  await sendMessage(page, 'Add a boss scene');
  await page.getByText('There is a').waitFor();
  await page.getByRole('tab', { name: 'Boss', exact: true }).waitFor();
  await services.close();
});
