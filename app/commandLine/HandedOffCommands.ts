import type { ShellWindow } from '@shell/api';
import { relayConsole } from '../editorWindows/relayConsole';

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

  /** Begins the command when those before it in the window have ended, and resolves when it has ended. */
  run(window: ShellWindow, isJson: boolean, begin: () => void): Promise<CommandOutcome> {
    const former = this.lastOf.get(window) ?? Promise.resolve();
    const outcome = former.then(() => this.runNow(window, isJson, begin));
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

  private async runNow(window: ShellWindow, isJson: boolean, begin: () => void): Promise<CommandOutcome> {
    const outcome: CommandOutcome = { exitCode: 1, output: '', errors: '' };
    const writeTo = (stream: 'output' | 'errors') => ({
      write(text: string | Uint8Array) {
        outcome[stream] += text;
        return true;
      },
    });
    const output = { stdout: writeTo('output'), stderr: writeTo('errors') };
    const stops = [relayConsole(window, { json: isJson, mcp: false }, output)];
    await new Promise<void>((finish) => {
      this.running.set(window, { outcome, finish });
      const giveUp = (): void => {
        if (!this.running.has(window)) return;
        outcome.errors += 'The window in which the command ran was closed.\n';
        this.end(window, 1);
      };
      stops.push(window.on('closed', giveUp));
      if (window.isDestroyed()) giveUp();
      else begin();
    });
    for (const stop of stops) stop();
    return outcome;
  }
}
