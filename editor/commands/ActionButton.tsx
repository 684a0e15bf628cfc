/*
 * Shows an action as an icon button, with the user's own shortcut where there is one. The action's
 * handler and isEnabled are not used here, so what a click does depends on the props passed. These
 * are spread last and win over the color, tooltip and shortcut set here.
 */
import { shortcutPreferences } from '@foundation/preferences/shortcuts';
import { usePreference } from '@foundation/preferences/usePreference';
import { IconButton, type IconButtonProps } from '@ui/buttons/IconButton';
import { type EditorAction, getAccelerator } from './Command';

export interface ActionButtonProps<Context> extends Omit<IconButtonProps, 'action'> {
  action: EditorAction<Context>;
}

/** A toolbar's button for an action: its icon, and its name with its shortcut as the tooltip. */
export function ActionButton<Context>({
  action,
  size = 'small',
  children,
  ...props
}: ActionButtonProps<Context>) {
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  const { Icon, displayText, tooltip = displayText } = action;
  return (
    <IconButton
      size={size}
      color="default"
      tooltip={tooltip}
      acceleratorString={getAccelerator(action, userShortcutMap)}
      {...props}
    >
      {children ?? (Icon && <Icon fontSize={size} />)}
    </IconButton>
  );
}
