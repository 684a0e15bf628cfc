/**
 * What users wait for: a project of 20 MB opens within three seconds and saves without freezing the page, and a preview
 * of the platformer shows within one.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { buildBigProject } from '@core/testing/bigProject';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, bench, describe } from 'vitest';
import { type DesktopEditor, openDesktopEditor } from './testing/openDesktopEditor';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-waiting-'));
/**
 * Durations in milliseconds, under the name of what was measured. Both benches add to it, the
 * table at the end reads it, and the preview bench takes a missing entry as the sign of its first
 * run.
 */
const times: Record<string, number[]> = {};
let editor: DesktopEditor;

const note = (what: string, time: number): void => {
  times[what] = [...(times[what] ?? []), time];
};
/**
 * Has to be called before the action that logs, since waitForEvent sees only messages that come
 * after it.
 */
const waitForLog = (page: Page, beginning: string) =>
  page.waitForEvent('console', (message) => message.text().startsWith(beginning));

/**
 * An act that rejects leaves no entry, because the time is noted after it has resolved.
 */
async function measure(what: string, act: () => Promise<unknown>): Promise<void> {
  const start = performance.now();
  await act();
  note(what, performance.now() - start);
}

/** The longest time between two frames. */
async function measureLongestFrame(page: Page, act: () => Promise<unknown>): Promise<number> {
  // The loop runs inside the page, while act runs out here. The handle holds the function that
  // ends the loop and returns its result, so the frames between the two evaluate calls count.
  const stop = await page.evaluateHandle(() => {
    let last = performance.now();
    let longest = 0;
    let request = requestAnimationFrame(function measure(now) {
      // A frame that comes 400 ms after the one before raises this to 400, and later gaps of 16 ms
      // leave it there.
      longest = Math.max(longest, now - last);
      last = now;
      request = requestAnimationFrame(measure);
    });
    return () => {
      cancelAnimationFrame(request);
      return longest;
    };
  });
  await act();
  return stop.evaluate((stop) => stop());
}

beforeAll(async () => {
  createCoreLibrary();
  const file = join(home, 'big.json');
  // The project is built in the process of the bench, and the editor gets it as a file.
  writeFileSync(file, JSON.stringify(buildBigProject().save()));
  editor = await openDesktopEditor(home, file);
  await editor.page.waitForSelector('#toolbar-preview-button');
});

afterAll(async () => {
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  // The median is the upper of the two middle times when their number is even: index 2 of four
  // sorted times, as of five.
  console.table(
    Object.entries(times).map(([what, all]) => ({
      what,
      median: `${all.toSorted((a, b) => a - b)[Math.floor(all.length / 2)]!.toFixed(0)} ms`,
      longest: `${Math.max(...all).toFixed(0)} ms`,
    })),
  );
});

/**
 * With a time of 0, the number of iterations alone decides how long a bench runs. The warm-up
 * calls the same function, so its times are in the table too.
 */
const options = { iterations: 4, time: 0, warmupIterations: 1, warmupTime: 0 };

describe('the app', () => {
  bench(
    'opens and saves a project of 20 MB',
    async () => {
      const { page } = editor;
      await page.click('#tab-start-page-button');
      await measure('open', async () => {
        const isOpen = waitForLog(page, 'Finished loading project extensions');
        await page.getByRole('button', { name: 'Open', exact: true }).first().click();
        await isOpen;
      });
      // One save gives two numbers: the time until the log reports it, and the longest gap between
      // frames meanwhile.
      const longestFrame = await measureLongestFrame(page, () =>
        measure('save', async () => {
          const isSaved = waitForLog(page, 'Project saved');
          await page.keyboard.press('Control+S');
          await isSaved;
        }),
      );
      note('longest frame while saving', longestFrame);
    },
    options,
  );

  bench(
    'previews the platformer',
    async () => {
      const { page } = editor;
      // The game is created in the first run alone, and outside of the measured time. Later runs
      // preview the project that is still open.
      if (!times['preview']) {
        await page.click('#tab-start-page-button');
        await page.click('#start-template-cloud-hopper');
        await page.click('#create-project-button');
        await page.waitForSelector('#toolbar-preview-button');
      }
      await measure('preview', async () => {
        await page.click('#toolbar-preview-button');
        const preview = await editor.waitForPage((page) => page.url().startsWith('http://play-'));
        await preview.waitForFunction('globalThis.vnrt && document.querySelector("canvas")');
      });
      // A preview left open would match the address that the next run waits for, and end its
      // measurement at once.
      for (const preview of editor.getPages().filter((other) => other !== page)) await preview.close();
    },
    options,
  );
});
