/**
 * The home page is on the screen within a second of the window, and a starter game shows its scene within 1.5 seconds of
 * being opened.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';
import { openDesktopEditor } from './testing/openDesktopEditor';

type Step = [label: string, time: number];

const home = mkdtempSync(join(tmpdir(), 'kelvaro-start-'));
const starts: Step[][] = [];

const median = (values: number[]): number => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

afterAll(() => {
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  console.table(
    starts[0]?.map(([step], index) => {
      const times = starts.map((steps) => steps[index]![1]);
      return {
        step,
        median: `${median(times).toFixed(0)} ms`,
        slowest: `${Math.max(...times).toFixed(0)} ms`,
      };
    }),
  );
});

/** Times since the window opened. */
async function measureHomePage(page: Page): Promise<Step[]> {
  await page.waitForSelector('#start-choose-2d');
  // Nothing is painted before the home page.
  const painted = await page.waitForFunction(
    () => performance.getEntriesByName('first-contentful-paint')[0]?.startTime,
  );
  const marks = await page.evaluate(() => globalThis.VN_STARTUP_TIMES ?? []);
  return [...marks, ['the home page is on the screen (budget: 1000 ms)', (await painted.jsonValue())!]];
}

/** Runs in the page. The scene is complete when it uploads no more textures. */
async function openAndWatchScene(button: HTMLElement): Promise<{ drawn: number; complete: number }> {
  let lastUpload = 0;
  const { prototype } = WebGL2RenderingContext;
  const upload = prototype.texImage2D;
  prototype.texImage2D = function (this: WebGL2RenderingContext, ...args: unknown[]) {
    Reflect.apply(upload, this, args);
    lastUpload = performance.now();
  };
  const start = performance.now();
  button.click();
  do await new Promise(requestAnimationFrame);
  while (!lastUpload || !document.querySelector('#instances-editor-canvas canvas'));
  const drawn = performance.now();
  while (performance.now() - Math.max(drawn, lastUpload) < 3000) await new Promise(requestAnimationFrame);
  return { drawn: drawn - start, complete: Math.max(drawn, lastUpload) - start };
}

/** Times since the click on a recent game. */
async function measureScene(page: Page): Promise<Step[]> {
  const session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const readCpuTime = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!
      .value * 1000;
  // As long as a quick user needs to find the game.
  await page.waitForTimeout(1000);
  const before = await readCpuTime();
  const { drawn, complete } = await page
    .getByRole('button', { name: 'Open', exact: true })
    .evaluate(openAndWatchScene);
  return [
    ['opening a game: its scene is drawn', drawn],
    ['opening a game: with all its pictures (budget: 1500 ms)', complete],
    ['opening a game: CPU time of the main thread', (await readCpuTime()) - before],
  ];
}

/** Makes a starter game a recent one that isn't reopened at startup. */
async function prepareProfile(): Promise<void> {
  cpSync('app/www/templates/cloud-hopper', join(home, 'game'), { recursive: true });
  const { page, close } = await openDesktopEditor(home, join(home, 'game', 'cloud-hopper.json'));
  try {
    await page.waitForSelector('#toolbar-preview-button');
    await page.click('#tab-start-page-button');
    await page.getByRole('button', { name: 'Preferences' }).click();
    await page.getByLabel('Automatically re-open the project').uncheck();
  } finally {
    await close();
  }
}

describe('the app', () => {
  let preparation: Promise<void> | undefined;
  bench(
    'starts and opens a starter game',
    async () => {
      preparation ??= prepareProfile();
      await preparation;
      const { page, close } = await openDesktopEditor(home);
      try {
        starts.push([...(await measureHomePage(page)), ...(await measureScene(page))]);
      } finally {
        await close();
      }
    },
    { iterations: 5, time: 0, warmupIterations: 0, warmupTime: 0, throws: true },
  );
});
