/**
 * Draws, records and writes the starter templates anew: `node scripts/content.mjs [SLUG]`. What it writes is kept in
 * the repository, so only who changes the templates runs this. It needs ffmpeg, a package of every Linux distribution.
 */
import { mkdirSync, rmSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { setUp } from './setup.mjs';

const { browser } = await setUp();
process.env.KELVARO_BROWSER = browser;
const { rolldown } = await import('rolldown');

// Beside the packages, so that it finds them.
const script = resolve(`node_modules/.cache/content-${process.pid}.mjs`);
mkdirSync('node_modules/.cache', { recursive: true });
const bundle = await rolldown({
  input: 'scripts/content/index.ts',
  tsconfig: 'tsconfig.json',
  platform: 'node',
  external: ['playwright-core'],
});
await bundle.write({ file: script, format: 'esm', codeSplitting: false });
await bundle.close();
await import(pathToFileURL(script).href);
rmSync(script);
