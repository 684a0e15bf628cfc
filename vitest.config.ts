import { defineConfig } from 'vitest/config';

// Two kinds of tests. `unit` runs next to the code, in Node.js (a file that needs a page says
// `// @vitest-environment happy-dom` in its first line). `browser` starts what `npm run build` made
// in a real browser, one file after the other.
export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    testTimeout: 30_000,
    hookTimeout: 60_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['**/*.test.{ts,tsx}'],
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
          testTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
});
