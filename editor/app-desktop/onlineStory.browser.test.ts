/** What becomes of one idea while all online services, the games platform and an AI provider are there. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { launchBrowser } from '@core/testing/launchBrowser';
import { openChat, sendMessage } from '@editor/ai/testing/openGame';
import { exposeGame } from '@editor/export/testing/playExportedGame';
import { signInDesktop } from '@editor/platform/testing/signInDesktop';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { answer, logInFromPalette, readGame } from '@editor/storage/cloud/testing/cloudPeople';
import { addAsset } from '@editor/stores/testing/addAsset';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { startTestProvider } from '../../app/aiProviders/testing/startTestProvider';
import { connectWithKey, getPanel, sendIdea } from '../../app/creatorPanel/testing/usePanel';
import { getCatalogue } from '../../services/catalogue';
import { people } from '../../services/people';
import { startPlatform } from '../../services/platform/startPlatform';
import { startServices } from '../../services/startServices';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { runPaletteCommand, waitForShortcuts } from './testing/visitEditors';

/** Lets players meet, and sends a score of each. */
const rules = `
if DepartScene():
  Blockchain::ShowWalletButton("Bottom right")
  Multiplayer::QuickJoinLobby(no, no)
if Blockchain::SignedIn() and Multiplayer::IsLobbyGameRunning() and once:
  Blockchain::SubmitScore("most_gems", 10 * Multiplayer::CurrentPlayerNumber())
`.trim();
const request = 'Let friends play it together, and keep their scores';

async function start() {
  // The editor doesn't wait for the catalogue as long as a busy machine may take.
  getCatalogue();
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-story-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 }));
  const provider = await startTestProvider(folder);
  onTestFinished(() => provider.stop());
  const services = await startServices();
  onTestFinished(() => services.close());
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  vi.stubEnv('NODE_EXTRA_CA_CERTS', provider.certificate);
  onTestFinished(() => void vi.unstubAllEnvs());
  const editor = await openDesktopEditor({ folder, servicesUrl: services.url, platformUrl: platform.url });
  onTestFinished(() => editor.close());
  await editor.page.setViewportSize({ width: 1500, height: 950 });
  return { provider, services, platform, editor, page: editor.page };
}

/** Opens a published game as somebody with a browser, a name and a wallet. */
async function play(url: string, name: string): Promise<Page> {
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const context = await browser.newContext();
  await new TestWallet().addTo(context);
  const game = await context.newPage();
  await exposeGame(game);
  await game.goto(url);
  await game.getByPlaceholder('Name').fill(name);
  await game.getByRole('button', { name: 'Play' }).click();
  await game.getByRole('button', { name: 'Connect wallet' }).click();
  return game;
}

test('a sentence becomes a game that two people play, and its maker sees how they do', async () => {
  const { provider, services, platform, page } = await start();
  const { ada } = people;
  await signInDesktop(page, platform, new TestWallet(), ada.username);
  await logInFromPalette(page, ada);

  // The game is designed by the user's own AI provider,
  await page.click('#home-create-tab');
  await page.click('#create-game-with-ai');
  const panel = getPanel(page);
  await connectWithKey(panel, provider);
  await sendIdea(panel, 'a frog collects gems');
  await panel.locator('#runtime').waitFor();
  await page.click('#project-game-chat');

  // changed by hand,
  await page.click('#toolbar-open-instances-list-panel-button');
  await page.getByRole('row', { name: /Hero/ }).first().click();
  await page.locator('#instance-properties-editor #X').fill('500');
  await page.keyboard.press('Enter');

  // by the assistant,
  services.state.aiScripts.set(request, [
    {
      calls: [
        [
          'add_behavior',
          {
            scope: { type: 'scene', scene_name: 'Level 1' },
            object_name: 'Hero',
            behavior_type: 'Multiplayer::MultiplayerObjectBehavior',
          },
        ],
        [
          'generate_events',
          {
            scope: { type: 'scene', scene_name: 'Level 1' },
            extension_names_list: '',
            event_batches: [{ event_script: rules }],
          },
        ],
      ],
    },
    { text: 'Your friends can join now.' },
  ]);
  await openChat(page);
  await sendMessage(page, request);
  await page.getByText('Your friends can join now.').waitFor();

  // and with what the store has.
  await page.getByRole('tab', { name: 'Level 1', exact: true }).click();
  await addAsset(page, 'Flag');
  await runPaletteCommand('Search/import extensions')(page);
  const extensions = page.locator('#extension-search-dialog');
  await extensions.locator('#extension-list-item-Dice').click();
  await extensions.locator('#install-extension-button').click();
  await extensions.getByText('Already installed').first().waitFor();
  await extensions.locator('#close-button').click();

  await waitForShortcuts(page);
  await page.keyboard.press('Control+Shift+S');
  await page.getByRole('dialog').getByRole('button', { name: 'Varnoth Cloud' }).click();
  await page.getByLabel('Project name').fill('Frog Pond');
  await answer(page, 'Save');
  await page.getByText('Project properly saved').waitFor();
  const saved = JSON.parse(readGame(services, 'Frog Pond'));
  expect(saved.layouts[0].instances).toContainEqual(expect.objectContaining({ name: 'Hero', x: 500 }));
  expect(JSON.stringify(saved.layouts[0].events)).toContain('most_gems');
  const hero = saved.objects.find(({ name }: { name: string }) => name === 'Hero');
  expect(hero.behaviors).toMatchObject([{ type: 'Multiplayer::MultiplayerObjectBehavior' }]);
  expect(saved.eventsFunctionsExtensions).toMatchObject([{ name: 'Dice' }]);
  expect(saved.layouts[0].objects).toContainEqual(expect.objectContaining({ name: 'Flag' }));

  // It is published in both places, which have the same players.
  await page.getByRole('button', { name: 'Share', exact: true }).click();
  const share = page.locator('#export-dialog');
  await share.getByRole('button', { name: 'Publish game' }).click();
  await share.getByRole('button', { name: 'Publish update' }).waitFor();
  const platformPage = (await share.getByText(/^http:/).textContent())!;
  await page.click('#publish-vn-games');
  await page.click('#launch-export-local-online-web-button');
  const published = page.locator('#export-game-share-dialog');
  const websitePage = (await published.getByRole('link').getAttribute('href'))!;
  await published.getByRole('button', { name: 'Done' }).click();
  await share.getByRole('button', { name: 'Close', exact: true }).last().click();
  await share.waitFor({ state: 'detached' });

  await page.click('#main-toolbar-project-manager-button');
  await page.getByText('Properties & Icons').click();
  await page.click('#project-properties-economy-tab');
  await page.click('#economy-add-value');
  await page.fill('#economy-value-name', 'Gems');
  await page.click('#economy-value-save');
  await page.click('#economy-add-board');
  await page.fill('#economy-board-title', 'Most gems');
  await page.click('#economy-board-save');
  await page.locator('#economy-board-most_gems').waitFor();

  const bens = await play(platformPage, 'Ben');
  // Who comes first is the host, whose hero moves for both.
  await expect.poll(() => bens.evaluate('vnrt.multiplayer.getPlayerUsername(1)')).toBe('Ben');
  const cleos = await play(websitePage, 'Cleo');
  const getHeroPosition = () =>
    cleos.evaluate<number>('gamePage.game.getSceneStack().getCurrentScene().getObjects("Hero")[0].getX()');
  await expect.poll(() => bens.evaluate('vnrt.multiplayer.getPlayerUsername(2)')).toBe('Cleo');
  const position = await getHeroPosition();
  await bens.keyboard.down('ArrowRight');
  await expect.poll(getHeroPosition).toBeGreaterThan(position + 50);
  await bens.keyboard.up('ArrowRight');

  const places = page.locator('#economy-places-list-most_gems');
  await expect
    .poll(async () => {
      await page.click('#economy-places-most_gems');
      return places.textContent();
    })
    .toMatch(/1\..*20.*2\..*10/);
  // The website counts those who have left.
  await cleos.goto('about:blank');
  await page.click('#apply-button');
  await page.getByRole('treeitem', { name: 'Game Dashboard' }).click();
  const getWidget = (name: string) => page.locator(`[data-widget-name=${name}]`);
  await getWidget('analytics').getByRole('heading', { name: 'Sessions' }).waitFor();
  await getWidget('builds').getByText('1 exports created').waitFor();
  await getWidget('projects').getByText('Frog Pond').waitFor();
});
