/*
 * Connects the editor's storage interface to the modules that open and save cloud projects. Each
 * operation first loads the module it needs, then passes on its arguments together with the user
 * that the operations were created for. Reading a project or the facts about its autosave goes
 * through the opening module; saving, copying, and keeping or dropping local changes go through
 * the saving one. Errors from either module reject the operation's promise.
 */
import { msg } from '@foundation/i18n';
import { positionalArgumentsKey } from '@foundation/window/EditorWindow';
import { CloudIcon } from '@ui/icons/icons';
import { askForCopyName } from '../askForCopyName';
import type { StorageProvider } from '../StorageProvider';
import { cloudStorageProviderName } from '../storageProviderNames';
import { getCloudWriteErrorMessage } from './cloudErrors';
import { getCloudResourceActions } from './getCloudResourceActions';

/**
 * Arguments that start like this are web addresses, which aren't taken for the identifier of a
 * cloud project.
 */
const urlStart = /^(http|https|ftp):\/\/|^(blob|data):/;

/** What works with the service is only loaded when somebody opens or saves a project there. */
const loadOpening = () => import('./openCloudProject');
/**
 * Can be called for every operation: the module is loaded once, and later imports get the same
 * instance.
 */
const loadSaving = () => import('./saveCloudProject');

/** Projects in the cloud, which keeps every save as a version. */
export const CloudStorageProvider: StorageProvider = {
  internalName: cloudStorageProviderName,
  name: msg('Varnoth Cloud'),
  renderIcon: ({ size }) => <CloudIcon fontSize={size} />,
  // Its projects are listed on the home page.
  hiddenInOpenDialog: true,
  needUserAuthentication: true,
  getFileMetadataFromAppArguments(appArguments) {
    // A missing or empty argument gives null, so the editor starts without a cloud project.
    const [fileIdentifier] = appArguments[positionalArgumentsKey] ?? [];
    return fileIdentifier && !urlStart.test(fileIdentifier) ? { fileIdentifier } : null;
  },
  getProjectLocation: ({ projectName }) => ({ name: projectName }),
  renderNewProjectSaveAsLocationChooser: () => null,

  createOperations: ({ setDialog, closeDialog, authenticatedUser: user }) => ({
    async onOpen(file, onProgress) {
      // Changes are kept on this computer, also when the connection is lost before the first save.
      loadSaving().catch((error) => console.warn('Unable to preload what saves cloud projects:', error));
      // The preload above isn't awaited, so opening doesn't wait for it, and its failure ends in a
      // warning.
      return (await loadOpening()).openCloudProject(user, file, onProgress);
    },
    onEnsureCanAccessResources: async (_project, file) => (await loadOpening()).ensureCanAccess(user, file),
    onSaveProject: async (...save) => (await loadSaving()).saveCloudProject(user, ...save),
    async onChooseSaveProjectAsLocation(options) {
      // The limit on the name's length comes from the saving module, so the dialog only appears
      // once that has loaded.
      const { cloudProjectNameMaxLength: nameMaxLength } = await loadSaving();
      return askForCopyName({ setDialog, closeDialog }, options, { nameMaxLength });
    },
    onSaveProjectAs: async (...copy) => (await loadSaving()).saveAsCloudProject(user, ...copy),

    async onAutoSaveProject(project, file) {
      // The saving module reports failure as a false result. It is turned into an error here, as
      // the caller would otherwise take the changes for kept.
      const isKept = await (await loadSaving()).autoSaveCloudProject(user, project, file);
      if (!isKept) throw new Error('The changes of the cloud project could not be kept on this computer.');
    },
    // Does the same as `onSavedElsewhere` below: in both cases the changes kept for this user and
    // file are dropped.
    onRemoveAutoSave: async (file) => (await loadSaving()).forgetOwnAutosave(user, file),
    getAutoSaveCreationDate: async (file) => (await loadOpening()).getAutoSaveCreationDate(user, file),
    isAutoSaveMissingOtherSaves: async (file) =>
      (await loadOpening()).isAutoSaveMissingOtherSaves(user, file),
    onGetAutoSave: async (file) => (await loadOpening()).getAutosaveMetadata(file),
    onSavedElsewhere: async (file) => (await loadSaving()).forgetOwnAutosave(user, file),

    // Gives the same message whatever the error was, while write errors get theirs from
    // `getCloudWriteErrorMessage`.
    getOpenErrorMessage: () =>
      msg(
        'An error occurred when opening the project. Check that your internet connection is working and that your browser allows the use of cookies.',
      ),
    getWriteErrorMessage: getCloudWriteErrorMessage,
  }),
  // Returns the function itself without calling it, and makes no use of the user that the host
  // offers.
  createResourceOperations: () => getCloudResourceActions,
};
