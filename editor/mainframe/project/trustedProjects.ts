/**
 * The code of a project from elsewhere only runs once the user has agreed. Projects that were created here are trusted
 * from the start. The answers are preferences of this computer, by the file and the id of the project, and are never
 * stored in the project.
 */
import type { Project } from '@core/library';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { Frame } from '../state/Frame';

const isTrusted = ({ getServices }: Frame, fileMetadata: FileMetadata | null): boolean =>
  // What was never saved was created in this window.
  !fileMetadata || getServices().preferences.getProjectTrust(fileMetadata) !== null;

/** Whether the open project may run without a question. In a browser games can't reach anything else. */
export const isProjectTrusted = (frame: Frame): boolean =>
  !isDesktop || isTrusted(frame, frame.store.getState().currentFileMetadata);

/** A copy is trusted as its original is. */
export function trustCopy(frame: Frame, original: FileMetadata | null, copy: FileMetadata | null): void {
  if (copy && isTrusted(frame, original)) frame.getServices().preferences.trustProject(copy, 'game');
}

const openQuestions = new WeakMap<Project, Promise<boolean>>();

/**
 * Asks whether the open project may run. `startsByItself` says that nobody has asked for its game: it starts because a
 * scene is shown in 3D.
 */
export async function askToTrustProject(frame: Frame, { startsByItself = false } = {}): Promise<boolean> {
  // Nobody is there to answer, but whoever gives a command that runs the game has named the project.
  if (EditorWindow.isRunningCommandFromCli()) return !startsByItself;
  const project = frame.store.getState().currentProject;
  if (!project) return false;
  const question = openQuestions.get(project) ?? ask(frame).finally(() => openQuestions.delete(project));
  openQuestions.set(project, question);
  // The answer says nothing about a project that was opened meanwhile.
  return (await question) && frame.store.getState().currentProject === project;
}

async function ask(frame: Frame): Promise<boolean> {
  const { store, getServices } = frame;
  const { currentFileMetadata } = store.getState();
  // The project's scripts may lead to the same question.
  await store.waitFor(({ projectSettings }) => projectSettings !== null);
  if (store.getState().pendingNpmScripts) {
    await store.waitFor(({ pendingNpmScripts }) => !pendingNpmScripts);
    return isTrusted(frame, currentFileMetadata);
  }
  const { dialogs, preferences } = getServices();
  const isConfirmed = await dialogs.showConfirmation({
    level: 'warning',
    title: msg('Do you trust this project?'),
    message: msg(
      'This project was not created on this computer. Its game is a program: only run it if you know who made it.',
    ),
    confirmButtonLabel: msg('I trust this project'),
    dismissButtonLabel: msg("Don't allow"),
    makeDismissButtonPrimary: true,
  });
  if (isConfirmed && currentFileMetadata) preferences.trustProject(currentFileMetadata, 'game');
  return isConfirmed;
}
