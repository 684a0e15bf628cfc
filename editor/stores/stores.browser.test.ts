import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { endSaves, rememberStorage, shareProgram } from '@editor/app-desktop/testing/shareProgram';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { getCatalogue } from '../../services/catalogue';
import { type LocalServices, startServices } from '../../services/startServices';
import { addAsset } from './testing/addAsset';
import { addStoreSound } from './testing/addStoreSound';

let folder: string;
let services: LocalServices;
let editor: DesktopEditor;
beforeAll(async () => {
  // The editor doesn't wait for it as long as a busy machine may take.
  void getCatalogue();
  folder = mkdtempSync(join(tmpdir(), 'stores-'));
  services = await startServices();
});
afterAll(async () => {
  await services.close();
  rmSync(folder, { recursive: true, force: true });
});

const projectFile = () => join(folder, 'game', 'blank-2d.json');
const readProject = () => JSON.parse(readFileSync(projectFile(), 'utf8'));
type Change = (project: ReturnType<typeof readProject>) => void;

/** Makes the starter game anew. Its folder stays, since the program trusts it. */
function writeGame(change?: Change): void {
  const game = join(folder, 'game');
  mkdirSync(game, { recursive: true });
  for (const name of readdirSync(game)) rmSync(join(game, name), { recursive: true });
  cpSync('app/www/templates/blank-2d', game, { recursive: true });
  const project = readProject();
  change?.(project);
  writeFileSync(projectFile(), JSON.stringify(project));
}

async function openEditor(home: string, servicesUrl?: string): Promise<DesktopEditor> {
  const opened = await openDesktopEditor({ folder: join(folder, home), servicesUrl }, projectFile());
  await opened.page.setViewportSize({ width: 1400, height: 850 });
  return opened;
}

/** Opens the starter game with the services, for tests that don't end them. */
const openGame = shareProgram(async (change?: Change) => {
  writeGame(change);
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  const opened = await openEditor('shared-home', services.url).finally(() => vi.unstubAllEnvs());
  const { page } = opened;
  await page.waitForSelector('#toolbar-preview-button');
  return {
    ...opened,
    async rememberStart() {
      const loadAgain = await rememberStorage(opened);
      return async (change?: Change) => {
        await endSaves(page);
        writeGame(change);
        await loadAgain();
        await page.waitForSelector('#toolbar-preview-button');
      };
    },
  };
});

async function save(): Promise<void> {
  const before = readFileSync(projectFile(), 'utf8');
  await expect
    .poll(async () => {
      await editor.page.keyboard.press('Control+s');
      return readFileSync(projectFile(), 'utf8') !== before;
    })
    .toBe(true);
}

/** The files of the game that hold an address of the services: they would be lost with them. To ask again while it is saved. */
const findFilesWithAddresses = () =>
  readdirSync(join(folder, 'game'), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name))
    .filter((file) => readFileSync(file, 'latin1').includes(new URL(services.url).host));

/** Searches in what the dialog for new objects shows of the store. */
async function addSky(page: Page): Promise<void> {
  await page.fill('#asset-store-search-bar', 'sunset');
  await page.click('#asset-card-Sunset-sky');
  await page.click('#add-asset-button');
  await page.getByRole('menuitem', { name: 'Base layer' }).click();
  await page.locator('#new-object-dialog').waitFor({ state: 'detached' });
}

/** Goes to the events of the scene, and back. */
async function addSoundToEvent(page: Page): Promise<void> {
  await page.click('[data-type="layout-events"]');
  await page.getByRole('button', { name: 'Add action' }).click();
  const action = page.locator('#instruction-editor-dialog');
  await action.locator('#search-bar').fill('play a sound');
  await action.locator('#instruction-item-PlaySound').click();
  await action.getByRole('button', { name: 'Choose a file' }).click();
  await page.getByRole('option', { name: 'Choose from asset store' }).click();
  await addStoreSound(page, 'stomp');
  await action.getByRole('button', { name: 'Ok', exact: true }).click();
  await action.waitFor({ state: 'detached' });
  await page.click('[data-type="layout"]');
}

test('an asset, a sky and a sound of the store stay in the game when the services are gone', async () => {
  writeGame(({ layouts }) => {
    layouts[0].events = [{ type: 'BuiltinCommonInstructions::Standard', conditions: [], actions: [] }];
  });
  editor = await openEditor('home', services.url);
  onTestFinished(() => editor.close());
  let { page } = editor;
  await addSoundToEvent(page);
  const flag = await addAsset(page, 'Flag');
  await flag.dragTo(page.locator('#instances-editor-canvas'), { steps: 5 });
  await page.click('#add-new-object-button');
  await page.click('#store-back-button');
  await addSky(page);
  await save();
  await expect.poll(findFilesWithAddresses).toEqual([]);
  await editor.close();

  editor = await openEditor('home');
  page = editor.page;
  await page.locator('[data-object-name="Flag"]').waitFor();
  await page.click('#toolbar-preview-button');
  const game = await editor.waitForPage((each) => each.url().startsWith('http://play-'));
  const getFiles = () =>
    game.evaluate(() =>
      performance
        .getEntriesByType('resource')
        .map(({ name }) => name)
        .join('\n'),
    );
  await expect.poll(getFiles).toMatch(/^(?=.*flag_a)(?=.*sunset_front)(?=.*stomp)/s);
});

/** Agrees in a message box of the program. */
async function agree(text: string): Promise<void> {
  const question = await editor.waitForPage(
    async (each) => each !== editor.page && (await each.getByText(text).count()) > 0,
  );
  // The window may close before it has answered.
  await question
    .getByRole('button', { name: 'OK' })
    .click()
    .catch(() => {});
}

test('extensions of the store are installed, used and updated', async () => {
  editor = await openGame(({ eventsFunctionsExtensions, layouts }) => {
    eventsFunctionsExtensions.push({
      ...eventsFunctionsExtensions[0],
      name: 'Blinking',
      fullName: 'Blinking',
      version: '1.0.0',
      origin: { name: 'varnoth-extension-store', identifier: 'Blinking' },
    });
    layouts[0].events = [
      {
        type: 'BuiltinCommonInstructions::Standard',
        conditions: [{ type: { value: 'Dice::Chance' }, parameters: ['', '50'] }],
        actions: [],
      },
    ];
  });
  const { page } = editor;

  // A type of object, with the extension that it needs.
  await page.click('#add-new-object-button');
  await page.click('#new-object-from-scratch-tab');
  await page.locator('#object-type-search-bar').fill('countdown');
  await page.click('#object-item-Countdown--Countdown');
  await page.getByRole('button', { name: 'Apply' }).click();
  await page.locator('[data-object-name="NewCountdown"]').waitFor();

  // What an event lacks.
  await page.click('[data-type="layout-events"]');
  await page.getByText('Try installing it from the extension store.').waitFor();
  await page.getByRole('button', { name: 'Add condition' }).first().click();
  await page.locator('#search-bar').fill('chance');
  await page.locator('#more-instructions').first().click();
  const search = page.locator('#extension-search-dialog');
  await search.locator('#extension-list-item-Dice').click();
  await search.locator('#install-extension-button').click();
  await search.waitFor({ state: 'detached' });
  await page.locator('#instruction-item-Dice--Chance').waitFor();
  await page.locator('#instruction-editor-dialog').getByRole('button', { name: 'Cancel' }).click();
  await page.getByText('By a chance of').waitFor();

  // An update that breaks something.
  await page.click('#main-toolbar-project-manager-button');
  await page.locator('[data-extension="Blinking"]').click();
  const details = page.locator('#install-extension-dialog');
  await details.getByText('The interval is in seconds').waitFor();
  // The question blocks the page.
  const click = details.locator('#install-extension-button').click();
  await agree('This extension is already in your project');
  await click;
  await details.getByText('Re-install').waitFor();
  await details.getByRole('button', { name: 'Back' }).click();
  await save();
  expect(
    readProject().eventsFunctionsExtensions.map(
      (each: { name: string; version: string }) => `${each.name} ${each.version}`,
    ),
  ).toEqual(['SpaceBehaviors 1.0.0', 'Blinking 2.0.0', 'Countdown 1.0.0', 'Dice 1.1.0']);
});

test('an object gets the look of an asset, and a layer its sky, without losing what is theirs', async () => {
  editor = await openGame();
  const { page } = editor;
  const project = readProject();
  const ship = page.locator('[data-object-name="PlayerShip"]');
  await ship.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Swap assets' }).click();
  const dialog = page.locator('#asset-swapping-dialog');
  await dialog.locator('#asset-store-search-bar').fill('hero');
  await dialog.locator('#asset-card-Hero').click();
  await dialog.locator('#swap-asset-button').click();
  await dialog.waitFor({ state: 'detached' });
  await save();
  const swapped = readProject();
  const find = (from: typeof project) =>
    from.objects.find(({ name }: { name: string }) => name === 'PlayerShip');
  const { animations, preScale, assetStoreId, ...rest } = find(swapped);
  expect(find(project)).toMatchObject(rest);
  expect(assetStoreId).not.toBe('');
  expect(preScale).toBeCloseTo(1, 0);
  expect(animations[0].directions[0].sprites[0].image).toContain('character_green');
  await expect.poll(findFilesWithAddresses).toEqual([]);
});

test('a folder of a pack goes into a scene at once, and a sky into a layer', async () => {
  editor = await openGame();
  const { page } = editor;
  await page.click('#add-new-object-button');
  await page.click('#asset-store-tab');
  await page.click('#asset-pack-cloud-hopper');
  await page.click('#asset-folder-items');
  await page.locator('#asset-card-Coin').waitFor();
  await page.click('#add-assets-to-scene-button');
  await page.click('#add-assets-button');
  await page.locator('[data-object-name="Coin"]').waitFor();

  // The store is as it was left, and only searches the pack.
  await page.click('#add-new-object-button');
  await page.click('#store-back-button');
  await addSky(page);
  await save();
  const { layers, objects } = readProject().layouts[0];
  expect(layers.flatMap(({ effects }: { effects: object[] }) => effects)).toMatchObject([
    { name: 'Sunset sky', effectType: 'Scene3D::Skybox' },
  ]);
  expect(objects.length).toBeGreaterThan(5);
  await expect.poll(findFilesWithAddresses).toEqual([]);
});
