/*
 * Checks that the library gives the same project back outside Node.js. It bundles the round-trip
 * helpers, serves them to a browser page by intercepting requests, and runs them there and in a
 * worker made from the same script. All four results must equal the text that Node.js wrote.
 */
import { rolldown } from 'rolldown';
import { expect, test } from 'vitest';
import { launchBrowser } from '../testing/launchBrowser';
import { buildRichProject } from '../testing/richProject';
import type { roundTrips } from '../testing/roundTrips';

/**
 * Types only: the bundle itself puts the helpers on the window.
 */
declare global {
  interface Window {
    roundTrips: typeof roundTrips;
  }
}

test('a project round-trips through JSON and snapshots, in a page and in a worker', async () => {
  const bundle = await rolldown({ input: 'core/testing/roundTrips.ts', tsconfig: 'tsconfig.json' });
  const { output } = await bundle.generate({ format: 'esm' });
  await bundle.close();
  const browser = await launchBrowser();
  const page = await browser.newPage();
  await page.route('http://library.test/', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<script type="module" src="library.js"></script>' }),
  );
  await page.route('http://library.test/library.js', (route) =>
    route.fulfill({ contentType: 'text/javascript', body: output[0].code }),
  );
  await page.goto('http://library.test/');
  await page.waitForFunction(() => 'roundTrips' in window);

  const stored = JSON.stringify(buildRichProject().save());
  // The function runs in the page and can't see the variables of the test, so the text is passed
  // as an argument.
  const results = await page.evaluate(async (text) => {
    const { roundTrips } = window;
    const worker = new Worker('library.js', { type: 'module' });
    const ask = (data: string | Uint8Array) =>
      new Promise((resolve, reject) => {
        // Each call replaces the handlers of the one before, so ask only once the last answer has
        // arrived. The awaits below see to that.
        worker.onmessage = (event) => resolve(event.data);
        worker.onerror = ({ message }) => reject(new Error(message));
        // Nothing is transferred, so the worker gets a copy and the page keeps its snapshot.
        worker.postMessage(data);
      });
    const snapshot = roundTrips.toSnapshot(text);
    return {
      page: roundTrips.text(text),
      pageSnapshot: roundTrips.fromSnapshot(snapshot),
      worker: await ask(text),
      workerSnapshot: await ask(snapshot),
    };
  }, stored);
  await browser.close();
  expect(results).toEqual({ page: stored, pageSnapshot: stored, worker: stored, workerSnapshot: stored });
});
