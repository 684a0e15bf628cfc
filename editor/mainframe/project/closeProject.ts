import type { Project } from '@core/library';
import { hasUnappliedChanges } from '@editor/project/edits/edit';
import { deleteUnusedProject } from '@editor/project/projectUses';
import { releaseCanvasResources } from '@editor/rendering/loadedProjects';
import {
  externalEditorStore,
  waitForExternalEditor,
} from '@editor/resources/externalEditors/externalEditorStore';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { persistEditorTabs } from '../navigation/persistedEditorTabs';
import type { Frame } from '../state/Frame';
import { framePreferences } from '../state/preferences';
import { closeProjectTabs } from '../tabs/closeEditorTabs';
import { saveProject, waitForSave } from './saveProject';

/** What the user has agreed to leave: a project with its changes at that time, or the home page. */
export interface OpenWork {
  project: Project | null;
  changesCount: number;
  /** Each save brings another one, and the changes are counted from there. */
  fileMetadata: FileMetadata | null;
}

/** Notes what is open, for something that may replace it without a question. */
export const noteOpenWork = ({ store, getServices }: Frame): OpenWork => ({
  project: store.getState().currentProject,
  // Changes in a dialog count too: it may be open in another window.
  changesCount: getServices().unsavedChanges.getChangesCount() + Number(hasUnappliedChanges()),
  fileMetadata: store.getState().currentFileMetadata,
});

/** Whether the project was changed, or saved, since the user has agreed to leave it. */
export function isChangedSince(frame: Frame, work: OpenWork): boolean {
  const { changesCount, fileMetadata } = noteOpenWork(frame);
  return changesCount !== work.changesCount || fileMetadata !== work.fileMetadata;
}

export function hasChangesToLose(frame: Frame): boolean {
  const { project, changesCount } = noteOpenWork(frame);
  return !!project && changesCount > 0;
}

/** Whether a save is running, or something is drawn for the project in an external editor. */
export const isWorkRunning = ({ store }: Frame): boolean =>
  store.getState().isSavingProject || externalEditorStore.getState().isOpen;

/** Afterwards, the changes are those that the user has to be asked about. */
export async function waitForRunningWork(frame: Frame): Promise<void> {
  while (isWorkRunning(frame)) {
    await waitForExternalEditor();
    await waitForSave(frame);
  }
}

/** Whether something else was opened since the user was asked. It stays open then, and the user is told so. */
function isOtherProjectOpen({ store }: Frame, project: Project | null): boolean {
  const { currentProject } = store.getState();
  if (!currentProject || currentProject === project) return false;
  store.update({
    snackMessage: { message: msg('Another project has been opened meanwhile. It stays open.') },
  });
  return true;
}

/**
 * Asks what to do with unsaved changes. Null when the user, or a failed save, keeps the project open. What opens in its
 * place may be a copy: it has the changes up to `copiedWork`.
 */
export async function saveBeforeLeaving(
  frame: Frame,
  {
    copiedWork,
    replacedProject = frame.store.getState().currentProject,
  }: { copiedWork?: OpenWork; replacedProject?: Project | null } = {},
): Promise<OpenWork | null> {
  await waitForRunningWork(frame);
  if (isOtherProjectOpen(frame, replacedProject)) return null;
  const work = noteOpenWork(frame);
  if (!work.project || work.changesCount === 0) return work;
  const values = { projectName: escapeMarkdown(work.project.getName()) };
  const question =
    copiedWork && !isChangedSince(frame, copiedWork)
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
  const answer = await frame.getServices().dialogs.showYesNoCancel({
    ...question,
    yesButtonLabel: msg('Save'),
    noButtonLabel: msg("Don't save"),
  });
  if (answer === 1) return work;
  if (answer !== 0) return null;
  // An agent may have begun to save it.
  await waitForSave(frame);
  if (isOtherProjectOpen(frame, work.project) || !(await saveProject(frame))) return null;
  // The project may have been changed while it was saved.
  return saveBeforeLeaving(frame);
}

/** What the user has agreed to leave by quitting, until the window is asked whether it can close. */
let leftWork: OpenWork | null = null;

/** The project opens again with the next start. */
export async function quit(frame: Frame): Promise<void> {
  // The window of the external editor is asked to close first, and this one stays open then.
  if (externalEditorStore.getState().isOpen) return EditorWindow.quit();
  leftWork = await saveBeforeLeaving(frame);
  if (leftWork) EditorWindow.quit();
}

/** Whether the user has just chosen not to save what is open. Only holds once: the window may stay open all the same. */
export function takeConsentToLeave(frame: Frame): boolean {
  const work = leftWork;
  leftWork = null;
  return !!work && work.changesCount > 0 && !isChangedSince(frame, work);
}

/** False when the user wants to keep the project open. */
export async function askToCloseProject(frame: Frame, replacedProject?: Project | null): Promise<boolean> {
  const work = await saveBeforeLeaving(frame, { replacedProject });
  if (!work || !(await closeProject(frame, work))) return false;
  // It isn't reopened at the next startup.
  frame.getServices().preferences.set(framePreferences.hasProjectOpened, false);
  return true;
}

/**
 * Closes the project that the user has agreed to leave, and unloads its extensions so that they don't affect the next one.
 * Asks again if it has been changed since. False when a project stays open.
 */
export async function closeProject(frame: Frame, work: OpenWork): Promise<boolean> {
  const { store } = frame;
  const { currentProject, previewLauncher } = store.getState();
  const { extensions, unsavedChanges } = frame.getServices();
  if (!currentProject) {
    // The extensions of one that was just closed are unloaded then, by names that the next one may have too.
    await extensions.ensureLoadFinished();
    return true;
  }
  if (isOtherProjectOpen(frame, work.project)) return false;
  if (isWorkRunning(frame)) {
    // An agent may have started a save meanwhile. It can have a question, and the next project couldn't be saved before
    // its end.
    store.update({ loader: null });
    await waitForRunningWork(frame);
    return closeProject(frame, work);
  }
  if (isChangedSince(frame, work) && hasChangesToLose(frame)) {
    store.update({ loader: null });
    const newerWork = await saveBeforeLeaving(frame);
    return !!newerWork && closeProject(frame, newerWork);
  }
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
  // No game needs their code any more. A load that still runs may declare them again.
  extensions.unloadProjectEventsFunctionsExtensions(currentProject);
  await extensions.ensureLoadFinished();
  extensions.unloadProjectEventsFunctionsExtensions(currentProject);
  void deleteUnusedProject(currentProject);
  return true;
}
