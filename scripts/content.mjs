/**
 * Draws, records and writes the starter templates anew: `node scripts/content.mjs [SLUG]`. What it writes is kept in
 * the repository, so only who changes the templates runs this. It needs ffmpeg, a package of every Linux distribution.
 */
import { setUp } from './setup.mjs';

const { browser } = await setUp();
process.env.KELVARO_BROWSER = browser;
// Imported late: it needs the packages.
const { runTypeScript } = await import('./runTypeScript.mjs');
await runTypeScript('scripts/content/index.ts');
