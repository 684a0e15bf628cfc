/** Projects in the cloud, in the real program: each folder of user data is the computer of somebody. */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { runPaletteCommand, waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { isWaveformDrawn } from '@ui/media/testing/isWaveformDrawn';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';
import {
  addScene,
  answer,
  createCloudGame,
  openAs,
  openCloudGame,
  readGame,
  readScenes,
  save,
  shareComputer,
} from './testing/cloudPeople';

/**
 * Started once for the whole file, not for each test. Each test makes its game under another name,
 * so a look-up by name can't meet the game of an earlier test.
 */
let services: LocalServices;
beforeAll(async () => {
  services = await startServices();
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await services.close();
});
/**
 * The services are passed as a function because this line runs while the file loads, before
 * `beforeAll` has assigned them.
 */
const sitDownAs = shareComputer(() => services);

const { ada, ben } = people;

test('two people work on a game in turn, and nobody replaces what they have not seen', async () => {
  const adas = await sitDownAs(ada);
  await createCloudGame(adas.page, 'Moon');
  // Takes the first project that the service knows. It is Moon as long as no test above this one
  // creates a project.
  const [project] = [...services.state.projects.values()];
  // Ben is added in the state of the service itself, without an invitation, so that he finds the
  // game in his list.
  project!.collaborators.push({
    projectId: project!.id,
    userId: ben.id,
    email: ben.email,
    feature: 'collaboration',
    level: 'writer',
  });

  // Ada's page stays open meanwhile. It still builds on the version that she created, which makes
  // her outdated as soon as Ben saves.
  const bens = await openAs(services, ben);
  await openCloudGame(bens.page, 'Moon');
  await bens.page.waitForSelector('#toolbar-preview-button');
  await addScene(bens.page, 'Ben');
  await save(bens.page);
  await bens.page.getByText('Project properly saved').waitFor();

  await addScene(adas.page, 'Ada');
  await save(adas.page);
  await adas.page.getByText('This project was modified by Ben on the').waitFor();
  await answer(adas.page, 'Cancel');
  await adas.page.getByText('The project was not saved.').waitFor();
  // She can look at it once her own changes are saved.
  await adas.page.click('#toolbar-history-button');
  await adas.page.locator('[data-version]').first().click({ button: 'right' });
  await adas.page.getByRole('menuitem', { name: 'Open version' }).click();
  await adas.page.getByText('Save your project before using the version history.').waitFor();
  await answer(adas.page, 'OK');
  await adas.page.click('#version-history-drawer-close');
  // The cancelled save must have left the stored game alone.
  expect(readScenes(services, 'Moon')).toContain('Ben');
  // Cancelling hasn't brought her up to date, so the same question comes again, and this time she
  // replaces Ben's version knowingly.
  await save(adas.page);
  await answer(adas.page, 'Overwrite');
  await adas.page.getByText('Project properly saved').waitFor();
  expect(readScenes(services, 'Moon')).toContain('Ada');
  // Ben's save is still in the history.
  expect(project!.versions.map(({ userId }) => userId)).toEqual([ada.id, ben.id, ada.id]);
});

test('an earlier save is named, opened, changed and saved as the latest one', async () => {
  const { page } = await sitDownAs(people.cleo);
  await createCloudGame(page, 'Comet');
  await addScene(page, 'Second');
  // Creating the game has made calls too. The slice below leaves them out and keeps those of the
  // one save: the URL for the upload, the look at the project's current version, and the commit.
  const callsCount = services.calls.length;
  await save(page);
  await page.getByText('Project properly saved').waitFor();
  // No more than a change needs, however many files the game has.
  expect(services.calls.slice(callsCount).map(({ endpoint }) => endpoint)).toEqual([
    'project POST /project/:id/action/create-presigned-urls',
    'project GET /project/:id',
    'project POST /project/:id/action/commit',
  ]);

  await page.click('#toolbar-history-button');
  const versions = page.locator('[data-version]');
  // The newest version comes first: 0 is the save with "Second", and 1 is the game as it was
  // created.
  await versions.nth(1).getByRole('button', { name: 'More options' }).click();
  await page.getByRole('menuitem', { name: 'Name version' }).click();
  const name = versions.nth(1).getByRole('textbox', { name: 'Name' });
  await name.fill('First draft');
  await name.press('Enter');
  await versions.nth(1).getByText('First draft').waitFor();
  await versions.nth(1).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Open version' }).click();
  // The drawer is closed only after the version is marked as the current one, so the opening has
  // come to its end.
  await versions.nth(1).and(page.locator('[aria-current]')).waitFor();
  await page.click('#version-history-drawer-close');
  await page.locator('#opened-version-chip').getByText('First draft').waitFor();

  await addScene(page, 'Another');
  // The asterisk tells that the opened version has changes that aren't saved.
  await page.locator('#opened-version-chip').getByText('First draft*').waitFor();
  await save(page);
  await page.getByText('it will be used as the new latest version').waitFor();
  await answer(page, 'Confirm');
  // The page is at the latest version again, so there is no earlier one left to name.
  await page.locator('#opened-version-chip').waitFor({ state: 'detached' });
  const scenes = readScenes(services, 'Comet');
  expect(scenes).toContain('Another');
  // The save replaces the whole game and merges nothing. It grew from the first draft, which was
  // made before "Second" was added.
  expect(scenes).not.toContain('Second');
  await page.click('#toolbar-history-button');
  // The new version at the top names the one that it was made from.
  await versions.first().getByText('First draft').waitFor();
});

test('a game plays in the cloud, leaves it with its pictures, and goes back there', async () => {
  const { page, folder, waitForPage } = await sitDownAs(people.dan);
  await createCloudGame(page, 'Raft');

  await page.click('#toolbar-preview-button');
  const game = await waitForPage((each) => each.url().startsWith('http://play-'));
  // The browser notes an HTTP status for each file that the game has loaded. A picture without
  // access would show up here with another status than 200.
  const readPictures = () =>
    game.evaluate(() =>
      performance
        .getEntriesByType('resource')
        .filter(({ name }) => name.includes('/project-resources/'))
        .map((entry) => (entry as PerformanceResourceTiming).responseStatus),
    );
  // The pictures arrive one after the other, so their number is polled before the statuses are
  // compared.
  await expect.poll(async () => (await readPictures()).length).toBeGreaterThan(3);
  expect(new Set(await readPictures())).toEqual(new Set([200]));
  await game.close();

  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Resources' }).click();
  await page.getByPlaceholder('Search resources').fill('.ogg');
  await page.getByRole('treeitem', { name: '.ogg' }).first().click();
  // A waveform needs the content of the sound, so the editor itself must be able to read the file,
  // not just the game.
  await expect.poll(() => isWaveformDrawn(page)).toBe(true);

  const file = join(folder, 'games', 'Raft.json');
  // Without `recursive`, this fails unless `folder` exists and `games` doesn't.
  mkdirSync(dirname(file));
  // The shortcut is pressed only when the page is ready for it. Otherwise the key press would be
  // lost, and the dialog would never open.
  const saveTo = async (place: string, button: string) => {
    await waitForShortcuts(page);
    await page.keyboard.press('Control+Shift+S');
    await page.getByRole('dialog').getByRole('button', { name: place }).click();
    await answer(page, button);
  };
  const readFiles = (content: string): string[] =>
    JSON.parse(content).resources.resources.map((resource: { file: string }) => resource.file);
  await saveTo('Your computer', 'Continue');
  await chooseFile({ waitForPage }, file);
  await page.getByText('Project properly saved').waitFor();
  const files = readFiles(readFileSync(file, 'utf8'));
  expect(files.length).toBeGreaterThan(3);
  // The paths are relative to the project's file. What remains after the filter are resources
  // without a file on the disk, so an empty list means that each one was downloaded.
  expect(files.filter((path) => !existsSync(join(dirname(file), path)))).toEqual([]);

  await saveTo('Varnoth Cloud', 'Save');
  // The game was saved elsewhere twice, to the computer and back, and its name has got a "Copy"
  // each time.
  const copies = () =>
    [...services.state.projects.values()].filter(({ name }) => name.endsWith('Copy - Copy'));
  // A project exists in the cloud before its first version is committed, so finding it isn't
  // enough to read the game.
  await expect.poll(() => copies()[0]?.currentVersion).toBeTruthy();
  const [copy] = copies();
  // The URLs have to contain the id of the copy. With the id of the first project, the copy would
  // depend on files that belong to another one.
  const start = `${services.url}/files/project-resources/${copy!.id}/resources/`;
  expect(readFiles(readGame(services, copy!.name)).every((url) => url.startsWith(start))).toBe(true);
});

test('other devices in the network get copies of the pictures, and no access to the cloud', async () => {
  const temporary = mkdtempSync(join(tmpdir(), 'kelvaro-network-'));
  onTestFinished(() => rmSync(temporary, { recursive: true, force: true }));
  // Node's `tmpdir()` follows this variable on Unix. It has to be set before the program starts,
  // because a process gets its environment at the start.
  vi.stubEnv('TMPDIR', temporary);
  const { page } = await openAs(services, people.cleo);
  // This also ends the `KELVARO_DIALOGS` of `beforeAll`. The program started above keeps the
  // environment that it was given.
  vi.unstubAllEnvs();
  await createCloudGame(page, 'Ferry');
  await runPaletteCommand('Launch network preview over WiFi/LAN')(page);
  const findFiles = (end: string) =>
    readdirSync(temporary, { recursive: true, encoding: 'utf8' }).filter((path) => path.endsWith(end));
  // More than three pictures on the disk show that the preview holds copies, and not just links to
  // the cloud.
  await expect.poll(() => findFiles('.png').length).toBeGreaterThan(3);
  const read = (name: string) => readFileSync(join(temporary, findFiles(`preview/${name}`)[0]!), 'utf8');
  expect(read('data.js')).not.toContain('/project-resources/');
  expect(read('options.js')).not.toContain('resourceToken');
});
