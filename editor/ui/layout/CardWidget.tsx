import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';

/** In pixels. */
export const cardWidgetMaxWidth = 320;
const maxWidths = { small: 200, large: cardWidgetMaxWidth, banner: undefined };

interface CardWidgetProps {
  id?: string;
  /** Without it, the card isn't clickable. */
  onClick?: () => void;
  size: keyof typeof maxWidths;
  disabled?: boolean;
  children: ReactNode;
}

const cardStyle = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'stretch',
  justifyContent: 'flex-start',
  boxSizing: 'border-box',
  width: '100%',
  overflow: 'hidden',
  border: '1px solid color-mix(in srgb, var(--theme-text-secondary-color) 35%, transparent)',
  borderRadius: 8,
  textAlign: 'start',
  fontFamily: 'inherit',
  cursor: 'default',
} as const;

const PlainCard = styled('div')(cardStyle);
const ClickableCard = styled(ButtonBase)({
  ...cardStyle,
  transition: 'background-color 100ms ease, border-color 100ms ease',
  '&:hover, &:focus-visible': {
    backgroundColor: 'var(--theme-list-item-hover-background-color)',
    borderColor: 'var(--theme-text-secondary-color)',
  },
  '&.Mui-disabled': { opacity: 0.5 },
});

/** A card of the home page, which fills its cell. */
export const CardWidget = ({ id, onClick, size, disabled, children }: CardWidgetProps) =>
  onClick ? (
    <ClickableCard
      focusRipple
      id={id}
      disabled={disabled}
      style={{ maxWidth: maxWidths[size] }}
      onClick={onClick}
    >
      {children}
    </ClickableCard>
  ) : (
    <PlainCard id={id} style={{ maxWidth: maxWidths[size] }}>
      {children}
    </PlainCard>
  );
