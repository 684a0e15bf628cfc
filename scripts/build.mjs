/** Builds everything into `dist/`: each part only when its own sources changed. */
import { resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { showProgress } from './setupLock.mjs';
import { isUpToDate, whenChanged } from './upToDate.mjs';

/** @typedef {{ name: string, sources: string[], build: () => Promise<unknown> }} Part */

/** Where the editor's pages are told which services there are: also in the files that Vite reads. */
const pageSettings = [
  '$KELVARO_PAGE_',
  ...['.env', '.env.local', '.env.production', '.env.production.local'],
];

/**
 * What is built, from what, and how. The parts don't read each other's results. The bundlers are only loaded when
 * there is something to build: that takes longer than all the rest of a start.
 * @type {Part[]}
 */
const parts = [
  {
    name: 'main process',
    sources: ['app', 'shell'],
    build: async () => (await import('./build/app.mjs')).buildApp(),
  },
  {
    name: 'core library',
    sources: ['core'],
    build: async () => (await import('./build/core.mjs')).buildCore(),
  },
  {
    name: 'game runtime',
    sources: ['Runtime', 'core/tables', '$KELVARO_READABLE_RUNTIME'],
    build: async () => (await import('./build/runtime.mjs')).buildRuntime(),
  },
  {
    name: 'external editors',
    sources: ['app/www/external', 'externalEditors', 'editor/geometry', 'editor/foundation', 'editor/ui'],
    build: async () => (await import('./build/external.mjs')).buildExternalEditors(),
  },
  {
    name: 'creator panel',
    sources: ['app/www/creator'],
    build: async () => (await import('./build/creator.mjs')).buildCreatorPanel(),
  },
  {
    name: 'code editor',
    sources: ['editor/code-editor/internal/monacoEntry.ts'],
    build: async () => (await import('./build/codeEditor.mjs')).buildCodeEditor(),
  },
  {
    name: 'editor page',
    sources: ['app/www', 'editor', 'core/tables', 'Runtime/drawing', 'Runtime/wallets', ...pageSettings],
    build: async () => (await import('./build/page.mjs')).buildPage(),
  },
  {
    name: 'wallet page',
    sources: [
      'app/www/wallet.html',
      'editor/platform',
      'editor/foundation/ProductConfig.ts',
      'core/tables',
      'Runtime/wallets',
      ...pageSettings,
    ],
    build: async () => (await import('./build/wallet.mjs')).buildWalletPage(),
  },
];
/** Contain the runtime, so they come last. */
const starterGames = {
  name: 'starter games',
  sources: [
    'app/www/templates',
    'core',
    'Runtime',
    'scripts/content/exportGame.ts',
    '$KELVARO_READABLE_RUNTIME',
  ],
  build: async () => (await import('./runTypeScript.mjs')).runTypeScript('scripts/build/games.ts'),
};

/** Completes `dist/www` from the results of the others. */
const webVariant = {
  name: 'web variant',
  sources: ['app/www', 'editor', 'core', 'Runtime', '$KELVARO_READABLE_RUNTIME', ...pageSettings],
  build: async () => (await import('./build/web.mjs')).buildWebVariant(),
};

const shared = ['package-lock.json', 'tsconfig.json', 'scripts/build', 'scripts/build.mjs'];

/** @param {Part} part */
const getStamp = ({ name }) => `dist/.stamps/${name.replaceAll(' ', '-')}`;

/** Whether there is nothing to build. */
export const isBuilt = () =>
  [...parts, starterGames, webVariant].every((part) =>
    isUpToDate(getStamp(part), [...shared, ...part.sources]),
  );

/** @param {Part} part */
async function buildPart(part) {
  const { name, sources, build } = part;
  const start = performance.now();
  if (await whenChanged(getStamp(part), [...shared, ...sources], build))
    console.log(`Built the ${name} in ${((performance.now() - start) / 1000).toFixed(1)} s`);
}

export const setupLock = 'dist/.building';

if (process.argv[1] && resolve(process.argv[1]) === fileURLToPath(import.meta.url)) {
  showProgress(setupLock);
  // Whatever the user's terminal says.
  process.env.NODE_ENV = 'production';
  await Promise.all(parts.map(buildPart));
  await Promise.all([starterGames, webVariant].map(buildPart));
}
