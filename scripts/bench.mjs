/** Runs the benchmarks: `npm run bench`, or `npm run bench -- NAME` for those whose file matches. */
import { spawnSync } from 'node:child_process';
import { setUp } from './setup.mjs';

const { browser } = await setUp();
const { status } = spawnSync(
  process.execPath,
  ['node_modules/vitest/vitest.mjs', 'bench', '--run', '--project', 'unit', ...process.argv.slice(2)],
  { stdio: 'inherit', env: { ...process.env, KELVARO_BROWSER: browser } },
);
process.exit(status ?? 1);
