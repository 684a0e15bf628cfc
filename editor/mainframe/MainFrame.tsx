import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { styled } from '@mui/material/styles';
import { memo } from 'react';
import { BackgroundWork } from './background/BackgroundWork';
import { MainFrameCommands } from './commands/MainFrameCommands';
import { FrameDialogsHost } from './dialogs/FrameDialogsHost';
import { FrameNotices } from './dialogs/FrameNotices';
import type { MainFrameProps } from './MainFrameProps';
import { EditorTabsPane } from './panes/EditorTabsPane';
import { InstanceDragLayer } from './panes/InstanceDragLayer';
import { PanesContainer } from './panes/PanesContainer';
import { PreviewLauncherHost } from './previews/PreviewLauncherHost';
import { useStartUp } from './project/useStartUp';
import { ProjectManagerDrawer } from './projectManager/ProjectManagerDrawer';
import { MainFrameContext } from './state/MainFrameContext';
import { MainMenuHost } from './state/MainMenuHost';
import { makeEditorOperations } from './state/makeEditorOperations';
import { makeMainMenuCallbacks } from './state/makeMainMenuCallbacks';
import { useEditorStateProps } from './state/useEditorStateProps';
import { useFrame } from './state/useFrame';

const Root = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  height: '100%',
  overflow: 'hidden',
  '& .title-bar-draggable-part': { WebkitAppRegion: 'drag' },
  '& .title-bar-non-draggable-part': { WebkitAppRegion: 'no-drag' },
});

/** The editor window: the open project, and everything around its editors. */
export function MainFrame(variant: MainFrameProps) {
  const { frame, renderResourcesDialogs } = useFrame(variant);
  const access = useLazyValue(() => ({
    frame,
    operations: makeEditorOperations(frame),
    mainMenuCallbacks: makeMainMenuCallbacks(frame),
  }));
  useStartUp(frame);
  return (
    <MainFrameContext value={access}>
      <WindowContent {...variant} />
      {renderResourcesDialogs()}
    </MainFrameContext>
  );
}

/** Doesn't render again when only the services around the frame change, as they do with each edit and each save. */
const WindowContent = memo(function WindowContent(variant: MainFrameProps) {
  return (
    // Keyboard shortcuts, tutorials and tooltips look for this class.
    <Root className="main-frame">
      <BackgroundWork />
      <MainFrameCommands />
      <PreviewLauncherHost variant={variant} />
      <MainMenuHost variant={variant} />
      <ProjectManagerDrawer />
      <Panes variant={variant} />
      <FrameDialogsHost />
      <FrameNotices />
      <InstanceDragLayer />
    </Root>
  );
});

function Panes({ variant }: { variant: MainFrameProps }) {
  const editorStateProps = useEditorStateProps(variant);
  return (
    <PanesContainer
      renderPane={(place) => <EditorTabsPane {...place} editorStateProps={editorStateProps} />}
    />
  );
}
