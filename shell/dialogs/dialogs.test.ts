/*
 * Tests the dialogs without a screen. Most drive takeStep with the query that a page would submit
 * and look at the page or the choice it returns, on real files in a temporary folder. Others check
 * the command lines of the system's choosers with a fake runner, and ShellDialogs with fake
 * windows and a fake protocol. The tests share the temporary folder and change it, so their order
 * matters.
 */
import { existsSync, mkdirSync, mkdtempSync, symlinkSync, writeFileSync } from 'node:fs';
import { readdir, stat } from 'node:fs/promises';
import { homedir, tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { expect, test, vi } from 'vitest';
import type { Protocol, ShellWindow, Windows } from '../api';
import { type ChooserOptions, completeName, getStart, takeStep } from './fileChooser';
import { listFolder } from './listFolder';
import { getCancelId } from './messageBox';
import { ShellDialogs } from './ShellDialogs';
import { chooseWithSystem, getChooserCommands } from './systemChooser';

// With "spy", the real functions keep running until a test overrides them.
vi.mock('node:fs/promises', { spy: true });
vi.mock('node:timers/promises', { spy: true });

/**
 * The first test expects "scenes" as the only folder in here, so it has to run before the one that
 * creates "Games".
 */
const folder = mkdtempSync(join(tmpdir(), 'kelvaro-chooser-'));
mkdirSync(join(folder, 'scenes'));
for (const name of ['b.json', 'A.JSON', 'notes.txt', '.hidden.json']) writeFileSync(join(folder, name), '');
const filters = [{ name: 'Project', extensions: ['json'] }];
/**
 * Each call computes the start anew, as nothing is kept between steps except what the query
 * carries.
 */
const step = async (chooser: ChooserOptions, query: Record<string, string> = {}) =>
  takeStep(chooser, await getStart(chooser.options.defaultPath), new URLSearchParams(query));
const getPage = async (step: ReturnType<typeof takeStep>) => {
  const result = await step;
  // A choice is turned into text as well, so that a test expecting a page fails with the choice in
  // its message.
  return 'page' in result ? result.page.body.text : JSON.stringify(result);
};

test('a folder shows its folders first, then the files that fit', async () => {
  const page = await getPage(step({ kind: 'open', options: { defaultPath: folder, filters } }));
  expect([...page.matchAll(/class="name">([^<]+)</g)].map(([, name]) => name)).toEqual([
    'scenes',
    'A.JSON',
    'b.json',
  ]);
});

test('a proposed folder whose disk does not answer keeps no chooser from being shown', async () => {
  const { stat: ask } = await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises');
  const { setTimeout: wait } =
    await vi.importActual<typeof import('node:timers/promises')>('node:timers/promises');
  // Time limits pass twenty times faster, so the test needn't wait for them in full.
  vi.mocked(delay).mockImplementation((time = 0, value) => wait(time / 20, value));
  const disk = mkdtempSync(join(tmpdir(), 'kelvaro-disks-'));
  const silent = join(disk, 'silent');
  symlinkSync(folder, silent);
  // A promise that never settles stands for the disk that doesn't answer; other paths get the real
  // stat.
  vi.mocked(stat).mockImplementation((path) => (path === silent ? new Promise(() => {}) : ask(path)));
  const start = getStart(join(silent, 'b.json'));
  const page = getPage(step({ kind: 'open', options: { defaultPath: disk } }));
  // The folder is given up for the home folder, but the proposed name survives.
  expect(await start).toEqual({ folder: homedir(), name: 'b.json' });
  // The silent folder is still listed, and as a folder that can be opened.
  expect(await page).toContain(`data-link="?folder=${encodeURIComponent(silent)}"`);

  // Each further click would take another thread.
  vi.mocked(readdir)
    .mockClear()
    .mockReturnValue(new Promise(() => {}));
  // The second call comes while the first is still waiting, and must not start another read.
  for (const _click of [1, 2]) void listFolder(silent);
  expect(readdir).toHaveBeenCalledOnce();
  // Later tests use the disk too, so the overrides must not outlive this test.
  for (const mocked of [stat, readdir, delay]) vi.mocked(mocked).mockReset();
});

test('a chosen folder is opened, and a typed path leads to where it says', async () => {
  const chooser: ChooserOptions = { kind: 'open', options: { defaultPath: folder, filters } };
  const scenes = join(folder, 'scenes');
  expect(await getPage(step(chooser, { action: 'choose', path: scenes }))).toContain(
    'nothing here to choose',
  );
  expect(await getPage(step(chooser, { action: 'choose', go: 'scenes' }))).toContain(
    'nothing here to choose',
  );
  // Typed paths are relative to the folder shown: from "scenes", "../c.json" means a missing file
  // beside "scenes", while "../b.json" below exists and is chosen.
  expect(await getPage(step(chooser, { folder: scenes, action: 'choose', go: '../c.json' }))).toContain(
    'There is no',
  );
  expect(await step(chooser, { folder: scenes, action: 'choose', go: '../b.json' })).toEqual({
    chosen: [join(folder, 'b.json')],
  });
});

test('a new folder is made, and can be chosen', async () => {
  const chooser: ChooserOptions = {
    kind: 'open',
    options: { defaultPath: folder, properties: ['openDirectory'] },
  };
  await step(chooser, { folder, action: 'createNow', newFolder: 'Games' });
  expect(existsSync(join(folder, 'Games'))).toBe(true);
  // The same request again meets the folder that the first one made, and the failure is shown in
  // the page instead of being thrown.
  expect(await getPage(step(chooser, { folder, action: 'createNow', newFolder: 'Games' }))).toContain(
    'could not be created',
  );
  // No path is selected here, so the choice is the shown folder itself.
  expect(await step(chooser, { folder: join(folder, 'Games'), action: 'choose' })).toEqual({
    chosen: [join(folder, 'Games')],
  });
});

test('a name to save under is completed, and an existing file only replaced on request', async () => {
  const chooser: ChooserOptions = { kind: 'save', options: { defaultPath: join(folder, 'new'), filters } };
  // The query has no name, so the proposed "new" from the default path is used and completed.
  expect(await step(chooser, { action: 'choose' })).toEqual({ chosen: [join(folder, 'new.json')] });
  expect(await getPage(step(chooser, { action: 'choose', name: ' ' }))).toContain('Enter a name.');
  // The name is completed before the check for an existing file: "b" collides with "b.json".
  expect(await getPage(step(chooser, { action: 'choose', name: 'b' }))).toContain('b.json exists already');
  expect(await step(chooser, { action: 'replace', name: 'b.json' })).toEqual({
    chosen: [join(folder, 'b.json')],
  });
  expect(await step(chooser, { action: 'cancel' })).toEqual({ chosen: [] });
  // "v1.2" has the extension "2", which doesn't fit, so ".json" is added to the whole name.
  // "a.JSON" fits because case is ignored.
  expect(['Star', 'v1.2', 'a.JSON'].map((name) => completeName(name, filters))).toEqual([
    'Star.json',
    'v1.2.json',
    'a.JSON',
  ]);
});

test('closing a message box gives the safe answer', () => {
  const ask = (buttons: string[], cancelId?: number) => getCancelId({ message: '', buttons, cancelId });
  // Without a cancelId, "Cancel" and "No" are found by their labels. Neither "A" nor "B" is
  // recognised, which gives 0, and an explicit cancelId of 1 wins.
  expect([ask([]), ask(['OK', 'Cancel']), ask(['Yes', 'No']), ask(['A', 'B']), ask(['A', 'B'], 1)]).toEqual([
    0, 1, 1, 0, 1,
  ]);
});

test("the system's choosers are tried in order, each with its own arguments", async () => {
  const chooser: ChooserOptions = {
    kind: 'open',
    options: { title: 'Open', defaultPath: folder, filters, properties: ['multiSelections'] },
  };
  const start = { folder, name: '' };
  const [zenity, kdialog] = getChooserCommands('linux', chooser, start);
  // The pattern is listed in both cases, so that files such as "A.JSON" are offered too.
  expect(zenity).toContain('--file-filter=Project | *.json *.JSON');
  expect(kdialog).toEqual([
    'kdialog',
    '--title',
    'Open',
    '--multiple',
    '--separate-output',
    '--getopenfilename',
    folder,
    'Project (*.json *.JSON)',
  ]);
  const [apple] = getChooserCommands('darwin', { ...chooser, options: { title: '"; beep; "' } }, start);
  // The title must be an argument of its own and not part of the script, where its quotes could
  // end a string and run the rest as code.
  expect(apple?.[2]).not.toContain('beep');
  expect(apple).toContain('"; beep; "');
  const [powerShell] = getChooserCommands('win32', chooser, { folder: 'C:/games', name: '' });
  // The command is Base64 of UTF-16LE text, and inside it the options are Base64 of JSON, so two
  // layers have to be unpacked. The folder comes out with backslashes.
  const script = Buffer.from(powerShell!.at(-1)!, 'base64').toString('utf16le');
  const [, data = ''] = /FromBase64String\('(.*)'\)/.exec(script) ?? [];
  expect(JSON.parse(Buffer.from(data, 'base64').toString())).toMatchObject({ folder: 'C:\\games' });

  const missing = Object.assign(new Error('none'), { code: 'ENOENT' });
  const choose = (answers: Record<string, { code: number; output: string }>) =>
    chooseWithSystem(getChooserCommands('linux', chooser, start), async ([program]) => {
      const answer = answers[program];
      // A program without an answer fails with ENOENT, as starting one that isn't installed does.
      if (!answer) throw missing;
      return answer;
    });
  expect(await choose({ kdialog: { code: 0, output: '/a\n/b\n' } })).toEqual(['/a', '/b']);
  // Exit code 1 from zenity is the user's cancelling, so kdialog must not be asked as well. With
  // 255, in the next case, zenity itself failed and kdialog takes over.
  expect(await choose({ zenity: { code: 1, output: '' }, kdialog: { code: 0, output: '/a' } })).toEqual([]);
  expect(await choose({ zenity: { code: 255, output: '' }, kdialog: { code: 0, output: '/a' } })).toEqual([
    '/a',
  ]);
  // Null means that no chooser worked, unlike the empty list of a cancelled one; ShellDialogs then
  // shows its own window.
  expect(await choose({})).toBeNull();
  const chooseWithPowerShell = (code: number) =>
    chooseWithSystem([powerShell!], async () => ({ code, output: '' }));
  // For PowerShell, code 1 is a failure and not a cancelled dialog, which is code 0 without
  // output.
  expect([await chooseWithPowerShell(0), await chooseWithPowerShell(1)]).toEqual([[], null]);
});

/** Shows dialogs in windows that do nothing. */
function makeDialogs(create: () => object, handle: Protocol['handle'] = () => {}) {
  // The fake getSchemeUrl returns its second argument unchanged, so the URL that a window loads is
  // the bare secret.
  return new ShellDialogs(
    { applicationName: 'Game', platform: 'linux', means: 'windows', log: () => {} },
    { create } as unknown as Windows,
    { handle, getSchemeUrl: (_scheme: string, rest: string) => rest } as unknown as Protocol,
  );
}

test('a window that closes after the last step loads no other page, which could keep it open', async () => {
  // Both are filled in by the fakes: the handler when ShellDialogs is constructed, the secret when
  // its window loads a URL.
  let answer!: Parameters<Protocol['handle']>[1];
  let secret = '';
  const loadURL = async (url: string) => {
    secret = url;
  };
  const dialogs = makeDialogs(
    () => ({ removeMenu() {}, on() {}, destroy() {}, webContents: { loadURL } }),
    (_scheme, handler) => {
      answer = handler;
    },
  );
  const chosen = dialogs.showOpenDialog(null, { defaultPath: folder });
  // The window is created only after the start folder has been looked up, hence the polling.
  await expect.poll(() => secret).not.toBe('');
  const getStatus = async (go: string) => {
    const query = new URLSearchParams({ folder, action: 'choose', go });
    return (await answer(`${secret}?${query}`, { method: 'GET', referrer: '' })).status;
  };
  // The missing file gives a page with a problem (200) and leaves the dialog open. The existing
  // one ends it, and 204 tells the window to stay on its page.
  expect([await getStatus('wrong.json'), await getStatus('b.json')]).toEqual([200, 204]);
  expect(await chosen).toEqual([join(folder, 'b.json')]);
});

test('a window has one chooser at a time, however often it is asked for', async () => {
  const opened: (() => void)[] = [];
  const create = () => ({
    removeMenu: () => {},
    // ShellDialogs registers one handler per window, for "closed", so the length of this list is
    // the number of windows created.
    on: (_event: string, close: () => void) => opened.push(close),
    webContents: { loadURL: async () => {} },
  });
  const dialogs = makeDialogs(create);
  const parent = { getBackgroundColor: () => '#000000' } as ShellWindow;
  const first = dialogs.showOpenDialog(parent, {});
  // The first chooser is still open for this parent, so the second call is answered at once as
  // cancelled.
  expect(await dialogs.showOpenDialog(parent, {})).toEqual([]);
  await expect.poll(() => opened).toHaveLength(1);
  opened[0]!();
  // The parent is released after the result has arrived, so a third call made before this line
  // finishes could still be turned away.
  await first;
  void dialogs.showOpenDialog(parent, {});
  await expect.poll(() => opened).toHaveLength(2);
});
