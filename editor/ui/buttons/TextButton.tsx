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
  ref?: Ref<HTMLButtonElement>;
}

/** The least prominent button: text only. */
export const TextButton = ({
  label,
  icon,
  rightIcon,
  primary,
  secondary,
  allowBrowserAutoTranslate = true,
  keyboardFocused,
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
    onClick={useClickHandler(buttonProps.onClick)}
  >
    {icon}
    {icon && <SmallSpacer />}
    {label && <span>{label}</span>}
    {rightIcon && <SmallSpacer />}
    {rightIcon}
  </Button>
);
