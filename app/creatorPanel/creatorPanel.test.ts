import { beforeEach, expect, test, vi } from 'vitest';
import { guardTexts } from '../aiProviders/guardTexts';
import { ProviderError } from '../aiProviders/ProviderError';
import type { ProviderConnection } from '../aiProviders/Providers';
import { createTestProcess, type RecordingView, type RecordingWindow } from '../testing/RecordingShell';
import type { Games, StoredProject } from './games/Games';
import type { PanelServices } from './Panel';
import type { PanelInfo } from './PanelPage';
import { clipToPanel, getPanelBounds } from './panelBounds';
import { registerCreatorPanel } from './registerCreatorPanel';

test.each([
  [664, 'linux', 325, 36],
  [1000, 'linux', 326, 36],
  [1280, 'win32', 397, 36],
  [2000, 'darwin', 465, 0],
])('a window of %i pixels has room for the panel on %s', (width, platform, panel, y) => {
  expect(getPanelBounds({ width, height: 700 }, platform)).toEqual({
    ...{ x: width - panel, y, width: panel, height: 700 - y },
  });
});

test('a preview stays inside of the panel, whatever its page says', () => {
  const panel = { x: 900, y: 36, width: 400, height: 600 };
  expect(clipToPanel({ x: 10, y: -5, w: 9999, h: 200.4 }, panel)).toEqual({
    ...{ x: 910, y: 36, width: 390, height: 200 },
  });
  for (const box of [null, 'all', { x: '1', y: Number.NaN, w: {}, h: -1 }])
    expect(clipToPanel(box, panel)).toEqual({ x: 900, y: 36, width: 0, height: 0 });
});

const makeProject = (name: string) =>
  ({
    properties: { name },
    objects: [{ name: 'Hero', type: 'Sprite' }],
    layouts: [{ name: 'Level', objects: [{ name: 'Title', type: 'TextObject::Text' }] }],
  }) as StoredProject;
const account: ProviderConnection = { provider: 'api', key: 'secret', models: ['a'], model: 'a' };

let main: ReturnType<typeof createTestProcess>;
let editor: RecordingWindow;
let open: { project: StoredProject | null; file: string | null; hasUnsavedChanges?: boolean };
let connected: ProviderConnection | null;
const respond = vi.fn<Games['respond']>();
const createProject = vi.fn<Games['createProject']>();
const propose = vi.fn<Games['propose']>();
const saveRevision = vi.fn<Games['saveRevision']>();
let panel: ReturnType<typeof registerCreatorPanel>;

beforeEach(() => {
  main = createTestProcess();
  editor = main.shell.windows.create();
  main.mainWindows.add(editor);
  open = { project: null, file: null };
  connected = account;
  respond.mockReset().mockResolvedValue({ answer: 'Done.' });
  createProject.mockReset();
  // The editor's page answers at once.
  editor.webContents.executeJavaScript = async () => ({ width: 1280, height: 700 });
  const { send } = editor.webContents;
  editor.webContents.send = (channel, ...args) => {
    send(channel, ...args);
    if (channel !== 'kelvaro-chat-request') return;
    const project = open.project && new TextEncoder().encode(JSON.stringify(open.project));
    void main.shell.sendFromPage(editor, 'kelvaro-chat-snapshot', args[0], { ...open, project });
  };
  const services = {
    templates: '/templates',
    guard: guardTexts(main),
    providers: {
      services: { custom: { title: 'Other' } },
      canRemember: false,
      getState: () => (connected ? 'connected' : 'not connected'),
      getAccount: () => connected,
      describe: (connection: ProviderConnection | null) =>
        connection && { provider: connection.provider, models: connection.models },
      signedIn: async () => true,
      connect: (_choice: unknown, signal: AbortSignal) =>
        new Promise((_resolve, reject) => {
          signal.addEventListener('abort', () => reject(new Error('Stopped')));
        }),
    },
    games: {
      layout: () => null,
      canEdit: async () => true,
      preview: ({ name }: { name: string }) => ({ name, src: '' }),
      respond,
      createProject,
      propose,
      saveRevision,
      summarize: ({ title }: { title: string }) => ({ title }),
      apply: (output: StoredProject) => ({ output, notes: [], art: [] }),
    },
  };
  panel = registerCreatorPanel(main, services as unknown as PanelServices);
});

const toggle = async (): Promise<RecordingView> => {
  const toggled = main.shell.sendFromPage(editor, 'ai-create-game');
  await vi.waitFor(() => expect(editor.views.at(-1)?.isDestroyed()).toBe(false));
  editor.views.at(-1)!.events.emit('did-finish-load');
  await toggled;
  return editor.views.at(-1)!;
};
const ask = (view: RecordingView, action: string, data?: unknown) =>
  main.shell.sendFromView(view, action, data);
const sentTo = (channel: string) =>
  editor.sent.filter(([name]) => name === channel).map(([, value]) => value);

test('the panel opens beside the editor and closes again, and its conversation returns with the project', async () => {
  open = { project: makeProject('Frog'), file: '/frog.json' };
  const view = await toggle();
  expect(view.getBounds()).toEqual({ x: 883, y: 36, width: 397, height: 664 });
  expect(view.hasFocus).toBe(true);
  respond.mockImplementation(async (conversation) => {
    conversation.history.push({ user: 'Hello', reply: 'Hi' });
    return { answer: 'Hi' };
  });
  expect(await ask(view, 'design', { idea: 'Hello', online: false })).toEqual({ answer: 'Hi' });
  expect(await ask(view, 'info')).toMatchObject({
    project: 'Frog',
    targets: ['Hero'],
    history: [{ user: 'Hello' }],
  });
  expect(JSON.stringify(await ask(view, 'info'))).not.toContain('secret');

  await main.shell.sendFromPage(editor, 'ai-create-game');
  expect(view.isDestroyed()).toBe(true);
  expect(sentTo('kelvaro-chat-width')).toEqual([397, 0]);
  expect(await ask(view, 'info')).toBeNull();
  // The second click closes a panel that is still opening.
  await Promise.all([1, 2].map(() => main.shell.sendFromPage(editor, 'ai-create-game')));
  expect(await ask(await toggle(), 'info')).toMatchObject({ history: [{ user: 'Hello' }] });

  await main.shell.sendFromPage(editor, 'ai-create-game');
  open = { project: makeProject('Bee'), file: '/bee.json' };
  expect(await ask(await toggle(), 'info')).toMatchObject({ history: [] });
});

test('the editor gets a wish that only its assistant can fulfil', async () => {
  open = { project: null, file: null };
  respond.mockResolvedValueOnce({ answer: 'Send it there.', isForAssistant: true });
  await ask(await toggle(), 'design', { idea: 'A quiz about frogs', online: false });
  expect(sentTo('kelvaro-chat-wish')).toEqual(['A quiz about frogs']);
});

test('a project that has not changed is not sent again', async () => {
  open = { project: makeProject('Frog'), file: '/frog.json' };
  const view = await toggle();
  const [first] = sentTo('kelvaro-chat-request');
  Object.assign(open, { project: null, isKnown: true });
  expect(await ask(view, 'sync')).toMatchObject({ project: 'Frog' });
  expect(editor.sent.at(-1)!.slice(2)).toEqual([first]);
  open = { project: makeProject('Bee'), file: '/frog.json' };
  expect(await ask(view, 'sync')).toMatchObject({ project: 'Bee' });
  const reopen = async () => {
    await main.shell.sendFromPage(editor, 'ai-create-game');
    return toggle();
  };
  Object.assign(open, { project: null, isKnown: true });
  expect(await ask(await reopen(), 'info')).toMatchObject({ project: 'Bee' });
  // The one that was open is freed.
  await main.shell.sendFromPage(editor, 'ai-create-game');
  await main.shell.sendFromPage(editor, 'kelvaro-chat-project');
  open = { project: makeProject('Frog'), file: '/frog.json' };
  await toggle();
  const requests = editor.sent.filter(([name]) => name === 'kelvaro-chat-request');
  expect(requests.map(([, , knownId]) => knownId === null)).toEqual([true, false, false, false, true]);
});

test('a tool that can read files gets no texts of projects that the user does not trust', async () => {
  open = { project: makeProject('Frog'), file: '/frog.json' };
  connected = { ...account, provider: 'agy' };
  const view = await toggle();
  const design = () => ask(view, 'design', { idea: 'Hello', online: false });
  expect(await design()).toEqual({ error: expect.stringContaining('can read your files') });
  expect(respond).not.toHaveBeenCalled();
  await main.shell.sendFromPage(editor, 'project-trust', true);
  expect(await design()).toEqual({ answer: 'Done.' });
});

test('one request runs at a time, and can be canceled', async () => {
  const view = await toggle();
  const connecting = ask(view, 'connect', { provider: 'claude' });
  expect(await ask(view, 'design', { idea: 'A frog' })).toEqual({
    error: 'Finish the current request first.',
  });
  expect(await ask(view, 'info')).toMatchObject({ editable: true });
  await ask(view, 'cancel');
  expect(await connecting).toEqual({ cancelled: true });

  // The editor is still opening a project, and then has a dialog with changes.
  const { send } = editor.webContents;
  const requests: unknown[] = [];
  editor.webContents.send = (_channel, id) => void requests.push(id);
  const designing = ask(view, 'design', { idea: 'A frog' });
  await ask(view, 'cancel');
  expect(await designing).toEqual({ cancelled: true });
  const retried = ask(view, 'design', { idea: 'A frog' });
  await main.shell.sendFromPage(editor, 'kelvaro-chat-snapshot', requests[0], null);
  expect(await retried).toEqual({ error: 'Apply or cancel the open dialog first.' });
  expect(requests).toHaveLength(1);
  editor.webContents.send = send;

  const refusal = 'API error 401. Check your key and model access.';
  respond.mockRejectedValueOnce(new ProviderError('api-error-401', refusal));
  expect(await ask(view, 'design', { idea: 'A frog' })).toMatchObject({ reconnect: true });
  expect(main.logged).toEqual([]);
  respond.mockRejectedValueOnce(new TypeError('Not a function: "A frog"'));
  await ask(view, 'design', { idea: 'A frog' });
  expect(main.logged).toEqual([expect.stringMatching(/"design" has failed: TypeError\n +at .*test\.ts/)]);
  expect(main.logged[0]).not.toContain('frog');
  connected = null;
  expect(await ask(view, 'design', { idea: 'A frog' })).toEqual({
    error: 'Choose a provider to sign in again.',
    reconnect: true,
  });
  for (const action of ['create', 'constructor', 'keys']) expect(await ask(view, action)).toBeUndefined();
});

test('a designed game is written and opened, unless another project was opened meanwhile', async () => {
  const view = await toggle();
  const design = async () => {
    respond.mockImplementation(async (conversation) => {
      conversation.plan = { title: 'Frog', sprites: [] as object[] } as typeof conversation.plan;
      conversation.history.push({ user: 'A frog', reply: '' });
      return { answer: '' };
    });
    await ask(view, 'design', { idea: 'A frog' });
  };
  await design();
  createProject.mockRejectedValueOnce(new Error('EACCES'));
  expect(await ask(view, 'create')).toEqual({
    error: 'Could not save your game. Check access to Documents and free space.',
  });
  // Pages have their own way to name the files of Windows.
  Object.assign(main.shell, { platform: 'win32' });
  createProject.mockResolvedValue('C:\\games\\frog.json');
  expect(await ask(view, 'create')).toEqual({ saved: 'Frog' });
  expect(sentTo('kelvaro-chat-open')).toEqual(['C:/games/frog.json']);
  const written = { project: makeProject('Frog'), file: 'C:/games/frog.json' };
  open = written;
  expect(await ask(view, 'sync')).toMatchObject({ currentVersion: true, history: [{ user: 'A frog' }] });

  respond.mockImplementation(async (conversation) => {
    conversation.edit = { changes: [{ op: 'move' }], notes: ['move Hero'] };
    return { answer: '' };
  });
  await ask(view, 'design', { idea: 'Move the frog' });
  propose.mockImplementationOnce(() => {
    throw new Error('There is no matching instance of Hero.');
  });
  expect(await ask(view, 'create')).toEqual({ error: 'There is no matching instance of Hero.' });
  await ask(view, 'discard');

  await design();
  open = { project: makeProject('Bee'), file: '/bee.json' };
  expect(await ask(view, 'create')).toEqual({ error: 'Project changed.' });
  expect(createProject).toHaveBeenCalledTimes(2);

  // What was said about the other project doesn't follow the user back.
  await design();
  const { conversation } = (await ask(view, 'info')) as PanelInfo;
  open = written;
  const next = { conversation: conversation + 1, history: [], hasDraft: false };
  expect(await ask(view, 'sync')).toMatchObject(next);
});

test('each change can be taken back, and drafts outlive the panel', async () => {
  const [original, copy] = [import.meta.filename, import.meta.filename.replace('.test', '.browser.test')];
  open = { project: null, file: null };
  let view = await toggle();
  const reopen = async () => {
    await main.shell.sendFromPage(editor, 'ai-create-game');
    view = await toggle();
  };
  const answer = (change: (conversation: Parameters<Games['respond']>[0]) => void, undo?: boolean) => {
    respond.mockImplementationOnce(async (conversation) => {
      change(conversation);
      return { answer: 'Done.', undo };
    });
    return ask(view, 'design', { idea: 'A frog' });
  };
  await answer((conversation) => {
    conversation.plan = { title: 'Frog' } as typeof conversation.plan;
  });
  await reopen();
  expect(await ask(view, 'review')).toEqual({ title: 'Frog' });

  open = { project: makeProject('Frog'), file: original };
  await reopen();
  expect(await ask(view, 'info')).toMatchObject({ hasDraft: false, canUndo: false, canRedo: false });
  const change = () =>
    answer((conversation) => {
      conversation.edit = { changes: [], notes: ['move Hero'] };
    });
  propose.mockImplementation(async (conversation, changes) => {
    conversation.edit = { changes, notes: ['move Hero'] };
    return { notes: ['move Hero'], sprites: [] };
  });
  await change();
  await reopen();
  expect(await ask(view, 'review')).toMatchObject({ notes: ['move Hero'] });
  saveRevision.mockResolvedValue(copy);
  await ask(view, 'create');
  // The user wants to keep the former version open.
  expect(await ask(view, 'sync')).toMatchObject({ currentVersion: false, canUndo: false, canRedo: true });
  expect(await ask(view, 'redo')).toMatchObject({ opened: true });
  open = { project: makeProject('Frog'), file: copy };
  expect(await ask(view, 'sync')).toMatchObject({ currentVersion: true, canUndo: true, canRedo: false });

  await change();
  expect(await answer(() => {}, true)).toMatchObject({ answer: 'Done.', opened: false });
  expect(await ask(view, 'info')).toMatchObject({ hasDraft: false, canUndo: true });
  // The user reads where the changes are that were made by hand since, whatever the model says.
  const answered = expect.stringMatching(/^Done\.\n.*changed by hand/);
  expect(await answer(() => {}, true)).toMatchObject({ answer: answered, opened: true });
  expect(editor.sent.filter(([name]) => name === 'kelvaro-chat-open').map((sent) => sent.slice(1))).toEqual([
    [copy, 'copy'],
    [copy, 'newer version'],
    [original, 'former version'],
  ]);
  open = { project: makeProject('Frog'), file: original };
  expect(await ask(view, 'sync')).toMatchObject({ currentVersion: true, canRedo: true });
  expect(await ask(view, 'undo')).toEqual({ error: expect.stringContaining('among your games') });
  await change();
  expect(await ask(view, 'info')).toMatchObject({ hasDraft: true, canRedo: false });
});

test('"undo" leads to what an edit began from, also unsaved, and never away from another project', async () => {
  const [original, unsaved, edited] = ['', '.browser', '.unsaved'].map((part) =>
    import.meta.filename.replace('.test', `${part}.test`),
  ) as [string, string, string];
  open = { project: makeProject('Frog'), file: original, hasUnsavedChanges: true };
  const view = await toggle();
  respond.mockImplementationOnce(async (conversation) => {
    conversation.edit = { changes: [{ op: 'move' }], notes: [] } as unknown as typeof conversation.edit;
    return { answer: 'Done.' };
  });
  await ask(view, 'design', { idea: 'Jump higher' });
  saveRevision.mockImplementation(async ({ edit }) => (edit!.changes.length === 0 ? unsaved : edited));
  await ask(view, 'create');
  open = { project: makeProject('Frog'), file: edited };
  await ask(view, 'sync');

  const undo = { idea: 'Take that back' };
  respond.mockImplementation(async () => ({ answer: 'Done.', undo: true }));
  respond.mockImplementationOnce(async () => {
    // While the model thinks, the user opens another game, which the panel has edited, too.
    open = { project: makeProject('Bee'), file: original };
    return { answer: 'Done.', undo: true };
  });
  expect(await ask(view, 'design', undo)).toEqual({ error: expect.stringContaining('project changed') });
  open = { project: makeProject('Frog'), file: edited };
  expect(await ask(view, 'design', undo)).toMatchObject({ opened: true });
  expect(sentTo('kelvaro-chat-open')).toEqual([edited, unsaved]);
});

test('the first preview after "play" is shown in the panel, until its game ends', async () => {
  open = { project: makeProject('Frog'), file: '/frog.json' };
  const view = await toggle();
  const gameUrl = 'file:///previews/index.html';
  expect(panel.showInlinePreview(editor, gameUrl)).toBe(false);
  await ask(view, 'bounds', { x: 0, y: 100, w: 397, h: 223 });
  await ask(view, 'play');
  expect(sentTo('kelvaro-chat-play')).toHaveLength(1);
  expect(panel.showInlinePreview(editor, gameUrl)).toBe(true);
  expect(panel.showInlinePreview(editor, gameUrl)).toBe(false);
  const game = editor.views.at(-1)!;
  expect(game.content).toMatchObject({ gameUrl });
  expect(game.getBounds()).toEqual({ x: 883, y: 136, width: 397, height: 223 });

  game.events.emit('failed', 'Its process has ended.');
  expect(game.isDestroyed()).toBe(true);
  expect(sentTo('preview-window-closed')).toHaveLength(1);
  expect(view.sent.slice(-2).map(([, progress]) => progress)).toEqual([
    { running: true },
    { running: false },
  ]);

  for (const next of [
    { project: makeProject('Bee'), file: '/bee.json' },
    { project: null, file: null },
  ]) {
    await ask(view, 'play');
    expect(panel.showInlinePreview(editor, gameUrl)).toBe(true);
    await ask(view, 'sync');
    expect(editor.views.at(-1)!.isDestroyed()).toBe(false);
    open = next;
    await main.shell.sendFromPage(editor, 'kelvaro-chat-project');
    expect(view.sent.at(-1)).toEqual(['kelvaro-progress', { projectChanged: true }]);
    await ask(view, 'sync');
    expect(editor.views.at(-1)!.isDestroyed()).toBe(true);
  }
});

test('the panel closes with its page, and when the editor never answers', async () => {
  const view = await toggle();
  view.events.emit('failed', 'Its process has ended.');
  expect(sentTo('kelvaro-chat-width')).toEqual([397, 0]);

  vi.useFakeTimers();
  editor.webContents.send = () => {};
  const opening = main.shell.sendFromPage(editor, 'ai-create-game');
  await vi.advanceTimersByTimeAsync(12_000);
  await opening;
  expect(editor.views).toHaveLength(1);
  vi.useRealTimers();
});
