/*
 * Runs the main script of the desktop package in plain Node and checks how it answers requests and
 * sets up the app. startPackage gives the script a fake Electron and resolves with the handler
 * that it registers for its protocol. The tests then pass requests straight to that handler, or
 * look at the mocks they handed in. Files go to temporary folders that are removed after the test.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { compileFunction } from 'node:vm';
import { expect, onTestFinished, test, vi } from 'vitest';

type Handler = (request: Request) => Promise<Response>;

/** Runs the main script of the desktop package, and resolves with what answers the requests of its game. */
const startPackage = (
  pictures: string,
  {
    productName = 'Cats',
    mayRunTwice = false,
    platform = 'linux',
    setPath = vi.fn(),
    setApplicationMenu = vi.fn(),
    requestSingleInstanceLock = (): boolean => true,
    exit = vi.fn(),
  } = {},
) =>
  new Promise<Handler>((resolve) => {
    // The script gets these in place of the real modules; a name not listed here falls through to
    // Node's own require.
    const modules: Record<string, unknown> = {
      './package.json': { productName, mayRunTwice },
      electron: {
        net: { fetch: async (url: string) => new Response(readFileSync(new URL(url))) },
        app: {
          whenReady: async () => {},
          on() {},
          // Whatever folder is asked for, the answer is the same one, so a test finds everything
          // written in a single place.
          getPath: () => pictures,
          setPath,
          requestSingleInstanceLock,
          exit,
        },
        protocol: {
          registerSchemesAsPrivileged() {},
          // The promise settles only here: a script that registers no handler would leave the test
          // waiting until it times out.
          handle: (_: string, handler: Handler) => resolve(handler),
        },
        Menu: { buildFromTemplate: (items: { role: string }[]) => items, setApplicationMenu },
        BrowserWindow: class {
          webContents = { setWindowOpenHandler() {} };
          setMenu() {}
          loadURL() {}
        },
      },
    };
    const script = readFileSync('Runtime/templates/Electron/main.js', 'utf8');
    // The parameters take the place of those that Node gives a CommonJS module. As process holds
    // nothing but the platform, a test can play any system on any machine.
    const start = compileFunction(script, ['require', 'process', '__dirname']);
    start((name: string) => modules[name] ?? createRequire(import.meta.url)(name), { platform }, pictures);
  });

function makeFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-package-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

const putScreenshot = async (handle: Handler, path: string) => {
  // URLSearchParams escapes the "&" in a name like "best & last.png"; unescaped, the path would
  // end there.
  const url = `game://game/screenshot?${new URLSearchParams({ path })}`;
  return (await handle(new Request(url, { method: 'PUT', body: 'pixels' }))).ok;
};

test('the desktop package writes screenshots, and no other files', async () => {
  const pictures = makeFolder();
  const handle = await startPackage(pictures);
  const put = (path: string) => putScreenshot(handle, path);

  expect(await put('My game/best & last.png')).toBe(true);
  expect(await put(join(pictures, 'absolute.png'))).toBe(true);
  expect(await put('start.sh')).toBe(false);
  // This must follow the write of absolute.png: the path is refused because a file stands where a
  // folder would be needed.
  expect(await put('absolute.png/inside.png')).toBe(false);
  expect(readdirSync(pictures).sort()).toEqual(['My game', 'absolute.png']);
  expect(readFileSync(join(pictures, 'My game/best & last.png'), 'utf8')).toBe('pixels');
});

// The file has ten bytes, 0 to 9. Offset 7 leaves three of them, sent as part 7-9 of 10; offset 0
// is the whole file and a plain 200; offset 10 lies just past the end and gets 416 with the size
// alone.
test.each([
  [undefined, 200, '0123456789', null],
  ['bytes=0-', 200, '0123456789', null],
  ['bytes=7-', 206, '789', 'bytes 7-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
])('the desktop package sends what follows an offset in a file: %s', async (range, status, text, place) => {
  const folder = makeFolder();
  writeFileSync(join(folder, 'song.mp3'), '0123456789');
  const handle = await startPackage(folder);
  const response = await handle(new Request('game://game/song.mp3', { headers: range ? { range } : {} }));
  expect([response.status, await response.text()]).toEqual([status, text]);
  expect(response.headers.get('content-range')).toBe(place);
});

test('screenshots on Windows are named as the system allows', async () => {
  const pictures = makeFolder();
  const handle = await startPackage(pictures, { platform: 'win32' });
  expect(await putScreenshot(handle, 'Dec 30, 10:11/Score: 7?.png')).toBe(true);
  // Colons and the question mark become underscores, while the slash still separates folder and
  // file.
  expect(readdirSync(pictures, { recursive: true })).toContain(join('Dec 30, 10_11', 'Score_ 7_.png'));
});

test('the menu of a Mac has nothing that starts the game anew', async () => {
  for (const platform of ['darwin', 'linux']) {
    const setApplicationMenu = vi.fn();
    await startPackage(makeFolder(), { platform, setApplicationMenu });
    expect(setApplicationMenu).toHaveBeenCalledTimes(platform === 'darwin' ? 1 : 0);
    // The fake buildFromTemplate returns its template unchanged, so the recorded calls contain the
    // roles as readable text.
    expect(JSON.stringify(setApplicationMenu.mock.calls)).not.toMatch(/reload|viewMenu/i);
  }
});

// Only the first row has characters that Windows forbids in names: the colon and both quotes each
// turn into an underscore. The same kind of name on a Mac changes nothing.
test.each([
  ['win32', 'Cats: The "Game"', ['Cats_ The _Game_']],
  ['win32', 'Cats', []],
  ['darwin', 'Cats: The Game', []],
])(
  'saved data only leaves its usual folder where that has no valid name: %s, %s',
  async (platform, productName, folders) => {
    const data = makeFolder();
    const setPath = vi.fn();
    await startPackage(data, { productName, platform, setPath });
    expect(setPath.mock.calls).toEqual(folders.map((folder) => ['userData', join(data, folder)]));
    // Setting the path is not enough, the folder must exist by then as well.
    expect(readdirSync(data)).toEqual(folders);
  },
);

// The columns are whether two copies may run, whether this copy got the lock, and how often it
// must exit. Since exit is a mock, the script runs on after it and startPackage still resolves.
test.each([
  [false, true, 0],
  [false, false, 1],
  [true, false, 0],
])('a second copy only runs if the game is played together: %s', async (mayRunTwice, isFirst, exits) => {
  const exit = vi.fn();
  await startPackage(makeFolder(), { mayRunTwice, requestSingleInstanceLock: () => isFirst, exit });
  expect(exit).toHaveBeenCalledTimes(exits);
});
