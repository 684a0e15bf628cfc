/*
 * Connects one `ReleaseUpdater` to the app: main windows ask for checks and installs over two
 * channels, a timer repeats the check, and every state goes to all main windows.
 */
import { sendEvent } from '../mainChannels';
import type { Feature, MainProcess } from '../mainProcess';
import { ProductConfig } from '../ProductConfig';
import { ReleaseUpdater } from './ReleaseUpdater';
import { releaseSource } from './releaseSource';

const timeBetweenChecks = 30 * 60_000;

/** Offers signed releases to the editor windows, where there are installers: packaged, on Windows and macOS. */
export function registerReleaseUpdater({ shell, channels, mainWindows, log }: MainProcess): Feature {
  const hasInstallers = shell.platform === 'win32' || shell.platform === 'darwin';
  // Without a base URL or installers, no channel is handled and no timer runs.
  if (!shell.app.isPackaged || !hasInstallers || !releaseSource.baseUrl) return {};

  const program = { version: ProductConfig.productVersion, platform: shell.platform, arch: process.arch };
  const updater = new ReleaseUpdater(shell, releaseSource, program, log, (state) => {
    // The windows are looked up at each broadcast, so those opened later are told too.
    for (const window of mainWindows) sendEvent(window.webContents, 'kelvaro-release', state);
  });

  channels.on('kelvaro-release-check', ({ window }) => {
    if (mainWindows.has(window)) void updater.check();
  });
  channels.on('kelvaro-release-install', ({ window }) => {
    if (mainWindows.has(window)) void updater.install(window);
  });
  // The timer alone doesn't keep the process alive. Its first check comes after 30 minutes;
  // earlier ones need a window to ask.
  const timer = setInterval(() => void updater.check(), timeBetweenChecks).unref();
  return { stop: () => clearInterval(timer) };
}
