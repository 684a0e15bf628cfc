import { useContext, useMemo } from 'react';
import { defaultShortcuts, type ShortcutMap } from './defaultShortcuts';
import { PreferencesContext } from './PreferencesContext';

/** The shortcut of each command: the user's own, else the default. */
export function useShortcutMap(): ShortcutMap {
  const { userShortcutMap } = useContext(PreferencesContext).values;
  return useMemo(() => ({ ...defaultShortcuts, ...userShortcutMap }), [userShortcutMap]);
}
