/*
 * Decides whether the guide is shown, and turns the ids of its actions into calls on the frame.
 * The project, the current tab of the centre pane and the drawer's state come from the frame's
 * store, so a change to them renders the guide again. The guide itself is loaded separately and
 * drawn into the body of the page.
 */
import { inAppTutorialsStore } from '@editor/tutorials/inAppTutorials';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { Suspense } from 'react';
import { createPortal } from 'react-dom';
import { getCurrentTab } from './EditorTabsState';
import { openLayout } from './navigation/openProjectItems';
import { launchPreviewWithOptions } from './previews/launchPreview';
import { openShareDialog } from './previews/prepareToRunGame';
import { useMainFrame, useMainFrameState } from './state/MainFrameContext';

const EditorGuide = loadLater(async () => (await import('@editor/guide/EditorGuide')).EditorGuide, {
  isNeededSoon: true,
});

/** Shows the guide while an editor of the project is in front. */
export function EditorGuideHost() {
  const { frame } = useMainFrame();
  const project = useMainFrameState(({ currentProject }) => currentProject);
  const tab = useMainFrameState(({ editorTabs }) => getCurrentTab(editorTabs, 'center'));
  const projectManagerOpen = useMainFrameState(({ isProjectManagerOpen }) => isProjectManagerOpen);
  const titleBarEnd = useMainFrameState((state) => state.titleBarEnd);
  // One voice at a time.
  const isTutorialRunning = useStoreValue(inAppTutorialsStore, ({ running }) => running !== null);
  // Hooks must run in the same order at each render, so this return comes after all of them. It
  // also narrows the project and the tab to non-null for the callbacks below.
  if (hasService('asset') || isTutorialRunning || !project || !tab || tab.kind === 'start page') return null;

  // The keys are the ids that the guide hands to `onAction`: one that is missing here can't be
  // called.
  const actions = {
    'project-manager': () => frame.store.update({ isProjectManagerOpen: !projectManagerOpen }),
    events() {
      // With the scene "Level 2" in front, its own events are opened. From other tabs it is the
      // first scene of the project, and in a project without scenes nothing happens.
      const name = tab.kind === 'layout' ? tab.projectItemName : project.layouts[0]?.getName();
      if (name !== undefined) openLayout(frame, name, { openSceneEditor: false, focusWhenOpened: 'events' });
    },
    preview: () => void launchPreviewWithOptions(frame),
    share: () => openShareDialog(frame, null),
  };
  // Beside the dialogs, not below them: it points into them.
  return createPortal(
    <Suspense>
      <EditorGuide
        key={project.ptr}
        project={project}
        projectManagerOpen={projectManagerOpen}
        isEventsTabActive={tab.kind === 'layout events' || tab.kind === 'external events'}
        pillPlace={titleBarEnd}
        onCloseProjectManager={() => frame.store.update({ isProjectManagerOpen: false })}
        onAction={(id) => actions[id]()}
      />
    </Suspense>,
    document.body,
  );
}
