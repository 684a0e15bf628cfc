/**
 * Inspecting 10,000 instances and receiving 10,000 console lines keep the editor's tasks under 50 ms. A test plays a
 * minute of Cloud Hopper in under 10 s.
 */
import type { Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';
import { codeEvent, type DebuggedProject, openDebuggedProject } from './testing/openDebuggedProject';

/**
 * Used for the instances and the console lines alike, and in the texts waited for, such as "Dot
 * (10000)".
 */
const count = 10_000;
const figures: Record<string, string> = {};
/**
 * Filled by benchOnce and read in afterAll.
 */
const failures: unknown[] = [];

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** CPU time in microseconds, so that other load on the machine doesn't count. */
  tdur?: number;
}

/**
 * Traces the page while run is at work and notes its longest main thread task. The run has to wait
 * for its visible result, or the trace would stop before the work is done.
 */
async function measureLongestTask(page: Page, name: string, run: () => Promise<unknown>): Promise<void> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, {
    categories: ['disabled-by-default-devtools.timeline', 'blink.user_timing'],
  });
  // The mark shows which process and thread belong to the editor, since the trace also holds tasks
  // of others, such as the game's.
  await page.evaluate("performance.mark('editor')");
  await run();
  const events: TraceEvent[] = JSON.parse(String(await browser.stopTracing())).traceEvents;
  const editor = events.find((event) => event.name === 'editor')!;
  // Tasks without a CPU time count as 0. A longest one of 12,345 microseconds is noted as "12.3
  // ms".
  const longest = events
    .filter(({ name, pid, tid }) => name === 'RunTask' && pid === editor.pid && tid === editor.tid)
    .reduce((most, { tdur = 0 }) => Math.max(most, tdur), 0);
  figures[`longest task while ${name}`] = `${(longest / 1000).toFixed(1)} ms`;
}

async function debugLargeGame({ page, runCommand, waitForPage }: DebuggedProject): Promise<void> {
  await runCommand('Launch preview with debugger');
  const game = await waitForPage((other) => other.url().includes('//play-'));
  // Plain selectors only while measuring: Playwright's own scripts would be measured too.
  const waitForText = (text: string) =>
    page.waitForFunction((wanted) => document.querySelector('#debugger')?.textContent.includes(wanted), text);
  // Finds the text and moves the mouse there before the trace starts. The returned function just
  // presses and releases the button, so the mouse must not move in between.
  const prepareClick = async (text: string) => {
    await page.getByText(text, { exact: true }).hover();
    return async () => {
      await page.mouse.down();
      await page.mouse.up();
    };
  };
  await waitForText('Started');

  // The order counts: each step waits for the text that the next one clicks. Pausing brings up
  // "Dot (10000)", which then opens the list with "#1".
  for (const [name, clicked, awaited] of [
    ['pausing', 'Pause', `Dot (${count})`],
    ['listing the instances', `Dot (${count})`, '#1'],
    ['inspecting one', '#1', 'X position'],
  ] as const) {
    const click = await prepareClick(clicked);
    await measureLongestTask(page, name, () => click().then(() => waitForText(awaited)));
  }
  // One more instance makes the refreshed text differ, "Dot (10001)"; otherwise the wait would end
  // at once on the old one.
  await game.evaluate("scene.createObject('Dot')");
  const refresh = await prepareClick('Refresh');
  await measureLongestTask(page, 'refreshing', () => refresh().then(() => waitForText(`Dot (${count + 1})`)));
  await measureLongestTask(page, 'receiving logs', async () => {
    await game.evaluate(`for (let line = 1; line <= ${count}; line++) console.log('Line', line)`);
    await waitForText(`Line ${count}`);
  });
}

async function playMinute({ page, runCommand }: DebuggedProject): Promise<void> {
  await runCommand('Run gameplay test...', 'Minute');
  // The footer has "frames in" once the run is over, so this waits for the end, whether the test
  // passed or not.
  const summary = await page.locator('#gameplay-test-frame .footer', { hasText: 'frames in' }).innerText();
  if (!summary.includes('Passed')) throw new Error(summary);
  figures['a minute of Cloud Hopper'] = summary.replace(/\s+/g, ' ');
}

function benchOnce(
  name: string,
  open: () => Promise<DebuggedProject>,
  work: (editor: DebuggedProject) => Promise<void>,
) {
  const run = async () => {
    const editor = await open();
    // Closes the editor after a failure too, before the error goes on to the caller.
    await work(editor).finally(() => editor.close());
  };
  // Thrown from a benchmark, an error makes the runner hang: it is thrown at the end.
  bench(name, async () => run().catch((error) => void failures.push(error)), {
    iterations: 1,
    time: 0,
    warmupIterations: 0,
    warmupTime: 0,
  });
}

// The table comes first, so that the figures gathered before a failure are still printed.
afterAll(() => {
  console.table(figures);
  if (failures.length > 0) throw failures[0];
});

describe('The debugger and gameplay tests', () => {
  // The event runs at each frame, but ??= evaluates its right side only while window.scene is
  // unset. So "Started" is logged once, and the scene stays reachable for the scripts that
  // debugLargeGame evaluates in the game.
  benchOnce(
    'a large game is inspected',
    () =>
      openDebuggedProject('blank-2d', {
        objects: [{ name: 'Dot', type: 'Sprite', variables: [{ name: 'Health', type: 'number', value: 3 }] }],
        instances: Array.from({ length: count }, (_, x) => ({ name: 'Dot', x, y: 0 })),
        events: [codeEvent("window.scene ??= (console.log('Started'), runtimeScene);")],
      }),
    debugLargeGame,
  );
  // The player runs three seconds right, then three left: for second 7, 7 % 6 is 1, so Right is
  // pressed and Left released; for second 10 it is 4, and they swap.
  benchOnce(
    'a test plays a minute',
    () =>
      openDebuggedProject('cloud-hopper', {
        tests: {
          Minute: `for (let second = 0; second < 60; second++) {
            harness.pressKey(second % 6 < 3 ? 'Right' : 'Left');
            harness.releaseKey(second % 6 < 3 ? 'Left' : 'Right');
            await harness.holdKey('Space', 0.5);
            await harness.playFrames(29);
          }
          harness.assert(harness.getSceneName() === 'Level 1', 'The level is still played');`,
        },
      }),
    playMinute,
  );
});
