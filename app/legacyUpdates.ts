import type { MainProcess } from './mainProcess';

/** The update feed of earlier versions has no URL: signed releases have taken its place. */
export function registerLegacyUpdates({ channels, log }: MainProcess): void {
  const sayDisabled = (): void => log.info('Auto-update is disabled (no update feed configured).');
  channels.on('updates-check-and-download', sayDisabled);
  channels.on('updates-check', sayDisabled);
  // Nothing was downloaded that could be installed.
  channels.on('updates-install-and-quit', () => {});
}
