/*
 * Drives the real desktop editor through its list of resources, on a copy of a template game in a
 * temporary folder. The editor is started once and shared, so the second test begins with the
 * project and the open tab as the first one left them. The first test follows one resource through
 * renaming, replacing and saving, and checks both the page and the files on disk. The second
 * replaces a browser function in the page, which stays replaced from then on.
 */
import { cpSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { isWaveformDrawn } from '@ui/media/testing/isWaveformDrawn';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-resources-'));
const inGame = (file: string) => join(home, 'game', file);
const projectFile = inGame('cloud-hopper.json');
let editor: DesktopEditor;
/** The name of an image that an object uses. */
let oldName: string;
// The project is written and the variable set before the editor starts, and the list is already
// open when the tests begin.
beforeAll(async () => {
  oldName = writeProject();
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  editor = await openDesktopEditor(home, projectFile);
  const { page } = editor;
  await page.waitForSelector('#toolbar-preview-button');
  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Resources' }).click();
});
afterAll(async () => {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/**
 * Puts an image that nothing uses in front of the template's resources, and returns the name of
 * the one that was first until then.
 */
function writeProject(): string {
  cpSync('app/www/templates/cloud-hopper', inGame(''), { recursive: true });
  cpSync(inGame('preview.png'), inGame('unused.png'));
  const project = JSON.parse(readFileSync(projectFile, 'utf8'));
  // Has to be read before the unshift below, after which the first entry is the unused image.
  const [used] = project.resources.resources;
  project.resources.resources.unshift({ kind: 'image', name: 'unused.png', file: 'unused.png' });
  writeFileSync(projectFile, JSON.stringify(project));
  return used.name;
}

/**
 * Without an exact match, a name would also find rows that merely contain it.
 */
const getRow = (name: string) => editor.page.getByRole('treeitem', { name, exact: true });

/**
 * Picks the file, then confirms the question that the editor asks in another window because the
 * file isn't in the project's folder.
 */
async function chooseOutsideFile(file: string): Promise<void> {
  await chooseFile(editor, file);
  const question = await editor.waitForPage(
    async (page) => page !== editor.page && (await page.getByText('outside the project folder').count()) > 0,
  );
  // The click can fail because the window closes under it. That is ignored here: the caller's next
  // check shows whether the file was taken.
  await question
    .getByRole('button', { name: 'OK' })
    .click()
    .catch(() => {});
}

test('a user renames an image, gives it another file, changes that on disk, and removes what is unused', async () => {
  const { page } = editor;
  await getRow('unused.png').click();
  await page.getByAltText('unused.png').waitFor();
  await getRow(oldName).click();
  await page.getByAltText('unused.png').waitFor({ state: 'detached' });
  await page.keyboard.press('F2');
  await page.getByLabel('New name').fill('Hero');
  await page.keyboard.press('Enter');

  // Undefined as long as there is no preview with the new name, so it is polled.
  const getImageWidth = () =>
    page.evaluate(() => document.querySelector<HTMLImageElement>('img[alt="Hero"]')?.naturalWidth);
  // A PNG starts with 8 bytes of signature, then 4 of length and 4 of chunk type. The width
  // follows at byte 16, in big-endian order.
  const readImageWidth = (file: string) => readFileSync(file).readUInt32BE(16);
  // It lies next to the game's folder rather than in it, which is what brings up the question.
  cpSync(inGame('preview.png'), join(home, 'large.png'));
  await page.getByRole('button', { name: 'Edit', exact: true }).click();
  await chooseOutsideFile(join(home, 'large.png'));
  await expect.poll(getImageWidth).toBe(readImageWidth(join(home, 'large.png')));

  // This is the copy inside the project. Neither this write nor the next one goes through the
  // editor, which has to notice both by itself.
  writeFileSync(inGame('large.png'), 'No image');
  await page.getByText('The file of this resource is damaged').waitFor();
  cpSync(inGame(oldName), inGame('large.png'));
  await expect.poll(getImageWidth).toBe(readImageWidth(inGame(oldName)));

  await getRow('Hero').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Remove unused...' }).click();
  await page.getByRole('menuitem', { name: 'Resources (any kind)' }).click();
  await getRow('unused.png').waitFor({ state: 'detached' });
  // Only the entry leaves the project. The file stays on disk.
  expect(existsSync(inGame('unused.png'))).toBe(true);

  await page.keyboard.press('Control+S');
  await page.getByText('Project properly saved').waitFor();
  const saved = readFileSync(projectFile, 'utf8');
  // With the unused image gone, the renamed one is the first entry again.
  expect(JSON.parse(saved).resources.resources[0]).toMatchObject({ name: 'Hero', file: 'large.png' });
  // The old name must also be gone from the objects that used it, not just from the list of
  // resources.
  expect(saved).not.toContain(oldName);
});

test('the waveform of a sound is drawn without decoding the whole file at once: it can hold hours of silence', async () => {
  const { page } = editor;
  await page.evaluate(() => {
    // Any attempt to decode a whole file now fails, so a waveform can only appear if it is made in
    // another way.
    BaseAudioContext.prototype.decodeAudioData = () => Promise.reject(new Error('It takes too much memory.'));
  });
  await page.getByPlaceholder('Search resources').fill('lose.ogg');
  await getRow('assets/sfx/lose.ogg').click();
  await page.getByText('/0:02').waitFor();
  await expect.poll(() => isWaveformDrawn(page)).toBe(true);
});
