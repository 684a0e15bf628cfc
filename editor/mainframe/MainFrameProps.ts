import type { Project } from '@core/library';
import type { ExtensionsLoader } from '@editor/extensions/ExtensionsLoader';
import type { PreviewLauncher, PreviewLauncherProps } from '@editor/preview/PreviewLauncher';
import type { ResourceExternalEditor } from '@editor/resources/ResourceManagementProps';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import type { ResourceFetcher, ResourceMover } from '@editor/storage/ResourceTransfers';
import type { FileMetadata, StorageProvider } from '@editor/storage/StorageProvider';
import type { StorageProvidersAccess } from '@editor/storage/StorageProvidersHost';
import type { i18n } from '@foundation/i18n';
import type { ReactNode, Ref } from 'react';
import type { BuildMainMenuProps } from './BuildMainMenuProps';
import type { MainMenuCallbacks } from './MainMenuCallbacks';

export type ShareDialogTab = 'publish' | 'invite';

export interface ShareDialogProps {
  project: Project;
  onSaveProject(): Promise<unknown>;
  isSavingProject: boolean;
  onClose(): void;
  fileMetadata: FileMetadata | null;
  storageProvider: StorageProvider;
  initialTab: ShareDialogTab | null;
}

/** What a variant of the application, for the desktop or for browsers, gives to the main frame. */
export interface MainFrameProps extends StorageProvidersAccess {
  i18n: typeof i18n;
  /** The launcher gives itself through the reference. */
  renderPreviewLauncher(props: PreviewLauncherProps, ref: Ref<PreviewLauncher>): ReactNode;
  renderShareDialog(props: ShareDialogProps): ReactNode;
  resourceMover: ResourceMover;
  resourceFetcher: ResourceFetcher;
  resourceSources: ResourceSource[];
  resourceExternalEditors: ResourceExternalEditor[];
  extensionsLoader?: ExtensionsLoader;
  /** The slug of an example to begin with. */
  initialExampleSlugToOpen: string | null;

  // Only on the desktop

  /** Shows the application's own menu. */
  renderMainMenu?(
    props: BuildMainMenuProps,
    callbacks: MainMenuCallbacks,
    extraCallbacks: { onClosePreview: ((windowId: number) => void) | null },
  ): ReactNode;
  onExportHtml5External?(project: Project, translation: typeof i18n): Promise<void>;
  /** While the game runtime itself is being worked on. */
  renderVNRTDevelopmentWatcher?: ((props: { onVNRTUpdated(): void }) => ReactNode) | null;
}
