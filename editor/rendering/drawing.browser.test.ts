/*
 * Draws projects with the editor's renderers in a real browser, and compares the pictures and
 * boxes with those of the running game or with known colors. All tests share one editor page and
 * run in turn: each opens a project there, draws it and closes it, while a game gets a page of its
 * own. The record of files is handed to the editor page once and filled later, so tests must
 * change that same object and not replace it.
 */
import { readdirSync } from 'node:fs';
import type { JsonRecord } from '@core/serialization/json';
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { vn as library } from '@runtime/testing/loadExtensions';
import { makeModel } from '@runtime/testing/makeModel';
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { drawingPage as DrawingPage } from './testing/drawingPage';
import { cellSize, makeGallery, makeOtherObjects, poses, readTemplate } from './testing/makeGallery';
import { openDrawingPage } from './testing/openDrawingPage';

declare const drawingPage: typeof DrawingPage;
// The helpers below use vn as a global, as the editor does.
globalThis.vn = library;

const files: Record<string, string | Buffer> = {};
let editor: OpenedPage;
beforeAll(async () => {
  editor = await openDrawingPage(files);
});
afterAll(async () => {
  // The page is undefined if opening it failed, and the browser still has to be closed then.
  await editor?.close();
  await closeBrowser();
});

/**
 * The function runs inside the page and can't see variables of this module, so the project goes
 * along as an argument.
 */
const open = (data: JsonRecord) =>
  editor.page.evaluate((json) => drawingPage.open(JSON.parse(json)), JSON.stringify(data));
const draw = () => editor.page.evaluate(() => drawingPage.draw());
const close = () => editor.page.evaluate(() => drawingPage.close());

/** The first frame, and the boxes of the last instance of each of the objects. */
async function lookAtGame(data: JsonRecord, objectNames: string[]) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load(data);
  const game = await playProject(project);
  try {
    await game.resize(project.getGameResolutionWidth(), project.getGameResolutionHeight());
    // The picture is requested before the frame runs and awaited after it. Objects without a depth
    // report 0, to match the boxes of the editor, which have five numbers too.
    return await game.page.evaluate<{ picture: string; boxes: number[][] }>(`(async () => {
      const picture = gamePage.takePicture();
      gamePage.runFrame(1, true);
      const reader = new FileReader();
      reader.readAsDataURL(await picture);
      await new Promise((resolve) => reader.addEventListener('load', resolve));
      const boxes = ${JSON.stringify(objectNames)}
        .map((name) => gamePage.game.getSceneStack().getCurrentScene().getObjects(name).at(-1))
        .map((it) => [it.getOriginX(), it.getOriginY(), it.getWidth(), it.getHeight(), it.getDepth?.() ?? 0]);
      return { picture: reader.result, boxes };
    })()`);
  } finally {
    // Runs also when the script above fails, so that no game page is left behind.
    await game.close();
  }
}

it.each([
  ...readdirSync('app/www/templates').map((slug) => [slug, readTemplate(slug)] as const),
  ['other kinds', makeOtherObjects()] as const,
])('draws the objects of %s as the game does', async (_name, gallery) => {
  const data = makeGallery(gallery);
  const names = gallery.objects.map(({ name }) => name);
  await open(data);
  const picture = await draw();
  const boxes = await editor.page.evaluate(() => drawingPage.getBoxes());
  await close();
  const game = await lookAtGame(data, names);

  const cells = await editor.page.evaluate(([urls, size]) => drawingPage.compare(urls, size), [
    [picture, game.picture],
    cellSize,
  ] as [[string, string], number]);
  const poseNames = Object.keys(poses);
  // The cells go through all poses of one object before the next object: with 4 poses, cell 9
  // would be the third object in its second pose. A cell with 1000 drawn pixels may differ in 50
  // of them, 20 plus 3 percent.
  const differences = cells.flatMap(({ drawn, different }, index) => {
    const cell = `${names[Math.floor(index / poseNames.length)]}, ${poseNames[index % poseNames.length]}`;
    // Edges are antialiased differently.
    return different > 20 + drawn * 0.03 ? [`${cell}: ${different} of ${drawn} pixels`] : [];
  });
  expect(differences).toEqual([]);
  // Two blank pictures would agree as well, so more than three quarters of the cells must have
  // something in them.
  expect(cells.filter(({ drawn }) => drawn > 50).length).toBeGreaterThan(cells.length * 0.75);
  const describeBox = (box: number[], index: number) =>
    `${names[index]}: ${box.map((size) => (size + 0).toFixed(2))}`;
  // The editor lists the boxes of all instances. The last ones, one for each object, belong to the
  // same instances that lookAtGame picks with at(-1).
  expect(boxes.slice(-names.length).map(describeBox)).toEqual(game.boxes.map(describeBox));
});

const svg = (color: string, width = 40) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="40"><rect width="100%" height="100%" fill="${color}"/></svg>`;

/** A project with one instance at 0;0 that shows the resource "File". */
function makeProject(kind: string, file: string): JsonRecord {
  // The kind of the resource selects the object that can show it.
  const objects: Record<string, JsonRecord> = {
    image: { type: 'Sprite', animations: [{ directions: [{ sprites: [{ image: 'File' }] }] }] },
    model3D: {
      type: 'Scene3D::Model3DObject',
      content: { modelResourceName: 'File', originLocation: 'TopLeft' },
    },
    font: { type: 'TextObject::Text', content: { font: 'File' } },
  };
  return {
    properties: { windowWidth: 100, windowHeight: 100 },
    resources: { resources: [{ kind, name: 'File', file }] },
    layouts: [
      { name: 'Scene', objects: [{ name: 'Thing', ...objects[kind] }], instances: [{ name: 'Thing' }] },
    ],
  };
}
const getCornerColor = async () =>
  editor.page.evaluate((url) => drawingPage.getColor(url, 3, 3), await draw());
const getProblem = () => editor.page.evaluate(() => drawingPage.getProblem('File'));

/**
 * Colors are compared only by which parts exceed 100. Both of these give true, false, true, and
 * the gray expected for a font gives true three times.
 */
const checkerboard = [255, 59, 167];
const magenta = [255, 0, 255];
/**
 * An intact model of one white box, from which the cases below make broken copies.
 */
const model = JSON.parse(
  makeModel([
    {
      box: [
        [0, 0, 0],
        [1, 1, 1],
      ],
      color: [1, 1, 1],
    },
  ]),
);

it.each([
  ['image', 'missing', undefined, 'the file is missing', checkerboard],
  ['image', 'empty', '', 'the file is empty', checkerboard],
  ['image', 'wrong', 'RIFF....WAVE', 'no image', checkerboard],
  ['image', 'huge', svg('red', 100_000), '100000 × 40 pixels', checkerboard],
  ['font', 'wrong', 'text', 'no font', [128, 128, 128]],
  ['model3D', 'wrong', svg('red'), 'not a 3D model', magenta],
  ['model3D', 'old', '{"asset":{"version":"1.0"}}', 'old glTF 1 format', magenta],
  [
    'model3D',
    'compressed',
    JSON.stringify({ ...model, extensionsRequired: ['KHR_texture_basisu'] }),
    'KTX2',
    magenta,
  ],
  ['model3D', 'damaged', JSON.stringify({ ...model, accessors: [] }), 'it is damaged', magenta],
])(
  'shows a placeholder for a %s file that is %s, and says why',
  async (kind, name, content, reason, color) => {
    // Without content the file is never added, which makes it missing; an empty string makes a
    // file that exists and is empty.
    if (content !== undefined) files[`/${name}`] = content;
    await open(makeProject(kind, `/${name}`));
    // The lit placeholder of models is darker, but has the same hue.
    expect((await getCornerColor()).map((part) => part > 100)).toEqual(color.map((part) => part > 100));
    expect(await getProblem()).toContain(reason);
    await close();
  },
);

it.each(['TextObject::Text', 'BBText::BBText'])(
  'draws a %s that is larger than a texture can be',
  async (type) => {
    const project = makeProject('font', '');
    const [scene] = project['layouts'] as [{ objects: JsonRecord[] }];
    // 3000 lines with a size of 20 come to some 60,000 pixels in height. The content has both
    // names for the size, so that it serves either type.
    const content = { text: '█████\n'.repeat(3000), color: '0;200;0', characterSize: 20, fontSize: 20 };
    Object.assign(scene.objects[0]!, { type, content });
    await open(project);
    const pictures = [await draw(), (await lookAtGame(project, ['Thing'])).picture];
    await close();
    for (const picture of pictures) {
      // A point inside the first lines, which must be green in the editor and in the game.
      const color = await editor.page.evaluate((url) => drawingPage.getColor(url, 30, 50), picture);
      expect(color.map((part) => part > 100)).toEqual([false, true, false]);
    }
  },
);

it('follows a file that appears on disk, and one that the resource gets instead', async () => {
  await open(makeProject('image', '/late.svg'));
  expect(await getCornerColor()).toEqual(checkerboard);

  files['/late.svg'] = svg('#0000ff');
  // The change is reported by the path of the file, not by the name of the resource.
  await editor.page.evaluate(() => drawingPage.notifyResourceExternallyChanged({ identifier: '/late.svg' }));
  expect(await getCornerColor()).toEqual([0, 0, 255]);
  expect(await getProblem()).toBeNull();

  // No change is reported this time: drawing has to notice by itself that the resource points to
  // another file, and the box has to take on the new width of 80.
  files['/wide.svg'] = svg('#00ff00', 80);
  await editor.page.evaluate(() =>
    drawingPage.getProject().getResourcesManager().getResource('File').setFile('/wide.svg'),
  );
  expect(await getCornerColor()).toEqual([0, 255, 0]);
  expect(await editor.page.evaluate(() => drawingPage.getBoxes())).toEqual([[0, 0, 80, 40, 0]]);
  await close();
});

it('frees what a project put on the graphics card when it is closed', async () => {
  const [robots, others] = [readTemplate('rooftop-robots'), makeOtherObjects()];
  const data = makeGallery({
    objects: [robots.objects[0]!, robots.objects.at(-2)!, ...others.objects],
    resources: [...robots.resources, ...others.resources],
  });
  const counts = [];
  // What is left after the first round may stay, such as things that are created once. A leak
  // would add to it in each further round, so the fourth count has to equal the first.
  for (let round = 0; round < 4; round++) {
    await open(data);
    await draw();
    await close();
    counts.push(await editor.page.evaluate(() => drawingPage.countAllocations()));
  }
  expect(counts[3]).toEqual(counts[0]);
  expect(counts[3]).toMatchObject({ fonts: 0, displayObjects: 1 });
});
