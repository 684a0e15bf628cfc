import type { Project, Resource } from '@core/library';
import { becomeNewGame, getProjectGame, setProjectGame } from '@editor/platform/projectGame';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { whileUsingProject } from '@editor/project/projectUses';
import { replaceResourceFile, subscribeToMovedFiles } from '@editor/project/replaceResourceFile';
import { getAllResources } from '@editor/resources/getAllResources';
import { confirmOutsideFiles } from '@editor/resources/outsideFiles';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { insertRecentProjectFile } from '@editor/storage/preferences';
import type {
  FileMetadata,
  SaveAsLocation,
  StorageProvider,
  StorageProviderOperations,
} from '@editor/storage/StorageProvider';
import { cloudStorageProviderName, urlStorageProviderName } from '@editor/storage/storageProviderNames';
import { delay } from '@foundation/async/delay';
import { i18n, msg } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { saveUiSettingsOfEditorTabs } from '../navigation/closeTabsAfterAsking';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';
import { waitForResourceFiles } from './fetchProjectResources';
import { type ProjectPlace, unserializeProject } from './loadProject';
import {
  finishSave,
  isBlockedByDialog,
  noteFilesToStore,
  showSaving,
  waitForSave,
  whileSaving,
  writeProject,
} from './saveProject';
import { setUpGame } from './setUpGame';
import { trustCopy } from './trustedProjects';

/** Lets the user choose where to save a copy, and continues with the copy. */
export async function saveProjectAs(frame: Frame): Promise<FileMetadata | undefined> {
  const { storageProviders } = frame.getServices().variant;
  const choices = storageProviders.filter(({ hiddenInSaveDialog }) => !hiddenInSaveDialog);
  if (choices.length === 1) return saveProjectAsWithStorageProvider(frame, choices[0]);
  openDialog(frame, { name: 'save to storage provider' });
  return undefined;
}

export async function saveProjectAsWithStorageProvider(
  frame: Frame,
  storageProvider = frame.getServices().variant.getStorageProvider(),
): Promise<FileMetadata | undefined> {
  const { store, getServices } = frame;
  const { currentProject: project } = store.getState();
  const operations = getServices().variant.getStorageProviderOperations(storageProvider);
  if (!project || isBlockedByDialog(frame) || !operations.onSaveProjectAs) return undefined;
  saveUiSettingsOfEditorTabs(frame);
  try {
    // Until the place is known, the project can still be saved where it is.
    const choice = await whileUsingProject(project, chooseLocation(frame, project, operations));
    if (choice?.location && (await saveFileAlone(frame, project, storageProvider, choice.location)))
      return undefined;
    await waitForSave(frame);
    if (!choice) return undefined;
    if (store.getState().currentProject !== project) {
      store.update({
        snackMessage: { message: msg('No copy was saved: the project was closed meanwhile.') },
      });
      return undefined;
    }
    if (isBlockedByDialog(frame)) return undefined;
    // Another project may be open by the time that the save begins.
    const former: ProjectPlace = {
      storageProvider: getServices().variant.getStorageProvider(),
      fileMetadata: store.getState().currentFileMetadata,
    };
    const save = async () => {
      const copy = await saveCopy(frame, project, former, storageProvider, choice);
      if (!copy?.hasNewFiles || !operations.onSaveProject) return copy?.fileMetadata;
      const place = { storageProvider, fileMetadata: copy.fileMetadata };
      const options = { questions: getServices().dialogs, skipNewVersionWarning: false };
      return (await writeProject(frame, project, place, options)) ?? copy.fileMetadata;
    };
    // A provider that can't open projects only gives a copy away: meanwhile, this one is still saved automatically.
    return await (operations.onOpen
      ? whileSaving(frame, project, save, true)
      : whileUsingProject(project, save()));
  } catch (error) {
    store.update({ snackMessage: null });
    const message =
      operations.getWriteErrorMessage?.(error as Error) ??
      msg('An error occurred when saving the project. Please try again later.');
    console.error('Failed to save the project elsewhere:', error);
    showErrorBox({ message: i18n._(message), errorId: 'project-save-as-error' });
    return undefined;
  }
}

/**
 * For each project that is being saved elsewhere: takes back in a copy of it what that has changed so far, such as the
 * files of resources, which only the new place has.
 */
const restorersOfCopies = new WeakMap<Project, (copy: Project) => void>();

async function withFormerContent<Result>(
  project: Project,
  use: (former: Project) => Promise<Result>,
): Promise<Result> {
  const restore = restorersOfCopies.get(project);
  if (!restore) return use(project);
  const element = new vn.SerializerElement();
  project.serializeTo(element);
  const former = unserializeProject(element);
  element.delete();
  try {
    restore(former);
    return await use(former);
  } finally {
    former.delete();
  }
}

/** In milliseconds: most saves take less. */
const usualSaveTime = 5000;

/**
 * While a save runs to a disk that doesn't answer, the project can't be saved as a whole elsewhere: the files of its
 * resources can't be read, either. The user may save its own file then. The running save goes on, since it may only be
 * slow. Returns whether the file was saved.
 */
async function saveFileAlone(
  frame: Frame,
  project: Project,
  storageProvider: StorageProvider,
  location: SaveAsLocation,
): Promise<boolean> {
  const { store, getServices } = frame;
  const { variant, dialogs, preferences } = getServices();
  const { internalName: storageProviderName } = storageProvider;
  const { onSaveFileAlone } = variant.getStorageProviderOperations(storageProvider);
  const canBeSaved = () => {
    const { isSavingProject, currentProject, currentFileMetadata } = store.getState();
    const isElsewhere = location.fileIdentifier !== currentFileMetadata?.fileIdentifier;
    return isSavingProject && currentProject === project && isElsewhere;
  };
  await Promise.race([waitForSave(frame), delay(usualSaveTime)]);
  if (!onSaveFileAlone || !canBeSaved()) return false;
  const isWanted = await dialogs.showConfirmation({
    title: msg('The project is still being saved'),
    message: msg(
      'Its disk may be slow, or no longer answer. To be safe, you can save the project file alone to the new place now. Pictures and sounds stay where they are.',
    ),
    confirmButtonLabel: msg('Save the file alone'),
    dismissButtonLabel: msg('Wait'),
  });
  if (!isWanted || !canBeSaved() || isBlockedByDialog(frame)) return false;
  const saving = withFormerContent(project, (former) => onSaveFileAlone(former, location));
  const fileMetadata = await whileUsingProject(project, saving);
  trustCopy(frame, store.getState().currentFileMetadata, fileMetadata);
  insertRecentProjectFile(preferences, { fileMetadata, storageProviderName });
  await dialogs.showAlert({
    title: msg('The project file was saved'),
    message: msg(
      'It has all your changes, but no pictures and sounds: put it into the folder of the project once that disk answers again. To go on in the new file until then, close this window without saving.',
    ),
  });
  return true;
}

interface ChosenLocation {
  /** Null where the provider needs none. */
  location: SaveAsLocation | null;
  isNewGame: boolean;
}

/** Null when the user cancels, or the place is no good. */
async function chooseLocation(
  { store, getServices }: Frame,
  project: Project,
  { onChooseSaveProjectAsLocation, canFileMetadataBeSafelySavedAs }: StorageProviderOperations,
): Promise<ChosenLocation | null> {
  if (!onChooseSaveProjectAsLocation) return { location: null, isNewGame: false };
  const { variant, dialogs } = getServices();
  const { currentFileMetadata: fileMetadata } = store.getState();
  const { saveAsLocation: location, saveAsOptions } = await onChooseSaveProjectAsLocation({
    project,
    fileMetadata,
    displayOptionToGenerateNewProjectUuid:
      !!fileMetadata?.gameId && variant.getStorageProvider().internalName !== urlStorageProviderName,
  });
  if (!location) return null;
  const { fileIdentifier } = location;
  const isSafe =
    !fileIdentifier || (await canFileMetadataBeSafelySavedAs?.({ fileIdentifier }, dialogs)) !== false;
  return isSafe ? { location, isNewGame: !!saveAsOptions?.generateNewProjectUuid } : null;
}

/** Remembers what transfers do to the files of resources, to take it back. What the user has changed since stays. */
function rememberMoves() {
  const movedFiles = new Map<Resource, { original: string; file: string }>();
  return {
    async during(transfer: () => Promise<void>): Promise<void> {
      const stopFollowing = subscribeToMovedFiles((resource, formerFile, file) => {
        const earlier = movedFiles.get(resource);
        // Some are moved in several steps.
        const original = earlier?.file === formerFile ? earlier.original : formerFile;
        movedFiles.set(resource, { original, file });
      });
      await transfer().finally(stopFollowing);
    },
    takeBack() {
      for (const [resource, { original, file }] of movedFiles) replaceResourceFile(resource, file, original);
    },
    takeBackIn(copy: Project) {
      for (const [resource, { original, file }] of movedFiles) {
        const copied = resource.isAlive && copy.getResourcesManager().getResource(resource.getName());
        if (copied && copied.getFile() === file) copied.setFile(original);
      }
    },
    repeat() {
      for (const [resource, { original, file }] of movedFiles) replaceResourceFile(resource, original, file);
    },
  };
}

/** Remembers what a new location changes in the project, to roll it back. What the user has changed since stays. */
function rememberIdentity(project: Project) {
  const name = project.getName();
  const uuid = project.getProjectUuid();
  const savesOwner = project.getSavesOwner();
  const game = getProjectGame(project);
  let newName = name;
  return {
    rename(chosenName: string) {
      newName = chosenName;
      project.setName(newName);
    },
    /** Also in a copy of the project. */
    restoreIn(changed: Project) {
      if (changed.getName() === newName) changed.setName(name);
      changed.setProjectUuid(uuid);
      changed.setSavesOwner(savesOwner);
      if (game.gameId || game.apiUrl) setProjectGame(changed, game);
    },
  };
}

interface SavedCopy {
  fileMetadata: FileMetadata;
  /** Files came while the copy was written. */
  hasNewFiles: boolean;
}

async function saveCopy(
  frame: Frame,
  project: Project,
  { storageProvider: oldStorageProvider, fileMetadata: oldFileMetadata }: ProjectPlace,
  newStorageProvider: StorageProvider,
  { location, isNewGame }: ChosenLocation,
): Promise<SavedCopy | undefined> {
  const { store, getServices } = frame;
  const { variant, dialogs, authenticatedUser, unsavedChanges, ...services } = getServices();
  const oldStorageProviderOperations = variant.getStorageProviderOperations(oldStorageProvider);
  const newOperations = variant.getStorageProviderOperations(newStorageProvider);
  const changesCount = unsavedChanges.getChangesCount();
  const identity = rememberIdentity(project);
  const moves = rememberMoves();
  const fetches = rememberMoves();
  const restore = () => {
    fetches.takeBack();
    moves.takeBack();
    identity.restoreIn(project);
  };
  restorersOfCopies.set(project, (copy) => {
    fetches.takeBackIn(copy);
    moves.takeBackIn(copy);
    identity.restoreIn(copy);
  });
  let hasNewFiles = () => false;
  const knownResources = new Set<Resource>();
  /** The user may give a resource another file after the former one was moved. */
  let areFilesReplaced = false;
  const stopFollowing = subscribeToEdits(({ target }) => {
    if (target.kind === 'resources' && target.place.project === project)
      areFilesReplaced ||= target.resourceNames !== undefined;
  });
  try {
    const sourceGameId = project.getProjectUuid();
    if (isNewGame) becomeNewGame(project);
    if (location?.name) identity.rename(location.name);

    const { wasSaved, fileMetadata } = await newOperations.onSaveProjectAs!(project, location, {
      onStartSaving: () => showSaving(frame),
      async onMoveResources({ newFileMetadata }) {
        const transfer = { project, authenticatedUser, newFileMetadata, newStorageProvider };
        // Some may be added or replaced while others are on their way.
        const findMoreFiles = async () => {
          // What arrives in the former place later would be missing here.
          await waitForResourceFiles(project);
          const { size } = knownResources;
          for (const resource of getAllResources(project.getResourcesManager())) knownResources.add(resource);
          const hasMore = knownResources.size > size || areFilesReplaced;
          areFilesReplaced = false;
          return hasMore;
        };
        while (await findMoreFiles()) {
          // They are in the new place already, but would be looked for in the former one.
          fetches.takeBack();
          do {
            // Whoever can open the project there gets its files.
            if (newStorageProvider.internalName === cloudStorageProviderName)
              await confirmOutsideFiles(project, dialogs.showConfirmation);
            if (oldFileMetadata)
              await moves.during(() =>
                services.ensureResourcesAreMoved({
                  ...transfer,
                  newStorageProviderOperations: newOperations,
                  oldFileMetadata,
                  oldStorageProvider,
                  oldStorageProviderOperations,
                }),
              );
          } while (await findMoreFiles());
          fetches.repeat();
          await fetches.during(() =>
            services.ensureResourcesAreFetched({
              project,
              authenticatedUser,
              fileMetadata: newFileMetadata,
              storageProvider: newStorageProvider,
              storageProviderOperations: newOperations,
            }),
          );
        }
        hasNewFiles = noteFilesToStore(project, newStorageProvider);
      },
    });
    if (!wasSaved) {
      // A provider that can't open projects only exports a copy: the project is still unsaved.
      const message = newOperations.onOpen && msg('An error occurred. Please try again.');
      store.update({ snackMessage: message ? { message } : null });
      restore();
      return undefined;
    }
    trustCopy(frame, oldFileMetadata, fileMetadata);
    // The files of the resources are somewhere else now.
    ResourcesLoader.burstAllUrlsCache();
    finishSave(frame, { project, fileMetadata, storageProvider: newStorageProvider, changesCount });
    if (oldFileMetadata)
      oldStorageProviderOperations
        .onSavedElsewhere?.(oldFileMetadata)
        .catch((error) => console.error('Unable to remove a useless autosave:', error));
    if (isNewGame) setUpGame(frame, project, sourceGameId);
    return fileMetadata ? { fileMetadata, hasNewFiles: hasNewFiles() } : undefined;
  } catch (error) {
    restore();
    throw error;
  } finally {
    stopFollowing();
    restorersOfCopies.delete(project);
  }
}
