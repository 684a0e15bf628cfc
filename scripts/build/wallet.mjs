/** The page on which phones sign in with their wallets: `dist/www/wallet.html`, with one script. */
import { resolve } from 'node:path';
import { build, loadEnv } from 'vite';
import { addNotices } from './licences.mjs';
import { pageConfig } from './page.mjs';

/** Without a platform in the build, one on this computer can be used. */
const localPlatforms = 'http://localhost:* http://127.0.0.1:*';

export function buildWalletPage() {
  const { KELVARO_PAGE_PLATFORM_API_URL: platformUrl } = loadEnv('production', resolve('.'), 'KELVARO_PAGE_');
  return build({
    ...pageConfig,
    base: './',
    plugins: [
      addNotices('dist/www/wallet-LICENSES.txt'),
      {
        name: 'allow-platform',
        transformIndexHtml: (html) =>
          html.replace('%PLATFORM%', platformUrl ? new URL(platformUrl).origin : localPlatforms),
      },
    ],
    build: {
      outDir: resolve('dist/www'),
      emptyOutDir: false,
      reportCompressedSize: false,
      modulePreload: { polyfill: false },
      rolldownOptions: {
        input: resolve('app/www/wallet.html'),
        output: { entryFileNames: 'wallet.js', codeSplitting: false },
      },
    },
  });
}
