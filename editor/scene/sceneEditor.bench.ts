/** The built program (`npm run build` first) with 100,000 instances. Only the time of scripts counts. */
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
const results: Record<string, { 'script time': string; budget: string }> = {};

const nextFrame = () => page.evaluate(() => new Promise(requestAnimationFrame));

async function readScriptTime(): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
}

/** Waits until the canvas has done the work that it spreads over frames. */
async function settle(): Promise<void> {
  for (let before = -Infinity; (await readScriptTime()) - before > 10; ) {
    before = await readScriptTime();
    await page.waitForTimeout(500);
  }
}

async function measure(name: string, budget: number, step: (index: number) => Promise<unknown>, count = 1) {
  await settle();
  const before = await readScriptTime();
  for (let index = 0; index < count; index++) {
    await step(index);
    await nextFrame();
  }
  const time = ((await readScriptTime()) - before) / count;
  results[name] = { 'script time': `${time.toFixed(1)} ms`, budget: `${budget} ms` };
}

async function run(): Promise<void> {
  editor = await openSceneEditor(instances);
  ({ page } = editor);
  const { mouse, keyboard } = page;
  session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const [x, y] = await editor.locate(640, 360);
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
  await measure('open the scene', 1000, async () => {
    await page.getByRole('treeitem', { name: 'Level 1' }).click();
    await page.waitForSelector('#instances-editor-canvas canvas');
    await settle();
  });
  await measure('a frame without changes', 1, nextFrame, frames);

  await mouse.move(x, y);
  await mouse.down({ button: 'middle' });
  await measure(
    'pan, a frame',
    8,
    (index) => mouse.move(x + 300 * Math.sin((index * Math.PI) / 20), y),
    frames + 1,
  );
  await mouse.up({ button: 'middle' });
  await measure('zoom, a frame', 8, (index) => mouse.wheel(0, index < frames / 2 ? 120 : -120), frames);

  await boxSelect(12.5 * pitch + 2, 10 * pitch + 8);
  await measure('select about 500', 16, () => mouse.up());
  await mouse.move(x + 2, y + 2);
  await mouse.down();
  await measure('drag them, a frame', 8, (index) => mouse.move(x + 10 + index * 3, y), frames);
  await measure('drop them', 16, () => mouse.up());
  await measure('undo', 16, () => keyboard.press('Control+z'));

  await page.getByRole('button', { name: 'Change editor zoom' }).click();
  await page.getByRole('menuitem', { name: '25%', exact: true }).click();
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
