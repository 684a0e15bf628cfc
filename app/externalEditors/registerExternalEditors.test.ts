/*
 * Runs the handlers of registerExternalEditors on a recording shell, from an editor page's request
 * to the response it gets. Each test starts with a new process, an empty map of windows and an
 * editor page. A load request stays pending until its window closes, so the tests first act as
 * that window's page, then close it, and only then await the answer.
 */
import type { ShellWindow } from '@shell/api';
import { beforeEach, expect, test } from 'vitest';
import type { ExternalEditorInput, ExternalEditorOutput } from '../channels';
import { createTestProcess, type RecordingWindow } from '../testing/RecordingShell';
import { registerExternalEditors } from './registerExternalEditors';

const input: ExternalEditorInput = { name: 'Hero', resources: [] };
const output = (name: string): ExternalEditorOutput => ({
  resources: [],
  baseNameForNewResources: name,
  externalEditorData: null,
});

let main: ReturnType<typeof createTestProcess>;
let editorPage: RecordingWindow;
let openWindows: Map<ShellWindow, ShellWindow>;

beforeEach(() => {
  main = createTestProcess();
  openWindows = new Map();
  registerExternalEditors(main, () => false, openWindows);
  editorPage = main.shell.windows.create({ width: 1001, height: 701 });
});

const open = (channel: string) => {
  const answer = main.shell.sendFromPage(editorPage, channel, input);
  // The handler creates its window before it waits for anything, so the newest window belongs to
  // this request.
  const window = main.shell.windows.getAll().at(-1)!;
  const send = (...message: [string, ...unknown[]]) => main.shell.sendFromPage(window, ...message);
  return { answer, window, send };
};

test('what was saved last comes back when the window closes', async () => {
  const { answer, window, send } = open('tessel-load');
  // 1001 × 0.7 is 700.7 and 701 × 0.9 is 630.9: both are rounded down.
  expect(window.options).toMatchObject({ parent: editorPage, modal: true, width: 700, height: 630 });
  expect(window.url).toContain('/external/tessel/');

  expect(window.sent).toEqual([]);
  await send('external-editor-ready');
  expect(window.sent).toEqual([['open-external-editor-input', input]]);
  await send('save-external-editor-output', output('first'));
  await send('save-external-editor-output', output('second'));
  window.close();
  expect(await answer).toEqual(output('second'));
});

test('windows that are open at the same time are kept apart', async () => {
  const sound = open('chirp-load');
  const dialogue = open('parley-load');
  await sound.send('save-external-editor-output', output('sound'));
  // The editor page has no entry of its own among the open editors, so its output is dropped and
  // the dialogue still answers null.
  await main.shell.sendFromPage(editorPage, 'save-external-editor-output', output('stranger'));
  dialogue.window.close();
  sound.window.close();
  expect(await dialogue.answer).toBeNull();
  expect(await sound.answer).toEqual(output('sound'));
});

test('changes are asked about before the window closes', async () => {
  const { answer, window, send } = open('tessel-load');
  expect(openWindows.get(editorPage)).toBe(window);
  main.shell.answers.messageBox = 0;
  window.pageEvents.emit('will-prevent-unload');
  // An emitted event doesn't wait for asynchronous listeners, so the message has to be polled for.
  await expect.poll(() => window.sent).toEqual([['save-and-close']]);
  await send('save-external-editor-output', output('drawing'));
  window.close();
  expect(await answer).toEqual(output('drawing'));
  // The entry is deleted before the answer resolves, so the map is already empty here.
  expect(openWindows.size).toBe(0);
});

test('links open in the browser, and never start a program', () => {
  const { window } = open('tessel-load');
  expect(window.navigateFromPage('https://example.com/')).toBe(false);
  expect(window.openFromPage({ url: 'file:///bin/sh', frameName: '', features: '' })).toBeNull();
  expect(main.shell.calls).toEqual(['openExternal https://example.com/']);
});
