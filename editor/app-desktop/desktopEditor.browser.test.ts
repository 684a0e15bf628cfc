/** End-to-end tests of the whole app. */
import { once } from 'node:events';
import { existsSync, mkdtempSync, readFileSync, rmSync, utimesSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { playExportedGame } from '@editor/export/testing/playExportedGame';
import { type WatchedNetwork, watchNetwork } from '@foundation/testing/watchNetwork';
import { storeLate } from '@shell/testing/storeLate';
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { getPanel } from '../../app/creatorPanel/testing/usePanel';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { openRestartable, rememberStorage, shareProgram } from './testing/shareProgram';
import { waitForShortcuts } from './testing/visitEditors';

/**
 * The home folder of the program in all tests of this file. What a test stores here is still there
 * after a restart.
 */
let home: string;
let network: WatchedNetwork;
// Without services, nothing is sent to anybody.
const expectSilence = () => expect(network.getOutsideHosts()).toEqual([]);

beforeAll(async () => {
  home = mkdtempSync(join(tmpdir(), 'kelvaro-person-'));
  network = await watchNetwork(home);
});
// Checked after each test, and once more at the end when the watch has been closed.
afterEach(expectSilence);
afterAll(() => {
  vi.unstubAllEnvs();
  network.close();
  expectSilence();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

/**
 * Waits for a template card before handing out the program, so that what is remembered as its
 * start is a page that has finished loading.
 */
const openHome = shareProgram(async () => {
  const program = await openRestartable(() => openDesktopEditor(home));
  await program.page.waitForSelector('#start-template-cloud-hopper');
  return Object.assign(program, {
    // The storage is remembered when this is called, and put back when the returned function is.
    // That function first closes the other pages, such as previews, then deletes the projects that
    // they show, and loads the editor's page again last, when no old project is left to find.
    async rememberStart() {
      const loadAgain = await rememberStorage(program);
      return async () => {
        for (const page of program.getPages()) if (page !== program.page) await page.close();
        rmSync(join(home, 'Documents'), { recursive: true, force: true });
        await loadAgain();
      };
    },
  });
});
/**
 * Set at the beginning of each test. The helpers below act on whatever it holds at the time of the
 * call.
 */
let editor: Awaited<ReturnType<typeof openHome>>;

/**
 * Only the file takes the name: "Moon" gives Documents/Kelvaro projects/My project/Moon.json.
 */
const getProjectFile = (name: string): string =>
  join(home, 'Documents', 'Kelvaro projects', 'My project', `${name}.json`);
/**
 * Reads the disk at each call, so it shows what was saved, not what the editor holds in memory.
 */
const readProject = (name: string) => JSON.parse(readFileSync(getProjectFile(name), 'utf8'));
const readSceneNames = (name: string): string[] =>
  readProject(name).layouts.map((scene: { name: string }) => scene.name);

/**
 * Needs the start page to be showing, and returns when the project is open.
 */
async function createGame(name: string): Promise<void> {
  const { page } = editor;
  await page.click('#start-template-cloud-hopper');
  await page.getByLabel('Project name').fill(name);
  await page.click('#create-project-button');
  await page.waitForSelector('#toolbar-preview-button');
}

/**
 * The page exists before its game does, so the canvas is awaited too.
 */
const openPreview = async () => {
  await editor.page.click('#toolbar-preview-button');
  const preview = await editor.waitForPage((page) => page.url().startsWith('http://play-'));
  await preview.waitForFunction('window.vnrt && document.querySelector("canvas")');
  return preview;
};

/**
 * Accepts the proposed name with Enter and doesn't save. The tests that call it rely on the
 * unsaved change.
 */
async function addScene(): Promise<void> {
  const { page } = editor;
  await page.click('#main-toolbar-project-manager-button');
  await page.click('#add-new-scene-button');
  await page.getByLabel('New name').press('Enter');
  await page.click('#project-manager-drawer-close');
}

/**
 * A preview may be in front, and a Control+S pressed before the shortcuts work would be lost. Once
 * the message shows, the file can be read.
 */
async function saveProject(): Promise<void> {
  await editor.page.bringToFront();
  await waitForShortcuts(editor.page);
  await editor.page.keyboard.press('Control+S');
  await editor.page.getByText('Project properly saved').waitFor();
}

test('the buttons of cards line up, however long their texts are', async () => {
  editor = await openHome();
  const card = editor.page.locator('#start-template-cloud-hopper');
  const tops = await card.evaluate((element) => {
    element.lastElementChild!.append('A long text. '.repeat(20));
    const topOf = (part: Element) => part.getBoundingClientRect().top;
    const cell = element.parentElement!;
    // Cells that begin at the same height as that of the lengthened card are its row, so the check
    // holds for any number of columns.
    const row = [...cell.parentElement!.children].filter((other) => topOf(other) === topOf(cell));
    return row.map((other) => topOf(other.lastElementChild!));
  });
  // With one cell in the row, the next check would pass without comparing anything.
  expect(tops.length).toBeGreaterThan(1);
  expect(new Set(tops).size).toBe(1);
});

test('the keyboard is enough for all of it', async () => {
  editor = await openHome();
  const { page } = editor;
  const { keyboard } = page;
  // Tab is pressed before the first look, so an element that already has the focus is passed over.
  // After 40 presses the test fails with the id instead of running into a timeout.
  const tabTo = async (id: string) => {
    for (let presses = 0; presses < 40; presses++) {
      await keyboard.press('Tab');
      if (await page.evaluate((id) => document.activeElement?.id === id, id)) return keyboard.press('Enter');
    }
    throw new Error(`The Tab key leads nowhere near #${id}.`);
  };
  await page.waitForSelector('#start-template-cloud-hopper');
  await tabTo('start-template-cloud-hopper');
  // The label alone isn't enough: the field must have the focus as well, since the typing that
  // follows goes wherever the focus is.
  const waitForField = (label: string) => page.getByLabel(label).and(page.locator(':focus')).waitFor();
  await waitForField('Project name');
  // What is typed replaces the name that was proposed.
  await keyboard.type('Moon');
  await keyboard.press('Enter');
  await page.waitForSelector('#toolbar-preview-button');

  await waitForShortcuts(page);
  await keyboard.press('Control+Alt+E');
  // The drawer focuses its search field.
  await page.waitForFunction(() => document.activeElement?.matches('input'));
  await tabTo('add-new-scene-button');
  await waitForField('New name');
  await keyboard.type('Cave');
  await keyboard.press('Enter');
  await keyboard.press('Escape');
  await page.locator('#project-manager-drawer-close').waitFor({ state: 'hidden' });
  await keyboard.press('F4');
  const preview = await editor.waitForPage((page) => page.url().startsWith('http://play-'));
  await preview.waitForFunction('window.vnrt && document.querySelector("canvas")');
  await saveProject();
  expect(readSceneNames('Moon')).toContain('Cave');
});

test('what was not saved before the app was killed can be recovered', async () => {
  editor = await openHome();
  await createGame('Moon');
  // The base of two checks: the project file still has this many scenes once the autosave exists,
  // and one more after the recovery.
  const sceneCount = readSceneNames('Moon').length;
  await addScene();
  await openPreview();
  const autoSave = `${getProjectFile('Moon')}.autosave`;
  // Nothing in the page is awaited for the autosave, so the test looks for the file until it is
  // there.
  await expect.poll(() => existsSync(autoSave)).toBe(true);
  expect(readSceneNames('Moon')).toHaveLength(sceneCount);
  // Listening starts before the kill, or an exit that comes quickly would be missed.
  const ended = once(editor.program, 'exit');
  // A process can't catch this signal, so it gets no chance to save or to ask.
  editor.program.kill('SIGKILL');
  await ended;

  // An autosave counts when it is more than five seconds newer.
  const later = Date.now() / 1000 + 10;
  // utimes counts in seconds, hence the division. Ten seconds ahead of now is more than five after
  // the last save, however recently that was.
  utimesSync(autoSave, later, later);
  await editor.restart();
  await editor.page.getByText('This project has an auto-saved version').waitFor();
  await editor.page.getByRole('button', { name: 'auto-save' }).click();
  await editor.page.waitForSelector('#toolbar-preview-button');
  await saveProject();
  expect(readSceneNames('Moon')).toHaveLength(sceneCount + 1);
});

test('closing the window with unsaved changes asks first', async () => {
  editor = await openHome();
  await createGame('Moon');
  await addScene();
  // In headless mode the shell answers immediately: the program ends.
  const question = editor.page.waitForEvent('dialog');
  // Without runBeforeUnload, close would skip the question that is tested here.
  void editor.page.close({ runBeforeUnload: true });
  expect((await question).type()).toBe('beforeunload');
  await editor.restart();
});

test('creates a game, previews it, changes it, finds it again after a restart, and exports it', async () => {
  editor = await openHome();
  await createGame('Moon');
  expect(readProject('Moon').properties.name).toBe('Moon');
  // The path is relative to the project, so the picture is expected beside it and not in the
  // template's folder.
  expect(readProject('Moon').resources.resources[0].file).toMatch(/^assets\/.+\.png$/);

  const sceneCount = readSceneNames('Moon').length;
  const preview = await openPreview();
  await addScene();
  await editor.page.click('#toolbar-preview-button');
  // The running game hot-reloads the changes, and no other window opens.
  await preview.waitForFunction(`vnrt.getDebuggerClient().game.data.layouts.length === ${sceneCount + 1}`);
  // The editor and the one preview: the second click on the button has reused the running game.
  expect(editor.getPages()).toHaveLength(2);

  await editor.page.setViewportSize({ width: 1366, height: 768 });
  await editor.page.getByRole('tab').first().click();
  const preferences = editor.page.getByRole('button', { name: 'Preferences' });
  await preferences.waitFor();
  await saveProject();
  // saveProject returns while its message is on the screen, so this looks whether the message lies
  // over the button. elementFromPoint gives the topmost element at the button's middle: for a
  // button at x 100 that is 80 wide, at 140. If that element isn't within the button, something
  // covers it.
  const isCovered = await preferences.evaluate((button) => {
    const { x, y, width, height } = button.getBoundingClientRect();
    return !button.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  });
  expect(isCovered).toBe(false);
  expect(readSceneNames('Moon')).toHaveLength(sceneCount + 1);

  await editor.restart();
  await editor.page.waitForSelector('#toolbar-preview-button');
  await editor.page.click('#main-toolbar-project-manager-button');
  await editor.page.getByText(readSceneNames('Moon').at(-1)!).first().waitFor();
  await editor.page.click('#project-manager-drawer-close');

  // Nothing asks anybody before the user has chosen an AI provider.
  await editor.page.click('#project-game-chat');
  const panel = getPanel(editor.page);
  await panel.getByRole('button', { name: 'Use an API key' }).waitFor();
  await panel.getByRole('button', { name: 'Close chat' }).click();
  await editor.page.locator('iframe[src*="/creator/"]').waitFor({ state: 'detached' });

  await editor.page.getByRole('button', { name: 'Share' }).click();
  for (const card of ['browser', 'external-websites']) await editor.page.click(`#publish-${card}`);
  const dialog = editor.page.locator('#export-dialog');
  const site = join(home, 'site');
  await dialog.getByRole('textbox').fill(site);
  await dialog.locator('[id^=launch-export-]').click();
  await editor.page.getByText(`The game is in ${site}`).waitFor();
  // The browser of players isn't the program's. The tests below start no other one.
  vi.unstubAllEnvs();
  await playExportedGame(site);
});

test('what was just stored is kept when the user closes the last window', async () => {
  editor = await openHome();
  // The page waits only once, and may have been loaded again.
  await editor.restart();
  const { page, program } = editor;
  await page.waitForSelector('#start-template-cloud-hopper');
  await storeLate(home, () => page.evaluate(() => localStorage.setItem('last', 'kept')));
  const ended = once(program, 'exit');
  // The timer lets evaluate return before the window closes. Otherwise the call could fail along
  // with its page.
  await page.evaluate(() => void setTimeout(() => window.close()));
  await ended;
  await editor.restart();
  // The new process has nothing but the home folder to read from, so the value must have reached
  // the disk.
  expect(await editor.page.evaluate(() => localStorage.getItem('last'))).toBe('kept');
});

test('closing the last window ends the app, with the games that it plays', async () => {
  editor = await openHome();
  await createGame('Moon');
  await openPreview();
  const ended = once(editor.program, 'exit');
  await editor.page.close();
  // The first value is the exit code. It would be null if a signal had ended the process.
  expect((await ended)[0]).toBe(0);
  // Closing waits until no process is left.
});
