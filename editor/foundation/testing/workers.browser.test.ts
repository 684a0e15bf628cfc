import type { Page } from 'playwright-core';
import { build } from 'vite';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { type EditorSite, openEditorSite } from './openEditorPage';
import type { workersPage as WorkersPage } from './workers';

declare const workersPage: typeof WorkersPage;

let site: EditorSite;
let page: Page;
beforeAll(async () => {
  const folder = 'dist/testing/workers';
  await build({
    configFile: false,
    logLevel: 'error',
    root: import.meta.dirname,
    base: './',
    resolve: { tsconfigPaths: true },
    worker: { format: 'es' },
    build: {
      outDir: `${process.cwd()}/${folder}`,
      rolldownOptions: { input: `${import.meta.dirname}/workers.html` },
    },
  });
  site = await openEditorSite(folder);
  page = await site.context.newPage();
  await page.goto(site.url.replace('index.html', 'workers.html'));
  await page.waitForFunction('globalThis.workersPage');
});
afterAll(() => site?.close());

it('a project is written by a worker with a core library of its own', async () => {
  const json = await page.evaluate(() => workersPage.saveProject('Ünïcode 名前'));
  expect(JSON.parse(json).properties.name).toBe('Ünïcode 名前');
});

/** A glTF file of a box without its inside. */
function makeBox(width: number, height: number, depth: number): string {
  const corners = [0, 1, 2, 3, 4, 5, 6, 7].flatMap((corner) => [
    corner & 1 ? width : 0,
    corner & 2 ? height : 0,
    corner & 4 ? depth : 0,
  ]);
  const faces = [
    0, 1, 3, 0, 3, 2, 4, 7, 5, 4, 6, 7, 0, 5, 1, 0, 4, 5, 2, 3, 7, 2, 7, 6, 0, 2, 6, 0, 6, 4, 1, 5, 7, 1, 7,
    3,
  ];
  const bytes = Buffer.concat([
    Buffer.from(new Float32Array(corners).buffer),
    Buffer.from(new Uint16Array(faces).buffer),
  ]);
  return JSON.stringify({
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0, translation: [50, -20, 3] }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 1, material: 0 }] }],
    materials: [{ doubleSided: true }],
    buffers: [
      { byteLength: bytes.length, uri: `data:application/octet-stream;base64,${bytes.toString('base64')}` },
    ],
    bufferViews: [
      { buffer: 0, byteLength: 96 },
      { buffer: 0, byteOffset: 96, byteLength: 72 },
    ],
    accessors: [
      {
        bufferView: 0,
        componentType: 5126,
        count: 8,
        type: 'VEC3',
        min: [0, 0, 0],
        max: [width, height, depth],
      },
      { bufferView: 1, componentType: 5123, count: 36, type: 'SCALAR' },
    ],
  });
}

/** A box of 1 by 2 by 1, whose mesh is compressed. */
function makeCompressedBox(): string {
  const mesh =
    'RFJBQ08CAgEBAAAACAwACwAAA19LFQEBEAH/AAABAAkDAAAAAAAAAAAAAAAAAIA/AACAPwAAAEAAAIA/AACAPwAAAAAAAIA/AACAPwAAAAAAAAAAAACAPwAAAEAAAAAAAAAAAAAAAEAAAAAAAAAAAAAAAEAAAIA/AAAAAAAAAAAAAAAA';
  const compression = { bufferView: 0, attributes: { POSITION: 0 } };
  return JSON.stringify({
    asset: { version: '2.0' },
    extensionsRequired: ['KHR_draco_mesh_compression'],
    extensionsUsed: ['KHR_draco_mesh_compression'],
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0 }],
    meshes: [
      {
        primitives: [
          {
            attributes: { POSITION: 0 },
            indices: 1,
            extensions: { KHR_draco_mesh_compression: compression },
          },
        ],
      },
    ],
    buffers: [{ byteLength: 132, uri: `data:application/octet-stream;base64,${mesh}` }],
    bufferViews: [{ buffer: 0, byteLength: 132 }],
    accessors: [
      { componentType: 5126, count: 8, type: 'VEC3', min: [0, 0, 0], max: [1, 2, 1] },
      { componentType: 5123, count: 36, type: 'SCALAR' },
    ],
  });
}

describe('3D model thumbnails', () => {
  const render = (file: string) =>
    page.evaluate(async (text) => {
      const resourceData = new TextEncoder().encode(text).buffer;
      const reply = await workersPage.ask({
        type: 'RENDER_MODEL',
        resourceUrl: 'model.glb',
        resourceData,
        basePath: '',
      });
      if (reply.type !== 'RENDER_COMPLETE') return 'error' in reply ? reply.error : reply.type;
      return workersPage.measureMargin(reply.screenshot);
    }, file);

  it('need a renderer first', async () => {
    expect(await render(makeBox(1, 1, 1))).toBe('Renderer not initialized');
    const reply = await page.evaluate(async () =>
      workersPage.ask({ type: 'INIT', dracoDecoderFiles: await workersPage.loadDracoDecoderFiles() }),
    );
    expect(reply).toEqual({ type: 'INIT', success: true });
  });

  it.each([
    ['tall and thin', makeBox(1, 40, 1)],
    ['wide and flat', makeBox(300, 2, 300)],
    ['tiny', makeBox(0.001, 0.001, 0.001)],
    ['compressed', makeCompressedBox()],
  ])('are filled, but for a margin, by a model that is %s', async (_, file) => {
    const margin = await render(file);
    expect(margin).toBeGreaterThan(3);
    expect(margin).toBeLessThan(9);
  });

  it('are missing for a model that shows nothing, and for a damaged file', async () => {
    expect(await render(makeBox(0, 0, 0))).toBe('The 3D model has no visible mesh.');
    expect(await render('{"asset":')).toContain('damaged');
  });
});
