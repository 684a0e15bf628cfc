/** From the opening of a window to a page that can be used: at most a second. */
import { afterAll, bench, describe } from 'vitest';
import { type EditorSite, openEditorSite } from '../testing/openEditorPage';

let site: EditorSite | undefined;
/** For each start, the marks of the page and the moment when it can be used. */
const starts: [label: string, time: number][][] = [];

const median = (values: number[]): number => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

afterAll(async () => {
  await site?.close();
  const rows = (starts[0] ?? []).map(([label], index) => ({
    step: label,
    'after the window opened': `${median(starts.map((marks) => marks[index]![1])).toFixed(0)} ms`,
  }));
  console.table(rows);
});

describe('the editor page', () => {
  bench(
    'starts',
    async () => {
      site ??= await openEditorSite();
      const page = await site.context.newPage();
      await page.goto(site.url, { waitUntil: 'commit' });
      const usable = await page.waitForFunction(() =>
        document.querySelector('#root > *') ? performance.now() : 0,
      );
      const marks = await page.evaluate(() => globalThis.VN_STARTUP_TIMES ?? []);
      starts.push([...marks, ['the editor can be used', await usable.jsonValue()]]);
      await page.close();
    },
    { iterations: 10, time: 0, warmupIterations: 1, warmupTime: 0 },
  );
});
