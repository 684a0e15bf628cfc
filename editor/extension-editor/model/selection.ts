import {
  type ExtensionScope,
  getEntity,
  getFunctionsContainer,
} from '@editor/extensions/edits/ExtensionScope';
import { subscribeToEdits } from '@editor/project/edits/edit';
import type { ProjectItemReference, ProjectItemType } from '@editor/project/items/ProjectItemChange';
import { isTextInputFocused } from '@foundation/preferences/shortcuts';
import { getActiveWindow } from '@foundation/window/activeWindow';
import { isFocusOutsideEditorFrame } from '@ui/keyboard/isFocusOutsideEditorFrame';
import type { ExtensionEditor } from './ExtensionEditor';

/** A function, behavior or object. A method is named with its owner. */
export interface ItemNames {
  functionName?: string | null;
  behaviorName?: string | null;
  objectName?: string | null;
}

const isSameScope = (a: ExtensionScope, b: ExtensionScope): boolean =>
  getEntity(a) === getEntity(b) && (a.eventsFunction ?? null) === (b.eventsFunction ?? null);

const makeSelection = ({ containers }: ExtensionEditor, selection: ExtensionScope) => ({
  selection,
  projectScopedContainersAccessor: containers.makeAccessor(selection),
});

export function select(editor: ExtensionEditor, selection: ExtensionScope): void {
  if (isSameScope(editor.selection, selection)) return;
  // The fields stay for the next function: text that is still being typed must go to this one.
  const focused = getActiveWindow().document.activeElement;
  if (focused?.matches('.function-parameters :is(input, textarea)')) (focused as HTMLElement).blur();
  editor.reloader.commitEdits();
  editor.store.update(makeSelection(editor, selection));
}

/** Returns once no pane shows what was selected, so that it can be destroyed. */
export function clearSelection(editor: ExtensionEditor): void {
  editor.reloader.commitEdits();
  editor.store.updateAndRender(makeSelection(editor, editor.scope));
}

/** Null when the extension has no such item. */
function findItem(scope: ExtensionScope, { functionName, behaviorName, objectName }: ItemNames) {
  const behaviors = scope.eventsFunctionsExtension.getEventsBasedBehaviors();
  const objects = scope.eventsFunctionsExtension.getEventsBasedObjects();
  let owner = scope;
  if (behaviorName) {
    if (!behaviors.has(behaviorName)) return null;
    owner = { ...scope, eventsBasedBehavior: behaviors.get(behaviorName) };
  } else if (objectName) {
    if (!objects.has(objectName)) return null;
    owner = { ...scope, eventsBasedObject: objects.get(objectName) };
  }
  if (!functionName) return owner;
  const functions = getFunctionsContainer(owner);
  if (!functions.hasEventsFunctionNamed(functionName)) return null;
  return { ...owner, eventsFunction: functions.getEventsFunction(functionName) };
}

export function selectByName(editor: ExtensionEditor, names: ItemNames): void {
  const item = findItem(editor.scope, names);
  if (item) select(editor, item);
}

/** Before an item is destroyed: returns once no pane shows it. The owner of a method stays selected. */
export function deselectIfSelected(editor: ExtensionEditor, item: ExtensionScope): void {
  const { selection } = editor;
  const isSelected = item.eventsFunction
    ? item.eventsFunction === selection.eventsFunction
    : getEntity(item) === getEntity(selection);
  if (!isSelected) return;
  const remaining = item.eventsFunction ? { ...selection, eventsFunction: null } : editor.scope;
  editor.store.updateAndRender({ ...makeSelection(editor, remaining), dialog: null });
}

function findReferredItem(editor: ExtensionEditor, reference: ProjectItemReference): ExtensionScope | null {
  const { kind, name, behaviorName, objectName } = reference;
  const names: Partial<Record<ProjectItemType, ItemNames>> = {
    function: { functionName: name, behaviorName, objectName },
    'custom-behavior': { behaviorName: name },
    'custom-object': { objectName: name },
  };
  return names[kind] ? findItem(editor.scope, names[kind]) : null;
}

export function deselectItem(editor: ExtensionEditor, reference: ProjectItemReference): void {
  const item = findReferredItem(editor, reference);
  if (item) deselectIfSelected(editor, item);
}

/** Whether the user types in the tab, or has a dialog, a menu or a popover open: another selection would end that. */
function isInUse({ area: { current: area } }: ExtensionEditor): boolean {
  if (!area) return false;
  const page = area.ownerDocument;
  return isFocusOutsideEditorFrame(page) || (isTextInputFocused(page) && area.contains(page.activeElement));
}

/** Selects the function or behavior that a tool has renamed. Returns the function that stops it. */
export const showRenamedItems = (editor: ExtensionEditor): (() => void) =>
  subscribeToEdits(({ origin, items = [] }) => {
    if (origin !== 'tool') return;
    for (const { from, to } of items) {
      if (!from || !to || to.extensionName !== editor.extension.getName() || to.kind === 'custom-object')
        continue;
      const item = findReferredItem(editor, to);
      if (item && !isInUse(editor)) select(editor, item);
    }
  });

/** Tools and imports replace items: finds the selection again by name. Returns the function that stops it. */
export function keepSelectionAlive(editor: ExtensionEditor): () => void {
  let names: ItemNames = {};
  const follow = () => {
    const { eventsFunction, eventsBasedBehavior, eventsBasedObject } = editor.selection;
    if (!editor.extension.isAlive) return;
    if ([eventsFunction, eventsBasedBehavior, eventsBasedObject].some((item) => item && !item.isAlive)) {
      const found = findItem(editor.scope, names) ?? findItem(editor.scope, { ...names, functionName: null });
      editor.store.update({ ...makeSelection(editor, found ?? editor.scope), dialog: null });
    } else
      names = {
        functionName: eventsFunction?.getName(),
        behaviorName: eventsBasedBehavior?.getName(),
        objectName: eventsBasedObject?.getName(),
      };
  };
  follow();
  const stops = [editor.store.subscribe(follow), subscribeToEdits(follow)];
  return () => {
    for (const stop of stops) stop();
  };
}
