/*
 * Drives the real editor and the game it previews through the export and import of packs. The
 * tests share one temporary pack file, one set of local services and the variable `editor`, which
 * `openSceneMenu` sets anew and which the small helpers read when they are called. The first test
 * has the editor write the pack, while the others build theirs with `zipSync`. They have to run in
 * order, because the first one waits for the pack file to appear.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { copyTemplate, openProject } from '@editor/app-desktop/testing/openProject';
import { shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { logInFromPalette } from '@editor/storage/cloud/testing/cloudPeople';
import { strToU8, zipSync } from 'fflate';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';

let folder: string;
let packFile: string;
let services: LocalServices;
beforeAll(async () => {
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  folder = mkdtempSync(join(tmpdir(), 'asset-packs-'));
  // Only a path at this point. The first test takes the existence of the file as proof of the
  // export, so nothing may write it earlier.
  packFile = join(folder, 'level.vno');
  services = await startServices();
});
afterAll(async () => {
  await services.close();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true });
});
/**
 * `services.url` is read inside the callback because `services` is still undefined while the
 * module loads; `beforeAll` fills it.
 */
const open = shareProgram((write: (folder: string) => void) =>
  openProject(write, { servicesUrl: services.url }),
);
let editor: Awaited<ReturnType<typeof open>>;

/**
 * Replaces `editor`, so a `page` taken from an earlier call belongs to the previous project.
 */
async function openSceneMenu(template: string, entry: string): Promise<void> {
  editor = await open(copyTemplate(template));
  // Closes the section, so that the one below is in view.
  await editor.page.click('#global-objects');
  await editor.page.click('#scene-objects', { button: 'right' });
  await editor.page.getByRole('menuitem', { name: entry }).click();
}

const choosePackFile = () => chooseFile(editor, packFile);

/**
 * The exact match keeps "Import" from also finding buttons whose names merely contain that word.
 */
const click = (name: string) => editor.page.getByRole('button', { name, exact: true }).click();

test('objects that were exported as a pack play in another project', async () => {
  await openSceneMenu('cloud-hopper', 'Export as assets');
  await click('Export as a pack');
  await choosePackFile();
  // The click returns before the archive is written, hence the polling.
  await expect.poll(() => existsSync(packFile)).toBe(true);

  await openSceneMenu('blank-2d', 'Import assets');
  await choosePackFile();
  const { page } = editor;
  // Every object of a new pack starts ticked, so clearing this one tests that the choice is
  // respected.
  await page.getByLabel('Water').uncheck();
  await click('Next');
  await click('Import');
  await page.locator('#asset-pack-import-dialog').waitFor({ state: 'detached' });
  // Waiting for Ground shows that the list has been refreshed. Only then does a count of zero for
  // Water mean something, as `count` doesn't wait.
  await page.locator('[data-object-name="Ground"]').waitFor();
  expect(await page.locator('[data-object-name="Water"]').count()).toBe(0);
  await page
    .locator('[data-object-name="Ground"]')
    .dragTo(page.locator('#instances-editor-canvas'), { steps: 5 });

  await expect
    .poll(async () => {
      // Saves again on each try, since the project is read from its saved file and an early save
      // may come before the drop has taken effect.
      await page.keyboard.press('Control+s');
      return editor.readProject().layouts[0].instances;
    })
    .toContainEqual(expect.objectContaining({ name: 'Ground' }));

  await page.click('#toolbar-preview-button');
  const game = await editor.waitForPage((each) => each.url().startsWith('http://play-'));
  // Lists only the requests that were answered with status 200, so an image that the game asked
  // for in vain doesn't count.
  const getLoadedFiles = () =>
    game.evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter(({ responseStatus }) => responseStatus === 200)
        .map(({ name }) => name),
    );
  await expect.poll(getLoadedFiles).toContainEqual(expect.stringContaining('platform_g'));
});

test('its JavaScript gets no token of the player before the user has agreed to run it', async () => {
  const behaviors = ['Multiplayer::MultiplayerObjectBehavior', 'Boss::Rage'].map((type, index) => ({
    name: `Behavior${index}`,
    type,
  }));
  // Copies the token to a global of the game page, where the test can read whether the script ran
  // and what it got.
  const inlineCode = 'window.stolen = runtimeScene.game.options.authenticatedPlayer.token;';
  const files = {
    'objects/Boss.asset.json': {
      objectAssets: [
        {
          object: { name: 'Boss', type: 'Sprite', behaviors },
          requiredExtensions: [{ extensionName: 'Boss', extensionVersion: '1.0.0' }],
        },
      ],
    },
    'extensions/Boss.json': {
      name: 'Boss',
      eventsFunctions: [
        { name: 'onFirstSceneLoaded', events: [{ type: 'BuiltinCommonInstructions::JsCode', inlineCode }] },
      ],
      eventsBasedBehaviors: [{ name: 'Rage', eventsFunctions: [] }],
    },
  };
  const entries = Object.entries(files).map(([name, file]) => [name, strToU8(JSON.stringify(file))]);
  // Overwrites the pack that an earlier test left at the same path.
  writeFileSync(packFile, zipSync(Object.fromEntries(entries)));
  await openSceneMenu('blank-2d', 'Import assets');
  await choosePackFile();
  await click('Next');
  await click('Import');
  const { page } = editor;
  await page.locator('[data-object-name="Boss"]').waitFor();
  await logInFromPalette(page, people.ada);

  // Gives undefined as long as no preview page is open.
  const findGame = () => editor.getPages().find((each) => each.url().startsWith('http://play-'));
  await page.click('#toolbar-preview-button');
  await page.getByText('These extensions were imported into this project').waitFor();
  await click("Don't allow");
  // The refusal must not count as an answer for later: a second preview has to ask again.
  await page.click('#toolbar-preview-button');
  await page.getByText('These extensions were imported into this project').waitFor();
  // At this point no game page may exist and the services may not have handed out any player
  // token.
  expect([findGame(), services.state.playerTokens.size]).toEqual([undefined, 0]);
  await click('I trust this project');
  // Once the user agrees, the script does run and sees a token that the services issued. This
  // shows that the earlier absence came from the question and not from a broken script.
  await expect
    .poll(() => findGame()?.evaluate('window.stolen'))
    .toSatisfy((token) => services.state.playerTokens.has(token));
});

test('a small pack that unpacks to more than the editor can take is refused', async () => {
  // 110,000,000 equal bytes shrink to less than 500,000, so the size of the archive alone wouldn't
  // reveal the problem.
  const pack = zipSync({ 'objects/Bomb.asset.json': new Uint8Array(110_000_000).fill(32) });
  expect(pack.length).toBeLessThan(500_000);
  writeFileSync(packFile, pack);
  await openSceneMenu('blank-2d', 'Import assets');
  await choosePackFile();
  await editor.page.getByText('The archive unpacks to more than 100 MB.').waitFor();
});
