/** `npm run services`: starts the online services on this computer (`services/`). */
import { setUp } from './setup.mjs';

await setUp({ needsBrowser: false });
// Imported late: it needs the packages.
const { runTypeScript } = await import('./runTypeScript.mjs');
await runTypeScript('services/main.ts');
