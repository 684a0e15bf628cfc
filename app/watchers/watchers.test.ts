import { appendFileSync, mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type FSWatcher, watch } from 'chokidar';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTestProcess, type RecordingWindow } from '../testing/RecordingShell';
import { LocalVNRTDevelopmentWatcher } from './LocalVNRTDevelopmentWatcher';
import { registerWatchers } from './registerWatchers';

vi.mock('chokidar', { spy: true });

let root: string;
let folder: string;

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'watched-'));
  // Its own name is one that is ignored inside a project.
  folder = join(root, '.github-games');
  mkdirSync(join(folder, 'assets'), { recursive: true });
  writeFileSync(join(folder, 'assets/old.png'), 'old');
});
afterEach(() => {
  vi.useRealTimers();
  rmSync(root, { recursive: true });
});

test('a page is notified of each file that changes, until it unsubscribes', async () => {
  const main = createTestProcess();
  registerWatchers(main);
  const window = main.shell.windows.create();
  const subscription = await main.shell.sendFromPage(
    window,
    'local-filesystem-watcher-setup',
    folder,
    JSON.stringify({ ignore: ['\\game.json'] }),
  );
  expect(subscription).toBe('1');

  for (const ignored of ['.gitignore', 'game.json', '.kelvaro-partial-1'])
    writeFileSync(join(folder, ignored), '');
  mkdirSync(join(folder, 'node_modules'));
  writeFileSync(join(folder, 'node_modules/package.json'), '');
  rmSync(join(folder, 'assets/old.png'));
  for (const part of ['new ', 'picture']) appendFileSync(join(folder, 'assets/new.png'), part);

  // On a busy machine, a write can be reported after the file seemed complete: the page debounces these.
  const changed = (page = window) => [...new Set(page.sent.map(([, path]) => path))].sort();
  const expected = [join(folder, 'assets/new.png'), join(folder, 'assets/old.png')];
  await expect.poll(() => changed()).toEqual(expected);

  await main.shell.sendFromPage(window, 'local-filesystem-watcher-disable', subscription);
  // A page that still watches shows when the next change has been reported.
  const other = main.shell.windows.create();
  await main.shell.sendFromPage(other, 'local-filesystem-watcher-setup', folder, '{"ignore":[]}');
  writeFileSync(join(folder, 'late.png'), '');
  await expect.poll(() => changed(other)).toContain(join(folder, 'late.png'));
  other.close();
  expect(changed()).toEqual(expected);
  await main.shell.sendFromPage(window, 'local-filesystem-watcher-disable', subscription);
  expect(main.logged.at(-1)).toBe('No watcher subscription to disable.');
});

test('links in a project are not followed, though its folder may be one', async () => {
  const main = createTestProcess();
  registerWatchers(main);
  const window = main.shell.windows.create();
  const [outside, linked] = [join(root, 'outside'), join(root, 'linked')];
  mkdirSync(outside);
  symlinkSync(outside, join(folder, 'link'), 'junction');
  symlinkSync(folder, linked, 'junction');
  await main.shell.sendFromPage(window, 'local-filesystem-watcher-setup', linked, '{"ignore":[]}');

  writeFileSync(join(outside, 'foreign.png'), 'foreign');
  for (const [index, name] of ['first.png', 'second.png'].entries()) {
    writeFileSync(join(folder, name), 'own');
    await expect.poll(() => window.sent[index]?.[1]).toBe(join(linked, name));
  }
  window.close();
});

test.each([
  ['closing a window', (window: RecordingWindow) => window.close()],
  [
    'loading its page anew',
    ({ pageEvents }: RecordingWindow) =>
      pageEvents.emit('did-start-navigation', { url: '', isMainFrame: true, isSameDocument: false }),
  ],
])('%s stops its watchers, including one that is still starting', async (_what, leave) => {
  const main = createTestProcess();
  registerWatchers(main);
  const [window, other] = [main.shell.windows.create(), main.shell.windows.create()];
  const setup = () =>
    main.shell.sendFromPage(window, 'local-filesystem-watcher-setup', folder, '{"ignore":[]}');
  const first = await setup();
  const second = setup();
  leave(window);
  for (const subscription of [first, await second])
    await main.shell.sendFromPage(other, 'local-filesystem-watcher-disable', subscription);
  expect(main.logged).toEqual(Array(2).fill('No watcher subscription to disable.'));
});

test('a burst of changes in the game runtime is reported once', async () => {
  const { log, logged } = createTestProcess();
  const onRuntimeUpdated = vi.fn();
  const watcher = new LocalVNRTDevelopmentWatcher(folder, log, onRuntimeUpdated);
  watcher.setup();
  watcher.setup();
  expect(logged).toEqual(['VNRT changes watcher already set up - skipping.']);
  await expect.poll(() => logged.at(-1)).toMatch(/^Watchers for VNRT changes installed in /);

  writeFileSync(join(folder, 'vnrt.js'), 'code');
  await expect.poll(() => onRuntimeUpdated).toHaveBeenCalled();

  // The burst is simulated: how many events real files cause, and when, depends on the load of the machine.
  onRuntimeUpdated.mockClear();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const files: FSWatcher = vi.mocked(watch).mock.results.at(-1)?.value;
  for (let file = 0; file < 10; file++) {
    files.emit('all', 'add', join(folder, `${file}.js`));
    vi.advanceTimersByTime(99);
  }
  expect(onRuntimeUpdated).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(onRuntimeUpdated).toHaveBeenCalledOnce();
  await watcher.close();
});
