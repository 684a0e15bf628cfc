import { getInGameEditorCommandNames } from '@editor/commands/commandsList';
import { useShortcutMap } from '@foundation/preferences/useShortcutMap';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useMemo } from 'react';

/** The colors and shortcuts of the editor, for the in-game editor. */
export function useInGameEditorSettings(): object {
  const { iconButton, toolbar, text } = useContext(UiThemeContext);
  const shortcutMap = useShortcutMap();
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
        getInGameEditorCommandNames().map((name) => [name, shortcutMap[name] ?? '']),
      ),
    }),
    [iconButton, toolbar, text, shortcutMap],
  );
}
