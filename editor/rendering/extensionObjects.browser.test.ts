/*
 * Draws the objects of extension modules, such as maps, skeletons and videos, with the editor's
 * renderers in a real browser, and checks them against the running game or known colors. The tests
 * share one editor page; each opens a project with its own objects, which is closed after the test
 * even if it failed. Some files load after the project is opened, so checks that depend on them
 * are repeated until they hold.
 */
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { file, objects, painting, resources } from '@runtime/testing/extensionObjects';
import { vn } from '@runtime/testing/loadExtensions';
import { afterAll, afterEach, beforeAll, expect, it } from 'vitest';
import type { drawingPage as DrawingPage } from './testing/drawingPage';
import { openDrawingPage } from './testing/openDrawingPage';

declare const drawingPage: typeof DrawingPage;

let editor: OpenedPage;
beforeAll(async () => {
  editor = await openDrawingPage();
});
afterEach(() => editor.page.evaluate(() => drawingPage.close()));
afterAll(async () => {
  await editor?.close();
  await closeBrowser();
});

const cellSize = 160;
const stringProperties = painting([
  [0, 1],
  [-1, 0x80000000],
]);

/**
 * Two ways to fail: the first is not valid JSON, as its brace is never closed, and the second can
 * be parsed but has no bones to show.
 */
const damaged = [
  file('tilemap', 'damaged', '{"layers": 3'),
  file('spine', 'empty', { bones: [] }, '{"embeddedResourcesMapping": {"skeleton.atlas": "atlas"}}'),
];

async function open(shown: object[], instances: object[], { width = cellSize, height = cellSize } = {}) {
  const data = JSON.stringify({
    properties: { windowWidth: width, windowHeight: height },
    resources: { resources: [...resources, ...damaged] },
    layouts: [{ name: 'Scene', r: 128, v: 128, b: 128, layers: [{ name: '' }], objects: shown, instances }],
  });
  await editor.page.evaluate((json) => drawingPage.open(JSON.parse(json)), data);
  // A fresh copy of what the editor got, so the game can load the same project.
  return JSON.parse(data);
}
const getColor = (x: number, y: number) =>
  editor.page.evaluate(async ([x, y]) => drawingPage.getColor(await drawingPage.draw(), x!, y!), [x, y]);

it('draws maps, texts, skeletons, videos and inputs as the game does', async () => {
  // The light is left out of the comparison and has a test of its own below.
  const { Light: _, ...shown } = objects;
  const names = Object.keys(shown);
  const poses = [{}, { customSize: true, width: 60, height: 44, angle: 30 }];
  // An input is too wide for its cell at its own size.
  const getPose = (name: string, pose: object) => (name === 'Input' ? { ...poses[1], ...pose } : pose);
  // One row for each pose and one column for each object: the third object in the second pose is
  // at 360;210. This order also lets the index of a cell find its instance.
  const instances = poses.flatMap((pose, row) =>
    names.map((name, column) => ({
      name,
      x: column * cellSize + 40,
      y: row * cellSize + 50,
      stringProperties,
      ...getPose(name, pose),
    })),
  );
  const size = { width: names.length * cellSize, height: poses.length * cellSize };
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load(await open(Object.values(shown), instances, size));
  const game = await playProject(project);
  await game.resize(size.width, size.height);

  // Maps and skeletons arrive later in the editor, and the first frame of a video in the game.
  const findDifferences = async () => {
    await game.page.evaluate('gamePage.draw()');
    // A screenshot of the page, unlike a picture of the canvas, includes the input, which is an
    // element of the page.
    const screenshot = `data:image/png;base64,${(await game.page.screenshot()).toString('base64')}`;
    // A cell with fewer than 200 drawn pixels counts as different, or else objects that have not
    // loaded would pass as equal. Of 1000 drawn pixels, 30 may differ, and 300 for the input.
    const cells = await editor.page.evaluate(
      async ([url, size]) => drawingPage.compare([await drawingPage.draw(), url], size),
      [screenshot, cellSize] as const,
    );
    // Edges are antialiased differently, and the page draws the text of an input.
    return cells.flatMap(({ drawn, different }, index) =>
      drawn < 200 || different > drawn * (names[index % names.length] === 'Input' ? 0.3 : 0.03)
        ? [`${instances[index]!.name}: ${different} of ${drawn} pixels`]
        : [],
    );
  };
  await expect.poll(findDifferences).toEqual([]);
  expect(game.messages).toEqual([]);
  await game.close();
});

it('follows a painted map that undo or a tool changed in the instance', async () => {
  await open([objects.Painted], [{ name: 'Painted', stringProperties: painting([[0]]) }]);
  expect(await getColor(12, 12)).toEqual([255, 0, 0]);
  await editor.page.evaluate(
    (text) => {
      // The instance is changed directly, without telling the renderer, so the next draw has to
      // find the new text. The new map has two tiles side by side, hence the box of 32 by 16.
      const [instance] = drawingPage.getProject().getLayoutAt(0).getInitialInstances().instances;
      instance!.setRawStringProperty('tilemap', text);
    },
    painting([[1, 1]])[0]!.value,
  );
  expect(await getColor(12, 12)).toEqual([0, 0, 255]);
  expect(await editor.page.evaluate(() => drawingPage.getBoxes())).toEqual([[0, 0, 32, 16, 0]]);
});

it.each([
  ['a damaged map', { ...objects.Tiled, content: { tilemapJsonFile: 'damaged' } }, [0, 0, 48, 48, 0]],
  ['a damaged painting', objects.Painted, [0, 0, 48, 48, 0]],
  [
    'a missing skeleton',
    { ...objects.Skeleton, content: { spineResourceName: 'gone', scale: 2 } },
    [128, 128, 256, 256, 0],
  ],
  [
    'a skeleton without bones',
    { ...objects.Skeleton, content: { spineResourceName: 'empty' } },
    [128, 128, 256, 256, 0],
  ],
])('shows the placeholder for %s', async (_name, object, box) => {
  // The stored map claims a billion columns and has no tiles, which must lead to the placeholder.
  // The other objects get the same text.
  await open(
    [object],
    [{ name: object.name, stringProperties: [{ name: 'tilemap', value: '{"dimX": 1e9}' }] }],
  );
  await expect.poll(() => getColor(4, 4)).toEqual([255, 59, 167]);
  // A box starts with the origin, then has the size. The skeleton's placeholder has its origin in
  // the middle, so it covers the point 4;4 from an instance at 0;0, and the scale of 2 doesn't
  // enlarge it.
  expect(await editor.page.evaluate(() => drawingPage.getBoxes())).toEqual([box]);
});

it('shows a light of any size', async () => {
  await open([{ ...objects.Light, content: { radius: 1e300 } }], [{ name: 'Light', x: 80, y: 80 }]);
  // The gray of the scene's background, which must still be drawn under a radius that no texture
  // could have.
  expect(await getColor(5, 5)).toEqual([128, 128, 128]);
});
