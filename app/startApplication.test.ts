/** Platform-specific features, with a shell that records its calls. */
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { parseVarnothArgs } from './commandLine/parseVarnothArgs';
import { startApplication } from './startApplication';
import { createTestProcess, RecordingShell } from './testing/RecordingShell';

/**
 * Each call makes a new folder, so that no test finds the templates or the `userData` of another
 * one.
 */
const makeFolder = () => mkdtempSync(join(tmpdir(), 'kelvaro-application-'));

const start = (platform: string, ...commandLine: string[]) => startIn(makeFolder(), platform, commandLine);

/**
 * The folder has two roles: as the page folder it holds `templates`, and as the root of the
 * shell's `getPath` it holds `userData`. The only template is "blank-2d", so a link to any other
 * name leads nowhere.
 */
async function startIn(folder: string, platform: string, commandLine: string[]) {
  mkdirSync(join(folder, 'templates', 'blank-2d'), { recursive: true });
  writeFileSync(join(folder, 'templates', 'blank-2d', 'blank-2d.json'), '{}');
  const { shell, log, logged } = createTestProcess(new RecordingShell(platform, folder));
  // Once this resolves, the first window exists and waiting links are released. Tests may
  // therefore take `getAll()[0]` without polling.
  await startApplication(shell, log, parseVarnothArgs(commandLine), folder);
  return { shell, logged };
}

test('macOS has a dock, and opens links in the window that is there', async () => {
  const { shell } = await start('darwin');
  expect(shell.calls).toContain('dock menu New window');
  expect(shell.menuItems?.[0]?.label).toBe('Kelvaro');
  const [window] = shell.windows.getAll();
  let isPrevented = false;
  const event = { preventDefault: () => (isPrevented = true) };
  shell.events.emit('open-url', event, 'kelvaro://open?template=blank-2d');
  // This is checked without waiting, because the listener must call `preventDefault` before it
  // waits for anything.
  expect(isPrevented).toBe(true);
  // The link itself is handled in a later microtask, behind the `started` promise, hence the poll.
  await expect.poll(() => window?.calls).toContain('focus');
  // The page has not said yet that it is ready, so the template was kept back. It is now the
  // result of the page's first question.
  expect(await shell.sendFromPage(window!, 'deep-link-renderer-ready')).toBe('blank-2d');
});

test('a link that arrives while the page reloads waits for it', async () => {
  const { shell } = await start('linux');
  const window = shell.windows.getAll()[0]!;
  const openLink = (): void =>
    shell.events.emit('open-url', { preventDefault() {} }, 'kelvaro://open?template=blank-2d');
  const isReady = () => shell.sendFromPage(window, 'deep-link-renderer-ready');
  // Null means that no link was waiting. From here on the page counts as ready, and links are sent
  // to it as events.
  expect(await isReady()).toBeNull();
  // Only a navigation of the main frame to another document takes the readiness away. With
  // `isMainFrame` false, the page stays ready.
  const beginAnew = (isMainFrame: boolean): void =>
    window.pageEvents.emit('did-start-navigation', { url: '', isMainFrame, isSameDocument: false });
  // Frames in the page come and go.
  beginAnew(false);
  openLink();
  await expect.poll(() => window.sent).toContainEqual(['deep-link-open-template', 'blank-2d']);

  beginAnew(true);
  openLink();
  // Each link focuses the window, so the second focus shows that the second link was taken up.
  // Without this wait, the count below would hold even if the event were sent a moment later.
  await expect.poll(() => window.calls.filter((call) => call === 'focus')).toHaveLength(2);
  // This is the event from before the reload. The second template comes as the answer to the next
  // question instead.
  expect(window.sent.filter(([event]) => event === 'deep-link-open-template')).toHaveLength(1);
  expect(await isReady()).toBe('blank-2d');
});

test('an unknown link is logged, and the app starts as without it', async () => {
  const { shell, logged } = await start('linux', 'kelvaro://open?template=unknown');
  expect(logged).toContain('Ignored deep link: kelvaro://open?template=unknown');
  const args = await shell.sendFromPage(shell.windows.getAll()[0]!, 'system.getArguments');
  // `toMatchObject` compares the length of arrays too, so the link may not be left among the
  // positional arguments.
  expect(args).toMatchObject({ _: [] });
  expect(args).not.toHaveProperty('create-from-example');
});

test('Windows has a task list, and registers the links of the app', async () => {
  const { shell } = await start('win32');
  // This needs a packaged app, which the recording shell claims to be, a platform other than
  // macOS, and a start without a command.
  expect(shell.calls).toContain('setAsDefaultProtocolClient kelvaro');
  // The tasks are recorded as JSON, so the quotes belong to the text that is searched.
  expect(shell.calls.find((call) => call.startsWith('jump list'))).toContain('"Open a new Kelvaro window"');
  expect(shell.calls.some((call) => call.startsWith('dock'))).toBe(false);
});

test('a file of Windows has one name in pages, wherever it comes from', async () => {
  const { shell } = await start('win32', 'C:\\games\\a.json');
  const [window] = shell.windows.getAll();
  const path = 'C:/games/a.json';
  // `stringMatching` finds the path anywhere in the argument, so something may precede it. The
  // dialogs below have to return exactly this path.
  expect(await shell.sendFromPage(window!, 'system.getArguments')).toMatchObject({
    _: [expect.stringMatching(path)],
  });
  shell.answers.open = ['C:\\games\\a.json'];
  shell.answers.save = 'C:\\games\\a.json';
  expect(await shell.sendFromPage(window!, 'dialog.showOpenDialog', {})).toEqual([path]);
  expect(await shell.sendFromPage(window!, 'dialog.showSaveDialog', {})).toBe(path);
});

test('closing the primary window makes the oldest one that is left primary; closing the last one ends all', async () => {
  const { shell } = await start('linux');
  // Without data, the arguments are read from the command line. It is empty here, so there is
  // neither a link nor a command, and each launch opens a window.
  const launch = { commandLine: [], workingDirectory: '/', data: null, answer() {} };
  for (let number = 1; number <= 2; number++) shell.events.emit('second-instance', launch);
  await expect.poll(() => shell.windows.getAll()).toHaveLength(3);
  const [first, second, third] = shell.windows.getAll();
  // The first window has no partition of its own. The others are numbered from 1, so the second
  // window gets number 1.
  expect([first, second, third].map((window) => window?.options.partition)).toEqual([
    undefined,
    'persist:varnoth-window-1',
    'persist:varnoth-window-2',
  ]);
  // A link without a template still focuses the primary window, which shows the test which one
  // that is.
  const openLink = (): void => shell.events.emit('open-url', { preventDefault() {} }, 'kelvaro://open');
  first?.close();
  openLink();
  await expect.poll(() => second?.calls).toContain('focus');
  second?.close();
  openLink();
  await expect.poll(() => third?.calls).toContain('focus');
  expect(shell.calls).not.toContain('quit');
  third?.close();
  // `quit` follows only after all features have stopped, which takes a few microtasks.
  await expect.poll(() => shell.calls).toContain('quit');
});

test('a window with unsaved changes closes only when the user says so', async () => {
  const { shell } = await start('linux');
  const [window] = shell.windows.getAll();
  // The answer is the index of the chosen button. As traced below, 2 keeps the window, 0 asks the
  // page to save, and 1 destroys the window at once.
  shell.answers.messageBox = 2;
  window?.pageEvents.emit('will-prevent-unload');
  // The first question is still open at this point, so this must not raise another one.
  window?.pageEvents.emit('will-prevent-unload');
  await expect.poll(() => shell.calls.filter((call) => call.startsWith('message box'))).toHaveLength(1);
  shell.answers.messageBox = 0;
  window?.pageEvents.emit('will-prevent-unload');
  await expect.poll(() => window?.sent).toContainEqual(['save-and-close']);
  // Asking the page to save does not close the window by itself.
  expect(window?.isDestroyed()).toBe(false);
  shell.answers.messageBox = 1;
  window?.pageEvents.emit('will-prevent-unload');
  await expect.poll(() => window?.isDestroyed()).toBe(true);
});

test('the window of a command is hidden, small and off the links; its end spares the other windows', async () => {
  const { shell } = await start(
    'linux',
    'game.json',
    '--run-command',
    'EXPORT',
    'kelvaro://open?template=blank-2d',
  );
  const [window] = shell.windows.getAll();
  expect(window?.options.show).toBe(false);
  expect(window?.calls).not.toContain('maximize');
  expect(shell.calls).not.toContain('setAsDefaultProtocolClient kelvaro');
  // The link on the command line names a template that exists, and is left out all the same
  // because there is a command.
  expect(await shell.sendFromPage(window!, 'system.getArguments')).not.toHaveProperty('create-from-example');
  // The process was started for this command, so its exit code becomes that of the process.
  await shell.sendFromPage(window!, 'app-exit', 3);
  expect(shell.calls).toContain('exit 3');
});

/** A command of another process, which this one takes over. Returns what that process is told, once it is. */
function handOff(shell: RecordingShell, ...commandLine: string[]): { answer?: unknown } {
  // This object is returned empty and filled later, so tests poll it. While it has no `answer`,
  // the other process is still waiting.
  const told: { answer?: unknown } = {};
  const data = { args: parseVarnothArgs(commandLine), deepLinks: [] };
  const answer = (value: unknown) => Object.assign(told, { answer: value });
  shell.events.emit('second-instance', { commandLine: [], workingDirectory: '/', data, answer });
  return told;
}

test('a command that lands in the instance of the user ends its own window only, and its caller learns how', async () => {
  const { shell } = await start('linux');
  // No window has this project open, so each command gets a window of its own: one editor and two
  // commands make three.
  const told = [0, 1].map(() => handOff(shell, '/games/other.json', '--run-command', 'EXPORT'));
  await expect.poll(() => shell.windows.getAll()).toHaveLength(3);
  const [editor, command, closed] = shell.windows.getAll();
  // An error of the page counts for the caller only once somebody listens, so the test must not
  // emit it earlier.
  await expect.poll(() => command?.pageEvents.has('console-message')).toBe(true);
  command?.pageEvents.emit('console-message', { level: 3, text: 'It is broken.' });
  await shell.sendFromPage(command!, 'app-exit', 3);
  // This window closes without `app-exit`, so its command has no result and is answered with exit
  // code 1.
  closed?.close();
  expect(shell.windows.getAll()).toEqual([editor]);
  // The editor of the user is still open, so the end of a command may not end the process.
  expect(shell.calls.filter((call) => /^(exit|quit)/.test(call))).toEqual([]);
  await expect
    .poll(() => told)
    .toMatchObject([
      { answer: { exitCode: 3, errors: '[renderer:error] It is broken.\n' } },
      { answer: { exitCode: 1, errors: expect.stringContaining('was closed') } },
    ]);
});

test('commands for one open project run there one after another, and their results go to their callers', async () => {
  const { shell } = await start('linux');
  const editor = shell.windows.getAll()[0]!;
  // This records the project as open in this window, and later commands for the same path are
  // routed by that.
  await shell.sendFromPage(editor, 'set-window-project-path', '/games/game.json');
  const told = ['A', 'B'].map((name) => handOff(shell, '/games/game.json', '--json', '--run-command', name));
  const getCommands = () => editor.sent.filter(([event]) => event === 'run-cli-command');
  // `entries` gives the pairs [0, 0] and [1, 1]: "A" ends with exit code 0 and "B" with 1.
  for (const [index, exitCode] of [0, 1].entries()) {
    // Both commands were handed over together, yet only one has been sent in the first round. The
    // second follows after `app-exit` of the first.
    await expect.poll(getCommands).toHaveLength(index + 1);
    await shell.sendFromPage(editor, 'cli-write-stdout', `result ${index}`);
    await shell.sendFromPage(editor, 'app-exit', exitCode);
    await expect
      .poll(() => told[index])
      .toEqual({ answer: { exitCode, output: `result ${index}`, errors: '' } });
  }
  expect(shell.windows.getAll()).toEqual([editor]);
});

test('nobody waits for a page that loads again, or has crashed', async () => {
  const { shell } = await start('linux');
  const editor = shell.windows.getAll()[0]!;
  const command = ['/games/game.json', '--run-command', 'EXPORT'];
  for (const end of [
    () =>
      editor.pageEvents.emit('did-start-navigation', { url: '', isMainFrame: true, isSameDocument: false }),
    () => editor.pageEvents.emit('crashed'),
  ]) {
    // The path is set in each round, because the end of the page also ends its claim to the
    // project.
    await shell.sendFromPage(editor, 'set-window-project-path', '/games/game.json');
    // One of them runs and the other waits in line. Both have to be answered.
    const told = [handOff(shell, ...command), handOff(shell, ...command)];
    // This drops the events of the round before, which would satisfy the poll at once. Nothing new
    // is lost, since a launch first waits for `started`.
    editor.sent.length = 0;
    await expect.poll(() => editor.sent.map(([event]) => event)).toContain('run-cli-command');
    end();
    const failure = { answer: { exitCode: 1, errors: expect.stringContaining('loaded again') } };
    await expect.poll(() => told).toMatchObject([failure, failure]);
    // The next one opens a window of its own.
    const windowsCount = shell.windows.getAll().length;
    handOff(shell, ...command);
    await expect.poll(() => shell.windows.getAll()).toHaveLength(windowsCount + 1);
  }
});

test('the editor never opens in the process of a command, which ends with it', async () => {
  const folder = makeFolder();
  // Another command has the project open, in a process that takes over nothing.
  mkdirSync(join(folder, 'userData', 'open-projects'), { recursive: true });
  // The parent process is alive and is not this one, so the project looks open elsewhere. The file
  // must exist before the start, which is why `start` is not used here.
  writeFileSync(join(folder, 'userData', 'open-projects', `${process.ppid}.json`), '["/games/game.json"]');
  const { shell } = await startIn(folder, 'linux', ['/games/game.json', '--run-command', 'EXPORT']);
  // The recording shell answers null, as if nobody had taken over, so the command goes on in this
  // process.
  expect(shell.calls).toContain('passToRunningInstance');
  expect(shell.calls).not.toContain('requestSingleInstanceLock');
  expect(shell.windows.getAll()).toHaveLength(1);
});

test('a command fails unless it has ended by itself', async () => {
  const { shell } = await start('linux', 'game.json', '--run-command', 'EXPORT', '--keep-open');
  const window = shell.windows.getAll()[0]!;
  expect(shell.app.exitCode).toBe(1);
  // With `--keep-open`, the end of the command sets the exit code and leaves the window open.
  await shell.sendFromPage(window, 'app-exit', 0);
  expect(shell.app.exitCode).toBe(0);
  // From now on it is the user's.
  expect(await shell.sendFromPage(window, 'system.getArguments')).not.toHaveProperty('run-command');
  expect(shell.windows.getAll()).toEqual([window]);
});
