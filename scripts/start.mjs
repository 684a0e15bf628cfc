/** `npm start`: sets up what is missing, then starts the editor. */
import { spawn } from 'node:child_process';
import { constants } from 'node:os';
import { join } from 'node:path';

// Files that are named on the command line are meant from here. npm goes to the project's folder first.
const calledFrom = process.env.INIT_CWD ?? process.cwd();
const args = process.argv.slice(2);
// The standard output of a command is its result, and nothing else.
if (args.some((arg) => /^--(json|mcp)\b/.test(arg))) console.log = console.error;

const { root, setUp } = await import('./setup.mjs');
const { browser } = await setUp();

const editor = spawn(process.execPath, [join(root, 'dist', 'app', 'main.js'), ...args], {
  stdio: 'inherit',
  cwd: calledFrom,
  env: { ...process.env, KELVARO_BROWSER: browser },
});
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => editor.kill(signal));
editor.on('exit', (code, signal) => process.exit(code ?? 128 + constants.signals[signal]));
