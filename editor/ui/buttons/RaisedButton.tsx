/*
 * Draws a filled MUI button, the counterpart of the outlined one, with the same content layout and
 * click handling. Neutral and primary buttons get their colour from MUI's `color`, the accents
 * from a class that swaps CSS variables.
 */
import Button, { type ButtonProps } from '@mui/material/Button';
import { styled } from '@mui/material/styles';
import type { ReactNode, Ref } from 'react';
import { ButtonContent } from './ButtonContent';
import type { ButtonColor } from './FlatButton';
import { useClickHandler } from './useClickHandler';

export interface RaisedButtonProps
  extends Omit<ButtonProps, 'color' | 'variant' | 'children' | 'startIcon' | 'endIcon' | 'ref'> {
  /**
   * Without a label, the minimum width is dropped so that the button fits its icon.
   */
  label?: ReactNode;
  icon?: ReactNode;
  rightIcon?: ReactNode;
  primary?: boolean;
  color?: ButtonColor;
  /** Autofocus on mount. */
  keyboardFocused?: boolean;
  ref?: Ref<HTMLButtonElement>;
}

/**
 * Takes names of CSS variables, not colours. The background is changed through the variable of
 * MUI's contained variant, and disabled buttons are left out to keep their usual look.
 */
const filled = (color: string, contrast: string, hover: string) => ({
  '&:not(.Mui-disabled)': {
    '--variant-containedBg': `var(${color})`,
    color: `var(${contrast})`,
    '&:hover': { '--variant-containedBg': `var(${hover})` },
  },
});

const premium = filled(
  '--theme-premium-teal',
  '--theme-premium-text-contrast-color',
  '--theme-premium-teal-dark',
);

/**
 * The doubled `&&` raises the specificity, so that these rules win over MUI's own.
 */
const KitButton = styled(Button)({
  '&&.buttonSuccess': filled(
    '--theme-success-color',
    '--theme-success-text-contrast-color',
    '--theme-success-dark',
  ),
  '&&.buttonDanger': filled('--theme-error-color', '--theme-error-text-contrast-color', '--theme-error-dark'),
  '&&.buttonPremium': premium,
  '&&.buttonAi': premium,
});

const colorClasses: Partial<Record<ButtonColor, string>> = {
  success: 'buttonSuccess',
  danger: 'buttonDanger',
};
/** A disabled button doesn't get these accent colours. */
const invitingColorClasses: Partial<Record<ButtonColor, string>> = {
  premium: 'buttonPremium',
  ai: 'buttonAi',
};

/** The primary button: filled. */
export function RaisedButton({
  label,
  icon,
  rightIcon,
  primary,
  color,
  keyboardFocused,
  size = 'small',
  style,
  ...buttonProps
}: RaisedButtonProps) {
  // 'primary' is in neither map and ends up without a class.
  const colorClass =
    color && (colorClasses[color] ?? (buttonProps.disabled ? undefined : invitingColorClasses[color]));
  return (
    <KitButton
      variant="contained"
      disableElevation
      size={size}
      color={primary || color === 'primary' ? 'primary' : 'inherit'}
      autoFocus={keyboardFocused}
      focusRipple
      className={colorClass}
      {...buttonProps}
      onClick={useClickHandler(buttonProps.onClick)}
      style={label ? style : { minWidth: 0, ...style }}
    >
      <ButtonContent leftIcon={icon} label={label} rightIcon={rightIcon} />
    </KitButton>
  );
}
