import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ShellWindow, WindowOptions } from '../api';
import { openTestShell, type TestShell } from '../testing/openTestShell';
import type { ChromiumPage } from './ChromiumPage';

let shell: TestShell;
const run = (window: ShellWindow, code: string): Promise<unknown> =>
  window.webContents.executeJavaScript(code);

beforeAll(async () => {
  shell = await openTestShell();
  shell.writePage('page.html', '<body><input>');
  shell.channels.provide('dialog', {
    ask: ({ window }, message: string) =>
      shell.dialog.showMessageBox(window, { message, buttons: ['Yes', 'Cancel', 'No'] }),
    open: ({ window }, options: object) => shell.dialog.showOpenDialog(window, options),
    save: ({ window }, options: object) => shell.dialog.showSaveDialog(window, options),
  });
  shell.channels.provide('clipboard', {
    read: () => shell.clipboard.readText(),
    write: (_event, text: string) => shell.clipboard.writeText(text),
  });
});
afterAll(() => shell.remove());

const openEditor = () =>
  shell.show('page.html', { bridge: { channels: [], services: ['dialog', 'clipboard'] } });

/** Reads something from the page of a dialog, once all of it is there: a busy browser shows the beginning first. */
const read = (dialog: ShellWindow, code: string): Promise<unknown> =>
  run(dialog, `document.readyState === 'complete' ? ${code} : null`).catch(() => null);

/** The dialog that has opened beside the editor, once it shows its buttons. */
async function findDialog(editor: ShellWindow): Promise<ShellWindow> {
  const find = () => shell.windows.getAll().find((window) => window !== editor);
  await expect
    .poll(() => find() && read(find()!, 'document.querySelectorAll("button").length'))
    .toBeGreaterThan(0);
  return find()!;
}
const press = (dialog: ShellWindow, label: string) =>
  run(dialog, `[...document.querySelectorAll('button')].find((b) => b.textContent === '${label}').click()`);
const openFolder = async (dialog: ShellWindow, label: string) => {
  await run(
    dialog,
    `[...document.querySelectorAll('li')].find((li) => li.textContent.includes('${label}'))
      .dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))`,
  );
  await expect.poll(() => read(dialog, 'document.querySelector("nav").textContent')).toContain(label);
};

test('a page blocks until its message box is answered, or closed', async () => {
  const editor = await openEditor();
  const answer = run(editor, 'desktopShell.services.dialog.ask("Save <b>changes</b>?")');
  const box = await findDialog(editor);
  expect(await run(box, 'document.querySelector("h1").textContent')).toBe('Save <b>changes</b>?');
  await press(box, 'No');
  expect(await answer).toBe(2);

  const second = run(editor, 'desktopShell.services.dialog.ask("Again?")');
  (await findDialog(editor)).close();
  expect(await second).toBe(1);
  editor.destroy();
});

test('what a page asks for opens over the pop-out that the user works in, and blocks all its windows', async () => {
  const editor = await openEditor();
  editor.setBounds({ x: 0, y: 0, width: 500, height: 400 });
  editor.webContents.setWindowOpenHandler(() => ({ action: 'allow' }));
  const opened = new Promise<ShellWindow>(
    (resolve) => void editor.webContents.on('did-create-window', resolve),
  );
  await run(editor, `window.open('', 'Tab', 'left=300,top=200,width=500,height=400'); 0`);
  const popOut = await opened;
  popOut.focus();
  await expect.poll(() => popOut.isFocused()).toBe(true);

  const answer = run(editor, 'desktopShell.services.dialog.promises.open({})');
  const find = () => shell.windows.getAll().find((window) => window !== editor && window !== popOut);
  await expect.poll(() => find()?.getBounds().x).toBe(300);
  const isBlocked = () =>
    Promise.all(
      [editor, popOut].map((window) => run(window, `!!document.querySelector('dialog[closedby=none]')`)),
    );
  await expect.poll(isBlocked).toEqual([true, true]);
  find()!.close();
  expect(await answer).toEqual([]);
  await expect.poll(isBlocked).toEqual([false, false]);
  editor.destroy();
});

test('files are chosen where the system has no chooser of its own', async () => {
  const folder = join(shell.folder, 'projects');
  mkdirSync(join(folder, 'platformer'), { recursive: true });
  for (const name of ['game.json', 'notes.txt']) writeFileSync(join(folder, 'platformer', name), '{}');
  const filters = [{ name: 'Project', extensions: ['json'] }];
  const editor = await openEditor();
  const takesInput = () => run(editor, 'document.querySelector("dialog:modal") === null');

  const opened = run(
    editor,
    `desktopShell.services.dialog.promises.open(${JSON.stringify({ defaultPath: folder, filters })})`,
  );
  const chooser = await findDialog(editor);
  await expect.poll(takesInput).toBe(false);
  await openFolder(chooser, 'platformer');
  expect(
    await run(chooser, '[...document.querySelectorAll(".name")].map((name) => name.textContent)'),
  ).toEqual(['game.json']);
  await run(chooser, 'document.querySelector("input[type=radio]").click()');
  await press(chooser, 'Open');
  expect(await opened).toEqual([join(folder, 'platformer', 'game.json')]);
  await expect.poll(takesInput).toBe(true);

  const saved = run(
    editor,
    `desktopShell.services.dialog.save(${JSON.stringify({ defaultPath: join(folder, 'platformer', 'game'), filters })})`,
  );
  const saver = await findDialog(editor);
  await press(saver, 'Save');
  await expect.poll(() => read(saver, 'document.body.textContent')).toContain('game.json exists');
  await press(saver, 'Replace');
  expect(await saved).toBe(join(folder, 'platformer', 'game.json'));
  editor.destroy();
});

test('the clipboard is read and written while the page is blocked', async () => {
  const editor = await openEditor();
  await run(editor, 'desktopShell.services.clipboard.write("Grüße 🎮"); 0');
  expect(await run(editor, 'desktopShell.services.clipboard.read()')).toBe('Grüße 🎮');
  editor.destroy();
});

test("the menu's shortcuts work in every window but those without a menu, and leave text fields alone", async () => {
  const chosen: string[] = [];
  const item = (accelerator: string) => ({ accelerator, click: () => void chosen.push(accelerator) });
  const window = await shell.show('page.html');
  const other = await shell.show('page.html');
  other.removeMenu();
  shell.menu.setApplicationMenu([{ submenu: [item('CmdOrCtrl+S'), item('CmdOrCtrl+A'), item('F5')] }]);
  const type = (target: ShellWindow, element: string, keyCode: number, ctrlKey: boolean) =>
    run(
      target,
      `!document.querySelector('${element}').dispatchEvent(new KeyboardEvent('keydown', { keyCode: ${keyCode}, ctrlKey: ${ctrlKey}, bubbles: true, cancelable: true }))`,
    );
  await expect.poll(() => type(window, 'body', 83, true)).toBe(true);
  expect(await type(window, 'body', 65, true)).toBe(true);
  expect(await type(window, 'input', 65, true)).toBe(false);
  expect(await type(window, 'input', 116, false)).toBe(true);
  expect(await type(other, 'body', 65, true)).toBe(false);
  // A browser would open a tab.
  expect(await type(other, 'body', 84, true)).toBe(true);

  // These keys came from scripts, as a game's would. Only real keys reach the menu.
  const { page } = await (window.webContents as ChromiumPage).connected;
  for (const [windowsVirtualKeyCode, modifiers] of [
    [116, 0],
    [83, 2],
    [65, 2],
  ])
    await page.send(
      'Input.dispatchKeyEvent' as never,
      { type: 'rawKeyDown', windowsVirtualKeyCode, modifiers } as never,
    );
  await expect.poll(() => chosen).toEqual(['F5', 'CmdOrCtrl+S', 'CmdOrCtrl+A']);
  shell.menu.setApplicationMenu(null);
  window.destroy();
  other.destroy();
});

test('windows take the position, size and title that they are given, and report them', async () => {
  const window = await shell.show('page.html', { x: 40, y: 30, width: 640, height: 480 });
  await expect.poll(() => window.getBounds()).toEqual({ x: 40, y: 30, width: 640, height: 480 });
  expect(window.getTitle()).toBe('A page');
  window.setTitle('Demo');
  await expect.poll(() => run(window, 'document.title')).toBe('Demo');
  window.setBounds({ width: 700 });
  await expect.poll(() => window.getBounds()).toMatchObject({ x: 40, width: 700, height: 480 });
  window.setFullScreen(true);
  await expect.poll(() => run(window, 'innerWidth === screen.width')).toBe(true);
  expect(window.isFullScreen()).toBe(true);
  window.destroy();
});

test('a window whose loading was stopped while it waited for its first page shows that page', async () => {
  const window = shell.windows.create();
  const webContents = window.webContents as ChromiumPage;
  const { page } = await webContents.connected;
  await expect.poll(() => webContents.isFirstUrlAwaited).toBe(true);
  await page.send('Page.stopLoading' as 'Page.enable', {});
  await expect.poll(() => webContents.isFirstUrlAwaited).toBe(false);
  await webContents.loadURL(shell.protocol.getPageUrl('/page.html'));
  expect(await run(window, 'document.title')).toBe('A page');
  window.destroy();
});

test("the app's pages may ask before they close though nobody has clicked there, and other pages may not", async () => {
  shell.writePage(
    'used.html',
    '<script>setInterval(() => console.log(navigator.userActivation.hasBeenActive), 20)</script>',
  );
  const seen = async (options: WindowOptions) => {
    const window = shell.windows.create(options);
    const texts: string[] = [];
    window.webContents.on('console-message', ({ text }) => void texts.push(text));
    await window.webContents.loadURL(shell.protocol.getPageUrl('/used.html'));
    texts.length = 0;
    await expect.poll(() => texts.length).toBeGreaterThan(5);
    window.destroy();
    return texts.at(-1);
  };
  expect(await seen({ bridge: { channels: [], services: [] } })).toBe('true');
  expect(await seen({})).toBe('false');
});

test('what a page writes to its console arrives with its level', async () => {
  const messages: { level: number; text: string }[] = [];
  const window = shell.windows.create();
  window.webContents.on('console-message', (message) => void messages.push(message));
  await window.webContents.loadURL(shell.protocol.getPageUrl('/page.html'));
  await run(
    window,
    'console.debug("a"); console.log("b", 1, { c: 2 }); console.warn("d"); setTimeout(() => { throw new Error("e") }); 0',
  );
  await expect
    .poll(() => messages.map(({ level, text }) => `${level} ${text.split('\n')[0]}`))
    .toEqual(['0 a', '1 b 1 Object', '2 d', '3 Error: e']);
  window.destroy();
});

test('a page that logs objects all the time does not fill the memory', async () => {
  const window = await shell.show('page.html');
  await run(window, 'logged = []; 0');
  const { page } = await (window.webContents as ChromiumPage).connected;
  const countLiving = async () => {
    await run(
      window,
      `for (let i = 0; i < 3000; i++) {
        const item = { i };
        logged.push(new WeakRef(item));
        console.log(item);
      }`,
    );
    await page.send('HeapProfiler.collectGarbage' as never, {} as never);
    return run(window, 'logged.filter((item) => item.deref()).length / logged.length');
  };
  // The browser itself keeps the last thousand messages.
  await expect.poll(countLiving, { interval: 300, timeout: 10_000 }).toBeLessThan(0.5);
  window.destroy();
});

test('opening developer tools is reported, whoever opened them', async () => {
  const window = await shell.show('page.html');
  const opened = new Promise<void>((resolve) => void window.webContents.on('devtools-opened', resolve));
  window.webContents.openDevTools();
  await opened;
  expect(shell.windows.getAll()).toEqual([window]);
  window.destroy();
});

test('a killed browser closes its windows, and the next window starts another', async () => {
  const window = await shell.show('page.html', { partition: 'killed' });
  const closed = new Promise<void>((resolve) => void window.on('closed', resolve));
  process.kill(await window.webContents.getProcessId(), 'SIGKILL');
  await closed;
  expect(window.isDestroyed()).toBe(true);
  const next = await shell.show('page.html', { partition: 'killed' });
  expect(await run(next, 'document.title')).toBe('A page');
  next.destroy();
});
