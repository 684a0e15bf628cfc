/*
 * Passes the resource names held in parts of a project to a callback and stores what it returns,
 * so that one walk serves both renaming and collecting. The wide functions are built from narrow
 * ones: the project, then the game, then objects and all the rest, down to single effects,
 * behaviors and event parameters. A callback that only collects must return the name it was given,
 * or it changes the project.
 */
import type { EventsScope } from '../../events/EventsScope';
import type { EventsFunctionsExtension } from '../../events/extensions/EventsFunctionsExtension';
import { type EventsVisitor, walkExtension, walkProject } from '../../events/walkEvents';
import { MetadataProvider } from '../../metadata/MetadataProvider';
import type { Behavior } from '../../model/behaviors/Behavior';
import type { Effect } from '../../model/effects/Effect';
import type { InitialInstance } from '../../model/instances/InitialInstance';
import type { LayersContainer } from '../../model/layers/LayersContainer';
import type { vnObject } from '../../model/objects/vnObject';
import { ResourcesContainer } from '../../model/resources/ResourcesContainer';
import {
  type ResourceRenaming,
  renameResourcesInProperties,
  resourceKindIn,
} from '../../model/resources/resourceProperties';
import type { Project } from '../../project/Project';
import { getNormalMapName, normalMapBehaviorType } from '../../tables/normalMaps';
import { behaviorsWithSoundVariants, findNumberedVariants } from '../../tables/numberedVariants';
import { familyOf, resourceKindOf } from '../../tables/valueTypes';
import { JsPlatform } from '../../vocabulary/JsPlatform';
import { objectsOf, placedInstancesOf, variantsOf } from '../objectsOf';
import { renameEmbeddedResources } from './renameEmbeddedResources';

/**
 * Maps every resource reference in a project through a function, which returns the new name or only records it. The
 * resources themselves keep their names.
 */
export function renameResourcesInProject(project: Project, rename: ResourceRenaming): void {
  renameResourcesInGame(project, rename);
  const icons = project.platformSpecificAssets.resourceNames;
  for (const [key, name] of icons) if (name) icons.set(key, rename('image', name));
}

/** The same without the icons, which only the system shows. */
export function renameResourcesInGame(project: Project, renameOne: ResourceRenaming): void {
  // Everything below goes through this wrapper, so the callback never sees an empty name. Callers
  // that start at a narrower function get empty names too and have to handle them, as
  // ResourceExposer does with its "name &&".
  const rename: ResourceRenaming = (kind, name) => (name === '' ? '' : renameOne(kind, name));
  for (const object of objectsOf(project)) renameResourcesInObject(object, rename, project.resources);
  renameResourcesOutsideObjects(project, rename);
}

/** In events, layers, instances and all else that is no object. */
export function renameResourcesOutsideObjects(project: Project, rename: ResourceRenaming): void {
  // The search for used resources doesn't come through here: it reads instances and events from
  // caches and shares only the step for definitions. A new kind of place that holds names belongs
  // in that step to be found by both.
  renameInInstances(placedInstancesOf(project), rename);
  renameResourcesInDefinitions(project, rename);
  walkProject(project, renameInEvents(rename));
}

/** In layers and all else that is no object, event or instance. */
export function renameResourcesInDefinitions(project: Project, rename: ResourceRenaming): void {
  for (const { layers, behaviorsSharedData } of project.layouts) {
    renameResourcesInLayers(layers, rename);
    for (const sharedData of behaviorsSharedData) renameResourcesInProperties(sharedData, rename);
  }
  for (const extension of project.extensions) renameInDeclarations(extension, rename);

  const { loadingScreens, resources } = project;
  for (const screen of loadingScreens)
    screen.setBackgroundImageResourceName(rename('image', screen.getBackgroundImageResourceName()));
  // Mappings list names without a kind, so the kind is that of the embedded resource. The lookup
  // uses the old name, which works because the resources aren't renamed during the walk.
  for (const resource of resources.resources)
    renameEmbeddedResources(resource, (name) => rename(resources.getResource(name).kind, name));
}

/** In its declarations, its events, and all variants of its objects. */
export function renameResourcesInExtension(
  project: Project,
  extension: EventsFunctionsExtension,
  rename: ResourceRenaming,
): void {
  // Each variant has its own child objects and instances, so all are visited, the default one
  // included.
  for (const { objects, instances } of extension.objects.entities.flatMap(variantsOf)) {
    for (const child of objects.objects) renameResourcesInObject(child, rename, project.resources);
    renameInInstances(instances.instances, rename);
  }
  renameInDeclarations(extension, rename);
  walkExtension(project, extension, renameInEvents(rename));
}

export function renameInInstances(instances: Iterable<InitialInstance>, rename: ResourceRenaming): void {
  // Only values that the instance itself overrides are visited; the rest come from its object,
  // where they are visited separately.
  for (const { overridings } of instances)
    for (const overriding of overridings)
      renameResourcesInProperties(overriding, rename, (name) => overriding.hasPropertyValue(name));
}

function renameInDeclarations(
  { behaviors, objects, sourceFiles }: EventsFunctionsExtension,
  rename: ResourceRenaming,
): void {
  for (const object of objects.entities)
    for (const { layers } of variantsOf(object)) renameResourcesInLayers(layers, rename);
  // The values declared here are the defaults of properties, both of single behaviors and of those
  // shared in a scene.
  const declared = [
    ...behaviors.entities.flatMap(({ properties, sharedProperties }) => [properties, sharedProperties]),
    ...objects.entities.map(({ properties }) => properties),
  ];
  for (const { properties } of declared)
    for (const property of properties) {
      // The kind is undefined for properties that hold no resource, such as numbers, and their
      // values stay as they are.
      const kind = resourceKindIn(property);
      if (kind !== undefined) property.value = rename(kind, property.value);
    }
  for (const file of sourceFiles.items) file.resourceName = rename('javascript', file.resourceName);
}

/**
 * In a function with a parameter "Tune", an action that plays "Tune" means the parameter, so the
 * text is kept even if a resource has that name. The search for used resources applies the same
 * check to the names it reads from sheets, and the two have to agree.
 */
export const renameInEvents = (rename: ResourceRenaming): EventsVisitor => ({
  parameter: (text, { type }, scope) =>
    familyOf(type) === 'resource' && !isGivenToFunction(text, scope)
      ? rename(resourceKindOf(type), text)
      : text,
});

/** Functions name their parameters and properties like resources. */
export const isGivenToFunction = (name: string, scope: EventsScope): boolean =>
  scope.place.eventsFunction !== undefined &&
  scope.containers.resources.containers.some(
    (container) =>
      [ResourcesContainer.Parameters, ResourcesContainer.Properties].includes(container.sourceType) &&
      container.hasResource(name),
  );

/** Given the resources, it also visits the normal maps, which are found by the names of the object's images. */
export function renameResourcesInObject(
  object: vnObject,
  rename: ResourceRenaming,
  resources?: ResourcesContainer,
): void {
  // These extra names have to be reported before the renaming below. They are derived from the
  // names that the object has now and looked up among resources that still have their old names,
  // so a renamed image would no longer lead to its normal map.
  for (const behavior of resources ? object.behaviors : []) {
    if (behaviorsWithSoundVariants.includes(behavior.type)) exposeSoundVariants(behavior, rename, resources!);
    if (behavior.type !== normalMapBehaviorType) continue;
    const suffix = behavior.getProperties().get('suffix').getValue();
    object.configuration.renameResources((_kind, name) => {
      const mapName = getNormalMapName(name, suffix);
      // The result is dropped because the object doesn't store the map's name, which is put
      // together from the image's name and the suffix. The call only tells a collector that the
      // map is needed.
      if (resources?.hasResource(mapName)) rename('image', mapName);
      return name;
    });
  }
  object.configuration.renameResources(rename);
  for (const effect of object.effects.effects) renameResourcesInEffect(effect, rename);
  for (const behavior of object.behaviors) renameResourcesInProperties(behavior, rename);
}

/**
 * Reports the other numbered variants of the sounds that a behavior names, since the behavior
 * itself stores just one name.
 */
function exposeSoundVariants(
  behavior: Behavior,
  rename: ResourceRenaming,
  { resources }: ResourcesContainer,
): void {
  const sounds = resources.flatMap(({ kind, name }) => (kind === 'audio' ? name : []));
  renameResourcesInProperties(behavior, (kind, name) => {
    // The first entry is left out here; the name in the property is reported by the later pass
    // over all behaviors.
    if (kind === 'audio')
      for (const variant of findNumberedVariants(name, sounds).slice(1)) rename(kind, variant);
    // Returning the old name leaves the property alone, so that the later pass still finds it and
    // does the actual renaming.
    return name;
  });
}

export function renameResourcesInLayers({ layers }: LayersContainer, rename: ResourceRenaming): void {
  for (const { effects } of layers)
    for (const effect of effects.effects) renameResourcesInEffect(effect, rename);
}

export function renameResourcesInEffect(effect: Effect, rename: ResourceRenaming): void {
  // An effect stores plain strings, so only the metadata of its type tells which of them name
  // resources, and of what kind.
  const { properties } = MetadataProvider.getEffectMetadata(JsPlatform.get(), effect.effectType);
  for (const property of properties.items.values()) {
    const { name } = property;
    const kind = resourceKindIn(property);
    // Parameters that the effect doesn't have are skipped, so the walk adds none to it.
    if (kind !== undefined && effect.hasStringParameter(name))
      effect.setStringParameter(name, rename(kind, effect.getStringParameter(name)));
  }
}
