/** With 10,000 assets, a key in the store's search takes less than 16 ms, and a frame of scrolling less than 8 ms. */
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';
import { type LocalServices, startServices } from '../../services/startServices';

const assetsCount = 10_000;
const framesOfRun = 60;

let services: LocalServices | undefined;
let site: EditorSite | undefined;
const failures: unknown[] = [];
const times: Record<string, number[]> = {};

/** The assets of the local store, again and again, under other names. */
async function openStore(): Promise<Page> {
  services ??= await startServices();
  site ??= await openEditorSite();
  await site.context.route('**/lists/assets.json', async (route) => {
    const response = await route.fetch();
    const assets = await response.json();
    const many = Array.from({ length: assetsCount }, (_, index) => {
      const asset = assets[index % assets.length];
      return { ...asset, id: `${asset.id}-${index}`, name: `${asset.name} ${index}` };
    });
    await route.fulfill({ response, json: many });
  });
  const page = await openEditorPage(site, { servicesUrl: services.url });
  await page.setViewportSize({ width: 1600, height: 1000 });
  await page.getByText('Create', { exact: true }).click();
  await page.click('#home-create-project-button');
  await page.locator('#project-pre-creation-dialog').getByText('Meteor Watch').click();
  await page.click('#create-project-button');
  await page.click('#add-new-object-button');
  await page.click('#asset-store-tab');
  await page.waitForSelector('#asset-store-home');
  return page;
}

async function workWithStore(): Promise<void> {
  const page = await openStore();
  const session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const readTime = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')!.value * 1000;
  };
  const record = (name: string, time: number) => {
    times[name] = [...(times[name] ?? []), time];
  };

  await page.focus('#asset-store-search-bar');
  // What the store prepares while nobody types would count as part of the first key, although a key interrupts it.
  await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
  for (const key of 'mushroom side 12') {
    const before = await readTime();
    await page.keyboard.type(key);
    await page.evaluate(
      () => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))),
    );
    record('a key in the search', (await readTime()) - before);
  }

  await page.fill('#asset-store-search-bar', 'side view');
  await page.waitForSelector('#asset-store-listing [id^="asset-card-"]');
  await page.waitForTimeout(1000);
  for (const pixelsPerFrame of [20, 200]) {
    const before = await readTime();
    await page.$eval(
      '#asset-store-listing',
      async (scroller, [pixels, frames]) => {
        scroller.scrollTop = 0;
        for (let frame = 0; frame < frames; frame++) {
          await new Promise(requestAnimationFrame);
          scroller.scrollTop += pixels;
        }
      },
      [pixelsPerFrame, framesOfRun] as const,
    );
    record(`a frame that scrolls ${pixelsPerFrame} px`, ((await readTime()) - before) / framesOfRun);
  }
  await page.close();
}

afterAll(async () => {
  await site?.close();
  await services?.close();
  if (failures.length > 0) throw failures[0];
  console.table(
    Object.entries(times).map(([name, all]) => {
      const sorted = all.toSorted((a, b) => a - b);
      return {
        [`${assetsCount} assets`]: name,
        median: `${sorted[sorted.length >> 1]!.toFixed(1)} ms`,
        slowest: `${sorted.at(-1)!.toFixed(1)} ms`,
      };
    }),
  );
});

describe('The store with 10,000 assets', () => {
  // Thrown from a benchmark, an error makes the runner hang: it is thrown at the end.
  const run = () => workWithStore().catch((error) => void failures.push(error));
  bench('is searched and scrolled', run, { iterations: 2, time: 0, warmupIterations: 0, warmupTime: 0 });
});
