/** Which folder may import which (docs/architecture.md). */
import { builtinModules } from 'node:module';
import { posix } from 'node:path';

/** The folders of `editor/`, lowest first. Each imports only those before it, so there can be no cycle. */
export const editorFolders = [
  ['foundation', 'geometry', 'ui'],
  ['project', 'commands'],
  ['account', 'storage', 'resources', 'preview', 'extensions'],
  ['workbench', 'rendering', 'code-editor'],
  ['pickers', 'properties', 'variables'],
  ['objects'],
  ['instructions', 'events-sheet'],
  [
    'scene',
    'resources-editor',
    'extension-editor',
    'debugger',
    'export',
    'stores',
    'project-settings',
    'home',
    'guide',
  ],
  ['editor-functions', 'ai'],
  ['mainframe', 'app-desktop', 'app-web'],
].flat();

const aliases = Object.entries({
  '@core/': 'core/',
  '@runtime/': 'Runtime/',
  '@shell/': 'shell/',
  '@app/': 'app/',
  '@foundation/': 'editor/foundation/',
  '@ui/': 'editor/ui/',
  '@editor/': 'editor/',
});

/**
 * The first rule that matches a file applies. `types` may only be imported as types.
 * @type {{ files: RegExp, may: RegExp[], types?: RegExp[], packages?: false, node?: true }[]}
 */
const rules = [
  { files: /^core\//, may: [/^core\//], packages: false },
  {
    files: /^Runtime\/Extensions\/([^/]+\/)?(JsExtension|editor\/)/,
    may: [/^Runtime\//, /^core\/tables\//],
    types: [/^core\//, /^editor\//],
  },
  { files: /^Runtime\/drawing\//, may: [/^Runtime\/drawing\//, /^core\/tables\//], types: [/^Runtime\//] },
  { files: /^Runtime\//, may: [/^Runtime\//, /^core\/tables\//] },
  { files: /^shell\//, may: [/^shell\//], node: true },
  { files: /^app\/www\//, may: [/^app\/www\//, /^externalEditors\//], types: [/^app\//] },
  { files: /^app\//, may: [/^app\//, /^shell\/api$/], types: [/^shell\//], node: true },
  { files: /^externalEditors\//, may: [/^externalEditors\//, /^editor\/geometry\//] },
  {
    files: /^editor\//,
    may: [/^editor\//, /^core\/tables\//, /^Runtime\/drawing\//],
    types: [/^core\//, /^app\/channels$/, /^Runtime\/Extensions\/[^/]+\/editor\//],
  },
];

const statement =
  /^\s*(?:import|export)\s+(type\s)?(?:[^'"`;]*?\sfrom\s+)?['"]([^'"]+)['"]|(typeof\s+)?\bimport\(\s*['"]([^'"]+)['"]/gm;

/**
 * Returns the imported path from the root of the repository, or undefined for a package.
 * @param {string} file
 * @param {string} target
 */
function resolveImport(file, target) {
  const alias = aliases.find(([prefix]) => target.startsWith(prefix));
  if (alias) return posix.normalize(target.replace(alias[0], alias[1]));
  return target.startsWith('.') ? posix.join(posix.dirname(file), target) : undefined;
}

/** @param {string} path */
const getEditorFolder = (path) => /^editor\/([^/]+)\//.exec(path)?.[1];

/**
 * @param {string} file
 * @param {string} target
 * @param {boolean} isType
 * @returns {string | undefined} why the import is refused
 */
function checkImport(file, target, isType) {
  const rule = rules.find(({ files }) => files.test(file));
  if (!rule) return undefined;
  const path = resolveImport(file, target)?.replace(/\.tsx?$/, '');
  if (!path) {
    const isNodeModule = target.startsWith('node:') || builtinModules.includes(target);
    if (isNodeModule && !rule.node && !isType) return 'this code runs without Node.js';
    return rule.packages === false ? 'the core library uses no packages' : undefined;
  }
  if (![...rule.may, ...((isType && rule.types) || [])].some((pattern) => pattern.test(path)))
    return 'see the folders in docs/architecture.md';

  const owner = /^(.*\/)internal\//.exec(path)?.[1];
  const [from, to] = [file, path].map(getEditorFolder);
  if (owner && !file.startsWith(owner) && from !== to) return `it is internal to ${owner}`;
  if (from && to && editorFolders.indexOf(to) > editorFolders.indexOf(from))
    return `editor/${from} comes before editor/${to} in the layers, and folders must not form a cycle`;
  if (from && path.startsWith('editor/') && !to) return 'nothing imports the entry point';
  return undefined;
}

/**
 * @param {string} file relative to the root of the repository, with forward slashes
 * @param {string} source
 * @returns {string[]}
 */
export function findImportProblems(file, source) {
  const folder = getEditorFolder(file);
  if (folder && !editorFolders.includes(folder))
    return [`${file}: editor/${folder} has no place in the layers (scripts/importRules.mjs)`];
  return [...source.matchAll(statement)].flatMap(([, type, from, typeOf, lazily]) => {
    const target = from ?? lazily ?? '';
    const reason = checkImport(file, target, !!(type ?? typeOf));
    return reason ? [`${file} must not import ${target}: ${reason}`] : [];
  });
}
