/** Keeps tabs, previews and running games in step with the items of the project, whoever changes them. */
import type { Project } from '@core/library';
import type { HotReloadRequest } from '@editor/preview/HotReloadRequest';
import { type ProjectEdit, subscribeToEdits, subscribeToRemovals } from '@editor/project/edits/edit';
import { getGameplayTestProjectItemName } from '@editor/project/items/gameplayTests';
import type {
  ProjectItemChange,
  ProjectItemReference,
  ProjectItemType,
} from '@editor/project/items/ProjectItemChange';
import { makeObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import type { EditorContainer } from '@editor/workbench/EditorContainer';
import type { EditorKind } from '@editor/workbench/EditorKind';
import { type EditorTabsState, getAllEditorTabs, getEditorTabOpenedWithKey } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { forgetPreviewStart, renamePreviewStart } from '../state/PreviewState';
import {
  closeCustomObjectTab,
  closeEventsFunctionsExtensionTabs,
  closeItemTabs,
  closeLayoutTabs,
} from '../tabs/closeEditorTabs';
import { getEditorTabKey } from '../tabs/openEditorTab';
import { notifyInGameEditor } from './notifyInGameEditor';
import { renameCustomObjectTab, renameExtensionTabs, renameItemTabs } from './renameItemTabs';

/** The kinds of the tabs in which each is edited. What isn't here has its place in the tab of its extension. */
const tabKinds: Partial<Record<ProjectItemType, readonly EditorKind[]>> = {
  scene: ['layout', 'layout events'],
  'external-layout': ['external layout'],
  'external-events': ['external events'],
  'gameplay-test': ['gameplay-test'],
  'custom-object-variant': ['custom object'],
};

/**
 * Gives the name under which a tab shows the item. A scene or a test of the project goes by its
 * bare name; in an extension, a test becomes "Harbor::It rains" and the variant Old of Boat
 * becomes "Harbor::Boat::Old".
 */
function getTabName({ kind, name, extensionName, objectName = '' }: ProjectItemReference): string {
  if (!extensionName) return name;
  return kind === 'gameplay-test'
    ? getGameplayTestProjectItemName({ type: 'extension', extensionName }, name)
    : makeObjectTypeWithVariant({ extensionName, objectName, variantName: name });
}

/**
 * Returns the tabs without those of the item. Extensions and custom objects come first, as their
 * tabs include those of what they contain. A kind that isn't in `tabKinds` gets an empty list, so
 * no tab closes for it.
 */
function closeTabsOf(tabs: EditorTabsState, item: ProjectItemReference, project: Project): EditorTabsState {
  const { kind, name, extensionName = '' } = item;
  if (kind === 'extension') return closeEventsFunctionsExtensionTabs(tabs, name);
  if (kind === 'custom-object') return closeCustomObjectTab(tabs, extensionName, name);
  // `getLayout` is only called for a scene that the project still has. Otherwise the tabs are
  // found by name.
  if (kind === 'scene' && project.hasLayoutNamed(name)) return closeLayoutTabs(tabs, project.getLayout(name));
  return closeItemTabs(tabs, tabKinds[kind] ?? [], getTabName(item));
}

/**
 * Expects both references to have the same kind and extension, which `followProjectItems` checks
 * for the extension. Renaming Harbor reaches the tabs of its objects too, so it needs its own
 * function.
 */
function renameTabsOf(
  tabs: EditorTabsState,
  from: ProjectItemReference,
  to: ProjectItemReference,
): EditorTabsState {
  if (from.kind === 'extension') return renameExtensionTabs(tabs, from.name, to.name);
  if (from.kind === 'custom-object')
    return renameCustomObjectTab(tabs, from.extensionName ?? '', from.name, to.name);
  return renameItemTabs(tabs, tabKinds[from.kind] ?? [], getTabName(from), getTabName(to));
}

/**
 * Null when the extension has no open tab, or when its editor isn't there yet.
 */
const getExtensionEditor = ({ store }: Frame, extensionName = ''): EditorContainer | null =>
  getEditorTabOpenedWithKey(
    store.getState().editorTabs,
    getEditorTabKey('events functions extension', extensionName),
  )?.editorTab.editorRef.current ?? null;

function unloadExtension({ store, getServices }: Frame, extensionName: string): void {
  const { currentProject } = store.getState();
  if (currentProject)
    getServices().extensions.unloadProjectEventsFunctionsExtension(currentProject, extensionName);
}

/** Afterwards, no editor shows them any more. */
function releaseItems(frame: Frame, project: Project, items: readonly ProjectItemReference[]): void {
  const { store } = frame;
  // Comes before the tabs close, because an editor can only be told of the deletion while it is
  // still there.
  for (const item of items) {
    if (item.kind === 'extension') unloadExtension(frame, item.name);
    else getExtensionEditor(frame, item.extensionName)?.onWillDeleteExtensionItem?.(item);
  }
  const { editorTabs } = store.getState();
  // Each item works on the tabs that the one before it left, so one rendering is enough for the
  // whole list.
  const remaining = items.reduce((tabs, item) => closeTabsOf(tabs, item, project), editorTabs);
  // Closing only takes tabs away, so comparing the counts shows whether something changed. Without
  // a closed tab there is no rendering.
  if (getAllEditorTabs(remaining).length < getAllEditorTabs(editorTabs).length)
    store.updateAndRender({ editorTabs: remaining });
  for (const { kind, name } of items)
    if (kind === 'scene' || kind === 'external-layout') forgetPreviewStart(frame, kind, name);
}

/**
 * Runs after the project has the new name. The extension is therefore unloaded under the old one,
 * by which it was known.
 */
function followRename(frame: Frame, from: ProjectItemReference, to: ProjectItemReference): void {
  if (from.kind === 'extension') unloadExtension(frame, from.name);
  frame.store.update(({ editorTabs }) => ({ editorTabs: renameTabsOf(editorTabs, from, to) }));
  if (from.kind === 'scene' || from.kind === 'external-layout')
    renamePreviewStart(frame, from.kind, from.name, to.name);
}

/** What the game in the in-game editor has to load again. Tools also report the edits that this is a part of. */
function getHotReloadRequest(
  { from, to }: ProjectItemChange,
  origin: ProjectEdit['origin'],
): Partial<HotReloadRequest> | null {
  const isTool = origin === 'tool';
  // A change without `from` adds an item, one without `to` deletes it, and one with both renames
  // it. The kind is taken from whichever is there.
  switch ((from ?? to)?.kind) {
    case 'scene':
      if (!from) return { reasons: ['added-scene'] };
      // Null for a deleted scene and for one that a tool renamed.
      return to && !isTool ? { reasons: ['renamed-scene'] } : null;
    case 'external-layout':
      if (!from) return { reasons: ['added-external-layout'] };
      return to && { reasons: ['renamed-external-layout'] };
    case 'extension':
      return from && to && isTool ? { reasons: ['renamed-extension-item'] } : null;
    case 'custom-object':
      // For Boat renamed to Ship, a tool gives "renamed-extension-item" and an editor
      // "renamed-custom-object". Adding an object asks for nothing.
      if (from && to) return { reasons: [isTool ? 'renamed-extension-item' : 'renamed-custom-object'] };
      return from && !isTool ? { shouldHardReload: true, reasons: ['deleted-custom-object'] } : null;
    case 'custom-object-variant':
      return from && !to && !isTool ? { reasons: ['deleted-custom-object-variant'] } : null;
    default:
      return null;
  }
}

/** Returns the function that stops it. */
export function followProjectItems(frame: Frame): () => void {
  // Compares at the time of each edit, so the subscriptions stay right when another project is
  // opened.
  const isOpen = (project: Project) => project === frame.store.getState().currentProject;
  const stopReleasing = subscribeToRemovals((items, { place: { project } }) => {
    if (isOpen(project)) releaseItems(frame, project, items);
  });
  const stopFollowing = subscribeToEdits(({ items = [], target, origin }) => {
    if (items.length === 0 || !isOpen(target.place.project)) return;
    // An item that goes to another extension is no rename here. Its old tabs are closed through
    // the removals instead.
    for (const { from, to } of items)
      if (from && to && from.extensionName === to.extensionName) followRename(frame, from, to);
    // Keyed by the first reason, so that an edit with three new scenes reloads the game once and
    // not three times. Changes that need no reload share one key with an empty request, which is
    // skipped below.
    const requests = new Map(
      items.map((item) => {
        const request = getHotReloadRequest(item, origin);
        return [request?.reasons?.[0], request];
      }),
    );
    for (const request of requests.values())
      if (request) notifyInGameEditor(frame, { shouldReload: true, ...request });
  });
  return () => {
    stopReleasing();
    stopFollowing();
  };
}
