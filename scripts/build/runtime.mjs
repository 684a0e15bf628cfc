/**
 * The game runtime: classic scripts that share one global, `vnrt`. What a script exports, it adds there; what it
 * imports from another script, it finds there. So a game page holds only the scripts that its game uses.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { rolldown } from 'rolldown';
import { base64Imports } from './base64Imports.mjs';
import { collectPackages } from './licences.mjs';
import { buildRuntimeTypes } from './runtimeTypes.mjs';

/** @import { InputOptions, OutputOptions, Plugin, RolldownBuild } from 'rolldown' */
/** @typedef {keyof typeof sharedLibraries} Library */
/** @typedef {{ script: string, start: (game: string) => string }} HostPage */
/** @typedef {(file: string) => void | Promise<void>} BuildFile */

const source = resolve('Runtime');
const target = 'dist/Runtime';

/** Scripts made of many files. `core/tables/runtimeScripts.ts` says which games need which. */
const coreScripts = {
  'engine.ts': 'vnrt.js',
  'pixi/index.ts': 'vnrt-2d.js',
  'three/index.ts': 'vnrt-3d.js',
  'debugger/index.ts': 'vnrt-debugger.js',
  'gameplayTests/index.ts': 'vnrt-gameplay-tests.js',
  'inGameEditor/index.ts': 'vnrt-in-game-editor.js',
  'sandbox/index.ts': 'vnrt-sandbox.js',
  'sounds/decodeOgg.ts': 'vnrt-ogg.js',
};
/**
 * Every file in an extension's folder is a script of its own, because declarations name them one by one.
 * @param {string} path
 */
const isExtensionFile = (path) => path.startsWith(join(source, 'Extensions')) && !isBundled(path);
/**
 * Except for those in `editor/` (the rest of a declaration) and `internal/`: like packages, they are bundled into
 * whatever imports them. Code that several scripts of a game need is re-exported by one of them.
 * @param {string} path
 */
const isBundled = (path) => /(^|[\\/])(editor|internal)[\\/]/.test(relative(source, path));
/** @param {string} path */
const isScript = (path) =>
  isExtensionFile(path) || Object.keys(coreScripts).some((entry) => join(source, entry) === path);

/** Libraries that one core script bundles for all others. */
const sharedLibraries = { 'pixi.js': 'vnrt.pixi', three: 'vnrt.three' };
const libraries = /** @type {Library[]} */ (Object.keys(sharedLibraries));
/**
 * @param {string | undefined} id
 * @returns {id is Library}
 */
const isLibrary = (id) => libraries.some((library) => library === id);
const holders = { 'pixi.js': 'pixi/', three: 'three/' };
/** The names that other scripts import from them, which the holders re-export. */
const importedNames = { 'pixi.js': new Set(), three: new Set() };
/** @type {(entry: string, id: Library) => boolean} */
const holdsLibrary = (entry, id) => entry.startsWith(join(source, holders[id]));
/** @param {string} entry */
const isHolder = (entry) => libraries.some((id) => holdsLibrary(entry, id));

/** The services of Firebase share the core of its SDK, which is a script of its own. */
const firebaseBase = 'A_firebase-base.ts';
/** @type {Record<string, string>} */
const firebaseCore = {
  '@firebase/app-compat': 'firebase',
  '@firebase/app': 'firebase.INTERNAL.modularAPIs',
};

/** Files that scripts load only when they need them. */
const libraryFiles = {
  'Extensions/Spine/spine-runtime/LICENSE.txt': '@esotericsoftware/spine-core/LICENSE',
  'Extensions/3D/draco/draco_wasm_wrapper.js': 'three/examples/jsm/libs/draco/gltf/draco_wasm_wrapper.js',
  'Extensions/3D/draco/draco_decoder.wasm': 'three/examples/jsm/libs/draco/gltf/draco_decoder.wasm',
};

/**
 * What else hosts of games want in the page: a script of theirs, and a say in when the game starts.
 * @type {Record<string, HostPage>}
 */
const hostPages = {
  'Cordova/www/index.html': {
    script: 'cordova.js',
    start: (game) => `document.addEventListener('deviceready', () => ${game});`,
  },
  'FacebookInstantGames/index.html': {
    script: 'https://connect.facebook.net/en_US/fbinstant.7.1.js',
    start: (game) => `FBInstant.initializeAsync()
        .then(() => ${game})
        .then(() => {
          FBInstant.setLoadingProgress(100);
          return FBInstant.startGameAsync();
        });`,
  },
};

/** Games redistribute these libraries, so they include the required licence notices. */
const licenceFiles = ['Electron/LICENSE.Varnoth.txt', 'Cordova/www/LICENSE.Varnoth.txt'];
const packages = collectPackages();
/** Its notice goes with the scripts of Spine objects, which few games have. */
const isOfSpine = (/** @type {string} */ folder) => folder.includes('@esotericsoftware');

/** Pixi registers its features through import side effects; games need only these. */
const neededInits = /^((rendering|filters|scene\/[\w-]+)\/init\.|index\.mjs$|.*textureFrom\.mjs$)/;
/**
 * Module ids have the separators of the system.
 * @param {string} id
 */
export function hasSideEffects(id) {
  const [, pixiModule] = id.replaceAll('\\', '/').split('pixi.js/lib/');
  return pixiModule === undefined || neededInits.test(pixiModule);
}

const knownEnvironment = `
  const environment = { extension: { type: 'environment', name: 'page' }, test: () => true, load: async () => {} };
  export { environment as browserExt, environment as webworkerExt };
`;

/** @type {(entry: string) => Plugin} */
const shareScripts = (entry) => ({
  name: 'share-scripts',
  async resolveId(id, importer, options) {
    if (!importer) return null;
    if (isLibrary(id)) return holdsLibrary(entry, id) ? null : { id, external: true };
    if (id in firebaseCore && !entry.endsWith(firebaseBase)) return { id, external: true };
    const found = await this.resolve(id, importer, { ...options, skipSelf: true });
    return found && found.id !== entry && isScript(found.id) ? { id: found.id, external: true } : null;
  },
  /** Pixi would detect at runtime whether it is in a page or a worker, and load more code for either. */
  load: (id) => (/environment-(browser|webworker)[\\/]\w+Ext\.mjs$/.test(id) ? knownEnvironment : null),
  transform(code, id) {
    const library = libraries.find((name) => id === join(source, holders[name], 'exports.ts'));
    if (!library) return null;
    const offered = new Set(code.match(/\w+(?=,\r?\n)/g));
    const missing = [...importedNames[library]].filter((name) => !offered.has(name));
    return `${code}export { ${missing.join(', ')} } from '${library}';`;
  },
});

/**
 * @param {string} input
 * @param {{ input?: InputOptions, output: OutputOptions }} options
 */
async function bundle(input, options) {
  const build = await rolldown({
    input,
    tsconfig: 'tsconfig.json',
    plugins: [base64Imports(), shareScripts(input), packages.plugin],
    treeshake: { moduleSideEffects: hasSideEffects },
    // Dozens of scripts are built at once: each would log how long its plugins took.
    checks: { pluginTimings: false },
    ...options.input,
  });
  if (!isHolder(input) && options.output.format === 'iife') await noteImportedNames(build);
  await build.write(options.output);
  await build.close();
}
/** @param {RolldownBuild} build */
async function noteImportedNames(build) {
  const { output } = await build.generate({ format: 'es' });
  for (const [, names = '', library] of output[0].code.matchAll(
    /import \{([^}]*)\} from "(three|pixi\.js)"/g,
  ))
    if (isLibrary(library))
      for (const name of names.split(',')) importedNames[library].add(name.trim().split(' ')[0]);
}

/** @type {(input: string, file: string) => Promise<void>} */
const buildScript = (input, file) =>
  bundle(input, {
    // Libraries use `import.meta.url`, which a classic script doesn't have.
    // WebAssembly libraries import modules of Node.js, in branches that pages never take.
    input: {
      transform: { define: { 'import.meta.url': 'document.baseURI' } },
      external: [/^node:/, 'fs', 'path'],
    },
    output: {
      file,
      format: 'iife',
      name: 'vnrt',
      extend: true,
      generatedCode: { symbols: false },
      globals: (id) => (isLibrary(id) ? sharedLibraries[id] : (firebaseCore[id] ?? 'vnrt')),
      minify: !process.env.KELVARO_READABLE_RUNTIME,
    },
  });
/**
 * Declarations are evaluated by the editor, which gives them `module`, `exports`, and through `require` its own PixiJS and three.
 * @type {(input: string, file: string) => Promise<void>}
 */
const buildDeclaration = (input, file) =>
  bundle(input, {
    input: { platform: 'browser' },
    output: { file, format: 'cjs', exports: 'named', minify: !process.env.KELVARO_READABLE_RUNTIME },
  });

/**
 * @param {string} folder
 * @returns {Generator<string>}
 */
function* filesIn(folder) {
  if (!existsSync(folder)) return;
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) yield* filesIn(path);
    else yield path;
  }
}

/**
 * @param {string} file
 * @param {string | Buffer} content
 */
function write(file, content) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
}
/** @type {(path: string, file: string) => void} */
const copy = (path, file) => write(file, readFileSync(path));

/**
 * @param {HostPage} host
 * @param {string} file
 */
function buildHostPage({ script, start }, file) {
  const page = readFileSync(join(source, 'templates/index.html'), 'utf8');
  write(
    file,
    page
      .replace('<!--SCRIPTS-->', (scripts) => `<script src="${script}"></script>\n    ${scripts}`)
      .replace(/(vnrt\.startGame\(.*\));/, (_, game) => start(game)),
  );
}

/** @param {string} file */
const buildLicences = (file) =>
  packages.writeNotices(
    file,
    'This game was made with Varnoth. It contains the following software.',
    (folder) => !isOfSpine(folder),
  );

/** A page can't list a folder, and the editor has to know how many modules should load. */
function listExtensionModules() {
  const folder = join(target, 'Extensions');
  const names = existsSync(folder) ? readdirSync(folder).sort() : [];
  const modules = names.filter((name) => existsSync(join(folder, name, 'JsExtension.js')));
  writeFileSync(join(target, 'extensionModules.json'), JSON.stringify(modules));
}

/** The build function of each file of the target folder. */
function planFiles() {
  /** @type {Map<string, BuildFile>} */
  const plan = new Map();
  for (const [entry, file] of Object.entries(coreScripts))
    plan.set(join(target, file), (file) => buildScript(join(source, entry), file));
  for (const path of filesIn(join(source, 'Extensions'))) {
    if (/\.(test|bench|d)\.ts$/.test(path) || isBundled(path)) continue;
    const build = /JsExtension\.ts$/.test(path)
      ? buildDeclaration
      : path.endsWith('.ts')
        ? buildScript
        : copy;
    plan.set(join(target, relative(source, path)).replace(/\.ts$/, '.js'), (file) => build(path, file));
  }
  for (const [file, path] of Object.entries(libraryFiles))
    plan.set(join(target, file), (file) => copy(join('node_modules', path), file));
  for (const [file, page] of Object.entries(hostPages))
    plan.set(join(target, file), (file) => buildHostPage(page, file));
  for (const file of licenceFiles) plan.set(join(target, file), buildLicences);
  const templates = join(source, 'templates');
  for (const path of filesIn(templates))
    plan.set(join(target, relative(templates, path)), (file) => copy(path, file));
  return plan;
}

export async function buildRuntime() {
  const plan = planFiles();
  /** @param {[string, BuildFile][]} files */
  const buildAll = (files) => Promise.all(files.map(([file, build]) => build(file)));
  // The scripts that bundle a library are built last: they must know what the others import from it.
  const libraryScripts = Object.entries(coreScripts)
    .filter(([entry]) => isHolder(join(source, entry)))
    .map(([, file]) => join(target, file));
  // And the licences when it is known what was bundled.
  const licences = licenceFiles.map((file) => join(target, file));
  const later = [...libraryScripts, ...licences];
  await buildAll([...plan].filter(([file]) => !later.includes(file)));
  await buildAll([...plan].filter(([file]) => libraryScripts.includes(file)));
  await buildAll([...plan].filter(([file]) => licences.includes(file)));
  // Stale files are removed last, so that a running editor never misses one.
  for (const path of filesIn(target)) if (!plan.has(path)) rmSync(path);
  listExtensionModules();
  buildRuntimeTypes();
}
