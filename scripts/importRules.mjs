/** Which folder may import which (docs/architecture.md). */
import { builtinModules } from 'node:module';
import { posix } from 'node:path';

/**
 * The folders and files that these folders hold, lowest first. Each imports only those before it, types included, so
 * there can be no cycle. Only in `core/` may types come later: what is in a project knows the type of what holds it.
 * @type {Record<string, string[]>}
 */
const layers = {
  core: [
    ['portableGlobals', 'binding', 'tables', 'serialization', 'properties'],
    ['metadata', 'model', 'vocabulary'],
    ['scopes', 'parser', 'events', 'project', 'eventsBased', 'expressions'],
    ['analysis', 'refactoring', 'generation', 'export'],
    ['library', 'initialize'],
  ].flat(),
  editor: [
    ['foundation', 'geometry', 'ui'],
    ['services', 'project', 'commands'],
    ['account', 'platform', 'generation-api', 'storage', 'resources', 'preview', 'extensions'],
    ['workbench', 'rendering', 'code-editor'],
    ['pickers', 'properties', 'variables', 'stores', 'profile', 'objects'],
    ['instructions', 'events-sheet', 'games'],
    ['scene', 'resources-editor', 'extension-editor', 'debugger', 'export', 'project-settings'],
    ['economy', 'games-dashboard', 'tutorials', 'home', 'guide'],
    ['editor-functions', 'ai'],
    ['mainframe', 'app-desktop', 'app-web'],
    ['main'],
  ].flat(),
  'editor/editor-functions': [
    ['model', 'scopes', 'docs', 'resources', 'eventScript', 'projectSummary'],
    ['objects', 'effects', 'instances', 'scenes', 'variables', 'events', 'extensions'],
    ['services', 'scripts', 'tools'],
    ['editorFunctions', 'dispatchEditorFunctionCalls', 'EditorHost', 'runEditorFunctionCalls'],
    ['commandLine', 'mcp', 'liveServer'],
  ].flat(),
  'editor/mainframe': [
    ['BuildMainMenuProps', 'MainFrameProps'],
    ['EditorTabsState', 'editorKindRegistry', 'tabs'],
    ['state', 'navigation', 'project', 'diagnostics', 'previews', 'projectItems', 'commands', 'mainMenu'],
    ['settingsFile', 'versionHistory', 'about', 'preferences', 'toolbar', 'dialogs', 'tabStrip', 'panes'],
    ['providers', 'popOut', 'agents', 'background', 'projectManager', 'EditorGuideHost', 'InAppTutorialHost'],
    ['loadExtensionModule', 'AppProviders', 'MainFrame'],
  ].flat(),
};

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
 * @typedef {{ files: RegExp, may: RegExp[], types?: RegExp[], packages?: false, node?: true }} Rule
 * @type {Rule[]}
 */
const rules = [
  { files: /^core\//, may: [/^core\//], packages: false },
  {
    files: /^Runtime\/Extensions\/([^/]+\/)?(JsExtension|editor\/)/,
    may: [/^Runtime\//, /^core\/tables\//],
    types: [/^core\//, /^editor\//],
  },
  {
    files: /^Runtime\/drawing\//,
    may: [/^Runtime\/(drawing\/|colors$)/, /^core\/tables\//],
    types: [/^Runtime\//],
  },
  { files: /^Runtime\//, may: [/^Runtime\//, /^core\/tables\//] },
  { files: /^shell\//, may: [/^shell\//], node: true },
  {
    files: /^app\/www\//,
    may: [/^app\/www\//, /^externalEditors\//, /^Runtime\/pages\//],
    types: [/^app\//],
  },
  { files: /^app\//, may: [/^app\//, /^shell\/api$/], types: [/^shell\//], node: true },
  {
    files: /^externalEditors\//,
    may: [
      /^externalEditors\//,
      /^editor\/(geometry\/|foundation\/(colors|typedNumbers)$|ui\/fields\/useNumberInput$)/,
      /^Runtime\/pages\//,
    ],
  },
  {
    files: /^editor\//,
    may: [/^editor\//, /^core\/tables\//, /^Runtime\/(drawing|pages|wallets)\//],
    types: [/^core\//, /^app\/channels$/, /^Runtime\/Extensions\/[^/]+\/editor\//],
  },
  {
    files: /^services\/catalogue/,
    may: [/^services\//, /^core\//, /^scripts\/content\//],
    types: [/^editor\/(services|platform)\//],
    node: true,
  },
  {
    files: /^services\//,
    may: [/^services\//],
    types: [/^editor\/(services|platform)\//, /^Runtime\/Extensions\/[^/]+\/editor\//],
    node: true,
  },
  { files: /^scripts\//, may: [/./], node: true },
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
  return /^\.\.?(\/|$)/.test(target) ? posix.join(posix.dirname(file), target) : undefined;
}

/**
 * @param {string} path
 * @returns {{ parent: string, name: string }[]} the layers that a path is in, the widest first
 */
const getLayers = (path) =>
  Object.keys(layers)
    .filter((parent) => path.startsWith(`${parent}/`))
    .map((parent) => ({ parent, name: path.slice(parent.length + 1).replace(/\/.*$/, '') }));

/**
 * @param {string} path
 * @returns {string | undefined} the folder that shares its `internal/` folders
 */
const getHome = (path) => /^(?:editor|Runtime\/Extensions)\/[^/]+\/|^[^/]+\//.exec(path)?.[0];

/** @param {{ parent: string, name: string }} layer */
const isListed = ({ parent, name }) => layers[parent]?.includes(name);

/**
 * @param {string} file without its extension
 * @param {string} path
 * @returns {string | undefined} why the order of the layers refuses the import
 */
function checkOrder(file, path) {
  const targets = getLayers(path);
  for (const { parent, name } of getLayers(file)) {
    const target = targets.find((layer) => layer.parent === parent);
    if (!target || target.name === name) continue;
    const [from, to] = [`${parent}/${name}`, `${parent}/${target.name}`];
    if (!isListed(target)) return `${to}, which ${from} imports, has no place in the layers`;
    const order = layers[parent] ?? [];
    if (order.indexOf(target.name) > order.indexOf(name))
      return `${from} comes before ${to} in the layers, and there must be no cycle`;
  }
  return undefined;
}

/**
 * @param {Rule} rule
 * @param {string} file
 * @param {string} target
 * @param {boolean} isType
 * @returns {string | undefined} why the import is refused
 */
function checkImport(rule, file, target, isType) {
  const path = resolveImport(file, target)?.replace(/\.tsx?$/, '');
  if (!path) {
    const isNodeModule = target.startsWith('node:') || builtinModules.includes(target);
    if (isNodeModule && !rule.node && !isType) return 'this code runs without Node.js';
    return rule.packages === false ? 'the core library uses no packages' : undefined;
  }
  if (![...rule.may, ...((isType && rule.types) || [])].some((pattern) => pattern.test(path)))
    return 'see the folders in docs/architecture.md';

  const owner = /^(.*\/)internal\//.exec(path)?.[1];
  if (owner && !file.startsWith(owner) && getHome(file) !== getHome(path))
    return `it is internal to ${owner}`;
  return isType && file.startsWith('core/') ? undefined : checkOrder(file.replace(/\.tsx?$/, ''), path);
}

/**
 * @param {string} file relative to the root of the repository, with forward slashes
 * @param {string} source
 * @returns {string[]}
 */
export function findImportProblems(file, source) {
  const rule = rules.find(({ files }) => files.test(file));
  const unlisted = getLayers(file.replace(/\.tsx?$/, '')).find((layer) => !isListed(layer));
  if (!rule || unlisted) {
    const place = unlisted ? `${unlisted.parent}/${unlisted.name}` : file.replace(/\/.*$/, '');
    return [`${file}: ${place} has no place in the layers (scripts/importRules.mjs)`];
  }
  return [...source.matchAll(statement)].flatMap(([, type, from, typeOf, lazily]) => {
    const target = from ?? lazily ?? '';
    const reason = checkImport(rule, file, target, !!(type ?? typeOf));
    return reason ? [`${file} must not import ${target}: ${reason}`] : [];
  });
}
