import { hasUnappliedChanges } from '@editor/project/edits/edit';
import { deleteUnusedProject } from '@editor/project/projectUses';
import { releaseCanvasResources } from '@editor/rendering/loadedProjects';
import { msg } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { persistEditorTabs } from '../navigation/persistedEditorTabs';
import type { Frame } from '../state/Frame';
import { framePreferences } from '../state/preferences';
import { closeProjectTabs } from '../tabs/closeEditorTabs';
import { saveProject, waitForSave } from './saveProject';

/** Changes in a dialog count too: it may be open in another window. */
export const hasChangesToLose = ({ store, getServices }: Frame): boolean =>
  !!store.getState().currentProject &&
  (getServices().unsavedChanges.getChangesCount() > 0 || hasUnappliedChanges());

/**
 * Asks what to do with unsaved changes. False when the user, or a failed save, keeps the project open. What opens in its
 * place may be a copy, which was made with these changes.
 */
export async function saveBeforeLeaving(frame: Frame, { isForCopy = false } = {}): Promise<boolean> {
  // Afterwards there may be nothing to ask about.
  await waitForSave(frame);
  const { dialogs } = frame.getServices();
  const { currentProject } = frame.store.getState();
  if (!currentProject || !hasChangesToLose(frame)) return true;
  const values = { projectName: escapeMarkdown(currentProject.getName()) };
  const question = isForCopy
    ? {
        title: msg('Save the changes in the former version, too?'),
        message: msg(
          '"{projectName}" opens as a new copy, which has all your changes: none is lost. Save them in the former version, too, if you may want to go back to it.',
          values,
        ),
      }
    : {
        title: msg('Save the changes before closing?'),
        message: msg(
          '"{projectName}" has changes that are not saved. They are lost when you don\'t save them.',
          values,
        ),
      };
  const answer = await dialogs.showYesNoCancel({
    ...question,
    yesButtonLabel: msg('Save'),
    noButtonLabel: msg("Don't save"),
  });
  if (answer === 0) return !!(await saveProject(frame));
  return answer === 1;
}

/** False when the user wants to keep the project open. */
export async function askToCloseProject(frame: Frame): Promise<boolean> {
  if (!(await saveBeforeLeaving(frame))) return false;
  await closeProject(frame);
  // It isn't reopened at the next startup.
  frame.getServices().preferences.set(framePreferences.hasProjectOpened, false);
  return true;
}

/** Closes the project without asking, and unloads its extensions so that they don't affect the next one. */
export async function closeProject(frame: Frame): Promise<void> {
  const { store } = frame;
  const { currentProject, previewLauncher } = store.getState();
  if (!currentProject) return;
  const { extensions, unsavedChanges } = frame.getServices();
  persistEditorTabs(frame);
  previewLauncher?.closeAllPreviews?.({ ofThisWindow: true });
  store.updateAndRender(({ editorTabs }) => ({
    currentProject: null,
    currentFileMetadata: null,
    editorTabs: closeProjectTabs(editorTabs),
    openedDialog: null,
    isProjectManagerOpen: false,
    openedVersion: null,
    snackMessage: null,
  }));
  unsavedChanges.sealUnsavedChanges();
  releaseCanvasResources(currentProject);
  await extensions.ensureLoadFinished();
  extensions.unloadProjectEventsFunctionsExtensions(currentProject);
  void deleteUnusedProject(currentProject);
}
