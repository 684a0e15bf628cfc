import type { Project, Resource } from '@core/library';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { i18n, MessageDescriptor } from '@foundation/i18n';
import type { AppArguments } from '@foundation/window/EditorWindow';
import type { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import type { ReactNode } from 'react';
import type { FileMetadata, FileMetadataAndStorageProviderName } from './FileMetadata';

export type { FileMetadata, FileMetadataAndStorageProviderName };

/** Where a copy, or a new project, goes. */
export interface SaveAsLocation {
  /** The project takes this name. */
  name?: string;
  /** The path of the file, for projects on this computer. */
  fileIdentifier?: string;
}

export interface SaveAsOptions {
  /** The copy is a game of its own. */
  generateNewProjectUuid: boolean;
}

export interface SaveOptions {
  useBackgroundSerializer: boolean;
  skipNewVersionWarning: boolean;
  canonicalEventSerialization: boolean;
  previousVersion?: string;
  restoredFromVersionId?: string;
}

/** The questions that a provider may ask while it works. */
export type StorageQuestions = Pick<ReturnType<typeof useAlertDialogs>, 'showAlert' | 'showConfirmation'>;

export interface SaveResult {
  /** False when the user declined, or nothing was written. */
  wasSaved: boolean;
  fileMetadata: FileMetadata | null;
  /** Without a question, somebody's save was replaced that wasn't opened here. */
  hasReplacedNewerVersion?: boolean;
}

export interface OpenedFile {
  content: object;
  version?: string;
  lastModifiedDate?: number;
  /** Called once the project is open: from then on, saves ask before they replace anything newer than what was read. */
  onOpened?(): void;
}

/** The operations of a storage provider; unsupported ones are absent. All of them reject on failure. */
export interface StorageProviderOperations {
  /** Null when the user cancels. */
  onOpenWithPicker?(): Promise<FileMetadata | null>;
  /**
   * The version is the one that was read, or that the autosave was made from. The date is that of the file, which other
   * programs may have written.
   */
  onOpen?(
    fileMetadata: FileMetadata,
    /** From 0 to 100. */
    onProgress?: (percent: number, message: MessageDescriptor) => void,
    showConfirmation?: StorageQuestions['showConfirmation'],
  ): Promise<OpenedFile>;
  /** Lets the page read the project's resource files. */
  onEnsureCanAccessResources?(project: Project, fileMetadata: FileMetadata): Promise<void>;

  onSaveProject?(
    project: Project,
    fileMetadata: FileMetadata,
    options: SaveOptions,
    questions: StorageQuestions,
  ): Promise<SaveResult>;

  /** Both are null when the user cancels. */
  onChooseSaveProjectAsLocation?(options: {
    project: Project;
    /** Null for a project that was never saved. */
    fileMetadata: FileMetadata | null;
    displayOptionToGenerateNewProjectUuid: boolean;
  }): Promise<{ saveAsLocation: SaveAsLocation | null; saveAsOptions: SaveAsOptions | null }>;
  onSaveProjectAs?(
    /** Nobody edits it: a new project, or a copy of the open one. */
    project: Project,
    saveAsLocation: SaveAsLocation | null,
    callbacks: {
      /** For a new project: never overwrites existing files, since the user wasn't asked. */
      mustBeFree?: boolean;
      onStartSaving(): void;
      /** Awaited before the project is written: it brings the resources and changes their paths in the project. */
      onMoveResources(options: { newFileMetadata: FileMetadata }): Promise<void>;
    },
  ): Promise<SaveResult>;
  /**
   * Writes the project's file alone, without reading any file of its resources: their disk may not answer. The project
   * stays where it is.
   */
  onSaveFileAlone?(project: Project, saveAsLocation: SaveAsLocation): Promise<FileMetadata>;
  /** Whether the project may be saved to the chosen location. */
  canFileMetadataBeSafelySavedAs?(fileMetadata: FileMetadata, questions: StorageQuestions): Promise<boolean>;

  /** Writes a copy beside the project, never over it. */
  onAutoSaveProject?(project: Project, fileMetadata: FileMetadata): Promise<void>;
  /** The open project has no changes any more: those in its autosave were canceled. */
  onRemoveAutoSave?(fileMetadata: FileMetadata): Promise<void>;
  /**
   * In milliseconds since the epoch; null without an autosave. With `onlyIfNewer`, an autosave counts only when it is
   * more than 5 seconds newer than the project.
   */
  getAutoSaveCreationDate?(fileMetadata: FileMetadata, onlyIfNewer: boolean): Promise<number | null>;
  /** Whether the autosave lacks what others have saved: once it is open, a save would ask before it replaces that. */
  isAutoSaveMissingOtherSaves?(fileMetadata: FileMetadata): Promise<boolean>;
  /** The file metadata that opens the autosave through `onOpen`. */
  onGetAutoSave?(fileMetadata: FileMetadata): Promise<FileMetadata>;
  /** The open project was saved in another place, with all that it has in its autosave here. */
  onSavedElsewhere?(fileMetadata: FileMetadata): Promise<void>;

  getOpenErrorMessage?(error: Error): MessageDescriptor;
  getWriteErrorMessage?(error: Error): MessageDescriptor;
}

/** Returns the entries that the resources list adds to a resource's context menu. */
export type StorageProviderResourceOperations = (options: {
  project: Project;
  fileMetadata: FileMetadata;
  resource: Resource;
  i18n: typeof i18n;
  informUser(notice: { message: ReactNode; actionLabel?: ReactNode; onActionClick?: () => void }): void;
}) => MenuItemTemplate[];

interface NewProjectLocationOptions {
  projectName: string;
  saveAsLocation: SaveAsLocation | null;
  newProjectsDefaultFolder?: string;
}

/** A place where projects are stored: the computer's disk, the browser's database, a URL... */
export interface StorageProvider {
  readonly internalName: string;
  readonly name: MessageDescriptor;
  renderIcon?(options: { size?: 'small' | 'medium' }): ReactNode;
  hiddenInOpenDialog?: boolean;
  /** Keeps its name out of the window's title, too. */
  hiddenInSaveDialog?: boolean;
  /** Listed, but it can't be chosen. */
  disabled?: boolean;
  needUserAuthentication?: boolean;

  /** The project that the application was started with, when this provider understands the arguments. */
  getFileMetadataFromAppArguments?(appArguments: AppArguments): FileMetadata | null;
  getProjectLocation?(options: NewProjectLocationOptions): SaveAsLocation;
  /** The location in the dialog of new projects. A provider without it isn't offered there. */
  renderNewProjectSaveAsLocationChooser?(
    options: NewProjectLocationOptions & { setSaveAsLocation(location: SaveAsLocation | null): void },
  ): ReactNode;
  /** Reports changed files by their path in the project's folder. Returns a function that stops watching. */
  setupResourcesWatcher?(options: {
    fileIdentifier: string;
    callback(change: { identifier: string }): void;
    options?: { isProjectSplitInMultipleFiles: boolean };
  }): () => void;

  createOperations(options: {
    /** Shows a dialog of the provider, in place of the one before. */
    setDialog(render: () => ReactNode): void;
    closeDialog(): void;
    authenticatedUser: AuthenticatedUser;
  }): StorageProviderOperations;
  createResourceOperations?(options: {
    authenticatedUser: AuthenticatedUser;
  }): StorageProviderResourceOperations;
}
