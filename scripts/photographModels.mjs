import { setUp } from './setup.mjs';

const { browser } = await setUp();
process.env.KELVARO_BROWSER = browser;
// Imported late: it needs the packages.
const { runTypeScript } = await import('./runTypeScript.mjs');
await runTypeScript('scripts/photographModels.ts');
