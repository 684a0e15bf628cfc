import type { DesktopShell, ShellWindow } from '@shell/api';
import type { Log } from './log';
import type { MainChannels } from './mainChannels';

/** The context that every feature of the main process receives when it registers itself. */
export interface MainProcess {
  shell: DesktopShell;
  channels: MainChannels;
  /** The open editor windows, in the order of their creation. */
  mainWindows: ReadonlySet<ShellWindow>;
  log: Log;
}

/**
 * A feature is a file (or a folder with an entry file) with one function, which installs the
 * handlers of its channels:
 *
 *     export function registerSomething({ channels, log }: MainProcess): Feature {
 *       const servers = new Map<number, Server>();
 *       channels.on('start-something', ({ sender }, payload) => sendEvent(sender, 'something-done', ...));
 *       return { releaseWindow: (windowId) => servers.get(windowId)?.close(), stop: () => ... };
 *     }
 *
 * `startApplication.ts` lists them all. What it returns is called when there is something to release; a failure of one
 * feature is logged and doesn't keep the others from releasing theirs.
 */
export interface Feature {
  /** An editor window has closed: release what was kept for it. */
  releaseWindow?(windowId: number): void | Promise<void>;
  /** The last editor window has closed, and the process is about to end. */
  stop?(): void | Promise<void>;
}
