/** Runs a script written in TypeScript: what it imports from this project is bundled with it first. */
import { mkdirSync, rmSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { rolldown } from 'rolldown';

/** @param {string} input */
export async function runTypeScript(input) {
  // Inside node_modules, so that it resolves packages.
  const script = resolve('node_modules/.cache', `${basename(input, '.ts')}-${process.pid}.mjs`);
  mkdirSync('node_modules/.cache', { recursive: true });
  const bundle = await rolldown({
    input,
    tsconfig: 'tsconfig.json',
    platform: 'node',
    external: ['playwright-core'],
  });
  await bundle.write({ file: script, format: 'esm', codeSplitting: false });
  await bundle.close();
  try {
    return await import(pathToFileURL(script).href);
  } finally {
    rmSync(script);
  }
}
