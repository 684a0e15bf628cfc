import type { ExternalEvents, ExternalLayout, Layout, Project } from '@core/library';
import type { EditorContainer } from '../EditorContainer';
import {
  type EditorPane,
  type EditorTab,
  type EditorTabsState,
  isClosable,
  mapPanes,
} from '../EditorTabsState';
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

/** The home page stays. */
export const closeAllEditorTabs = (state: EditorTabsState): EditorTabsState =>
  closeEditorTabsMatching(state, (tab) => !isClosable(tab));

/** Closes the tabs whose editor, which must be mounted, edits what is meant. */
export const closeEditorsOf = (
  state: EditorTabsState,
  isMeant: (editor: EditorContainer) => boolean,
): EditorTabsState =>
  closeEditorTabsMatching(state, ({ editorRef }) => !editorRef.current || !isMeant(editorRef.current));

export const closeProjectTabs = (state: EditorTabsState, project: Project): EditorTabsState =>
  closeEditorsOf(state, (editor) => editor.getProject() === project);

export const closeLayoutTabs = (state: EditorTabsState, layout: Layout): EditorTabsState =>
  closeEditorsOf(state, (editor) => editor.getLayout?.() === layout);

export const closeExternalLayoutTabs = (state: EditorTabsState, layout: ExternalLayout): EditorTabsState =>
  closeEditorsOf(state, (editor) => editor.getExternalLayout?.() === layout);

export const closeExternalEventsTabs = (state: EditorTabsState, events: ExternalEvents): EditorTabsState =>
  closeEditorsOf(state, (editor) => editor.getExternalEvents?.() === events);

export const closeGameplayTestTabs = (state: EditorTabsState, projectItemName: string): EditorTabsState =>
  closeEditorTabsMatching(
    state,
    (tab) => tab.kind !== 'gameplay-test' || tab.projectItemName !== projectItemName,
  );

/** The tab of the extension, and those of its custom objects. */
export const closeEventsFunctionsExtensionTabs = (
  state: EditorTabsState,
  extensionName: string,
): EditorTabsState =>
  closeEditorsOf(state, (editor) => editor.getEventsFunctionsExtensionName?.() === extensionName);

const editsObject = (editor: EditorContainer, extensionName: string, objectName: string): boolean =>
  !!editor.getEventsBasedObjectName?.() &&
  editor.getEventsBasedObjectName() === objectName &&
  editor.getEventsFunctionsExtensionName?.() === extensionName;

/** With all of its variants. */
export const closeCustomObjectTab = (
  state: EditorTabsState,
  extensionName: string,
  objectName: string,
): EditorTabsState => closeEditorsOf(state, (editor) => editsObject(editor, extensionName, objectName));

export const closeCustomObjectVariantTab = (
  state: EditorTabsState,
  extensionName: string,
  objectName: string,
  variantName: string,
): EditorTabsState =>
  closeEditorsOf(
    state,
    (editor) =>
      editsObject(editor, extensionName, objectName) && (editor.getVariantName?.() ?? '') === variantName,
  );
