/** The quick checks: style, imports and types. `npm test` runs them before the tests. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';

const tsc = 'node_modules/typescript/bin/tsc';
const checks = {
  Style: ['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings', '.'],
  Imports: ['scripts/checkImports.mjs'],
  Types: [tsc, '--incremental', '--tsBuildInfoFile', 'node_modules/.cache/types.tsbuildinfo'],
  'Types of core/ without DOM and Node.js': [tsc, '--project', 'core/tsconfig.portable.json'],
};

/** @param {string[]} args */
async function run(args) {
  const child = spawn(process.execPath, args);
  let output = '';
  for (const stream of [child.stdout, child.stderr])
    stream.setEncoding('utf8').on('data', (text) => {
      output += text;
    });
  const [status] = await once(child, 'close');
  return { hasPassed: status === 0, output };
}

// The checks run in parallel, so their output is buffered.
const results = await Promise.all(
  Object.entries(checks).map(async ([title, args]) => ({ title, ...(await run(args)) })),
);
for (const { title, hasPassed, output } of results)
  console.log(hasPassed ? `${title}: passed` : `${title}: FAILED\n${output}`);
if (results.some(({ hasPassed }) => !hasPassed)) process.exit(1);
