/*
 * Connects the running lesson to the frame: it tells the lesson which editors and windows are
 * visible, and decides what happens when the lesson ends. The lesson comes from a store shared by
 * the whole app, the project and its saved state from the frame. A request to end goes through a
 * question first if changes could be lost. Otherwise the last steps are remembered, the lesson
 * ends, and the project is closed if that was asked for, in this order.
 */
import type { Project } from '@core/library';
import { useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import type { EndOptions } from '@editor/tutorials/InAppTutorialOrchestrator';
import {
  endTutorial,
  getInAppTutorialShortHeader,
  inAppTutorialsStore,
  type RunningTutorial,
} from '@editor/tutorials/inAppTutorials';
import type { ShownEditor } from '@editor/tutorials/model/elementReferences';
import type { InAppTutorial } from '@editor/tutorials/model/InAppTutorial';
import { getTutorialProgress } from '@editor/tutorials/preferences';
import type { EditorKind } from '@editor/workbench/EditorKind';
import { t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { useStoreValue } from '@foundation/Store';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Suspense, useEffect, useRef, useState } from 'react';
import { type EditorTab, getCurrentTab } from './EditorTabsState';
import { popOuts } from './navigation/popOuts';
import { closeProject, hasChangesToLose, noteOpenWork } from './project/closeProject';
import { rememberTutorialProject, saveProject } from './project/saveProject';
import type { Frame } from './state/Frame';
import { useMainFrame, useMainFrameState } from './state/MainFrameContext';

const InAppTutorialOrchestrator = loadLater(
  async () => (await import('@editor/tutorials/InAppTutorialOrchestrator')).InAppTutorialOrchestrator,
);
const QuitInAppTutorialDialog = loadLater(
  async () => (await import('@editor/tutorials/display/QuitInAppTutorialDialog')).QuitInAppTutorialDialog,
);

/** What lessons call the editors. */
const editorsOfKinds: Partial<Record<EditorKind, ShownEditor['editor']>> = {
  'start page': 'Home',
  layout: 'Scene',
  'custom object': 'Scene',
  'layout events': 'EventsSheet',
  'external events': 'ExternalEvents',
  'external layout': 'ExternalLayout',
  'events functions extension': 'Extension',
  resources: 'Resources',
};

/**
 * Reads the store at the time of the call instead of subscribing, so the lesson gets the present
 * tabs even if this component hasn't rendered since.
 */
function getShownEditors({ store }: Frame): ShownEditor[] {
  const { editorTabs } = store.getState();
  // A pane shows just its current tab, but each external tab has a window of its own, so all of
  // those count as shown. The centre comes first.
  const tabs: (EditorTab | null)[] = [
    ...(['center', 'left', 'right'] as const).map((pane) => getCurrentTab(editorTabs, pane)),
    ...editorTabs.panes.external.editors,
  ];
  // Empty panes and kinds without a name in the table above are left out. A "layout events" tab of
  // the scene "Level 1" gives the editor "EventsSheet" with the scene name "Level 1".
  return tabs.flatMap((tab) => {
    const editor = tab && editorsOfKinds[tab.kind];
    if (!editor) return [];
    const isOfScene = tab.kind === 'layout' || tab.kind === 'layout events';
    return [{ editor, ...(isOfScene && { sceneName: tab.projectItemName }) }];
  });
}

/**
 * The main page comes first. A window that was closed can still be in the map, so its document is
 * skipped.
 */
const getPages = (): Document[] => [
  document,
  ...[...popOuts.values()].flatMap(({ window }) => (window.closed ? [] : [window.document])),
];

/** Plays the running lesson over all windows. */
export function InAppTutorialHost() {
  const running = useStoreValue(inAppTutorialsStore, (state) => state.running);
  if (!running) return null;
  return (
    // Lessons come from outside. A broken one must not take the window down, with the changes in it.
    <ErrorBoundary
      key={running.startId}
      componentTitle={t('Tutorial')}
      scope="in-app-tutorial"
      onClose={endTutorial}
      showOnTop
    >
      <RunningTutorialHost running={running} />
    </ErrorBoundary>
  );
}

/** A lesson that comes with a game is about this one only. It is over when the user opens another. */
function useEndWithGame(tutorial: InAppTutorial, project: Project | null): void {
  // The game that the lesson was last seen with. It is kept while no project is open, so that
  // closing a game and opening it again doesn't end the lesson.
  const game = useRef<{ project: Project; id: string } | null>(null);
  // Runs each time, as a game can get another id when it is saved as a copy.
  useEffect(() => {
    // Lessons without a template can be followed in any project, and don't end here.
    const hasOwnGame = !!getInAppTutorialShortHeader(tutorial.id)?.initialTemplateUrl;
    if (!project || !hasOwnGame) return;
    const id = project.getProjectUuid();
    // Both must differ. The same object with a new id is a game saved as a copy, and a new object
    // with the same id is the game opened again: these only update what is kept.
    if (game.current && game.current.project !== project && game.current.id !== id) endTutorial();
    else game.current = { project, id };
  });
}

/** Saves remember the place in a lesson. Steps since then that changed nothing, such as previews, are done too. */
function rememberLastSteps(frame: Frame): void {
  // The player is taken from the store, so this has to run before `endTutorial`.
  const { player } = inAppTutorialsStore.getState();
  const services = frame.getServices();
  // With unsaved changes the stored place must stay at the last save: the file doesn't contain
  // what the later steps did.
  if (!player || hasChangesToLose(frame)) return;
  const file = getTutorialProgress(services.preferences, {
    tutorialId: player.tutorial.id,
    userId: services.authenticatedUser.store.getState().session?.userId,
  })?.fileMetadataAndStorageProviderName;
  const { currentFileMetadata } = frame.store.getState();
  // Only if the open file is the one stored with the progress. Otherwise the place in the lesson
  // would be tied to a file that doesn't contain its work.
  if (file && file.fileMetadata.fileIdentifier === currentFileMetadata?.fileIdentifier)
    rememberTutorialProject(services, file);
}

function RunningTutorialHost({ running }: { running: RunningTutorial }) {
  const { frame } = useMainFrame();
  const project = useMainFrameState((state) => state.currentProject);
  const isStored = useMainFrameState((state) => state.currentFileMetadata !== null);
  const isSavingProject = useMainFrameState((state) => state.isSavingProject);
  useEndWithGame(running.tutorial, project);
  const isChanged = useHasUnsavedChanges();
  // The request to end that waits for an answer. While it is set, the lesson is hidden and the
  // dialog shown; closing the dialog clears it and the lesson goes on.
  const [question, setQuestion] = useState<EndOptions | null>(null);
  // A project that was never stored counts as unsaved, even without changes. The dialog uses this
  // value to allow quitting once a save is through.
  const isSaved = isStored && !isChanged && !hasChangesToLose(frame);

  const end = ({ shouldCloseProject }: EndOptions) => {
    // Must come first, while the lesson is still in the store.
    rememberLastSteps(frame);
    endTutorial();
    if (shouldCloseProject) void closeProject(frame, noteOpenWork(frame));
  };
  return (
    <Suspense>
      <InAppTutorialOrchestrator
        running={running}
        project={project}
        getShownEditors={() => getShownEditors(frame)}
        getPages={getPages}
        isHidden={question !== null}
        endTutorial={(options) =>
          // Changes in an open dialog don't render this component.
          options.shouldWarnAboutUnsavedChanges && project && (!isSaved || hasChangesToLose(frame))
            ? setQuestion(options)
            : end(options)
        }
      />
      {question && (
        <QuitInAppTutorialDialog
          isSavingProject={isSavingProject}
          canEndTutorial={isSaved}
          onSaveProject={() => void saveProject(frame)}
          endTutorial={() => end({ ...question, shouldCloseProject: true })}
          onClose={() => setQuestion(null)}
        />
      )}
    </Suspense>
  );
}
