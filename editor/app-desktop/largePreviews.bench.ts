/**
 * What previews and an export of a large project cost the editor's page: processor time, which depends less than other times
 * on what else the computer does, and the longest time for which the page didn't answer. `KELVARO_BENCH_PROJECT` names the
 * folder of another project, whose file is `game.json`, and which has a scene and a global object like those below.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { buildBigProject } from '@core/testing/bigProject';
import type { CDPSession } from 'playwright-core';
import { afterAll, beforeAll, bench } from 'vitest';
import { type Agent, letAgentIn, writeProjectFile } from './testing/connectAgent';
import { type DesktopEditor, openDesktopEditor } from './testing/openDesktopEditor';
import { runPaletteCommand, waitForShortcuts } from './testing/visitEditors';

const home = mkdtempSync(join(tmpdir(), 'kelvaro-previews-'));
const { KELVARO_BENCH_PROJECT: otherProject } = process.env;
const scope = { type: 'scene', scene_name: otherProject ? 'Level 1' : 'Scene 1' };
const objectName = otherProject ? 'Player' : 'Object 1';
const rows: Record<string, { 'processor time': string; 'longest freeze': string }> = {};
let editor: DesktopEditor;
let agent: Agent;
let session: CDPSession;

beforeAll(async () => {
  createCoreLibrary();
  if (otherProject) cpSync(otherProject, join(home, 'game'), { recursive: true });
  const file = otherProject ? join(home, 'game', 'game.json') : writeProjectFile(home, buildBigProject());
  editor = await openDesktopEditor(home, file);
  const { page } = editor;
  await page.waitForSelector('#toolbar-preview-button');
  // The project is still being opened.
  await waitForShortcuts(page);
  agent = await letAgentIn(page);
  session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
});

afterAll(async () => {
  await agent.client.close();
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  console.table(rows);
});

/** In seconds. */
async function getProcessorTime(): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'ThreadTime')?.value ?? Number.NaN;
}

async function measure(what: string, act: () => Promise<unknown>): Promise<void> {
  const { page } = editor;
  // What an agent has changed is followed first.
  await page.waitForTimeout(2000);
  const stop = await page.evaluateHandle(() => {
    const durations = [0];
    const observer = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) durations.push(duration);
    });
    observer.observe({ entryTypes: ['longtask'] });
    return () => {
      observer.disconnect();
      return Math.max(...durations);
    };
  });
  const start = await getProcessorTime();
  await act();
  // The autosave comes with a preview.
  await page.waitForTimeout(1000);
  rows[what] = {
    'processor time': `${((await getProcessorTime()) - start).toFixed(2)} s`,
    'longest freeze': `${(await stop.evaluate((stop) => stop())).toFixed(0)} ms`,
  };
  // Closes the diagnostic report, which opens if the events have faults, or what says that the export is done.
  await page.keyboard.press('Escape');
}

/** Starts a preview, or updates those that run. */
const preview = (what: string): Promise<void> =>
  measure(what, async () => {
    const { page } = editor;
    const isDone = page.waitForEvent('console', (message) =>
      /\[LocalPreviewLauncher\] Preview #\d+ took/.test(message.text()),
    );
    await page.click('#toolbar-preview-button');
    await isDone;
  });

const exportGame = (): Promise<void> =>
  measure('export for the web', async () => {
    await runPaletteCommand('Export HTML5 (external websites)')(editor.page);
    await editor.page.getByText('The game is in ').waitFor();
  });

async function closePreviews(): Promise<void> {
  for (const page of editor.getPages()) if (page !== editor.page) await page.close();
  await editor.page.waitForTimeout(1000);
}

bench(
  'previews a large project again and again, and exports it',
  async () => {
    await preview('first preview');
    await closePreviews();
    await preview('preview again, nothing changed');
    await closePreviews();
    const changeEvent = () =>
      agent.call('generate_events', {
        ...{ scope, extension_names_list: '' },
        event_batches: [{ event_script: 'always:\n  SetNumberVariable(Score, +, 1)' }],
      });
    // The first autosave serializes the whole project.
    await changeEvent();
    await preview('preview after the first change, of one event');
    await closePreviews();
    await changeEvent();
    await preview('preview after one event was changed');
    await agent.call('put_2d_instances', {
      ...{ scope, object_name: objectName, layer_name: '' },
      ...{ brush_kind: 'point', brush_position: '10,20' },
    });
    await preview('update after an instance was added');
    await preview('update again');
    await closePreviews();
    await exportGame();
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0 },
);
