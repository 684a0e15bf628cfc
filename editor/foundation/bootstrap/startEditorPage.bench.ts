/** From the opening of the app's window to a home page that can be used: at most a second. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { afterAll, bench, describe } from 'vitest';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-start-'));
/** For each start the marks of the page, and the moment when the home page is there. */
const starts: [label: string, time: number][][] = [];

const median = (values: number[]): number => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

afterAll(() => {
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  // The first start of all fills the browser's caches.
  const [first = [], ...later] = starts;
  console.table(
    first.map(([step, time], index) => ({
      step,
      'after the window opened': `${median(later.map((marks) => marks[index]![1])).toFixed(0)} ms`,
      'the first time': `${time.toFixed(0)} ms`,
    })),
  );
});

describe('the app', () => {
  bench(
    'starts',
    async () => {
      const { page, close } = await openDesktopEditor(home);
      try {
        await page.waitForSelector('#start-choose-2d');
        // Nothing is painted before the home page.
        const painted = await page.waitForFunction(
          () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
        );
        const marks = await page.evaluate(() => globalThis.VN_STARTUP_TIMES ?? []);
        starts.push([...marks, ['the home page is on the screen', (await painted.jsonValue())!]]);
      } finally {
        await close();
      }
    },
    { iterations: 8, time: 0, warmupIterations: 1, warmupTime: 0, throws: true },
  );
});
