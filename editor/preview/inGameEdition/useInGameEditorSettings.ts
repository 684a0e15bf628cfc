import { getShortcut } from '@editor/commands/Command';
import { shortcutPreferences } from '@foundation/preferences/shortcuts';
import { usePreference } from '@foundation/preferences/usePreference';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useMemo } from 'react';
import { inGameEditorCommands } from './commands';

/** The colors and shortcuts of the editor, for the in-game editor. */
export function useInGameEditorSettings(): object {
  const { iconButton, toolbar, text } = useContext(UiThemeContext);
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  return useMemo(
    () => ({
      theme: {
        iconButtonSelectedBackgroundColor: iconButton.selectedBackgroundColor,
        iconButtonSelectedColor: iconButton.selectedColor,
        toolbarBackgroundColor: toolbar.backgroundColor,
        toolbarSeparatorColor: toolbar.separatorColor,
        textColorPrimary: text.color.primary,
      },
      shortcuts: Object.fromEntries(
        Object.values(inGameEditorCommands).map((command) => [
          command.name,
          getShortcut(command, userShortcutMap),
        ]),
      ),
    }),
    [iconButton, toolbar, text, userShortcutMap],
  );
}
