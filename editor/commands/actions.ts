/** Menus and key handling, made of the records of actions. */
import { i18n } from '@foundation/i18n';
import type { ShortcutMap } from '@foundation/preferences/shortcuts';
import type { ShortcutCallbacks } from '@ui/keyboard/EditorKeyboardHandler';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { type EditorAction, getAccelerator, isEnabled } from './Command';

/** A menu's item for the action. The menu is to be built when it opens. */
export const makeActionItem = <Context>(
  action: EditorAction<Context>,
  context: Context,
  userShortcutMap: ShortcutMap,
): MenuItemTemplate => ({
  label: i18n._(action.menuLabel ?? action.displayText),
  accelerator: getAccelerator(action, userShortcutMap),
  enabled: isEnabled(action, context),
  ...(action.isOn && { type: 'checkbox', checked: action.isOn(context) }),
  click: () => action.handler?.(context),
});

/** What an `EditorKeyboardHandler` calls for the keys of the actions. */
export const getEditorKeyCallbacks = <Context>(
  actions: Record<string, EditorAction<Context>>,
  context: Context,
): ShortcutCallbacks =>
  Object.fromEntries(
    Object.values(actions)
      .filter(({ editorKey }) => editorKey)
      .map((action) => [action.editorKey, () => void action.handler?.(context)]),
  );
