/*
 * Finds, adds, moves, renames and configures the layers of a scene target. Changes go through
 * `edit` with a target from getLayersEditTarget, which names one layer when its properties change
 * and none when the list does. Names are made unique before a layer is inserted or renamed, since
 * instances refer to their layer by name. Removal isn't done here: askToRemoveLayer only opens the
 * dialog for it.
 */
import type { Layer } from '@core/library';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { edit } from '@editor/project/edits/edit';
import { insertLayer, setLayerName } from '@editor/project/layerEdits';
import { generateUniqueName } from '@foundation/generateUniqueName';
import type { SceneEditor } from '../model/SceneEditor';
import type { SceneTarget } from '../model/SceneTarget';

/** Without a layer, it stands for the list of layers. */
export const getLayersEditTarget = (place: SceneTarget, layer?: Layer): EditTarget<'layers'> => ({
  kind: 'layers',
  place,
  layer,
});

export const findLightingLayer = ({ layersContainer }: SceneTarget): Layer | undefined =>
  layersContainer.layers.find((layer) => layer.isLightingLayer());

const getUniqueLayerName = ({ layersContainer }: SceneTarget, name: string) =>
  generateUniqueName(name, (each) => layersContainer.hasLayerNamed(each));

export const addLayer = (target: SceneTarget): Layer =>
  edit({ ...getLayersEditTarget(target), isNewTypeUsed: true }, () =>
    insertLayer(target.layersContainer, getUniqueLayerName(target, 'Layer')),
  );

/** `ambientLight` is a gray level, from 0 to 255. */
export function addLightingLayer(target: SceneTarget, ambientLight: number): Layer {
  const { layersContainer } = target;
  const name = getUniqueLayerName(target, 'Lighting');
  return edit({ ...getLayersEditTarget(target), isNewTypeUsed: true }, () => {
    // The count is the index after the last layer, so the lighting layer goes on top. Its name is
    // unique, so the next line surely gets this one.
    layersContainer.insertNewLayer(name, layersContainer.getLayersCount());
    const layer = layersContainer.getLayer(name);
    layer.setLightingLayer(true);
    layer.setFollowBaseLayerCamera(true);
    layer.setAmbientLightColor(ambientLight, ambientLight, ambientLight);
    return layer;
  });
}

export const setLayerVisibility = (target: SceneTarget, layer: Layer, isVisible: boolean): void =>
  edit(getLayersEditTarget(target, layer), () => layer.setVisibility(isVisible));

export const setLayerLocked = (target: SceneTarget, layer: Layer, isLocked: boolean): void =>
  edit(getLayersEditTarget(target, layer), () => layer.setLocked(isLocked));

/** Events and instances follow. The base layer can't be renamed. */
export function renameLayer(target: SceneTarget, layer: Layer, wantedName: string): void {
  const oldName = layer.getName();
  if (!oldName || !wantedName || wantedName === oldName) return;
  // The layer still has its old name here and would count as a conflict with itself: without the
  // check above, renaming "Top" to "Top" would give "Top2".
  const newName = getUniqueLayerName(target, wantedName);
  // Passing both names along lets steps that remember the old one follow, so undoing an earlier
  // move brings an instance back to the renamed layer.
  edit(getLayersEditTarget(target, layer), () => setLayerName(target, layer, newName), {
    refactors: true,
    renamedLayer: { oldName, newName },
  });
}

export function moveLayer(target: SceneTarget, layer: Layer, side: 'above' | 'below', other: Layer): void {
  const { layersContainer } = target;
  const from = layersContainer.getLayerPosition(layer.getName());
  // The gap is counted with the moved layer still in the list. Taking that layer out lowers the
  // gaps above it by one. In '', Top, Layer, moving '' above Top gives from 0 and gap 2, so it
  // goes to 1.
  const gap = layersContainer.getLayerPosition(other.getName()) + (side === 'above' ? 1 : 0);
  const to = gap > from ? gap - 1 : gap;
  // Dropping a layer where it already is makes no edit.
  if (to !== from) edit(getLayersEditTarget(target), () => layersContainer.moveLayer(from, to));
}

/** For a scene, the instances of its external layouts count too. */
export const countLayerInstances = (
  { project, layout, initialInstances }: SceneTarget,
  name: string,
): number =>
  layout
    ? vn.WholeProjectRefactorer.getLayoutAndExternalLayoutLayerInstancesCount(project, layout, name)
    : initialInstances.getLayerInstancesCount(name);

export function askToRemoveLayer(editor: SceneEditor, layer: Layer): void {
  // The base layer has an empty name and can't be removed, so no dialog opens for it.
  if (layer.getName()) editor.openDialog('layerRemove', { layer });
}
