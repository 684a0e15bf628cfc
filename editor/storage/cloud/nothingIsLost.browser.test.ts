/** Whatever goes wrong, the newest work is in the cloud or on this computer, and the user is told where. */
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { type LocalServices, startServices } from '../../../services/startServices';
import {
  addPicture,
  addScene,
  answer,
  chooseTemplate,
  createCloudGame,
  logInFromPalette,
  openCloudGame,
  readGame,
  readScenes,
  save,
  shareComputer,
} from './testing/cloudPeople';

let services: LocalServices;
beforeAll(async () => {
  services = await startServices();
});
afterAll(() => services.close());
const sitDownAs = shareComputer(() => services);

/** The message of an earlier save can still be there: ask the services, too. */
const isSaved = (page: Page): Promise<void> => page.getByText('Project properly saved').waitFor();
/** Browsers ask again by themselves. */
const always = <Fault>(fault: Fault): Fault[] => Array.from({ length: 9 }, () => fault);
const isKept = 'Until then, your changes are kept on this computer.';

test('a save that fails at any request keeps the changes, and the next one brings them', async () => {
  const { page } = await sitDownAs(people.ada);
  await createCloudGame(page, 'Storm');
  const failures: [Parameters<LocalServices['failNext']>, string][] = [
    [
      ['project POST /project/:id/action/create-presigned-urls', ...always('connection ends' as const)],
      'verify your internet connection',
    ],
    [['files upload version', ...always('connection ends' as const)], 'verify your internet connection'],
    [['project GET /project/:id', ...always('connection ends' as const)], 'verify your internet connection'],
    [
      ['project POST /project/:id/action/commit', ...always('connection ends' as const)],
      'verify your internet connection',
    ],
    [
      ['project POST /project/:id/action/commit', new Refusal(403)],
      "You don't have permissions to save this project.",
    ],
    [['project POST /project/:id/action/commit', new Refusal(401)], 'You are no longer logged in.'],
  ];
  for (const [index, [fault, text]] of failures.entries()) {
    const scene = `Lost${index}`;
    await addScene(page, scene);
    services.failNext(...fault);
    await save(page);
    const message = page.getByRole('dialog').getByText(text);
    await message.waitFor();
    expect(await message.textContent()).toContain(isKept);
    await answer(page, 'OK');
    services.workAgain();
    expect(readScenes(services, 'Storm')).not.toContain(scene);
  }
  await save(page);
  await isSaved(page);
  await expect.poll(() => readScenes(services, 'Storm')).toContain('Lost5');

  // The version was committed, but nobody heard of it. The editor doesn't take it for somebody else's.
  await addScene(page, 'Unheard');
  services.failNext('project POST /project/:id/action/commit', ...always('answer is lost' as const));
  await save(page);
  await answer(page, 'OK');
  services.workAgain();
  await addScene(page, 'Next');
  await save(page);
  await isSaved(page);
  await expect.poll(() => readScenes(services, 'Storm')).toEqual(expect.arrayContaining(['Unheard', 'Next']));

  // The access to the files has expired.
  services.state.fileTokens.clear();
  await addScene(page, 'Expired');
  await save(page);
  await isSaved(page);
  await expect.poll(() => readScenes(services, 'Storm')).toContain('Expired');
});

/** The upload of the picture fails, and is tried again with the next save. */
async function addLostPicture(page: Page): Promise<void> {
  services.failNext('files upload resource', ...always('connection ends' as const));
  await addPicture(page, 'Logo');
  await answer(page, 'Ignore and continue');
  await page.getByRole('button', { name: 'Apply', exact: true }).last().click();
  services.workAgain();
}

/** Whether this computer has kept a scene that isn't in the cloud. */
const hasKept = (page: Page, scene: string): Promise<boolean> =>
  page.evaluate(async (scene) => {
    const [name, store] = ['varnoth-cloud-project-autosave', 'cloud-project-autosaves'];
    // To open it would create it.
    if (!(await indexedDB.databases()).some((database) => database.name === name)) return false;
    const finish = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve) => {
        request.onsuccess = () => resolve(request.result);
      });
    const database = await finish(indexedDB.open(name));
    const autosaves = await finish<{ project: Blob }[]>(
      database.transaction(store).objectStore(store).getAll(),
    );
    database.close();
    const projects = await Promise.all(autosaves.map(({ project }) => project.text()));
    return projects.some((project) => project.includes(scene));
  }, scene);

test.each([
  ['version', 'Night'],
  ['resource', 'Dusk'],
] as const)('the changes are offered again after a kill during the upload of a %s', async (file, game) => {
  const computer = await sitDownAs(people.ben);
  const before = computer.page;
  await createCloudGame(before, game);
  if (file === 'resource') await addLostPicture(before);
  await addScene(before, 'Killed');
  services.failNext(`files upload ${file}`, 'no answer');
  const upload = before.waitForRequest(
    (request) => request.method() === 'POST' && request.url().includes(`/${file}s/`),
  );
  await save(before);
  await before.getByText('Saving...').waitFor();
  await upload;
  await expect.poll(() => hasKept(before, 'Killed')).toBe(true);
  computer.program.kill('SIGKILL');
  await computer.restart();
  // The request may not have arrived.
  services.workAgain();

  const { page } = computer;
  await logInFromPalette(page, people.ben);
  await openCloudGame(page, game);
  await page.getByText('This project has an auto-saved version').waitFor();
  await answer(page, 'Kelvaro auto-save');
  await page.waitForSelector('#toolbar-preview-button');
  await save(page);
  await isSaved(page);
  await expect.poll(() => readScenes(services, game)).toContain('Killed');
  expect(readGame(services, game)).not.toContain('"blob:');
});

test('an unreadable save is replaced by the newest one that can be read', async () => {
  const { page } = await sitDownAs(people.cleo);
  await createCloudGame(page, 'Wreck');
  await addScene(page, 'Readable');
  await save(page);
  await isSaved(page);
  await addScene(page, 'Damaged');
  await save(page);
  const project = () => [...services.state.projects.values()].find(({ name }) => name === 'Wreck')!;
  await expect.poll(() => project().versions.length).toBe(3);
  const file = services.state.projectFiles.get(`/${project().id}/versions/${project().currentVersion}.zip`)!;
  file.content = file.content.subarray(0, 1000);

  await runPaletteCommand('Close project')(page);
  await openCloudGame(page, 'Wreck');
  await page.getByText('A functioning save has been found!').waitFor();
  await answer(page, 'Accept');
  await page.locator('#opened-version-chip').waitFor();
  await save(page);
  await answer(page, 'Save as main version');
  await page.locator('#opened-version-chip').waitFor({ state: 'detached' });
  expect(readScenes(services, 'Wreck')).toContain('Readable');
  expect(readScenes(services, 'Wreck')).not.toContain('Damaged');
});

test('a project that finds no place in the cloud stays where it was', async () => {
  const { page } = await sitDownAs(people.dan);
  for (let index = 0; index < 9; index++)
    services.state.projects.set(`full-${index}`, {
      id: `full-${index}`,
      name: `Old ${index}`,
      lastModifiedAt: new Date().toISOString(),
      ownerId: people.dan.id,
      versions: [],
      collaborators: [],
    });
  services.failNext('project POST /project', new Refusal(403, 'project-creation/too-many-projects'));
  await chooseTemplate(page);
  await page.click('#create-project-button');
  await page.getByText("You've reached the limit of cloud projects you can have.").waitFor();
  await answer(page, 'OK');
  await answer(page, 'Cancel');
  await createCloudGame(page, 'Last');
  await addScene(page, 'Changed');
  await page.keyboard.press('Control+Shift+S');
  await page.getByText('Maximum of 10 cloud projects reached').waitFor();
  expect(await page.getByRole('dialog').getByRole('button', { name: 'Varnoth Cloud' }).isDisabled()).toBe(
    true,
  );
  await answer(page, 'Cancel');
  await save(page);
  await isSaved(page);
  await expect.poll(() => readScenes(services, 'Last')).toContain('Changed');
});
