/** Accelerators by the names of commands. An empty one stands for no shortcut. */
export type ShortcutMap = Readonly<Record<string, string>>;

/** Where an open project is stored within its storage. */
export interface FileMetadata {
  /** A path, a URL or an id: the storage's key of the project. */
  fileIdentifier: string;
  /** Milliseconds since the epoch. */
  lastModifiedDate?: number;
  name?: string;
  gameId?: string;
  version?: string;
  ownerId?: string;
}

export interface FileMetadataAndStorageProviderName {
  fileMetadata: FileMetadata;
  storageProviderName: string;
}

/** A layout of docked panes: the name of one, or two layouts beside or above each other. */
export type EditorMosaicNode =
  | string
  | {
      direction: 'row' | 'column';
      first: EditorMosaicNode;
      second: EditorMosaicNode;
      splitPercentage?: number;
      firstHidden?: boolean;
      secondHidden?: boolean;
    };

/** The tabs that were open in a project, the home page left out. */
export interface PersistedEditorTabs {
  currentTab: number;
  editors: { projectItemName: string | null; editorKind: string }[];
}

export interface PropertiesPanelState {
  scrollPosition: number;
  collapsedSections: Record<string, boolean>;
}

export interface ProjectEditorState {
  editorTabs: PersistedEditorTabs | null;
  /** By the type of panel, then by the panel's id. */
  propertiesPanel: Record<string, Record<string, PropertiesPanelState>>;
}

export interface InAppTutorialProgress {
  step: number;
  /** How much of each chapter is done, from 0 to 100. */
  progress: number[];
  projectData: Record<string, string>;
  fileMetadataAndStorageProviderName?: FileMetadataAndStorageProviderName;
}

/** Scripts also need the confirmation to be disabled. */
export type ProjectTrust = 'game' | 'game and scripts';

type Flags = Record<string, boolean>;

/** Preferences with operations of their own. Others are declared by their subsystems, with `definePreferences`. */
export interface PreferencesValues {
  language: string;
  autoDownloadUpdates: boolean;
  themeName: string;
  /** The hidden... maps hold true under the identifier of what the user dismissed. */
  hiddenAlertMessages: Flags;
  hiddenTutorialHints: Flags;
  hiddenAnnouncements: Flags;
  hiddenAskAiStandAloneForms: Flags;
  autoDisplayChangelog: boolean;
  lastLaunchedVersion?: string;
  /** By project file, then by kind of resource: the folder where one was last chosen. */
  projectLastUsedPaths: Record<string, Record<string, string>>;
  defaultEditorMosaicNodes: Record<string, EditorMosaicNode | null>;
  /** Newest first. */
  recentProjectFiles: FileMetadataAndStorageProviderName[];
  hasProjectOpened: boolean;
  /** Only what differs from the default shortcuts. */
  userShortcutMap: ShortcutMap;
  newObjectDialogDefaultTab: 'asset-store' | 'new-object';
  newEffectDialogDefaultTab: string;
  shareDialogDefaultTab: 'publish' | 'invite';
  backdropClickBehavior: 'cancel' | 'apply' | 'nothing';
  /** By lesson, then by user id, "anonymous" for a user who isn't signed in. */
  inAppTutorialsProgress: Record<string, Record<string, InAppTutorialProgress>>;
  newProjectsDefaultFolder: string;
  newProjectsDefaultStorageProviderName: string;
  newFeaturesAcknowledgements: Record<string, unknown>;
  editorStateByProject: Record<string, ProjectEditorState>;
  gamesDashboardOrderBy: 'lastModifiedAt' | 'totalSessions' | 'weeklySessions';
  automaticallyUseCreditsForAiRequests: boolean;
  automaticallyApplyAiRequestEditsByProjectId: Flags;
  /** What projects may do without a question, by `getTrustKey`. Others come from elsewhere, and don't run. */
  trustedProjects: Record<string, ProjectTrust>;
}
