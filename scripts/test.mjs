/** All checks, as CI runs them. `npm test -- NAME` runs only the tests whose file matches. */
import { spawnSync } from 'node:child_process';
import { setUp } from './setup.mjs';

const { browser } = await setUp();

const chosen = process.argv.slice(2);
if (chosen.length === 0) await import('./check.mjs');

console.log('\nTests');
const { status } = spawnSync(process.execPath, ['node_modules/vitest/vitest.mjs', 'run', ...chosen], {
  stdio: 'inherit',
  env: { ...process.env, KELVARO_BROWSER: browser },
});
process.exit(status ?? 1);
