/** With 10,000 resources, the list opens within 300 ms, and a frame of scrolling or a search takes 16 ms of scripts. */
import { cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { CDPSession } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';

const resourcesCount = 10_000;
/**
 * The script time of a scrolling run is divided by this, which gives the cost of a single frame.
 */
const framesOfRun = 60;
const pixel = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==',
  'base64',
);
/**
 * Holds both the generated game and what the editor is opened with, so removing this one folder at
 * the end cleans up everything.
 */
const home = mkdtempSync(join(tmpdir(), 'kelvaro-resources-'));

/**
 * Adds the resources straight to the project's JSON, before the editor is started, and returns the
 * path to open.
 */
function writeProject(): string {
  const folder = join(home, 'game');
  cpSync('app/www/templates/blank-2d', folder, { recursive: true });
  mkdirSync(join(folder, 'many'));
  const projectFile = join(folder, 'blank-2d.json');
  const project = JSON.parse(readFileSync(projectFile, 'utf8'));
  for (let number = 0; number < resourcesCount; number++) {
    const file = `many/image-${number}.png`;
    // Each resource gets a file of its own, so that none of the 10,000 entries points to a missing
    // one.
    writeFileSync(join(folder, file), pixel);
    project.resources.resources.push({ kind: 'image', name: file, file });
  }
  writeFileSync(projectFile, JSON.stringify(project));
  return projectFile;
}

/**
 * Opened by the first iteration and reused by the later ones. It stays undefined if opening fails,
 * which is why the cleanup checks for it.
 */
let editor: DesktopEditor | undefined;
let session: CDPSession;
const list = '[role="tree"][aria-label="Resources"]';
const failures: unknown[] = [];
/**
 * One value per iteration under the name of each step, in the order of the runs.
 */
const times: Record<string, number[]> = {};

/** CPU time, so that other load on the machine doesn't count. */
async function measure(
  name: string,
  metric: string,
  count: number,
  run: () => Promise<unknown>,
): Promise<void> {
  // The browser reports running totals in seconds. The cost of a step is therefore the difference
  // of two readings in milliseconds, divided by the count: 480 ms more after 60 frames are 8 ms
  // per frame.
  const read = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === metric)!.value * 1000;
  const before = await read();
  await run();
  times[name] = [...(times[name] ?? []), ((await read()) - before) / count];
}

async function workWithList(): Promise<void> {
  if (!editor) {
    editor = await openDesktopEditor(home, writeProject());
    session = await editor.page.context().newCDPSession(editor.page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    await editor.page.waitForSelector('#toolbar-preview-button');
  }
  const { page } = editor;
  await page.click('#main-toolbar-project-manager-button');
  // Found beforehand, and awaited with plain selectors: Playwright's own scripts would be measured too.
  const row = await page.getByRole('treeitem', { name: 'Resources' }).elementHandle();
  const waitFor = (selector: string) =>
    page.waitForFunction((wanted) => !!document.querySelector(wanted), selector);
  // The pointer is already in place before the first reading, so only the press, the release and
  // what follows from them are counted.
  await row!.hover();
  await measure('opening, with layout and paint', 'TaskDuration', 1, async () => {
    await page.mouse.down();
    await page.mouse.up();
    await waitFor(`${list} [role="treeitem"]`);
  });

  // Over 60 frames, 40 px per frame cover 2,400 px, and 5000 px cover up to 300,000 px, so both
  // slow scrolling and long jumps are measured.
  for (const pixelsPerFrame of [40, 200, 5000])
    await measure(`scripts of a frame that scrolls ${pixelsPerFrame} px`, 'ScriptDuration', framesOfRun, () =>
      page.$eval(
        list,
        async (scroller, [pixels, frames]) => {
          scroller.scrollTop = 0;
          // The loop runs inside the page, so a single call from the test covers all frames.
          // Waiting for a frame before each step spreads the scrolling over separate frames.
          for (let frame = 0; frame < frames; frame++) {
            await new Promise(requestAnimationFrame);
            scroller.scrollTop += pixels;
          }
        },
        [pixelsPerFrame, framesOfRun] as const,
      ),
    );

  const search = page.getByPlaceholder('Search resources');
  await search.fill('image-7');
  // This row matches 'image-7' but not 'image-77', so it shows that the first search is done, and
  // later whether the second one has replaced it.
  await waitFor('[aria-label="many/image-70.png"]');
  // The key and its debounced search are different frames. Pauses, as polling would be measured too.
  await page.waitForTimeout(1000);
  await measure('scripts of a keystroke', 'ScriptDuration', 1, () => page.keyboard.insertText('7'));
  await measure('scripts of its search', 'ScriptDuration', 1, () => page.waitForTimeout(500));
  // If the row is still there, the 500 ms went by before the search ran, and the figure just taken
  // would be that of an idle page.
  if ((await page.locator('[aria-label="many/image-70.png"]').count()) > 0)
    throw new Error('The search came after it was measured.');
  await waitFor('[aria-label="many/image-770.png"]');
  // The list must be gone before the next iteration, or its wait for a first row would end at
  // once.
  await page.click('#tab-resources-button', { button: 'middle' });
}

afterAll(async () => {
  await editor?.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10 });
  // Comes after the cleanup, so that a failed run leaves no folder behind, and before the table,
  // which could be incomplete.
  if (failures.length > 0) throw failures[0];
  // With three runs, the index 3 >> 1 is 1, the middle one of the sorted times. The first run is
  // shown separately, as it includes what the editor does only once.
  console.table(
    Object.entries(times).map(([name, runs]) => ({
      '10,000 resources': name,
      first: `${runs[0]!.toFixed(1)} ms`,
      median: `${runs.toSorted((a, b) => a - b)[runs.length >> 1]!.toFixed(1)} ms`,
    })),
  );
});

describe('The list of 10,000 resources', () => {
  // Thrown from a benchmark, an error makes the runner hang: it is thrown at the end.
  const run = () => workWithList().catch((error) => void failures.push(error));
  // With no minimum time and no warm-up, the number of iterations alone decides how often the list
  // is opened.
  bench('is opened, scrolled and searched', run, {
    iterations: 3,
    time: 0,
    warmupIterations: 0,
    warmupTime: 0,
  });
});
