import { chmodSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { defineConfig } from 'vitest/config';

// Tests put their files into a temporary folder of this run, which goes with it. This file is read once for each kind.
if (!tmpdir().includes('kelvaro-tests-')) {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-tests-'));
  // Some run a process as another person, who has to get there.
  chmodSync(folder, 0o711);
  for (const name of ['TMPDIR', 'TEMP', 'TMP']) process.env[name] = folder;
  process.on('exit', () => rmSync(folder, { recursive: true, force: true, maxRetries: 3 }));
}

// Two kinds of tests. `unit` runs next to the code, in Node.js (a file that needs a page says
// `// @vitest-environment happy-dom` in its first line). `browser` starts what `npm run build` made
// in a real browser, one file after the other.
export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    // How long tests wait for what must happen. It is plenty, since other work may keep the machine busy.
    testTimeout: 60_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 30_000 } },
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['**/*.test.{ts,tsx,mjs}'],
          exclude: ['**/*.browser.test.ts', 'node_modules', 'dist'],
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['**/*.browser.test.ts'],
          exclude: ['node_modules', 'dist'],
          fileParallelism: false,
          testTimeout: 180_000,
        },
      },
    ],
  },
});
