import type { Project } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { rememberGameVersion } from '@editor/ai/gameVersions';
import { insertRecentProjectFile } from '@editor/storage/preferences';
import type {
  FileMetadata,
  FileMetadataAndStorageProviderName,
  OpenedFile,
  StorageProvider,
  StorageProviderOperations,
} from '@editor/storage/StorageProvider';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { getEditorStateForProject, setEditorStateForProject } from '@editor/workbench/projectEditorState';
import { delay } from '@foundation/async/delay';
import { untilAborted } from '@foundation/async/untilAborted';
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { ProductConfig } from '@foundation/ProductConfig';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { getFailureText } from '@foundation/services/WebApiError';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { ConfirmOptions } from '@ui/dialogs/AlertDialogContext';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { persistEditorTabs } from '../navigation/persistedEditorTabs';
import type { Frame } from '../state/Frame';
import { openDialog } from '../state/openDialog';
import { framePreferences } from '../state/preferences';
import {
  isChangedSince,
  isWorkRunning,
  noteOpenWork,
  type OpenWork,
  saveBeforeLeaving,
  waitForRunningWork,
} from './closeProject';
import { loadFromSerializedProject } from './loadProject';
import { findNewerVersion, noteNewerVersion } from './newerVersion';
import { waitForSave } from './saveProject';
import { recognizeProject, trustCopy } from './trustedProjects';

export interface OpenProjectOptions {
  openingMessage?: MessageDescriptor;
  ignoreAutoSave?: boolean;
  doNotTrackAsProjectOpened?: boolean;
  /** An earlier save of a project in the cloud. Without it, the latest one is opened. */
  versionId?: string;
  /** What it was made from on this computer, and is trusted as: null for a new game. */
  copyOf?: FileMetadata | null;
  /** It is a copy that was just made of the open project, with the changes that this one had then. */
  copiedWork?: OpenWork;
  /** What was open when it was asked for, if that was a while ago. It doesn't open in place of anything else. */
  replacedProject?: Project | null;
  /** Asks what may be left for it: null when the user keeps the open project. */
  askToLeave?(frame: Frame): Promise<OpenWork | null> | OpenWork;
}

/** Throws once the user has cancelled. */
type ShowProgress = (loader: { message: MessageDescriptor | undefined; percent?: number }) => void;

const { productName } = ProductConfig;

/** In milliseconds: for hidden windows, which paint nothing. */
const longestTimeToPaint = 50;
/** In milliseconds: before a prompt. */
const timeToHideLoader = 200;
/** How long a project must have been open before it opens by itself. */
const secondsToProve = 5;

/** Recent files remember their provider by its name. */
function getStorageProviderByName(
  storageProviders: readonly StorageProvider[],
  storageProviderName: string,
): StorageProvider | undefined {
  const found = storageProviders.find(({ internalName }) => internalName === storageProviderName);
  if (!found)
    showErrorBox({
      message: t(
        'Unable to open the project because this provider is unknown: {storageProviderName}. Try to open the project again from another location.',
        { storageProviderName },
      ),
      errorId: 'unknown-storage-provider',
    });
  return found;
}

/** Opens, or creates, one project at a time. The second click of a double click does nothing. */
export async function whileOpening<Result>(
  { store }: Frame,
  open: () => Promise<Result>,
): Promise<Result | undefined> {
  if (store.getState().isOpeningProject) {
    store.update({ snackMessage: { message: msg('Another project is being opened.') } });
    return undefined;
  }
  store.update({ isOpeningProject: true });
  try {
    return await open();
  } finally {
    store.update({ isOpeningProject: false });
  }
}

/** Lets the page show the loader before the project loads, which blocks it. */
const untilPainted = (): Promise<void> =>
  Promise.race([
    delay(longestTimeToPaint),
    new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve))),
  ]);

/** Returns undefined when another project stays open. The user knows why. */
async function readAndOpen(
  frame: Frame,
  storageProvider: StorageProvider,
  { version: _, ...file }: FileMetadata,
  options: OpenProjectOptions,
): Promise<Project | undefined> {
  const { store, getServices } = frame;
  const { askToLeave, replacedProject, copiedWork } = options;
  const work = await (askToLeave?.(frame) ?? saveBeforeLeaving(frame, { copiedWork, replacedProject }));
  if (!work) return undefined;
  // What is remembered of a project names the version that was the latest then.
  const fileMetadata: FileMetadata = { ...file, ...(options.versionId && { version: options.versionId }) };
  const { variant, dialogs } = getServices();
  const operations = variant.getStorageProviderOperations(storageProvider);
  const cancellation = new AbortController();
  const { signal } = cancellation;
  const showProgress: ShowProgress = (loader) => {
    signal.throwIfAborted();
    store.update({ loader: { ...loader, onCancel: () => cancellation.abort() } });
  };
  showProgress({ message: options.openingMessage });
  try {
    const reading = readProject(frame, operations, fileMetadata, { ...options, showProgress });
    const [opened] = await Promise.all([untilAborted(reading, signal), untilPainted()]);
    store.update({ loader: { message: options.openingMessage } });
    const { content, version, lastModifiedDate = fileMetadata.lastModifiedDate } = opened;
    if (!isProjectFile(content)) return undefined;
    // As it is stored: a project without an id gets another one whenever it is opened.
    const properties = SafeExtractor.extractObjectProperty(content, 'properties');
    const gameId = SafeExtractor.extractStringProperty(properties, 'projectUuid') ?? undefined;
    const identifiedFile = { ...fileMetadata, gameId, ...(version && { version }) };
    const { preferences } = getServices();
    if (options.copyOf !== undefined) trustCopy(frame, options.copyOf, identifiedFile);
    const openGameId = store.getState().currentProject?.getProjectUuid();
    if (copiedWork && openGameId && gameId) {
      rememberGameVersion(preferences, openGameId, gameId);
      // The user goes on in the same tabs.
      persistEditorTabs(frame);
      setEditorStateForProject(preferences, gameId, { ...getEditorStateForProject(preferences, openGameId) });
    }
    await recognizeProject(preferences, identifiedFile);
    const newerVersion = await findNewerVersion(content);
    // The open project may have been saved to this very file after that was read.
    const isReopened = work.fileMetadata?.fileIdentifier === file.fileIdentifier;
    if (isReopened && (isWorkRunning(frame) || isChangedSince(frame, work))) {
      store.update({ loader: null });
      await waitForRunningWork(frame);
      return await readAndOpen(frame, storageProvider, file, options);
    }
    const element = new vn.SerializerElement(content as JsonRecord);
    const hadProjectOpened = preferences.get(framePreferences.hasProjectOpened);
    // If this project freezes the editor, the next start must not open it again.
    preferences.set(framePreferences.hasProjectOpened, false);
    try {
      const place = { storageProvider, fileMetadata: identifiedFile };
      const project = await loadFromSerializedProject(frame, element, place, work);
      if (!project) {
        preferences.set(framePreferences.hasProjectOpened, hadProjectOpened);
        return undefined;
      }
      opened.onOpened?.();
      if (newerVersion) noteNewerVersion(project, newerVersion);
      // The project's own file doesn't have it yet.
      if (opened.isAutoSave) getServices().unsavedChanges.triggerUnsavedChanges();
      // The next autosave replaces it, and the question may have been closed without a thought.
      if (opened.isAutoSaveDeclined)
        store.update({
          snackMessage: {
            message: msg(
              'The newer auto-saved version was not opened. To get it, open the project again before you change anything.',
            ),
          },
        });
      if (!options.doNotTrackAsProjectOpened)
        rememberAsOpened(frame, project, storageProvider, { ...fileMetadata, lastModifiedDate });
      if (fileMetadata.ownerId)
        store.update({
          snackMessage: {
            message: msg('This project belongs to somebody else. Save a copy to keep changes.'),
          },
        });
      return project;
    } catch (error) {
      preferences.set(framePreferences.hasProjectOpened, hadProjectOpened);
      throw error;
    } finally {
      element.delete();
    }
  } catch (error) {
    if (signal.aborted) return undefined;
    console.error('Failed to open the project:', error);
    store.update({ loader: null });
    if ((error as Error).name === 'CloudProjectReadingError' && !options.versionId) {
      openDialog(frame, { name: 'recover cloud project', fileMetadata });
      return undefined;
    }
    const advice =
      operations.getOpenErrorMessage?.(error as Error) ??
      msg('Ensure that you are connected to internet and that the URL used is correct, then try again.');
    await dialogs.showAlert(
      failureAlert(msg('Unable to open the project'), describeFailure(error, fileMetadata), advice),
    );
    return undefined;
  } finally {
    store.update({ loader: null });
  }
}

/** Which file it is, and where in it. Readers wrap the parser's error, which knows the line. */
function describeFailure(error: unknown, { fileIdentifier }: FileMetadata): string {
  if (!(error instanceof Error)) return String(error);
  const { name, message, cause } = error;
  if (name === 'DamagedDataError') return `${fileIdentifier}: ${message}`;
  return cause instanceof Error ? `${message} ${getFailureText(cause)}` : getFailureText(error);
}

/** Reopens the project at the next startup, once the editor has shown it for some seconds without freezing. */
async function reopenAtNextStart({ store, getServices }: Frame, project: Project): Promise<void> {
  // One long timer could end while the editor is still busy loading, before it has drawn anything.
  if (!EditorWindow.isHidden()) for (let second = 0; second < secondsToProve; second++) await delay(1000);
  if (store.getState().currentProject === project)
    getServices().preferences.set(framePreferences.hasProjectOpened, true);
}

/** Adds it to the recent projects. */
function rememberAsOpened(
  frame: Frame,
  project: Project,
  { internalName: storageProviderName }: StorageProvider,
  fileMetadata: FileMetadata,
): void {
  insertRecentProjectFile(frame.getServices().preferences, {
    fileMetadata: { ...fileMetadata, name: project.getName(), gameId: project.getProjectUuid() },
    storageProviderName,
  });
  if (storageProviderName === localFileStorageProviderName) void reopenAtNextStart(frame, project);
  const { lastModifiedDate } = fileMetadata;
  usageAnalytics.reportUsage('project-opened', {
    projectUuid: project.getProjectUuid(),
    storageProviderName,
    timeSinceLastModified: lastModifiedDate ? Date.now() - lastModifiedDate : null,
  });
}

/** Reads the project, or its autosave if that is newer or the file is damaged. */
async function readProject(
  frame: Frame,
  { onOpen, getAutoSaveCreationDate, isAutoSaveMissingOtherSaves, onGetAutoSave }: StorageProviderOperations,
  fileMetadata: FileMetadata,
  { ignoreAutoSave, openingMessage, showProgress }: OpenProjectOptions & { showProgress: ShowProgress },
): Promise<OpenedFile & { isAutoSave: boolean; isAutoSaveDeclined: boolean }> {
  const { store } = frame;
  let isAutoSaveDeclined = false;

  const ask = async (question: ConfirmOptions): Promise<boolean> => {
    // Nobody is asked about what was cancelled.
    showProgress({ message: openingMessage });
    store.update({ loader: null });
    await delay(timeToHideLoader);
    const answer = await frame.getServices().dialogs.showConfirmation(question);
    showProgress({ message: openingMessage });
    return answer;
  };

  const offerAutoSave = async (
    onlyIfNewer: boolean,
    makeQuestion: (date: string) => ConfirmOptions | Promise<ConfirmOptions>,
  ): Promise<FileMetadata | null> => {
    if (ignoreAutoSave || !getAutoSaveCreationDate || !onGetAutoSave) return null;
    const time = await getAutoSaveCreationDate(fileMetadata, onlyIfNewer);
    if (!time) return null;
    const isWanted = await ask(await makeQuestion(new Date(time).toLocaleString()));
    isAutoSaveDeclined = !isWanted;
    return isWanted ? onGetAutoSave(fileMetadata) : null;
  };

  const read = async (chosen: FileMetadata) => {
    const opened = await onOpen!(chosen, (percent, message) => showProgress({ percent, message }), ask);
    if (!opened.content)
      throw new Error('The project file content could not be read. It might be corrupted/malformed.');
    return { ...opened, isAutoSave: chosen !== fileMetadata, isAutoSaveDeclined };
  };

  const isMissingOtherSaves = async (): Promise<boolean> => {
    try {
      return (await isAutoSaveMissingOtherSaves?.(fileMetadata)) ?? false;
    } catch (error) {
      console.error('Unable to compare the autosave to the project:', error);
      return false;
    }
  };

  const newerAutoSave = await offerAutoSave(true, async (date) => ({
    confirmButtonLabel: msg('{productName} auto-save', { productName }),
    ...((await isMissingOtherSaves())
      ? {
          title: msg('The auto-saved version lacks changes'),
          message: msg(
            '{productName} automatically saved your changes on {date}. The project was also changed elsewhere: the auto-saved version does not have those changes, and saving it would replace them. Which version would you like to open?',
            { productName, date },
          ),
          dismissButtonLabel: msg('Saved project'),
        }
      : {
          title: msg('This project has an auto-saved version'),
          message: msg(
            '{productName} automatically saved a newer version of this project on {date}. This new version might differ from the one that you manually saved. Which version would you like to open?',
            { productName, date },
          ),
          dismissButtonLabel: msg('My manual save'),
        }),
  }));
  try {
    return await read(newerAutoSave ?? fileMetadata);
  } catch (error) {
    const autoSave = await offerAutoSave(false, (date) => ({
      title: msg('This project cannot be opened'),
      message: msg(
        'The project file appears to be corrupted, but an autosave file exists (backup made automatically by {productName} on {date}). Would you like to try to load it instead?',
        { productName, date },
      ),
      confirmButtonLabel: msg('Load autosave'),
    }));
    if (!autoSave) throw error;
    return read(autoSave);
  }
}

function isProjectFile(content: object): boolean {
  if ('vnVersion' in content) return true;
  const isExtension = 'eventsFunctions' in content;
  const explanation = isExtension
    ? t(
        'This file is an extension file for {productName}. You should instead import it, using the window to add a new extension to your project.',
        { productName },
      )
    : t(
        'This file is not recognized as a {productName} project. Be sure to open a file that was saved using {productName}.',
        { productName },
      );
  showErrorBox({
    message: `${t('Unable to open this file.')}\n${explanation}`,
    errorId: isExtension ? 'extension-opened-as-project-error' : 'malformed-project-error',
    doNotReport: true,
  });
  return false;
}

/**
 * Opens a project of a provider in place of the open one, after asking about its unsaved changes. Returns undefined when
 * that one stays open: the user has decided so, or was told why.
 */
export async function openWithStorageProvider(
  frame: Frame,
  storageProvider: StorageProvider,
  fileMetadata: FileMetadata,
  options: OpenProjectOptions = {},
): Promise<Project | undefined> {
  return whileOpening(frame, () => readAndOpen(frame, storageProvider, fileMetadata, options));
}

export async function openFromFileMetadataWithStorageProvider(
  frame: Frame,
  { fileMetadata, storageProviderName }: FileMetadataAndStorageProviderName,
  options?: OpenProjectOptions,
): Promise<Project | undefined> {
  const { storageProviders } = frame.getServices().variant;
  const storageProvider = getStorageProviderByName(storageProviders, storageProviderName);
  return storageProvider && openWithStorageProvider(frame, storageProvider, fileMetadata, options);
}

/** Lets the user choose a project. */
export async function chooseProject(frame: Frame): Promise<void> {
  const choices = frame
    .getServices()
    .variant.storageProviders.filter((provider) => !provider.hiddenInOpenDialog);
  if (choices.length === 1) await chooseProjectOf(frame, choices[0]!);
  else openDialog(frame, { name: 'open from storage provider' });
}

export async function chooseProjectOf(
  frame: Frame,
  storageProvider: StorageProvider,
): Promise<Project | undefined> {
  const { onOpenWithPicker } = frame.getServices().variant.getStorageProviderOperations(storageProvider);
  const fileMetadata = await onOpenWithPicker?.();
  return fileMetadata ? openWithStorageProvider(frame, storageProvider, fileMetadata) : undefined;
}

/** Opens the file of the open project again, in place of it, as it is stored. */
export async function reopenProject(frame: Frame, options: OpenProjectOptions): Promise<Project | undefined> {
  // What it writes would be missing in what is read.
  await waitForSave(frame);
  const { currentFileMetadata } = frame.store.getState();
  const storageProvider = frame.getServices().variant.getStorageProvider();
  return currentFileMetadata
    ? openWithStorageProvider(frame, storageProvider, currentFileMetadata, {
        ignoreAutoSave: true,
        ...options,
      })
    : undefined;
}

/** Reloads the project from its last save, discarding the changes since. Asks about those that come meanwhile. */
export function reloadProject(frame: Frame): Promise<Project | undefined> {
  const work = noteOpenWork(frame);
  return reopenProject(frame, {
    askToLeave: () => (isChangedSince(frame, work) ? saveBeforeLeaving(frame) : work),
  });
}
