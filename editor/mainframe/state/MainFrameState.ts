import type { UpdateStatus } from '@app/channels';
import type { Layout, Project } from '@core/library';
import type { ShareDialogTab } from '@editor/export/preferences';
import type { LoadedExtensionModules } from '@editor/extensions/ExtensionsLoader';
import type { PreviewLauncher } from '@editor/preview/PreviewLauncher';
import type { ExampleShortHeader } from '@editor/services/asset';
import type { ExtensionShortHeader } from '@editor/services/extensionRegistry';
import type { CloudProjectVersion } from '@editor/services/project';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import type { SidePaneIdentifier } from '@editor/workbench/EditorKind';
import type { GameEditorMode } from '@editor/workbench/usePreviews';
import type { MessageDescriptor } from '@foundation/i18n';
import { type EditorTabsState, noEditorTabs } from '../EditorTabsState';
import { openEditorTab } from '../tabs/openEditorTab';
import type { PreviewPart } from './outdatedPreviews';
import { initialPreviewState, type PreviewState } from './PreviewState';
import type { NpmScriptsRun, ProjectSettings } from './ProjectSettings';
import { noPreviewReports, type PreviewReports } from './previewReports';

export type OpenedProjectDialog =
  | { name: 'project properties'; initialTab: 'properties' | 'loading-screen' | 'icons' }
  | { name: 'global variables' }
  | { name: 'scene properties'; scene: Layout; onOpenMoreSettings?: () => void }
  | { name: 'scene variables'; scene: Layout };

/** At most one is open. Its props are stored with its name. */
export type OpenedDialog =
  | { name: 'open from storage provider' }
  | { name: 'save to storage provider' }
  | { name: 'new project'; example?: ExampleShortHeader }
  | { name: 'share'; initialTab: ShareDialogTab | null }
  | OpenedProjectDialog
  | { name: 'extension search'; onCreateNewExtension?: () => void }
  | { name: 'extension details'; extension: ExtensionShortHeader }
  | { name: 'diagnostic report' }
  | { name: 'memory tracker' }
  | { name: 'preferences' }
  | { name: 'language' }
  | { name: 'profile' }
  | { name: 'start in-app tutorial'; tutorialId: string }
  | { name: 'replace leaderboards'; sourceGameId: string; leaderboardsToReplace: readonly string[] }
  | { name: 'about' }
  | { name: 'recover cloud project'; fileMetadata: FileMetadata }
  | { name: 'save recovered version' };

/** An earlier save of a project in the cloud. */
export interface OpenedVersion {
  version: CloudProjectVersion;
  /** It was opened because the latest one can't be read. */
  isRecovered: boolean;
}

export interface ExtensionModulesOutcome {
  results: LoadedExtensionModules['results'];
  /** Why none could be loaded. */
  genericError?: Error;
}

/** The main frame's state. Derived values aren't stored. */
export interface MainFrameState {
  /** The result of loading the built-in extensions. */
  extensionModules: ExtensionModulesOutcome | null;
  hasStartedUp: boolean;
  currentProject: Project | null;
  /** Where the project is stored; null for one that was never saved. */
  currentFileMetadata: FileMetadata | null;
  /** From the settings file beside a local project. Null while it is being read. */
  projectSettings: ProjectSettings | null;
  /** The project's scripts that wait for the user's consent. */
  pendingNpmScripts: NpmScriptsRun | null;
  /** Incremented by every change that other screens show too: names, lists of scenes... */
  projectRevision: number;
  editorTabs: EditorTabsState;
  /** On small windows, side panes cover the centre, and can be closed without losing their tabs. */
  openDrawers: Readonly<Record<SidePaneIdentifier, boolean>>;
  gameEditorMode: GameEditorMode;
  isSavingProject: boolean;
  /** The save that runs is one to another place. */
  isSavingCopy: boolean;
  /** One is asked about, read or created. */
  isOpeningProject: boolean;
  /** The blocking operation in progress. */
  loader: { message?: MessageDescriptor; percent?: number; onCancel?: () => void } | null;
  /** A short message at the bottom of the window. */
  snackMessage: {
    message: MessageDescriptor;
    staysOpen?: boolean;
    /** The message is a link to it. */
    url?: string;
  } | null;
  openedDialog: OpenedDialog | null;
  isProjectManagerOpen: boolean;
  isVersionHistoryOpen: boolean;
  /** What is open in place of the latest save, until it is saved itself. */
  openedVersion: OpenedVersion | null;
  /** The room behind the tabs of the centre, for what must not cover the editors. */
  titleBarEnd: HTMLElement | null;
  /** The latest report of the desktop's updater. */
  updateStatus: UpdateStatus | null;
  previewLauncher: PreviewLauncher | null;
  previewState: PreviewState;
  /** Only one preview can be prepared at a time. */
  loadingPreview: 'preview' | 'hot-reload-for-in-game-edition' | null;
  /** What may have changed since the running previews got it. */
  outdatedPreviewParts: ReadonlySet<PreviewPart>;
  /** Reports from running games. */
  previewReports: PreviewReports;
  /** The user closed the message about a crash of the in-game editor, without starting it again. */
  showRestartInGameEditorAfterErrorButton: boolean;
}

export const makeInitialState = (): MainFrameState => ({
  extensionModules: null,
  hasStartedUp: false,
  currentProject: null,
  currentFileMetadata: null,
  projectSettings: {},
  pendingNpmScripts: null,
  projectRevision: 0,
  editorTabs: openEditorTab(noEditorTabs, { kind: 'start page' }),
  openDrawers: { left: true, right: true },
  gameEditorMode: 'instances-editor',
  isSavingProject: false,
  isSavingCopy: false,
  isOpeningProject: false,
  loader: null,
  snackMessage: null,
  openedDialog: null,
  isProjectManagerOpen: false,
  isVersionHistoryOpen: false,
  openedVersion: null,
  titleBarEnd: null,
  updateStatus: null,
  previewLauncher: null,
  previewState: initialPreviewState,
  loadingPreview: null,
  outdatedPreviewParts: new Set(),
  previewReports: noPreviewReports,
  showRestartInGameEditorAfterErrorButton: false,
});
