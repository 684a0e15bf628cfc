/*
 * Renders a link in the colours of the theme and leaves the reaction to a click to the caller. The
 * optional variant falls back to a plain span when there is no address.
 */
import MuiLink from '@mui/material/Link';
import { type ReactNode, useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface LinkProps {
  href: string;
  onClick?: () => void;
  disabled?: boolean;
  color?: 'primary' | 'inherit';
  children: ReactNode;
}

/** Editor links never navigate: they only call their handler. */
export function Link({ href, onClick, disabled = false, color = 'primary', children }: LinkProps) {
  const { default: linkColor, hover } = useContext(UiThemeContext).link.color;
  return (
    <MuiLink
      href={href}
      underline="always"
      aria-disabled={disabled || undefined}
      onClick={(event) => {
        // Comes before the check, as a disabled link still has its address and `aria-disabled`
        // alone doesn't stop the browser from following it.
        event.preventDefault();
        if (!disabled) onClick?.();
      }}
      sx={{
        color: color === 'inherit' ? 'inherit' : linkColor,
        cursor: disabled ? 'default' : 'pointer',
        ...(color === 'primary' && !disabled && { '&:hover, &:focus': { color: hover } }),
      }}
    >
      {children}
    </MuiLink>
  );
}

interface OptionalLinkProps {
  href?: string;
  onClick?: () => void;
  children: ReactNode;
}

/**
 * An empty address counts as none; the handler is then ignored as well.
 */
export const OptionalLink = ({ href, onClick, children }: OptionalLinkProps) =>
  href ? (
    <Link href={href} onClick={onClick}>
      {children}
    </Link>
  ) : (
    <span>{children}</span>
  );
