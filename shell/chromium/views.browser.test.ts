import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { ShellView, ShellWindow } from '../api';
import { openTestShell, type TestShell } from '../testing/openTestShell';
import type { ChromiumPage } from './ChromiumPage';
import type { ChromiumView } from './ChromiumView';

let shell: TestShell;
let window: ShellWindow;
const received: unknown[][] = [];
const run = (code: string): Promise<unknown> => window.webContents.executeJavaScript(code);
const bridge = { name: 'panel', request: 'panel-request', event: 'panel-event' };

beforeAll(async () => {
  shell = await openTestShell();
  mkdirSync(join(shell.folder, 'panel'));
  shell.writePage('page.html', '<body>Page');
  shell.writePage('panel/index.html', '<body><input><script src="panel.js"></script>');
  shell.channels.handle('panel-request', ({ window: { id }, view }, ...args: unknown[]) => {
    received.push(args);
    return [id, !!view];
  });
  window = await shell.show('page.html', { bridge: { channels: ['panel-request'] } });
});
afterAll(() => shell.remove());

/** The script can't be inline: the policy of embedded pages forbids that. */
async function showPanel(script: string): Promise<ShellView> {
  writeFileSync(join(shell.folder, 'panel/panel.js'), script);
  const view = window.addView({ title: 'Panel', path: '/panel/index.html', bridge });
  const isLoaded = new Promise<void>((resolve) => void view.on('did-finish-load', resolve));
  view.setBounds({ x: 100, y: 50, width: 200, height: 100 });
  await isLoaded;
  return view;
}

async function press(key: string, keyCode: number, modifiers = 0): Promise<void> {
  const { page } = await (window.webContents as ChromiumPage).connected;
  await page.send(
    'Input.dispatchKeyEvent' as never,
    {
      ...{ type: 'keyDown', key, windowsVirtualKeyCode: keyCode, modifiers },
      ...(key.length === 1 && { text: key }),
    } as never,
  );
}
const typeLetter = (letter = 'y') => press(letter, letter.toUpperCase().charCodeAt(0));

test('an embedded page has nothing but its bridge, and gives the keyboard back when it goes', async () => {
  received.length = 0;
  await run(
    `document.body.innerHTML = '<button>Before</button><input>'; document.querySelector('button').focus();`,
  );
  const view = await showPanel(`
    panel.listen((...event) => panel.call('heard', ...event));
    const attempt = (action) => { try { return String(action()); } catch (error) { return error.name; } };
    panel.call('start', typeof desktopShell, attempt(() => parent.document), attempt(() => open('/')));
    fetch('/').catch((error) => panel.call('fetch', error.name));
  `);
  await expect.poll(() => received).toHaveLength(2);
  expect(received).toEqual([
    ['start', 'undefined', 'SecurityError', 'null'],
    ['fetch', 'TypeError'],
  ]);
  view.send('panel-event', { text: 'Grüße' });
  await expect.poll(() => received.at(-1)).toEqual(['heard', { text: 'Grüße' }]);
  expect(await run('document.querySelector("iframe").getBoundingClientRect().toJSON()')).toMatchObject({
    ...{ x: 100, y: 50, width: 200, height: 100 },
  });
  view.focus();
  await expect.poll(() => run('document.activeElement.tagName')).toBe('IFRAME');
  view.destroy();
  await expect.poll(() => run('document.querySelectorAll("iframe").length')).toBe(0);
  expect(await run('document.activeElement.textContent')).toBe('Before');

  // It takes some time to load, and the user may go on elsewhere.
  for (const { before = '', meanwhile = '', owner } of [
    { owner: 'IFRAME' },
    { meanwhile: 'dispatchEvent(new KeyboardEvent("keydown"));', owner: 'BUTTON' },
    { before: 'document.querySelector("input").focus()', owner: 'INPUT' },
  ]) {
    await run(before);
    const late = window.addView({ title: 'Panel', path: '/panel/index.html', bridge });
    late.setBounds({ x: 100, y: 50, width: 200, height: 100 });
    late.focus();
    await Promise.all([
      new Promise<void>((resolve) => void late.on('did-finish-load', resolve)),
      run(`${meanwhile} new Promise((resolve) => {
        document.querySelector('iframe').onload = () => resolve();
      })`),
    ]);
    expect(await run('document.activeElement.tagName')).toBe(owner);
    late.destroy();
  }
  await run('document.body.replaceChildren()');
});

test('a field of an embedded page keeps the keyboard when another frame takes it, but not from the Tab key', async () => {
  received.length = 0;
  const view = await showPanel(`
    const field = document.querySelector('input');
    field.addEventListener('focus', () => panel.call('focus'));
    field.addEventListener('input', () => panel.call('input', field.value));
  `);
  await run(`new Promise((resolve) => {
    const frame = document.createElement('iframe');
    frame.srcdoc = '<input>';
    frame.onload = resolve;
    document.body.prepend(frame);
  })`);
  const inOther = (code: string) => run(`document.querySelector("iframe").contentDocument.${code}`);
  const takeKeyboard = () => inOther('querySelector("input").focus()');

  await takeKeyboard();
  await press('Tab', 9);
  await expect.poll(() => received).toEqual([['focus']]);
  await expect.poll(() => inOther('hasFocus()')).toBe(false);
  // The user has pressed nothing in it so far.
  await takeKeyboard();
  await expect.poll(() => received).toHaveLength(2);
  await expect.poll(() => typeLetter().then(() => received.at(-1))).toEqual(['input', expect.any(String)]);

  const shift = 8;
  await press('Tab', 9, shift);
  await expect.poll(() => inOther('hasFocus()')).toBe(true);
  await expect
    .poll(() => typeLetter('z').then(() => inOther('querySelector("input").value')))
    .toContain('zz');
  // What was typed there before may only arrive now.
  expect(received.flat().join()).not.toContain('z');
  expect(received.filter(([event]) => event === 'focus')).toHaveLength(2);
  view.destroy();
  await run('document.querySelector("iframe").remove()');
});

test('a dialog keeps the keyboard when an embedded page takes it, until the user presses there', async () => {
  received.length = 0;
  await run(`document.body.innerHTML = '<div aria-modal="true"><input></div>';
    document.querySelector('input').focus();`);
  const view = await showPanel(`
    const field = document.querySelector('input');
    field.addEventListener('focus', () => panel.call('focus'));
    field.addEventListener('input', () => panel.call(field.value));
    // Before it is painted, a press brings it the keyboard, but isn't told to it: it would count as taking it.
    new PerformanceObserver((_, observer) => {
      observer.disconnect();
      field.focus();
    }).observe({ type: 'paint', buffered: true });
    panel.listen(() => setInterval(() => field.focus(), 10));
  `);
  await expect.poll(() => received).toContainEqual(['focus']);
  const getTyped = () => run('document.querySelector("input").value');
  await expect.poll(() => typeLetter().then(getTyped)).toContain('yyy');

  const { page } = await (window.webContents as ChromiumPage).connected;
  const click = async () => {
    for (const type of ['mousePressed', 'mouseReleased'])
      await page.send(
        'Input.dispatchMouseEvent' as never,
        { type, x: 150, y: 70, button: 'left', clickCount: 1 } as never,
      );
  };
  await expect.poll(() => click().then(() => run('document.activeElement.tagName'))).toBe('IFRAME');
  await expect.poll(() => typeLetter().then(() => received.flat().at(-1))).toContain('yyy');

  await run('document.querySelector("input").focus()');
  view.send('panel-event');
  await expect.poll(() => view.isDestroyed()).toBe(true);
  await run('document.body.replaceChildren()');
});

test('an embedded page that replaces its document, and the watcher with it, is ended', async () => {
  const view = await showPanel('panel.listen(() => document.open());');
  view.send('panel-event');
  await expect.poll(() => view.isDestroyed()).toBe(true);
});

test('a frame may try to take the keyboard as often as the pointer moves in it, but not of its own accord', async () => {
  received.length = 0;
  const view = await showPanel(`
    document.querySelector('input').addEventListener('focus', () => panel.call('focus'));
  `);
  shell.writePage(
    'game.html',
    `<body><input><script>
      var take = () => document.querySelector('input').focus();
      var takeWithPointer = () => addEventListener('mousemove', take);
      var insist = () => setInterval(take, 10);
      // The browser tells each new frame where the pointer rests.
      var insistInNewFrames = () => {
        var frame = document.createElement('iframe');
        frame.style = 'position: fixed; inset: 0; width: 100%; height: 100%';
        frame.srcdoc = '<input>';
        frame.onload = () => {
          var page = frame.contentWindow;
          page.onmouseover = () => page.document.querySelector('input').focus();
          setTimeout(() => { frame.remove(); insistInNewFrames(); }, 100);
        };
        document.body.append(frame);
      };
    </script>`,
  );
  await run(`new Promise((resolve) => {
    const frame = document.createElement('iframe');
    frame.src = 'game.html';
    frame.style = 'position: fixed; left: 0; top: 200px; width: 200px; height: 200px';
    frame.onload = resolve;
    document.body.prepend(frame);
  })`);
  const inGame = (code: string) => run(`document.querySelector("iframe").contentWindow.${code}`);
  const { page } = await (window.webContents as ChromiumPage).connected;
  await inGame('take()');
  await press('Tab', 9);
  await expect.poll(() => received.length).toBe(1);

  await inGame('takeWithPointer()');
  for (let count = 1; count <= 8; count++) {
    await page.send(
      'Input.dispatchMouseEvent' as never,
      { type: 'mouseMoved', x: 50 + count, y: 300 } as never,
    );
    await expect.poll(() => received.length).toBe(1 + count);
  }
  expect(await inGame('location.pathname')).toContain('game.html');
  for (const insist of ['insistInNewFrames()', 'insist()']) {
    await inGame(insist);
    await expect.poll(() => inGame('location.href')).toBe('about:blank');
    await run(`new Promise((resolve) => {
      const frame = document.querySelector('iframe');
      frame.onload = resolve;
      frame.src = 'game.html';
    })`);
  }
  view.destroy();
  await run('document.querySelector("iframe").remove()');
});

test('the page goes on while an embedded game hangs, and learns when one crashes or goes elsewhere', async () => {
  const folder = join(shell.folder, 'game');
  mkdirSync(folder);
  const showGame = (script: string) => {
    shell.writePage('game/index.html', `<body>Game<script>${script}</script>`);
    const view = window.addView({
      title: 'Game',
      gameUrl: `${pathToFileURL(join(folder, 'index.html')).href}?number=1`,
    });
    const failures: string[] = [];
    view.on('failed', (reason) => failures.push(reason));
    return { view, failures };
  };
  const stuck = showGame('for (;;);');
  await expect.poll(() => run('document.querySelectorAll("iframe").length')).toBe(1);
  const start = Date.now();
  for (let count = 0; count < 20; count++) await run('document.body.offsetWidth');
  expect(stuck.failures).toEqual([]);
  stuck.view.destroy();
  await expect.poll(() => run('document.querySelectorAll("iframe").length')).toBe(0);
  expect(Date.now() - start).toBeLessThan(10_000);

  const restless = showGame('location.href = "about:blank"');
  await expect.poll(() => restless.failures).toEqual(['It wanted to show another page.']);
  expect(restless.view.isDestroyed()).toBe(true);

  const broken = showGame('');
  await new Promise<void>((resolve) => void broken.view.on('did-finish-load', resolve));
  const { browser } = await (window.webContents as ChromiumPage).connected;
  const frame = await browser.attach((broken.view as ChromiumView).frameId!);
  frame.send('Page.crash' as 'Page.enable', {}).catch(() => {});
  await expect.poll(() => broken.failures).toEqual(['Its process has ended.']);
});
