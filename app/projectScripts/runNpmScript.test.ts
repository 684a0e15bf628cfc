/*
 * Checks how an npm script reaches a terminal, with small bash scripts in place of npm and the
 * terminals. `program` writes them into a temporary folder that is the whole PATH, so a test
 * decides which terminals exist. What they record is read back from files. The commands for macOS
 * and Windows are compared as text and not run.
 */
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Log } from '../log';
import { runNpmScript } from './runNpmScript';
import { terminalCommands } from './terminalCommands';

let folder: string;
let log: Log;

/** A folder of programs that is the whole PATH. */
const program = (name: string, text: string) => {
  const path = join(folder, 'programs', name);
  writeFileSync(path, `#!/bin/bash\n${text}\n`);
  chmodSync(path, 0o755);
};

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'scripts-'));
  mkdirSync(join(folder, 'programs'));
  // With PATH replaced, a command that names bash without its folder would not find it.
  symlinkSync('/bin/bash', join(folder, 'programs/bash'));
  vi.stubEnv('PATH', join(folder, 'programs'));
  vi.stubEnv('RECORD', join(folder, 'record'));
  log = { verbose: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
});
afterEach(() => {
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true });
});

const read = (name: string) => readFileSync(join(folder, name), 'utf8');

test('the first terminal that starts runs the script in its folder, whatever the folder is called', async () => {
  const projectPath = join(folder, `my "game" $(touch harm) 'n' more`);
  mkdirSync(projectPath);
  // The failing exit code is what makes the terminal print the message expected below.
  program('npm', 'echo "$PWD|$*" > "$RECORD"; exit 1');
  // Drops the option in front and runs the rest as a command, with a file for its screen.
  program('konsole', 'shift; "$@" > "$RECORD-screen" 2>&1');

  await runNpmScript({ projectPath, npmScript: 'build:assets', keepTerminalOpen: false }, 'linux', log);
  // The call may return while the terminal still runs, hence the poll.
  await expect.poll(() => read('record-screen')).toBe('Command failed!\n');
  expect(read('record')).toBe(`${projectPath}|run build:assets\n`);
  expect(existsSync(join(projectPath, 'harm')) || existsSync('harm')).toBe(false);
});

test('a missing terminal and an invalid name are logged, and nothing runs', async () => {
  await runNpmScript({ projectPath: folder, npmScript: 'build', keepTerminalOpen: false }, 'linux', log);
  expect(log.error).toHaveBeenLastCalledWith('No terminal emulator found');

  program('xterm', 'touch "$RECORD"');
  // A terminal exists now, so the name alone makes this fail.
  await runNpmScript({ projectPath: folder, npmScript: 'build; ls', keepTerminalOpen: false }, 'linux', log);
  expect(log.error).toHaveBeenLastCalledWith('Failed to run npm script:', expect.any(Error));
  expect(existsSync(join(folder, 'record'))).toBe(false);
});

test('on macOS and Windows the folder reaches the shell as data', () => {
  const script = { npmScript: 'build', keepTerminalOpen: false };
  // In single quotes `$HOME` stays text. A quote within the path closes them, adds an escaped
  // quote and opens them again: `it's` becomes `it'\''s`.
  const [mac] = terminalCommands('darwin', { ...script, projectPath: "/Users/me/it's $HOME" });
  expect(mac?.command).toBe('osascript');
  expect(mac?.args.at(-1)).toBe(
    `cd '/Users/me/it'\\''s $HOME' && npm run build && exit || echo 'Command failed!'`,
  );

  // The path travels in an environment variable, and `!` expansion happens after cmd has parsed
  // the line, so `%PATH%` and `&` in it stay text. `pushd` also accepts a network path, which `cd`
  // does not.
  const [windows] = terminalCommands('win32', { ...script, projectPath: '//server/games/100%PATH% & more' });
  expect(windows?.env).toMatchObject({ KELVARO_PROJECT: '\\\\server\\games\\100%PATH% & more' });
  expect(windows?.args.join(' ')).toBe(
    '/d /s /c "start "" cmd.exe /d /s /v:on /c "pushd "!KELVARO_PROJECT!" && npm run build' +
      ' || (echo. & echo !KELVARO_FAILURE! & pause >nul)""',
  );
});
