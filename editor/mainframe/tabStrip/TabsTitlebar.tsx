import { ConnectedAgentsIndicator } from '@editor/editor-functions/liveServer/ConnectedAgentsIndicator';
import { msg } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { isMacLike } from '@foundation/window/platform';
import { styled } from '@mui/material/styles';
import { IconButton } from '@ui/buttons/IconButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { keepFocusInEditor } from '@ui/keyboard/keepFocusInEditor';
import { TitleBarLeftSafeArea, TitleBarRightSafeArea } from '@ui/window/TitleBarSafeAreas';
import { Menu } from 'lucide-react';
import type { ReactNode, Ref } from 'react';
import { AskAiButton } from './AskAiButton';

export const ProjectManagerIcon = outlineIcon(Menu);

const Bar = styled('div')({
  '--tab-height': '30px',
  display: 'flex',
  flexShrink: 0,
  alignItems: 'center',
  gap: 4,
  height: 40,
  paddingInline: 6,
  backgroundColor: 'var(--theme-surface-window-background-color)',
  pointerEvents: 'auto',
});

interface TabsTitlebarProps {
  /** Given for the pane that has the button of the project manager. */
  toggleProjectManager?: () => void;
  isLeftMostPane: boolean;
  isRightMostPane: boolean;
  /** Gets the room behind the tabs. */
  endRef?: Ref<HTMLDivElement>;
  /** The tabs. */
  children: ReactNode;
}

/** The top of a pane. The window can be dragged by it. */
export const TabsTitlebar = ({
  toggleProjectManager,
  isLeftMostPane,
  isRightMostPane,
  endRef,
  children,
}: TabsTitlebarProps) => (
  <Bar
    className="title-bar-draggable-part"
    onDoubleClick={({ target }) => {
      // Controls in the bar must not drag the window.
      if (isMacLike() && !(target as Element).closest('.title-bar-non-draggable-part'))
        EditorWindow.toggleMaximize();
    }}
  >
    {isLeftMostPane && <TitleBarLeftSafeArea />}
    {toggleProjectManager && (
      <IconButton
        id="main-toolbar-project-manager-button"
        className="title-bar-non-draggable-part"
        size="small"
        color="inherit"
        tooltip={msg('Project manager')}
        onMouseDown={keepFocusInEditor}
        onClick={toggleProjectManager}
      >
        <ProjectManagerIcon style={{ fontSize: 20 }} />
      </IconButton>
    )}
    {children}
    {endRef && <div ref={endRef} style={{ flexShrink: 0 }} />}
    {isRightMostPane && <ConnectedAgentsIndicator />}
    {isRightMostPane && <AskAiButton />}
    {isRightMostPane && <TitleBarRightSafeArea />}
  </Bar>
);
