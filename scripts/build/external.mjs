/** The external editors, in `dist/www/external`: for each, its page and the editor that the page embeds. */
import { rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { build } from 'vite';
import { addNotices } from './licences.mjs';

const source = 'app/www/external';
const target = 'dist/www/external';
const editors = ['tessel', 'chirp', 'parley'];

export async function buildExternalEditors() {
  // Others put their folders beside these.
  for (const folder of [...editors, 'assets']) rmSync(join(target, folder), { recursive: true, force: true });
  await build({
    configFile: false,
    logLevel: 'warn',
    root: source,
    publicDir: false,
    base: './',
    plugins: [react(), addNotices(join(target, 'LICENSES.txt'))],
    build: {
      outDir: resolve(target),
      emptyOutDir: false,
      reportCompressedSize: false,
      rolldownOptions: {
        input: editors.flatMap((key) => [
          join(source, key, `${key}-index.html`),
          join(source, key, `${key}-editor/index.html`),
        ]),
      },
    },
  });
}
