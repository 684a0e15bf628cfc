/*
 * Lists a project's objects and placed instances with generators, so that callers needn't know
 * where they are stored. Both walks go through containers first, descend into scenes and into the
 * variants of custom objects, and then flatten what the containers hold. Values are produced while
 * the caller loops, and nothing is collected beforehand.
 */
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { InitialInstance } from '../model/instances/InitialInstance';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import type { Project } from '../project/Project';

/** Every objects container of a project: global objects, those of scenes, and the children of custom objects. */
function* objectsContainersOf(project: Project): Generator<ObjectsContainer> {
  yield project.objects;
  for (const layout of project.layouts) yield layout.objects;
  for (const extension of project.extensions)
    for (const object of extension.objects.entities)
      for (const variant of variantsOf(object)) yield variant.objects;
}

/**
 * Containers are joined without comparing names, so two scenes that each have an object "Player"
 * yield two objects.
 */
export function* objectsOf(project: Project): Generator<vnObject> {
  for (const container of objectsContainersOf(project)) yield* container.objects;
}

/** The default variant, and those with a name. */
export const variantsOf = ({ defaultVariant, variants }: EventsBasedObject) => [
  defaultVariant,
  ...variants.variants,
];

/** Every instances container of a project. */
export function* instancesContainersOf(project: Project): Generator<InitialInstancesContainer> {
  // External layouts bring instances, whereas the walk over objects containers takes nothing from
  // them.
  for (const { instances } of [...project.layouts, ...project.externalLayouts]) yield instances;
  for (const { objects } of project.extensions)
    for (const object of objects.entities) for (const { instances } of variantsOf(object)) yield instances;
}

export function* placedInstancesOf(project: Project): Generator<InitialInstance> {
  for (const { instances } of instancesContainersOf(project)) yield* instances;
}
