/*
 * Connects the debugger's view to the server of the running previews, and renders nothing while
 * the project or that server is missing.
 */
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { usePreviewsState } from '@editor/workbench/usePreviews';
import { Debugger } from './internal/Debugger';

/** The tab that inspects, edits and profiles running previews. */
export function DebuggerEditorContainer({ project }: EditorContainerProps) {
  const { previewDebuggerServer } = usePreviewsState();
  return project && previewDebuggerServer && <Debugger previewDebuggerServer={previewDebuggerServer} />;
}
