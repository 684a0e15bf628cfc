/**
 * The core library: `libVN.js` is a small script that defines `initializeVarnothJs`, and loads the library
 * itself from beside it. The error panel recognises the library's own errors by ".wasm" in their stack.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { rolldown } from 'rolldown';

const loader = `/* Loads the core library of the game editor. */
globalThis.initializeVarnothJs = async ({ locateFile = (name) => name } = {}) => {
  const url = locateFile('libVN.wasm.js', './');
  const { createCoreLibrary } = await import(/^[a-z]+:|^[./]/.test(url) ? url : './' + url);
  const library = createCoreLibrary();
  globalThis.UseAfterFreeError = library.UseAfterFreeError;
  return library;
};
`;

export async function buildCore() {
  mkdirSync('dist/www', { recursive: true });
  writeFileSync('dist/www/libVN.js', loader);
  const bundle = await rolldown({ input: 'core/initialize.ts', tsconfig: 'tsconfig.json' });
  await bundle.write({ file: 'dist/www/libVN.wasm.js', format: 'esm', sourcemap: true, keepNames: true });
  await bundle.close();
}
