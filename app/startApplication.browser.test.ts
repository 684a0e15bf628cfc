/*
 * Runs the whole application and watches it from two sides: through the windows it holds, and
 * through code that runs in their pages. `startAgain` plays a further launch with its own command
 * line, and its result is that launch's exit code. Much of this happens in other processes, so
 * most outcomes are polled for instead of read at once. `open` leaves the application in a shared
 * variable, from which `afterEach` removes it.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ShellWindow } from '@shell/api';
import { afterEach, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { openTestApplication, type TestApplication } from './testing/openTestApplication';

let application: TestApplication;
/**
 * Returns the value of the last expression and waits for it if it is a promise. Code that only
 * stores a promise for later therefore ends in `; 0`, or the test would hang there.
 */
const run = (window: ShellWindow, code: string): Promise<unknown> =>
  window.webContents.executeJavaScript(code);
const open = async (...commandLine: string[]): Promise<ShellWindow> => {
  application = await openTestApplication(...commandLine);
  // The window may appear only after the application has started.
  await expect.poll(() => application.getEditors()).toHaveLength(1);
  return application.getEditors()[0]!;
};
afterEach(() => application.remove());

test('a second instance opens a window in the running app, with its own storage and arguments', async () => {
  const first = await open('first.json');
  await run(first, 'localStorage.text = "first"');
  expect(await application.startAgain('/games/second.json', '--dev-tools=false')).toBe(0);
  await expect.poll(() => application.getEditors()).toHaveLength(2);
  const second = application.getEditors()[1]!;

  // The text that the first window has stored must not show up here.
  expect(await run(second, 'localStorage.text ?? "nothing"')).toBe('nothing');
  const getProject = 'desktopShell.services.system.getArguments()._';
  expect(await run(second, getProject)).toEqual(['/games/second.json']);
  // A relative path is resolved against the working directory of the launch, while the absolute
  // one above stays as it is.
  expect(await run(first, getProject)).toEqual([join(process.cwd(), 'first.json')]);
});

test('a deep link opens no window, but passes its template to the existing one', async () => {
  const editor = await open();
  expect(await application.startAgain('kelvaro://open?template=blank-2d')).toBe(0);
  await expect.poll(() => application.logged).toContain('Deep link: kelvaro://open?template=blank-2d');
  // The page hasn't said yet that it is ready, so the template waits for this call. It is handed
  // over once: the second call gets null.
  expect(await run(editor, 'desktopShell.invoke("deep-link-renderer-ready")')).toBe('blank-2d');
  expect(await run(editor, 'desktopShell.invoke("deep-link-renderer-ready")')).toBeNull();

  // From now on a template arrives as an event, so the listener has to be in place before the next
  // launch.
  await run(
    editor,
    'opened = new Promise((resolve) => desktopShell.on("deep-link-open-template", resolve)); 0',
  );
  // The scheme counts in capitals too.
  await application.startAgain('KELVARO://open?template=blank-2d');
  expect(await run(editor, 'opened')).toBe('blank-2d');
  await application.startAgain('kelvaro://open?template=unknown');
  await expect.poll(() => application.logged).toContain('Ignored deep link: kelvaro://open?template=unknown');
  expect(application.getEditors()).toHaveLength(1);
});

test('an app launched by a deep link opens its template, once', async () => {
  const editor = await open('kelvaro://open?template=blank-2d');
  // At a first launch the template is among the arguments of the page instead of waiting for the
  // ready call.
  const getTemplate = 'desktopShell.services.system.getArguments()["create-from-example"] ?? "none"';
  expect(await run(editor, getTemplate)).toBe('blank-2d');
  expect(await run(editor, 'desktopShell.invoke("deep-link-renderer-ready")')).toBeNull();
  // The ready call has removed the argument, so the template can't be opened a second time from
  // it.
  expect(await run(editor, getTemplate)).toBe('none');
});

test('a command for a project that a window has open runs in that window', async () => {
  const editor = await open();
  const project = join(application.folder, 'game.json');
  // The page names the project it has open, then plays the part of the editor: it keeps the
  // command it receives and ends it with exit code 3.
  await run(
    editor,
    `desktopShell.send('set-window-project-path', ${JSON.stringify(project)});
     command = new Promise((resolve) => desktopShell.on('run-cli-command', (command) => {
       resolve(command);
       desktopShell.send('app-exit', 3);
     })); 0`,
  );
  // Nothing answers the message about the project, so the test waits for the file that records it.
  // The file bears the id of this process, because the application runs inside the test's own.
  await expect
    .poll(() => existsSync(join(application.folder, 'data', 'open-projects', `${process.pid}.json`)))
    .toBe(true);
  // The 3 sent by the page comes back as the exit code of the second launch.
  expect(
    await application.startAgain(project, '--run-command', 'EXPORT', '--cmd-args', 'out', '--json'),
  ).toBe(3);
  // The relative `out` has become an absolute path, based on the directory of the launch.
  expect(await run(editor, 'command')).toMatchObject({
    commandName: 'EXPORT',
    commandArgs: [join(process.cwd(), 'out')],
    fileIdentifier: project,
    commandOptions: { json: true },
  });
  expect(application.getEditors()).toHaveLength(1);
});

test('an editor whose browser has died says so, and comes back', async () => {
  const editor = await open();
  // Chromium marks its helper processes with `--type=`, so what remains is the main process of
  // each browser. The folder of this test in the command line keeps other browsers on the computer
  // out of it.
  const browsers = execFileSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8' })
    .split('\n')
    .filter((line) => line.includes(application.folder) && !line.includes('--type='));
  // Each line begins with the process id, and `parseInt` stops reading after it.
  for (const line of browsers) process.kill(Number.parseInt(line, 10), 'SIGKILL');
  const findBox = () =>
    application.windows.getAll().find(({ webContents }) => webContents.getURL().includes('//dialog.'));
  const answer = `[...document.querySelectorAll('button')].find((b) => b.textContent.trim() === 'Reopen').click()`;
  // Until the box exists this yields undefined, which fails the expectation and makes the poll try
  // again.
  await expect
    .poll(() => findBox() && run(findBox()!, 'document.body.innerText'))
    .toContain('stopped working');
  // The box closes before it has answered.
  run(findBox()!, answer).catch(() => {});
  // The editor that comes back is a new window; the old one is destroyed.
  await expect.poll(() => application.getEditors().filter((window) => window !== editor)).toHaveLength(1);
  expect(editor.isDestroyed()).toBe(true);
});

test('previews play without a bridge, and close with their editor window, which frees its ports', async () => {
  const editor = await open();
  // A launch without arguments opens a second editor. Its preview serves as the counterpart that
  // must survive when the first editor closes.
  const other = await application.startAgain().then(async () => {
    await expect.poll(() => application.getEditors()).toHaveLength(2);
    return application.getEditors()[1]!;
  });
  const game = join(application.folder, 'game');
  mkdirSync(game, { recursive: true });
  writeFileSync(join(game, 'index.html'), '<title>Game</title>');
  const request = {
    previewBrowserWindowOptions: { width: 320, height: 240, useContentSize: true, title: 'Preview of Game' },
    previewGameIndexHtmlPath: `file://${game}/index.html`,
    alwaysOnTop: true,
    hideMenuBar: false,
    numberOfWindows: 2,
  };
  // The title comes from the page, not from the window options, so a preview counts only once its
  // page has loaded.
  const getPreviews = () => application.windows.getAll().filter((window) => window.getTitle() === 'Game');
  await run(editor, `desktopShell.invoke('preview-open', ${JSON.stringify(request)})`);
  await run(
    other,
    `desktopShell.invoke('preview-open', ${JSON.stringify({ ...request, numberOfWindows: 1 })})`,
  );
  // Two belong to `editor` and one to `other`.
  await expect.poll(getPreviews).toHaveLength(3);
  expect(await run(getPreviews()[0]!, 'typeof desktopShell')).toBe('undefined');

  // Listens before the preview is closed, or the event could be missed.
  await run(
    editor,
    'previewClosed = new Promise((resolve) => desktopShell.on("preview-window-closed", resolve)); 0',
  );
  await run(editor, `desktopShell.invoke('preview-close', { windowId: ${getPreviews()[0]!.id} })`);
  await run(editor, 'previewClosed');
  expect(getPreviews()).toHaveLength(2);

  const startDebugger = `new Promise((resolve) => {
    desktopShell.on('debugger-start-server-done', resolve);
    desktopShell.send('debugger-start-server');
  })`;
  const { address } = (await run(editor, startDebugger)) as { address: { port: number; token: string } };
  const connect = () =>
    new Promise((resolve) => {
      const socket = new WebSocket(`ws://127.0.0.1:${address.port}/?token=${address.token}`);
      socket.on('open', () => resolve('open'));
      socket.on('error', () => resolve('refused'));
    });
  expect(await connect()).toBe('open');
  // Of the two previews left, one belongs to this editor and goes with it, and the one of `other`
  // stays.
  editor.close();
  await expect.poll(getPreviews).toHaveLength(1);
  // Another program may have taken the port already, and refuses the token.
  await expect.poll(connect).toBe('refused');
});

test('an editor page writes a whole export in one request', async () => {
  const editor = await open();
  const target = join(application.folder, 'export');
  const source = join(application.folder, 'picture.png');
  writeFileSync(source, 'picture');
  // The operations are numbered from 0: clearing the folder is 0, the texts are 1 to 300, the
  // picture is 301 and the missing source is 302. Only the last one fails, and it is reported in
  // the result without rejecting the request or undoing the others.
  const failures = await run(
    editor,
    `{
      const target = ${JSON.stringify(target)};
      const operations = [{ type: 'clearFolder', path: target }];
      for (let i = 0; i < 300; i++) operations.push({ type: 'write', path: target + '/code/' + i + '.js', content: 'code ' + i });
      operations.push({ type: 'copy', source: ${JSON.stringify(source)}, destination: target + '/assets/picture.png' });
      operations.push({ type: 'copy', source: target + '/missing', destination: target + '/other' });
      desktopShell.services.fs.promises.apply(operations).then((failures) => failures.map(({ index, error }) => [index, error.code]));
    }`,
  );
  expect(failures).toEqual([[302, 'ENOENT']]);
  const { files, texts } = (await run(
    editor,
    `desktopShell.services.fs.survey({ folders: [${JSON.stringify(target)}], texts: [${JSON.stringify(`${target}/code/7.js`)}] })`,
  )) as { files: { path: string }[]; texts: Record<string, string> };
  // The 300 texts and the picture; the failed copy has left no file.
  expect(files).toHaveLength(301);
  expect(texts).toEqual({ [`${target}/code/7.js`]: 'code 7' });
});
