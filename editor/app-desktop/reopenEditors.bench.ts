/*
 * Opens a rich project in a browser page, visits and closes its editors round after round, and
 * prints heap, DOM and WebGL figures at intervals. It asserts nothing about them: a leak shows as
 * numbers that keep growing from one printed line to the next. The contexts are counted by a hook
 * that is put into the page once the project is open.
 */
import { bench } from 'vitest';
import { measureHeap } from './testing/measureHeap';
import { openRichProject } from './testing/openRichProject';
import { editorVisits, makeVisit } from './testing/visitEditors';

const rounds = Number(process.env['KELVARO_ROUNDS'] ?? 50);

/** Runs in the page. */
function trackWebGLContexts(): void {
  const contexts = new Set<WeakRef<WebGLRenderingContext>>();
  // A canvas returns the same context on each further call, and every WeakRef is a new object, so
  // the set of references alone would count one context twice.
  const seen = new WeakSet<object>();
  const { getContext } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...all: [string]) {
    const context = Reflect.apply(getContext, this, all) as WebGLRenderingContext | null;
    if (context && all[0].startsWith('webgl') && !seen.has(context)) {
      seen.add(context);
      contexts.add(new WeakRef(context));
    }
    return context;
  } as never;
  Object.assign(window, {
    countContexts: () => [...contexts].filter((each) => each.deref()?.isContextLost() === false).length,
  });
}

bench(
  'opening and closing every editor leaves nothing behind',
  async () => {
    const { page, close, problems } = await openRichProject();
    try {
      await page.evaluate(trackWebGLContexts);
      const session = await page.context().newCDPSession(page);
      // The first rounds load code and fill caches.
      const warmUp = 3;
      for (let round = 1; round <= warmUp + rounds; round++) {
        for (const visit of editorVisits) await makeVisit(page, visit);
        await page.locator('[role="tab"][data-active]').first().click({ button: 'right' });
        await page.getByRole('menuitem', { name: 'Close all' }).click();
        await page.locator('#start-blank-2d').waitFor();
        // With 50 rounds the step is 10, so figures appear after rounds 3, 13, 23, 33, 43 and 53,
        // printed as 0 to 50. The first line is the baseline for the others.
        if (round < warmUp || (round - warmUp) % Math.ceil(rounds / 5) !== 0) continue;
        // First, because it collects the garbage.
        const heap = await measureHeap(session);
        const { nodes, jsEventListeners } = await session.send('Memory.getDOMCounters');
        console.log(`After ${round - warmUp} rounds:`, {
          ...heap,
          nodes,
          jsEventListeners,
          newWebGLContexts: await page.evaluate('countContexts()'),
        });
      }
      if (problems.length > 0) console.log(problems);
    } catch (error) {
      console.error(error);
      throw error;
    } finally {
      await close();
    }
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0 },
);
