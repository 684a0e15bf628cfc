/** The code editor, in `dist/www/external/monaco`: apart from the page, since each window loads an instance of its own. */
import { resolve } from 'node:path';
import { build } from 'vite';
import { addNotices } from './licences.mjs';

/**
 * Bundles the entry and its styles into one script and one style sheet, and empties the folder
 * first. The relative base lets the result work from whatever folder it is served.
 */
export async function buildCodeEditor() {
  await build({
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    base: './',
    worker: { format: 'es' },
    plugins: [addNotices('dist/www/external/monaco/LICENSES.txt')],
    build: {
      outDir: resolve('dist/www/external/monaco'),
      emptyOutDir: true,
      reportCompressedSize: false,
      chunkSizeWarningLimit: 10_000,
      cssCodeSplit: false,
      modulePreload: false,
      rolldownOptions: {
        input: 'editor/code-editor/internal/monacoEntry.ts',
        checks: { pluginTimings: false },
        output: {
          codeSplitting: false,
          entryFileNames: 'monaco.js',
          // The style sheet gets a fixed name like the script, so both can be loaded by name;
          // other assets carry a hash.
          assetFileNames: ({ names }) =>
            names[0]?.endsWith('.css') ? 'monaco.css' : '[name]-[hash][extname]',
        },
      },
    },
  });
}
