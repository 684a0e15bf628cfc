/**
 * `npm run develop`: the editor from its sources. Its pages hot-reload on every change; the main process, the core
 * library and the game runtime are as they were built at the start. With `--web` it only serves the page, for any browser.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { root, setUp } from './setup.mjs';

const isForWeb = process.argv.includes('--web');
const { browser } = await setUp({ needsBrowser: !isForWeb });
// Imported late: they need the packages.
const { default: send } = await import('send');
const { createServer } = await import('vite');
const { pageConfig } = await import('./build/page.mjs');

/**
 * What the page loads by address is only there once it is built: the core library, for instance.
 * @type {import('vite').Plugin}
 */
const serveBuiltFiles = {
  name: 'serve-built-files',
  configureServer:
    ({ middlewares }) =>
    () =>
      void middlewares.use((request, response, next) => {
        const path = (request.originalUrl ?? '/').replace(/[?#].*$/s, '');
        if (existsSync(join(root, pageConfig.root, path))) return next();
        send(request, path, { root: join(root, 'dist', 'www') })
          .on('error', () => next())
          .pipe(response);
      }),
};

// The desktop's main process reads these; a browser only gets what is built into the page.
process.env.KELVARO_PAGE_SERVICES_URL ||= process.env.KELVARO_SERVICES_URL ?? '';
process.env.KELVARO_PAGE_PLATFORM_API_URL ||= process.env.KELVARO_PLATFORM_URL ?? '';

const server = await createServer({
  ...pageConfig,
  plugins: [...pageConfig.plugins, serveBuiltFiles],
  // The page names its script as it is in the repository, above the folder that is served.
  resolve: {
    ...pageConfig.resolve,
    alias: [{ find: /^\/editor\//, replacement: `${join(root, 'editor')}/` }],
  },
  cacheDir: join(root, 'node_modules', '.vite', 'editor'),
  server: { port: 3000, fs: { allow: [root] } },
});
await server.listen();

if (isForWeb) console.log(`The editor is at ${server.resolvedUrls?.local[0]}`);
else {
  process.env.KELVARO_BROWSER = browser;
  process.env.VARNOTH_DEV_SERVER_URL = server.resolvedUrls?.local[0];
  await import(pathToFileURL(join(root, 'dist', 'app', 'main.js')).href);
}
