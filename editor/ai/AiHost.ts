import type { EditorHost } from '@editor/editor-functions/EditorHost';
import type { EditorCallbacks } from '@editor/editor-functions/model/EditorFunction';
import type { InGameEditorExtensionError } from '@editor/preview/extensionErrors';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import type { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';

/** The editor window, as the assistant sees it. The main frame provides it. */
export interface AiHost extends EditorHost {
  /** They act in the window, where the user sees it. */
  editorCallbacks: EditorCallbacks;
  getProjectFile(): { fileMetadata: FileMetadata | null; storageProviderName: string | null };
  hasUnsavedChanges(): boolean;
  /** Keeps the changes, should the editor end before they are saved. */
  autoSaveProject(): Promise<void>;
  dialogs: Pick<ReturnType<typeof useAlertDialogs>, 'showAlert' | 'showConfirmation' | 'showYesNoCancel'>;
  /** Opens an earlier save of the project, which continues as the latest one. Returns false if it can't be opened. */
  restoreVersion(versionId: string): Promise<boolean>;
  /** What extensions have thrown while a scene was edited inside the running game. */
  getExtensionErrors(): readonly InGameEditorExtensionError[];
}
