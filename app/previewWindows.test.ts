/*
 * Drives the preview windows through a recording shell: the tests send messages as if from an
 * editor's page, then look at which windows exist and what was called on them. Editors are created
 * first, so slicing them off the list of windows leaves the previews, in the order of opening.
 * Requests share one base and change just what a test is about.
 */
import { expect, test } from 'vitest';
import type { PreviewRequest } from './channels';
import { registerPreviewWindows } from './previewWindows';
import { createTestProcess, RecordingShell } from './testing/RecordingShell';

const request: PreviewRequest = {
  previewBrowserWindowOptions: { width: 640, height: 480 },
  previewGameIndexHtmlPath: 'file:///tmp/preview/index.html',
  alwaysOnTop: false,
  hideMenuBar: false,
  numberOfWindows: 1,
};
/**
 * A creator panel that never takes a game, so the requests open windows.
 */
const noPanel = { isWaitingForPreview: () => false, showInlinePreview: () => false };

test('several previews are in the quarters of the screen, one where the system likes', async () => {
  const main = createTestProcess(new RecordingShell('win32'));
  const { shell } = main;
  registerPreviewWindows(main, noPanel);
  const editor = shell.windows.create({ partition: 'persist:varnoth-window-1' });
  await shell.sendFromPage(editor, 'preview-open', request);
  await shell.sendFromPage(editor, 'preview-open', { ...request, numberOfWindows: 4, alwaysOnTop: true });

  const [single, ...quarters] = shell.windows.getAll().slice(1);
  expect(single?.options).toMatchObject({ parent: null, partition: 'persist:varnoth-window-1' });
  expect(single?.options).not.toHaveProperty('x');
  // The places imply a work area of 1920 by 1040 that begins at 0, 0: the fourth window, index 3,
  // has column 1 and row 1, hence 960 and 520. On Linux each y would be 40 more for the title bar,
  // so this test fixes the platform.
  expect(quarters.map(({ options }) => [options.x, options.y, options.parent === editor])).toEqual([
    [0, 0, true],
    [960, 0, true],
    [0, 520, true],
    [960, 520, true],
  ]);
});

test('several previews of a large game are all seen, with its aspect ratio', async () => {
  const main = createTestProcess();
  const { shell } = main;
  registerPreviewWindows(main, noPanel);
  const previewBrowserWindowOptions = { width: 1920, height: 1080 };
  await shell.sendFromPage(shell.windows.create(), 'preview-open', {
    ...request,
    previewBrowserWindowOptions,
    numberOfWindows: 2,
  });
  const { width = 0, height = 0 } = shell.windows.getAll().at(-1)!.options;
  // In a work area of 1920 by 1040, a quarter less the frame is 956 by 480. The scale is the
  // smaller of 956 / 1920 and 480 / 1080, so the height decides, and the window is about 853 by
  // 480.
  expect(height).toBeLessThan(520);
  expect(width / height).toBeCloseTo(16 / 9, 2);
});

test('a window that closes before its previews open gets none', async () => {
  const main = createTestProcess();
  registerPreviewWindows(main, noPanel);
  const editor = main.shell.windows.create();
  // Two windows, because only then is the work area of the screen awaited. The request is not
  // awaited here, so that the editor closes while it is under way.
  const opened = main.shell.sendFromPage(editor, 'preview-open', { ...request, numberOfWindows: 2 });
  editor.close();
  await opened;
  expect(main.shell.windows.getAll()).toEqual([]);
});

test('previews are closed all together, or those of one editor window', async () => {
  const main = createTestProcess();
  const { shell } = main;
  registerPreviewWindows(main, noPanel);
  const editors = [shell.windows.create(), shell.windows.create()];
  const openAndClose = async (...options: unknown[]) => {
    for (const editor of editors) await shell.sendFromPage(editor, 'preview-open', request);
    // A page that asks before it closes.
    for (const preview of shell.windows.getAll().slice(editors.length)) preview.close = () => {};
    await shell.sendFromPage(editors[0]!, 'preview-close-all', ...options);
    return shell.windows.getAll().length - editors.length;
  };
  // Of two previews, that of the other editor stays. The next round adds two more and closes all
  // three.
  expect(await openAndClose({ ofThisWindow: true })).toBe(1);
  expect(await openAndClose()).toBe(0);
});

test('developer tools that were opened in one preview open in the next', async () => {
  const main = createTestProcess();
  const { shell } = main;
  registerPreviewWindows(main, noPanel);
  const editor = shell.windows.create();
  const open = async () => {
    await shell.sendFromPage(editor, 'preview-open', request);
    return shell.windows.getAll().at(-1)!;
  };
  const first = await open();
  expect(first.calls).not.toContain('openDevTools');
  first.webContents.openDevTools();
  const second = await open();
  expect(second.calls).toContain('openDevTools');
  second.close();
  // Tools that go away with their window say nothing about the user's wish, so this event must
  // leave the setting on.
  second.pageEvents.emit('devtools-closed');
  expect((await open()).calls).toContain('openDevTools');
  // This window is still open, so here the tools themselves were closed, and the next preview goes
  // without them.
  first.pageEvents.emit('devtools-closed');
  expect((await open()).calls).not.toContain('openDevTools');
});

test('links of a game open outside when they are web URLs, and a panel that waits for a game gets it', async () => {
  const main = createTestProcess();
  const { shell } = main;
  let isWaiting = false;
  registerPreviewWindows(main, {
    isWaitingForPreview: () => isWaiting,
    showInlinePreview: () => isWaiting,
  });
  const editor = shell.windows.create();
  await shell.sendFromPage(editor, 'preview-open', request);
  const preview = shell.windows.getAll()[1]!;
  // The page gets no window from the program for any of these; just the web URL is passed on to
  // the system.
  for (const url of ['https://example.test', 'file:///etc/passwd', 'calculator:'])
    expect(preview.openFromPage({ url, frameName: '', features: '' })).toBeNull();
  expect(shell.calls).toEqual(['openExternal https://example.test']);

  // While the panel waits, preparing opens nothing and opening shows the game inline, so the
  // editor and the first preview stay the only windows.
  isWaiting = true;
  await shell.sendFromPage(editor, 'preview-prepare', request);
  await shell.sendFromPage(editor, 'preview-open', request);
  expect(shell.windows.getAll()).toHaveLength(2);
});

test('windows that open while the game is written show it then, or close when there is none', async () => {
  const main = createTestProcess();
  const { shell } = main;
  registerPreviewWindows(main, noPanel);
  const editor = shell.windows.create();
  const send = (channel: string) => shell.sendFromPage(editor, channel, { ...request, numberOfWindows: 2 });
  const getPreviews = () => shell.windows.getAll().slice(1);
  const prepare = async () => {
    const opened = getPreviews().length;
    await send('preview-prepare');
    // The listener returns before the windows exist, so their number is polled.
    await expect.poll(() => getPreviews().length).toBe(opened + 2);
    return getPreviews().slice(opened);
  };

  const [first, second] = await prepare();
  expect(first!.url).toBe('');
  // The user has seen enough.
  second!.close();
  // Opening takes the prepared windows instead of making new ones, and passes over the one that
  // was closed.
  await send('preview-open');
  expect(getPreviews()).toEqual([first]);
  expect(first!.url).toBe(request.previewGameIndexHtmlPath);

  await prepare();
  // Destroys the two windows that are still empty. The first one left the prepared list when it
  // got its game, so it stays.
  await send('preview-cancel');
  await expect.poll(getPreviews).toEqual([first]);
  // Nothing is prepared any more, so this opens two new windows beside the first.
  await send('preview-open');
  expect(getPreviews()).toHaveLength(3);
});
