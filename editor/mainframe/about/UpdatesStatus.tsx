/*
 * Tells the user where updates stand. Once the desktop's updater has reported, its status selects
 * a text, and a button calls checkUpdates to check or download. Without a report a general text is
 * shown, and in a browser the state of the service worker is read and added below it.
 */
import type { UpdateStatus } from '@app/channels';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { usePreferences } from '@foundation/preferences/usePreference';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Text } from '@ui/text/Text';
import { framePreferences } from '../state/preferences';
import { checkUpdates } from './updateChecks';

/**
 * The Record type demands a text for each status, so a status added to UpdateStatus does not
 * compile until it has one here. The descriptors are translated when they are rendered.
 */
const desktopTexts: Record<UpdateStatus['status'], MessageDescriptor> = {
  'checking-for-update': msg('Checking for update...'),
  'update-available': msg('A new update is available!'),
  'update-not-available': msg("No update available. You're using the latest version!"),
  error: msg('Error while checking update'),
  'download-progress': msg('A new update is being downloaded...'),
  'update-downloaded': msg('A new update will be installed after you quit and relaunch Varnoth'),
};

const webAppTexts = {
  unknown: msg('Unknown status.'),
  'not-installed': msg('Not installed as an app. No updates available.'),
  installed: msg('Installed as an app. No updates available.'),
  'update-installing': msg('An update is installing.'),
  'update-ready': msg(
    'An update is ready to be installed. Close ALL Varnoth apps or tabs in your browser, then open it again.',
  ),
};

type WebAppStatus = keyof typeof webAppTexts;

/**
 * The order of the checks matters: an older worker can still control the page while a newer one
 * installs or waits, so testing the controller first would hide the update.
 */
async function readWebAppStatus(): Promise<WebAppStatus> {
  if (!('serviceWorker' in navigator)) return 'unknown';
  const registration = await navigator.serviceWorker.getRegistration();
  // A worker that has finished installing waits until every tab is closed.
  if (registration?.waiting) return 'update-ready';
  if (registration?.installing) return 'update-installing';
  // The controller is null when no worker controls this page, which can be the case even though
  // one is registered.
  return navigator.serviceWorker.controller ? 'installed' : 'not-installed';
}

function WebAppStatusText() {
  // The default also covers the time until the asynchronous read has finished.
  const { value: status = 'unknown' } = useLoaded(readWebAppStatus, []);
  return <Text>{i18n._(webAppTexts[status])}</Text>;
}

export function UpdatesStatus({ updateStatus }: { updateStatus: UpdateStatus | null }) {
  const { get } = usePreferences();
  if (!updateStatus)
    return (
      <>
        <Text>{t('No information about available updates.')}</Text>
        {!isDesktop && <WebAppStatusText />}
      </>
    );
  // When an update is available, the click downloads it whatever the preference says. In the other
  // states the preference decides: with autoDownloadUpdates off, a click after
  // "update-not-available" just checks.
  const isAvailable = updateStatus.status === 'update-available';
  return (
    <>
      <Text>{i18n._(desktopTexts[updateStatus.status])}</Text>
      <FlatButton
        label={isAvailable ? t('Update Varnoth to latest version') : t('Check again for new updates')}
        onClick={() =>
          checkUpdates({
            download: isAvailable || get(framePreferences.autoDownloadUpdates),
            explicit: true,
          })
        }
      />
    </>
  );
}
