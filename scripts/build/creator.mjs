/** The page of the creator panel, in `dist/www/creator`. */
import { resolve } from 'node:path';
import { build } from 'vite';

export const buildCreatorPanel = () =>
  build({
    configFile: false,
    logLevel: 'warn',
    root: 'app/www/creator',
    base: './',
    build: {
      target: 'esnext',
      outDir: resolve('dist/www/creator'),
      emptyOutDir: true,
      reportCompressedSize: false,
      // The page's policy allows no fonts in data URLs.
      assetsInlineLimit: 0,
      modulePreload: { polyfill: false },
    },
  });
