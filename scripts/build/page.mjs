/**
 * The editor page: `app/www/index.html` with everything that it loads, in `dist/www` beside the core library. The other
 * files of `app/www` are copied as they are.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { basename, join, resolve } from 'node:path';
import react from '@vitejs/plugin-react';
import { build } from 'vite';
import { addNotices } from './licences.mjs';

/** @import { InlineConfig, HtmlTagDescriptor, Plugin, Rolldown } from 'vite' */

const source = 'app/www';
const target = 'dist/www';

/** The revision that the page was built from. Empty outside a repository. */
function sourceRevision() {
  const { stdout } = spawnSync('git', ['rev-parse', 'HEAD'], { encoding: 'utf8' });
  return stdout?.trim() ?? '';
}

const gitHash = sourceRevision();

/** What the page calls its version: see `version.ts`. */
function getVersionWithHash() {
  const table = readFileSync('core/tables/engineVersion.ts', 'utf8');
  const engineVersion = /engineVersion = '(.+)'/.exec(table)?.[1];
  if (!engineVersion) throw new Error('engineVersion.ts declares no version.');
  return `${engineVersion}-${gitHash || '0'.repeat(40)}`;
}

/** The URLs by which the page loads the core library: see `loadCoreLibrary.ts`. */
const coreLibraryUrls = () =>
  ['libVN.js', 'libVN.wasm.js'].map((name) => `./${name}?cache-buster=${getVersionWithHash()}`);

/**
 * The root of a variant with the files that it begins with.
 * @param {Rolldown.OutputBundle} bundle
 * @param {'desktop' | 'web'} variant
 */
function rootFiles(bundle, variant) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
  const imports = new Map(chunks.map((chunk) => [chunk.fileName, chunk.imports]));
  /** @type {(fileName: string) => string[]} */
  const withImports = (fileName) => [fileName, ...(imports.get(fileName) ?? []).flatMap(withImports)];
  const root = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(`/app-${variant}/appRoot.tsx`));
  if (!root) throw new Error(`The bundle has no root for the ${variant} variant.`);
  return [...new Set(withImports(root.fileName))].map((fileName) => `./${fileName}`);
}

/**
 * Lets the browser fetch and compile all that the start needs at once, and not one after the other.
 * @type {Plugin}
 */
const preloadStart = {
  name: 'preload-start',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle = {} }) {
      const [loader, library] = coreLibraryUrls();
      const font = Object.keys(bundle).find((fileName) => /-latin-wght-normal-.*woff2$/.test(fileName));
      /** @type {(attrs: HtmlTagDescriptor['attrs']) => HtmlTagDescriptor} */
      const link = (attrs) => ({ tag: 'link', attrs, injectTo: 'head' });
      /** @param {string} href */
      const isNew = (href) => !html.includes(href);
      const desktop = JSON.stringify(rootFiles(bundle, 'desktop').filter(isNew));
      const web = JSON.stringify(rootFiles(bundle, 'web').filter(isNew));
      return [
        link({ rel: 'preload', as: 'script', href: loader }),
        link({ rel: 'modulepreload', href: library, crossorigin: true }),
        link({ rel: 'preload', as: 'font', type: 'font/woff2', href: `./${font}`, crossorigin: true }),
        {
          tag: 'script',
          children: `for (const href of globalThis.desktopShell ? ${desktop} : ${web})
            document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', href }));`,
          injectTo: 'head',
        },
      ];
    },
  },
};

/**
 * Removes what earlier builds left in the folder of generated files.
 * @param {{ fileName: string }[]} output
 */
function removeLeftovers(output) {
  const current = new Set(output.map(({ fileName }) => basename(fileName)));
  const folder = join(target, 'assets');
  for (const name of readdirSync(folder)) if (!current.has(name)) rmSync(join(folder, name));
}

/**
 * What the built page and that of the development server have in common.
 * @satisfies {InlineConfig}
 */
export const pageConfig = {
  configFile: false,
  logLevel: 'warn',
  root: source,
  envDir: resolve('.'),
  envPrefix: 'KELVARO_PAGE_',
  publicDir: false,
  define: { 'import.meta.env.GIT_HASH': JSON.stringify(gitHash) },
  resolve: { tsconfigPaths: true },
  plugins: [react(), preloadStart],
  worker: { format: 'es' },
};

const builtElsewhere = ['index.html', 'wallet.html', 'external', 'creator'];

/**
 * Copies what is used as it is. Without a filter, which gets other paths on Windows.
 * @param {string} from
 * @param {string} to
 */
export function copyFiles(from, to) {
  for (const name of readdirSync(from))
    if (!builtElsewhere.includes(name)) cpSync(join(from, name), join(to, name), { recursive: true });
}

export async function buildPage() {
  const notices = addNotices(join(target, 'LICENSES.txt'));
  const result = await build({
    ...pageConfig,
    plugins: [...pageConfig.plugins, notices],
    worker: { ...pageConfig.worker, plugins: () => [notices] },
    // The page is served from the root of a site, from a folder of one, and from disk.
    base: './',
    build: {
      outDir: resolve(target),
      emptyOutDir: false,
      sourcemap: true,
      chunkSizeWarningLimit: 3000,
      reportCompressedSize: false,
    },
  });
  const { output } = /** @type {Rolldown.RolldownOutput} */ (result);
  removeLeftovers(output);
  copyFiles(source, target);
  // Read by name, by the loaders of compressed 3D models.
  cpSync('node_modules/three/examples/jsm/libs/draco/gltf', join(target, 'external/draco/gltf'), {
    recursive: true,
  });
}
