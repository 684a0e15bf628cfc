/**
 * The main process, with its packages bundled so that it starts fast, and the script that the desktop shell runs inside
 * pages.
 */
import { rolldown } from 'rolldown';

/**
 * @param {import('rolldown').InputOptions} input
 * @param {import('rolldown').OutputOptions} output
 */
async function bundle(input, output) {
  const result = await rolldown({ tsconfig: 'tsconfig.json', ...input });
  await result.write(output);
  await result.close();
}

export async function buildApp() {
  await Promise.all([
    bundle(
      // Two optional native dependencies of the WebSocket package.
      { input: { main: 'app/main.ts' }, platform: 'node', external: ['bufferutil', 'utf-8-validate'] },
      { dir: 'dist/app', format: 'esm', sourcemap: true, chunkFileNames: '[name].js' },
    ),
    bundle(
      { input: 'shell/chromium/page/index.ts' },
      { file: 'dist/app/page.js', format: 'iife', name: 'shellPage', minify: true },
    ),
  ]);
}
