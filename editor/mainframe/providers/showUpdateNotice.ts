/*
 * Turns an update status into at most one system notification; statuses other than the two handled
 * here show nothing. The text depends on whether the version is known and on whether updates are
 * downloaded automatically. A click either asks the desktop side to install the update or opens
 * the About dialog in the frame.
 */
import type { UpdateStatus } from '@app/channels';
import { t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { SafeExtractor } from '@foundation/SafeExtractor';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';
import { framePreferences } from '../state/preferences';

/** Shows a system notification when an update was found or is ready. */
export function showUpdateNotice(frame: Frame, { status, info }: UpdateStatus): void {
  const { productName } = ProductConfig;
  // May be missing, which is why each text has a form without it: with version 2.0.0 the title
  // ends in "update ready (2.0.0)", otherwise in "update ready".
  const version = SafeExtractor.extractStringProperty(info, 'version');

  if (status === 'update-downloaded') {
    const title = version
      ? t('{productName} update ready ({version})', { productName, version })
      : t('{productName} update ready', { productName });
    const body = t('Click to restart and install the update now.');
    // Where the channels can't be loaded, the click does nothing.
    notify(title, body, () => optionalRequire('channels')?.send('updates-install-and-quit'));
  }
  if (status === 'update-available') {
    // Read when the status arrives, so the text follows the setting of that moment.
    const autoDownloadUpdates = frame.getServices().preferences.get(framePreferences.autoDownloadUpdates);
    const whatToDo = autoDownloadUpdates
      ? version
        ? t('Version {version} is available and will be downloaded and installed automatically.', { version })
        : t('It will be downloaded and installed automatically.')
      : version
        ? t('Version {version} is available. Open About to download and install it.', { version })
        : t('Open About to download and install it.');
    notify(t('A new update is available!'), whatToDo, () => openDialog(frame, { name: 'about' }));
  }
}

function notify(title: string, body: string, onClick: () => void): void {
  // Attaching the handler after construction misses no click, as events are delivered only once
  // this code has finished.
  new Notification(title, { body }).onclick = onClick;
}
