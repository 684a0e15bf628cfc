import type { Project } from '@core/library';
import { serializeChanges } from '@editor/project/serialization/serializeChanges';
import { serializeInSlices } from '@editor/project/serialization/serializeInSlices';
import { keepNewFiles, saveWithNewFiles } from '@editor/resources/unsavedFiles';
import { askForCopyName } from '@editor/storage/askForCopyName';
import type {
  FileMetadata,
  StorageProvider,
  StorageProviderOperations,
  StorageQuestions,
} from '@editor/storage/StorageProvider';
import { isPathInsideFolder } from '@foundation/files/isPathInsideFolder';
import { readJSONFile } from '@foundation/files/readJSONFile';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { EditorWindow } from '@foundation/window/EditorWindow';
import {
  getKnownDigest,
  getKnownPartialFiles,
  haveDigest,
  noteFiles,
  rememberDigest,
  rememberFiles,
  wereFilesChangedElsewhere,
} from './filesOnDisk';
import { writeLocalProject } from './LocalProjectWriter';
import { findPartialFiles, readLocalProject } from './readLocalProject';
import { writeAndVerifyFiles } from './writeAndVerifyFiles';

type Operations = StorageProviderOperations;
type SaveAsChoice = Awaited<ReturnType<NonNullable<Operations['onChooseSaveProjectAsLocation']>>>;

const projectFilter = { name: `${ProductConfig.productName} project`, extensions: ['json'] };
const autoSaveEnding = '.autosave';
const getAutoSavePath = ({ fileIdentifier }: FileMetadata): string => fileIdentifier + autoSaveEnding;

/** What an autosave holds beside the project. */
interface AutoSave {
  /** The digest of the project's files that these changes were made to. Missing in autosaves of earlier editors. */
  changedVersion?: string | null;
}

/** In milliseconds: an autosave counts as newer from then on. */
const autoSaveMargin = 5000;

const getNewMetadata = (project: Project, fileMetadata: FileMetadata): FileMetadata => ({
  ...fileMetadata,
  name: project.getName(),
  gameId: project.getProjectUuid(),
  lastModifiedDate: Date.now(),
});

async function writeProject(
  project: Project,
  filePath: string,
  options: { useBackgroundSerializer?: boolean; canonicalEventSerialization?: boolean } = {},
): Promise<void> {
  const partialFiles = getKnownPartialFiles(filePath);
  await rememberFiles(filePath, await writeLocalProject({ project, filePath, partialFiles, ...options }));
}

/** A save may have been cut short. When nobody can be asked, files that changed since stay as they are. */
async function finishInterruptedSave(
  projectFile: string,
  showConfirmation?: StorageQuestions['showConfirmation'],
): Promise<void> {
  const fs = optionalRequire('fs')!.promises;
  const newerFiles = await fs.finishReplacing(projectFile);
  if (newerFiles.length === 0 || !showConfirmation) return;
  const shouldReplace = await showConfirmation({
    level: 'warning',
    title: msg('A save of this project was not finished'),
    message: msg(
      'These files were changed after the save was interrupted. If you finish it now, those changes are lost.\n\n{files}',
      { files: newerFiles.map((name) => `- ${escapeMarkdown(name)}`).join('\n') },
    ),
    confirmButtonLabel: msg('Finish the save'),
    dismissButtonLabel: msg('Keep the newer files'),
    makeDismissButtonPrimary: true,
  });
  await fs.finishReplacing(projectFile, shouldReplace ? 'replace' : 'keep');
}

/**
 * The next save goes to the project's own files. Another program may have changed them before the autosave was written:
 * the window that did so would have asked before replacing that.
 */
async function noteFilesOfAutoSave(projectFile: string, { changedVersion }: AutoSave): Promise<() => void> {
  const partialFiles = await findPartialFiles(projectFile);
  return changedVersion === undefined
    ? noteFiles(projectFile, partialFiles)
    : () => rememberDigest(projectFile, partialFiles, changedVersion);
}

const onOpen: Operations['onOpen'] = async ({ fileIdentifier }, _onProgress, showConfirmation) => {
  await finishInterruptedSave(fileIdentifier, showConfirmation);
  const { content, partialFiles } = await readLocalProject(fileIdentifier);
  const onOpened = fileIdentifier.endsWith(autoSaveEnding)
    ? await noteFilesOfAutoSave(fileIdentifier.slice(0, -autoSaveEnding.length), content)
    : await noteFiles(fileIdentifier, partialFiles);
  const { modified } = await optionalRequire('fs')!.promises.stat(fileIdentifier);
  return { content, lastModifiedDate: modified, onOpened };
};

async function onOpenWithPicker(): Promise<FileMetadata | null> {
  const [fileIdentifier] = await optionalRequire('dialog')!.promises.showOpenDialog({
    title: t('Open a project'),
    message: t(
      'If you want to open a project made with an old version (4) of the engine, be sure to save it as a .json file',
    ),
    filters: [projectFilter],
    properties: ['openFile'],
  });
  return fileIdentifier ? { fileIdentifier } : null;
}

/** The folder of the app is replaced when it is updated. */
async function isSafeFromUpdates(
  { fileIdentifier }: FileMetadata,
  { showAlert }: Pick<StorageQuestions, 'showAlert'>,
): Promise<boolean> {
  const applicationFolder = optionalRequire('path')!.dirname(optionalRequire('info')!.executablePath);
  if (!isPathInsideFolder(applicationFolder, fileIdentifier)) return true;
  await showAlert({
    title: msg('Choose another location'),
    message: msg(
      "Your project is saved in the same folder as the application. This folder will be deleted when the application is updated. Please choose another location if you don't want to lose your project.",
    ),
  });
  return false;
}

const wasChanged = {
  title: msg('The project was changed by another program'),
  message: msg(
    'Its files on disk are no longer those that you opened or saved here. When you save now, what was changed there is lost. To keep both, cancel, and save your project under another name.',
  ),
};
const wasMoved = {
  title: msg('The project is no longer in its folder'),
  message: msg(
    'Its file was moved, renamed or deleted. When you save now, it is written there again, but its pictures and sounds may be missing. If you moved the folder, cancel, move it back, and save again.',
  ),
};

async function mayReplaceChangedFiles(
  { fileIdentifier }: FileMetadata,
  { showConfirmation }: StorageQuestions,
): Promise<boolean> {
  if (!(await wereFilesChangedElsewhere(fileIdentifier))) return true;
  const isThere = await optionalRequire('fs')!.promises.exists(fileIdentifier);
  return showConfirmation({
    level: 'warning',
    ...(isThere ? wasChanged : wasMoved),
    confirmButtonLabel: msg('Save anyway'),
    makeDismissButtonPrimary: true,
  });
}

const onSaveProject: Operations['onSaveProject'] = async (project, fileMetadata, options, questions) => {
  const { fileIdentifier } = fileMetadata;
  if (!fileIdentifier) throw new Error('Unable to find file path before saving.');
  await isSafeFromUpdates(fileMetadata, questions);
  if (!(await mayReplaceChangedFiles(fileMetadata, questions))) return { wasSaved: false, fileMetadata };
  const newFileMetadata = getNewMetadata(project, fileMetadata);
  await saveWithNewFiles(project, () => writeProject(project, fileIdentifier, options));
  return { wasSaved: true, fileMetadata: newFileMetadata };
};

const onSaveProjectAs: Operations['onSaveProjectAs'] = async (
  project,
  saveAsLocation,
  { mustBeFree, onStartSaving, onMoveResources },
) => {
  if (!saveAsLocation) throw new Error('A location was not chosen before saving as.');
  const { fileIdentifier } = saveAsLocation;
  if (!fileIdentifier) throw new Error('A file path was not chosen before saving as.');
  onStartSaving();
  const fs = optionalRequire('fs')!.promises;
  if (mustBeFree && (await fs.exists(fileIdentifier)))
    throw Object.assign(new Error(`There is a project already: ${fileIdentifier}`), { code: placeIsTaken });
  // Checked before the resource files are copied there.
  await fs.assertReplaceable(fileIdentifier);
  const newFileMetadata = getNewMetadata(project, { fileIdentifier });
  await onMoveResources({ newFileMetadata });
  await writeProject(project, fileIdentifier);
  project.setProjectFile(fileIdentifier);
  return { wasSaved: true, fileMetadata: newFileMetadata };
};

/** Also for projects that are saved as several files. */
const writeOneFile = (path: string, content: Uint8Array | Blob): Promise<void> =>
  writeAndVerifyFiles(path, { files: [{ path, content }], removed: [] });

const onSaveFileAlone: Operations['onSaveFileAlone'] = async (project, { fileIdentifier }) => {
  if (!fileIdentifier) throw new Error('A file path was not chosen before saving as.');
  keepNewFiles(project);
  await writeOneFile(fileIdentifier, await serializeInSlices(project));
  return getNewMetadata(project, { fileIdentifier });
};

/** Puts the members before those of the project. */
const addMembers = (json: Blob, members: AutoSave): Blob =>
  new Blob([`${JSON.stringify(members).slice(0, -1)},`, json.slice(1)]);

/** By path: when this process last wrote it. Another one may have replaced it since. */
const ownAutoSaves = new Map<string, number | null>();

const isOwnAutoSave = async (fileMetadata: FileMetadata): Promise<boolean> =>
  (await getAutoSaveCreationDate(fileMetadata, false)) === ownAutoSaves.get(getAutoSavePath(fileMetadata));

/** A command has no user who could have chosen between the project and a newer autosave: the next window asks. */
const isAutoSaveUndecided = async (fileMetadata: FileMetadata): Promise<boolean> =>
  EditorWindow.isRunningCommandFromCli() &&
  (await getAutoSaveCreationDate(fileMetadata, true)) !== null &&
  !(await isOwnAutoSave(fileMetadata));

async function onAutoSaveProject(project: Project, fileMetadata: FileMetadata): Promise<void> {
  const path = getAutoSavePath(fileMetadata);
  try {
    const { dirname } = optionalRequire('path')!;
    // Whoever has moved it would find nothing but the autosave there.
    if (!(await optionalRequire('fs')!.promises.exists(dirname(path))))
      throw new Error('The folder of the project is gone.');
    if (await isAutoSaveUndecided(fileMetadata))
      throw new Error('It has changes that were made before, and that are nowhere else.');
    const json = await serializeChanges(project);
    const changedVersion = await getKnownDigest(fileMetadata.fileIdentifier);
    await writeOneFile(path, changedVersion === undefined ? json : addMembers(json, { changedVersion }));
    ownAutoSaves.set(path, await getAutoSaveCreationDate(fileMetadata, false));
  } catch (error) {
    console.error(`Unable to write ${path}:`, error);
    throw error;
  }
}

async function getAutoSaveCreationDate(
  fileMetadata: FileMetadata,
  onlyIfNewer: boolean,
): Promise<number | null> {
  const fs = optionalRequire('fs')!;
  const autoSave = await fs.promises.stat(getAutoSavePath(fileMetadata)).catch(() => null);
  if (!autoSave) return null;
  if (!onlyIfNewer) return autoSave.modified;
  try {
    // A save that was cut short is newer than the autosaves before it.
    await fs.promises.finishReplacing(fileMetadata.fileIdentifier);
    const project = await fs.promises.stat(fileMetadata.fileIdentifier);
    return autoSave.modified > project.modified + autoSaveMargin ? autoSave.modified : null;
  } catch (error) {
    console.error('Unable to compare *.autosave to project', error);
    return null;
  }
}

async function isAutoSaveMissingOtherSaves(fileMetadata: FileMetadata): Promise<boolean> {
  const { fileIdentifier } = fileMetadata;
  const { changedVersion } = (await readJSONFile(getAutoSavePath(fileMetadata))) as AutoSave;
  return (
    changedVersion !== undefined &&
    !(await haveDigest(fileIdentifier, await findPartialFiles(fileIdentifier), changedVersion))
  );
}

const placeIsTaken = 'PROJECT_EXISTS';
const diskIsFull = msg(
  'There is not enough space left on the disk. Free some space and save again, or save the project to another disk. What you saved before is still there.',
);
const writingIsForbidden = msg(
  'You are not allowed to write to this folder or its files. Change that and save again, or save the project to another folder. What you saved before is still there.',
);

/** What is wrong with the location, and what to do about it, by error code. */
const writeErrorMessages: Record<string, MessageDescriptor> = {
  ENOSPC: diskIsFull,
  EDQUOT: diskIsFull,
  EACCES: writingIsForbidden,
  EPERM: writingIsForbidden,
  EROFS: writingIsForbidden,
  [placeIsTaken]: msg(
    'There is already a project with this name in this folder. Choose another name, or another folder.',
  ),
};

const getWriteErrorMessage = ({ code = '' }: Error & { code?: string }): MessageDescriptor =>
  writeErrorMessages[code] ??
  msg('An error occurred when saving the project. Please try again by choosing another location.');

export const createLocalFileOperations: StorageProvider['createOperations'] = ({
  setDialog,
  closeDialog,
}) => ({
  onOpenWithPicker,
  onOpen,
  onSaveProject,
  onSaveProjectAs,
  onSaveFileAlone,
  onAutoSaveProject,
  async onRemoveAutoSave(fileMetadata) {
    if (await isOwnAutoSave(fileMetadata))
      await optionalRequire('fs')!.promises.remove(getAutoSavePath(fileMetadata));
  },
  getAutoSaveCreationDate,
  isAutoSaveMissingOtherSaves,
  onGetAutoSave: async (fileMetadata) => ({
    ...fileMetadata,
    fileIdentifier: getAutoSavePath(fileMetadata),
  }),
  canFileMetadataBeSafelySavedAs: isSafeFromUpdates,
  getOpenErrorMessage: () =>
    msg(
      'Check that the file exists, that it is a game project made with this editor and that you have the authorization to open it.',
    ),
  getWriteErrorMessage,

  async onChooseSaveProjectAsLocation(options): Promise<SaveAsChoice> {
    const { saveAsLocation, saveAsOptions } = await askForCopyName({ setDialog, closeDialog }, options, {
      mainActionLabel: msg('Continue'),
    });
    const name = saveAsLocation?.name;
    if (!name) return { saveAsLocation: null, saveAsOptions: null };

    const dialog = optionalRequire('dialog');
    const path = optionalRequire('path');
    if (!dialog || !path) throw new Error('Unsupported');
    const currentFile = options.fileMetadata?.fileIdentifier ?? '';
    const fileIdentifier = await dialog.promises.showSaveDialog({
      // A project in the cloud has an id in place of a path.
      defaultPath: path.isAbsolute(currentFile)
        ? path.join(path.dirname(currentFile), `${name.replace(/[<>:"/\\|?*]/g, '_')}.json`)
        : '',
      filters: [projectFilter],
    });
    return fileIdentifier
      ? { saveAsLocation: { name, fileIdentifier }, saveAsOptions }
      : { saveAsLocation: null, saveAsOptions: null };
  },
});
