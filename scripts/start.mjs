/** `npm start`: sets up what is missing, then becomes the editor's main process. */
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { help } from './help.mjs';

if (process.argv.some((argument) => /^(--help|-h)$/.test(argument))) {
  console.log(help);
  process.exit();
}

// Paths on the command line are relative to this folder: npm changes to the project's folder first.
const calledFrom = process.env.INIT_CWD ?? process.cwd();
// The standard output of a command is its result, and nothing else.
if (process.argv.some((argument) => /^--(json|mcp)\b/.test(argument))) console.log = console.error;

const { root, setUp } = await import('./setup.mjs');
const { browser } = await setUp();

// Killing npm, as a timeout or a service manager does, only signals the shell between npm and this process.
const { ppid } = process;
if (process.env.npm_lifecycle_event === 'start')
  setInterval(() => process.ppid !== ppid && process.kill(process.pid), 500).unref();

process.env.KELVARO_BROWSER = browser;
process.chdir(calledFrom);
await import(pathToFileURL(join(root, 'dist', 'app', 'main.js')).href);
