import type { Project, Resource } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { becomeNewGame } from '@editor/platform/projectGame';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { whileUsingProject } from '@editor/project/projectUses';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { getAllResources } from '@editor/resources/getAllResources';
import { confirmOutsideFiles } from '@editor/resources/outsideFiles';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { settleNewFiles } from '@editor/resources/unsavedFiles';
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
import type { ProjectPlace } from './loadProject';
import { finishSave, isBlockedByDialog, showSaving, waitForSave, whileSaving } from './saveProject';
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
    // Another project may be open by the time that the save begins.
    const former: ProjectPlace = {
      storageProvider: getServices().variant.getStorageProvider(),
      fileMetadata: store.getState().currentFileMetadata,
    };
    const save = () => saveCopy(frame, project, former, storageProvider, choice);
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
  const fileMetadata = await whileUsingProject(project, onSaveFileAlone(project, location));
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

/** Brings the files of resources to the new place of a copy, which then names them there. */
async function bringFiles(
  { getServices }: Frame,
  copy: Project,
  { storageProvider: oldStorageProvider, fileMetadata: oldFileMetadata }: ProjectPlace,
  newStorageProvider: StorageProvider,
  newFileMetadata: FileMetadata,
): Promise<void> {
  const { variant, dialogs, authenticatedUser, ...services } = getServices();
  const newStorageProviderOperations = variant.getStorageProviderOperations(newStorageProvider);
  // Whoever can open the project there gets its files.
  if (newStorageProvider.internalName === cloudStorageProviderName)
    await confirmOutsideFiles(copy, dialogs.showConfirmation);
  if (oldFileMetadata)
    await services.ensureResourcesAreMoved({
      project: copy,
      authenticatedUser,
      newFileMetadata,
      newStorageProvider,
      newStorageProviderOperations,
      oldFileMetadata,
      oldStorageProvider,
      oldStorageProviderOperations: variant.getStorageProviderOperations(oldStorageProvider),
    });
  await services.ensureResourcesAreFetched({
    project: copy,
    authenticatedUser,
    fileMetadata: newFileMetadata,
    storageProvider: newStorageProvider,
    storageProviderOperations: newStorageProviderOperations,
  });
}

/**
 * Saves a copy of the project with all files in the new place. Only then does the open project take over the name, the
 * identity and the files of the copy, apart from what the user has changed meanwhile.
 */
async function saveCopy(
  frame: Frame,
  project: Project,
  former: ProjectPlace,
  storageProvider: StorageProvider,
  { location, isNewGame }: ChosenLocation,
): Promise<FileMetadata | undefined> {
  const { store, getServices } = frame;
  const { variant, unsavedChanges } = getServices();
  // What arrives in the former place later would be missing in the copy.
  await waitForResourceFiles(project);
  if (isBlockedByDialog(frame)) return undefined;
  const changesCount = unsavedChanges.getChangesCount();
  const [formerName, sourceGameId] = [project.getName(), project.getProjectUuid()];

  const copies: Project[] = [];
  /** By resource of the open project: what it had when it was copied, and the copy. */
  const copiedResources = new Map<Resource, { file: string; metadata: string; copy: Resource }>();
  const copyWith = (resources: readonly Resource[], data: JsonRecord): Project => {
    const copy = new vn.Project();
    copies.push(copy);
    copy.load(data);
    copy.setProjectFile(project.getProjectFile());
    for (const [index, resource] of resources.entries())
      copiedResources.set(resource, {
        file: resource.getFile(),
        metadata: resource.getMetadata(),
        copy: copy.getResourcesManager().resources[index]!,
      });
    return copy;
  };
  const findNewResources = () =>
    getAllResources(project.getResourcesManager()).filter(
      (resource) => copiedResources.get(resource)?.file !== resource.getFile(),
    );
  // A picture can be drawn again in the same file.
  const stopFollowing = subscribeToEdits(({ target }) => {
    if (target.kind !== 'resources' || target.place.project !== project) return;
    for (const resource of project.getResourcesManager().resources)
      if (target.resourceNames?.includes(resource.getName())) copiedResources.delete(resource);
  });

  try {
    const copy = copyWith(findNewResources(), project.save());
    if (isNewGame) becomeNewGame(copy);
    if (location?.name) copy.setName(location.name);
    const operations = variant.getStorageProviderOperations(storageProvider);
    const { wasSaved, fileMetadata } = await operations.onSaveProjectAs!(copy, location, {
      onStartSaving: () => showSaving(frame),
      onMoveResources: ({ newFileMetadata }) =>
        bringFiles(frame, copy, former, storageProvider, newFileMetadata),
    });
    if (!wasSaved) {
      // A provider that can't open projects only exports a copy: the project is still unsaved.
      const message = operations.onOpen && msg('An error occurred. Please try again.');
      store.update({ snackMessage: message ? { message } : null });
      return undefined;
    }
    // Those that were added or got another file meanwhile are still in the former place.
    for (let added = findNewResources(); fileMetadata && added.length > 0; added = findNewResources()) {
      const resources = added.map((resource) => resource.save());
      const others = copyWith(added, { resources: { resources } });
      await bringFiles(frame, others, former, storageProvider, fileMetadata);
    }

    for (const [resource, { file, metadata, copy }] of copiedResources)
      if (replaceResourceFile(resource, file, copy.getFile()) && resource.getMetadata() === metadata)
        resource.setMetadata(copy.getMetadata());
    if (project.getName() === formerName) project.setName(copy.getName());
    if (isNewGame) becomeNewGame(project);
    project.setProjectUuid(copy.getProjectUuid());
    project.setProjectFile(copy.getProjectFile());
    settleNewFiles(project);
    // The files of the resources are somewhere else now.
    ResourcesLoader.burstAllUrlsCache();
    trustCopy(frame, former.fileMetadata, fileMetadata);
    finishSave(frame, { project, fileMetadata, storageProvider, changesCount });
    if (former.fileMetadata)
      variant
        .getStorageProviderOperations(former.storageProvider)
        .onSavedElsewhere?.(former.fileMetadata)
        .catch((error) => console.error('Unable to remove a useless autosave:', error));
    if (isNewGame) setUpGame(frame, project, sourceGameId);
    return fileMetadata ?? undefined;
  } finally {
    stopFollowing();
    for (const copy of copies) copy.delete();
  }
}
