import type { Project } from '@core/library';
import type { CancelableFiles } from '@editor/project/edits/cancelableFiles';
import type { StorageProvider, StorageProviderResourceOperations } from '@editor/storage/StorageProvider';
import type { i18n, MessageDescriptor } from '@foundation/i18n';
import type { ChooseResourceOptions, ChosenResources, ResourceSource } from './ResourceSource';

export interface ExternalEditorOptions {
  project: Project;
  i18n: typeof i18n;
  getStorageProvider(): StorageProvider;
  resourceManagementProps: ResourceManagementProps;
  /** The resources to open, in their order; none makes a new one. */
  resourceNames: string[];
  extraOptions: {
    existingMetadata?: string;
    singleFrame: boolean;
    /** 0 for a single resource. */
    fps: number;
    name: string;
    isLooping: boolean;
  };
  signal: AbortSignal;
  /** The dialog that it is opened from, if that can be canceled. */
  dialog?: CancelableFiles;
}

export interface ExternalEditorEditResult {
  /** By their final names; `originalIndex` is that of the name that was given. */
  resources: { name: string; originalIndex?: number }[];
  newName: string;
  newMetadata: Record<string, unknown>;
}

/** A program in a window of its own that makes or changes resources of one kind. */
export interface ResourceExternalEditor {
  readonly name: string;
  readonly createDisplayName: MessageDescriptor;
  readonly editDisplayName: MessageDescriptor;
  readonly kind: string;
  /** Whether it can open a resource with this metadata. Otherwise it only makes new ones. */
  canEdit(metadata: string): boolean;
  /** Null when the user closed it without saving. */
  edit(options: ExternalEditorOptions): Promise<ExternalEditorEditResult | null>;
}

/** A property that a project adds to its resources. The values are in their metadata. */
export interface ResourceCustomPropertyDefinition {
  name: string;
  type: 'string' | 'boolean' | 'number';
  label: string;
  description?: string;
  /** Absent or empty: every kind. */
  resourceKinds?: string[];
  default?: string | number | boolean;
}

/** How editors get resources, whatever the variant of the application. */
export interface ResourceManagementProps {
  getStorageProvider(): StorageProvider;
  getStorageProviderResourceOperations(): StorageProviderResourceOperations | null;
  resourceCustomPropertyConfigs: ResourceCustomPropertyDefinition[];
  resourceSources: ResourceSource[];
  resourceExternalEditors: ResourceExternalEditor[];
  onChooseResource(options: ChooseResourceOptions): Promise<ChosenResources>;
  /** Moves the files of new resources to the project's storage. Shows what fails, and never rejects. */
  onFetchNewlyAddedResources(): Promise<void>;
  onResourceUsageChanged?(): void;
}
