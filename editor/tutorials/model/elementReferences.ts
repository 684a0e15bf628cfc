import type { EditorIdentifier, InAppTutorialProjectData, InAppTutorialTrigger } from './InAppTutorial';

const nothing = ':not(*)';

/** Names hold quotes and backslashes, too. */
const withAttribute = (attribute: string, value: string | undefined): string =>
  value === undefined ? nothing : `[${attribute}=${JSON.stringify(value)}]`;

/** Reads "sceneKey:EventsSheet". */
function readEditorReference(reference: string): { sceneKey: string; editor: EditorIdentifier } {
  const separator = reference.indexOf(':');
  if (separator < 0) throw new Error(`There might be missing a ":" in the reference ${reference}`);
  return {
    sceneKey: reference.slice(0, separator),
    editor: reference.slice(separator + 1) as EditorIdentifier,
  };
}

/** The tab of an editor, of any scene without a name. */
export function getEditorTabSelector(editor: EditorIdentifier, sceneName?: string): string {
  if (editor === 'Home') return 'button#tab-start-page-button';
  const type = editor === 'Scene' ? 'layout' : 'layout-events';
  return `button[id^="tab"][data-type="${type}"]${sceneName === undefined ? '' : withAttribute('data-scene', sceneName)}`;
}

/**
 * References to what has a name in the project. Their rows are in long lists, which only have the elements of rows near
 * the visible ones.
 */
const rowReferences: Record<string, { list: string; row: string; attribute: string }> = {
  objectInObjectsList: {
    list: '#scene-editor[data-active] #objects-list',
    row: '',
    attribute: 'data-object-name',
  },
  objectInObjectOrResourceSelector: {
    list: '#instruction-or-object-selector',
    row: '',
    attribute: 'data-object-name',
  },
  sceneInProjectManager: {
    list: '[role="presentation"][data-open="true"] #project-manager',
    row: '[id^="scene-item"]',
    attribute: 'data-scene',
  },
};

export interface ListRow {
  list: string;
  /** Names one row by what its elements have. */
  attribute: string;
  name: string;
}

/** The row that an element reference names, if it names one. */
export function getListRow(reference: string, data: InAppTutorialProjectData): ListRow | null {
  const [kind = '', key = ''] = reference.split(':');
  const found = Object.hasOwn(rowReferences, kind) ? rowReferences[kind] : undefined;
  const name = data[key];
  return found && name !== undefined ? { ...found, name } : null;
}

/** Returns the selector for an element reference of a lesson: a selector already, or "kind:keys". */
export function getTutorialElementSelector(reference: string, data: InAppTutorialProjectData): string {
  const [kind = '', ...keys] = reference.split(':');
  if (kind === 'editorTab') {
    const { sceneKey, editor } = readEditorReference(keys.join(':'));
    return getEditorTabSelector(editor, data[sceneKey]);
  }
  if (!Object.hasOwn(rowReferences, kind)) return reference;
  const { list, row, attribute } = rowReferences[kind]!;
  return `${list} ${row}${withAttribute(attribute, data[keys.join(':')])}`;
}

/** An editor that the user sees. */
export interface ShownEditor {
  editor: EditorIdentifier;
  sceneName?: string;
}

/** Whether the page and the open editors meet a condition. Several kinds in one trigger are alternatives. */
export function isTutorialTriggerFulfilled(
  { presenceOfElement, absenceOfElement, editorIsActive }: InAppTutorialTrigger = {},
  data: InAppTutorialProjectData,
  { hasElement, shownEditors }: { hasElement(reference: string): boolean; shownEditors: ShownEditor[] },
): boolean {
  if (presenceOfElement && hasElement(presenceOfElement)) return true;
  if (absenceOfElement && !hasElement(absenceOfElement)) return true;
  if (!editorIsActive) return false;
  const { sceneKey, editor } = readEditorReference(editorIsActive);
  return shownEditors.some(
    (shown) =>
      shown.editor === editor && (!sceneKey || editor === 'Home' || shown.sceneName === data[sceneKey]),
  );
}
