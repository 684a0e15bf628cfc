import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type LocalServices, startServices } from '../../services/startServices';

let folder: string;
let services: LocalServices;
let editor: DesktopEditor;
beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'stores-'));
  cpSync('app/www/templates/blank-2d', join(folder, 'game'), { recursive: true });
  services = await startServices();
});
afterEach(async () => {
  await editor.close();
  await services.close();
  rmSync(folder, { recursive: true, force: true });
});

const projectFile = () => join(folder, 'game', 'blank-2d.json');

async function openEditor(servicesUrl?: string) {
  editor = await openDesktopEditor({ folder: join(folder, 'home'), servicesUrl }, projectFile());
  await editor.page.setViewportSize({ width: 1400, height: 850 });
  return editor.page;
}

async function save(): Promise<void> {
  const before = readFileSync(projectFile(), 'utf8');
  await expect
    .poll(async () => {
      await editor.page.keyboard.press('Control+s');
      return readFileSync(projectFile(), 'utf8') !== before;
    })
    .toBe(true);
}

/** The files of the game that hold an address of the services: they would be lost with them. */
const findFilesWithAddresses = () =>
  readdirSync(join(folder, 'game'), { recursive: true, encoding: 'utf8' }).filter(
    (name) =>
      /\.\w+$/.test(name) &&
      readFileSync(join(folder, 'game', name), 'latin1').includes(new URL(services.url).host),
  );

test('an asset of the store stays in the game when the services are gone', async () => {
  let page = await openEditor(services.url);
  await page.click('#add-new-object-button');
  const dialog = page.locator('#new-object-dialog');
  await dialog.locator('#asset-store-tab').click();
  await dialog.locator('#asset-store-search-bar').fill('flag');
  await dialog.locator('#asset-card-Flag').click();
  await dialog.locator('#add-asset-button').click();
  await dialog.waitFor({ state: 'detached' });
  const flag = page.locator('[data-object-name="Flag"]');
  await flag.dragTo(page.locator('#instances-editor-canvas'), { steps: 5 });
  await save();
  expect(findFilesWithAddresses()).toEqual([]);
  await editor.close();

  page = await openEditor();
  await page.locator('[data-object-name="Flag"]').waitFor();
  await page.click('#toolbar-preview-button');
  const game = await editor.waitForPage((each) => each.url().startsWith('http://play.localhost'));
  await expect
    .poll(() => game.evaluate(() => performance.getEntriesByType('resource').map(({ name }) => name)))
    .toContainEqual(expect.stringContaining('flag_a'));
});
