/** Changes to layers, with all that has to follow them in the rest of the project. */
import type { InitialInstancesContainer, Layer, LayersContainer } from '@core/library';
import { type EditPlace, isNamedVariant } from './edits/EditTarget';
import { type EditOptions, edit, refactorWithSteps } from './edits/edit';
import { addDefaultLightsToLayer } from './effects/defaultLights';

/** A scene, an external layout or a variant of a custom object. */
export interface LayersPlace extends EditPlace {
  layersContainer: LayersContainer;
  initialInstances: InitialInstancesContainer;
}

/**
 * Inserts a layer with the default lights. The name must be free. The caller reports the edit, with `isNewTypeUsed`,
 * because lights are effects.
 */
export function insertLayer(
  layersContainer: LayersContainer,
  name: string,
  position = layersContainer.getLayersCount(),
): Layer {
  layersContainer.insertNewLayer(name, position);
  const layer = layersContainer.getLayer(name);
  addDefaultLightsToLayer(layer);
  return layer;
}

/**
 * Renames the layer in events and instances, too. The name must be free. The caller reports the edit, with `refactors` and
 * `renamedLayer`.
 */
export function setLayerName(place: EditPlace, layer: Layer, newName: string): void {
  const oldName = layer.getName();
  layer.setName(newName);
  refactorWithSteps([oldName], () => renameLayerReferences(place, oldName, newName));
}
function renameLayerReferences(place: EditPlace, oldName: string, newName: string): void {
  const { project, layout, eventsFunctionsExtension, eventsBasedObject } = place;
  if (layout) vn.WholeProjectRefactorer.renameLayerInScene(project, layout, oldName, newName);
  else if (eventsFunctionsExtension && eventsBasedObject)
    vn.WholeProjectRefactorer.renameLayerInEventsBasedObject(
      project,
      eventsFunctionsExtension,
      eventsBasedObject,
      oldName,
      newName,
      place.eventsBasedObjectVariant ?? undefined,
    );
}

/** Only rewrites the events: the caller reports the edit, with `refactors`. */
export function renameLayerEffect(place: EditPlace, layer: Layer, oldName: string, newName: string): void {
  if (isNamedVariant(place)) return;
  const { project, layout, eventsFunctionsExtension, eventsBasedObject } = place;
  refactorWithSteps([oldName], () => {
    if (layout) vn.WholeProjectRefactorer.renameLayerEffectInScene(project, layout, layer, oldName, newName);
    else if (eventsFunctionsExtension && eventsBasedObject)
      vn.WholeProjectRefactorer.renameLayerEffectInEventsBasedObject(
        project,
        eventsFunctionsExtension,
        eventsBasedObject,
        layer,
        oldName,
        newName,
      );
  });
}

/** Its instances move to the layer named `heir`; with null, they are removed too. */
export function removeLayer(
  place: LayersPlace,
  layer: Layer,
  heir: string | null,
  options?: EditOptions,
): void {
  const { project, layout, eventsBasedObject, eventsBasedObjectVariant: variant, layersContainer } = place;
  const name = layer.getName();
  const refactorer = vn.WholeProjectRefactorer;
  const target = { kind: 'layers', place } as const;
  const remove = () => {
    let zOrderShift = 0;
    if (layout) {
      if (heir === null) refactorer.removeLayerInScene(project, layout, name);
      else zOrderShift = refactorer.mergeLayersInScene(project, layout, name, heir);
    } else if (eventsBasedObject && variant) {
      if (heir === null) refactorer.removeLayerInEventsBasedObject(eventsBasedObject, name, variant);
      else zOrderShift = refactorer.mergeLayersInEventsBasedObject(eventsBasedObject, name, heir, variant);
    }
    layersContainer.removeLayer(name);
    if (heir !== null)
      edit(target, undefined, { renamedLayer: { oldName: name, newName: heir, zOrderShift } });
  };
  edit(target, remove, { ...options, refactors: true });
}
