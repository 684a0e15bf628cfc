import type { InitialInstance, InitialInstancesContainer, Project } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import type { Point } from '@editor/geometry/Point';
import { getSnappingGrid, snapOrRoundPosition } from '../geometry/snapping';
import type { ScenePoint } from '../geometry/ViewPosition';
import type { SceneEditor } from '../model/SceneEditor';
import { runInstanceAddedHooks } from './objectTypeHooks';
import { followInstancesSelection } from './selection';
import { getFocusPoint } from './view';

/** The range of all instances, or of those on one layer; 0 without any. */
export function getZOrderRange(container: InitialInstancesContainer, layer?: string) {
  const finder = new vn.HighestZOrderFinder();
  if (layer !== undefined) finder.restrictSearchToLayer(layer);
  container.iterateOverInstances(finder);
  const range = { lowest: finder.getLowestZOrder(), highest: finder.getHighestZOrder() };
  finder.delete();
  return range;
}

interface SerializedInstancesOptions {
  project: Project;
  instancesContainer: InitialInstancesContainer;
  /** Subtracted from the position of every record. */
  copyReferential: Point;
  serializedInstances: readonly JsonRecord[];
  /** The copies keep their order among themselves, above everything else. */
  addInstancesInTheForeground?: boolean;
  /** Records of other objects are left out. */
  doesObjectExistInContext?(objectName: string): boolean;
  /** Copies of other layers go to the base layer. */
  doesLayerExistInContext?(layerName: string): boolean;
}

/** Inserts copies, each with an identifier of its own. Throws for a damaged record, and then inserts none. */
export function addSerializedInstancesToContainer(options: SerializedInstancesOptions): InitialInstance[] {
  const { project, instancesContainer, copyReferential } = options;
  const foreground = options.addInstancesInTheForeground
    ? getZOrderRange(instancesContainer).highest + 1
    : null;
  const records = options.serializedInstances.filter(
    (record) => options.doesObjectExistInContext?.(String(record['name'])) ?? true,
  );
  const copies: InitialInstance[] = [];
  try {
    for (const record of records) {
      const copy = instancesContainer.insertNewInitialInstance();
      copies.push(copy);
      copy.load({ ...record, persistentUuid: copy.persistentUuid }, project);
      if (options.doesLayerExistInContext?.(copy.layer) === false) copy.setLayer('');
      copy.setX(copy.x - copyReferential.x);
      copy.setY(copy.y - copyReferential.y);
    }
  } catch (error) {
    const unwanted = new Set(copies);
    instancesContainer.removeInstances((instance) => unwanted.has(instance));
    throw error;
  }
  if (foreground !== null) {
    const lowest = copies.reduce((zOrder, copy) => Math.min(zOrder, copy.zOrder), Infinity);
    for (const copy of copies) copy.setZOrder(copy.zOrder - lowest + foreground);
  }
  return copies;
}

export function placeInstances(
  editor: SceneEditor,
  instances: readonly InitialInstance[],
  position: ScenePoint,
): void {
  const { x, y } = snapOrRoundPosition(position, getSnappingGrid(editor.state.instancesEditorSettings));
  for (const instance of instances) {
    instance.setX(x);
    instance.setY(y);
  }
}

/** One instance of each object, on the chosen layer and above everything. The caller reports the edit. */
export function insertInstances(
  editor: SceneEditor,
  position: ScenePoint,
  objectNames: readonly string[],
): InitialInstance[] {
  const { initialInstances } = editor.target;
  const zOrder = getZOrderRange(initialInstances).highest + 1;
  const instances = objectNames.map((name) => {
    const instance = initialInstances.insertNewInitialInstance();
    instance.setObjectName(name);
    instance.setLayer(editor.getChosenLayerName());
    instance.setZOrder(zOrder);
    return instance;
  });
  placeInstances(editor, instances, position);
  return instances;
}

/**
 * For instances that a drag shows, and that don't stay. They die a moment later: a tool may be about to change all that it
 * has found in the scene.
 */
export function takeOutInstances({ target }: SceneEditor, unwanted: readonly InitialInstance[]): void {
  if (unwanted.length === 0) return;
  const { initialInstances: list } = target;
  const taken = new Set(unwanted);
  list.adopt(list.instances.filter((instance) => !taken.has(instance)));
  queueMicrotask(() => {
    for (const instance of taken) instance.destroy();
  });
}

/** Records instances that were just inserted, however they came, as one step. */
export function recordAddedInstances(editor: SceneEditor, instances: readonly InitialInstance[]): void {
  runInstanceAddedHooks(editor, instances);
  const { layersContainer } = editor.target;
  const isHidden = (name: string) =>
    layersContainer.hasLayerNamed(name) && !layersContainer.getLayer(name).getVisibility();
  const hiddenLayer = instances.find(({ layer }) => isHidden(layer))?.layer;
  if (hiddenLayer !== undefined)
    editor.store.update({ invisibleLayerOnWhichInstancesHaveJustBeenAdded: hiddenLayer });
  editor.editInstances(undefined, { type: 'ADD', changed: instances });
}

/** What the user does next, such as pressing Delete, is meant for them. */
export function addAndSelect(editor: SceneEditor, instances: readonly InitialInstance[]): void {
  if (instances.length === 0) return;
  recordAddedInstances(editor, instances);
  editor.instancesSelection.selectInstances({ instances, multiSelect: false });
  followInstancesSelection(editor);
}

export function addInstanceOnTheScene(editor: SceneEditor, objectName: string): void {
  const position = editor.view.toSceneCoordinates(getFocusPoint(editor));
  addAndSelect(editor, insertInstances(editor, position, [objectName]));
}

export function createNewObjectAndInstanceUnderCursor(editor: SceneEditor): void {
  const [x = 0, y = 0] = editor.shownInGameEditor?.getLastContextMenuScenePosition() ?? [];
  editor.ensureEditorVisible('objects-list');
  editor.openDialog('newObject', {
    instancePosition: editor.canvas?.getLastContextMenuSceneCoordinates() ?? { x, y },
  });
}
