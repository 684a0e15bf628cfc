import { msg } from '@foundation/i18n';
import Button from '@mui/material/Button';
import Snackbar from '@mui/material/Snackbar';
import { type ReactNode, useEffect } from 'react';
import { IconButton } from '../buttons/IconButton';
import { CloseIcon } from '../icons/icons';
import { useScreenType } from '../window/useScreenType';

interface MessageSnackbarProps {
  visible: boolean;
  message: ReactNode;
  /** Replaces the message on touch screens. */
  touchScreenMessage?: ReactNode;
  hide: () => void;
  actionLabel?: ReactNode;
  onActionClick?: () => void;
  closable?: boolean;
  /** Milliseconds; 0 or less keeps the message until it is hidden. */
  duration?: number;
}

/** In pixels: above the buttons, search fields and menus that windows have at their bottom. */
const distanceToBottom = 120;

/** A short message at the edge of the window, which hides itself. */
export function MessageSnackbar(props: MessageSnackbarProps) {
  const { visible, hide, actionLabel, onActionClick, closable, duration = 3000 } = props;
  const isTouchScreen = useScreenType() === 'touch';

  useEffect(() => {
    if (!visible || duration <= 0) return;
    const timer = setTimeout(hide, duration);
    return () => clearTimeout(timer);
  }, [visible, hide, duration]);

  return (
    <Snackbar
      open={visible}
      style={{ bottom: distanceToBottom }}
      message={(isTouchScreen && props.touchScreenMessage) || props.message}
      action={
        <>
          {actionLabel && onActionClick && (
            <Button size="small" color="secondary" onClick={onActionClick}>
              {actionLabel}
            </Button>
          )}
          {closable && (
            <IconButton size="small" tooltip={msg('Close')} onClick={hide}>
              <CloseIcon fontSize="small" />
            </IconButton>
          )}
        </>
      }
    />
  );
}
