/** What is selected in the canvas and in the lists. The kind that was selected last fills the properties panel. */
import type { InitialInstance, Layer, ObjectGroup } from '@core/library';
import type { ObjectFolderOrObjectWithContext } from '@editor/project/objects/objectWithContext';
import type { SceneEditor } from '../model/SceneEditor';
import type { ObjectEditorTab } from '../model/SceneEditorState';
import { findObject } from '../model/SceneTarget';
import { focusOnSelection } from './view';

function findObjectItem({ target }: SceneEditor, name: string): ObjectFolderOrObjectWithContext | null {
  const { objectsContainer, globalObjectsContainer } = target;
  const container = [objectsContainer, globalObjectsContainer].find((each) => each?.hasObjectNamed(name));
  if (!container) return null;
  return {
    objectFolderOrObject: container.getRootFolder().getObjectNamed(name),
    global: container === globalObjectsContainer,
  };
}

/** To call after changing `instancesSelection`: the objects list follows with the object of the last instance. */
export function followInstancesSelection(editor: SceneEditor): void {
  const last = editor.instancesSelection.getSelectedInstances().at(-1);
  const item = last && findObjectItem(editor, last.objectName);
  const items = editor.state.selectedObjectFolderOrObjectsWithContext;
  // The list is only rendered again for another object.
  const isSame = items.length < 2 && items[0]?.objectFolderOrObject === item?.objectFolderOrObject;
  editor.store.update({
    lastSelectionType: 'instance',
    selectedObjectFolderOrObjectsWithContext: isSame ? items : item ? [item] : [],
    selectedLayer: null,
    selectedObjectGroup: null,
  });
}

/** Leaves out sealed instances, and those of locked or hidden layers. */
export function selectOnCanvas(
  editor: SceneEditor,
  instances: readonly InitialInstance[],
  multiSelect = false,
): void {
  const refusedLayers = editor.target.layersContainer.layers.filter(
    (layer) => layer.isLocked() || !layer.getVisibility(),
  );
  const layersLocks = new Set(refusedLayers.map(({ name }) => name));
  editor.instancesSelection.selectInstances({ instances, multiSelect, layersLocks });
  followInstancesSelection(editor);
}

export const selectAllInstances = (editor: SceneEditor): void =>
  selectOnCanvas(editor, editor.target.initialInstances.instances);

/** Selects even what the canvas refuses: sealed instances, and those of locked or hidden layers. */
export function setSelectedInstances(
  editor: SceneEditor,
  instances: readonly InitialInstance[],
  multiSelect = false,
): void {
  editor.instancesSelection.selectInstances({ instances, multiSelect, ignoreSeal: true });
  followInstancesSelection(editor);
}

/** From the instances list: the view follows. */
export function selectAndShowInstances(
  editor: SceneEditor,
  instances: readonly InitialInstance[],
  multiSelect: boolean,
): void {
  setSelectedInstances(editor, instances, multiSelect);
  focusOnSelection(editor);
}

export const deselectAll = (editor: SceneEditor): void => setSelectedInstances(editor, []);

export const selectInstancesOfObject = (editor: SceneEditor, objectName: string): void =>
  setSelectedInstances(
    editor,
    editor.target.initialInstances.instances.filter((instance) => instance.objectName === objectName),
  );

/** Global objects and those of the scene are never selected together: the first item decides. */
export function selectObjectsAndFolders(
  editor: SceneEditor,
  items: readonly ObjectFolderOrObjectWithContext[] = [],
): void {
  const alive = items.filter(({ objectFolderOrObject }) => objectFolderOrObject.isAlive);
  editor.store.update({
    selectedObjectFolderOrObjectsWithContext: alive.filter(({ global }) => global === alive[0]?.global),
    lastSelectionType: 'object',
    selectedLayer: null,
    selectedObjectGroup: null,
  });
}

export const getObjectsAmong = (items: readonly ObjectFolderOrObjectWithContext[]) =>
  items
    .map(({ objectFolderOrObject }) => objectFolderOrObject)
    .filter((item) => item.isAlive && !item.isFolder())
    .map((item) => item.getObject());

export const getSelectedObjects = ({ state }: SceneEditor) =>
  getObjectsAmong(state.selectedObjectFolderOrObjectsWithContext);

export const selectLayer = (editor: SceneEditor, selectedLayer: Layer | null): void =>
  editor.store.update({ selectedLayer, lastSelectionType: 'layer', selectedObjectGroup: null });

export const selectObjectGroup = (editor: SceneEditor, selectedObjectGroup: ObjectGroup | null): void =>
  editor.store.update({ selectedObjectGroup, lastSelectionType: 'objectGroup', selectedLayer: null });

export function editObjectInPropertiesPanel(editor: SceneEditor, objectName: string): void {
  const item = findObjectItem(editor, objectName);
  if (!item) return;
  selectObjectsAndFolders(editor, [item]);
  editor.ensureEditorVisible('properties');
}

export function editObjectByName(
  editor: SceneEditor,
  options: { objectName: string; initialTab?: ObjectEditorTab; shouldSelectTheObject?: boolean },
): void {
  const object = findObject(editor.target, options.objectName);
  const item = findObjectItem(editor, options.objectName);
  if (!object || !item) return;
  editor.openDialog('objectEditor', {
    object,
    global: item.global,
    initialTab: options.initialTab ?? 'properties',
  });
  if (options.shouldSelectTheObject) selectObjectsAndFolders(editor, [item]);
}

/** Each press takes back one thing: the drag, the chosen tile, the selection. */
export function cancelOrDeselect(editor: SceneEditor): void {
  if (editor.canvas?.cancelClickInterception()) return;
  if (editor.state.tileMapTileSelection) editor.store.update({ tileMapTileSelection: null });
  else deselectAll(editor);
}
