/** What a tab can be: `editorKindRegistry` says what each kind shows. The names are stored with the open tabs. */
export type EditorKind =
  | 'layout'
  | 'layout events'
  | 'external events'
  | 'external layout'
  | 'events functions extension'
  | 'custom object'
  | 'gameplay-test'
  | 'start page'
  | 'resources'
  | 'global-search'
  | 'debugger'
  | 'ask-ai';

/** The panes of the main window, and "external" for the tabs that have a window of their own. */
export type PaneIdentifier = SidePaneIdentifier | 'center' | 'external';

export type SidePaneIdentifier = 'left' | 'right';
