/** Holds the arrows of the architecture: which folder may import from which (docs/architecture.md). */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize } from 'node:path';

const aliases = {
  '@core/': 'core/',
  '@runtime/': 'Runtime/',
  '@shell/': 'shell/',
  '@app/': 'app/',
  '@foundation/': 'editor/foundation/',
  '@ui/': 'editor/ui/',
  '@editor/': 'editor/',
};

/** The first rule whose pattern fits a file holds for it. `types` may only be imported as types. */
const rules = [
  { files: /^core\//, may: [/^core\//], packages: false },
  {
    files: /^Runtime\/Extensions\/([^/]+\/)?(JsExtension|editor\/)/,
    may: [/^Runtime\//, /^core\/tables\//],
    types: [/^core\//, /^editor\//],
  },
  { files: /^Runtime\//, may: [/^Runtime\//, /^core\/tables\//] },
  { files: /^shell\//, may: [/^shell\//] },
  { files: /^app\//, may: [/^app\//, /^shell\/api$/], types: [/^shell\//] },
  {
    files: /^editor\/foundation\//,
    may: [/^editor\/foundation\//, /^core\/tables\//],
    types: [/^core\//, /^app\/channels$/],
  },
  {
    files: /^editor\/ui\//,
    may: [/^editor\/ui\//, /^editor\/foundation\//, /^core\/tables\//],
    types: [/^core\//],
  },
  {
    // A subsystem offers the files that lie directly in its folder; its subfolders are its own.
    files: /^editor\/([^/]+)\//,
    may: [/^editor\/foundation\//, /^editor\/ui\//, /^editor\/[^/]+\/[^/]+$/, /^core\/tables\//],
    types: [/^core\//, /^app\/channels$/],
    own: true,
  },
];

const statement =
  /^\s*(?:import|export)\s+(type\s)?(?:[^'"`;]*?\sfrom\s+)?['"]([^'"]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/gm;

function* sourceFiles(folder) {
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    const path = join(folder, entry.name).replaceAll('\\', '/');
    // Tests, and what helps them, may reach for whatever shows the fault.
    if (entry.isDirectory()) yield* entry.name === 'testing' ? [] : sourceFiles(path);
    else if (/\.tsx?$/.test(entry.name) && !/\.(test|bench)\.tsx?$/.test(entry.name)) yield path;
  }
}

function resolveImport(file, target) {
  if (target.startsWith('.')) return normalize(join(dirname(file), target)).replaceAll('\\', '/');
  const alias = Object.keys(aliases).find((prefix) => target.startsWith(prefix));
  return alias && aliases[alias] + target.slice(alias.length);
}

const problems = [];
for (const folder of ['core', 'Runtime', 'shell', 'app', 'editor'])
  for (const file of sourceFiles(folder)) {
    const rule = rules.find(({ files }) => files.test(file));
    if (!rule) continue;
    const own = rule.own && `editor/${file.split('/')[1]}/`;
    for (const [, isType, from, lazily] of readFileSync(file, 'utf8').matchAll(statement)) {
      const target = from ?? lazily;
      const path = resolveImport(file, target)?.replace(/\.tsx?$/, '');
      const allowed = path
        ? (own && path.startsWith(own)) ||
          rule.may.some((pattern) => pattern.test(path)) ||
          (isType && rule.types?.some((pattern) => pattern.test(path)))
        : rule.packages !== false;
      if (!allowed) problems.push(`${file} must not import ${isType ? 'types of ' : ''}${target}`);
    }
  }

if (problems.length > 0) {
  console.error(problems.join('\n'));
  process.exit(1);
}
console.log('All imports keep to the architecture.');
