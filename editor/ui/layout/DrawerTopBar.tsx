import { msg, t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import type { ReactNode } from 'react';
import { IconButton } from '../buttons/IconButton';
import { tooltipEnterDelay } from '../constants';
import { CloseIcon } from '../icons/icons';
import { Text } from '../text/Text';
import { TitleBarLeftSafeArea, TitleBarRightSafeArea } from '../window/TitleBarSafeAreas';

const Bar = styled('div')({
  display: 'flex',
  flexShrink: 0,
  alignItems: 'center',
  gap: 4,
  height: 38,
  paddingInline: 6,
  borderBottom: '1px solid var(--theme-toolbar-separator-color)',
  backgroundColor: 'var(--theme-surface-toolbar-background-color)',
  '&.safe-area': { marginTop: 'env(safe-area-inset-top)' },
});

interface DrawerTopBarProps {
  id: string;
  title: ReactNode;
  /** A click on it closes the drawer, too. */
  icon?: ReactNode;
  onClose: () => void;
  /** The edge of the window that the drawer comes from. */
  drawerAnchor: 'left' | 'right';
  disableSafeAreaTopMargin?: boolean;
}

const maxTitleLength = 30;

/** The title of a drawer, with the button that closes it. */
export function DrawerTopBar({
  id,
  title,
  icon,
  onClose,
  drawerAnchor,
  disableSafeAreaTopMargin,
}: DrawerTopBarProps) {
  const shownTitle = (
    <Text noMargin color="inherit" style={{ flex: 1, minWidth: 0 }} className="text-ellipsis">
      {title}
    </Text>
  );
  const isLong = typeof title === 'string' && title.length > maxTitleLength;
  return (
    <Bar className={`title-bar-non-draggable-part${disableSafeAreaTopMargin ? '' : ' safe-area'}`}>
      {drawerAnchor === 'left' && <TitleBarLeftSafeArea />}
      {icon && (
        // The pointer is here when the drawer has just been opened: a tooltip would cover what is below.
        <IconButton id={`${id}-icon`} size="small" color="inherit" aria-label={t('Close')} onClick={onClose}>
          {icon}
        </IconButton>
      )}
      {isLong ? (
        <Tooltip title={title} placement="bottom" enterDelay={tooltipEnterDelay}>
          {shownTitle}
        </Tooltip>
      ) : (
        shownTitle
      )}
      <IconButton id={`${id}-close`} size="small" color="inherit" tooltip={msg('Close')} onClick={onClose}>
        <CloseIcon />
      </IconButton>
      {drawerAnchor === 'right' && <TitleBarRightSafeArea />}
    </Bar>
  );
}
