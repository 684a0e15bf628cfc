import type { Project } from '@core/library';
import type { Ref } from 'react';
import type { EditorContainer } from './EditorContainer';
import type { EditorKind, PaneIdentifier } from './EditorKind';

/** What whoever opens a tab can ask of it, by the kind of the tab. */
interface ExtraEditorPropsByKind {
  'ask-ai': {
    /** The start of a request, for the user to finish. */
    prefilledUserRequest?: string;
    /** The request continues the chat that is open. Otherwise it starts a new one. */
    prefillsCurrentChat?: boolean;
  };
  'events functions extension': {
    initiallyFocusedFunctionName?: string | null;
    initiallyFocusedBehaviorName?: string | null;
    initiallyFocusedObjectName?: string | null;
  };
}

export type ExtraEditorProps<Kind extends EditorKind = EditorKind> = Kind extends keyof ExtraEditorPropsByKind
  ? ExtraEditorPropsByKind[Kind]
  : undefined;

/**
 * The props of the editor in a tab. It reaches everything else through the hooks of this folder, and shows its tools in
 * an `EditorToolbar`.
 */
export interface EditorContainerProps<Kind extends EditorKind = EditorKind> {
  ref: Ref<EditorContainer>;
  project: Project | null;
  editorId: string;
  paneIdentifier: PaneIdentifier;
  /** Its tab is the current one of its pane. Editors of other tabs stay mounted, hidden, and don't render. */
  isActive: boolean;
  /** The name of what is edited; empty for kinds that exist once. */
  projectItemName: string;
  extraEditorProps?: ExtraEditorProps<Kind>;
}
