import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { SafeExtractor } from '@foundation/SafeExtractor';

/** The tabs that were open in a project, the home page left out. */
export interface PersistedEditorTabs {
  currentTab: number;
  editors: { projectItemName: string | null; editorKind: string }[];
}

export interface PropertiesPanelState {
  scrollPosition: number;
  collapsedSections: Record<string, boolean>;
}

interface ProjectEditorState {
  editorTabs: PersistedEditorTabs | null;
  /** By the type of panel, then by the panel's id. */
  propertiesPanel: Record<string, Record<string, PropertiesPanelState>>;
}

export const { editorStateByProject } = definePreferences({
  editorStateByProject: preference<Readonly<Record<string, unknown>>>({}),
});

/** How the editors of a project were left. */
export const getEditorStateForProject = (
  { get }: Preferences,
  projectUuid: string,
): ProjectEditorState | null => readProjectEditorState(get(editorStateByProject)[projectUuid]);

export function setEditorStateForProject(
  preferences: Preferences,
  projectUuid: string,
  state: Partial<ProjectEditorState>,
): void {
  const former = getEditorStateForProject(preferences, projectUuid);
  const merged = { editorTabs: null, propertiesPanel: {}, ...former, ...state };
  preferences.setEntry(editorStateByProject, projectUuid, merged);
}

/**
 * Parses the stored editor state of a project. Damaged parts are left out, so that none can keep the project from
 * opening.
 */
function readProjectEditorState(stored: unknown): ProjectEditorState | null {
  const state = SafeExtractor.extractObject(stored);
  return (
    state && {
      editorTabs: readEditorTabs(state['editorTabs']),
      propertiesPanel: mapRecords(state['propertiesPanel'], (panels) => mapRecords(panels, readPanelState)),
    }
  );
}

function readEditorTabs(stored: unknown): PersistedEditorTabs | null {
  const editors = SafeExtractor.extractArrayProperty(stored, 'editors');
  if (!editors) return null;
  const currentTab = SafeExtractor.extractNumberProperty(stored, 'currentTab');
  return {
    // The home page comes first.
    currentTab: currentTab !== null && Number.isInteger(currentTab) ? currentTab : 1,
    editors: editors.flatMap((editor) => {
      const editorKind = SafeExtractor.extractStringProperty(editor, 'editorKind');
      const projectItemName = SafeExtractor.extractStringProperty(editor, 'projectItemName');
      return editorKind === null ? [] : [{ editorKind, projectItemName }];
    }),
  };
}

const readPanelState = (stored: unknown): PropertiesPanelState => ({
  scrollPosition: SafeExtractor.extractNumberProperty(stored, 'scrollPosition') ?? 0,
  collapsedSections: (SafeExtractor.extractObjectProperty(stored, 'collapsedSections') ?? {}) as Record<
    string,
    boolean
  >,
});

/** Parses each value of a record. */
const mapRecords = <Result>(stored: unknown, read: (record: unknown) => Result): Record<string, Result> =>
  Object.fromEntries(
    Object.entries(SafeExtractor.extractObject(stored) ?? {})
      .filter(([, value]) => SafeExtractor.extractObject(value))
      .map(([key, value]) => [key, read(value)]),
  );
