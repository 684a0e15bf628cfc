import type { JsonRecord } from '@core/serialization/json';
import { drawing } from '@core/testing/drawing';
import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { action, once, when } from '@core/testing/writeEvents';
import { afterAll, expect, test } from 'vitest';
import { objects, painting, resources } from './testing/extensionObjects';
import { vn } from './testing/loadExtensions';

afterAll(closeBrowser);

/** When the graphics process ends, canvases lose what was drawn on them, except for those that are kept in memory. */
const watchCanvases = `{
  window.canvases = new Set();
  for (const { prototype } of [HTMLCanvasElement, OffscreenCanvas]) {
    const { getContext } = prototype;
    prototype.getContext = function (type, options) {
      const context = getContext.call(this, type, options);
      if (type === '2d' && !options?.willReadFrequently) canvases.add(context);
      return context;
    };
  }
}`;
const loseGraphics = `(async () => {
  const { canvas } = gamePage;
  const wait = (type) => new Promise((resolve) => canvas.addEventListener(type, resolve, { once: true }));
  const extension = canvas.getContext('webgl2').getExtension('WEBGL_lose_context');
  const isLost = wait('webglcontextlost');
  extension.loseContext();
  await isLost;
  for (const context of canvases) context.reset();
  const isRestored = wait('webglcontextrestored');
  setTimeout(() => extension.restoreContext());
  await isRestored;
})()`;

/** More than PixiJS binds again by itself. */
const images = Array.from({ length: 24 }, (_, index) => {
  const name = `hsl(${index * 15} 100% 50%)`;
  const file = drawing(32, 32, `<path d="M0 0h32v32H0z" fill="${name}"/><path d="M0 0h9v9H0z"/>`);
  return { kind: 'image', name, file };
});
const [first, second] = images.map(({ name }) => name);
const flat = [
  ...images.map(({ name }) => ({
    name,
    type: 'Sprite',
    animations: [{ directions: [{ sprites: [{ image: name }] }] }],
  })),
  {
    name: 'Ground',
    type: 'TiledSpriteObject::TiledSprite',
    content: { texture: first, width: 90, height: 40 },
  },
  {
    name: 'Panel',
    type: 'PanelSpriteObject::PanelSprite',
    content: { texture: first, width: 90, height: 50, leftMargin: 9, topMargin: 9, tiled: true },
  },
  { name: 'Title', type: 'TextObject::Text', content: { text: 'Hello', color: '255;255;0' } },
  {
    name: 'Smoke',
    type: 'ParticleSystem::ParticleEmitter',
    content: { rendererType: 'Point', rendererParam1: 10, flow: 300, tank: -1, maxParticleNb: 99 },
  },
  ...Object.values(objects),
];
const faces = ['right', 'left', 'top', 'bottom', 'front', 'back'].map((face) => `${face}FaceResourceName`);
const cube = {
  name: 'Cube',
  type: 'Scene3D::Cube3DObject',
  content: { width: 90, height: 60, depth: 90, frontFaceVisible: true, frontFaceResourceName: second },
};
const effect = (name: string, stringParameters = {}) => ({ name, effectType: name, stringParameters });

test.each<[string, JsonRecord[], JsonRecord[]]>([
  ['2D', flat, [{ name: '' }]],
  [
    '3D',
    [...flat, cube],
    [
      {
        name: '',
        effects: [effect('Scene3D::Skybox', Object.fromEntries(faces.map((face) => [face, second])))],
      },
      { name: 'Front' },
    ],
  ],
])('after a reset of the graphics card, everything in %s looks as before', async (_, shown, layers) => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const instances = shown.map(({ name }, index) => ({
    name,
    layer: name === 'Cube' ? 'Front' : '',
    x: (index % 8) * 100 + 5,
    y: Math.floor(index / 8) * 110 + 5,
    stringProperties: name === 'Painted' ? painting([[0, 1]]) : [],
  }));
  const events =
    layers.length > 1 ? [when([once()], [action('Looks3D::ApplyLook3D', '"Front"', '"Sunset"')])] : [];
  project.load({
    properties: { windowWidth: 800, windowHeight: 600 },
    resources: { resources: [...resources, ...images] },
    layouts: [{ name: 'Scene', r: 20, v: 20, b: 20, layers, objects: shown, instances, events }],
  } as JsonRecord);
  const game = await playProject(project);
  await game.page.evaluate(watchCanvases);
  await game.page.waitForFunction(
    `gamePage.game.getSceneStack().getCurrentScene().getObjects('Video')[0].element.readyState >= 2`,
  );
  await game.run(30);
  const look = () => game.page.evaluate<string>('gamePage.draw(); gamePage.canvas.toDataURL()');
  const before = await look();
  await game.page.evaluate(loseGraphics);
  // The browser decodes the frame of the video again, which takes a moment. A message with both pictures would be
  // megabytes long.
  await expect.poll(async () => (await look()) === before).toBe(true);
  await game.close();
});
