/**
 * What `npm start` and `npm test` need first: packages, a browser and the built program. `npm run build` is this, without
 * the browser.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, rmSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { fileURLToPath } from 'node:url';
import { findBrowser, installBrowser } from './browser.mjs';
import { isBuilt, setupLock } from './build.mjs';
import { withSetupLock } from './setupLock.mjs';
import { isUpToDate, whenChanged } from './upToDate.mjs';

export const root = dirname(dirname(fileURLToPath(import.meta.url)));
process.chdir(root);

const [major = 0, minor = 0] = process.versions.node.split('.').map(Number);
// The bundler and the test runner leave out the others.
const isSupported = major === 20 ? minor >= 19 : major === 22 ? minor >= 13 : major >= 24;
if (!isSupported) {
  console.error(
    `Kelvaro needs Node.js 20.19, 22.13, or 24 and newer: this is ${process.versions.node}. See https://nodejs.org`,
  );
  process.exit(1);
}

const installed = 'node_modules/.kelvaro-installed';

/**
 * Its output goes to stderr: standard input and output may belong to an MCP client.
 * @param {string} program
 * @param {string[]} args
 */
async function run(program, args, shell = false) {
  try {
    const [status] = await once(spawn(program, args, { stdio: ['ignore', 2, 2], shell }), 'exit');
    return status;
  } catch (error) {
    console.error(error instanceof Error ? error.message : error);
    return 1;
  }
}

async function installPackages() {
  console.log('Installing packages...');
  const isWindows = process.platform === 'win32';
  // Packages that npm has installed are only updated. package.json and the lockfile stay unchanged.
  const command = existsSync('node_modules/.package-lock.json') ? ['install', '--no-save'] : ['ci'];
  const flags = ['--include=dev', '--no-audit', '--no-fund', '--loglevel=error'];
  const status = await run(isWindows ? 'npm.cmd' : 'npm', [...command, ...flags], isWindows);
  if (status === 0) return;
  rmSync(installed, { force: true });
  console.error('The packages could not be installed: see above.');
  process.exit(1);
}

/** Nothing runs without a browser, except in the browser of somebody else. */
export async function setUp({ needsBrowser = true } = {}) {
  if (!isUpToDate(installed, ['package-lock.json']) || !isBuilt() || (needsBrowser && !findBrowser()))
    await withSetupLock(setupLock, async () => {
      await whenChanged(installed, ['package-lock.json'], installPackages);
      if (needsBrowser && !findBrowser()) await installBrowser();
      // A child process frees the bundlers' memory when it exits.
      const status = isBuilt() ? 0 : await run(process.execPath, ['scripts/build.mjs']);
      if (status !== 0) process.exit(status ?? 1);
    });
  return { browser: findBrowser() ?? '' };
}

if (process.argv[1] && resolve(process.argv[1]) === fileURLToPath(import.meta.url))
  await setUp({ needsBrowser: false });
