/** A lesson of the services in the built program, which is started again in between. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type LocalServices, startServices } from '../../../services/startServices';

/**
 * Set anew for each test and read by the helpers below. The services have to run before start is
 * called, which needs their address. The folder outlives a single editor, so that the second start
 * gets the same one as the first.
 */
let folder: string;
let services: LocalServices;
let editor: Awaited<ReturnType<typeof openDesktopEditor>>;
/**
 * Called a second time within the test, after the editor was closed. It replaces the variable, and
 * click and see read that when they are called, so they then act on the new window.
 */
const start = async () => {
  editor = await openDesktopEditor({ folder, servicesUrl: services.url });
  await editor.page.setViewportSize({ width: 1400, height: 850 });
  await editor.page.getByRole('button', { name: 'See all: Free in-app tutorials' }).click();
};
beforeEach(async () => {
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  folder = mkdtempSync(join(tmpdir(), 'kelvaro-lessons-'));
  services = await startServices();
  await start();
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await editor.close();
  await services.close();
  // Comes last, when nothing should use the folder any more. The retries allow for files that stay
  // locked for a moment after a program ends.
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/**
 * Without exact, a name would also match buttons that merely contain it.
 */
const click = (name: string) => editor.page.getByRole('button', { name, exact: true }).click();
/**
 * Several elements may contain the words, and waiting for a locator with more than one match
 * throws, hence first.
 */
const see = (words: string) => editor.page.getByText(words).first().waitFor();

test('a lesson with chapters goes on after a restart, in the game that was saved', async () => {
  await editor.page.getByText('Start your game').click();
  await click("Let's go");
  await see('Play the game first.');
  await editor.page.click('#toolbar-preview-button');
  await see('The first chapter is done.');
  await click('Start next chapter');
  await see('Play it again.');

  await editor.page.keyboard.press('Control+s');
  await editor.page.getByText('Your computer').click();
  await click('Continue');
  await chooseFile(editor, join(folder, 'fling.json'));
  // Saving goes on after the file is chosen, so the test polls until the preferences name the file
  // before it closes the editor.
  await expect
    .poll(() => editor.page.evaluate(() => localStorage.getItem('vn-preferences')))
    .toContain('fling.json","name"');
  await editor.close();

  await start();
  await editor.page.getByText('Improve and publish your Game').click();
  await see('Welcome back!');
  await click("Let's go");
  await see('Play it again.');
  await editor.page.click('#toolbar-preview-button');
  await see('The second chapter is done.');
  await click('Start next chapter');
  await see('And a last time.');
  await editor.page.click('#toolbar-preview-button');
  await see('Your game is finished.');
});
