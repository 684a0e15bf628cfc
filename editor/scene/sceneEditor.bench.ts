/** The built program (`npm run build` first) with 100,000 instances. */
import type { CDPSession, Page } from 'playwright-core';
import { afterAll, bench } from 'vitest';
import { openSceneEditor } from './testing/openSceneEditor';

const pitch = 20;
/** 400 columns of 250, around the middle of the view. */
const instances = Array.from({ length: 100_000 }, (_, index) => ({
  name: 'Coin',
  x: 640 + ((index % 400) - 200) * pitch,
  y: 360 + (Math.floor(index / 400) - 125) * pitch,
  zOrder: index % 7,
  customSize: true,
  width: 10,
  height: 10,
}));
const frames = 40;

let editor: Awaited<ReturnType<typeof openSceneEditor>> | undefined;
let page: Page;
let session: CDPSession;
const results: Record<string, Record<string, string>> = {};

const nextFrame = () => page.evaluate(() => new Promise(requestAnimationFrame));

/** The time of scripts leaves out microtasks; that of tasks includes painting in software, and this benchmark's calls. */
async function readTimes() {
  const { metrics } = await session.send('Performance.getMetrics');
  const read = (metric: string) => metrics.find(({ name }) => name === metric)!.value * 1000;
  return { scripts: read('ScriptDuration'), tasks: read('TaskDuration') };
}

/** Waits until the canvas has done the work that it spreads over frames. */
async function settle(): Promise<void> {
  for (let before = -Infinity; (await readTimes()).scripts - before > 1; ) {
    before = (await readTimes()).scripts;
    await nextFrame();
    await page.waitForTimeout(500);
  }
}

async function measure(name: string, budget: number, step: (index: number) => Promise<unknown>, count = 1) {
  const takePicture = () => page.locator('#scene-editor').screenshot();
  await settle();
  const picture = name.startsWith('open') ? null : await takePicture();
  const before = await readTimes();
  for (let index = 0; index < count; index++) {
    await step(index);
    await nextFrame();
  }
  const after = await readTimes();
  const format = (key: keyof typeof after) => `${((after[key] - before[key]) / count).toFixed(1)} ms`;
  // The properties panel and the disposal of renderers come after the frame.
  await settle();
  const later = `${((await readTimes()).scripts - after.scripts).toFixed(1)} ms`;
  results[name] = {
    scripts: format('scripts'),
    budget: `${budget} ms`,
    'main thread': format('tasks'),
    'scripts afterwards': later,
  };
  // Input that misses the canvas would be wonderfully fast.
  if (step !== nextFrame && picture?.equals(await takePicture()))
    throw new Error(`Nothing happened: ${name}`);
}

async function run(): Promise<void> {
  editor = await openSceneEditor(instances);
  ({ page } = editor);
  const { mouse, keyboard } = page;
  session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const [x, y] = await editor.locate(640, 360);
  const zoomTo = async (name: string) => {
    await page.getByRole('button', { name: 'Change editor zoom' }).click();
    await page.getByRole('menuitem', { name, exact: true }).click();
  };
  const boxSelect = async (halfWidth: number, halfHeight: number) => {
    await mouse.move(x - halfWidth, y - halfHeight);
    // With Shift, a press on an instance starts a rectangle too.
    await keyboard.down('Shift');
    await mouse.down();
    await keyboard.up('Shift');
    await mouse.move(x + halfWidth, y + halfHeight);
  };

  await page.getByRole('tab', { name: 'Level 1', exact: true }).click({ button: 'middle' });
  await page.click('#main-toolbar-project-manager-button');
  // After a second without input, the editor goes on loading the code of other editors: `settle` waits for all of it.
  await page.waitForTimeout(1500);
  await measure('open the scene', 1000, async () => {
    await page.getByRole('treeitem', { name: 'Level 1' }).click();
    await page.waitForSelector('#instances-editor-canvas canvas');
    await settle();
  });
  await keyboard.press('Escape');
  await measure('a frame without changes', 1, nextFrame, frames);

  await mouse.move(x, y);
  await mouse.down({ button: 'middle' });
  await measure(
    'pan, a frame',
    8,
    (index) => mouse.move(x + 300 * Math.sin((index * Math.PI) / 20), y),
    frames + 5,
  );
  await mouse.up({ button: 'middle' });
  await measure('zoom, a frame', 8, (index) => mouse.wheel(0, index < frames / 2 + 1 ? 120 : -120), frames);

  await keyboard.press('Shift+2');
  await zoomTo('100%');
  await boxSelect(12.5 * pitch + 2, 10 * pitch + 8);
  await measure('select about 500', 16, () => mouse.up());
  await mouse.move(x + 2, y + 2);
  await mouse.down();
  await measure('drag them, a frame', 8, (index) => mouse.move(x + 10 + index * 3, y), frames);
  await measure('drop them', 16, () => mouse.up());
  // The frame after the key goes down: the panel may already follow while keys are released.
  await keyboard.down('Control');
  await measure('undo', 16, () => keyboard.down('z'));
  await keyboard.up('z');
  await keyboard.up('Control');

  await zoomTo('25%');
  await boxSelect((50 * pitch) / 4 + 2, (50 * pitch) / 4 + 2);
  await mouse.up();
  await measure('delete about 10,000', 100, () => keyboard.press('Delete'));
}

afterAll(async () => {
  await editor?.close();
  console.table(results);
});

bench('the scene editor with 100,000 instances', run, {
  iterations: 1,
  time: 0,
  warmupIterations: 0,
  warmupTime: 0,
  throws: true,
});
