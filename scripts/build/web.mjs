/** What makes `dist/www` a whole site for any static host: the game runtime, and the service worker. */
import { createHash } from 'node:crypto';
import { cpSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join, relative, sep } from 'node:path';
import { rolldown } from 'rolldown';

const site = 'dist/www';
const indexFile = 'VNRT/index.json';

/** Returns the folder, whose name changes with the runtime: a page that is open goes on with the one that it began with. */
function copyRuntime() {
  rmSync(join(site, 'VNRT'), { recursive: true, force: true });
  const hash = createHash('sha256');
  for (const file of listFiles('dist', 'Runtime').sort()) hash.update(readFileSync(join('dist', file)));
  const version = hash.digest('hex').slice(0, 12);
  const target = `VNRT/${version}`;
  for (const folder of ['Runtime', 'Runtime-sources'])
    cpSync(join('dist', folder), join(site, target, folder), {
      recursive: true,
      filter: (path) => !path.endsWith('JsExtension.js'),
    });

  // The editor needs all declarations to start: one request instead of dozens.
  /** @type {string[]} */
  const names = JSON.parse(readFileSync('dist/Runtime/extensionModules.json', 'utf8'));
  const modules = names.map((name) => [
    name,
    readFileSync(join('dist/Runtime/Extensions', name, 'JsExtension.js'), 'utf8'),
  ]);
  writeFileSync(
    join(site, indexFile),
    JSON.stringify({ version, declarations: Object.fromEntries(modules) }),
  );
  return target;
}

/**
 * The URLs of the files below a folder, relative to `root`.
 * @param {string} root
 * @param {string} folder
 */
const listFiles = (root, folder) =>
  readdirSync(join(root, folder), { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => relative(root, join(entry.parentPath, entry.name)).replaceAll(sep, '/'));

/**
 * It stands beside the page: its folder is what it can answer for.
 * @param {string} runtimeFolder
 */
async function buildServiceWorker(runtimeFolder) {
  const page = 'index.html';
  // The page isn't built again if only the core library or the runtime has changed, and keeps its version.
  const versionWithHash = /\?cache-buster=([^"]+)/.exec(readFileSync(join(site, page), 'utf8'))?.[1];
  if (!versionWithHash) throw new Error('The page loads no core library.');
  const integrity = Object.fromEntries(
    ['libVN.js', 'libVN.wasm.js', indexFile].map((name) => [
      `${name}?cache-buster=${versionWithHash}`,
      `sha256-${createHash('sha256')
        .update(readFileSync(join(site, name)))
        .digest('base64')}`,
    ]),
  );
  const others = [
    ...Object.keys(integrity),
    ...listFiles(site, 'assets').filter((name) => /\.(js|css|woff2)$/.test(name)),
    'icon.svg',
  ];
  const later = [
    ...listFiles(site, `${runtimeFolder}/Runtime`),
    // Icons and templates. The 3D templates are only edited on the desktop.
    ...listFiles('app/www', '.').filter(
      (name) => !/^(external\/|creator\/|(index|wallet)\.html|icon\.svg)|\.glb$/.test(name),
    ),
  ];
  const editorFiles = { versionWithHash, page, others, later, integrity };
  const bundle = await rolldown({
    input: 'editor/app-web/serviceWorker/serviceWorker.ts',
    tsconfig: 'tsconfig.json',
    transform: { define: { editorFiles: JSON.stringify(editorFiles) } },
  });
  await bundle.write({ file: join(site, 'service-worker.js'), format: 'iife' });
  await bundle.close();
}

export async function buildWebVariant() {
  await buildServiceWorker(copyRuntime());
}
