/** The built program (`npm run build` first) with 18,000 objects. */
import { afterAll, bench } from 'vitest';
import { openSceneEditor } from '../../testing/openSceneEditor';

/**
 * The names run from Enemy0 to Enemy17999, so the number in a name tells how far down the list the
 * object is.
 */
const objects = Array.from({ length: 18_000 }, (_, index) => ({ name: `Enemy${index}`, type: 'Sprite' }));

let editor: Awaited<ReturnType<typeof openSceneEditor>> | undefined;
/**
 * Filled by measure under the name of each step, and printed as a table at the end.
 */
const results: Record<string, { scripts: string; budget: string; 'main thread': string }> = {};

async function run(): Promise<void> {
  editor = await openSceneEditor([], { objects });
  const { page } = editor;
  const session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });

  async function readTimes() {
    // Waiting for the next animation frame lets the page react to the step before the counters are
    // read.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    const { metrics } = await session.send('Performance.getMetrics');
    // The metrics are in seconds, so they are multiplied to give milliseconds.
    const read = (metric: string) => metrics.find(({ name }) => name === metric)!.value * 1000;
    return { scripts: read('ScriptDuration'), tasks: read('TaskDuration') };
  }
  async function measure(
    name: string,
    budget: number,
    count: number,
    step: (index: number) => Promise<unknown>,
  ) {
    // The counters only grow, so one reading before the loop is enough and the result is an
    // average per step: 80 ms more after 40 steps gives "2.0 ms". Reading after each step also
    // puts a frame between two steps, so that they are not handled together.
    const before = await readTimes();
    let after = before;
    for (let index = 0; index < count; index++) {
      await step(index);
      after = await readTimes();
    }
    const format = (key: keyof typeof after) => `${((after[key] - before[key]) / count).toFixed(1)} ms`;
    results[name] = { scripts: format('scripts'), budget: `${budget} ms`, 'main thread': format('tasks') };
  }
  const expectRow = (name: string) => page.waitForSelector(`[data-object-name="${name}"]`);

  // This click is outside the measurement. Only the second one, with the wait for the global
  // section, is timed.
  await page.click('#toolbar-open-objects-panel-button');
  await measure('open the list', 300, 1, async () => {
    await page.click('#toolbar-open-objects-panel-button');
    await page.waitForSelector('#global-objects');
  });
  // Wheel events go to what is under the mouse, so it has to be over the list first.
  await page.hover('#objects-list');
  await measure('scroll, a frame', 16, 40, () => page.mouse.wheel(0, 200));
  // Finding this row proves that the 40 steps of 200 pixels really scrolled the list.
  await expectRow('Enemy230');

  const text = 'enemy17999';
  await page.getByPlaceholder('Search objects').focus();
  // One call for each of the 10 characters, so each key is a search of its own.
  await measure('search, a key', 16, text.length, (index) => page.keyboard.press(text[index]!));
  await expectRow('Enemy17999');
  await measure('search, a key back', 16, text.length, () => page.keyboard.press('Backspace'));
}

// The optional call covers a run that failed before the editor was open. The table still shows the
// steps that were measured until then.
afterAll(async () => {
  await editor?.close();
  console.table(results);
});

bench('the objects list with 18,000 objects', run, {
  iterations: 1,
  time: 0,
  warmupIterations: 0,
  warmupTime: 0,
  throws: true,
});
