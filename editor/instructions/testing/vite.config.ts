import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';

// Only for development and tests: `npx vite editor/instructions/testing` shows it.
export default defineConfig({
  root: fileURLToPath(new URL('.', import.meta.url)),
  cacheDir: fileURLToPath(new URL('../../../node_modules/.vite/instructions', import.meta.url)),
  publicDir: fileURLToPath(new URL('../../../app/www', import.meta.url)),
  resolve: { tsconfigPaths: true },
  define: { 'import.meta.env.GIT_HASH': JSON.stringify('0'.repeat(40)) },
  plugins: [react()],
  server: { fs: { allow: ['../../..'] } },
});
