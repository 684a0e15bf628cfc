/**
 * The game runtime: classic scripts that share one global, `vnrt`. What a script exports, it adds there; what it
 * imports from another script, it finds there. So a game page holds only the scripts that its game uses.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, relative, resolve } from 'node:path';
import { rolldown } from 'rolldown';

const source = resolve('Runtime');
const target = 'dist/Runtime';

/** Scripts made of many files. `core/tables/runtimeScripts.ts` says which games need which. */
const coreScripts = {
  'engine.ts': 'vnrt.js',
  'pixi/index.ts': 'vnrt-2d.js',
  'three/index.ts': 'vnrt-3d.js',
  'debugger/index.ts': 'vnrt-debugger.js',
};
/** Every file in an extension's folder is a script of its own, because declarations name them one by one. */
const isExtensionFile = (path) => path.startsWith(join(source, 'Extensions'));
const isScript = (path) =>
  isExtensionFile(path) || Object.keys(coreScripts).some((entry) => join(source, entry) === path);

/** Libraries that one core script holds for all others. */
const sharedLibraries = { 'pixi.js': 'vnrt.pixi', three: 'vnrt.three' };
const holders = { 'pixi.js': 'pixi/', three: 'three/' };

/** Pixi adds its parts by importing them; games need only these. */
const neededInits = /pixi\.js\/lib\/(rendering|filters|scene\/[\w-]+)\/init\./;
const hasSideEffects = (id) =>
  !/pixi\.js\/lib\//.test(id) || neededInits.test(id) || /lib\/index\.mjs$/.test(id);

const knownEnvironment = `
  const environment = { extension: { type: 'environment', name: 'page' }, test: () => true, load: async () => {} };
  export { environment as browserExt, environment as webworkerExt };
`;

const shareScripts = (entry) => ({
  name: 'share-scripts',
  async resolveId(id, importer, options) {
    if (!importer) return null;
    if (id in sharedLibraries)
      return entry.startsWith(join(source, holders[id])) ? null : { id, external: true };
    const found = await this.resolve(id, importer, { ...options, skipSelf: true });
    return found && found.id !== entry && isScript(found.id) ? { id: found.id, external: true } : null;
  },
  /** Pixi would find out while it runs whether it is in a page or a worker, and load more parts for either. */
  load: (id) => (/environment-(browser|webworker)\/\w+Ext\.mjs$/.test(id) ? knownEnvironment : null),
});

async function bundle(input, options) {
  const build = await rolldown({
    input,
    tsconfig: 'tsconfig.json',
    plugins: [shareScripts(input)],
    treeshake: { moduleSideEffects: hasSideEffects },
    ...options.input,
  });
  await build.write(options.output);
  await build.close();
}

const buildScript = (input, file) =>
  bundle(input, {
    output: {
      file,
      format: 'iife',
      name: 'vnrt',
      extend: true,
      generatedCode: { symbols: false },
      globals: (id) => sharedLibraries[id] ?? 'vnrt',
      minify: !process.env.KELVARO_READABLE_RUNTIME,
    },
  });
/** Declarations are evaluated by the editor, which gives them `require`, `module` and `exports`. */
const buildDeclaration = (input, file) =>
  bundle(input, { output: { file, format: 'cjs', exports: 'named' } });

function* filesIn(folder) {
  if (!existsSync(folder)) return;
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name);
    if (entry.isDirectory()) yield* filesIn(path);
    else yield path;
  }
}

function copy(path, file) {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, readFileSync(path));
}

/** A page can't list a folder, and the editor has to know how many modules should load. */
function listExtensionModules() {
  const folder = join(target, 'Extensions');
  const names = existsSync(folder) ? readdirSync(folder).sort() : [];
  const modules = names.filter((name) => existsSync(join(folder, name, 'JsExtension.js')));
  writeFileSync(join(target, 'extensionModules.json'), JSON.stringify(modules));
}

/** What builds each file of the target folder. */
function planFiles() {
  const plan = new Map();
  for (const [entry, file] of Object.entries(coreScripts))
    plan.set(join(target, file), (file) => buildScript(join(source, entry), file));
  for (const path of filesIn(join(source, 'Extensions'))) {
    if (/\.(test|bench|d)\.ts$/.test(path)) continue;
    const build = /JsExtension\.ts$/.test(path)
      ? buildDeclaration
      : path.endsWith('.ts')
        ? buildScript
        : copy;
    plan.set(join(target, relative(source, path)).replace(/\.ts$/, '.js'), (file) => build(path, file));
  }
  const pages = join(source, 'pages');
  for (const path of filesIn(pages))
    plan.set(join(target, relative(pages, path)), (file) => copy(path, file));
  return plan;
}

export async function buildRuntime() {
  const plan = planFiles();
  await Promise.all([...plan].map(([file, build]) => build(file)));
  // An editor that runs meanwhile finds every file: those that are no longer built go at the end.
  for (const path of filesIn(target)) if (!plan.has(path)) rmSync(path);
  listExtensionModules();
}
