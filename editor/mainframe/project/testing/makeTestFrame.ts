import type { Project } from '@core/library';
import { signedOutUser } from '@editor/account/AuthenticatedUserContext';
import { storagePreferences } from '@editor/storage/preferences';
import type {
  FileMetadata,
  StorageProvider,
  StorageProviderOperations,
} from '@editor/storage/StorageProvider';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { Store } from '@foundation/Store';
import type { MainFrameProps } from '../../MainFrameProps';
import { followProjectItems } from '../../projectItems/followProjectItems';
import { followProjectEdits, followResourceFiles } from '../../providers/followProjectEdits';
import type { Frame, FrameServices } from '../../state/Frame';
import { makeInitialState } from '../../state/MainFrameState';
import { type OpenProjectOptions, openWithStorageProvider } from '../openProject';

/**
 * Each call of `createOperations` gives the same object, so a mock passed in by a test sees the
 * calls from everywhere.
 */
export const makeProvider = (
  internalName: string,
  operations: StorageProviderOperations,
): StorageProvider => ({ internalName, name: msg(internalName), createOperations: () => operations });

/** Opens a file of the first provider. */
export const openFile = (
  frame: Frame,
  fileMetadata: FileMetadata,
  options?: OpenProjectOptions,
): Promise<Project | undefined> =>
  openWithStorageProvider(frame, frame.getServices().variant.storageProviders[0]!, fileMetadata, options);

/**
 * The arrays are the very ones that the dialogs use, so a test can add answers or read titles at
 * any time. What is replaced rather than changed in place is read through functions.
 */
interface TestFrame {
  frame: Frame;
  getCurrentProviderName: () => string;
  /** The titles of the questions and messages, with the answers that the next ones get. */
  asked: string[];
  answers: unknown[];
  /** The messages under the titles. */
  messages: string[];
  /** Simulates an edit of the project. */
  edit: () => void;
  getRecentFiles: () => string[];
}

/** A main frame without a window: the first provider is the current one. */
export function makeTestFrame(storageProviders: StorageProvider[]): TestFrame {
  let current = storageProviders[0]!;
  let changesCount = 0;
  const preferences = new PreferencesStore();
  const asked: string[] = [];
  const answers: unknown[] = [];
  const messages: string[] = [];

  // All kinds of dialogs share one queue, and an alert takes an answer from it, too. With an empty
  // queue the answer is undefined, which code that checks for a yes takes as a refusal.
  const ask = async ({ title, message }: { title: MessageDescriptor; message: MessageDescriptor }) => {
    asked.push(i18n._(title));
    messages.push(i18n._(message));
    return answers.shift();
  };
  // The casts of partial objects hide the members that are left out: code that calls one of those
  // fails in the test, not in the type check.
  const services = {
    variant: {
      storageProviders,
      getStorageProvider: () => current,
      setStorageProvider(provider) {
        current = provider;
      },
      // The default is evaluated at each call, so it follows `setStorageProvider`.
      getStorageProviderOperations: (provider = current) =>
        provider.createOperations({ setDialog() {}, closeDialog() {}, authenticatedUser: signedOutUser }),
    } as Partial<MainFrameProps> as MainFrameProps,
    preferences,
    unsavedChanges: {
      // A getter, since a plain value would stay as it was when the frame was made.
      get hasUnsavedChanges() {
        return changesCount > 0;
      },
      // Listeners are never told of changes: tests have to read the count or the flag themselves.
      subscribe: () => () => {},
      triggerUnsavedChanges: () => void changesCount++,
      sealUnsavedChanges: () => {
        changesCount = 0;
      },
      // A save compares nothing by itself: it reads this count at its start and hands it on when
      // it finishes, so edits made in between can be told apart.
      getChangesCount: () => changesCount,
      getTimeOfFirstChangeSinceLastSave: () => null,
    },
    authenticatedUser: signedOutUser,
    extensions: {
      loadProjectEventsFunctionsExtensions: async () => {},
      reloadProjectEventsFunctionsExtensions() {},
      markCodeAsOutdated() {},
      updateCode: async () => {},
      ensureLoadFinished: async () => {},
      ensureLoadSucceeded: async () => {},
      reloadProjectEventsFunctionsExtensionMetadata() {},
      unloadProjectEventsFunctionsExtensions() {},
      unloadProjectEventsFunctionsExtension() {},
    } as Partial<FrameServices['extensions']> as FrameServices['extensions'],
    dialogs: {
      showAlert: ask,
      showConfirmation: ask,
      showDeleteConfirmation: ask,
      showYesNoCancel: ask,
    } as FrameServices['dialogs'],
    // No files are moved or fetched, so resources keep the names that they have.
    ensureResourcesAreMoved: async () => {},
    ensureResourcesAreFetched: async () => {},
  } satisfies FrameServices;

  // The services are one object for the life of the frame, so a test may keep what it got from
  // `getServices`.
  const frame = { store: new Store(makeInitialState()), getServices: () => services };
  followProjectEdits(frame);
  followResourceFiles(frame);
  followProjectItems(frame);

  return {
    frame,
    getCurrentProviderName: () => current.internalName,
    asked,
    answers,
    messages,
    // Only raises the count. The project itself isn't touched, and the followers hear nothing of
    // it.
    edit: () => void changesCount++,
    getRecentFiles: () =>
      preferences
        .get(storagePreferences.recentProjectFiles)
        .map(({ fileMetadata }) => fileMetadata.fileIdentifier),
  };
}
