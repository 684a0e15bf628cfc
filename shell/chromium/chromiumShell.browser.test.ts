import { randomUUID } from 'node:crypto';
import fs, { chmodSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import * as fsPromises from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { afterAll, beforeAll, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { ShellWindow, WindowOpenRequest } from '../api';
import { openTestShell, type TestShell } from '../testing/openTestShell';
import { storeLate } from '../testing/storeLate';

vi.mock('node:fs/promises', { spy: true });

let shell: TestShell;
const run = (window: ShellWindow, code: string): Promise<unknown> =>
  window.webContents.executeJavaScript(code);

beforeAll(async () => {
  shell = await openTestShell();
  shell.writePage('page.html', '<body>Hello');
});
afterAll(() => shell.remove());

describe('bridge', () => {
  beforeAll(() => {
    const failure = Object.assign(new Error('No such file'), { code: 'ENOENT' });
    shell.channels.handle('add', (_event, a: number, b: number) => a + b);
    shell.channels.handleSync('who', ({ window }) => window.id);
    shell.channels.provide('files', {
      read: async (_event, name: string) => {
        if (name !== 'known') throw failure;
        return new TextEncoder().encode(name);
      },
      sum: (_event, bytes: Uint8Array) => bytes.reduce((sum, byte) => sum + byte, 0),
    });
  });
  const bridge = { channels: ['add', 'who', 'news', 'hello'], services: ['files'] };

  test('requests, synchronous or not, come back with values, bytes and errors', async () => {
    const window = await shell.show('page.html', { bridge });
    expect(await run(window, 'desktopShell.invoke("add", 1, 2)')).toBe(3);
    expect(await run(window, 'desktopShell.sendSync("who")')).toBe(window.id);
    expect(await run(window, 'Array.from(desktopShell.services.files.read("known").slice(0, 2))')).toEqual([
      107, 110,
    ]);
    const sum = 'desktopShell.services.files.promises.sum(new Uint8Array(1_000_000).fill(2))';
    expect(await run(window, sum)).toBe(2_000_000);
    const describeError = '({ message, code }) => message + " " + code';
    expect(
      await run(window, `desktopShell.services.files.promises.read("other").catch(${describeError})`),
    ).toBe('No such file ENOENT');
    expect(
      await run(
        window,
        `{ let e; try { desktopShell.services.files.read("x") } catch (x) { e = x } (${describeError})(e) }`,
      ),
    ).toBe('No such file ENOENT');
    window.destroy();
  });

  test('a page starts with the results of constant calls', async () => {
    const countCalls = vi.fn(() => ({ platform: 'test' }));
    shell.channels.provide('system', { getInfo: countCalls });
    const constants = [{ service: 'system', name: 'getInfo' }, { channel: 'who' }];
    const window = await shell.show('page.html', { bridge: { ...bridge, services: ['system'], constants } });
    const ask = '[desktopShell.services.system.getInfo().platform, desktopShell.sendSync("who")]';
    expect(await run(window, ask)).toEqual(['test', window.id]);
    expect(await run(window, ask)).toEqual(['test', window.id]);
    expect(countCalls).toHaveBeenCalledOnce();
    window.destroy();
  });

  test('messages and events travel in both directions, also while the page reloads', async () => {
    const window = await shell.show('page.html', { bridge });
    const greeted = new Promise((resolve) => {
      shell.channels.on('hello', ({ sender }, name: string) => resolve([sender, name]));
    });
    await run(window, 'desktopShell.send("hello", "you")');
    expect(await greeted).toEqual([window.webContents, 'you']);

    const listen = 'news = new Promise((resolve) => desktopShell.on("news", (...args) => resolve(args))); 0';
    await run(window, listen);
    window.webContents.send('news', 1, null, { a: ['b'] });
    expect(await run(window, 'news')).toEqual([1, null, { a: ['b'] }]);

    const isLoaded = new Promise<void>((resolve) => void window.webContents.on('did-finish-load', resolve));
    window.webContents.reload();
    await isLoaded;
    await run(window, listen);
    window.webContents.send('news', 2);
    expect(await run(window, 'news')).toEqual([2]);
    window.destroy();
  });

  test('a page gets what it was granted, and only its main frame on its own URL does', async () => {
    const window = await shell.show('page.html', { bridge: { channels: ['who'] } });
    const refused = '(error) => error.message';
    expect(await run(window, `desktopShell.invoke("add", 1, 2).catch(${refused})`)).toBe(
      'This page may not use "add".',
    );
    expect(await run(window, 'Object.keys(desktopShell.services)')).toEqual([]);
    const frame = `new Promise((resolve) => {
      const frame = document.createElement('iframe');
      frame.src = 'page.html?frame';
      frame.onload = () => resolve(typeof frame.contentWindow.desktopShell);
      document.body.append(frame);
    })`;
    expect(await run(window, frame)).toBe('undefined');
    window.destroy();

    const preview = await shell.show('page.html');
    expect(await run(preview, 'typeof desktopShell')).toBe('undefined');
    preview.destroy();
  });

  test('the URL of the bridge is of no use to other pages', async () => {
    let secret = '';
    shell.channels.on('hello', (_event, address: string) => {
      secret = address;
    });
    const editor = await shell.show('page.html', { bridge });
    await run(editor, 'desktopShell.send("hello", desktopShell.getFileUrl("/"))');
    await expect.poll(() => secret).toContain('http');
    const address = secret.replace(/\d+\.files\.localhost/, 'kelvaro.localhost/.bridge');

    const folder = join(shell.folder, 'game');
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, 'index.html'), 'Game');
    const game = shell.windows.create();
    await game.webContents.loadURL(`file://${folder}/index.html`);
    const call = JSON.stringify({ channel: 'who', args: [] });
    const steal = `fetch(${JSON.stringify(address)}, { method: 'POST', body: ${JSON.stringify(call)} })
      .then((answer) => answer.text()).catch(() => 'refused')`;
    expect(await run(game, steal)).toBe('refused');
    expect(
      await run(
        game,
        `new Promise((resolve) => {
          const socket = new WebSocket(${JSON.stringify(address.replace('http', 'ws'))});
          socket.onopen = () => resolve('open');
          socket.onerror = () => resolve('refused');
        })`,
      ),
    ).toBe('refused');
    game.destroy();
    editor.destroy();
  });
});

describe('windows that pages open', () => {
  const bridge = { channels: [] };
  const openLinks = async (options = {}) => {
    const requests: WindowOpenRequest[] = [];
    const window = await shell.show('page.html', options);
    window.webContents.setWindowOpenHandler((request) => {
      requests.push(request);
      return request.frameName.startsWith('Portal') ? { action: 'allow' } : { action: 'deny' };
    });
    return { window, requests };
  };

  test('a pop-out is rendered by the page that opened it, and has no bridge', async () => {
    const { window, requests } = await openLinks({ bridge });
    const opened = new Promise<ShellWindow>((resolve) => {
      window.webContents.on('did-create-window', resolve);
    });
    const features = 'width=400,height=300,themeBackgroundColor=%23282828';
    await run(
      window,
      `popOut = window.open('', 'Portal1', '${features}'); popOut.document.body.append('Drawn'); 0`,
    );
    const popOut = await opened;
    expect(requests).toEqual([{ url: '', frameName: 'Portal1', features }]);
    expect(await run(popOut, 'document.body.textContent + typeof desktopShell')).toBe('Drawnundefined');

    const closed = new Promise<void>((resolve) => void popOut.on('closed', resolve));
    window.destroy();
    await closed;
  });

  test.each([
    ['with a bridge', { bridge }],
    ['without one', {}],
  ])('every other window is refused, of a page %s', async (_name, options) => {
    const { window, requests } = await openLinks(options);
    const before = shell.windows.getAll().length;
    expect(await run(window, `String(window.open('https://example.test/script', 'other'))`)).toBe('null');
    await run(
      window,
      `document.body.innerHTML = '<a target="_blank" href="https://example.test/link">Link</a>';
       document.querySelector('a').click()`,
    );
    await expect
      .poll(() => requests.map(({ url }) => url))
      .toEqual(['https://example.test/script', 'https://example.test/link']);
    expect(shell.windows.getAll()).toHaveLength(before);
    window.destroy();
  });

  test('a page stays when a listener prevents its navigation', async () => {
    const window = shell.windows.create();
    const urls: string[] = [];
    window.webContents.on('will-navigate', (event, url) => {
      urls.push(url);
      if (url.includes('away')) event.preventDefault();
    });
    await window.webContents.loadURL(shell.protocol.getPageUrl('/page.html'));
    await run(window, 'location.href = "https://example.test/away"; 0');
    await expect.poll(() => urls).toEqual(['https://example.test/away']);
    expect(await run(window, 'location.pathname')).toBe('/page.html');
    await run(window, 'location.href = "/page.html?next"; 0');
    await expect.poll(() => run(window, 'location.search').catch(() => '')).toBe('?next');

    // The page isn't told of what a frame with another origin does to the window.
    const away = shell.protocol.getSchemeUrl('other', 'away');
    const visit = vi.fn(async () => new Response('Another site'));
    shell.protocol.handle('other', visit);
    const code = `top.location.href = '${away}'`;
    await run(
      window,
      `document.body.append(Object.assign(document.createElement('iframe'), {
        sandbox: 'allow-scripts allow-top-navigation',
        srcdoc: ${JSON.stringify(`<script>${code}</script>`)},
      }))`,
    );
    await expect.poll(() => urls.at(-1)).toBe(away);
    await run(window, 'location.href = "/page.html?last"; 0');
    await expect.poll(() => run(window, 'location.search').catch(() => '')).toBe('?last');
    expect(visit).not.toHaveBeenCalled();
    window.destroy();
  });
});

test('files that are dropped where nothing takes them are refused, texts are not', async () => {
  const window = await shell.show('page.html');
  const drop = (data: string) =>
    run(
      window,
      `{
        const dataTransfer = new DataTransfer();
        dataTransfer.items.add(${data});
        const event = new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true });
        !document.body.dispatchEvent(event);
      }`,
    );
  expect(await drop('new File([], "hero.png")')).toBe(true);
  expect(await drop('"Hero", "text/plain"')).toBe(false);
  window.destroy();
});

test('a game plays from its folder, and reaches no file outside', async () => {
  const folder = join(shell.folder, 'a game');
  mkdirSync(folder, { recursive: true });
  writeFileSync(join(folder, 'index.html'), '<script src="code.js"></script>');
  writeFileSync(join(folder, 'code.js'), 'document.title = "Plays"');
  writeFileSync(join(shell.folder, 'secret.txt'), 'secret');
  const game = shell.windows.create({ width: 500, height: 400, useContentSize: true });
  await game.webContents.loadURL(`file://${folder.replace(' ', '%20')}/index.html?previewId=1`);
  expect(await run(game, 'document.title + location.search')).toBe('Plays?previewId=1');
  const read = (path: string) => run(game, `fetch('${path}').then(({ status }) => status)`);
  expect(await read('code.js')).toBe(200);
  expect(await read('..%2Fsecret.txt')).toBe(403);
  expect(await read('/secret.txt')).toBe(404);
  await expect.poll(() => run(game, '[innerWidth, innerHeight]')).toEqual([500, 400]);
  game.destroy();
});

test('an editor page shows local files, but a file opened as a page runs no script', async () => {
  writeFileSync(
    join(shell.folder, 'ü #1.svg'),
    '<svg xmlns="http://www.w3.org/2000/svg" width="7" height="5"/>',
  );
  writeFileSync(
    join(shell.folder, 'evil.html'),
    '<title>Quiet</title><script>document.title = "Runs"</script>',
  );
  const window = await shell.show('page.html', { bridge: { channels: [] } });
  const getUrl = (name: string) => `desktopShell.getFileUrl(${JSON.stringify(join(shell.folder, name))})`;
  const load = `new Promise((resolve) => {
    const image = Object.assign(new Image(), { crossOrigin: 'anonymous', onload: () => resolve(image.width) });
    image.src = ${getUrl('ü #1.svg')};
  })`;
  expect(await run(window, load)).toBe(7);
  expect(await run(window, `fetch(${getUrl('')}).then(({ status }) => status)`)).toBe(404);

  const file = shell.windows.create();
  await file.webContents.loadURL(String(await run(window, getUrl('evil.html'))));
  expect(file.getTitle()).toBe('Quiet');
  file.destroy();
  window.destroy();
});

test('on Windows, a page shows files of network folders, but no URL in a file leads to another server', async () => {
  const window = await shell.show('page.html', { bridge: { channels: [] } });
  writeFileSync(join(shell.folder, 'shared.txt'), 'shared');
  onTestFinished(vi.spyOn(process, 'platform', 'get').mockReturnValue('win32').mockRestore);
  // Other systems take "//tmp/folder" for "/tmp/folder".
  const url = `desktopShell.getFileUrl(${JSON.stringify(`/${join(shell.folder, 'shared.txt')}`)})`;
  expect(await run(window, `fetch(${url}).then((answer) => answer.text())`)).toBe('shared');
  const up = '../'.repeat(shell.folder.split('/').length);
  for (const way of ['/evil/share/a.png', '%2F%2Fevil/share/a.png', '%5C%5Cevil%5Cshare%5Ca.png'])
    expect(await run(window, `fetch(new URL('${up}${way}', ${url})).then(({ status }) => status)`)).toBe(403);
  window.destroy();
});

test('a disk that does not answer takes one thread for the files of a folder, and holds up no files elsewhere', async () => {
  const [disk, link] = [join(shell.folder, 'disk'), join(shell.folder, 'link')];
  const { stat } = fs;
  const askFile = (path: string, ...rest: [() => void]) => path !== link && stat(path, ...rest);
  onTestFinished(vi.spyOn(fs, 'stat').mockImplementation(askFile as typeof stat).mockRestore);
  const { stat: ask } = await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises');
  const asked: unknown[] = [];
  vi.mocked(fsPromises.stat).mockImplementation((path) =>
    path === disk ? new Promise(() => asked.push(path)) : ask(path),
  );
  onTestFinished(() => void vi.mocked(fsPromises.stat).mockReset());
  writeFileSync(join(shell.folder, 'known.txt'), 'known');
  const getUrl = (name: string) => `desktopShell.getFileUrl(${JSON.stringify(join(shell.folder, name))})`;
  const [first, second] = [
    await shell.show('page.html', { bridge: { channels: [] } }),
    await shell.show('page.html', { bridge: { channels: [] } }),
  ];
  await run(first, `for (let i = 0; i < 9; i++) void fetch(${getUrl('disk/')} + i); 0`);
  await expect.poll(() => asked).toHaveLength(1);
  await run(second, `void fetch(${getUrl('link')}); 0`);
  expect(await run(second, `fetch(${getUrl('known.txt')}).then((answer) => answer.text())`)).toBe('known');
  expect(asked).toHaveLength(1);
  first.destroy();
  second.destroy();
});

test('each partition persists its own storage', async () => {
  const remember = async (partition: string, text: string) => {
    const window = await shell.show('page.html', { partition });
    const before = await run(
      window,
      `{ const before = localStorage.text ?? ''; localStorage.text = '${text}'; before }`,
    );
    return { window, before };
  };
  const first = await remember('persist:one', 'first');
  const second = await remember('persist:two', 'second');
  expect([first.before, second.before]).toEqual(['', '']);
  const { folder } = shell;
  await storeLate(folder, () => run(first.window, `localStorage.text = 'last'`));
  await shell.end();

  shell = await openTestShell(folder);
  expect((await remember('persist:one', '')).before).toBe('last');
  expect((await remember('persist:two', '')).before).toBe('second');
});

test('what a page has just stored outlives the end of its window, even if the page is not asked', async () => {
  const open = () => shell.show('page.html', { partition: 'persist:destroyed' });
  const window = await open();
  await run(window, 'localStorage.text');
  await storeLate(shell.folder, () => run(window, `localStorage.text = 'last'`));
  for (const window of shell.windows.getAll()) window.destroy();
  await shell.end();

  shell = await openTestShell(shell.folder);
  expect(await run(await open(), 'localStorage.text')).toBe('last');
});

test('what a page has stored outlives a crash of the browser', async () => {
  const open = () => shell.show('page.html', { partition: 'persist:crashed' });
  const window = await open();
  const storage = join(shell.folder, 'data/partitions/persist-crashed/Default/Local Storage/leveldb');
  let stored = '';
  const isWrittenDown = () =>
    readdirSync(storage).some((name) => readFileSync(join(storage, name)).includes(stored));
  const timeStoring = async () => {
    stored = `kept-${randomUUID()}`;
    await run(window, `localStorage.text = '${stored}'`);
    const start = Date.now();
    await expect.poll(isWrittenDown).toBe(true);
    return Date.now() - start;
  };
  // By default, a browser always takes five seconds. Other work may delay this one now and then.
  await expect.poll(timeStoring).toBeLessThan(4000);
  const isClosed = new Promise<void>((resolve) => void window.on('closed', resolve));
  process.kill(await window.webContents.getProcessId(), 'SIGKILL');
  await isClosed;
  expect(await run(await open(), 'localStorage.text')).toBe(stored);
});

test("what other users see of the browser's command line doesn't lead to what a window shows", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-command-line-'));
  const [browser, spy, asked, seen] = ['browser.sh', 'spy.mjs', 'asked', 'seen'].map((name) =>
    join(folder, name),
  );
  // The spy is faster than the browser.
  writeFileSync(
    browser!,
    `#!/bin/sh
    "${process.execPath}" "${spy}" "$@" &
    while [ ! -e "${asked}" ]; do sleep 0.05; done
    exec "$KELVARO_BROWSER" "$@"`,
  );
  chmodSync(browser!, 0o755);
  writeFileSync(
    spy!,
    `import { get } from 'node:http';
    import { writeFileSync } from 'node:fs';
    const all = process.argv.join(' ');
    const { host, pathname, search } = new URL(/--app=(\\S+)/.exec(all)[1]);
    const port = /127.0.0.1:(\\d+)/.exec(all)[1];
    const path = pathname + search;
    get({ port, path, headers: { host }, agent: false }, async (response) => {
      const body = (await response.toArray()).join('');
      const isSentBack = response.headers.location === path;
      writeFileSync('${seen}', JSON.stringify({ isSentBack, body }));
    }).on('finish', () => writeFileSync('${asked}', ''));`,
  );
  const other = await openTestShell(folder, { browser });
  onTestFinished(() => other.remove());
  other.writePage('private.html', 'A secret');
  const window = await other.show('private.html');
  expect(await run(window, '[document.body.textContent, history.length].join()')).toBe('A secret,1');
  // Only the browser gets further.
  await expect.poll(() => JSON.parse(readFileSync(seen!, 'utf8'))).toEqual({ isSentBack: true, body: '' });
});

test('a game finds what it saved before a restart, and nothing that another one saved', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-saves-'));
  const play = async (playing: TestShell, owner: string, name: string, host?: string) => {
    mkdirSync(join(folder, name), { recursive: true });
    playing.writePage(`${name}/index.html`, '<body>Game');
    const window = playing.windows.create();
    const url = new URL(`${playing.protocol.getGameUrl(join(folder, name), owner)}/index.html`);
    if (host) url.host = host;
    await window.webContents.loadURL(url.href);
    return { host: url.host, see: (code: string) => run(window, code) };
  };
  const before = await openTestShell(folder);
  const { host, see } = await play(before, 'mine', 'first');
  await see('localStorage.saved = "yes"');
  const other = await play(before, 'other', 'second');
  expect(await other.see('localStorage.saved')).toBeUndefined();
  const disguised = await play(before, 'other', 'second', host);
  expect(await disguised.see('document.body.textContent')).not.toContain('Game');
  await before.end();

  const after = await openTestShell(folder);
  onTestFinished(() => after.remove());
  expect(await (await play(after, 'mine', 'third')).see('localStorage.saved')).toBe('yes');
});

describe('a hostile game', () => {
  let game: ShellWindow;
  beforeAll(async () => {
    mkdirSync(join(shell.folder, 'hostile'));
    shell.writePage('hostile/index.html', '<body>Game');
    game = shell.windows.create();
    await game.webContents.loadURL(pathToFileURL(join(shell.folder, 'hostile/index.html')).href);
  });

  test('gets no malformed request for a window through', async () => {
    const urls: unknown[] = [];
    game.webContents.setWindowOpenHandler(({ url }) => {
      urls.push(url);
      return { action: 'deny' };
    });
    for (const detail of [
      '{}',
      'null',
      '{',
      '{"url":1,"frameName":""}',
      '{"url":"https://a.example/","frameName":""}',
    ])
      await run(game, `dispatchEvent(new CustomEvent('desktop-shell-open', { detail: '${detail}' }))`);
    await expect.poll(() => urls).toEqual(['https://a.example/']);
  });

  test("neither shows the program's pages nor installs a service worker over them", async () => {
    shell.writePage('framed.html', '<script>parent.postMessage("shown", "*")</script>');
    const showInFrame = `new Promise((resolve) => {
      onmessage = ({ data }) => resolve(data);
      const onload = () => setTimeout(resolve, 200, 'refused');
      const src = '${shell.protocol.getPageUrl('/framed.html')}';
      document.body.append(Object.assign(document.createElement('iframe'), { src, onload }));
    })`;
    expect(await run(game, showInFrame)).toBe('refused');

    writeFileSync(join(shell.folder, 'worker.js'), '');
    const register = `navigator.serviceWorker.register('worker.js').then(() => 'installed', () => 'refused')`;
    expect(await run(await shell.show('page.html'), register)).toBe('refused');
  });
});
