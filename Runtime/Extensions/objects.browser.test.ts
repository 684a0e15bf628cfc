import { readFileSync } from 'node:fs';
import type { JsonRecord } from '@core/serialization/json';
import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { action, always, condition, when } from '@core/testing/writeEvents';
import { afterAll, afterEach, expect, test } from 'vitest';
import { file, objects, painting, resources, tiledMap, tiledTileset } from '../testing/extensionObjects';
import { vn } from '../testing/loadExtensions';

const [red, blue, black, placeholder] = ['#ff0000', '#0000ff', '#000000', '#ff3ba7'];

let game: PlayedGame;
afterEach(() => game.close());
afterAll(closeBrowser);

/** Each object has an instance at 100;100, unless others are given. */
async function play(
  shown: { name: string }[],
  scene: JsonRecord = {},
  files: object[] = [],
  properties: JsonRecord = {},
) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const instances = shown.map(({ name }) => ({ name, x: 100, y: 100 }));
  const variables = [{ name: 'Result', type: 'string', value: '' }];
  const layout = {
    name: 'Scene',
    r: 0,
    v: 0,
    b: 0,
    layers: [{ name: '' }],
    objects: shown,
    instances,
    variables,
    ...scene,
  };
  project.load({
    properties: { windowWidth: 800, windowHeight: 600, ...properties },
    resources: { resources: [...resources, ...files] },
    layouts: [layout, { name: 'Menu', layers: [{ name: '' }] }],
  } as JsonRecord);
  game = await playProject(project);
  await game.run(1);
}

/** Runs code in the game, where `it` is the first instance of the scene. */
const evaluate = (code: string) =>
  game.page.evaluate(
    `{ const scene = gamePage.game.getSceneStack().getCurrentScene(), [it, other] = scene.getAllInstances(); ${code} }`,
  );

const getColors = (...points: [x: number, y: number][]) =>
  evaluate(`gamePage.draw();
    const context = new OffscreenCanvas(800, 600).getContext('2d', { willReadFrequently: true });
    context.drawImage(gamePage.canvas, 0, 0);
    ${JSON.stringify(points)}.map(([x, y]) => '#' + [...context.getImageData(x, y, 1, 1).data.slice(0, 3)].map((part) => part.toString(16).padStart(2, '0')).join(''))`);

const getScripts = () =>
  game.page.evaluate(() =>
    [...document.scripts].flatMap(({ src }) => /Extensions\/([^?]*)\.js/.exec(src)?.[1] ?? []),
  );

test('a painted map draws what events change, and what the camera comes to', async () => {
  const rows = [Array.from({ length: 200 }, () => 0)];
  await play([objects.Painted], {
    instances: [{ name: 'Painted', stringProperties: painting(rows) }],
    events: [
      always(action('TileMap::TileMapBehavior::SetTileIdAtGrid', 'Painted', 'TileMap', '=', '1', '1', '0')),
    ],
  });
  expect(await getColors([12, 12], [28, 12])).toEqual([red, blue]);
  await evaluate(`it.removeTileAtGridCoordinates(0, 0); it.flipTileOnYAtGridCoordinates(2, 0, true)`);
  expect(await getColors([12, 12], [34, 2], [34, 14])).toEqual([black, red, '#ffffff']);
  await evaluate(`scene.getLayer('').setCameraX(200 * 16)`);
  expect(await getColors([396, 12], [404, 12])).toEqual([red, black]);
  expect(
    (await getScripts()).filter((path) => !path.startsWith('TileMap/') || /inflate|mask/i.test(path)),
  ).toEqual([]);
  expect(game.messages).toEqual([]);
});

test('with rounded pixels, a painted map lies beside a sprite without a step', async () => {
  const directions = [{ sprites: [{ image: 'tiles.png' }] }];
  await play(
    [objects.Painted, { name: 'Sprite', type: 'Sprite', animations: [{ directions }] } as { name: string }],
    {
      instances: [
        { name: 'Painted', x: 100, y: 100, stringProperties: painting([[0]]) },
        { name: 'Sprite', x: 100, y: 116 },
      ],
    },
    [],
    { pixelsRounding: true },
  );
  await evaluate(`scene.getLayer('').setCameraX(400 - 0.48)`);
  const edge = [100, 101].flatMap((x): [number, number][] => [
    [x, 112],
    [x, 128],
  ]);
  expect(await getColors(...edge)).toEqual([black, black, red, red]);
});

test('a Tiled map plays its animations, and shows the layers of its display mode', async () => {
  const layers = [
    { id: 1, type: 'tilelayer', data: [1, 0] },
    { id: 2, type: 'tilelayer', data: [0, 2], visible: false },
  ];
  const tilesets = [{ ...tiledTileset, tiles: [{ id: 0, animation: [{ tileid: 0 }, { tileid: 1 }] }] }];
  await play(
    [objects.Tiled],
    { events: [always(action('TileMap::SetTilemapJsonFile', 'Tiled', 'animated'))] },
    [file('tilemap', 'animated', tiledMap(2, [0, 0], { layers, tilesets }))],
  );
  const steps: [code: string, frames: number, colors: string[]][] = [
    ['', 0, [red, black]],
    ['', 20, [blue, black]],
    [`it.setDisplayMode('all'); it.setAnimationSpeedScale(2)`, 8, [red, blue]],
    [`it.setDisplayMode('index'); it.setDisplayedLayerIndex(2); it.setOpacity(51)`, 0, [black, '#000033']],
  ];
  for (const [code, frames, colors] of steps) {
    await evaluate(code);
    await game.run(frames);
    expect(await getColors([112, 112], [128, 112]), code).toEqual(colors);
  }
});

test('the tiles of several images are drawn in the order of the map, without the color that stands for transparency', async () => {
  const square = (color: string) => drawing(16, 16, `<path d="M0 0h16v16H0z" fill="${color}"/>`);
  const single = { columns: 1, tilecount: 1, tilewidth: 16, tileheight: 16 };
  const tilesets = [
    { ...single, firstgid: 1, image: '../art/red.png' },
    { firstgid: 2, source: 'tall.json' },
    { ...tiledTileset, firstgid: 3, transparentcolor: '#0000ff' },
  ];
  const tall = { ...single, image: 'tall.png', tileheight: 32 };
  const layers = [
    // The tall tile of the second row covers the first, and the tile after it covers nothing of it.
    { id: 1, type: 'tilelayer', data: [1, 1, 1, 2, 1, 4] },
    { id: 2, type: 'tilelayer', data: [0, 0, 1, 0, 0, 0], tintcolor: '#ff800000', offsetx: 16 },
  ];
  const embeds = (embeddedResourcesMapping: object) => JSON.stringify({ embeddedResourcesMapping });
  await play([{ ...objects.Tiled, content: { tilemapJsonFile: 'level' } } as { name: string }], {}, [
    file(
      'tilemap',
      'level',
      tiledMap(3, [0, 0, 0, 0, 0, 0], { layers, tilesets }),
      embeds({ '../art/red.png': 'red square', 'tall.json': 'tall tiles' }),
    ),
    file('tileset', 'tall tiles', tall, embeds({ 'tall.png': 'tall square' })),
    { kind: 'image', name: 'red square', file: square('red') },
    { kind: 'image', name: 'tall square', file: drawing(16, 32, '<path d="M0 0h16v32H0z" fill="#0f0"/>') },
  ]);
  const points = [
    [108, 108],
    [124, 108],
    [108, 124],
    [140, 124],
    [156, 108],
  ] as [number, number][];
  expect(await getColors(...points)).toEqual(['#00ff00', red, '#00ff00', black, '#800000']);
  expect(game.messages).toEqual([]);
});

test('texts are measured, wrapped, aligned and tinted', async () => {
  const bitmap = { ...objects.Bitmap, behaviors: [{ name: 'Tween', type: 'Tween::TweenBehavior' }] };
  await play([bitmap, objects.Rich], {
    instances: [
      { name: 'Bitmap', x: 100, y: 100 },
      { name: 'Rich', y: 300 },
    ],
  });
  const table: [code: string, result: unknown][] = [
    ['[it.getFontName(), it.getFontSize(), it.getWidth(), it.getHeight()]', ['Blocks', 16, 64, 16]],
    ['it.setScale(2); [it.getWidth(), it.getHeight()]', [128, 32]],
    ['it.setWrappingWidth(100); [it.isWrapping(), it.getWidth()]', [false, 128]],
    ['it.setWrapping(true); [it.getWidth(), it.getHeight()]', [100, 64]],
    [
      `other.setBBText('[b]one[/b] two'); window.line = other.getHeight(); other.setWidth(50); Math.round(other.getHeight() / line)`,
      2,
    ],
    [`other.setWrapping(false); other.setFontSize(40); Math.round(other.getHeight() / line)`, 2],
    [`other.setCharacterSize(20); Math.round(other.getHeight() / line)`, 1],
    [
      `window.width = other.getWidth(); for (const scale of [2, 3]) other.setScale(scale); [other.getWidth() / width, other.getHeight() / line]`,
      [3, 3],
    ],
  ];
  for (const [code, result] of table) expect(await evaluate(code), code).toEqual(result);
  await evaluate(`it.setText('A'); it.setTextAlignment('right'); it.setTint('0;255;0')`);
  expect(await getColors([104, 104], [172, 104])).toEqual([black, '#00ff00']);
  await evaluate(`it.getBehavior('Tween').addColorTween('a', '255;0;0', 'linear', 0.1, false)`);
  await game.run(10);
  expect(await getColors([172, 104])).toEqual([red]);

  await evaluate(`other.setBBText('[color=blurple]still there')`);
  await game.run(1);
  expect(game.messages).toEqual([
    'Error rendering BBText (invalid color or style in BBCode): [color=blurple]',
  ]);
});

test.each([
  ['', 'A', 'base=16 pages=1 alphaChnl=1 redChnl=0 greenChnl=0 blueChnl=0', 'gray'],
  [', of which no atlas was chosen', '😀', 'base=0 pages=1 alphaChnl=0 redChnl=4 greenChnl=4 blueChnl=4', ''],
])('the black of a bitmap font without transparency is not drawn%s', async (_, text, common, atlasName) => {
  const description = `info face="Gray" size=16
common lineHeight=16 ${common}
page id=0 file="gray"
char id=${text.codePointAt(0)} x=0 y=0 width=16 height=16 xoffset=0 yoffset=0 xadvance=16 page=0`;
  const atlas = drawing(16, 16, '<path d="M0 0h16v16H0z"/><path d="M0 0h8v16H0z" fill="#fff"/>');
  const content = {
    text,
    tint: '255;0;0',
    bitmapFontResourceName: 'gray font',
    textureAtlasResourceName: atlasName,
  };
  await play([{ ...objects.Bitmap, content } as { name: string }], { b: 255 }, [
    file('bitmapFont', 'gray font', description, '{"embeddedResourcesMapping":{"gray":"gray"}}'),
    { kind: 'image', name: 'gray', file: atlas },
  ]);
  expect(await getColors([104, 108], [112, 108])).toEqual([red, blue]);
});

test('a bitmap font with several images is sharp, however its lines are built', async () => {
  const description = `info face="Pages" size=16
common lineHeight=16 base=13 pages=2
page id=0 file="first.png"
page id=1 file="second.png"
char id=65 x=0 y=0 width=16 height=16 xoffset=0 yoffset=0 xadvance=16 page=0
char id=66 x=0 y=0 width=16 height=16 xoffset=0 yoffset=0 xadvance=16 page=1`;
  const half = (color: string) => drawing(16, 16, `<path d="M0 0h16v8H0z" fill="${color}"/>`);
  const content = { text: 'AB', bitmapFontResourceName: 'font of two', textureAtlasResourceName: 'red half' };
  const embedded = JSON.stringify({ embeddedResourcesMapping: { 'second.png': 'blue half' } });
  await play([{ ...objects.Bitmap, content } as { name: string }], {}, [
    file('bitmapFont', 'font of two', description, embedded),
    { kind: 'image', name: 'red half', file: half('red') },
    { kind: 'image', name: 'blue half', file: half('blue') },
  ]);
  const column = Array.from({ length: 20 }, (_, y) => [108, 98 + y] as [number, number]);
  expect(new Set((await getColors(...column)) as string[])).toEqual(new Set([black, red]));
  expect(await getColors([124, 104])).toEqual([blue]);
  expect(game.messages).toEqual([]);
});

test('a light stops at the tiles of an obstacle, as long as it is one', async () => {
  const wall = {
    ...objects.Painted,
    behaviors: [{ name: 'Obstacle', type: 'Lighting::LightObstacleBehavior' }],
  };
  await play([objects.Light, wall], {
    instances: [
      { name: 'Light', x: 100, y: 100 },
      { name: 'Painted', x: 120, y: 92, stringProperties: painting([[1]]) },
    ],
  });
  const getLit = async () =>
    ((await getColors([60, 100], [150, 100], [100, 230])) as string[]).map((color) => color !== black);
  expect(await getLit()).toEqual([true, false, false]);
  await evaluate('other.setX(70)');
  expect(await getLit()).toEqual([false, true, false]);
  await evaluate(`other.activateBehavior('Obstacle', false); it.setRadius(200); it.setColor('255;0;0')`);
  expect(await getLit()).toEqual([true, true, true]);
  expect(await getColors([60, 100])).toEqual([expect.stringMatching(/0000$/)]);
});

test('the player types into a text input, which follows the camera, the window and the scene', async () => {
  await play([objects.Input], {
    events: [
      when(
        [condition('TextInput::TextInputObject::IsInputSubmitted', 'Input')],
        [action('SetStringVariable', 'Result', '+', 'Input.Text()')],
      ),
    ],
  });
  const input = game.page.locator('input');
  await evaluate('it.focus()');
  await game.page.keyboard.press('End');
  await game.page.keyboard.type('ette\n');
  await game.run(3);
  expect([await game.look(['Result']), await evaluate('it.isFocused()')]).toEqual([
    { Result: 'Annet' },
    true,
  ]);
  const touch = (type: string) =>
    evaluate(`{
      const touches = [new Touch({ identifier: 0, target: gamePage.canvas })];
      gamePage.canvas.dispatchEvent(
        new TouchEvent('${type}', { changedTouches: touches, bubbles: true, cancelable: true }),
      );
    }`);
  await touch('touchstart');
  expect(await evaluate('it.isFocused()')).toBe(false);
  // An iPhone shows its keyboard when the field gets the focus in the handler of the touch, too.
  await evaluate(`window.focused = 0; document.querySelector('input').focus = () => focused++; it.focus()`);
  await evaluate(`HTMLElement.prototype.focus.call(document.querySelector('input'))`);
  await touch('touchend');
  expect(await evaluate('focused')).toBe(2);

  await evaluate(
    `scene.getLayer('').setCameraX(450); it.setInputType('Password'); it.setDisabled(true); it.setText('x')`,
  );
  await game.resize(400, 300);
  await game.run(1);
  expect(await input.boundingBox()).toEqual({ x: 25, y: 50, width: 150, height: 15 });
  expect([await input.getAttribute('type'), await input.isDisabled(), await input.inputValue()]).toEqual([
    'password',
    true,
    'x',
  ]);

  const steps: [code: string, isVisible: boolean][] = [
    [`scene.getLayer('').show(false)`, false],
    [`scene.getLayer('').show(true)`, true],
    [`gamePage.game.getSceneStack().push('Menu')`, false],
    ['gamePage.game.getSceneStack().pop()', true],
    ['it.deleteFromScene()', false],
  ];
  for (const [code, isVisible] of steps) {
    await evaluate(`void ${code}`);
    await game.run(1);
    expect(await input.isVisible(), code).toBe(isVisible);
  }
});

test('a skeleton plays animations, changes its skin and tells where its points are', async () => {
  await play([objects.Skeleton]);
  const point = `['X', 'Y', 'RotationWorld', 'RotationLocal', 'ScaleXWorld', 'ScaleYLocal'].map((name) => Math.round(it['getPointAttachment' + name]('hand', '')))`;
  const elapsed = 'it.getAnimationElapsedTime().toFixed(2)';
  const table: [code: string, frames: number, read: string, result: unknown][] = [
    ['', 0, '[it.getLeft(), it.getTop(), it.getWidth()].map(Math.round)', [84, 68, 32]],
    ['', 0, point, [120, 100, -90, 90, 2, 1]],
    ['it.flipX(true); it.setAngle(90)', 0, point, [100, 80, -0, 90, 2, 1]],
    [
      `it.flipX(false); it.setAngle(0); it.setAnimationName('Slide')`,
      30,
      `[Math.round(it.getPointAttachmentX('hand', 'hand')), it.hasAnimationEnded()]`,
      [180, false],
    ],
    ['it.pauseAnimation()', 60, elapsed, '0.50'],
    [
      `it.resumeAnimation(); it.setAnimationSpeedScale(2); it.setSkin('blue')`,
      16,
      '[it.hasAnimationEnded(), it.getSkin()]',
      [true, 'blue'],
    ],
    [
      `it.setAnimationMixingDuration(2); it.setAnimationIndex(0)`,
      30,
      `Math.round(it.getPointAttachmentX('hand', ''))`,
      180,
    ],
    // Another player of an online game changes the fields.
    [
      `it.setAnimationMixingDuration(0); it.setSkin(''); Object.assign(it, { animationIndex: 1, skinName: 'blue' }); it.showAgain()`,
      15,
      `[Math.round(it.getPointAttachmentX('hand', '')), it.getAnimationElapsedTime().toFixed(2)]`,
      [180, '0.50'],
    ],
    // Events that choose one after the other in each frame start the second only once. A single event starts it anew.
    ['it.setAnimationIndex(0); it.setAnimationIndex(1)', 1, elapsed, '0.03'],
    ['it.setAnimationSpeedScale(0); it.setAnimationIndex(0); it.setAnimationIndex(1)', 2, elapsed, '0.03'],
    ['it.setAnimationIndex(0); it.setAnimationIndex(1)', 0, elapsed, '0.00'],
  ];
  for (const [code, frames, read, result] of table) {
    await evaluate(code);
    await game.run(frames);
    expect(JSON.stringify(await evaluate(read)), code).toBe(JSON.stringify(result));
  }
  expect(await getColors([100, 90], [160, 90])).toEqual([blue, black]);
  expect(game.messages).toEqual([]);
  const licence = await game.page.evaluate(
    `fetch('Extensions/Spine/spine-runtime/LICENSE.txt').then((response) => response.text())`,
  );
  expect(licence).toContain('Spine Runtimes License Agreement');
});

test('a video is sought, plays to its end, and starts again', async () => {
  await play([objects.Video]);
  expect(await evaluate('[it.getWidth(), it.getHeight(), it.getDuration(), it.isPaused()]')).toEqual([
    64,
    32,
    1,
    true,
  ]);
  const [redFrame, blueFrame] = [/^#f.0.0.$/, /^#0.0.f.$/];
  await expect.poll(() => getColors([110, 110])).toEqual([expect.stringMatching(redFrame)]);
  // Several times: the new frame may be there before or after the end of the seek.
  for (const time of [0.8, 0.1, 0.9, 0.2, 0.8]) {
    await evaluate(`it.setCurrentTime(${time})`);
    const frame = time > 0.5 ? blueFrame : redFrame;
    await expect.poll(() => getColors([110, 110])).toEqual([expect.stringMatching(frame)]);
  }

  await evaluate(
    'it.mute(true); it.setPlaybackSpeed(1000); it.setVolume(50); gamePage.game.sounds.setGlobalVolume(50); it.play()',
  );
  await expect
    .poll(() => evaluate('[it.isEnded(), it.isPlayed(), it.element.volume]'))
    .toEqual([true, false, 0.25]);
  expect(await evaluate('it.setLoop(true); it.play(); [it.isEnded(), it.isPlayed()]')).toEqual([false, true]);
  await evaluate(`window.video = it.element; void gamePage.game.getSceneStack().push('Menu')`);
  expect(await evaluate('video.paused')).toBe(true);
  await evaluate('void gamePage.game.getSceneStack().pop()');
  await game.run(1);
  expect(await evaluate('video.paused')).toBe(false);

  for (const isPaused of [true, false]) {
    await evaluate(`gamePage.game.pause(${isPaused})`);
    await game.run(1);
    expect(await evaluate('video.paused')).toBe(isPaused);
  }
  // Online games also run while their page is hidden.
  for (const isHidden of [true, false]) {
    await evaluate(`
      Object.defineProperty(document, 'hidden', { value: ${isHidden}, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    `);
    await game.run(1);
    expect(await evaluate('video.paused')).toBe(isHidden);
  }
  expect(game.messages).toEqual([]);
});

test('a video that was deleted in the editor shows the placeholder, beside others', async () => {
  const content = { texture: '', width: 32, height: 32 };
  await play([
    objects.Video,
    { name: 'Picture', type: 'TiledSpriteObject::TiledSprite', content } as object as { name: string },
  ]);
  await expect.poll(() => getColors([150, 110])).toEqual([expect.stringMatching(/^#f.0.0.$/)]);
  await evaluate("gamePage.game.resources.unload('video'); it.showAgain()");
  expect(await getColors([102, 102])).toEqual([placeholder]);
  expect(game.messages).toEqual([]);
});

test('a saved game brings back tiles, texts, poses and playback', async () => {
  const { Painted, Tiled, Skeleton, Video, Input, Bitmap } = objects;
  const shown = [Painted, Tiled, Skeleton, Video, Input, Bitmap];
  await play(shown, {
    instances: shown.map(({ name }, index) => ({
      name,
      x: index * 100,
      y: 100,
      stringProperties: painting([[0, 1]]),
    })),
    // Brings the scripts into the game.
    events: [when([condition('SaveState::LoadJustSucceeded')], [])],
  });
  const withAll = (code: string) =>
    evaluate(`const [painted, tiled, skeleton, video, input, bitmap] = scene.getAllInstances(); ${code}`);
  await withAll(`painted.setTileAtGridCoordinates(1, 0, 1); painted.setScale(2); tiled.removeTileAtGridCoordinates(1, 0);
    skeleton.setSkin('blue'); skeleton.setAnimationIndex(1); video.setCurrentTime(0.75); video.mute(true);
    input.setText('Bo'); bitmap.setText('B')`);
  await game.run(30);
  const look = async () => [
    await withAll(
      `[painted.getHeight(), skeleton.getPointAttachmentX('hand', ''), video.getCurrentTime(), video.isMuted(), input.getText()]`,
    ),
    await getColors([40, 110], [10, 140], [120, 104], [260, 90], [504, 104]),
  ];
  await evaluate(
    `window.first = it; void vnrt.saveState.createGameSaveStateInVariable(scene, (window.save = new vnrt.Variable()), '')`,
  );
  await expect.poll(() => evaluate('save.getAsString().length')).toBeGreaterThan(100);
  const before = await look();
  expect(before[1]).toEqual([blue, blue, black, blue, blue]);

  await evaluate(`void vnrt.saveState.restoreGameSaveStateFromVariable(scene, save, '', false)`);
  await expect.poll(() => evaluate('first.wasDeleted()')).toBe(true);
  expect(await look()).toEqual(before);
  expect(game.messages).toEqual([]);
});

test('damaged files show a placeholder and a message, and the game goes on', async () => {
  const withContent = (object: { name: string; content: object }, content: object) => ({
    ...object,
    content: { ...object.content, ...content },
  });
  const shown = [
    withContent(objects.Video, { videoResource: 'bad video' }),
    withContent(objects.Bitmap, { bitmapFontResourceName: 'bad font' }),
    withContent(objects.Tiled, { tilemapJsonFile: 'bad map' }),
    withContent(objects.Skeleton, { spineResourceName: 'bad skeleton' }),
    { ...withContent(objects.Skeleton, { spineResourceName: 'bad version', animations: [] }), name: 'Old' },
    {
      name: 'Picture',
      type: 'TiledSpriteObject::TiledSprite',
      content: { texture: 'bad image', width: 32, height: 32 },
    },
  ];
  const picture = readFileSync('app/www/JsPlatform/Extensions/bitmapfont32.png');
  const { metadata } = resources.find(({ kind }) => kind === 'spine')!;
  await play(
    shown,
    {
      instances: shown.map(({ name }, index) => ({ name, x: index * 200, y: 200 })),
      events: [always(action('SetStringVariable', 'Result', '+', '"."'))],
    },
    [
      file('video', 'bad video', 'no video'),
      file('bitmapFont', 'bad font', 'info face="Cut off'),
      file(
        'tilemap',
        'bad map',
        tiledMap(1, [1], { layers: [{ type: 'tilelayer', compression: 'zlib', data: 'AAAA' }] }),
      ),
      file('spine', 'bad skeleton', '{"bones": [', metadata),
      file('spine', 'bad version', { skeleton: { spine: '3.8.99' }, bones: [{ name: 'root' }] }, metadata),
      {
        kind: 'image',
        name: 'bad image',
        file: `data:image/png;base64,${picture.toString('base64', 0, 200)}`,
      },
      // Longer ones are decoded when they are first played.
      file('audio', 'bad sound', 'no sound'.repeat(200_000)),
      file('audio', 'bad music', 'no music'.repeat(200_000)),
    ],
  );
  await game.run(2);
  await evaluate(`gamePage.game.sounds.playSound('bad sound', false, 100, 1);
    gamePage.game.sounds.playMusic('bad music', false, 100, 1);`);
  expect(await game.look(['Result'])).toEqual({ Result: '...' });
  expect(await getColors([2, 202], [402, 202], [602, 202])).toEqual([placeholder, placeholder, placeholder]);
  expect(await evaluate('it.play(); [it.isEnded(), other.getFontSize()]')).toEqual([true, 20]);
  const getBadFiles = () => game.messages.map((message) => /"bad \w+"/.exec(message)?.[0] ?? message).sort();
  await expect
    .poll(getBadFiles)
    .toEqual([
      '"bad font"',
      '"bad image"',
      '"bad map"',
      '"bad music"',
      '"bad skeleton"',
      '"bad sound"',
      '"bad version"',
      '"bad video"',
    ]);
});
