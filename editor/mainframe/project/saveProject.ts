import type { Project } from '@core/library';
import { getUserGames } from '@editor/games/UserGames';
import { hasUnappliedChanges } from '@editor/project/edits/edit';
import { pageFilesTooLargeForCloud, readPageFiles } from '@editor/project/pageFiles';
import { whileUsingProject } from '@editor/project/projectUses';
import { isBlobURL } from '@editor/project/resourceUrls';
import { forgetKeptScenes } from '@editor/project/serialization/serializeChanges';
import { getAllResources } from '@editor/resources/getAllResources';
import { insertRecentProjectFile } from '@editor/storage/preferences';
import type {
  FileMetadata,
  FileMetadataAndStorageProviderName,
  StorageProvider,
  StorageProviderOperations,
  StorageQuestions,
} from '@editor/storage/StorageProvider';
import {
  browserIndexedDBStorageProviderName,
  cloudStorageProviderName,
} from '@editor/storage/storageProviderNames';
import { inAppTutorialsStore } from '@editor/tutorials/inAppTutorials';
import { saveTutorialProgress } from '@editor/tutorials/preferences';
import { isBoughtFile } from '@foundation/files/boughtFiles';
import { isFileOfEditor } from '@foundation/files/editorSite';
import { msg } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { saveUiSettingsOfEditorTabs } from '../navigation/closeTabsAfterAsking';
import type { Frame, FrameServices } from '../state/Frame';
import { openDialog } from '../state/openDialog';
import { framePreferences } from '../state/preferences';
import { fetchProjectResources } from './fetchProjectResources';
import {
  confirmSavingOverNewerVersion,
  forgetNewerVersion,
  isFromNewerVersion,
  whileKeepingNewerVersion,
} from './newerVersion';
import { saveProjectAs } from './saveProjectAs';
import { trustCopy } from './trustedProjects';

interface AutoSave {
  /** Each save brings another one. */
  fileMetadata: FileMetadata;
  /** Null if it has some that weren't applied. */
  changesCount: number | null;
  writing: Promise<void>;
}

const lastAutoSaves = new WeakMap<Frame, AutoSave>();

/** Runs one save at a time: another one that is asked for meanwhile does nothing. */
export async function whileSaving<Result>(
  frame: Frame,
  project: Project,
  save: () => Promise<Result>,
  isSavingCopy = false,
): Promise<Result | undefined> {
  const { store } = frame;
  if (store.getState().isSavingProject) {
    console.info('Project is already being saved, not triggering save.');
    return undefined;
  }
  store.update({ isSavingProject: true, isSavingCopy });
  try {
    // An autosave that is written after the save would be taken for newer changes.
    const autoSaving = lastAutoSaves.get(frame)?.writing;
    return await whileUsingProject(project, autoSaving ? autoSaving.then(save, save) : save());
  } finally {
    store.update({ isSavingProject: false, isSavingCopy: false });
  }
}

/**
 * A dialog edits the project in place and only blocks its own window. Its changes must not be saved half made: a rename,
 * for one, only reaches the events on Apply. Tells the user so.
 */
export function isBlockedByDialog({ store }: Frame): boolean {
  if (!hasUnappliedChanges()) return false;
  store.update({
    snackMessage: { message: msg('Not saved: apply or cancel the changes in the open dialog first.') },
  });
  return true;
}

const lastWaits = new WeakMap<Frame, Promise<void>>();

/** Resolves when no save runs any more. Whoever waits takes turns: the one before may start another save. */
export function waitForSave(frame: Frame): Promise<void> {
  const waiting = (lastWaits.get(frame) ?? Promise.resolve()).then(() =>
    frame.store.waitFor((state) => !state.isSavingProject),
  );
  lastWaits.set(frame, waiting);
  return waiting;
}

export const showSaving = ({ store }: Frame): void =>
  store.update({ snackMessage: { message: msg('Saving...'), staysOpen: true } });

interface SavedProject {
  project: Project;
  /** Null if the provider doesn't know. */
  fileMetadata: FileMetadata | null;
  storageProvider: StorageProvider;
  /** The number of unsaved changes when the save started. */
  changesCount: number;
}

/** A lesson with chapters can be continued later, in the project that was just saved. */
export function rememberTutorialProject(
  { preferences, authenticatedUser }: FrameServices,
  file: FileMetadataAndStorageProviderName,
): void {
  const { player } = inAppTutorialsStore.getState();
  if (!player || player.tutorial.isMiniTutorial) return;
  saveTutorialProgress(preferences, {
    tutorialId: player.tutorial.id,
    userId: authenticatedUser.store.getState().session?.userId,
    ...player.getProgress(),
    fileMetadataAndStorageProviderName: file,
  });
}

/** Runs after every save. The project may have been changed or closed meanwhile, or another one opened. */
export function finishSave({ store, getServices }: Frame, saved: SavedProject): void {
  const { project, fileMetadata, storageProvider, changesCount } = saved;
  const { variant, authenticatedUser, preferences, unsavedChanges } = getServices();
  const storageProviderName = storageProvider.internalName;
  forgetNewerVersion(project);
  if (fileMetadata) {
    insertRecentProjectFile(preferences, { fileMetadata, storageProviderName });
    if (hasService('game'))
      void getUserGames(authenticatedUser, preferences).markGameAsSavedIfRelevant(fileMetadata);
  }
  if (store.getState().currentProject !== project) return;
  if (fileMetadata) rememberTutorialProject(getServices(), { fileMetadata, storageProviderName });
  variant.setStorageProvider(storageProvider);
  store.update({
    ...(fileMetadata && { currentFileMetadata: fileMetadata }),
    openedVersion: null,
    snackMessage: { message: msg('Project properly saved') },
  });
  if (unsavedChanges.getChangesCount() === changesCount) unsavedChanges.sealUnsavedChanges();
}

/** In the storage of the browser, each save contains the files of the page, but not those of templates and of the store. */
const findFilesToStore = (project: Project, { internalName }: StorageProvider): string[] =>
  getAllResources(project.getResourcesManager())
    .map((resource) => resource.getFile())
    .filter((url) =>
      internalName === browserIndexedDBStorageProviderName
        ? isFileOfEditor(url) || isBoughtFile(url)
        : isBlobURL(url),
    );

/** Returns whether others have come since: what was written meanwhile may name them by URLs that end with the page. */
function noteFilesToStore(project: Project, storageProvider: StorageProvider): () => boolean {
  const known = new Set(findFilesToStore(project, storageProvider));
  return () => findFilesToStore(project, storageProvider).some((url) => !known.has(url));
}

/** Tries again to store files that could be lost. Usually that was done when they were added. */
async function storeFiles(
  frame: Frame,
  project: Project,
  place: { storageProvider: StorageProvider; fileMetadata: FileMetadata },
  { onAutoSaveProject }: StorageProviderOperations,
): Promise<void> {
  const { internalName } = place.storageProvider;
  if (internalName !== browserIndexedDBStorageProviderName) {
    // Those of an earlier page are already lost.
    const urls = Object.keys(await readPageFiles(project));
    const isInCloud = internalName === cloudStorageProviderName;
    if (urls.every((url) => isInCloud && pageFilesTooLargeForCloud.has(url))) return;
  }
  // Uploads can take long, and the editor may end at any time.
  await onAutoSaveProject?.(project, place.fileMetadata).catch((error) =>
    console.error('Unable to keep a copy of the changes:', error),
  );
  await fetchProjectResources(frame, project, place);
}

const confirmRestoring = ({ showConfirmation }: StorageQuestions): Promise<boolean> =>
  showConfirmation({
    title: msg('Restore this version'),
    message: msg(
      "You're trying to save changes made to a previous version of your project. If you continue, it will be used as the new latest version.",
    ),
  });

/** For a project that can't be saved where it is. Without a user, nobody can say where else. */
async function saveElsewhere(frame: Frame, questions: StorageQuestions): Promise<FileMetadata | undefined> {
  if (!EditorWindow.isRunningCommandFromCli()) return saveProjectAs(frame);
  await questions.showAlert({
    title: msg('Unable to save the project'),
    message: msg('It can only be read here. Open it in the editor, and save a copy of your own.'),
  });
  return undefined;
}

interface WriteOptions {
  questions: StorageQuestions;
  skipNewVersionWarning: boolean;
  restoredFromVersionId?: string;
  onNewerVersionReplaced?(): void;
}

/** Saves a project where it is, with its files. To call within `whileSaving`. */
async function writeProject(
  frame: Frame,
  project: Project,
  place: { storageProvider: StorageProvider; fileMetadata: FileMetadata },
  options: WriteOptions,
): Promise<FileMetadata | undefined> {
  const { store, getServices } = frame;
  const { variant, preferences, unsavedChanges } = getServices();
  const { storageProvider, fileMetadata: formerMetadata } = place;
  const operations = variant.getStorageProviderOperations(storageProvider);
  const { questions, skipNewVersionWarning, restoredFromVersionId, onNewerVersionReplaced } = options;
  const startTime = performance.now();
  const changesCount = unsavedChanges.getChangesCount();
  showSaving(frame);
  if (findFilesToStore(project, storageProvider).length > 0)
    await storeFiles(frame, project, place, operations);
  // That can take as long as the user needs to open one.
  if (isBlockedByDialog(frame)) return undefined;
  const hasNewFiles = noteFilesToStore(project, storageProvider);
  const { wasSaved, fileMetadata, hasReplacedNewerVersion } = await operations.onSaveProject!(
    project,
    formerMetadata,
    {
      useBackgroundSerializer: preferences.get(framePreferences.useBackgroundSerializerForSaving),
      canonicalEventSerialization: preferences.get(framePreferences.canonicalEventSerialization),
      skipNewVersionWarning,
      previousVersion: formerMetadata.version,
      restoredFromVersionId,
    },
    questions,
  );
  if (!wasSaved) {
    store.update({ snackMessage: { message: msg('The project was not saved.') } });
    return undefined;
  }
  // It may have another id now.
  trustCopy(frame, formerMetadata, fileMetadata);
  console.info(`Project saved in ${Math.round(performance.now() - startTime)}ms.`);
  finishSave(frame, { project, fileMetadata, storageProvider, changesCount });
  if (hasReplacedNewerVersion) onNewerVersionReplaced?.();
  const newPlace = { storageProvider, fileMetadata: fileMetadata ?? formerMetadata };
  if (!hasNewFiles()) return fileMetadata ?? undefined;
  // The user has agreed to replace the latest version once.
  const nextOptions = restoredFromVersionId ? { questions, skipNewVersionWarning: false } : options;
  return writeProject(frame, project, newPlace, nextOptions);
}

/** Saves the project to its location, or asks for one if it has none. */
export async function saveProject(
  frame: Frame,
  {
    skipNewVersionWarning = false,
    replacesDamagedSave = false,
    onNewerVersionReplaced,
    questions = frame.getServices().dialogs,
  }: {
    skipNewVersionWarning?: boolean;
    /** The user has chosen that, for an earlier version that was opened in its place. */
    replacesDamagedSave?: boolean;
    /** Called after a save that skipped the warning, where there was something to warn of. */
    onNewerVersionReplaced?(): void;
    questions?: StorageQuestions;
  } = {},
): Promise<FileMetadata | undefined> {
  const { store, getServices } = frame;
  const { currentProject, currentFileMetadata, openedVersion } = store.getState();
  if (!currentProject || isBlockedByDialog(frame)) return undefined;
  if (!currentFileMetadata) return saveElsewhere(frame, questions);
  if (currentFileMetadata.ownerId) {
    const wantsCopy = await questions.showConfirmation({
      title: msg('This project belongs to somebody else'),
      message: msg('Your changes can not be saved there. Do you want to save a copy of your own?'),
      confirmButtonLabel: msg('Save a copy'),
    });
    // Meanwhile, another project can have been opened.
    const isStillOpen = store.getState().currentProject === currentProject;
    return wantsCopy && isStillOpen ? saveElsewhere(frame, questions) : undefined;
  }

  if (openedVersion?.isRecovered && !replacesDamagedSave) {
    openDialog(frame, { name: 'save recovered version' });
    return undefined;
  }

  const { variant } = getServices();
  const storageProvider = variant.getStorageProvider();
  const operations = variant.getStorageProviderOperations(storageProvider);
  if (!operations.onSaveProject) return saveElsewhere(frame, questions);

  saveUiSettingsOfEditorTabs(frame);
  try {
    return await whileSaving(frame, currentProject, async () => {
      if (
        isFromNewerVersion(currentProject) &&
        !(await confirmSavingOverNewerVersion(questions, currentProject))
      )
        return undefined;
      const restoredVersion = openedVersion?.isRecovered ? null : openedVersion?.version;
      if (restoredVersion && !(await confirmRestoring(questions))) return undefined;
      const place = { storageProvider, fileMetadata: currentFileMetadata };
      return writeProject(frame, currentProject, place, {
        questions,
        skipNewVersionWarning: skipNewVersionWarning || openedVersion !== null,
        restoredFromVersionId: restoredVersion?.id,
        onNewerVersionReplaced: openedVersion ? undefined : onNewerVersionReplaced,
      });
    });
  } catch (error) {
    // The save has ended: other ones and the autosave don't wait until the user has read this.
    console.error('Failed to save the project:', error);
    store.update({ snackMessage: null });
    await questions.showAlert({
      title: msg('Unable to save the project'),
      message:
        operations.getWriteErrorMessage?.(error as Error) ??
        msg('An error occurred when saving the project. Please try again later.'),
    });
    return undefined;
  }
}

/**
 * Writes an autosave next to the project. Without changes there is none: nothing can be lost, and the next opening would
 * needlessly ask which version to load. Returns whether there is one with all changes.
 */
export async function autoSaveProject(frame: Frame): Promise<boolean> {
  const { store, getServices } = frame;
  // The end of a save may remove autosaves, and one to another place changes where they belong.
  while (store.getState().isSavingProject) await waitForSave(frame);
  const { currentProject, currentFileMetadata } = store.getState();
  const { variant, unsavedChanges } = getServices();
  const { onAutoSaveProject, onRemoveAutoSave, getAutoSaveCreationDate } =
    variant.getStorageProviderOperations();
  if (!currentProject || !currentFileMetadata || !onAutoSaveProject) return false;
  const changesCount = unsavedChanges.getChangesCount();
  const last = lastAutoSaves.get(frame);
  // Those of an open dialog are counted when it is applied, and may be canceled.
  const hasDrafts = hasUnappliedChanges();
  const hasChanges = changesCount > 0 || hasDrafts;
  const writtenCount = last?.fileMetadata === currentFileMetadata ? last.changesCount : 0;
  if (writtenCount === changesCount && !hasDrafts) {
    await last?.writing;
    if (!hasChanges || !getAutoSaveCreationDate) return hasChanges;
    if ((await getAutoSaveCreationDate(currentFileMetadata, true)) !== null) return true;
    // It was written so soon after the save that the next opening wouldn't offer it.
    if (lastAutoSaves.get(frame) === last) lastAutoSaves.delete(frame);
    return autoSaveProject(frame);
  }
  const write = async () =>
    hasChanges
      ? whileKeepingNewerVersion(currentProject, () => onAutoSaveProject(currentProject, currentFileMetadata))
      : onRemoveAutoSave?.(currentFileMetadata);
  const writing = whileUsingProject(currentProject, last ? last.writing.then(write, write) : write());
  lastAutoSaves.set(frame, {
    fileMetadata: currentFileMetadata,
    changesCount: hasDrafts ? null : changesCount,
    writing,
  });
  await writing.catch((error) => {
    forgetKeptScenes();
    if (lastAutoSaves.get(frame)?.writing === writing) lastAutoSaves.delete(frame);
    throw error;
  });
  return hasChanges;
}

/** For an edit that may have taken back the changes of a dialog: an autosave that has nothing else goes with them. */
export function forgetCanceledChanges(frame: Frame): void {
  const isAutoSaved = lastAutoSaves.get(frame)?.changesCount === null;
  if (!isAutoSaved || hasUnappliedChanges() || frame.getServices().unsavedChanges.hasUnsavedChanges) return;
  autoSaveProject(frame).catch((error) => console.error('Unable to remove a useless autosave:', error));
}
