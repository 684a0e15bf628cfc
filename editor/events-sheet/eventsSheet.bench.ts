/** Script time in the real program, with 10,000 events. Opening: under 300 ms; a frame: 8 ms; an edit: 16 ms. */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { bench } from 'vitest';

interface EventRecord {
  events?: EventRecord[];
}

const count = (events: EventRecord[] = []): number =>
  events.reduce((sum, event) => sum + 1 + count(event.events), 0);

/** A starter template whose first scene repeats the rules of the game. */
function writeLargeProject(folder: string): string {
  cpSync('app/www/templates/cloud-hopper', folder, { recursive: true });
  const file = join(folder, 'cloud-hopper.json');
  const project = JSON.parse(readFileSync(file, 'utf8'));
  const rules: EventRecord[] = project.externalEvents[0].events;
  project.layouts[0].events = Array.from({ length: Math.ceil(10_000 / count(rules)) }, () => rules).flat();
  writeFileSync(file, JSON.stringify(project));
  return file;
}

async function measureSheet(home: string): Promise<void> {
  const editor = await openDesktopEditor(home, writeLargeProject(join(home, 'game')));
  try {
    const { page } = editor;
    await page.setViewportSize({ width: 1600, height: 1000 });
    const tab = page.getByRole('tab', { name: /Events/ }).first();
    await tab.waitFor();
    const session = await page.context().newCDPSession(page);
    // CPU time: what else the machine does is left out.
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const readScriptTime = async () => {
      await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));
      const { metrics } = await session.send('Performance.getMetrics');
      return metrics.find((metric) => metric.name === 'ScriptDuration')!.value * 1000;
    };
    const results: object[] = [];
    const measure = async (name: string, runs: number, act: () => Promise<unknown>) => {
      const times: number[] = [];
      while (times.length < runs) {
        const before = await readScriptTime();
        await act();
        times.push((await readScriptTime()) - before);
      }
      times.sort((a, b) => a - b);
      results.push({
        name,
        'median (ms)': times[runs >> 1]?.toFixed(1),
        'slowest (ms)': times.at(-1)?.toFixed(1),
      });
    };
    const scrollBy = (y: number) =>
      page.evaluate((y) => document.querySelector('.events-scroller')?.scrollBy(0, y), y);

    await measure('open', 1, () => tab.click().then(() => page.waitForSelector('.event-row')));
    await scrollBy(300_000);
    await measure('scroll by 100 px', 60, () => scrollBy(-100));
    for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown']) await page.keyboard.press(key);
    for (const [name, key] of Object.entries({
      add: 'Shift+A',
      edit: 'd',
      move: 'Alt+ArrowDown',
      undo: 'Control+z',
    }))
      await measure(name, 10, () => page.keyboard.press(key));
    console.table(results);
  } finally {
    await editor.close();
  }
}

bench(
  'a sheet of 10,000 events',
  async () => {
    const home = mkdtempSync(join(tmpdir(), 'kelvaro-sheet-'));
    await measureSheet(home).finally(() => rmSync(home, { recursive: true, force: true }));
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0, throws: true },
);
