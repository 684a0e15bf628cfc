/*
 * Tries the candidate terminal commands one after another until one of them starts, then lets that
 * process live on its own. Failures go to the log and aren't thrown to the caller.
 */
import { spawn } from 'node:child_process';
import type { Log } from '../log';
import { type ProjectScript, type TerminalCommand, terminalCommands } from './terminalCommands';

/** Runs a script of a project's package in a new terminal window, which the user sees and can answer. */
export async function runNpmScript(script: ProjectScript, platform: string, log: Log): Promise<void> {
  const { npmScript, projectPath } = script;
  log.info(`Running npm script "${npmScript}" in ${projectPath}`);
  try {
    // On macOS and Windows the name becomes part of a command line without quotes, so `build:web`
    // passes, while `a b` throws before anything starts.
    if (!/^[\w:-]+$/.test(npmScript)) throw new Error('The name of the script holds other characters.');
    for (const command of terminalCommands(platform, script)) if (await starts(command)) return;
    log.error('No terminal emulator found');
  } catch (error) {
    log.error('Failed to run npm script:', error);
  }
}

const starts = ({ command, args, env, ...options }: TerminalCommand) =>
  new Promise<boolean>((resolve) => {
    const terminal = spawn(command, args, {
      ...options,
      env: { ...process.env, ...env },
      detached: true,
      stdio: 'ignore',
    });
    // A program that isn't installed is reported by this event, and false moves the loop on to the
    // next candidate.
    terminal.once('error', () => resolve(false));
    terminal.once('spawn', () => {
      terminal.unref();
      resolve(true);
    });
  });
