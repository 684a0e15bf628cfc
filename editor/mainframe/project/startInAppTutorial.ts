/*
 * Opens the project that a lesson is played in, then starts the lesson there. The content of the
 * lesson is loaded and checked first, so that a broken one leaves the open project alone. Then a
 * project is made from the template, the file of the saved progress is reopened, or, for a lesson
 * without a template, the open project is used. If the file can't be reopened, the user may agree
 * to start over, which is a nested call that does the whole job. An error on the way is logged and
 * shown in an alert.
 */
import { record } from '@editor/services/answers';
import { loadStoreFile } from '@editor/services/loadStoreFile';
import { EmptyStorageProvider } from '@editor/storage/EmptyStorageProvider';
import {
  createNewProjectFromCourseChapterTemplate,
  createNewProjectFromPrivateGameTemplate,
  createNewProjectFromTutorialTemplate,
} from '@editor/storage/newProjectSources';
import { getInAppTutorialShortHeader, startTutorial } from '@editor/tutorials/inAppTutorials';
import { canPlayInAppTutorial, type InAppTutorial } from '@editor/tutorials/model/InAppTutorial';
import { getTutorialProgress } from '@editor/tutorials/preferences';
import type { TemplateToOpen } from '@editor/workbench/useProjectFiles';
import { msg } from '@foundation/i18n';
import { failureAlert } from '@ui/dialogs/failureAlert';
import type { Frame } from '../state/Frame';
import { hasChangesToLose } from './closeProject';
import { type CreatedProject, createProject } from './createProject';
import { openFromFileMetadataWithStorageProvider } from './openProject';

/**
 * The keys are the values of `kind` in `TemplateToOpen`: a new kind needs an entry here, or the
 * lookup in `openTemplateOfLesson` has nothing to take apart.
 */
const templateKinds = {
  tutorial: { getSource: createNewProjectFromTutorialTemplate, creationSource: 'in-app-tutorial' },
  'course-chapter': {
    getSource: createNewProjectFromCourseChapterTemplate,
    creationSource: 'course-chapter',
  },
  'game-template': { getSource: createNewProjectFromPrivateGameTemplate, creationSource: 'default' },
};

/** The project isn't stored yet: what was only a try leaves no file. */
export function openTemplateOfLesson(
  frame: Frame,
  { id, url, kind }: TemplateToOpen,
): Promise<CreatedProject> {
  const { getSource, creationSource } = templateKinds[kind];
  const setup = { storageProvider: EmptyStorageProvider, saveAsLocation: null, creationSource };
  // The address may be a function that has to fetch it first. It is called only when
  // `createProject` runs the load, and gets the signal, so that it can be cancelled, too.
  const load = async (signal: AbortSignal) =>
    getSource(typeof url === 'string' ? url : await url(signal), id);
  return createProject(frame, load, setup, { openAllScenes: true });
}

/**
 * Throws for an unknown id and for content that can't be played; `startInAppTutorial` turns both
 * into its alert.
 */
async function loadInAppTutorial(id: string): Promise<InAppTutorial> {
  const header = getInAppTutorialShortHeader(id);
  if (!header) throw new Error(`No in app tutorial found for id "${id}"`);
  const tutorial = await loadStoreFile(header.contentUrl, record<InAppTutorial>('id'));
  if (!canPlayInAppTutorial(tutorial)) throw new Error('The lesson is broken.');
  // The two flags come from the header and replace those of the loaded content. Where the header
  // leaves one out, it is false.
  return {
    ...tutorial,
    isMiniTutorial: !!header.isMiniTutorial,
    shouldRestrictUI: !!header.shouldRestrictUI,
  };
}

/**
 * The user id is undefined while nobody is signed in, and the progress is looked up without one.
 */
const getProgress = ({ getServices }: Frame, tutorialId: string) => {
  const { preferences, authenticatedUser } = getServices();
  return getTutorialProgress(preferences, {
    tutorialId,
    userId: authenticatedUser.store.getState().session?.userId,
  });
};

/** Returns whether there is a project to go on with. */
async function reopenProject(frame: Frame, id: string): Promise<boolean> {
  // Progress may exist without a file, for example when the project was never stored. Then nothing
  // is opened, and the checks below decide whether to ask.
  const file = getProgress(frame, id)?.fileMetadataAndStorageProviderName;
  if (file && (await openFromFileMetadataWithStorageProvider(frame, file))) return true;
  // The user keeps the open project, or is asked which save of the lesson's to open, or has clicked twice.
  const { openedDialog, isOpeningProject } = frame.store.getState();
  const isRecovering = openedDialog?.name === 'recover cloud project';
  // In these cases a failed opening doesn't mean that the file is gone, so the question below
  // would be wrong. For example, a user who keeps a project with unsaved changes still has changes
  // to lose here.
  if (hasChangesToLose(frame) || isRecovering || isOpeningProject) return false;
  const startsOver = await frame.getServices().dialogs.showConfirmation({
    title: msg('The project of this tutorial is gone'),
    message: msg('It may have been moved or deleted. Do you want to start over?'),
    confirmButtonLabel: msg('Start over'),
  });
  if (startsOver) await startInAppTutorial(frame, id, 'startOver');
  // False even after starting over: the nested call has already started the lesson, and the caller
  // would start it a second time, at the old step.
  return false;
}

/** Opens the project of a lesson, and plays it. Never rejects. */
export async function startInAppTutorial(
  frame: Frame,
  id: string,
  scenario: 'start' | 'resume' | 'startOver',
): Promise<void> {
  try {
    const tutorial = await loadInAppTutorial(id);
    // The other scenarios ignore saved progress, so `startOver` begins at the first step although
    // the old progress is still stored.
    const progress = scenario === 'resume' ? getProgress(frame, id) : undefined;
    const url = getInAppTutorialShortHeader(id)?.initialTemplateUrl;
    // Resuming without any saved progress also makes a new project, just as a first start does.
    if (url && !progress) {
      const { createdProject } = await openTemplateOfLesson(frame, { id, url, kind: 'tutorial' });
      if (!createdProject) return;
    } else {
      if (progress && !(await reopenProject(frame, id))) return;
      // Reached with the reopened project, or with a lesson that has no template and is played in
      // whatever is open. No dialog may stay in front of the lesson.
      frame.store.update({ openedDialog: null });
    }
    // Without progress the step is undefined. Data saved with the progress goes before the initial
    // data of the lesson.
    startTutorial(tutorial, {
      stepIndex: progress?.step,
      projectData: progress?.projectData ?? tutorial.initialProjectData,
    });
  } catch (error) {
    console.error(`The lesson ${id} can't be started:`, error);
    await frame
      .getServices()
      .dialogs.showAlert(
        failureAlert(msg('Unable to start the tutorial'), error, msg('It could not be loaded.')),
      );
  }
}
