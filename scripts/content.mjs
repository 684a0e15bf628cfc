/**
 * Regenerates the starter templates: `node scripts/content.mjs [SLUG]`. What it writes is kept in the repository, so
 * run it only after changing the templates. It needs ffmpeg, a package of every Linux distribution.
 */
import { setUp } from './setup.mjs';

const { browser } = await setUp();
process.env.KELVARO_BROWSER = browser;
// Imported late: it needs the packages.
const { runTypeScript } = await import('./runTypeScript.mjs');
await runTypeScript('scripts/content/index.ts');
