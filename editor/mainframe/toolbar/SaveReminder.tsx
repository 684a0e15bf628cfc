/*
 * Checks every five seconds, while a project is open, whether the unsaved changes have become
 * risky, and shows a message that offers to save. The timer alone turns the message on; rendering
 * can hide it sooner, when the changes are saved or another message takes its place. Closing it
 * starts a pause that is kept in this component's state.
 */
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { UnsavedChangesContext, useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { getUnsavedChangesLevel } from '@editor/workbench/getUnsavedChangesLevel';
import { useInterval } from '@foundation/hooks/useInterval';
import { t } from '@foundation/i18n';
import { usePreference } from '@foundation/preferences/usePreference';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { useContext, useEffect, useState } from 'react';
import { saveProject } from '../project/saveProject';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import { framePreferences } from '../state/preferences';

/** In milliseconds: how long the reminder is snoozed. */
const pause = 5 * 60_000;

/** Reminds the user to save once there are many unsaved changes. */
export function SaveReminder() {
  const { frame } = useMainFrame();
  const displaySaveReminder = usePreference(framePreferences.displaySaveReminder);
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const unsavedChanges = useContext(UnsavedChangesContext);
  const hasUnsavedChanges = useHasUnsavedChanges();
  const project = useMainFrameState(({ currentProject }) => currentProject);
  // Messages about a save that was begun elsewhere appear at the same place.
  const isOtherMessageShown = useMainFrameState(({ snackMessage }) => snackMessage !== null);
  const [isVisible, setIsVisible] = useState(false);
  const [dismissedAt, setDismissedAt] = useState<number | null>(null);

  useInterval(() => {
    // The end of the pause is still part of it: after closing at 0 ms, a check at 300000 ms stays
    // silent, and the next one may show the message again.
    const isPaused = dismissedAt !== null && Date.now() - dismissedAt <= pause;
    const isRisky = getUnsavedChangesLevel(unsavedChanges) === 'risky';
    setIsVisible(displaySaveReminder.activated && !currentlyRunningInAppTutorial && isRisky && !isPaused);
  }, project && 5000);
  // A pause belongs to the project in which the message was closed, so another project starts
  // without it.
  useEffect(() => {
    setIsVisible(false);
    setDismissedAt(null);
  }, [project]);

  return (
    <MessageSnackbar
      visible={isVisible && hasUnsavedChanges && !isOtherMessageShown}
      message={t('You have unsaved changes in your project.')}
      duration={0}
      closable
      hide={() => {
        setDismissedAt(Date.now());
        setIsVisible(false);
      }}
      actionLabel={t('Save')}
      onActionClick={() => {
        // Choosing to save is no dismissal: without a pause, the reminder can return at a later
        // check if changes are still unsaved.
        setDismissedAt(null);
        void saveProject(frame);
      }}
    />
  );
}
