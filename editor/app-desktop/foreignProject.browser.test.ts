/** A project from a stranger, in the whole program. */
import { execFileSync } from 'node:child_process';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { crc32, deflateSync } from 'node:zlib';
import { expect, onTestFinished, test } from 'vitest';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { openProject, writeProject } from './testing/openProject';
import { runCommand } from './testing/runCommand';
import { shareProgram } from './testing/shareProgram';
import { waitForShortcuts } from './testing/visitEditors';

/** A square of a colour that compresses to a thousandth. */
function makeBlackPng(size: number): Buffer {
  // A PNG chunk consists of a length, a type, the data and a checksum. The length counts the data
  // alone, while the checksum covers the type too. Both numbers are written into one buffer of 8
  // bytes and placed on either side of the content, so an empty IEND takes 12 bytes.
  const chunk = (type: string, data: Buffer) => {
    const content = Buffer.concat([Buffer.from(type), data]);
    const numbers = Buffer.alloc(8);
    numbers.writeUInt32BE(data.length);
    numbers.writeUInt32BE(crc32(content), 4);
    return Buffer.concat([numbers.subarray(0, 4), content, numbers.subarray(4)]);
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(size);
  header.writeUInt32BE(size, 4);
  // One bit for each pixel. The bytes after it stay 0, which means greyscale without interlacing.
  header[8] = 1;
  // A row is a filter byte and an eighth of a byte for each pixel, so the size must be a multiple
  // of 8. For 16,000 that makes 2,001 bytes in each of 16,000 rows: 32 MB of zeros before
  // compression.
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(Buffer.alloc((size / 8 + 1) * size))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/** A 3D model with a triangle for each of its textures. */
const makeModel = (textures: string[]): string => {
  const corners = Buffer.from(new Float32Array([0, 0, 0, 1, 0, 0, 0, 1, 0]).buffer);
  // Nodes, meshes, materials, textures and images are linked by the same index: node 2 shows mesh
  // 2, which has material 2 and so image 2. The three corners are shared by every mesh.
  const forEach = (make: (index: number) => object) => textures.map((_, index) => make(index));
  return JSON.stringify({
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: textures.map((_, index) => index) }],
    nodes: forEach((mesh) => ({ mesh })),
    meshes: forEach((material) => ({ primitives: [{ attributes: { POSITION: 0 }, material }] })),
    materials: forEach((index) => ({ pbrMetallicRoughness: { baseColorTexture: { index } } })),
    textures: forEach((source) => ({ source })),
    images: textures.map((uri) => ({ uri })),
    accessors: [
      { bufferView: 0, componentType: 5126, count: 3, type: 'VEC3', min: [0, 0, 0], max: [1, 1, 0] },
    ],
    bufferViews: [{ buffer: 0, byteLength: corners.length }],
    buffers: [
      {
        byteLength: corners.length,
        uri: `data:application/octet-stream;base64,${corners.toString('base64')}`,
      },
    ],
  });
};

const open = shareProgram(openProject);

test('its game gets a file outside of its folder only after the user has confirmed it', async () => {
  // Three ways to reach outside: a file in the parent folder, the parent folder itself, and a
  // resource that lies inside but is named like the parent.
  const resources = [
    { kind: 'json', name: 'loot', file: '../secret.json' },
    { kind: 'json', name: 'folder', file: '..' },
    { kind: 'json', name: '..', file: 'plain' },
  ];
  // With code in it, a game gets all resources.
  const events = [{ type: 'BuiltinCommonInstructions::JsCode', inlineCode: ['window.isPlaying = true;'] }];
  const editor = await open((folder) => {
    // The parent of the project's folder is the home of the editor, where the question below
    // expects the file.
    writeFileSync(join(folder, '..', 'secret.json'), '"secret"');
    writeFileSync(join(folder, 'plain'), '1');
    writeProject(folder, { resources: { resources }, layouts: [{ name: 'Scene', events }] });
  });

  // The refusal comes first. The question has to appear again in the second round, so leaving the
  // files out once must not settle it.
  for (const [answer, status] of [
    ['Leave them out', 404],
    ['Include them', 200],
  ] as const) {
    await editor.page.click('#toolbar-preview-button');
    await editor.page.getByText(join(editor.home, 'secret.json')).waitFor();
    await editor.page.getByRole('button', { name: answer }).click();
    const game = await editor.waitForPage((page) => page.url().startsWith('http://play-'));
    // Set by the code in the scene's events, so the game runs in both cases, with the file or
    // without.
    await game.waitForFunction('window.isPlaying');
    // Asks from within the game, under the name that the file would have there. The first game
    // isn't closed, so the second round may find its page again, and the status can take a moment
    // to change.
    await expect
      .poll(() => game.evaluate('fetch("assets/secret.json").then(({ status }) => status)'))
      .toBe(status);
  }
});

test('neither tile maps that unpack to gigabytes, nor links and pipes, nor odd settings harm the editor', async () => {
  const { page } = await open((folder) => {
    // Each file that never ends would take one of the threads with which the program reads and writes.
    const pipes = Array.from({ length: 6 }, (_, index) => `pipe${index}`);
    // Reading a named pipe waits until somebody writes to it, and here nobody does.
    execFileSync('mkfifo', pipes, { cwd: folder });
    // A link to the root of the file system in the place of the assets: following it would lead
    // through the whole disk.
    symlinkSync('/', join(folder, 'assets'));
    // Zstandard blocks of 2 MB each, which repeat one byte.
    const blocks = Array(1000).fill([0xfa, 0xff, 0xff, 0]).flat();
    // A thousand blocks of four bytes are 4 KB in the file and 2 GB once unpacked, for a map that
    // declares a single tile.
    const data = Buffer.from([0x28, 0xb5, 0x2f, 0xfd, 0, 0xa0, ...blocks, 3, 0, 0, 0]).toString('base64');
    const layers = [{ type: 'tilelayer', compression: 'zstd', data }];
    writeFileSync(
      join(folder, 'map.json'),
      JSON.stringify({ width: 1, height: 1, tilewidth: 16, tileheight: 16, tilesets: [], layers }),
    );
    // 16 million tiles, each with a shape.
    const side = 4000;
    // Each tile is the number 1 in four bytes, lowest first: 4 × 4,000 × 4,000 is 64 MB. Unlike
    // the first map, this one has exactly the size that it declares.
    const tiles = deflateSync(Buffer.alloc(4 * side * side, Buffer.from([1, 0, 0, 0]))).toString('base64');
    // Written once, for the only tile of the set, but it applies at each of the 16 million places.
    const shapes = { objects: [{ x: 0, y: 0, width: 8, height: 8 }] };
    writeFileSync(
      join(folder, 'full.json'),
      JSON.stringify({
        ...{ width: side, height: side, tilewidth: 16, tileheight: 16 },
        tilesets: [{ image: 'tiles', columns: 1, tiles: [{ id: 0, objectgroup: shapes }] }],
        layers: [{ id: 1, type: 'tilelayer', compression: 'zlib', data: tiles }],
      }),
    );
    // The pipes are images of sprites, which gives the editor a reason to read them. The full map
    // is used twice, once to be drawn and once for its shapes.
    const objects = [
      { name: 'Map', type: 'TileMap::TileMap', content: { tilemapJsonFile: 'map' } },
      { name: 'Full', type: 'TileMap::TileMap', content: { tilemapJsonFile: 'full' } },
      { name: 'Shapes', type: 'TileMap::CollisionMask', content: { tilemapJsonFile: 'full' } },
      ...pipes.map((image) => ({
        name: image,
        type: 'Sprite',
        animations: [{ directions: [{ sprites: [{ image }] }] }],
      })),
    ];
    // The costly objects are in the second scene. The first is empty, so that the test decides
    // when they are loaded.
    writeProject(folder, {
      resources: {
        resources: [
          ...['map', 'full'].map((name) => ({ kind: 'tilemap', name, file: `${name}.json` })),
          ...pipes.map((name) => ({ kind: 'image', name, file: name })),
        ],
      },
      layouts: [
        { name: 'First', layers: [{ name: '' }] },
        {
          name: 'Bomb',
          layers: [{ name: '' }],
          objects,
          instances: ['Map', 'Full', 'Shapes'].map((name) => ({ name, x: 350, y: 300 })),
        },
      ],
    });
    // If these shortcuts were adopted, Control+S would toggle the grid, and the wait for the saved
    // message below would fail.
    writeFileSync(
      join(folder, 'varnoth-settings.yaml'),
      `preferences: { eventsSheetZoomLevel: 10000, backdropClickBehavior: apply }
shortcuts: { SAVE_PROJECT: F2, TOGGLE_GRID: CmdOrCtrl+KeyS }`,
    );
  });
  // Listening starts before the scene is opened, so that the message can't come too early.
  const problem = page.waitForEvent('console', (message) => message.text().includes('Tilemap JSON'));
  await page.click('#main-toolbar-project-manager-button');
  await page.getByText('Bomb').first().dblclick();
  expect((await problem).text()).toContain("don't fit");

  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
  await page.getByText('Project properly saved').waitFor();
  const preferences = await page.evaluate(() => JSON.parse(localStorage.getItem('vn-preferences')!));
  // Shows that preferences have been stored at all. Without this, the checks for absent names
  // would pass on an empty object.
  expect(Object.keys(preferences)).toContain('trustedProjects');
  for (const name of ['backdropClickBehavior', 'userShortcutMap', 'eventsSheetZoomLevel'])
    expect(preferences).not.toHaveProperty(name);
});

test('images and models that unfold to billions of shapes, take hours or fill the memory are named, and not drawn', async () => {
  // Twelve resources share one file of 16,000 × 16,000 pixels. Each is 256 megapixels, and
  // together they are 3,072.
  const huge = Array.from({ length: 12 }, (_, index) => `huge${index}`);
  const images = ['bomb', 'data', 'slow', ...huge];
  const { page } = await open((folder) => {
    // Every group but the last uses the next one ten times. With 20 groups that is 19 steps of
    // ten, so drawing the first means drawing the one path 10 to the 19th times, from a few
    // kilobytes of text.
    const levels = Array.from({ length: 20 }, (_, level) => {
      const next = level < 19 ? `<use href="#l${level + 1}"/>`.repeat(10) : '<path d="M0 0h9v9z"/>';
      return `<g id="l${level}">${next}</g>`;
    });
    const bomb = `<svg xmlns="http://www.w3.org/2000/svg" width="99" height="99">${levels.join('')}</svg>`;
    writeFileSync(join(folder, 'bomb.svg'), bomb);
    // Nothing is nested here. The time goes into noise that is computed anew for each of 90
    // shapes, which are up to 8,000 pixels wide and high.
    const slow = `<filter id="f"><feTurbulence numOctaves="255"/></filter>${'<path filter="url(#f)" d="M0 0h8000v8000z"/>'.repeat(90)}`;
    writeFileSync(
      join(folder, 'slow.svg'),
      `<svg xmlns="http://www.w3.org/2000/svg" width="8000" height="8000">${slow}</svg>`,
    );
    writeFileSync(join(folder, 'huge.png'), makeBlackPng(16_000));
    // The queries make four addresses of the same file, so the model has four textures of 256
    // megapixels, 1,024 in all.
    writeFileSync(join(folder, 'model.glb'), makeModel([0, 1, 2, 3].map((index) => `huge.png?${index}`)));
    // Names that are missing here get huge.png. The entry "data" is the nested picture again, but
    // within the project file instead of beside it.
    const files: Record<string, string> = {
      bomb: 'bomb.svg',
      slow: 'slow.svg',
      data: `data:image/svg+xml;base64,${Buffer.from(bomb).toString('base64')}`,
    };
    writeProject(folder, {
      resources: {
        resources: [
          ...images.map((name) => ({ kind: 'image', name, file: files[name] ?? 'huge.png' })),
          { kind: 'model3D', name: 'model', file: 'model.glb' },
        ],
      },
      layouts: [
        { name: 'First', layers: [{ name: '' }] },
        {
          name: 'Gallery',
          layers: [{ name: '' }],
          objects: [
            ...images.map((image) => ({
              name: image,
              type: 'Sprite',
              animations: [{ directions: [{ sprites: [{ image }] }] }],
            })),
            { name: 'model', type: 'Scene3D::Model3DObject', content: { modelResourceName: 'model' } },
          ],
          instances: [...images, 'model'].map((name, index) => ({ name, x: index * 50, y: 300 })),
        },
      ],
    });
  });
  // Collected from before the scene is opened, because the messages of so many resources may come
  // in any order.
  const problems: string[] = [];
  page.on('console', (message) => problems.push(message.text()));
  await page.click('#main-toolbar-project-manager-button');
  await page.getByText('Gallery').first().dblclick();
  // The colon after the name matters: without it, a message about huge10 would also count for
  // huge1.
  for (const name of [...images, 'model'])
    await expect
      .poll(() => problems.find((problem) => problem.includes(`for resource ${name}:`)))
      .toMatch(
        /repeats its parts|takes too long to draw|16,?000 × 16,?000 pixels|more than 1,?000 megapixels/,
      );
  // The last checks are about the editor itself: it still lists the objects, reacts to keys and
  // saves.
  await page.locator('#objects-list').getByText('huge11').waitFor();
  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
  await page.getByText('Project properly saved').waitFor();
});

test('its export goes into no folder that it names, through no link, and over no file of the user', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-person-'));
  const at = (...names: string[]) => join(home, ...names);
  for (const folder of ['game', 'site', 'keys']) mkdirSync(at(folder));
  // Two files that must survive: one in the folder that the project names for its export, the
  // other behind the link made below. Both are read again at the end.
  for (const file of ['site/index.html', 'keys/index.html']) writeFileSync(at(file), 'mine');
  writeFileSync(
    at('game', 'game.json'),
    JSON.stringify({
      vnVersion: '5.0.0',
      properties: { latestCompilationDirectory: at('site') },
      layouts: [{ name: 'Scene' }],
    }),
  );
  // Exports through the command line, where no dialog can ask, so a refusal shows in the status
  // and the error text.
  const exportGame = () => runCommand(home, at('game', 'game.json'), 'EXPORT_HTML5_EXTERNAL');
  const expectRefusal = async (reason: string) => {
    expect(await exportGame()).toMatchObject({ status: 1, errors: expect.stringContaining(reason) });
    // Clears the place for the next case. Where build is a link, this removes the link and not the
    // folder that it leads to.
    rmSync(at('game', 'build'), { recursive: true });
  };

  // The first case: build exists, but leads to a folder outside of the project.
  symlinkSync(at('keys'), at('game', 'build'));
  await expectRefusal('would write through links');
  mkdirSync(at('game', 'build'));
  // The second case: build is a real folder, but holds a file that the user has written.
  writeFileSync(at('game', 'build', 'index.html'), 'mine');
  await expectRefusal('would replace files that no export has written');

  // With build gone, the same command succeeds and creates the folder beside the project, although
  // the project names another one.
  expect((await exportGame()).status).toBe(0);
  expect(existsSync(at('game', 'build', 'index.html'))).toBe(true);
  for (const file of ['site/index.html', 'keys/index.html'])
    expect(readFileSync(at(file), 'utf8')).toBe('mine');
  expect(existsSync(at('site', 'data.js'))).toBe(false);
});

test('it runs only after the user has agreed, once, wherever it is moved then', async () => {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-person-'));
  // Reassigned once the folder has been moved. The function open reads it at each call, and so
  // finds the project in its new place.
  let folder = join(home, 'game');
  mkdirSync(folder);
  // In this mode the scene editor would itself run the game, without any preview.
  const editorSettings = { gameEditorMode: 'embedded-game' };
  writeFileSync(
    join(folder, 'game.json'),
    JSON.stringify({ vnVersion: '5.0.0', layouts: [{ name: 'Scene', editorSettings }] }),
  );
  const open = () => openDesktopEditor({ folder: home, isFromElsewhere: true }, join(folder, 'game.json'));
  let editor = await open();
  // Looks up the editor when the test ends, and so closes the second one if the first has been
  // replaced.
  onTestFinished(async () => {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const question = () => editor.page.getByText('Do you trust this project?');
  // Searches the frames of all pages, since a game can run embedded in the editor as well as in a
  // window of its own.
  const isAnyGameOpen = () =>
    editor
      .getPages()
      .flatMap((page) => page.frames())
      .some((frame) => frame.url().startsWith('http://play-'));

  await question().waitFor();
  await editor.page.getByRole('button', { name: "Don't allow" }).click();
  // After the refusal the project stays open, and its scene appears on the canvas of the editor.
  await editor.page.waitForSelector('#instances-editor-canvas canvas');
  await editor.page.click('#toolbar-preview-button');
  await question().waitFor();
  // The click on preview has only brought the question back: until it is answered, no page or
  // frame holds a game.
  expect(isAnyGameOpen()).toBe(false);
  await editor.page.getByRole('button', { name: 'I trust this project' }).click();
  await editor.waitForPage((page) => page.url().startsWith('http://play-'));

  // The program has ended before the folder is moved, so the second one has to find the consent in
  // what was stored.
  await editor.close();
  folder = join(home, 'moved');
  renameSync(join(home, 'game'), folder);
  editor = await open();
  // Nothing is clicked after the restart: the embedded game starts by itself. Waiting for it first
  // gives the question time to appear, so its absence in the next check means something.
  await expect.poll(isAnyGameOpen).toBe(true);
  expect(await question().count()).toBe(0);
});
