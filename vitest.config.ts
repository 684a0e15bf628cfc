import { chmodSync, mkdtempSync, rmSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join } from 'node:path';
import { defineConfig } from 'vitest/config';
import { base64Imports } from './scripts/build/base64Imports.mjs';
import { durationsReporter, SlowestFirst } from './scripts/testOrder.mjs';

// Tests put their files into a temporary folder of this run, which is removed afterwards. This file is loaded once for
// each project.
if (!tmpdir().includes('kelvaro-tests-')) {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-tests-'));
  // Some run a process as another user, who needs access to it.
  chmodSync(folder, 0o711);
  for (const name of ['TMPDIR', 'TEMP', 'TMP']) process.env[name] = folder;
  process.on('exit', () => {
    try {
      rmSync(folder, { recursive: true, force: true, maxRetries: 3 });
    } catch (error) {
      // An exception would count as a failure of the tests.
      console.warn(`${folder} can't be removed:`, error);
    }
  });
}

// Two kinds of tests. `unit` runs next to the code, in Node.js (a file that needs a page says
// `// @vitest-environment happy-dom` in its first line). `browser` starts what `npm run build` made
// in a real browser. Its files run in parallel, so each needs its own profile, folders and ports.
export default defineConfig({
  plugins: [base64Imports()],
  resolve: { tsconfigPaths: true },
  test: {
    setupFiles: ['scripts/testSetup.mjs'],
    // How long tests wait for what must happen. It is plenty, since other work may keep the machine busy.
    testTimeout: 300_000,
    hookTimeout: 600_000,
    expect: { poll: { timeout: 120_000 } },
    sequence: { sequencer: SlowestFirst },
    ...(process.env['KELVARO_NOTE_DURATIONS'] && { reporters: ['default', durationsReporter] }),
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['**/*.test.{ts,tsx,mjs}'],
          exclude: ['**/*.browser.test.ts', 'node_modules', 'dist'],
          // A thread starts in half the time of a process, and each file still gets a new one.
          pool: 'threads',
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['**/*.browser.test.ts'],
          exclude: ['node_modules', 'dist'],
          // A browser that renders in software keeps one to two cores busy, and often waits for its page.
          maxWorkers: Math.max(1, Math.floor(availableParallelism() * 0.75)),
          // After the unit tests: projects that run together must have the same number of workers.
          sequence: { groupOrder: 1 },
          testTimeout: 1_200_000,
        },
      },
    ],
  },
});
