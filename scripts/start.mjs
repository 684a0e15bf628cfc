/** `npm start`: sets up what is missing, then starts the editor. */
import { spawn } from 'node:child_process';
import { setUp } from './setup.mjs';

const { browser } = await setUp();
const editor = spawn(process.execPath, ['dist/app/main.js', ...process.argv.slice(2)], {
  stdio: 'inherit',
  env: { ...process.env, KELVARO_BROWSER: browser },
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => editor.kill(signal));
editor.on('exit', (code) => process.exit(code ?? 1));
