import Button, { type ButtonProps } from '@mui/material/Button';
import type { ReactNode, Ref } from 'react';
import { SmallSpacer } from '../layout/Spacer';
import { useClickHandler } from './useClickHandler';

export interface TextButtonProps
  extends Omit<ButtonProps, 'color' | 'variant' | 'size' | 'children' | 'startIcon' | 'endIcon' | 'ref'> {
  label?: ReactNode;
  icon?: ReactNode;
  rightIcon?: ReactNode;
  primary?: boolean;
  secondary?: boolean;
  /** False for names, which browsers must not translate. */
  allowBrowserAutoTranslate?: boolean;
  /** Autofocus on mount. */
  keyboardFocused?: boolean;
  /** The text is in line with what is above and below it at this side. */
  edge?: 'start' | 'end';
  ref?: Ref<HTMLButtonElement>;
}

const edgeMargins = { start: 'marginInlineStart', end: 'marginInlineEnd' };

/** The least prominent button: text only. */
export const TextButton = ({
  label,
  icon,
  rightIcon,
  primary,
  secondary,
  allowBrowserAutoTranslate = true,
  keyboardFocused,
  edge,
  ...buttonProps
}: TextButtonProps) => (
  <Button
    variant="text"
    size="small"
    color={primary ? 'primary' : secondary ? 'secondary' : 'inherit'}
    autoFocus={keyboardFocused}
    focusRipple
    translate={allowBrowserAutoTranslate ? undefined : 'no'}
    {...buttonProps}
    style={{
      ...(edge && { [edgeMargins[edge]]: 'calc(-1 * var(--text-button-side, 5px))' }),
      ...buttonProps.style,
    }}
    onClick={useClickHandler(buttonProps.onClick)}
  >
    {icon}
    {icon && <SmallSpacer />}
    {label && <span>{label}</span>}
    {rightIcon && <SmallSpacer />}
    {rightIcon}
  </Button>
);
