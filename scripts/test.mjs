/** All checks, as CI runs them. `npm test -- NAME` runs only the tests whose file matches. */
import { spawnSync } from 'node:child_process';
import { setUp } from './setup.mjs';

const { browser } = await setUp();

const run = (title, command, ...args) => {
  console.log(`\n${title}`);
  const { status } = spawnSync(process.execPath, [command, ...args], {
    stdio: 'inherit',
    env: { ...process.env, KELVARO_BROWSER: browser },
  });
  if (status !== 0) process.exit(status ?? 1);
};

const chosen = process.argv.slice(2);
if (chosen.length === 0) {
  run('Style', 'node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.');
  run('Imports', 'scripts/checkImports.mjs');
  run('Types', 'node_modules/typescript/bin/tsc', '--noEmit');
}
run('Tests', 'node_modules/vitest/vitest.mjs', 'run', ...chosen);
