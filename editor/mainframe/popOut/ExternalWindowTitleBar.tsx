/*
 * Draws the title bar of a popped-out window: a button that brings the tab back, then the caller's
 * toolbar over the remaining width, between the safe areas at both ends.
 */
import { msg } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { TitleBarLeftSafeArea, TitleBarRightSafeArea } from '@ui/window/TitleBarSafeAreas';
import { SquareArrowDownLeft } from 'lucide-react';
import type { ReactNode } from 'react';

const PopInIcon = outlineIcon(SquareArrowDownLeft);

/**
 * The bar is the handle by which Electron lets the user drag the window. A drag region swallows
 * clicks, so the buttons in it have to be excluded.
 */
const Bar = styled('div')({
  display: 'flex',
  flexShrink: 0,
  alignItems: 'center',
  paddingLeft: 6,
  backgroundColor: 'var(--theme-toolbar-background-color)',
  WebkitAppRegion: 'drag',
  '& button': { WebkitAppRegion: 'no-drag' },
  '& > .tools': { flex: 1, minWidth: 0 },
});

interface ExternalWindowTitleBarProps {
  renderToolbar(): ReactNode;
  onPopIn(): void;
}

export const ExternalWindowTitleBar = ({ renderToolbar, onPopIn }: ExternalWindowTitleBarProps) => (
  <Bar className="title-bar-draggable-part">
    <TitleBarLeftSafeArea />
    <IconButton
      className="title-bar-non-draggable-part"
      size="small"
      color="inherit"
      tooltip={msg('Pop back into main window')}
      onClick={onPopIn}
    >
      <PopInIcon />
    </IconButton>
    <div className="tools">{renderToolbar()}</div>
    <TitleBarRightSafeArea />
  </Bar>
);
