import type { Project } from '@core/library';
import { ScopedCommandManagerProvider } from '@editor/commands/commandManagerProviders';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import type { PaneIdentifier } from '@editor/workbench/EditorKind';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { type ComponentType, memo, Suspense, useEffect, useState } from 'react';
import { type EditorTab, isEditedInEmbeddedGame } from '../EditorTabsState';
import { editorKindRegistry } from '../editorKindRegistry';
import { useMainFrameState } from '../state/MainFrameContext';
import { getEditorTabElementId } from '../tabStrip/ClosableTab';
import { EditorToolbarAccess } from '../toolbar/editorToolbarSlot';
import { ContextsWhileShown } from './ContextsWhileShown';
import { getEditorTabErrorBoundaryProps } from './getEditorTabErrorBoundaryProps';

interface TabContentProps {
  tab: EditorTab;
  paneIdentifier: PaneIdentifier;
  isActive: boolean;
  project: Project | null;
}

/**
 * The editor of a tab. It mounts when the tab is first shown, and stays mounted but hidden, without re-rendering, while
 * other tabs are.
 */
export const TabContent = memo(
  function TabContent({ tab, paneIdentifier, isActive, project }: TabContentProps) {
    const isAboveGame = useMainFrameState((state) => isEditedInEmbeddedGame(tab.kind, state.gameEditorMode));
    const [wasShown, setWasShown] = useState(isActive);
    if (isActive && !wasShown) setWasShown(true);
    if (!wasShown) return null;

    // The tab was opened with what its kind takes.
    const Editor = editorKindRegistry[tab.kind].component as ComponentType<EditorContainerProps>;
    return (
      <div
        id={tab.id}
        role="tabpanel"
        aria-labelledby={`${getEditorTabElementId(tab)}-button`}
        style={{
          display: isActive ? 'flex' : 'none',
          // The message of an editor that failed covers this one, not what saves the project.
          position: 'relative',
          flex: 1,
          flexDirection: 'column',
          minHeight: 0,
          pointerEvents: isAboveGame ? 'none' : 'auto',
        }}
      >
        <ScopedCommandManagerProvider active={isActive}>
          <EditorToolbarAccess isShown={isActive}>
            <ContextsWhileShown isShown={isActive}>
              <ErrorBoundary {...getEditorTabErrorBoundaryProps(tab.key)}>
                <Suspense fallback={<LoadingPlaceholder />}>
                  <Editor
                    project={project}
                    ref={tab.editorRef}
                    editorId={tab.id}
                    paneIdentifier={paneIdentifier}
                    isActive={isActive}
                    projectItemName={tab.projectItemName}
                    extraEditorProps={tab.extraEditorProps}
                  />
                  {isActive && <ShownEditor tab={tab} />}
                </Suspense>
              </ErrorBoundary>
            </ContextsWhileShown>
          </EditorToolbarAccess>
        </ScopedCommandManagerProvider>
      </div>
    );
  },
  // What a tab edits can be renamed while it is hidden, and a closed project is freed once nothing references it.
  (before, after) =>
    !before.isActive && !after.isActive && before.tab === after.tab && before.project === after.project,
);

/** Mounted beside an editor for as long as it is shown. */
function ShownEditor({ tab: { editorRef } }: Pick<TabContentProps, 'tab'>) {
  useEffect(() => editorRef.current?.forceUpdateEditor?.(), [editorRef]);
  return null;
}
