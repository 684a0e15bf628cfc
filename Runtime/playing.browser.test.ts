import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { gzipSync } from 'node:zlib';
import type { GameData } from '@core/tables/savedFormat';
import { drawing } from '@core/testing/drawing';
import { launchBrowser } from '@core/testing/launchBrowser';
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { afterAll, expect, onTestFinished, test } from 'vitest';
import { getColors } from './testing/getColors';
import { openGame } from './testing/openGame';
import { smallGame, smallGameCode } from './testing/smallGame';

afterAll(closeBrowser);

const getText = ({ page }: OpenedPage, object: string) =>
  page.evaluate(
    (name) =>
      (
        window as never as {
          gamePage: {
            game: {
              getSceneStack(): { getCurrentScene(): { getObjects(name: string): { getText(): string }[] } };
            };
          };
        }
      ).gamePage.game
        .getSceneStack()
        .getCurrentScene()
        .getObjects(name)[0]
        ?.getText(),
    object,
  );

test('a small game plays: with a key held down, the runner collects all coins', async () => {
  const game = await openGame({ data: smallGame, code: smallGameCode, options: { isPreview: true } });
  expect(await getText(game, 'ScoreText')).toBe('Score: 0');
  await game.page.keyboard.down('ArrowRight');
  await expect.poll(() => getText(game, 'ScoreText')).toBe('Score: 3');
  expect(game.messages).toEqual([]);
  await game.close();
});

test('a game that is opened from disk says that it needs a web server', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-disk-'));
  const template = readFileSync('dist/Runtime/index.html', 'utf8');
  const scripts = ['vnrt.js', 'vnrt-2d.js'].map(
    (name) => `<script src="${resolve('dist/Runtime', name)}"></script>`,
  );
  const game = `<script>vnrt.projectData = ${JSON.stringify(smallGame)};\n${smallGameCode}</script>`;
  writeFileSync(join(folder, 'index.html'), template.replace('<!--SCRIPTS-->', [...scripts, game].join('')));
  writeFileSync(join(folder, 'data.js'), '');
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  const page = await browser.newPage();
  await page.goto(pathToFileURL(join(folder, 'index.html')).href);
  await page.getByText('This game needs a web server').waitFor();
});

const block = (name: string, texture: string) => ({
  name,
  type: 'TiledSpriteObject::TiledSprite',
  content: { texture, width: 100, height: 100 },
});

test('what is missing or broken is reported once, and the rest of the game plays', async () => {
  const data: GameData = {
    resources: {
      resources: [
        { kind: 'image', name: 'gone', file: 'gone.png' },
        { kind: 'image', name: 'broken', file: 'broken.png' },
        { kind: 'audio', name: 'noise', file: 'noise.mp3' },
        { kind: 'image', name: 'good', file: drawing(8, 8, '<rect width="8" height="8" fill="#00ff00"/>') },
      ],
    },
    layouts: [
      {
        name: 'Scene',
        objects: [block('Gone', 'gone'), block('Unknown', 'nowhere'), block('Good', 'good')],
        instances: [
          { name: 'Gone' },
          { name: 'Unknown', x: 200 },
          { name: 'Good', x: 400 },
          { name: 'Ghost' },
        ],
      },
    ],
  };
  const code = `vnrt.registerSceneCode('Scene', (scene) => {
    const { evtTools } = vnrt;
    return () => {
      evtTools.sound.playSound(scene, 'noise', false, 100, 1);
      vnrt.guard('The JavaScript of event 1 failed', () => { undefinedName.doSomething(); });
      for (const good of scene.getObjects('Good')) good.setX(500);
    };
  });`;
  const files = { 'broken.png': 'no picture', 'noise.mp3': 'no sound' };
  const game = await openGame({ data, code, files, options: { isPreview: true } });
  const getSaid = () => game.messages.join('\n');
  for (const part of [
    'The image "gone" can\'t be loaded (gone.png)',
    'The image "broken" can\'t be loaded (broken.png)',
    'There is no image "nowhere"',
    '"Ghost" can\'t be created',
    'noise',
    'The JavaScript of event 1 failed: undefinedName is not defined',
  ])
    await expect.poll(getSaid).toContain(part);
  await game.page.waitForTimeout(300);
  expect(getSaid().match(/undefinedName is not defined/g)?.length, 'not once a frame').toBeLessThan(4);
  const [missing, good] = await getColors(game, [
    [4, 4],
    [550, 50],
  ]);
  expect(missing, 'a picture that is seen').not.toBe('#000000');
  expect(good).toBe('#00ff00');
  await game.close();
});

test('a lighting layer darkens what is below it, except for its lights', async () => {
  const file = drawing(8, 8, '<rect width="8" height="8" fill="#fff"/>');
  const game = await openGame({
    data: {
      resources: { resources: [{ kind: 'image', name: 'white', file }] },
      layouts: [
        {
          name: 'Scene',
          objects: [
            { ...block('Wall', 'white'), content: { texture: 'white', width: 800, height: 600 } },
            block('Light', 'white'),
          ],
          layers: [
            { name: '' },
            {
              name: 'Lighting',
              isLightingLayer: true,
              ambientLightColorR: 64,
              ambientLightColorG: 0,
              ambientLightColorB: 128,
            },
          ],
          instances: [{ name: 'Wall' }, { name: 'Light', layer: 'Lighting', x: 100, y: 100 }],
        },
      ],
    },
    options: { isPreview: true },
  });
  expect(
    await getColors(game, [
      [20, 20],
      [150, 150],
    ]),
  ).toEqual(['#400080', '#ffffff']);
  await game.close();
});

test('a background looks the same however far it has scrolled, also on phones', async () => {
  const halves =
    '<rect width="32" height="64" fill="#f00"/><rect x="32" width="32" height="64" fill="#00f"/>';
  const content = { texture: 'halves', width: 800, height: 600 };
  const game = await openGame({
    data: {
      resources: { resources: [{ kind: 'image', name: 'halves', file: drawing(64, 64, halves) }] },
      layouts: [
        { name: 'Scene', objects: [{ ...block('Sky', 'halves'), content }], instances: [{ name: 'Sky' }] },
      ],
    },
    code: `
      window.shaders = [];
      const { shaderSource } = WebGL2RenderingContext.prototype;
      WebGL2RenderingContext.prototype.shaderSource = function (shader, source) {
        window.shaders.push(source);
        shaderSource.call(this, shader, source);
      };
      vnrt.registerSceneCode('Scene', (scene) => () => scene.getObjects('Sky')[0].setXOffset(64e7));`,
  });
  const places: [number, number][] = [16, 48, 720].map((x) => [x, 300]);
  await expect.poll(() => getColors(game, places)).toEqual(['#ff0000', '#0000ff', '#ff0000']);
  // They calculate with 16 bits there when they ask for less.
  expect(await game.page.evaluate(`shaders.filter((source) => /mediump[^]*sampler2D/.test(source))`)).toEqual(
    [],
  );
  await game.close();
});

test('between two pixels, images show nothing of their opposite edges', async () => {
  const halves =
    '<rect width="64" height="32" fill="#0a0"/><rect y="32" width="64" height="32" fill="#a00"/>';
  const content = { texture: 'grass', width: 64, height: 64 };
  const hill = {
    name: 'Hill',
    type: 'Sprite',
    animations: [{ directions: [{ sprites: [{ image: 'grass' }] }] }],
  };
  const game = await openGame({
    data: {
      resources: { resources: [{ kind: 'image', name: 'grass', file: drawing(64, 64, halves) }] },
      layouts: [
        {
          name: 'Scene',
          objects: [{ ...block('Ground', 'grass'), content }, hill],
          instances: [
            { name: 'Ground', x: 0, y: 100, customSize: true, width: 640, height: 64 },
            { name: 'Hill', x: 700, y: 100 },
          ],
        },
      ],
    },
    code: `vnrt.registerSceneCode('Scene', (scene) => () => scene.getLayer('').setCameraY(300.7));`,
  });
  const tops: [number, number][] = [32, 600, 732].map((x) => [x, 99]);
  await expect.poll(() => getColors(game, tops)).toEqual(Array(3).fill('#00aa00'));
  await game.close();
});

test('a line of Hebrew begins on the right, and its punctuation ends it on the left', async () => {
  const line = { name: 'Line', type: 'TextObject::Text', content: { characterSize: 60, color: '0;255;0' } };
  const game = await openGame({
    data: {
      layouts: [{ name: 'Scene', objects: [line], instances: [{ name: 'Line', x: 0, y: 0 }] }],
    },
    code: `vnrt.registerSceneCode('Scene', (scene) => {
      scene.getObjects('Line')[0].setText('\\u05d0          \\u2588\\u2588');
      return () => {};
    });`,
  });
  const points: [number, number][] = [10, 30, 50, 130].map((x) => [x, 35]);
  await expect.poll(() => getColors(game, points)).toEqual([...Array(3).fill('#00ff00'), '#000000']);
  await game.close();
});

test('pixel art of odd width that the camera follows neither trembles nor loses columns', async () => {
  const width = 15;
  const columns = Array.from(
    { length: width },
    (_, x) => `<rect x="${x}" width="1" height="${width}" fill="rgb(${x * 10 + 60},0,0)"/>`,
  );
  const sprites = [{ image: 'hero' }];
  const file = drawing(width, width, columns.join(''));
  const game = await openGame({
    data: {
      properties: { pixelsRounding: true },
      resources: { resources: [{ kind: 'image', name: 'hero', smoothed: false, file }] },
      layouts: [
        {
          name: 'Scene',
          objects: [{ name: 'Hero', type: 'Sprite', animations: [{ directions: [{ sprites }] }] }],
          instances: [{ name: 'Hero', x: 200, y: 150 }],
        },
      ],
    },
  });
  const looks = await game.page.evaluate<string[]>(`(() => {
    gamePage.requestFrame = () => {};
    const { canvas } = gamePage;
    const gl = canvas.getContext('webgl2');
    const row = new Uint8Array(canvas.width * 4);
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const [hero] = scene.getObjects('Hero');
    const looks = new Set();
    for (let frame = 0; frame < 100; frame++) {
      hero.setX(200 + frame * 3.3333);
      scene.getLayer('').setCameraX(hero.getCenterXInScene());
      scene.getLayer('').setCameraY(hero.getCenterYInScene());
      gamePage.draw();
      gl.readPixels(0, canvas.height / 2, canvas.width, 1, gl.RGBA, gl.UNSIGNED_BYTE, row);
      looks.add(row.filter((_, index) => index % 4 === 0).join());
    }
    return [...looks];
  })()`);
  expect(looks).toHaveLength(1);
  expect(looks[0]!.split(',').filter((red) => red !== '0')).toHaveLength(width);
  await game.close();
});

test('layers of a custom object are shown and hidden, also when nothing else of it changes', async () => {
  const file = drawing(8, 8, '<rect width="8" height="8" fill="#0f0"/>');
  const panel = {
    name: 'Panel',
    defaultVariant: {
      objects: [block('Lamp', 'green')],
      layers: [{ name: '' }, { name: 'Glow' }],
      instances: [{ name: 'Lamp', layer: 'Glow' }],
    },
  };
  const game = await openGame({
    data: {
      resources: { resources: [{ kind: 'image', name: 'green', file }] },
      eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [panel] }],
      layouts: [
        { name: 'Scene', objects: [{ name: 'Panel', type: 'Ui::Panel' }], instances: [{ name: 'Panel' }] },
      ],
    },
    code: `vnrt.registerObject('Ui::Panel', vnrt.CustomRuntimeObject);`,
  });
  const look = () => getColors(game, [[20, 20]]);
  await expect.poll(look).toEqual(['#00ff00']);
  for (const [isShown, color] of [
    [false, '#000000'],
    [true, '#00ff00'],
  ]) {
    await game.page.evaluate(`{
      const [panel] = gamePage.game.getSceneStack().getCurrentScene().getObjects('Panel');
      panel.children.getLayer('Glow').show(${isShown});
    }`);
    expect(await look()).toEqual([color]);
  }
  await game.close();
});

test('objects that are deleted by the hundred leave the others where they were', async () => {
  const image = (name: string) => ({
    kind: 'image',
    name,
    file: drawing(8, 8, `<rect width="8" height="8" fill="${name}"/>`),
  });
  const game = await openGame({
    data: {
      resources: { resources: [image('#ff0000'), image('#00ff00'), image('#0000ff')] },
      layouts: [
        {
          name: 'Scene',
          objects: [block('Floor', '#00ff00'), block('Fog', '#ff0000'), block('Post', '#0000ff')],
          instances: [
            { name: 'Post', zOrder: 3, x: 200 },
            ...Array.from({ length: 100 }, () => ({ name: 'Fog', zOrder: 2 })),
            { name: 'Floor', zOrder: 1, customSize: true, width: 800, height: 100 },
          ],
        },
      ],
    },
    code: `vnrt.registerSceneCode('Scene', (scene) => () => {
      if (scene.getFrameNumber() === 3) for (const fog of scene.getObjects('Fog')) fog.deleteFromScene();
    });`,
  });
  const look = () =>
    getColors(game, [
      [50, 50],
      [250, 50],
    ]);
  await expect.poll(look).toEqual(['#00ff00', '#0000ff']);
  expect(game.messages).toEqual([]);
  await game.close();
});

test('sprites are drawn where they are, also when some have moved while they were hidden', async () => {
  const image = (name: string) => ({
    kind: 'image',
    name,
    file: drawing(8, 8, `<rect width="8" height="8" fill="${name}"/>`),
  });
  const colors = ['#ff0000', '#00ff00', '#0000ff'];
  const game = await openGame({
    data: {
      resources: { resources: colors.map(image) },
      layouts: [
        {
          name: 'Scene',
          objects: colors.map((color) => ({
            name: color,
            type: 'Sprite',
            animations: [{ directions: [{ sprites: [{ image: color }] }] }],
          })),
          instances: colors.map((name, index) => ({ name, x: index * 100 })),
        },
      ],
    },
  });
  await game.page.evaluate('gamePage.requestFrame = () => {}');
  /** The colours at the left of the three columns, in the row of that height. */
  const look = async (change: string, y: number) => {
    await game.page.evaluate(`{
      const [red, green, blue] = gamePage.game.getSceneStack().getCurrentScene().getAllInstances();
      ${change}
      gamePage.draw();
    }`);
    const picture = getColors(
      game,
      [0, 100, 200].map((x) => [x + 4, y + 4] as [number, number]),
    );
    await game.page.evaluate('gamePage.draw()');
    return picture;
  };
  const [red, green, blue, none] = [...colors, '#000000'];
  expect(await look('red.hide();', 0)).toEqual([none, green, blue]);
  expect(await look('red.setPosition(200, 100);', 0)).toEqual([none, green, blue]);
  expect(await look('red.show(); green.setPosition(0, 100);', 100)).toEqual([green, none, red]);
  expect(await look('blue.setAngle(90); blue.setPosition(100, 100);', 100)).toEqual([green, blue, red]);
  await game.close();
});

test('an empty game for two dimensions is small', () => {
  const files = ['index.html', 'vnrt.js', 'vnrt-2d.js'].map((name) => readFileSync(`dist/Runtime/${name}`));
  const size = files.reduce((sum, file) => sum + gzipSync(file).length, 0);
  expect(size).toBeLessThan(250_000);
});

test('scenes that end and texts that change leak nothing', async () => {
  const scene = (name: string) => ({
    name,
    objects: [
      { name: 'Pen', type: 'PrimitiveDrawing::Drawer', content: {} },
      { name: 'Title', type: 'TextObject::Text', content: { text: 'Hello' } },
    ],
    instances: [{ name: 'Pen' }, { name: 'Title' }],
  });
  const game = await openGame({ data: { layouts: [scene('First'), scene('Second')] } });
  const devTools = await game.page.context().newCDPSession(game.page);
  /** Unreachable objects are collected before counting. */
  const count = async (prototype: string): Promise<number> => {
    const { result } = await devTools.send('Runtime.evaluate', { expression: prototype });
    const found = await devTools.send('Runtime.queryObjects', { prototypeObjectId: result.objectId! });
    const { objectId } = found.objects;
    const functionDeclaration = 'function () { return this.length; }';
    const { result: length } = await devTools.send('Runtime.callFunctionOn', {
      objectId,
      functionDeclaration,
    });
    await devTools.send('Runtime.releaseObject', { objectId: objectId! });
    return length.value;
  };
  const countAll = () =>
    Promise.all(
      ['vnrt.RuntimeScene', 'vnrt.pixi.Container', 'new vnrt.pixi.Graphics().context.constructor'].map(
        (name) => count(`(${name}).prototype`),
      ),
    );
  const change = (times: number) =>
    game.page.evaluate(`for (let i = 0; i < ${times}; i++) {
      const scenes = gamePage.game.getSceneStack();
      scenes.replace(i % 2 ? 'First' : 'Second');
      scenes.getCurrentScene().getObjects('Pen')[0].drawCircle(100, 100, 50);
      scenes.getCurrentScene().getObjects('Title')[0].setText(String(i));
      gamePage.draw();
    }`);
  await change(2);
  const before = await countAll();
  await change(20);
  const after = await countAll();
  for (const [index, length] of after.entries()) expect(length).toBeLessThan(before[index]! + 5);
  const texts = 'Object.keys(gamePage.game.renderer.renderer.canvasText._activeTextures).length';
  expect(await game.page.evaluate(texts)).toBeLessThan(5);
  await game.close();
});
