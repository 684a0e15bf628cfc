/** The quick checks: style, imports and types. `npm test` runs them before the tests. */
import { spawnSync } from 'node:child_process';

const checks = {
  Style: ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.'],
  Imports: ['scripts/checkImports.mjs'],
  Types: ['node_modules/typescript/bin/tsc', '--noEmit'],
};

for (const [title, args] of Object.entries(checks)) {
  console.log(`\n${title}`);
  const { status } = spawnSync(process.execPath, args, { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}
