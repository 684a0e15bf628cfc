import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';

const suffix = '?base64';
const prefix = '\0base64:';

/** A bundler plugin: `import text from 'package/file?base64'` puts a binary file into the script. */
export const base64Imports = () => ({
  name: 'base64-imports',
  enforce: /** @type {const} */ ('pre'),
  /** @param {string} id */
  resolveId: (id) => (id.endsWith(suffix) ? `${prefix}${id.slice(0, -suffix.length)}.js` : null),
  /** @param {string} id */
  load(id) {
    if (!id.startsWith(prefix)) return null;
    const file = createRequire(import.meta.url).resolve(id.slice(prefix.length, -'.js'.length));
    return `export default '${readFileSync(file, 'base64')}';`;
  },
});
