import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { getAppVersion } from '@foundation/version';

const { lastLaunchedVersion } = definePreferences({ lastLaunchedVersion: preference('') });

/** Whether the editor runs for the first time since an update. Later calls return false. */
export function verifyIfIsNewVersion({ get, set }: Preferences): boolean {
  const last = get(lastLaunchedVersion);
  if (last === getAppVersion()) return false;
  set(lastLaunchedVersion, getAppVersion());
  return last !== '';
}
