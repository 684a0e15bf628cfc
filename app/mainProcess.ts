import type { DesktopShell, ShellWindow } from '@shell/api';
import type { Log } from './log';
import type { MainChannels } from './mainChannels';

/** What every feature of the main process is given when it registers itself. */
export interface MainProcess {
  shell: DesktopShell;
  channels: MainChannels;
  /** The open editor windows, in the order of their creation. */
  mainWindows: ReadonlySet<ShellWindow>;
  log: Log;
}

/**
 * A feature is a file (or a folder with the file that speaks for it) with one function, which installs the
 * handlers of its channels:
 *
 *     export function registerSomething({ channels, log }: MainProcess): Feature {
 *       const servers = new Map<number, Server>();
 *       channels.on('start-something', ({ sender }, payload) => sendEvent(sender, 'something-done', ...));
 *       return { releaseWindow: (windowId) => servers.get(windowId)?.close(), stop: () => ... };
 *     }
 *
 * `startApplication.ts` lists them all. What it returns is called when there is something to let go of; a failure of one
 * feature is logged and doesn't keep the others from letting go.
 */
export interface Feature {
  /** An editor window has closed: let go of what was kept for it. */
  releaseWindow?(windowId: number): void | Promise<void>;
  /** The last editor window has closed, and the process is about to end. */
  stop?(): void | Promise<void>;
}
