import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';

/** A program with its arguments. Nothing in them is parsed by a command shell. */
export type Command = readonly [program: string, ...args: string[]];

/** Starts a detached program. Rejects if there is none of that name. */
export async function start([program, ...args]: Command): Promise<void> {
  const child = spawn(program, args, {
    detached: true,
    stdio: 'ignore',
    // It has rules of its own for quotes: see `getShowCommand`.
    windowsVerbatimArguments: program === 'explorer.exe',
  });
  await once(child, 'spawn');
  child.unref();
}

export interface Outcome {
  code: number;
  output: string;
}

/** Runs a program to completion. Rejects when there is none of that name. */
export const run = ([program, ...args]: Command): Promise<Outcome> =>
  new Promise((resolve, reject) => {
    execFile(program, args, { maxBuffer: 2 ** 26 }, (error, output) => {
      if (error && typeof error.code !== 'number') reject(error);
      else resolve({ code: Number(error?.code ?? 0), output });
    });
  });
