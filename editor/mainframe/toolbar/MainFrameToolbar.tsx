import { Toolbar, ToolbarGroup } from '@ui/Toolbar';
import { type ReactNode, type Ref, useImperativeHandle, useState } from 'react';
import type { EditorKind } from '../EditorKind';
import { saveProject } from '../project/saveProject';
import { ReleaseUpdateButton } from '../ReleaseUpdateButton';
import { SaveButton } from '../SaveButton';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { PreviewButtons } from './PreviewButtons';

export interface MainFrameToolbarHandle {
  setEditorToolbar: (toolbar: ReactNode) => void;
}

interface MainFrameToolbarProps {
  /** Of the tab that is shown. */
  editorKind: EditorKind | undefined;
  ref: Ref<MainFrameToolbarHandle>;
}

const kindsWithoutProjectButtons: readonly (EditorKind | undefined)[] = [
  undefined,
  'start page',
  'debugger',
  'ask-ai',
  'global-search',
];

/** Saving and playing, then the tools of the editor that is shown. */
export function MainFrameToolbar({ editorKind, ref }: MainFrameToolbarProps) {
  const { frame } = useMainFrame();
  // Kept here, so that an editor that changes its tools doesn't render anything else.
  const [editorToolbar, setEditorToolbar] = useState<ReactNode>(null);
  useImperativeHandle(ref, () => ({ setEditorToolbar }), []);
  const canSave = useMainFrameState(
    ({ currentProject, isSavingProject }) => !!currentProject && !isSavingProject,
  );
  const hasProjectButtons = !kindsWithoutProjectButtons.includes(editorKind);

  return (
    <Toolbar>
      {hasProjectButtons && (
        <ToolbarGroup firstChild>
          <SaveButton id="toolbar-save-button" canSave={canSave} onSave={() => void saveProject(frame)} />
        </ToolbarGroup>
      )}
      {hasProjectButtons && editorKind !== 'gameplay-test' && <PreviewButtons />}
      {editorToolbar || <ToolbarGroup lastChild />}
      <ReleaseUpdateButton />
    </Toolbar>
  );
}
