import type { Layout } from '@core/library';
import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import type { EditorKind } from '@editor/workbench/EditorKind';
import {
  type EditorPane,
  type EditorTab,
  type EditorTabsState,
  getAllEditorTabs,
  mapPanes,
} from '../EditorTabsState';
import { editorKindRegistry } from '../editorKindRegistry';
import { clampTabIndex } from './openEditorTab';

/** Keeps the tab that was shown; when it goes, the one that followed it takes its place. */
function keepTabs(pane: EditorPane, keep: (tab: EditorTab) => boolean): EditorPane {
  const editors = pane.editors.filter(keep);
  if (editors.length === pane.editors.length) return pane;
  const shownTab = pane.editors[pane.currentTab];
  const index = shownTab ? editors.indexOf(shownTab) : -1;
  return { editors, currentTab: index >= 0 ? index : clampTabIndex(pane.currentTab, editors.length) };
}

/** Closes the tabs, of every pane, that aren't to be kept. */
export const closeEditorTabsMatching = (
  state: EditorTabsState,
  keep: (tab: EditorTab) => boolean,
): EditorTabsState => mapPanes(state, (pane) => keepTabs(pane, keep));

/** The home page and the assistant are of use without a project, too. */
const staysWithoutProject = ({ kind }: EditorTab): boolean => !!editorKindRegistry[kind].staysWithoutProject;

export const hasProjectTabs = (state: EditorTabsState): boolean =>
  !getAllEditorTabs(state).every(staysWithoutProject);

export const closeProjectTabs = (state: EditorTabsState): EditorTabsState =>
  closeEditorTabsMatching(state, staysWithoutProject);

/** Closes the tabs of an item that is about to be deleted, of any of these kinds. */
export const closeItemTabs = (
  state: EditorTabsState,
  kinds: readonly EditorKind[],
  projectItemName: string,
): EditorTabsState =>
  closeEditorTabsMatching(
    state,
    (tab) => !kinds.includes(tab.kind) || tab.projectItemName !== projectItemName,
  );

/** Closes the scene, with the external layouts and events that are shown with it. */
export const closeLayoutTabs = (state: EditorTabsState, layout: Layout): EditorTabsState =>
  closeItemTabs(
    closeEditorTabsMatching(state, ({ editorRef }) => editorRef.current?.getLayout?.() !== layout),
    ['layout', 'layout events'],
    layout.getName(),
  );

/** With the tabs of its custom objects. */
export const closeEventsFunctionsExtensionTabs = (
  state: EditorTabsState,
  extensionName: string,
): EditorTabsState =>
  closeCustomObjectTabs(
    closeItemTabs(state, ['events functions extension'], extensionName),
    (object) => object.extensionName === extensionName,
  );

/** With the tabs of all variants. */
export const closeCustomObjectTab = (
  state: EditorTabsState,
  extensionName: string,
  objectName: string,
): EditorTabsState =>
  closeCustomObjectTabs(
    state,
    (object) => object.extensionName === extensionName && object.objectName === objectName,
  );

const closeCustomObjectTabs = (
  state: EditorTabsState,
  isMeant: (object: ReturnType<typeof parseObjectTypeWithVariant>) => boolean,
): EditorTabsState =>
  closeEditorTabsMatching(
    state,
    ({ kind, projectItemName }) =>
      kind !== 'custom object' || !isMeant(parseObjectTypeWithVariant(projectItemName)),
  );
