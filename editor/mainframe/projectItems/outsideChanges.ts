/*
 * Brings the editors in line with renames and deletions that happen outside them. A rename is
 * reported once the project has the new name; then tabs, preview starts and the game are updated.
 * A deletion is announced beforehand, and the caller should wait for the promise, since only then
 * are the tabs closed. Both ways change the tabs in the frame's store, and both turn to the open
 * editor of an extension for items without a tab of their own.
 */
import { makeObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import type {
  ExtensionItemToDelete,
  GameplayTestToDelete,
  RenamedProjectItem,
  SceneToDelete,
} from '@editor/project/projectItemChanges';
import type { EditorContainer } from '@editor/workbench/EditorContainer';
import { type EditorTabsState, getEditorTabOpenedWithKey } from '../EditorTabsState';
import type { Frame } from '../state/Frame';
import { forgetPreviewStart, renamePreviewStart } from '../state/PreviewState';
import {
  closeCustomObjectTab,
  closeEventsFunctionsExtensionTabs,
  closeItemTabs,
  closeLayoutTabs,
} from '../tabs/closeEditorTabs';
import { getEditorTabKey } from '../tabs/openEditorTab';
import { notifyInGameEditor } from './afterChange';
import { renameCustomObjectTab, renameExtensionTabs, renameItemTabs } from './renameItemTabs';
import { sceneTabKinds } from './renameProjectItems';

/* Reacts to changes that tools make in the project: the chat assistant, the command line... */

const getExtensionEditor = ({ store }: Frame, extensionName = ''): EditorContainer | null =>
  getEditorTabOpenedWithKey(
    store.getState().editorTabs,
    getEditorTabKey('events functions extension', extensionName),
  )?.editorTab.editorRef.current ?? null;

/**
 * Does nothing while no project is open.
 */
function unloadExtension({ store, getServices }: Frame, extensionName: string): void {
  const { currentProject } = store.getState();
  if (currentProject)
    getServices().extensions.unloadProjectEventsFunctionsExtension(currentProject, extensionName);
}

/** The tool has renamed the item in the project, and marks the project as changed. */
export function onProjectItemRenamedOutsideEditor(frame: Frame, item: RenamedProjectItem): void {
  const { kind, oldName, newName, extensionName, behaviorName, objectName } = item;
  const updateTabs = (change: (tabs: EditorTabsState) => EditorTabsState) =>
    frame.store.update(({ editorTabs }) => ({ editorTabs: change(editorTabs) }));
  // Shared by the renames inside extensions, which affect both the project data and the libraries
  // of the game.
  const reload = { shouldReloadProjectData: true, shouldReloadLibraries: true };
  switch (kind) {
    case 'custom-behavior':
      // Behaviors and functions have no tab of their own. If the extension is open, its editor
      // selects the item under the new name; otherwise there is nothing to do.
      getExtensionEditor(frame, extensionName)?.selectEventsBasedBehaviorByName?.(newName);
      break;
    case 'function':
      // A function can belong to a behavior, to an object or to neither. Null stands for the owner
      // that it doesn't have.
      getExtensionEditor(frame, extensionName)?.selectEventsFunctionByName?.(
        newName,
        behaviorName ?? null,
        objectName ?? null,
      );
      break;
    case 'extension':
      // By its old name, as that is what it was loaded under.
      unloadExtension(frame, oldName);
      updateTabs((tabs) => renameExtensionTabs(tabs, oldName, newName));
      notifyInGameEditor(frame, { ...reload, reasons: ['renamed-extension-item'] });
      break;
    case 'custom-object':
      // Tabs of custom objects are named after extension and object together, so without the
      // extension neither tabs nor game are touched.
      if (!extensionName) break;
      updateTabs((tabs) => renameCustomObjectTab(tabs, extensionName, oldName, newName));
      notifyInGameEditor(frame, { ...reload, reasons: ['renamed-extension-item'] });
      break;
    case 'scene':
      // Covers each kind of tab that a scene can have. No reload is requested, unlike for an
      // external layout.
      updateTabs((tabs) => renameItemTabs(tabs, sceneTabKinds, oldName, newName));
      renamePreviewStart(frame, kind, oldName, newName);
      break;
    case 'external-layout':
      updateTabs((tabs) => renameItemTabs(tabs, ['external layout'], oldName, newName));
      renamePreviewStart(frame, kind, oldName, newName);
      notifyInGameEditor(frame, { shouldReloadProjectData: true, reasons: ['renamed-external-layout'] });
      break;
    case 'gameplay-test':
      updateTabs((tabs) => renameItemTabs(tabs, ['gameplay-test'], oldName, newName));
  }
}

/** Resolves when no editor shows any more what is about to be deleted. */
async function closeTabs({ store }: Frame, close: (tabs: EditorTabsState) => EditorTabsState): Promise<void> {
  // As the function is async, the promise is fulfilled only after the store has updated and
  // rendered, and an error in there rejects it.
  store.updateAndRender(({ editorTabs }) => ({ editorTabs: close(editorTabs) }));
}

export async function onWillDeleteScene(frame: Frame, deletion: SceneToDelete): Promise<void> {
  if ('scene' in deletion) {
    const { scene } = deletion;
    // Read before the wait, so that the scene itself isn't needed again afterwards.
    const name = scene.getName();
    await closeTabs(frame, (tabs) => closeLayoutTabs(tabs, scene));
    // Comes last, with the tabs already closed, so that previews no longer start with a scene that
    // is about to go.
    forgetPreviewStart(frame, 'scene', name);
  } else {
    const name = deletion.externalLayout.getName();
    await closeTabs(frame, (tabs) => closeItemTabs(tabs, ['external layout'], name));
    forgetPreviewStart(frame, 'external-layout', name);
  }
}

export const onWillDeleteGameplayTest = (
  frame: Frame,
  { gameplayTestProjectItemName }: GameplayTestToDelete,
): Promise<void> =>
  closeTabs(frame, (tabs) => closeItemTabs(tabs, ['gameplay-test'], gameplayTestProjectItemName));

/**
 * Items without a tab of their own, such as functions, are finished after the first step: their
 * extension's editor is told, and none of the conditions below applies.
 */
export async function onWillDeleteExtensionItem(frame: Frame, item: ExtensionItemToDelete): Promise<void> {
  const { kind, extensionName, objectName = '', variantName = '' } = item;
  // Must come before tabs close. An extension is unloaded as a whole, while for a part of one the
  // editor that shows it gets the chance to let go of it.
  if (kind === 'extension') unloadExtension(frame, extensionName);
  else getExtensionEditor(frame, extensionName)?.onWillDeleteExtensionItem?.(item);

  if (kind === 'extension')
    await closeTabs(frame, (tabs) => closeEventsFunctionsExtensionTabs(tabs, extensionName));
  // Takes the tabs of the object's variants along, whereas deleting a single variant closes just
  // its own.
  if (kind === 'custom-object')
    await closeTabs(frame, (tabs) => closeCustomObjectTab(tabs, extensionName, objectName));
  if (kind === 'custom-object-variant') {
    // For the variant Old of Boat in Harbor this is "Harbor::Boat::Old", the name that its tab
    // has.
    const tabName = makeObjectTypeWithVariant({ extensionName, objectName, variantName });
    await closeTabs(frame, (tabs) => closeItemTabs(tabs, ['custom object'], tabName));
  }
}
