import type { Project } from '@core/library';
import type { exportHtml5ToFolder } from '@editor/export/local/exportHtml5ToFolder';
import type { ShareDialogTab } from '@editor/export/preferences';
import type { ExtensionsLoader } from '@editor/extensions/ExtensionsLoader';
import type { PreviewLauncher, PreviewLauncherProps } from '@editor/preview/PreviewLauncher';
import type { ResourceExternalEditor } from '@editor/resources/ResourceManagementProps';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import type { ResourceFetcher, ResourceMover } from '@editor/storage/ResourceTransfers';
import type { StorageProvidersAccess } from '@editor/storage/StorageProvidersHost';
import type { i18n } from '@foundation/i18n';
import type { ReactNode, Ref } from 'react';
import type { BuildMainMenuProps } from './BuildMainMenuProps';

export interface ShareDialogProps {
  project: Project;
  /** Names the project on this computer, wherever it comes from. */
  projectKey: string;
  onSaveProject(): Promise<unknown>;
  /** Asks whether packaging tools may get the project, if its extensions could harm the user there. */
  confirmPackaging(): Promise<boolean>;
  onClose(): void;
  /** Null for a project that isn't in the cloud. */
  cloudProjectId: string | null;
  /** Null for the tab that was shown last. */
  initialTab: ShareDialogTab | null;
}

/** The props that a variant of the app, desktop or web, passes to the main frame. */
export interface MainFrameProps extends StorageProvidersAccess {
  i18n: typeof i18n;
  /** The launcher exposes itself through the ref. */
  renderPreviewLauncher(props: PreviewLauncherProps, ref: Ref<PreviewLauncher>): ReactNode;
  renderShareDialog(props: ShareDialogProps): ReactNode;
  resourceMover: ResourceMover;
  resourceFetcher: ResourceFetcher;
  resourceSources: ResourceSource[];
  resourceExternalEditors: ResourceExternalEditor[];
  extensionsLoader?: ExtensionsLoader;
  /** The slug of an example to start with. */
  initialExampleSlugToOpen: string | null;
  /** The last project isn't reopened, whatever the user's preference. */
  startsEmpty?: boolean;

  // Only on the desktop

  /** Shows the native application menu. */
  renderMainMenu?(
    props: BuildMainMenuProps,
    runEvent: (event: string, eventArgs?: unknown) => void,
    extraCallbacks: { onClosePreview: ((windowId: number) => void) | null },
  ): ReactNode;
  /** The field of the preference that says where new projects go. */
  renderProjectsFolderPicker?(props: { value: string; onChange(folder: string): void }): ReactNode;
  onExportHtml5External?: typeof exportHtml5ToFolder;
  /** Only used while developing the game runtime. */
  renderVNRTDevelopmentWatcher?: ((props: { onVNRTUpdated(): void }) => ReactNode) | null;
}
