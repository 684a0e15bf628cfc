/*
 * Builds the main frame's toolbar: the project's buttons, then the slot into which the shown
 * editor puts its tools, then the release update button. The kind of the tab and the pop-out flag
 * decide whether the project's buttons appear and which look the bar takes. Whether saving is
 * possible and which version is open come from the main frame's state, not from the parent.
 */
import type { EditorKind } from '@editor/workbench/EditorKind';
import { SaveButton } from '@editor/workbench/SaveButton';
import { VersionHistoryButton } from '@editor/workbench/VersionHistoryButton';
import { ReleaseUpdateButton } from '@ui/buttons/ReleaseUpdateButton';
import { getSurfaceBackgroundColor } from '@ui/layout/Surface';
import { Toolbar, ToolbarGroup } from '@ui/layout/Toolbar';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import { saveProject } from '../project/saveProject';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { OpenedVersionStatusChip } from '../versionHistory/OpenedVersionStatusChip';
import { getVersionStatusColor, useOpenedVersionStatus } from '../versionHistory/versionStatus';
import { EditorToolbarSlot } from './editorToolbarSlot';
import { PreviewButtons } from './PreviewButtons';
import { ScriptButtons } from './ScriptButtons';

interface MainFrameToolbarProps {
  /** The kind of the tab that is shown. */
  editorKind: EditorKind | undefined;
  /** In a pop-out window, only the editor's own tools are shown. */
  isPoppedOut?: boolean;
}

/**
 * `undefined` is listed too, so that there are no project buttons while no tab is shown.
 */
const kindsWithoutProjectButtons: readonly (EditorKind | undefined)[] = [
  undefined,
  'start page',
  'debugger',
  'ask-ai',
  'global-search',
];

/** Saving and playing, then the tools of the editor that is shown. */
export function MainFrameToolbar({ editorKind, isPoppedOut }: MainFrameToolbarProps) {
  const { frame } = useMainFrame();
  // False without a project and also while a save runs, so that the save button isn't offered for
  // a second save on top of the first.
  const canSave = useMainFrameState(
    ({ currentProject, isSavingProject }) => !!currentProject && !isSavingProject,
  );
  // A pop-out window goes without these buttons whatever its editor is. The kind `gameplay-test`
  // isn't in the list: it keeps the save group and loses just the preview buttons further down.
  const hasProjectButtons = !isPoppedOut && !kindsWithoutProjectButtons.includes(editorKind);
  const theme = useContext(UiThemeContext);
  // Without the project's buttons, the editor's own tools look like a part of the editor.
  const ownLook = !hasProjectButtons && {
    height: 48,
    backgroundColor: isPoppedOut ? 'transparent' : getSurfaceBackgroundColor(theme, 'dark'),
  };

  const openedVersion = useOpenedVersionStatus();
  // Without an opened version this is falsy, and spreading it adds no props. Otherwise the border
  // takes the same color as the background of `OpenedVersionStatusChip`.
  const versionLook = openedVersion && {
    borderBottomColor: getVersionStatusColor(theme, openedVersion.status),
  };

  return (
    <Toolbar {...ownLook} {...versionLook}>
      {hasProjectButtons && (
        <ToolbarGroup firstChild>
          <VersionHistoryButton id="toolbar-history-button" />
          <SaveButton id="toolbar-save-button" canSave={canSave} onSave={() => void saveProject(frame)} />
          <ScriptButtons />
          <OpenedVersionStatusChip />
        </ToolbarGroup>
      )}
      {hasProjectButtons && editorKind !== 'gameplay-test' && <PreviewButtons />}
      <EditorToolbarSlot />
      <ReleaseUpdateButton />
    </Toolbar>
  );
}
