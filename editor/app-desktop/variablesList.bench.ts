/** In a list of 5,000 variables, a frame of scrolling and a key must each fit within 16 ms of script time. */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { CDPSession, Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';
import { type DesktopEditor, openDesktopEditor } from './testing/openDesktopEditor';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-variables-'));
let editor: DesktopEditor | undefined;
let page: Page;
let session: CDPSession;

async function openList() {
  const project = JSON.parse(readFileSync('app/www/templates/blank-2d/blank-2d.json', 'utf8'));
  project.variables = Array.from({ length: 5000 }, (_, value) => ({
    name: `Variable${value}`,
    type: 'number',
    value,
  }));
  const file = join(home, 'game.json');
  writeFileSync(file, JSON.stringify(project));
  editor = await openDesktopEditor(home, file);
  ({ page } = editor);
  await page.setViewportSize({ width: 1280, height: 860 });
  await page.waitForSelector('#toolbar-preview-button');
  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Global variables' }).click();
  await page.waitForSelector('#variable-0-name');
  session = await page.context().newCDPSession(page);
  // CPU time, so that other load on the machine doesn't count.
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
}

async function readScriptTime() {
  const { metrics } = await session.send('Performance.getMetrics');
  return (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN) * 1000;
}

const scroll = (pixelsPerFrame: number) =>
  page.evaluate(async (pixels) => {
    const scroller = document.querySelector('#global-variables [role="list"]')?.parentElement as HTMLElement;
    for (let frame = 1; frame <= 60; frame++) {
      scroller.scrollTop = frame % 60 ? scroller.scrollTop + pixels : 0;
      await new Promise(requestAnimationFrame);
    }
  }, pixelsPerFrame);

/** Enter applies each key at once, as the search of a panel does. */
async function typeAndErase(selector: string) {
  await page.focus(selector);
  for (const key of ['1', '2', '3', 'Backspace', 'Backspace', 'Backspace']) {
    await page.keyboard.press(key);
    await page.keyboard.press('Enter');
  }
}

const runs: [name: string, steps: number, run: () => Promise<void>][] = [
  ['a frame of scrolling', 60, () => scroll(100)],
  ['a frame of dragging the scroll bar', 60, () => scroll(2000)],
  ['a key of the search', 6, () => typeAndErase('#global-variables input[placeholder="Search variables"]')],
  ['a key of a name', 6, () => typeAndErase('#variable-0-name')],
];
const bestTimes: Record<string, number> = {};

afterAll(async () => {
  await editor?.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10 });
  console.table(
    Object.entries(bestTimes).map(([name, time]) => ({ name, scripts: `${time.toFixed(1)} ms` })),
  );
});

describe('a list of 5,000 variables', () => {
  for (const [name, steps, run] of runs)
    bench(
      name,
      async () => {
        if (!editor) await openList();
        const before = await readScriptTime();
        await run();
        bestTimes[name] = Math.min(bestTimes[name] ?? Infinity, ((await readScriptTime()) - before) / steps);
      },
      { iterations: 3, time: 0, warmupIterations: 1, warmupTime: 0, throws: true },
    );
});
