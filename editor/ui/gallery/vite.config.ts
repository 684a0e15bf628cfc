import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

// Only for development and tests: `npx vite editor/ui/gallery` shows it.
export default defineConfig({
  root: fileURLToPath(new URL('.', import.meta.url)),
  cacheDir: fileURLToPath(new URL('../../../node_modules/.vite/gallery', import.meta.url)),
  resolve: { tsconfigPaths: true },
  define: { __GIT_HASH__: JSON.stringify('0'.repeat(40)) },
  plugins: [react()],
  server: { fs: { allow: ['../../..'] } },
});
