/*
 * Opens project items in editor tabs and makes them visible. The other functions all end in
 * openTab, which updates the tabs in the store and then reveals the tab's window or drawer.
 * Instructions and extension parts first pass through findExtension, so that no tab is opened for
 * an extension that the project doesn't have.
 */
import type { EventsFunctionsExtension } from '@core/library';
import { getFunctionNameFromType } from '@editor/extensions/functionTypes';
import type { OpenLayoutOptions } from '@editor/workbench/useNavigation';
import { getEditorTabOpenedWithKey } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { getEditorTabKey, type OpenEditorTabOptions, openEditorTab } from '../tabs/openEditorTab';
import { focusWindowOf } from './popOuts';

export function openTab({ store }: Frame, options: OpenEditorTabOptions): void {
  store.update(({ editorTabs }) => ({ editorTabs: openEditorTab(editorTabs, options) }));
  const key = getEditorTabKey(options.kind, options.projectItemName ?? '');
  // Looked up in the updated state, since the tab may sit in any pane or its own window. A tab
  // that shouldn't get the focus leaves windows and drawers as they are.
  const opened = getEditorTabOpenedWithKey(store.getState().editorTabs, key);
  if (!opened || options.dontFocusTab) return;
  const { editorTab, paneIdentifier: pane } = opened;
  focusWindowOf(editorTab);
  // A side pane may be shown as a drawer, so its flag is set too, or the tab could stay hidden.
  if (pane === 'left' || pane === 'right')
    store.update(({ openDrawers }) => ({ openDrawers: { ...openDrawers, [pane]: true } }));
}

/** Opens a scene and its events. */
export function openLayout(
  frame: Frame,
  projectItemName: string,
  { openEventsEditor = true, openSceneEditor = true, focusWhenOpened = 'scene' }: OpenLayoutOptions = {},
): void {
  // By default both tabs open and the scene gets the focus. A caller that turns the scene editor
  // off must pass 'events' as focusWhenOpened, or the events tab opens in the background.
  if (openSceneEditor)
    openTab(frame, { kind: 'layout', projectItemName, dontFocusTab: focusWhenOpened !== 'scene' });
  if (openEventsEditor)
    openTab(frame, { kind: 'layout events', projectItemName, dontFocusTab: focusWhenOpened !== 'events' });
}

/** The part of an extension that its editor shows: a function, of the extension itself or of one of the others. */
export interface ExtensionPart {
  functionName?: string | null;
  behaviorName?: string | null;
  objectName?: string | null;
}

export function openEventsFunctionsExtension(
  frame: Frame,
  projectItemName: string,
  { functionName, behaviorName, objectName }: ExtensionPart = {},
): void {
  const kind = 'events functions extension';
  const { editorTabs } = frame.store.getState();
  // Undefined or null if the extension has no tab yet or its editor isn't mounted.
  const editor = getEditorTabOpenedWithKey(editorTabs, getEditorTabKey(kind, projectItemName))?.editorTab
    .editorRef.current;
  // An editor that is already mounted is told directly what to select, while a new one gets the
  // same names through the initial props below. A function takes precedence, with the behavior or
  // object as its owner.
  if (functionName)
    editor?.selectEventsFunctionByName?.(functionName, behaviorName ?? null, objectName ?? null);
  else if (behaviorName) editor?.selectEventsBasedBehaviorByName?.(behaviorName);
  else if (objectName) editor?.selectEventsBasedObjectByName?.(objectName);
  openTab(frame, {
    kind,
    projectItemName,
    extraEditorProps: {
      initiallyFocusedFunctionName: functionName,
      initiallyFocusedBehaviorName: behaviorName,
      initiallyFocusedObjectName: objectName,
    },
  });
}

function findExtension({ store }: Frame, name: string): EventsFunctionsExtension | null {
  const { currentProject } = store.getState();
  if (!currentProject) return null;
  if (currentProject.hasEventsFunctionsExtensionNamed(name))
    return currentProject.getEventsFunctionsExtension(name);
  // Reached with a project open but no such extension. Without a project the result is null and no
  // warning is logged.
  console.warn(`Extension with name=${name} can not be opened (no editor for this)`);
  return null;
}

/** Shows the events behind an instruction or expression: `Extension::Function` or `Extension::Owner::Function`. */
export function openInstructionOrExpression(frame: Frame, type: string): void {
  const { extensionName, behaviorName: ownerName, name: functionName } = getFunctionNameFromType(type);
  const extension = findExtension(frame, extensionName);
  if (!extension) return;
  // The type doesn't say what kind of owner it names, so the extension is asked, behaviors first.
  // If Owner is an object in Extension::Owner::Function, objectName is Owner and behaviorName
  // null. For an unknown owner both are null.
  const isBehavior = !!ownerName && extension.getEventsBasedBehaviors().has(ownerName);
  const isObject = !!ownerName && !isBehavior && extension.getEventsBasedObjects().has(ownerName);
  openEventsFunctionsExtension(frame, extensionName, {
    functionName,
    behaviorName: isBehavior ? ownerName : null,
    objectName: isObject ? ownerName : null,
  });
}

export function openExtensionPart(frame: Frame, extensionName: string, part: ExtensionPart): void {
  if (findExtension(frame, extensionName)) openEventsFunctionsExtension(frame, extensionName, part);
}
