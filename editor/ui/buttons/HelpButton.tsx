/*
 * Offers a link to a help page, as an icon or, on wider screens, as a text button. Both forms
 * resolve the path with `getHelpLink` and open the result outside the editor.
 */
import { getHelpLink } from '@foundation/helpLinks';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { CSSProperties, MouseEvent } from 'react';
import { HelpIcon } from '../icons/icons';
import { useWindowSize } from '../window/useWindowSize';
import { IconButton, type IconButtonProps } from './IconButton';
import { TextButton } from './TextButton';

interface HelpIconButtonProps {
  /**
   * A missing or empty path hides the button, so callers can pass it without checking.
   */
  helpPagePath?: string | null;
  disabled?: boolean;
  style?: CSSProperties;
  size?: IconButtonProps['size'];
}

/** Opens a page of the documentation. Nothing is shown when there is none to open. */
export function HelpIconButton({ helpPagePath, disabled, style, size }: HelpIconButtonProps) {
  const link = helpPagePath && getHelpLink(helpPagePath);
  if (!link) return null;
  const open = (event: MouseEvent) => {
    // Keeps the click from also triggering a row or header that the icon sits in.
    event.stopPropagation();
    EditorWindow.openExternalURL(link);
  };
  return (
    <IconButton onClick={open} disabled={disabled} style={style} size={size} tooltip={msg('Help')}>
      <HelpIcon />
    </IconButton>
  );
}

interface HelpButtonProps {
  helpPagePath?: string | null;
  anchor?: string;
  /**
   * "Help" if left out. The mobile form is an icon and doesn't show it.
   */
  label?: string;
}

export function HelpButton({ helpPagePath, anchor, label }: HelpButtonProps) {
  const { isMobile } = useWindowSize();
  const link = helpPagePath && getHelpLink(helpPagePath, anchor);
  if (!link) return null;
  return isMobile ? (
    <HelpIconButton size="small" helpPagePath={helpPagePath} />
  ) : (
    <TextButton
      icon={<HelpIcon fontSize="small" />}
      label={label ?? t('Help')}
      onClick={() => EditorWindow.openExternalURL(link)}
    />
  );
}
