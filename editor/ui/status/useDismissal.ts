import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { uiPreferences } from '../preferences';

/** Whether the user has hidden a notice for good, and the function that does so. */
export function useDismissal(identifier: string): [isDismissed: boolean, dismiss: () => void] {
  const { hiddenAlertMessages } = uiPreferences;
  const { setEntry } = usePreferences();
  const isDismissed = usePreference(hiddenAlertMessages)[identifier] ?? false;
  return [isDismissed, () => setEntry(hiddenAlertMessages, identifier, true)];
}
