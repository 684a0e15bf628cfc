import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { text } from 'node:stream/consumers';
import { patience } from '@core/testing/launchBrowser';
import { getTestEnvironment } from './openDesktopEditor';

/** Runs the built app with `--run-command` until it exits. All its data is in `folder`. */
export async function runCommand(
  folder: string,
  file: string,
  command: string,
  flags: string[] = [],
  input = '',
) {
  const program = spawn(process.execPath, ['dist/app/main.js', file, '--run-command', command, ...flags], {
    env: getTestEnvironment(folder),
    timeout: patience,
  });
  program.stdin.end(input);
  const [output, errors, [status]] = await Promise.all([
    text(program.stdout),
    text(program.stderr),
    once(program, 'exit'),
  ]);
  return { status, output, errors };
}
