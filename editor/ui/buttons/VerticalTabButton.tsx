import Button from '@mui/material/Button';
import type { ReactNode } from 'react';
import type { IconProps } from '../icons/outlineIcon';
import { Spacer } from '../layout/Spacer';

export const verticalTabButtonMinHeight = 30;

interface VerticalTabButtonProps {
  label: ReactNode;
  getIcon: (props: Pick<IconProps, 'color' | 'fontSize'>) => ReactNode;
  onClick: () => void;
  isActive: boolean;
  hideLabel?: boolean;
  id?: string;
}

/** A button of a vertical list of tabs. */
export const VerticalTabButton = ({
  label,
  getIcon,
  onClick,
  isActive,
  hideLabel,
  id,
}: VerticalTabButtonProps) => (
  <Button
    id={id}
    fullWidth
    size="small"
    disableElevation
    focusRipple
    variant={isActive ? 'contained' : 'text'}
    color={isActive ? 'primary' : 'inherit'}
    aria-label={hideLabel && typeof label === 'string' ? label : undefined}
    onClick={onClick}
    style={{
      justifyContent: hideLabel ? 'center' : 'flex-start',
      minWidth: 0,
      minHeight: verticalTabButtonMinHeight,
      padding: '4px 6px',
      // The active one would be larger by its border.
      border: 'none',
      fontWeight: 400,
      transition: 'none',
      marginTop: hideLabel ? 10 : undefined,
    }}
  >
    <span
      style={{
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        padding: hideLabel ? undefined : '3px 8px',
      }}
    >
      {getIcon({ color: isActive ? 'inherit' : 'secondary', fontSize: 'small' })}
    </span>
    {!hideLabel && (
      <>
        <Spacer />
        <span style={{ minWidth: 0, textAlign: 'left', overflowWrap: 'anywhere' }}>{label}</span>
      </>
    )}
  </Button>
);
