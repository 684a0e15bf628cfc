import type { InitialInstance } from '@core/library';
import { openHistory, type ProjectEdit, subscribeToEdits } from '@editor/project/edits/edit';
import type { SceneEditor } from './SceneEditor';

const historyMaxSize = 50;

/** Records the history of the editor's instances and keeps it in step with all edits. Returns what ends this. */
export function followProject(editor: SceneEditor): () => void {
  const closeHistory = openHistory(editor.instancesTarget, historyMaxSize);
  const unsubscribe = subscribeToEdits((edit) => {
    if (!editor.target.initialInstances.isAlive || !editor.target.objectsContainer.isAlive) return;
    onEdit(editor, edit);
  });
  // A painting tool belongs to the tile map that it was chosen for.
  const stopFollowingSelection = editor.instancesSelection.changed.subscribe(() => {
    if (editor.state.tileMapTileSelection) editor.store.update({ tileMapTileSelection: null });
  });
  return () => {
    stopFollowingSelection();
    unsubscribe();
    closeHistory();
  };
}

function onEdit(editor: SceneEditor, { target, changed, refactors }: ProjectEdit): void {
  dropDeletedItems(editor);
  if (refactors || target.kind === 'extensions') resetInstanceRenderers(editor);
  else if (target.kind === 'instances' && target.instances === editor.target.initialInstances)
    editor.measurer.invalidate(changed as ReadonlySet<InitialInstance> | undefined);
  else if (target.kind === 'events' || target.kind === 'variables') return;
  // Any object may be, or contain, the custom object that was edited.
  else if (target.place.eventsBasedObject) resetInstanceRenderers(editor);
  else if (target.kind === 'objects')
    resetInstanceRenderers(editor, target.object?.isAlive ? target.object.getName() : undefined);
  // Layers and the background are read at each drawing.
  else editor.measurer.invalidate([]);
}

/** Draws and measures the instances of an object anew; without a name, all of them. */
function resetInstanceRenderers(editor: SceneEditor, objectName?: string): void {
  const { instances } = editor.target.initialInstances;
  editor.objectChanged.emit(objectName);
  editor.measurer.invalidate(
    objectName === undefined ? undefined : instances.filter((instance) => instance.objectName === objectName),
  );
}

/** Nothing that was deleted stays selected or open in a dialog. */
function dropDeletedItems({ instancesSelection, store, state, target }: SceneEditor): void {
  instancesSelection.cleanNonExistingInstances();

  const items = state.selectedObjectFolderOrObjectsWithContext;
  const aliveItems = items.filter(({ objectFolderOrObject }) => objectFolderOrObject.isAlive);
  if (aliveItems.length < items.length)
    store.update({ selectedObjectFolderOrObjectsWithContext: aliveItems });
  if (state.selectedLayer?.isAlive === false) store.update({ selectedLayer: null });
  if (!state.chosenLayer.isAlive) store.update({ chosenLayer: target.layersContainer.getLayer('') });
  if (state.selectedObjectGroup?.isAlive === false) store.update({ selectedObjectGroup: null });

  const isDead = ([key, value]: [string, unknown]) =>
    value instanceof Object && 'isAlive' in value && !value.isAlive && key !== 'origin';
  const dialogs = Object.entries(state.dialogs);
  const aliveDialogs = dialogs.filter(([, options]) => !Object.entries(options).some(isDead));
  if (aliveDialogs.length < dialogs.length) store.update({ dialogs: Object.fromEntries(aliveDialogs) });
}
