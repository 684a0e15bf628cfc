/*
 * Draws an outlined MUI button inside a span that carries the classes for background, width and
 * accent colour. The styles of the span reach down to the button, so the two have to stay nested
 * this way. Clicks pass through `useClickHandler`, and the content is laid out by `ButtonContent`.
 */
import Button, { type ButtonProps } from '@mui/material/Button';
import { styled } from '@mui/material/styles';
import type { CSSProperties, ReactNode, Ref } from 'react';
import { ButtonContent } from './ButtonContent';
import { useClickHandler } from './useClickHandler';

export type ButtonColor = 'primary' | 'success' | 'danger' | 'premium' | 'ai';

export interface FlatButtonProps
  extends Omit<ButtonProps, 'color' | 'variant' | 'children' | 'startIcon' | 'endIcon' | 'ref'> {
  /**
   * An empty label is allowed and gives the narrower padding of a button with only an icon.
   */
  label: ReactNode;
  leftIcon?: ReactNode;
  rightIcon?: ReactNode;
  primary?: boolean;
  color?: ButtonColor;
  /** Autofocus on mount. */
  keyboardFocused?: boolean;
  /**
   * Without its background, the button is transparent until it is hovered.
   */
  noBackground?: boolean;
  ref?: Ref<HTMLButtonElement>;
  /** The style of the wrapper element. */
  style?: CSSProperties;
}

/**
 * 'primary' has no class here, as it is handled by the `color` of the MUI button.
 */
const colorClasses: Partial<Record<ButtonColor, string>> = {
  success: 'buttonContainerSuccess',
  danger: 'buttonContainerDanger',
  premium: 'buttonContainerPremium',
  ai: 'buttonContainerAi',
};

/**
 * Sets a CSS variable on the span. The shared rule for accents mixes text and border from it, so a
 * new accent needs a class here and a place in that rule's `:is` list.
 */
const colored = (color: string) => ({
  '--color': `var(${color})`,
});

const Container = styled('span')({
  display: 'inline-flex',
  minWidth: 0,
  '&.fullWidthButtonContainer': { display: 'flex', flex: 1 },
  '&:not(.backgroundButtonContainer) .MuiButton-root:not(:hover)': { backgroundColor: 'transparent' },
  '&.buttonContainerSuccess': colored('--theme-success-color'),
  '&.buttonContainerDanger': colored('--theme-message-error-color'),
  '&.buttonContainerPremium': colored('--theme-premium-accent-text-color'),
  '&.buttonContainerAi': colored('--theme-link-color'),
  '&:is(.buttonContainerSuccess, .buttonContainerDanger, .buttonContainerPremium, .buttonContainerAi) .MuiButton-root:not(.Mui-disabled)':
    {
      color: 'color-mix(in srgb, var(--color) 75%, var(--theme-text-default-color))',
      borderColor: 'color-mix(in srgb, var(--color) 45%, transparent)',
    },
});

/** An icon alone would sit in the middle of a wide pill. */
const iconOnly = { minWidth: 0, paddingLeft: 10, paddingRight: 10 };

/** The default button: outlined. */
export function FlatButton({
  label,
  leftIcon,
  rightIcon,
  primary,
  color,
  keyboardFocused,
  noBackground,
  fullWidth,
  style,
  size = 'small',
  ...buttonProps
}: FlatButtonProps) {
  // Unset options leave false or undefined in the list, which are filtered out before joining.
  const classNames = [
    'buttonContainer',
    !noBackground && 'backgroundButtonContainer',
    fullWidth && 'fullWidthButtonContainer',
    color && 'coloredButtonContainer',
    color && colorClasses[color],
  ];
  // Both `primary` and the colour 'primary' select MUI's 'secondary'. `onClick` comes after the
  // spread props, or the caller's plain handler would replace the wrapped one.
  return (
    <Container className={classNames.filter(Boolean).join(' ')} style={style}>
      <Button
        variant="outlined"
        size={size}
        color={primary || color === 'primary' ? 'secondary' : 'inherit'}
        autoFocus={keyboardFocused}
        focusRipple
        fullWidth={fullWidth}
        style={label ? undefined : iconOnly}
        {...buttonProps}
        onClick={useClickHandler(buttonProps.onClick)}
      >
        <ButtonContent leftIcon={leftIcon} label={label} rightIcon={rightIcon} />
      </Button>
    </Container>
  );
}
