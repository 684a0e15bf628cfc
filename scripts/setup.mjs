/** What `npm start` and `npm test` need first: packages, a browser and the built program. */
import { spawnSync } from 'node:child_process';
import { existsSync, rmSync } from 'node:fs';
import { dirname } from 'node:path';
import { fileURLToPath } from 'node:url';
import { ensureBrowser } from './browser.mjs';
import { isBuilt } from './build.mjs';
import { whenChanged } from './upToDate.mjs';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
process.chdir(root);

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
if (major < 20 || (major === 20 && minor < 19)) {
  console.error(`Kelvaro needs Node.js 20.19 or newer: this is ${process.versions.node}.`);
  process.exit(1);
}

export async function setUp() {
  await whenChanged('node_modules/.kelvaro-installed', ['package-lock.json'], () => {
    console.log('Installing packages...');
    const npm = process.platform === 'win32' ? 'npm.cmd' : 'npm';
    // Existing packages are only updated. package.json and the lockfile stay unchanged.
    const command = existsSync('node_modules') ? ['install', '--no-save'] : ['ci'];
    const { status } = spawnSync(npm, [...command, '--no-audit', '--no-fund', '--loglevel=error'], {
      // Standard input and output may belong to an MCP client.
      stdio: ['ignore', 2, 2],
      shell: process.platform === 'win32',
    });
    if (status !== 0) {
      rmSync('node_modules/.kelvaro-installed', { force: true });
      console.error('The packages could not be installed: see above.');
      process.exit(1);
    }
  });
  const browser = ensureBrowser();
  if (!isBuilt()) {
    // A child process frees the bundlers' memory when it exits. Its output goes to stderr, since stdout is for command
    // results.
    const { status } = spawnSync(process.execPath, ['scripts/build.mjs'], { stdio: ['ignore', 2, 2] });
    if (status !== 0) process.exit(status ?? 1);
  }
  return { browser };
}
