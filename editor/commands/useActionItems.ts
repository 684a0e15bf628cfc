import { shortcutPreferences } from '@foundation/preferences/shortcuts';
import { usePreference } from '@foundation/preferences/usePreference';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { makeActionItem } from './actions';
import type { EditorAction } from './Command';

export type ActionItemBuilder<Context> = (action: EditorAction<Context>) => MenuItemTemplate;

/** Returns a function that makes a menu's item for an action, with the user's shortcut. */
export function useActionItems<Context>(context: Context): ActionItemBuilder<Context> {
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  return (action) => makeActionItem(action, context, userShortcutMap);
}
