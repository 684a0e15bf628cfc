/*
 * Bundles `drawingPage.html` with Vite into a new temporary directory and opens the result in a
 * page whose requests are answered from disk or from memory.
 */
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type OpenedPage, openPage } from '@core/testing/openPage';
import { build } from 'vite';

/** Builds and opens `drawingPage.ts`. Resources name their files by absolute paths, or by the keys of `files`. */
export async function openDrawingPage(files: Record<string, string | Buffer> = {}): Promise<OpenedPage> {
  const outDir = mkdtempSync(join(tmpdir(), 'drawing-page-'));
  await build({
    configFile: false,
    logLevel: 'error',
    root: import.meta.dirname,
    resolve: { tsconfigPaths: true },
    build: {
      outDir,
      minify: false,
      rolldownOptions: { input: join(import.meta.dirname, 'drawingPage.html') },
    },
  });
  // The order matters: built output comes first, then the libraries under `dist/www`, found from
  // the working directory. `files` is asked only after these, so a key such as `/assets/a.png`
  // would never be reached.
  const opened = await openPage((path) => {
    if (path === '/index.html') return readFileSync(join(outDir, 'drawingPage.html'));
    if (path.startsWith('/assets/')) return readFileSync(join(outDir, path));
    if (/^\/(external|CppPlatform)\//.test(path)) return readFileSync(join('dist/www', path));
    return files[path] ?? readFileSync(path);
  });
  // Callers can use the global at once.
  await opened.page.waitForFunction('globalThis.drawingPage');
  return opened;
}
