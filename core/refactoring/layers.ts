import type { EventsScope } from '../events/EventsScope';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { NameUse } from '../expressions/names';
import { parseExpression } from '../expressions/parse';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { Layer } from '../model/layers/Layer';
import type { Layout } from '../model/layouts/Layout';
import type { vnObject } from '../model/objects/vnObject';
import type { Project } from '../model/project/Project';
import { instancesOf } from './objectPlaces';
import { renameInBehaviors } from './propertyValues';
import { type Renaming, renameInEvents } from './renameInEvents';

/* Layers and their effects have their new name already when these are called. */

export const renameLayerInScene = (
  project: Project,
  layout: Layout,
  oldName: string,
  newName: string,
): void =>
  renameLayer(project, isIn(layout), layout.objects.objects, instancesOf(project, layout), {
    oldName,
    newName,
  });

/** Only of the default variant: the others have layers of their own. */
export const renameLayerInEventsBasedObject = (
  project: Project,
  _extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  oldName: string,
  newName: string,
): void => {
  const { objects, instances } = object.defaultVariant;
  renameLayer(project, isIn(object), objects.objects, [instances], { oldName, newName });
};

function renameLayer(
  project: Project,
  isKnownIn: (scope: EventsScope) => boolean,
  objects: readonly vnObject[],
  instances: readonly InitialInstancesContainer[],
  renaming: Renaming,
): void {
  renameInEvents(project, renaming, isKnownIn, (use) => use.kind === 'value' && use.place.type === 'layer');
  moveToLayer(objects, instances, renaming.oldName, renaming.newName);
}

export const renameLayerEffectInScene = (
  project: Project,
  layout: Layout,
  layer: Layer,
  oldName: string,
  newName: string,
): void => renameInEvents(project, { oldName, newName }, isIn(layout), isEffectOf(layer));

export const renameLayerEffectInEventsBasedObject = (
  project: Project,
  _extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  layer: Layer,
  oldName: string,
  newName: string,
): void => renameInEvents(project, { oldName, newName }, isIn(object), isEffectOf(layer));

const isIn =
  (owner: Layout | EventsBasedObject) =>
  ({ place }: EventsScope): boolean =>
    place.layout === owner || place.object === owner;

/** The layer is chosen in the parameter before; an empty text is the base layer. */
const isEffectOf =
  ({ name }: Layer) =>
  (use: NameUse): boolean => {
    if (use.kind !== 'value' || use.place.type !== 'layerEffectName') return false;
    const layer = parseExpression(use.place.siblings[use.place.index - 1] ?? '').root;
    return layer.kind === 'text' ? layer.value === name : layer.kind === 'empty' && name === '';
  };

// --- A layer goes, with its instances or after they moved. What has chosen it moves to the other or the base
// layer. Events keep naming it, like removed objects.

export const removeLayerInScene = (project: Project, layout: Layout, layerName: string): void =>
  removeLayer(layout.objects.objects, instancesOf(project, layout), layerName);
export const removeLayerInEventsBasedObject = (
  { defaultVariant: { objects, instances } }: EventsBasedObject,
  layerName: string,
): void => removeLayer(objects.objects, [instances], layerName);

export const mergeLayersInScene = (
  project: Project,
  layout: Layout,
  removedName: string,
  targetName: string,
): void => moveToLayer(layout.objects.objects, instancesOf(project, layout), removedName, targetName);
export const mergeLayersInEventsBasedObject = (
  { defaultVariant: { objects, instances } }: EventsBasedObject,
  removedName: string,
  targetName: string,
): void => moveToLayer(objects.objects, [instances], removedName, targetName);

export const getLayoutAndExternalLayoutLayerInstancesCount = (
  project: Project,
  layout: Layout,
  layerName: string,
): number =>
  instancesOf(project, layout).reduce((count, all) => count + all.getLayerInstancesCount(layerName), 0);

function moveToLayer(
  objects: readonly vnObject[],
  containers: readonly InitialInstancesContainer[],
  from: string,
  to: string,
): void {
  renameInBehaviors(objects, containers, 'layer', { oldName: from, newName: to });
  for (const instance of containers.flatMap(({ instances }) => instances))
    if (instance.layer === from) instance.layer = to;
}
function removeLayer(
  objects: readonly vnObject[],
  containers: readonly InitialInstancesContainer[],
  layerName: string,
): void {
  for (const container of containers) container.removeInstances(({ layer }) => layer === layerName);
  moveToLayer(objects, containers, layerName, '');
}
