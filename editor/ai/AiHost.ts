import type { Project } from '@core/library';
import type { EditorHost } from '@editor/editor-functions/EditorHost';
import type { EditorCallbacks } from '@editor/editor-functions/model/EditorFunction';
import type { FileMetadata } from '@editor/storage/StorageProvider';

/** The editor window, as the assistant sees it. The main frame provides it. */
export interface AiHost extends EditorHost {
  /** They act in the window, where the user sees it. */
  editorCallbacks: EditorCallbacks;
  getProjectFile(): { fileMetadata: FileMetadata | null; storageProviderName: string | null };
  hasUnsavedChanges(): boolean;
}

/** What is known of the project when a message is sent. */
export interface ProjectOfMessage {
  project: Project | null;
  fileMetadata: FileMetadata | null;
  storageProviderName: string | null;
}
