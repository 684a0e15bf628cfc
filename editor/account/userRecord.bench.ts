/** A login changes the record of the user some twenty times. None of these changes may be felt while editing. */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import {
  type DesktopEditor,
  openDesktopEditor,
  waitFor,
} from '@editor/app-desktop/testing/openDesktopEditor';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { afterAll, beforeAll, bench, describe } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { type EndpointName, type LocalServices, startServices } from '../../services/startServices';
import { logIn } from './testing/logIn';

const folder = mkdtempSync(join(tmpdir(), 'kelvaro-user-record-'));
/**
 * Limits the average of the changes, not the slowest one.
 */
const longestScriptMs = 8;
/**
 * Each of these fills one field of the record, so each answer is one change of the store. The four
 * purchase fields share an endpoint of the shop and aren't among them.
 */
const endpoints: EndpointName[] = [
  'usage GET /limits',
  'usage GET /usage',
  'usage GET /user-earnings-balance',
  'project GET /project',
  'asset GET /asset-pack',
  'asset GET /asset-short-header',
  'asset GET /game-template',
  'asset GET /bundle',
  'user GET /user/:id/badge',
  'user GET /notification',
  'user GET /achievement',
  'user GET /recommendation',
];
const openProfile = runPaletteCommand('Open My Profile');
let services: LocalServices;
let editor: DesktopEditor;

// The order matters: the project is built with the core library, and the editor needs both the
// saved file and the address of the services when it opens.
beforeAll(async () => {
  createCoreLibrary();
  const file = join(folder, 'game.json');
  writeFileSync(file, JSON.stringify(buildRichProject().save()));
  services = await startServices();
  editor = await openDesktopEditor({ folder, servicesUrl: services.url }, file);
  await editor.page.waitForSelector('#toolbar-preview-button');
});
afterAll(async () => {
  await editor.close();
  await services.close();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

describe('with a game open', () => {
  bench(
    'a dozen changes of the user record',
    async () => {
      const { page } = editor;
      // The browser counts `ScriptDuration` in seconds and keeps adding to it, hence the factor
      // 1000 and the difference of two readings below.
      const session = await page.context().newCDPSession(page);
      await session.send('Performance.enable');
      const getScriptMs = async () => {
        const { metrics } = await session.send('Performance.getMetrics');
        return 1000 * metrics.find(({ name }) => name === 'ScriptDuration')!.value;
      };
      // What fails at the login is loaded when the connection is back: all at once, and without any dialog.
      for (const endpoint of endpoints) services.failNext(endpoint, new Refusal(503));
      // While nobody is signed in, this command leads to the login dialog, which `logIn` expects
      // to be open.
      await openProfile(page);
      const { length } = services.calls;
      await logIn(page, people.ada);
      // The greeting is shown for a moment, which isn't measured.
      await page.locator('#snackbar-message').waitFor({ state: 'detached' });
      const start = await getScriptMs();
      // `UserRecord` listens for this event and asks at once for the fields that failed, instead
      // of waiting for its timer.
      await page.evaluate(() => dispatchEvent(new Event('online')));
      await waitFor(() => services.calls.length >= length + endpoints.length + 1 || undefined);
      // The last answer may still be rendering. Waiting until the browser is idle includes that
      // work in the reading.
      await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
      // With twelve endpoints, 96 ms of script make 8 ms for each change, which still passes; 108
      // ms make 9 and fail.
      const time = ((await getScriptMs()) - start) / endpoints.length;
      console.info(`${time.toFixed(1)} ms of script for each of ${endpoints.length} changes`);
      // A benchmark only reports durations by itself, so the limit has to throw.
      if (time > longestScriptMs) throw new Error('A change of the user renders too much.');

      // Signs out again, because each iteration starts with a login.
      await openProfile(page);
      await page.locator('#logout-button').click();
      await page.locator('#profile-dialog').waitFor({ state: 'detached' });
    },
    { iterations: 3, warmupIterations: 1, time: 0 },
  );
});
