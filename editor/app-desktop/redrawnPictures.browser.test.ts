/** Pictures that are overwritten in the image editor, in the real app. */
import { hash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { answer } from '@editor/storage/cloud/testing/cloudPeople';
import { expect, test, vi } from 'vitest';
import { chooseFile } from './testing/chooseFile';
import { openStarterGame } from './testing/openStarterGame';
import { runPaletteCommand, waitForShortcuts } from './testing/visitEditors';

test('a redrawn picture replaces the former one with the next save, and never that of another project', async () => {
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  const { editor, home } = await openStarterGame();
  const { page } = editor;

  const projectFolder = join(home, 'Documents', 'Kelvaro projects', 'My project');
  const folder = join(projectFolder, 'assets');
  // Pictures are compared by their hash, by default the one that the starter game's hero uses.
  const readPicture = (name = 'character_green_idle_a.png') => hash('sha1', readFileSync(join(folder, name)));
  const hero = page.locator('[data-object-name="Hero"]');
  const getThumbnail = () => hero.locator('img').getAttribute('src');
  // Each call clicks at another x, so that a drawing differs from the one before it.
  const redraw = async (x: number) => {
    const thumbnail = await getThumbnail();
    await hero.dblclick();
    await page.getByRole('button', { name: 'Edit with Tessel' }).first().click();
    const drawing = await editor.waitForPage((each) => each.url().includes('tessel-index'));
    const tessel = drawing.frameLocator('#tessel-frame');
    await tessel.getByLabel('Drawing', { exact: true }).click({ position: { x, y: 2 } });
    await drawing.getByRole('button', { name: 'Save' }).click();
    await answer(page, 'Apply');
    // The new thumbnail shows that the editor has taken over the drawing. Without this wait, a
    // save could come too early.
    await expect.poll(getThumbnail).not.toBe(thumbnail);
  };

  const [files, original] = [readdirSync(folder), readPicture()];
  await redraw(2);
  // Until the project is saved, the drawing must not touch the file on disk.
  expect(readPicture()).toBe(original);
  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
  await page.getByText('Project properly saved').waitFor();
  const saved = readPicture();
  expect(saved).not.toBe(original);
  // The picture is replaced under its own name, and no additional file stays in the folder.
  await expect.poll(() => readdirSync(folder)).toEqual(files);

  // The copy is saved beside the first project, so both use the same assets folder and the same
  // picture.
  await runPaletteCommand('Save project as...')(page);
  await answer(page, 'Continue');
  await chooseFile(editor, join(projectFolder, 'copy.json'));
  await expect.poll(() => existsSync(join(projectFolder, 'copy.json'))).toBe(true);
  await redraw(60);
  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
  // Now the drawing needs a name of its own: the copy refers to "idle_a2.png", while the first
  // project keeps the picture it saved.
  await expect.poll(() => readFileSync(join(projectFolder, 'copy.json'), 'utf8')).toContain('idle_a2.png');
  expect(readPicture()).toBe(saved);
  const savedInCopy = readPicture('character_green_idle_a2.png');
  expect(savedInCopy).not.toBe(saved);

  // A drawing that is given up with the project must leave no trace, even in a file that belongs
  // to the copy alone.
  await redraw(30);
  await runPaletteCommand('Close project')(page);
  await answer(page, "Don't save");
  // The start page shows that closing is over, so a late write would have had its chance before
  // the last check.
  await page.waitForSelector('#start-template-cloud-hopper');
  expect(readPicture('character_green_idle_a2.png')).toBe(savedInCopy);
});
