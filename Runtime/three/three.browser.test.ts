import { readdirSync } from 'node:fs';
import type { EffectData, GameData, InstanceData, ObjectData } from '@core/tables/savedFormat';
import { drawing } from '@core/testing/drawing';
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { afterAll, expect, test } from 'vitest';
import { getColors } from '../testing/getColors';
import { makeModel } from '../testing/makeModel';
import { openGame } from '../testing/openGame';

const image = (name: string, color: string) => ({
  kind: 'image',
  name,
  file: drawing(16, 16, `<rect width="16" height="16" fill="${color}"/>`),
});
const sides = {
  front: '#ff0000',
  back: '#00ffff',
  left: '#00ff00',
  right: '#ff00ff',
  top: '#0000ff',
  bottom: '#ffff00',
};
const faces = Object.fromEntries(Object.keys(sides).map((side) => [`${side}FaceResourceName`, side]));

const cube: ObjectData = {
  name: 'Cube',
  type: 'Scene3D::Cube3DObject',
  content: { width: 100, height: 100, depth: 100, materialType: 'Basic', ...faces },
};
const flag: ObjectData = {
  name: 'Flag',
  type: 'TiledSpriteObject::TiledSprite',
  content: { texture: 'flag', width: 100, height: 100 },
};
/** Twice as wide as deep, and 3 high. It is on its origin. */
const figure: ObjectData = {
  name: 'Figure',
  type: 'Scene3D::Model3DObject',
  content: {
    modelResourceName: 'figure',
    width: 150,
    height: 150,
    depth: 150,
    rotationX: 90,
    keepAspectRatio: true,
    originLocation: 'ModelOrigin',
    centerLocation: 'ObjectCenter',
    materialType: 'Basic',
    animations: [
      { name: 'stand', source: '', loop: true },
      { name: 'jump', source: 'Jump', loop: false },
    ],
  },
};
const model = makeModel([
  {
    box: [
      [-1, 0, -0.5],
      [1, 3, 0.5],
    ],
    color: [1, 1, 1],
  },
]);

const extensionScripts = readdirSync('Runtime/Extensions/3D')
  .filter((name) => name.endsWith('.ts') && !name.includes('test') && !name.startsWith('JsExtension'))
  .sort()
  .map((name) => `Extensions/3D/${name.replace('.ts', '.js')}`);

const weatherScripts = ['a-core', 'b-systems', 'b2-atmosphere', 'c-effects'].map(
  (name) => `Extensions/Weather2D/weather2d-${name}.js`,
);

/** The camera looks straight down on the middle of 800 x 600 pixels. */
const play = (
  instances: InstanceData[],
  { effects = [], code = '', data = {} }: { effects?: EffectData[]; code?: string; data?: GameData } = {},
): Promise<OpenedPage> =>
  openGame({
    data: {
      resources: {
        resources: [
          ...Object.entries(sides).map(([side, color]) => image(side, color)),
          image('flag', '#123456'),
          { kind: 'model3D', name: 'figure', file: 'figure.gltf' },
        ],
      },
      layouts: [{ name: 'Scene', objects: [cube, flag, figure], layers: [{ name: '', effects }], instances }],
      ...data,
      // The tests look at single frames, and a browser without a graphics card takes long for each.
      properties: { maxFPS: 10, ...data.properties },
    },
    options: { isPreview: true },
    scripts: ['vnrt-3d.js', ...extensionScripts, ...weatherScripts, 'Extensions/SaveState/SaveStateTools.js'],
    files: { 'figure.gltf': model },
    code,
  });

afterAll(closeBrowser);

test('2D objects look the same in 3D, and 3D objects hide each other and them by height', async () => {
  const game = await play([
    { name: 'Flag', x: 100, y: 100 },
    { name: 'Cube', x: 350, y: 250 },
    { name: 'Flag', x: 400, y: 300 },
    { name: 'Cube', x: 600, y: 250, z: -300 },
    { name: 'Flag', x: 600, y: 250 },
  ]);
  const colors = await getColors(game, [
    [101, 101],
    [198, 198],
    [202, 202],
    [400, 300],
    [440, 340],
    [650, 300],
  ]);
  expect(colors).toEqual(['#123456', '#123456', '#000000', sides.front, sides.front, '#123456']);
  expect(game.messages).toEqual([]);
  await game.close();
});

test('a painted sky fills the screen behind the scene of a tilted camera', async () => {
  const blue = '0;0;255';
  const colors = { topColor: blue, middleColor: blue, horizonColor: blue };
  const game = await play([{ name: 'Cube', x: 350, y: 250, z: -300 }], {
    effects: [{ name: 'Sky', effectType: 'Weather2D::Sky', stringParameters: { ...colors, body: 'None' } }],
    code: "vnrt.registerSceneCode('Scene', () => (scene) => { scene.getLayer('').camera3D.rotationX = 10; });",
  });
  const seen = await getColors(game, [
    [400, 300],
    [5, 5],
    [795, 595],
  ]);
  expect(seen).toEqual([sides.front, '#0000ff', '#0000ff']);
  await game.close();
});

test('scenes in 2D and in 3D are drawn again after a lost graphics context', async () => {
  for (const name of ['Flag', 'Cube']) {
    const game = await play([{ name, x: 350, y: 250 }]);
    const look = () => getColors(game, [[400, 300]]);
    const before = await look();
    await game.page.evaluate(`(async () => {
      const { canvas } = gamePage;
      const change = (type) => new Promise((resolve) => canvas.addEventListener(type, resolve, { once: true }));
      const extension = canvas.getContext('webgl2').getExtension('WEBGL_lose_context');
      const isLost = change('webglcontextlost');
      extension.loseContext();
      await isLost;
      const isRestored = change('webglcontextrestored');
      setTimeout(() => extension.restoreContext());
      await isRestored;
    })()`);
    expect([before, await look()]).toEqual([[expect.not.stringMatching('#000000')], before]);
    await game.close();
  }
});

test('a tilted camera sees the sides, finds the ground under the mouse and looks at what it should', async () => {
  const game = await play([
    { name: 'Cube', x: 350, y: 250 },
    { name: 'Flag', x: 350, y: 500 },
  ]);
  const [front, bottom] = (await game.page
    .evaluate(`(() => {
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const layer = scene.getLayer('');
    layer.setCameraY(900);
    vnrt.scene3d.camera.setCameraZ(scene, 500, '');
    vnrt.scene3d.camera.turnCameraTowardObject(scene, scene.getObjects('Cube')[0], '');
  })()`)
    .then(() =>
      getColors(game, [
        [400, 260],
        [400, 330],
      ]),
    )) as [string, string];
  expect({ front, bottom }).toEqual({ front: sides.front, bottom: sides.bottom });
  const places = (await game.page.evaluate(`(() => {
    const layer = gamePage.game.getSceneStack().getCurrentScene().getLayer('');
    const onScreen = layer.toScreen(400, 550);
    return { onScreen, back: layer.toLayer(onScreen.x, onScreen.y) };
  })()`)) as { onScreen: { x: number; y: number }; back: { x: number; y: number } };
  expect(places.back.x).toBeCloseTo(400);
  expect(places.back.y).toBeCloseTo(550);
  const [flagColor] = await getColors(game, [[places.onScreen.x, places.onScreen.y]]);
  expect(flagColor).toBe('#123456');
  const groundAfterStart = await game.page.evaluate(`(() => {
    const stack = gamePage.game.getSceneStack();
    return [true, false].map((isDrawn) => {
      stack.replace('Scene');
      const layer = stack.getCurrentScene().getLayer('');
      layer.camera3D.rotationX = 30;
      gamePage.runFrame(16, isDrawn);
      return Math.round(layer.toLayer(400, 100).y);
    });
  })()`);
  const [drawn, hidden] = groundAfterStart as number[];
  expect(hidden, 'events find the same where frames are not drawn').toBe(drawn);
  await game.close();
});

test('a model keeps its proportions, stands on its origin and plays its clips', async () => {
  const game = await play([{ name: 'Figure', x: 400, y: 300 }]);
  const readState = () =>
    game.page.evaluate(`(() => {
    const figure = gamePage.game.getSceneStack().getCurrentScene().getObjects('Figure')[0];
    return [...[figure.getWidth(), figure.getHeight(), figure.getDepth(), figure.getCenterZInScene()].map(Math.round), figure.hasAnimationEnded()];
  })()`);
  expect(await readState()).toEqual([100, 50, 150, 75, true]);
  const edges = () =>
    getColors(game, [
      [400, 300],
      [440, 300],
      [400, 335],
      [400, 210],
    ]);
  expect(await edges()).toEqual(['#ffffff', '#ffffff', '#000000', '#000000']);
  await game.page.evaluate(
    `gamePage.game.getSceneStack().getCurrentScene().getObjects('Figure')[0].setAnimationName('jump')`,
  );
  await expect.poll(async () => ((await readState()) as unknown[])[4]).toBe(true);
  // It has come nearer to the camera.
  expect(await getColors(game, [[400, 335]])).toEqual(['#ffffff']);
  // Another player of an online game changes the field.
  await game.page.evaluate(`{
    const [figure] = gamePage.game.getSceneStack().getCurrentScene().getObjects('Figure');
    figure.animationIndex = 0;
    figure.showAgain();
  }`);
  await expect.poll(() => getColors(game, [[400, 335]])).toEqual(['#000000']);
  expect(game.messages).toEqual([]);
  await game.close();
});

test('a model that loads with an action keeps its proportions, too', async () => {
  const objects = [{ ...figure, usedResources: [{ name: 'figure' }] }];
  const instances = [{ name: 'Figure' }];
  const layouts = [{ name: 'Scene', usedResources: [], objects, layers: [{ name: '' }], instances }];
  const game = await play([], { data: { layouts } });
  const readSize = () =>
    game.page.evaluate(`(() => {
    const [figure] = gamePage.game.getSceneStack().getCurrentScene().getObjects('Figure');
    return [figure.getWidth(), figure.getHeight(), figure.getDepth()].map(Math.round);
  })()`);
  await expect.poll(readSize).toEqual([100, 50, 150]);
  expect(game.messages).toEqual([]);
  await game.close();
});

test('a restored model is where it was in its clip', async () => {
  const game = await play([{ name: 'Figure', x: 400, y: 300 }]);
  const states = await game.page.evaluate<[boolean, string][]>(`(async () => {
    gamePage.requestFrame = () => {};
    const scene = gamePage.game.getSceneStack().getCurrentScene(), save = new vnrt.Variable();
    const getFigure = () => scene.getObjects('Figure')[0];
    const look = () => [getFigure().hasAnimationEnded(), (gamePage.draw(), gamePage.canvas.toDataURL())];
    gamePage.draw();
    const states = [look()];
    getFigure().setCrossfadeDuration(0);
    getFigure().setAnimationName('jump');
    for (let frame = 0; frame < 3; frame++) gamePage.runFrame(40, false);
    getFigure().pauseAnimation();
    states.push(look());
    for (const name of ['createGameSaveStateInVariable', 'restoreGameSaveStateFromVariable']) {
      const task = vnrt.saveState[name](scene, save, '');
      while (!task.update()) await new Promise((resolve) => setTimeout(resolve));
    }
    return [...states, look()];
  })()`);
  const [standing, saved, restored] = states;
  expect([saved![0], restored![0]]).toEqual([false, false]);
  expect([restored![1] === saved![1], restored![1] === standing![1]]).toEqual([true, false]);
  expect(game.messages).toEqual([]);
  await game.close();
});

const effect = (type: string, numbers = {}, texts = {}, booleans = {}): EffectData => ({
  name: type,
  effectType: `Scene3D::${type}`,
  doubleParameters: numbers,
  stringParameters: texts,
  booleanParameters: booleans,
});
const light = effect('AmbientLight', { intensity: 0.5 });

test('each effect changes what is seen, together with the others too, and is removed cleanly', async () => {
  // Small, because tests run without a GPU.
  const size = { customSize: true, width: 25, height: 25, customDepth: true, depth: 25 };
  const scene = [
    { name: 'Lit', x: 88, y: 62, z: 25, ...size },
    { name: 'Lit', x: 75, y: 50, ...size },
  ];
  const effects = [
    effect('HemisphereLight', { intensity: 0.2 }, { top: 'Z+' }),
    effect('DirectionalLight', { intensity: 0.4, elevation: 60 }, { top: 'Z+' }, { isCastingShadow: true }),
    effect('LinearFog', { near: 100, far: 900 }),
    effect('ExponentialFog'),
    effect('Skybox', {}, { top: 'Z+', ...faces }),
    effect('N8AO', { radius: 60, intensity: 3 }),
    effect('DepthOfField', { focusDistance: 900, focusRange: 10, transitionDistance: 100 }),
    effect('Bloom', { threshold: 0 }),
    effect('Exposure', { exposure: 2 }),
    effect('ToneMapping', {}, { mode: 'AgX' }),
    effect('BrightnessAndContrast', { brightness: 0.1 }),
    effect('HueAndSaturation', { hue: 60 }),
  ];
  const secondSkybox = { ...effect('Skybox', {}, { frontFaceResourceName: 'front' }), name: 'Second skybox' };
  const switched = [...effects, secondSkybox];
  const lit = {
    ...cube,
    name: 'Lit',
    content: {
      ...(cube['content'] as object),
      materialType: '',
      isReceivingShadow: true,
      isCastingShadow: true,
    },
  };
  const game = await play(scene, {
    effects: [light, ...switched.map((each) => ({ ...each, enabled: false }))],
    data: { properties: { windowWidth: 200, windowHeight: 150 }, objects: [lit] },
  });
  const show = async (names: readonly string[]) => {
    await game.page.evaluate(`for (const { name, isEnabled } of ${JSON.stringify(switched.map(({ name }) => ({ name, isEnabled: names.includes(name) })))})
      gamePage.game.getSceneStack().getCurrentScene().getLayer('').effects.setEnabled(name, isEnabled)`);
    return (
      await getColors(game, [
        [100, 75],
        [77, 52],
        [82, 75],
        [86, 75],
        [3, 3],
      ])
    ).join();
  };
  const plain = await show([]);
  for (const { name } of effects) expect(await show([name]), name).not.toBe(plain);
  expect(await show(effects.map(({ name }) => name))).not.toBe(plain);
  expect(await show([])).toBe(plain);

  // A layer shows one fog and one skybox at a time: the first again when the second is gone.
  for (const [first, second] of [
    [
      ['LinearFog', 'Skybox'],
      ['ExponentialFog', secondSkybox.name],
    ],
    [['ExponentialFog'], ['LinearFog']],
  ] as const) {
    const alone = await show(first);
    await show([...first, ...second]);
    expect(await show(first), first.join()).toBe(alone);
  }

  await show(['DirectionalLight']);
  await game.page.evaluate(
    `gamePage.game.getSceneStack().getCurrentScene().getLayer('').effects.setBoolean('DirectionalLight', 'isCastingShadow', false)`,
  );
  const withoutShadows = await show(['DirectionalLight']);
  await show([]);
  expect(withoutShadows).toBe(await show(['DirectionalLight']));

  const formerSky = await show(['Skybox']);
  await game.page.evaluate(`(async () => {
    const { resources } = gamePage.game;
    const names = ${JSON.stringify(Object.values(faces))};
    for (const name of names) Object.assign(resources.find(name), { file: resources.find(names[0]).file });
    for (const name of names) await resources.reload(name);
    // As a hot reload does.
    gamePage.game.getSceneStack().getCurrentScene().getLayer('').effects.updateFrom();
  })()`);
  expect(await show(['Skybox'])).not.toBe(formerSky);
  expect(game.messages).toEqual([]);
  await game.close();
});

test('light falls on what has no thickness', async () => {
  const lit = { ...cube, name: 'Lit', content: { ...(cube['content'] as object), materialType: '' } };
  const game = await play(
    [{ name: 'Lit', x: 350, y: 250, customSize: true, width: 100, height: 100, depth: 0, customDepth: true }],
    {
      effects: [effect('HemisphereLight', { intensity: 1 }, { top: 'Z+' })],
      data: { objects: [lit] },
    },
  );
  expect(await getColors(game, [[400, 300]])).toEqual([expect.stringMatching(/^#ff/)]);
  await game.close();
});

test('a box without images shows its tint, and what is wrong where an image is missing', async () => {
  const content = { ...(cube['content'] as object), tint: '30;120;200', frontFaceResourceName: '' };
  const wrong = { ...content, tint: '255;255;255', frontFaceResourceName: 'lost' };
  const game = await play(
    [
      { name: 'Plain', x: 350, y: 250 },
      { name: 'Wrong', x: 100, y: 250 },
    ],
    {
      data: {
        objects: [
          { ...cube, name: 'Plain', content },
          { ...cube, name: 'Wrong', content: wrong },
        ],
      },
    },
  );
  const [plain, missing] = await getColors(game, [
    [400, 300],
    [102, 252],
  ]);
  expect({ plain, missing }).toEqual({ plain: '#1e78c8', missing: '#2b2b33' });
  await game.close();
});

test('a custom object moves its 3D children with it', async () => {
  const type = {
    name: 'Tower',
    defaultVariant: {
      area: { minX: 0, minY: 0, minZ: 0, maxX: 100, maxY: 100, maxZ: 100 },
      objects: [cube, flag],
      layers: [{ name: '' }],
      instances: [
        { name: 'Cube', x: 0, y: 0 },
        { name: 'Flag', x: 100, y: 0 },
      ],
    },
  };
  const tower = { name: 'Tower', type: 'Town::Tower' };
  const game = await play([{ name: 'Tower', x: 300, y: 250, customSize: true, width: 200, height: 100 }], {
    code: "vnrt.registerObject('Town::Tower', class extends vnrt.CustomRuntimeObject3D {});",
    data: { objects: [tower], eventsFunctionsExtensions: [{ name: 'Town', eventsBasedObjects: [type] }] },
  });
  expect(
    await getColors(game, [
      [310, 260],
      [490, 340],
      [520, 260],
      [690, 340],
    ]),
  ).toEqual([sides.front, sides.front, '#123456', '#123456']);
  expect(game.messages).toEqual([]);
  await game.close();
});
