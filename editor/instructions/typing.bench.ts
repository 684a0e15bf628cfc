/** Each key in the instruction search and in an expression must take less than a frame: 16 ms. */
import { openTestPages, type TestPages } from '@foundation/testing/openTestPages';
import { afterAll, bench, describe } from 'vitest';

const cases: { name: string; query: Record<string, string>; field: string; text: string }[] = [
  { name: 'instruction search', query: {}, field: '#search-bar', text: 'change the position of an object' },
  {
    name: 'expression',
    query: { type: 'Wait' },
    field: '#instruction-parameters-container textarea:not([aria-hidden])',
    text: 'clamp(Hero.X() + RandomInRange(1, 5), 0, CameraWidth()) * TimeDelta()',
  },
];

let pages: TestPages | undefined;
/** For each case and key, the best script time of all runs. */
const keyTimes = new Map<string, number[]>();

afterAll(async () => {
  await pages?.close();
  const format = (time = 0) => `${time.toFixed(1)} ms`;
  const rows = [...keyTimes].map(([name, times]) => {
    const sorted = times.toSorted((a, b) => a - b);
    return { 'a key in': name, median: format(sorted[sorted.length >> 1]), slowest: format(sorted.at(-1)) };
  });
  console.table(rows);
});

describe('typing in the instruction editor', () => {
  for (const { name, query, field, text } of cases)
    bench(
      name,
      async () => {
        pages ??= await openTestPages(new URL('./testing/vite.config.ts', import.meta.url));
        const page = await pages.open(query, { viewport: { width: 1600, height: 1000 } });
        await page.focus(field);
        const session = await page.context().newCDPSession(page);
        // CPU time: what else the machine does is left out.
        await session.send('Performance.enable', { timeDomain: 'threadTicks' });
        const readScriptTime = async () => {
          await page.evaluate(() => new Promise(requestAnimationFrame));
          const { metrics } = await session.send('Performance.getMetrics');
          return metrics.find((metric) => metric.name === 'ScriptDuration')!.value * 1000;
        };

        const times = keyTimes.get(name) ?? [];
        keyTimes.set(name, times);
        for (const [index, key] of [...text].entries()) {
          const before = await readScriptTime();
          await page.keyboard.type(key);
          times[index] = Math.min(
            times[index] ?? Number.POSITIVE_INFINITY,
            (await readScriptTime()) - before,
          );
        }
        await page.context().close();
      },
      { iterations: 2, time: 0, warmupIterations: 0, warmupTime: 0 },
    );
});
