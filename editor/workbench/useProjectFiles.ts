import type { ExampleShortHeader } from '@editor/storage/bundledTemplates';
import type {
  FileMetadata,
  FileMetadataAndStorageProviderName,
  StorageProvider,
} from '@editor/storage/StorageProvider';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { createContext } from 'react';
import { useWorkbench } from './Workbench';

/** Opens, creates, saves and closes projects. */
export interface ProjectFiles {
  onChooseProject(): void;
  onOpenRecentFile(file: FileMetadataAndStorageProviderName): void;
  onOpenNewProjectSetupDialog(): void;
  onSelectExampleShortHeader(example: ExampleShortHeader): void;
  onSave(): Promise<FileMetadata | undefined>;
  /** False when the user wants to keep it open. */
  askToCloseProject(): Promise<boolean>;
  closeProject(): Promise<void>;
}

export interface ProjectFileState {
  fileMetadata: FileMetadata | null;
  storageProvider: StorageProvider;
  storageProviders: StorageProvider[];
  canOpen: boolean;
  canSave: boolean;
}

export const ProjectFileStateContext = createContext<ProjectFileState | null>(null);

export const useProjectFiles = (): ProjectFiles => useWorkbench().projectFiles;

export const useProjectFileState = (): ProjectFileState => useRequiredContext(ProjectFileStateContext);
