import type { Layout, Project } from '@core/library';
import type { LoadedExtensionModules } from '@editor/extensions/ExtensionsLoader';
import type { PreviewLauncher } from '@editor/preview/PreviewLauncher';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import type { SidePaneIdentifier } from '@editor/workbench/EditorKind';
import type { GameEditorMode } from '@editor/workbench/usePreviews';
import type { ExampleShortHeader } from '@foundation/bundledTemplates';
import type { MessageDescriptor } from '@foundation/i18n';
import { type EditorTabsState, noEditorTabs } from '../EditorTabsState';
import type { ShareDialogTab } from '../MainFrameProps';
import { initialPreviewState, type PreviewState } from '../previews/PreviewState';
import { noPreviewReports, type PreviewReports } from '../previews/previewReports';
import { openEditorTab } from '../tabs/openEditorTab';

/** At most one is open. What it is given stands beside its name. */
export type OpenedDialog =
  | { name: 'open from storage provider' }
  | { name: 'save to storage provider' }
  | { name: 'new project'; example?: ExampleShortHeader }
  | { name: 'share'; initialTab: ShareDialogTab | null }
  | { name: 'project properties'; initialTab: 'properties' | 'loading-screen' | 'icons' }
  | { name: 'global variables' }
  | { name: 'scene properties'; scene: Layout }
  | { name: 'scene variables'; scene: Layout }
  | { name: 'extension search'; onCreateNewExtension?: () => void }
  | { name: 'preferences' }
  | { name: 'about' };

export interface ExtensionModulesOutcome {
  results: LoadedExtensionModules['results'];
  /** Why none could be loaded. */
  genericError?: Error;
}

/** All that the main frame keeps. Only what can't be derived from something else is here. */
export interface MainFrameState {
  /** What came of loading the extensions of the editor. */
  extensionModules: ExtensionModulesOutcome | null;
  currentProject: Project | null;
  /** Where the project lives; null for one that was never saved. */
  currentFileMetadata: FileMetadata | null;
  /** Grows with every change that screens show beside the editor that made it: names, lists of scenes... */
  projectRevision: number;
  editorTabs: EditorTabsState;
  /** On small windows, side panes lie over the centre, and can be closed without losing their tabs. */
  openDrawers: Readonly<Record<SidePaneIdentifier, boolean>>;
  gameEditorMode: GameEditorMode;
  isSavingProject: boolean;
  /** What the person has to wait for. */
  loader: { message?: MessageDescriptor; percent?: number } | null;
  /** A short message at the bottom of the window. */
  snackMessage: { message: MessageDescriptor; staysOpen?: boolean } | null;
  openedDialog: OpenedDialog | null;
  isProjectManagerOpen: boolean;
  previewLauncher: PreviewLauncher | null;
  previewState: PreviewState;
  /** While a preview is made ready, none other can be. */
  loadingPreview: 'preview' | 'hot-reload-for-in-game-edition' | null;
  /** What running games tell of themselves. */
  previewReports: PreviewReports;
  /** The person closed the message about a crash of the editor inside the game, without starting it again. */
  showRestartInGameEditorAfterErrorButton: boolean;
}

export const makeInitialState = (): MainFrameState => ({
  extensionModules: null,
  currentProject: null,
  currentFileMetadata: null,
  projectRevision: 0,
  editorTabs: openEditorTab(noEditorTabs, { kind: 'start page' }),
  openDrawers: { left: true, right: true },
  gameEditorMode: 'instances-editor',
  isSavingProject: false,
  loader: null,
  snackMessage: null,
  openedDialog: null,
  isProjectManagerOpen: false,
  previewLauncher: null,
  previewState: initialPreviewState,
  loadingPreview: null,
  previewReports: noPreviewReports,
  showRestartInGameEditorAfterErrorButton: false,
});
