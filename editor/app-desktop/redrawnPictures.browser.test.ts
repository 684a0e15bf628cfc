/** Pictures that are overwritten in the image editor, in the real app. */
import { hash } from 'node:crypto';
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { answer } from '@editor/storage/cloud/testing/cloudPeople';
import { expect, onTestFinished, test } from 'vitest';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { runPaletteCommand, waitForShortcuts } from './testing/visitEditors';

test('a redrawn picture replaces the former one with the next save, and never without one', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-person-'));
  const editor = await openDesktopEditor(home);
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const { page } = editor;
  await page.click('#start-template-cloud-hopper');
  await page.getByLabel('Project name').fill('Moon');
  await page.click('#create-project-button');
  await page.waitForSelector('#toolbar-preview-button');

  const folder = join(home, 'Documents', 'Kelvaro projects', 'My project', 'assets');
  const readPicture = () => hash('sha1', readFileSync(join(folder, 'character_green_idle_a.png')));
  const hero = page.locator('[data-object-name="Hero"]');
  const getThumbnail = () => hero.locator('img').getAttribute('src');
  const redraw = async (x: number) => {
    const thumbnail = await getThumbnail();
    await hero.dblclick();
    await page.getByRole('button', { name: 'Edit with Tessel' }).first().click();
    const drawing = await editor.waitForPage((each) => each.url().includes('tessel-index'));
    const tessel = drawing.frameLocator('#tessel-frame');
    await tessel.getByLabel('Drawing', { exact: true }).click({ position: { x, y: 2 } });
    await drawing.getByRole('button', { name: 'Save' }).click();
    await answer(page, 'Apply');
    await expect.poll(getThumbnail).not.toBe(thumbnail);
  };

  const [files, original] = [readdirSync(folder), readPicture()];
  await redraw(2);
  expect(readPicture()).toBe(original);
  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
  await page.getByText('Project properly saved').waitFor();
  const saved = readPicture();
  expect(saved).not.toBe(original);
  await expect.poll(() => readdirSync(folder)).toEqual(files);

  await redraw(60);
  await runPaletteCommand('Close project')(page);
  await answer(page, "Don't save");
  await page.waitForSelector('#start-template-cloud-hopper');
  expect(readPicture()).toBe(saved);
});
