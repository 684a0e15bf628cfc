/** Scrolling through 10,000 rows must fit well within the 16 ms frame budget. */
import type { CDPSession, Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';
import { type Gallery, openGallery } from '../gallery/openGallery';

const framesOfRun = 60;
const speeds: [name: string, pixelsPerFrame: number][] = [
  ['slowly', 40],
  ['fast', 200],
  ['by dragging the scroll bar', 5000],
];

let gallery: Gallery | undefined;
let page: Page;
let session: CDPSession;
const openTrees = async () => {
  gallery = await openGallery();
  page = await gallery.open({ section: 'trees', rows: 10_000 });
  session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
};

const readScriptTime = async () => {
  const { metrics } = await session.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
};

const scroll = (pixelsPerFrame: number) =>
  page.evaluate(
    async ([pixelsPerFrame, frames]) => {
      const scroller = document.querySelector('[role="tree"][aria-label="Many objects"]')!;
      const nextFrame = () => new Promise(requestAnimationFrame);
      scroller.scrollTop = 0;
      for (let frame = 0; frame < frames; frame++) {
        await nextFrame();
        scroller.scrollTop += pixelsPerFrame;
      }
    },
    [pixelsPerFrame, framesOfRun] as const,
  );

const scriptTimes: Record<string, number[]> = {};

afterAll(async () => {
  await gallery?.close();
  const rows = Object.entries(scriptTimes).map(([name, times]) => ({
    'scrolling 10,000 rows': name,
    'scripts of a frame': `${(Math.min(...times) / framesOfRun).toFixed(1)} ms`,
  }));
  console.table(rows);
});

describe(`${framesOfRun} frames of 10,000 rows scrolled`, () => {
  for (const [name, pixelsPerFrame] of speeds)
    bench(
      name,
      async () => {
        if (!gallery) await openTrees();
        const before = await readScriptTime();
        await scroll(pixelsPerFrame);
        scriptTimes[name] = [...(scriptTimes[name] ?? []), (await readScriptTime()) - before];
      },
      { iterations: 5, time: 0, warmupIterations: 1, warmupTime: 0 },
    );
});
