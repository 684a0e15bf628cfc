import type { Project } from '@core/library';
import type { ExampleShortHeader } from '@editor/services/asset';
import type {
  FileMetadata,
  FileMetadataAndStorageProviderName,
  StorageProvider,
} from '@editor/storage/StorageProvider';
import { useRequiredContext } from '@foundation/hooks/useRequiredContext';
import { createContext } from 'react';
import { useWorkbench } from './Workbench';

/** The project with which a lesson, a tutorial or a chapter of a course begins. */
export interface TemplateToOpen {
  id: string;
  /** Or what loads the template first, until the user gives it up. */
  url: string | ((signal: AbortSignal) => Promise<string>);
  kind: 'tutorial' | 'course-chapter' | 'game-template';
}

/** Opens, creates, saves and closes projects. */
export interface ProjectFiles {
  onChooseProject(): void;
  onOpenRecentFile(file: FileMetadataAndStorageProviderName): void;
  onOpenNewProjectSetupDialog(): void;
  onSelectExampleShortHeader(example: ExampleShortHeader): void;
  /** Asks whether to start the lesson, which opens a project of its own. */
  onSelectInAppTutorial(tutorialId: string): void;
  onOpenTemplateOfLesson(template: TemplateToOpen): void;
  onSave(): Promise<FileMetadata | undefined>;
  onOpenVersionHistory(): void;
  /** False when the user wants to keep it open. Closes the given project only, if that was chosen a while ago. */
  askToCloseProject(project?: Project | null): Promise<boolean>;
  /** Without a question, if it is open by then. */
  closeDeletedProject(fileIdentifier: string): Promise<void>;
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
