/*
 * Imports the worker with stubbed globals, calls the install listener that it has registered, and
 * checks whether the promise given to waitUntil resolves. Fetching the files always fails, with
 * the error name of the row. That stops the installation only if a worker is already active and
 * room isn't what is lacking.
 */
import { expect, it, vi } from 'vitest';

it.each([
  ['on a first visit', null, 'TypeError', true],
  ['during an update', {}, 'TypeError', false],
  ['during an update, for lack of room', {}, 'QuotaExceededError', true],
])("is installed without the editor's files %s: %j, %s", async (_when, active, name, isInstalled) => {
  // The module registers its listeners while it is evaluated, so each row has to import it anew.
  vi.resetModules();
  vi.spyOn(console, 'warn').mockReturnValue();
  const scope = 'https://site.example/';
  const listeners = new Map<string, (event: object) => void>();
  const addAll = () => Promise.reject(Object.assign(new Error('Failed'), { name }));
  for (const [key, value] of Object.entries({
    editorFiles: { versionWithHash: '2', page: 'index.html', others: [], later: [], integrity: {} },
    location: new URL(`${scope}service-worker.js`),
    registration: { scope, active },
    caches: { open: async () => ({ addAll }) },
    skipWaiting: async () => {},
    addEventListener: (type: string, listener: () => void) => listeners.set(type, listener),
  }))
    vi.stubGlobal(key, value);
  await import('./serviceWorker');
  let installation: Promise<unknown> | undefined;
  listeners.get('install')!({
    waitUntil(work: Promise<unknown>) {
      installation = work;
    },
  });
  const result = await installation!.then(
    () => true,
    () => false,
  );
  expect(result).toBe(isInstalled);
});
