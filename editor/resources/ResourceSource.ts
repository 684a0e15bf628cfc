import type { Project, Resource } from '@core/library';
import type { FileMetadata, StorageProvider } from '@editor/storage/StorageProvider';
import type { i18n, MessageDescriptor } from '@foundation/i18n';
import type { ReactNode } from 'react';
import type { ResourcesImporationBehavior } from './preferences';

export interface ChooseResourceOptions {
  initialSourceName: string;
  multiSelection: boolean;
  resourceKind: string;
}

export interface ChosenResources {
  /** Empty when the user cancels. */
  selectedResources: Resource[];
  selectedSourceName: string;
}

/** What a source works with while it lets the user choose. */
export interface ResourceSourceContext {
  /** The folder from which a resource of this kind was last chosen. */
  getLastUsedPath(project: Project, kind: string): string | undefined;
  setLastUsedPath(project: Project, kind: string, folder: string): void;
  resourcesImporationBehavior: ResourcesImporationBehavior;
  i18n: typeof i18n;
  options: ChooseResourceOptions;
  project: Project;
  fileMetadata: FileMetadata | null;
  getStorageProvider(): StorageProvider;
}

export interface ResourceSourceComponentProps extends ResourceSourceContext {
  onChooseResources(chosen: ChosenResources): void;
  /** For sources with a tab of their own. What is selected there may still be a URL. */
  onSelectUrl?(url: string | null): void;
  selectedResources?: Resource[];
  onResourcesSelected?(resources: Resource[]): void;
  /** For sources in the tab of files. */
  automaticallyOpenIfPossible?: boolean;
}

/** One way of getting resources of one kind: a file of the computer, the project's own resources, a store... */
export interface ResourceSource {
  readonly name: string;
  readonly displayName: MessageDescriptor;
  readonly displayTab: 'standalone' | 'import' | 'import-advanced';
  readonly kind: string;
  /** Whether what comes out still has to be added to the project. */
  readonly shouldCreateResource: boolean;
  readonly shouldGuessAnimationsFromName: boolean;
  /** The internal name of the only provider for whose projects it is offered. */
  readonly onlyForStorageProvider?: string;
  readonly hideInResourceEditor?: boolean;
  /** Without it, the source is always there. */
  isAvailable?(): boolean;
  /** The whole choice without the editor's dialog. */
  selectResourcesHeadless?(context: ResourceSourceContext): Promise<Resource[]>;
  renderComponent(props: ResourceSourceComponentProps): ReactNode;
  renderPrimaryAction?(options: {
    project: Project;
    selectedUrl: string | null;
    selectedResources: Resource[];
    onChooseResources(chosen: ChosenResources): void;
  }): ReactNode;
}
