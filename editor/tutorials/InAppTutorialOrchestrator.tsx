/*
 * Runs one lesson in the editor around a `TutorialPlayer`, which holds the current step. The
 * component publishes the player in the tutorials store, has it check the page at an interval, and
 * passes on renames found in project edits so that the names it has recorded stay right. What is
 * rendered follows the player's state: the current step, or the closing dialog together with the
 * component that awards the badge.
 */
import type { Project } from '@core/library';
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { createBadgeIfNotOwned } from '@editor/account/badges';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { useInterval } from '@foundation/hooks/useInterval';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { useContext, useEffect } from 'react';
import { InAppTutorialDialog } from './display/InAppTutorialDialog';
import { InAppTutorialStepDisplayer } from './display/InAppTutorialStepDisplayer';
import { inAppTutorialsStore, type RunningTutorial } from './inAppTutorials';
import type { ShownEditor } from './model/elementReferences';
import { saveTutorialProgress } from './preferences';
import { checkIntervalMs, TutorialPlayer } from './TutorialPlayer';
import { publishStateForTests } from './testMode';
import { findTutorialTarget, readElementValue } from './tutorialTargets';

export interface EndOptions {
  shouldCloseProject: boolean;
  shouldWarnAboutUnsavedChanges: boolean;
}

interface InAppTutorialOrchestratorProps {
  running: RunningTutorial;
  project: Project | null;
  /** In all windows, whose documents are `pages`. */
  getShownEditors(): ShownEditor[];
  getPages(): Document[];
  /** While it asks whether to leave. */
  isHidden: boolean;
  endTutorial(options: EndOptions): void;
}

/** Plays a lesson, from its first step to the dialog at its end. */
export function InAppTutorialOrchestrator(props: InAppTutorialOrchestratorProps) {
  const { running, project, isHidden, endTutorial } = props;
  const { tutorial } = running;
  const isMiniTutorial = !!tutorial.isMiniTutorial;
  // The player outlives single renders, so it gets a function that reads the current project
  // instead of a project that could be replaced.
  const getProject = useStableCallback(() => props.project);
  const player = useLazyValue(
    () =>
      new TutorialPlayer(
        tutorial,
        { stepIndex: running.startStepIndex, projectData: running.startProjectData },
        {
          getProject,
          getShownEditors: props.getShownEditors,
          // The scene is that of the first shown editor that has one, or undefined if none does.
          findTarget: (reference, data) =>
            findTutorialTarget(reference, data, {
              pages: props.getPages(),
              project: getProject(),
              sceneName: props.getShownEditors().find(({ sceneName }) => sceneName !== undefined)?.sceneName,
            }),
          readValue: readElementValue,
        },
      ),
  );
  useEffect(() => {
    inAppTutorialsStore.update({ player });
    // The returned function ends the subscription when the effect is cleaned up.
    return subscribeToEdits(({ items = [], target: { place }, isDraft, renamedObject }) => {
      // Edits can come from another project, whose equal names must not change this lesson's data.
      if (place.project !== getProject()) return;
      // A scene without a `to` has no new name to follow and is passed over.
      for (const { from, to } of items)
        if (from?.kind === 'scene' && to) player.changeData(from.name, to.name);
      // A draft rename may still change, so the recorded name waits for the final one.
      if (renamedObject && !isDraft) player.followObject(place.layout, renamedObject);
    });
  }, [player, getProject]);
  // The state is published after the check, so tests see the outcome of that same check.
  useInterval(() => {
    player.check();
    publishStateForTests(player);
  }, checkIntervalMs);

  const isFinished = useStoreValue(player.store, (state) => state.isFinished);
  const preferences = usePreferences();
  const user = useContext(AuthenticatedUserContext);
  // Leaving a full lesson closes its project, with a warning about unsaved changes. A mini lesson
  // does neither, and the project stays open.
  const leave = () =>
    endTutorial({ shouldCloseProject: !isMiniTutorial, shouldWarnAboutUnsavedChanges: !isMiniTutorial });
  // Completing a lesson leaves the project open in both cases. A mini lesson saves its progress
  // first, with an undefined user id when there is no session.
  const complete = () => {
    if (isMiniTutorial)
      saveTutorialProgress(preferences, {
        tutorialId: tutorial.id,
        userId: user.store.getState().session?.userId,
        ...player.getProgress(),
      });
    endTutorial({ shouldCloseProject: false, shouldWarnAboutUnsavedChanges: !isMiniTutorial });
  };

  // This comes after the hooks, so the player keeps checking and following edits while nothing is
  // shown.
  if (isHidden) return null;
  if (!isFinished) return <InAppTutorialStepDisplayer player={player} project={project} onLeave={leave} />;
  return (
    <>
      <CompletionBadge tutorialId={tutorial.id} />
      <InAppTutorialDialog dialogContent={tutorial.endDialog} isLastStep onGoOn={complete} onLeave={leave} />
    </>
  );
}

/** Gives the badge to whoever is signed in while the end of the lesson is shown, or signs in meanwhile. */
function CompletionBadge({ tutorialId }: { tutorialId: string }) {
  const user = useContext(AuthenticatedUserContext);
  // Both start as null, and the badges must be known before it can be told whether this one is
  // already owned.
  const hasLoaded = useAuthenticatedUser(({ badges, session }) => badges !== null && session !== null);
  useEffect(() => {
    if (!hasLoaded) return;
    const achievementId = `trivial_in-app-tutorial-completed_${tutorialId}`;
    // A lasting failure is logged and goes no further: the end of the lesson stays usable without
    // the badge.
    retryIfFailed({ times: 3 }, () => createBadgeIfNotOwned(user, achievementId)).catch((error) =>
      console.error(`Couldn't create completion badge for tutorial ${tutorialId}.`, error),
    );
  }, [hasLoaded, tutorialId, user]);
  // It is a component for its effect alone, which thereby starts when the closing dialog is shown.
  return null;
}
