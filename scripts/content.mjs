/**
 * Regenerates the starter templates: `node scripts/content.mjs [SLUG]`, where "shop-categories" stands for the
 * pictures of the store. What it writes is kept in the repository, so run it only after changing the templates. It needs
 * ffmpeg, a package of every Linux distribution.
 */
import { spawnSync } from 'node:child_process';
import { setUp } from './setup.mjs';

if (spawnSync('ffmpeg', ['-version']).status !== 0) {
  console.error('ffmpeg is needed to encode the sounds, and was not found on the PATH. Nothing was changed.');
  process.exit(1);
}

const { browser } = await setUp();
process.env.KELVARO_BROWSER = browser;
// Imported late: it needs the packages.
const { runTypeScript } = await import('./runTypeScript.mjs');
await runTypeScript('scripts/content/index.ts');
