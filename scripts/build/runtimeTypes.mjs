/**
 * The types of the game runtime for the editor's code editor: one file that declares the global `vnrt`, as JavaScript
 * in events and in gameplay tests finds it. Made from the runtime's own sources.
 */
import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join, posix, resolve } from 'node:path';

/** @typedef {Map<string, { declarations: string, imports: { what: string, path: string }[] }>} Modules */

const target = 'dist/Runtime-sources/vnrt.d.ts';
const entries = ['Runtime/engine', 'Runtime/gameplayTests/GameplayTestHarness'];

const importStatement = /^(?:import|export) (?:type )?(?:([^;'"]*?) from ['"]([^'"]+)['"]|\{\});\n/gm;
const declaration = /^(?:export )?(?:abstract )?(?:class|interface|type|const|function) (\w+)/gm;

/**
 * Lets the compiler write the declarations of each module.
 * @param {string} folder
 */
function writeDeclarations(folder) {
  const settings = {
    extends: resolve('tsconfig.json'),
    compilerOptions: {
      noEmit: false,
      declaration: true,
      emitDeclarationOnly: true,
      rootDir: resolve('.'),
      outDir: folder,
      types: [],
      // The type check reports the errors.
      noCheck: true,
    },
    include: [],
    files: entries.map((path) => resolve(`${path}.ts`)),
  };
  const file = join(folder, 'tsconfig.json');
  writeFileSync(file, JSON.stringify(settings));
  execFileSync(process.execPath, ['node_modules/typescript/bin/tsc', '-p', file], { stdio: 'inherit' });
}

/**
 * All modules that the entries need: what each declares, and what it imports from where.
 * @param {string} folder
 */
function collectModules(folder) {
  /** @type {Modules} */
  const modules = new Map();
  /** @param {string} path */
  const visit = (path) => {
    const file = join(folder, `${path}.d.ts`);
    if (modules.has(path) || !existsSync(file)) return;
    const text = readFileSync(file, 'utf8');
    /** @param {string} from */
    const resolveFrom = (from) =>
      from.startsWith('@core/') ? from.replace('@', '') : posix.join(posix.dirname(path), from);
    const imports = [];
    for (const [, what = '', from] of text.matchAll(importStatement))
      if (from) imports.push({ what, path: resolveFrom(from) });
    const declarations = text.replace(importStatement, '').replace(/^(export )?declare /gm, '$1');
    modules.set(path, {
      // The global has nothing of the core library but its types.
      declarations: path.startsWith('core/')
        ? declarations.replace(/^export (?=const|function)/gm, '')
        : declarations,
      imports,
    });
    for (const imported of imports) visit(imported.path);
  };
  for (const entry of entries) visit(entry);
  return modules;
}

/**
 * Modules disappear; only those that are imported as a whole stay together, under the name that they get there.
 * @param {Modules} modules
 */
function joinModules(modules) {
  const imports = [...modules.values()].flatMap((module) => module.imports);
  const namespaces = new Map();
  for (const { what, path } of imports) {
    const [, name] = /^\* as (\w+)$/.exec(what) ?? [];
    if (name) namespaces.set(path, name);
  }
  const aliases = new Set();
  for (const { what, path } of imports) {
    const namespace = namespaces.get(path);
    if (namespace && what.includes('{'))
      for (const name of what.match(/\w+(?=\s*[,}])/g) ?? [])
        aliases.add(`import ${name} = ${namespace}.${name};\n`);
  }
  const places = new Map();
  const texts = Array.from(modules, ([path, { declarations }]) => {
    const namespace = namespaces.get(path);
    if (namespace) return `namespace ${namespace} {\n${declarations}}\n`;
    for (const [, name] of declarations.matchAll(declaration)) {
      const other = places.get(name) ?? path;
      if (other !== path)
        throw new Error(`${path} and ${other} both declare ${name}: give one another name.`);
      places.set(name, path);
    }
    return declarations;
  });
  return [...texts, ...aliases].join('');
}

export function buildRuntimeTypes() {
  const folder = mkdtempSync(resolve('dist/.types-'));
  try {
    writeDeclarations(folder);
    mkdirSync(dirname(target), { recursive: true });
    writeFileSync(
      target,
      `/** The game runtime. */
declare namespace vnrt {
export {};
${joinModules(collectModules(folder))}
export namespace gameplayTests {
  export { GameplayTestHarness };
}
}
type EventsFunctionContext = vnrt.EventsFunctionContext;
`,
    );
  } finally {
    rmSync(folder, { recursive: true });
  }
}
