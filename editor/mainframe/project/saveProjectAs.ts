import type { Project } from '@core/library';
import { becomeNewGame, getProjectGame, setProjectGame } from '@editor/platform/projectGame';
import { mapFor } from '@editor/project/mapFor';
import { confirmOutsideFiles } from '@editor/resources/outsideFiles';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import type { FileMetadata, SaveAsLocation, StorageProvider } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName, urlStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n, msg } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { saveUiSettingsOfEditorTabs } from '../navigation/closeTabsAfterAsking';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';
import { finishSave, isBlockedByDialog, showSaving, whileSaving } from './saveProject';
import { setUpGame } from './setUpGame';
import { trustCopy } from './trustedProjects';

export interface SaveProjectAsOptions {
  /** Defaults to the current one. */
  requestedStorageProvider?: StorageProvider;
  /** Where it goes, without asking the user. */
  forcedSavedAsLocation?: SaveAsLocation;
  /** Another project than the open one. */
  createdProject?: Project;
}

/** Lets the user choose where to save a copy, and continues with the copy. */
export async function saveProjectAs(frame: Frame): Promise<FileMetadata | undefined> {
  const { storageProviders } = frame.getServices().variant;
  const choices = storageProviders.filter(({ hiddenInSaveDialog }) => !hiddenInSaveDialog);
  if (choices.length === 1)
    return saveProjectAsWithStorageProvider(frame, { requestedStorageProvider: choices[0] });
  openDialog(frame, { name: 'save to storage provider' });
  return undefined;
}

export async function saveProjectAsWithStorageProvider(
  frame: Frame,
  options: SaveProjectAsOptions = {},
): Promise<FileMetadata | undefined> {
  const project = options.createdProject ?? frame.store.getState().currentProject;
  if (!project || (!options.createdProject && isBlockedByDialog(frame))) return undefined;
  saveUiSettingsOfEditorTabs(frame);
  return whileSaving(frame, project, () => saveCopy(frame, project, options));
}

/** Returns a function that rolls back everything a new location changes in the project, resource files included. */
function rememberIdentity(project: Project): () => void {
  const name = project.getName();
  const uuid = project.getProjectUuid();
  const game = getProjectGame(project);
  const resources = project.getResourcesManager();
  const files = mapFor(0, resources.count(), (index) => {
    const resource = resources.getResourceAt(index);
    return [resource, resource.getFile()] as const;
  });
  return () => {
    project.setName(name);
    project.setProjectUuid(uuid);
    if (game.gameId || game.apiUrl) setProjectGame(project, game);
    for (const [resource, file] of files) resource.setFile(file);
  };
}

async function saveCopy(
  frame: Frame,
  project: Project,
  { requestedStorageProvider, forcedSavedAsLocation }: SaveProjectAsOptions,
): Promise<FileMetadata | undefined> {
  const { store, getServices } = frame;
  const { variant, dialogs, authenticatedUser, unsavedChanges, ...services } = getServices();
  const oldFileMetadata = store.getState().currentFileMetadata;
  const oldStorageProvider = variant.getStorageProvider();
  const oldStorageProviderOperations = variant.getStorageProviderOperations();
  const newOperations = variant.getStorageProviderOperations(requestedStorageProvider);
  const newStorageProvider = requestedStorageProvider ?? oldStorageProvider;
  const changesCount = unsavedChanges.getChangesCount();
  const restoreProject = rememberIdentity(project);

  /** Roll back to the previous state and location. */
  const undo = (): undefined => {
    variant.getStorageProviderOperations(oldStorageProvider);
    restoreProject();
    return undefined;
  };

  const { onSaveProjectAs, onChooseSaveProjectAsLocation, canFileMetadataBeSafelySavedAs } = newOperations;
  if (!onSaveProjectAs) return undo();
  try {
    let saveAsLocation: SaveAsLocation | null = forcedSavedAsLocation ?? null;
    let generateNewProjectUuid = false;
    if (!saveAsLocation && onChooseSaveProjectAsLocation) {
      const choice = await onChooseSaveProjectAsLocation({
        project,
        fileMetadata: oldFileMetadata,
        displayOptionToGenerateNewProjectUuid:
          !!oldFileMetadata?.gameId && oldStorageProvider.internalName !== urlStorageProviderName,
      });
      if (!choice.saveAsLocation) return undo();
      saveAsLocation = choice.saveAsLocation;
      generateNewProjectUuid = !!choice.saveAsOptions?.generateNewProjectUuid;
    }
    const chosenFile = saveAsLocation?.fileIdentifier;
    if (chosenFile && canFileMetadataBeSafelySavedAs) {
      const isSafe = await canFileMetadataBeSafelySavedAs({ fileIdentifier: chosenFile }, dialogs);
      if (!isSafe) return undo();
    }
    const sourceGameId = project.getProjectUuid();
    if (generateNewProjectUuid) becomeNewGame(project);
    if (saveAsLocation?.name) project.setName(saveAsLocation.name);

    const { wasSaved, fileMetadata } = await onSaveProjectAs(project, saveAsLocation, {
      onStartSaving: () => showSaving(frame),
      async onMoveResources({ newFileMetadata }) {
        const transfer = { project, authenticatedUser, newFileMetadata, newStorageProvider };
        // Whoever can open the project there gets its files.
        if (newStorageProvider.internalName === cloudStorageProviderName)
          await confirmOutsideFiles(project, dialogs.showConfirmation);
        if (oldFileMetadata)
          await services.ensureResourcesAreMoved({
            ...transfer,
            newStorageProviderOperations: newOperations,
            oldFileMetadata,
            oldStorageProvider,
            oldStorageProviderOperations,
          });
        await services.ensureResourcesAreFetched({
          project,
          authenticatedUser,
          fileMetadata: newFileMetadata,
          storageProvider: newStorageProvider,
          storageProviderOperations: newOperations,
        });
      },
    });
    if (!wasSaved) {
      // A provider that can't open projects only exports a copy: the project is still unsaved.
      const message = newOperations.onOpen && msg('An error occurred. Please try again.');
      store.update({ snackMessage: message ? { message } : null });
      return undo();
    }
    trustCopy(frame, oldFileMetadata, fileMetadata);
    const storageProviderName = newStorageProvider.internalName;
    // The files of the resources are somewhere else now.
    ResourcesLoader.burstAllUrlsCache();
    finishSave(frame, { project, fileMetadata, storageProviderName, changesCount });
    if (oldFileMetadata)
      oldStorageProviderOperations
        .onSavedElsewhere?.(oldFileMetadata)
        .catch((error) => console.error('Unable to remove a useless autosave:', error));
    if (generateNewProjectUuid) setUpGame(frame, project, sourceGameId);
    return fileMetadata ?? undefined;
  } catch (error) {
    store.update({ snackMessage: null });
    const message =
      newOperations.getWriteErrorMessage?.(error as Error) ??
      msg('An error occurred when saving the project. Please try again later.');
    console.error('Failed to save the project elsewhere:', error);
    showErrorBox({ message: i18n._(message), errorId: 'project-save-as-error' });
    return undo();
  }
}
