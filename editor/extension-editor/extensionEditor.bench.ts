/**
 * CPU time in the real program, with 50 extensions of 40 functions each. Switching functions: under 50 ms. Leaving the
 * tab after an edit: no task over 50 ms.
 */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { instruction, standardEvent } from '@core/events/generators/records';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { Page } from 'playwright-core';
import { bench } from 'vitest';

/**
 * Passes the index to the maker, which is how the generated names and events come to differ.
 */
const times = <Item>(length: number, make: (index: number) => Item) =>
  Array.from({ length }, (_, index) => make(index));

/**
 * The ten events use the steps 0 to 9, so no two events of a function are alike.
 */
const makeFunction = (index: number) => ({
  name: `Push${index}`,
  functionType: 'Action',
  sentence: 'Push _PARAM1_ by _PARAM2_',
  parameters: [
    { name: 'Target', type: 'objectList' },
    { name: 'Distance', type: 'expression' },
  ],
  events: times(10, (step) =>
    standardEvent(
      [instruction('NumberVariable', 'Distance', '>', `${step}`)],
      [instruction('SetX', 'Target', '+', `Distance * ${step} + Target.Y()`)],
    ),
  ),
});

/**
 * Replaces the extensions in a copy of a template and returns the path of the project file. The
 * result has 50 × 40 = 2000 functions and, with 10 events each, 20,000 events.
 */
function writeLargeProject(folder: string): string {
  cpSync('app/www/templates/cloud-hopper', folder, { recursive: true });
  const file = join(folder, 'cloud-hopper.json');
  const project = JSON.parse(readFileSync(file, 'utf8'));
  project.eventsFunctionsExtensions = times(50, (index) => ({
    name: `Kit${index}`,
    eventsFunctions: times(40, makeFunction),
  }));
  writeFileSync(file, JSON.stringify(project));
  return file;
}

/** The CPU time of each task that the page runs meanwhile, in milliseconds: what else the machine does is left out. */
async function traceTasks(page: Page, act: () => Promise<unknown>): Promise<number[]> {
  const browser = page.context().browser()!;
  // The RunTask events that are filtered below belong to this category.
  await browser.startTracing(page, { categories: ['disabled-by-default-devtools.timeline'] });
  await act();
  // Waits for the next frame and then for a task after it, so that rendering caused by the action
  // is still part of the trace.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));
  const events: { name: string; tid: number; tdur?: number; args?: { name?: string } }[] = JSON.parse(
    (await browser.stopTracing()).toString(),
  ).traceEvents;
  // The trace covers several threads. Metadata events give their names, and those named
  // CrRendererMain supply the thread ids to keep.
  const threads = new Set(events.filter(({ args }) => args?.name === 'CrRendererMain').map(({ tid }) => tid));
  const tasks = events.filter(({ name, tid }) => name === 'RunTask' && threads.has(tid));
  // Guards against a trace that would count as zero time. It also lets callers reduce the result
  // without an initial value, which would throw on an empty array.
  if (tasks.length === 0) throw new Error('The trace has no task of the page.');
  // tdur is the CPU time on the thread in microseconds, so 12,500 becomes 12.5 ms. A task without
  // it counts as 0.
  return tasks.map(({ tdur = 0 }) => tdur / 1000);
}

async function measureEditor(home: string): Promise<void> {
  const editor = await openDesktopEditor(home, writeLargeProject(join(home, 'game')));
  try {
    const { page } = editor;
    page.setDefaultTimeout(120_000);
    // The wait starts before the clicks, so the message is not missed if it arrives during them.
    // It is awaited further down.
    const opened = page.waitForEvent('console', (message) =>
      message.text().startsWith('Finished loading project'),
    );
    await page.setViewportSize({ width: 1600, height: 1000 });
    await page.getByRole('tab', { name: /Events/ }).click();
    await page.waitForSelector('.event-row');
    // Its animation would add frames to every measurement.
    await page.click('#kelvaro-guide-close');
    await page.click('#main-toolbar-project-manager-button');
    await page.locator('#project-manager').getByText('Kit0', { exact: true }).click();
    // The match is exact, as "Push1" would otherwise also find "Push10" and "Push11".
    const row = (index: number) =>
      page.locator('#events-function-list').getByText(`Push${index}`, { exact: true });
    await row(0).click();
    // Their code is generated in the background, which would add to the first measurements.
    await opened;

    const results: object[] = [];
    const report = (name: string, values: number[]) => {
      // Sorts the given array in place. With 11 values the median is at index 11 >> 1 = 5, and
      // with 3 values at index 1.
      values.sort((a, b) => a - b);
      const [median, slowest] = [values[values.length >> 1], values.at(-1)].map((value) => value?.toFixed(1));
      results.push({ name, 'median (ms)': median, 'slowest (ms)': slowest });
    };

    const switches: number[] = [];
    // Each round edits the function selected in the round before and then switches to the next
    // one: round 1 edits Push0 and opens Push1. That makes 11 switches.
    for (let index = 1; index < 12; index++) {
      await page.getByLabel('Full name').fill(`Push ${index}`);
      // The position is looked up before tracing starts, so that finding the row is not measured.
      const box = (await row(index).boundingBox())!;
      const tasks = await traceTasks(page, () => page.mouse.click(box.x + 5, box.y + 5));
      // A switch counts with the sum of all its tasks, whereas leaving the tab below counts with
      // its longest task.
      switches.push(tasks.reduce((sum, time) => sum + time));
    }
    report('switch functions after an edit', switches);

    const longestTasks: number[] = [];
    for (let run = 0; run < 3; run++) {
      await page.getByLabel('Full name').fill(`Shove ${run}`);
      const box = (await page.getByRole('tab', { name: /Events/ }).boundingBox())!;
      // As long as a person's click: without a delay, the press and the release are handled in one task.
      const tasks = await traceTasks(page, () => page.mouse.click(box.x + 30, box.y + 10, { delay: 100 }));
      longestTasks.push(tasks.reduce((longest, time) => Math.max(longest, time)));
      // Returns to the extension, outside the trace, so that the next run can edit again.
      await page.getByRole('tab', { name: 'Kit0' }).click();
    }
    report('longest task after leaving the tab', longestTasks);
    console.table(results);
  } finally {
    // Also runs when a step fails, and is awaited, so the editor is closed before the caller
    // deletes its folder.
    await editor.close();
  }
}

// One iteration without warm-up runs the whole scenario once, as it repeats its measurements
// itself. The time that bench reports covers the launch and the setup too; the figures of interest
// are in the printed table. With throws, an error in a step fails the run.
bench(
  '50 extensions of 40 functions',
  async () => {
    const home = mkdtempSync(join(tmpdir(), 'kelvaro-extensions-'));
    // The temporary home, which also holds the project copy, is removed whether the measurement
    // succeeds or fails.
    await measureEditor(home).finally(() => rmSync(home, { recursive: true, force: true }));
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0, throws: true },
);
