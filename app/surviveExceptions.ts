import type { Log } from './log';

/** The windows hold unsaved work and close with this process: an exception in a listener is only logged. */
export function surviveExceptions(log: Log): void {
  // Unhandled rejections arrive here too.
  process.on('uncaughtException', (error) => log.error('Unexpected error in the main process:', error));
  // With its terminal gone, logging an error would raise the next one.
  process.stderr.on('error', () => {});
}
