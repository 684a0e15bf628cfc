/*
 * Works out which resources a game needs and when: at the start, with a scene, with an object that
 * is loaded apart, or for a variant shown in the editor. Each set is collected in its own
 * ResourcesInUseHelper, filled by the rename functions, which serve here as walkers over the names
 * in objects, layers, behaviors and sheets. Scenes and objects loaded apart are handled first,
 * because the last pass over the whole project gives the start only what those sets don't hold.
 * The sets may overlap.
 */
import { ExportCache } from '../analysis/ExportCache';
import { findIncludedSheets, readAllSheets, readSheet } from '../analysis/events/readSheet';
import { variantsOf } from '../analysis/objectsOf';
import { findNamesInTexts, findResourcesInUse } from '../analysis/resources/findResourcesInUse';
import { ResourcesInUseHelper } from '../analysis/resources/ResourcesInUseHelper';
import {
  isGivenToFunction,
  renameResourcesInLayers,
  renameResourcesInObject,
} from '../analysis/resources/renameResources';
import type { EventsBasedObjectVariant } from '../events/extensions/EventsBasedObjectVariant';
import type { vnObject } from '../model/objects/vnObject';
import { renameResourcesInProperties } from '../model/resources/resourceProperties';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';

/** The names of the resources that a game needs. */
export interface UsedResources {
  /** Before any scene starts. */
  readonly everywhere: ReadonlySet<string>;
  /**
   * Leaves out what objects loaded apart need, unless something else in the scene uses it too.
   */
  readonly inScenes: ReadonlyMap<Layout, ReadonlySet<string>>;
  /** The resources of objects that are loaded by an action, or when the first of them is created. */
  readonly ofObjects: ReadonlyMap<vnObject, ReadonlySet<string>>;
  /** For the in-game editor, which shows custom objects by themselves. Empty for all other games. */
  readonly inVariants: ReadonlyMap<EventsBasedObjectVariant, ReadonlySet<string>>;
}

export function findUsedResources(
  project: Project,
  { isInGameEdition = false } = {},
  cache = new ExportCache(),
): UsedResources {
  const inScenes = new Map(project.layouts.map((layout) => [layout, findInScene(project, layout, cache)]));
  const everywhere = new ResourcesInUseHelper(project.resources);
  // Global objects are exposed whatever their preloading, since ofObjects below takes in only the
  // objects of scenes.
  exposeObjects(project, project.objects.objects, everywhere);
  for (const name of findNamesInTexts(project, cache)) everywhere.rename('', name);
  // Any scene may call them.
  for (const { content, scope } of readAllSheets(project, cache))
    if (scope.place.extension)
      for (const name of content.resources) if (!isGivenToFunction(name, scope)) everywhere.rename('', name);

  const ofObjects = new Map(
    project.layouts
      .flatMap(({ objects }) => objects.objects.filter(isLoadedApart))
      .map((object) => [object, findOfObject(project, object)]),
  );

  // Built before the last pass. A sound that only one scene uses is known here, so it stays with
  // that scene and isn't loaded at the start.
  const known = new Set([...inScenes.values(), ...ofObjects.values()].flatMap((names) => [...names]));
  const scripts = findScripts(project);
  // Catches names that none of the passes above found, so that a resource in use always ends up in
  // some set, except for scripts.
  for (const name of findResourcesInUse(project, cache))
    if (!known.has(name) && !scripts.has(name)) everywhere.rename('', name);
  // With no custom objects listed, inVariants becomes an empty map and no variant is walked.
  const customObjects = isInGameEdition ? project.extensions.flatMap(({ objects }) => objects.entities) : [];
  const inVariants = new Map(
    customObjects.flatMap(variantsOf).map((variant) => [variant, findInVariant(project, variant)]),
  );
  return { everywhere: everywhere.getAllResources().items, inScenes, ofObjects, inVariants };
}

/**
 * Only this exact value takes an object out of its scene's set; with any other value it loads with
 * the scene.
 */
const isLoadedApart = ({ resourcesPreloading }: vnObject) => resourcesPreloading === 'manually';

function findOfObject(project: Project, object: vnObject): ReadonlySet<string> {
  // A fresh helper for each object keeps its names apart from those of other objects.
  const used = new ResourcesInUseHelper(project.resources);
  exposeObjects(project, [object], used);
  return used.getAllResources().items;
}

function findInVariant(project: Project, variant: EventsBasedObjectVariant): ReadonlySet<string> {
  const used = new ResourcesInUseHelper(project.resources);
  exposeVariant(project, variant, used);
  return used.getAllResources().items;
}

/** They are loaded by the page. */
const findScripts = ({ resources }: Project): ReadonlySet<string> =>
  new Set(resources.resources.flatMap(({ kind, name }) => (kind === 'javascript' ? name : [])));

function findInScene(project: Project, layout: Layout, cache: ExportCache): ReadonlySet<string> {
  const used = new ResourcesInUseHelper(project.resources);
  const { objects } = layout.objects;
  // Objects loaded apart are left out only at the top level. Those inside a custom object are
  // always exposed along with it.
  exposeObjects(
    project,
    objects.filter((object) => !isLoadedApart(object)),
    used,
  );
  renameResourcesInLayers(layout.layers, expose(used));
  for (const data of layout.behaviorsSharedData) renameResourcesInProperties(data, expose(used));
  for (const sheet of findIncludedSheets(project, layout.events, cache))
    for (const name of readSheet(project, sheet, cache).resources) used.rename('', name);
  return used.getAllResources().items;
}

/**
 * Empty names are handed back without being recorded, so an unset resource doesn't end up in a
 * set.
 */
const expose = (used: ResourcesInUseHelper) => (kind: string, name: string) =>
  name && used.rename(kind, name);

/** Includes what custom objects are made of. */
function exposeObjects(
  project: Project,
  objects: readonly vnObject[],
  used: ResourcesInUseHelper,
  knownTypes = new Set<string>(),
): void {
  for (const object of objects) {
    // Comes before the check of the type, because two objects of one type can use different
    // resources.
    renameResourcesInObject(object, expose(used), project.resources);
    const { type } = object;
    if (knownTypes.has(type)) continue;
    // Added before the variants are entered. A custom object that contains its own type, directly
    // or through others, would otherwise recurse without end.
    knownTypes.add(type);
    const customObject = project.findEventsBasedObject(type);
    for (const variant of customObject ? variantsOf(customObject) : [])
      exposeVariant(project, variant, used, knownTypes);
  }
}

function exposeVariant(
  project: Project,
  { objects, layers }: EventsBasedObjectVariant,
  used: ResourcesInUseHelper,
  knownTypes?: Set<string>,
): void {
  // When knownTypes is undefined, as from findInVariant, the default parameter starts a new set
  // for this walk.
  exposeObjects(project, objects.objects, used, knownTypes);
  renameResourcesInLayers(layers, expose(used));
}
