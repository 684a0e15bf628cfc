import { type ChildProcessByStdio, type SpawnOptions, spawn } from 'node:child_process';
import { once } from 'node:events';
import { join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as delay } from 'node:timers/promises';
import { onExit } from 'signal-exit';

export interface ProcessGroup {
  child: ChildProcessByStdio<Writable, Readable, Readable>;
  /** Ends the program and all that it has started: a tool can be a script around the real one. */
  stop(): void;
  /** The exit status, once all output was read. Rejects if the program can't be started. */
  ended: Promise<number | null>;
}

interface GroupOptions extends Pick<SpawnOptions, 'cwd' | 'env'> {
  /** Stops the program. */
  signal: AbortSignal;
  /** What the program has started, such as the user's browser, may go on after it. */
  mayLeaveOthers?: boolean;
}

/** A program that has left the group can hold the output open for ever. */
const longestWaitForOutput = 5000;
/** In milliseconds, for a program that is asked to end. */
const timeToEnd = 1500;

const isWindows = process.platform === 'win32';

/** Starts a program without a shell and without a window. It never outlives this process. */
export function startGroup(
  [program, ...args]: readonly string[],
  { signal, mayLeaveOthers = false, ...options }: GroupOptions,
): ProcessGroup {
  signal.throwIfAborted();
  const child = spawn(program!, args, {
    ...options,
    stdio: ['pipe', 'pipe', 'pipe'],
    // On Windows it would open a console.
    detached: !isWindows,
    windowsHide: true,
  });
  const closed = once(child, 'close').catch(() => {});
  let isStopped = false;
  const stop = (): void => {
    isStopped = true;
    if (!mayLeaveOthers || isWindows) {
      killGroup(child);
      return;
    }
    // A browser usually has no part in the output: what still holds it after a while is the program itself.
    child.kill('SIGTERM');
    const timer = setTimeout(killGroup, timeToEnd, child);
    void closed.then(() => clearTimeout(timer));
  };

  const waitForEnd = async (): Promise<number | null> => {
    signal.addEventListener('abort', stop);
    const forget = onExit(() => killGroup(child));
    try {
      const [status] = await once(child, 'exit');
      if (mayLeaveOthers && !isStopped) return status;
      if (!mayLeaveOthers) killGroup(child);
      await Promise.race([closed, delay(longestWaitForOutput, undefined, { ref: false })]);
      return status;
    } finally {
      signal.removeEventListener('abort', stop);
      forget();
      for (const stream of child.stdio) stream?.destroy();
    }
  };
  // A program may end early, without reading what it is told.
  child.stdin.on('error', () => {});
  return { child, stop, ended: waitForEnd() };
}

function killGroup({ pid, exitCode, signalCode }: ProcessGroup['child']): void {
  if (pid === undefined) return;
  if (!isWindows) {
    try {
      process.kill(-pid, 'SIGKILL');
    } catch {
      // All of them have ended.
    }
  } else if (exitCode === null && signalCode === null) {
    const taskkill = join(process.env['SystemRoot'] ?? 'C:\\Windows', 'System32', 'taskkill.exe');
    const options = { stdio: 'ignore', windowsHide: true } as const;
    spawn(taskkill, ['/pid', `${pid}`, '/t', '/f'], options).on('error', () => process.kill(pid));
  }
}
