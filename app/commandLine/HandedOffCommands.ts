import type { ShellWindow } from '@shell/api';
import { relayConsole } from '../editorWindows/relayConsole';
import { onPageGone } from '../mainChannels';

/** What the process that was started for a command prints, and its exit code, when another process ran the command. */
export interface CommandOutcome {
  exitCode: number;
  output: string;
  errors: string;
}

interface Running {
  outcome: CommandOutcome;
  finish(): void;
}

/** Commands that other processes have handed to this one, and wait for. */
export class HandedOffCommands {
  private readonly running = new Map<ShellWindow, Running>();
  private readonly lastOf = new WeakMap<ShellWindow, Promise<unknown>>();

  /**
   * Passes the command to the window's page when those before it have ended, and resolves when it has ended. The page of a
   * window that was opened for the command needs no `passToPage`: it begins by itself, whenever it loads.
   */
  run(window: ShellWindow, isJson: boolean, passToPage?: () => void): Promise<CommandOutcome> {
    const lost = new AbortController();
    const stops = [window.on('closed', () => lost.abort())];
    if (passToPage) stops.push(onPageGone(window.webContents, () => lost.abort()));
    const former = this.lastOf.get(window) ?? Promise.resolve();
    const outcome = former
      .then(() => this.runNow(window, isJson, lost.signal, passToPage))
      .finally(() => {
        for (const stop of stops) stop();
      });
    this.lastOf.set(window, outcome);
    return outcome;
  }

  /** Takes what a command in the window prints as its result. False when no other process waits for it. */
  print(window: ShellWindow, text: string): boolean {
    const command = this.running.get(window);
    if (command) command.outcome.output += text;
    return !!command;
  }

  end(window: ShellWindow, exitCode: number): void {
    const command = this.running.get(window);
    if (!command) return;
    this.running.delete(window);
    command.outcome.exitCode = exitCode;
    command.finish();
  }

  private async runNow(
    window: ShellWindow,
    isJson: boolean,
    lost: AbortSignal,
    passToPage?: () => void,
  ): Promise<CommandOutcome> {
    const outcome: CommandOutcome = { exitCode: 1, output: '', errors: '' };
    const writeTo = (stream: 'output' | 'errors') => ({
      write(text: string | Uint8Array) {
        outcome[stream] += text;
        return true;
      },
    });
    const output = { stdout: writeTo('output'), stderr: writeTo('errors') };
    const stopRelaying = relayConsole(window, { json: isJson, mcp: false }, output);
    await new Promise<void>((finish) => {
      this.running.set(window, { outcome, finish });
      const giveUp = (): void => {
        if (!this.running.has(window)) return;
        outcome.errors += 'The window in which the command ran was closed, or loaded again.\n';
        this.end(window, 1);
      };
      if (lost.aborted) return giveUp();
      lost.addEventListener('abort', giveUp);
      passToPage?.();
    });
    stopRelaying();
    return outcome;
  }
}
