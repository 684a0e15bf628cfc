/*
 * Keeps a project consistent when a layer or layer effect is renamed, or a layer is merged or
 * removed, in a scene or a custom object. For layers, the entry functions first gather what can
 * refer to them into a Placed, and moveToLayer then rewrites that. Renames can also go through the
 * events, limited to those of the given owner; merges and removals do not. Merging works out its Z
 * order shift before anything moves, and removing deletes instances before references move, so
 * neither order may be swapped.
 */
import type { EventsScope } from '../events/EventsScope';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { NameUse } from '../expressions/names';
import type { BehaviorContent } from '../model/behaviors/BehaviorContent';
import type { EditorSettings } from '../model/EditorSettings';
import { HighestZOrderFinder } from '../model/instances/HighestZOrderFinder';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { Layer } from '../model/layers/Layer';
import type { LayersContainer } from '../model/layers/LayersContainer';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import { parseExpression } from '../parser/parse';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { instancesOf } from './objectPlaces';
import { renameInBehaviors } from './propertyValues';
import { type Renaming, renameInEvents } from './renameInEvents';

/* Layers and their effects have their new name already when these are called. */

export const renameLayerInScene = (
  project: Project,
  layout: Layout,
  oldName: string,
  newName: string,
): void => renameLayer(project, isIn(layout), placedIn(project, layout, oldName), { oldName, newName });

/** Each variant has layers of its own. The events, which all variants share, only follow the default one. */
export const renameLayerInEventsBasedObject = (
  project: Project,
  _extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  oldName: string,
  newName: string,
  variant = object.defaultVariant,
): void =>
  variant === object.defaultVariant
    ? renameLayer(project, isIn(object), placedInVariant(variant), { oldName, newName })
    : moveToLayer(placedInVariant(variant), { oldName, newName });

function renameLayer(
  project: Project,
  isKnownIn: (scope: EventsScope) => boolean,
  placed: Placed,
  renaming: Renaming,
): void {
  renameInEvents(project, renaming, isKnownIn, (use) => use.kind === 'value' && use.place.type === 'layer');
  moveToLayer(placed, renaming);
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

/**
 * Compares by identity: a scope belongs to the owner if its scene or its custom object is that
 * very one.
 */
const isIn =
  (owner: Layout | EventsBasedObject) =>
  ({ place }: EventsScope): boolean =>
    place.layout === owner || place.object === owner;

/** The layer is chosen in the parameter before; an empty string is the base layer. */
const isEffectOf =
  ({ name }: Layer) =>
  (use: NameUse): boolean => {
    if (use.kind !== 'value' || use.place.type !== 'layerEffectName') return false;
    // A layer given by a computed expression is neither text nor empty, so it does not match and
    // the effect name there stays as it is.
    const layer = parseExpression(use.place.siblings[use.place.index - 1] ?? '').root;
    return layer.kind === 'text' ? layer.value === name : layer.kind === 'empty' && name === '';
  };

// --- A layer is removed, with its instances or after they moved. References move to the other or the base layer.
// Events keep naming it, as with removed objects. Merging returns what was added to the Z orders of what moved.

export const removeLayerInScene = (project: Project, layout: Layout, layerName: string): void =>
  removeLayer(placedIn(project, layout, layerName), layerName);
export const removeLayerInEventsBasedObject = (
  object: EventsBasedObject,
  layerName: string,
  variant = object.defaultVariant,
): void => removeLayer(placedInVariant(variant), layerName);

/**
 * Needs both layers still in the container, since their positions decide whether the moved
 * instances go behind or in front.
 */
export const mergeLayersInScene = (
  project: Project,
  layout: Layout,
  removedName: string,
  targetName: string,
): number =>
  mergeLayers(placedIn(project, layout, removedName), layout.layers, {
    oldName: removedName,
    newName: targetName,
  });
export const mergeLayersInEventsBasedObject = (
  object: EventsBasedObject,
  removedName: string,
  targetName: string,
  variant = object.defaultVariant,
): number =>
  mergeLayers(placedInVariant(variant), variant.layers, { oldName: removedName, newName: targetName });

export const getLayoutAndExternalLayoutLayerInstancesCount = (
  project: Project,
  layout: Layout,
  layerName: string,
): number =>
  instancesOf(project, layout).reduce((count, all) => count + all.getLayerInstancesCount(layerName), 0);

/** What can have chosen a layer: instances, properties of behaviors, and users for their next instances. */
interface Placed {
  /**
   * Behaviors of objects and shared data; overrides on placed instances are reached through the
   * containers instead.
   */
  readonly behaviors: readonly BehaviorContent[];
  readonly containers: readonly InitialInstancesContainer[];
  readonly editorSettings: readonly EditorSettings[];
}

const behaviorsOf = ({ objects }: ObjectsContainer): BehaviorContent[] =>
  objects.flatMap(({ behaviors }) => behaviors);

/**
 * Expects the old name, also for renames: behaviors of global objects are included only if no
 * other scene has a layer of that name. If Sea and Land both have Sky, a rename in Sea leaves
 * global objects alone.
 */
const placedIn = (project: Project, layout: Layout, layerName: string): Placed => ({
  behaviors: [
    ...behaviorsOf(layout.objects),
    ...layout.behaviorsSharedData,
    // Global objects may mean the layer of another scene.
    ...(project.layouts.some(({ layers }) => layers !== layout.layers && layers.hasLayerNamed(layerName))
      ? []
      : behaviorsOf(project.objects)),
  ],
  containers: instancesOf(project, layout),
  editorSettings: [
    layout.editorSettings,
    ...project.externalLayouts.flatMap(({ associatedLayout, editorSettings }) =>
      associatedLayout === layout.name ? editorSettings : [],
    ),
  ],
});

/**
 * Neither global objects nor external layouts come in here: a variant has its own objects,
 * instances and settings.
 */
const placedInVariant = (variant: EventsBasedObject['defaultVariant']): Placed => ({
  behaviors: behaviorsOf(variant.objects),
  containers: [variant.instances],
  editorSettings: [variant.editorSettings],
});

function mergeLayers(placed: Placed, layers: LayersContainer, renaming: Renaming): number {
  // Has to be computed first; after the move, the two groups could no longer be told apart.
  const zOrderShift = getZOrderShift(placed, layers, renaming);
  moveToLayer(placed, renaming, zOrderShift);
  return zOrderShift;
}
/** Keeps what comes from a lower layer behind all that is on the other one, and what comes from a higher one in front. */
function getZOrderShift(
  { containers }: Placed,
  layers: LayersContainer,
  { oldName, newName }: Renaming,
): number {
  // One finder visits all containers, so the scene and its external layouts get a common shift and
  // what moves keeps its order relative to each other.
  const searchLayer = (name: string) => {
    const finder = new HighestZOrderFinder();
    finder.restrictSearchToLayer(name);
    for (const { instances } of containers) finder.visitAll(instances);
    return finder;
  };
  const [moved, others] = [searchLayer(oldName), searchLayer(newName)];
  // With nothing to move or nothing to compare with, the bounds say nothing and no shift is
  // needed.
  if (!moved.getInstancesCount() || !others.getInstancesCount()) return 0;
  // Moved orders 2 to 5 against others 5 to 7 give min(0, 5 - 1 - 5) = -1 from below, so the
  // highest becomes 4. From above, a moved 6 against a highest 7 gives max(0, 7 + 1 - 6) = 2, so
  // it becomes 8. The zero leaves orders that already fit unchanged.
  return layers.getLayerPosition(oldName) < layers.getLayerPosition(newName)
    ? Math.min(0, others.getLowestZOrder() - 1 - moved.getHighestZOrder())
    : Math.max(0, others.getHighestZOrder() + 1 - moved.getLowestZOrder());
}

function moveToLayer(
  { behaviors, containers, editorSettings }: Placed,
  renaming: Renaming,
  zOrderShift = 0,
): void {
  const instances = containers.flatMap((container) => container.instances);
  // Gets all instances, not just those on the layer: an override can name a layer that its
  // instance is not on.
  renameInBehaviors(behaviors, instances, 'layer', renaming);
  for (const instance of instances) {
    if (instance.layer !== renaming.oldName) continue;
    instance.layer = renaming.newName;
    instance.zOrder += zOrderShift;
  }
  for (const settings of editorSettings) settings.renameLayer(renaming.oldName, renaming.newName);
}
function removeLayer(placed: Placed, layerName: string): void {
  // If the move came first, these instances would land on the base layer and survive.
  for (const container of placed.containers) container.removeInstances(({ layer }) => layer === layerName);
  moveToLayer(placed, { oldName: layerName, newName: '' });
}
