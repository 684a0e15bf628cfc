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

export type DeprecatedInstructionWarning = 'no' | 'icon' | 'icon-and-deprecated-warning-text';

/** Scripts also need the confirmation to be disabled. */
export type ProjectTrust = 'game' | 'game and scripts';

type Flags = Record<string, boolean>;

/** All persisted user preferences on this computer. */
export interface PreferencesValues {
  language: string;
  autoDownloadUpdates: boolean;
  themeName: string;
  codeEditorThemeName: string;
  /** The hidden... maps hold true under the identifier of what the user dismissed. */
  hiddenAlertMessages: Flags;
  hiddenTutorialHints: Flags;
  hiddenAnnouncements: Flags;
  hiddenAskAiStandAloneForms: Flags;
  autoDisplayChangelog: boolean;
  lastLaunchedVersion?: string;
  eventsSheetShowObjectThumbnails: boolean;
  autosaveOnPreview: boolean;
  useVNRTDevelopmentWatcher: boolean;
  eventsSheetUseAssignmentOperators: boolean;
  /** The size of the texts in pixels. */
  eventsSheetZoomLevel: number;
  /** From 1 (100 %) to 8. */
  eventsSheetIndentScale: number;
  showEffectParameterNames: boolean;
  /** By project file, then by kind of resource: the folder where one was last chosen. */
  projectLastUsedPaths: Record<string, Record<string, string>>;
  defaultEditorMosaicNodes: Record<string, EditorMosaicNode | null>;
  /** Newest first. */
  recentProjectFiles: FileMetadataAndStorageProviderName[];
  autoOpenMostRecentProject: boolean;
  hasProjectOpened: boolean;
  /** Only what differs from the default shortcuts. */
  userShortcutMap: ShortcutMap;
  newObjectDialogDefaultTab: 'asset-store' | 'new-object';
  newEffectDialogDefaultTab: string;
  shareDialogDefaultTab: 'publish' | 'invite';
  isMenuBarHiddenInPreview: boolean;
  isAlwaysOnTopInPreview: boolean;
  backdropClickBehavior: 'cancel' | 'apply' | 'nothing';
  resourcesImporationBehavior: 'import' | 'relative' | 'ask';
  eventsSheetCancelInlineParameter: 'cancel' | 'apply';
  showExperimentalExtensions: boolean;
  showCreateSectionByDefault: boolean;
  showInAppTutorialDeveloperMode: boolean;
  openDiagnosticReportAutomatically: boolean;
  blockPreviewAndExportOnDiagnosticErrors: boolean;
  showDeprecatedInstructionWarning: DeprecatedInstructionWarning;
  use3DEditor: boolean;
  showBasicProfilingCounters: boolean;
  /** By lesson, then by user id, "anonymous" for a user who isn't signed in. */
  inAppTutorialsProgress: Record<string, Record<string, InAppTutorialProgress>>;
  newProjectsDefaultFolder: string;
  newProjectsDefaultStorageProviderName: string;
  useShortcutToClosePreviewWindow: boolean;
  watchProjectFolderFilesForLocalProjects: boolean;
  newFeaturesAcknowledgements: Record<string, unknown>;
  displaySaveReminder: { activated: boolean };
  editorStateByProject: Record<string, ProjectEditorState>;
  fetchPlayerTokenForPreviewAutomatically: boolean;
  previewCrashReportUploadLevel: 'exclude-javascript-code-events' | 'none';
  gamesDashboardOrderBy: 'lastModifiedAt' | 'totalSessions' | 'weeklySessions';
  takeScreenshotOnPreview: boolean;
  /** In pixels from the left and bottom edges of the window. */
  gameplayTestFramePosition: { left: number; bottom: number } | null;
  gameplayTestFrameZoomFactor: number | null;
  showAiAskButtonInTitleBar: boolean;
  automaticallyUseCreditsForAiRequests: boolean;
  automaticallyApplyAiRequestEditsByProjectId: Flags;
  useBackgroundSerializerForSaving: boolean;
  disableNpmScriptConfirmation: boolean;
  /** What projects may do without a question, by their file. Others come from elsewhere, and don't run. */
  trustedProjects: Record<string, ProjectTrust>;
  showJsTypeError: boolean;
  canonicalEventSerialization: boolean;
}
