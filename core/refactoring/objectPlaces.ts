import { variantsOf } from '../analysis/objectsOf';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { ObjectGroupsContainer } from '../model/objects/ObjectGroupsContainer';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { ObjectsContainersList } from '../scopes/ObjectsContainersList';

/** Somewhere outside events where objects are named. */
export interface ObjectsPlace {
  /** The scope of the names there. */
  readonly objects: ObjectsContainersList;
  readonly groups: readonly ObjectGroupsContainer[];
  readonly instances: readonly InitialInstancesContainer[];
}

export function* objectPlacesOf(project: Project): Generator<ObjectsPlace> {
  yield {
    objects: new ObjectsContainersList([project.objects]),
    groups: [project.objects.groups],
    instances: externalInstancesOf(project),
  };
  for (const layout of project.layouts)
    yield {
      objects: ObjectsContainersList.makeNewObjectsContainersListForProjectAndLayout(project, layout),
      groups: [layout.objects.groups],
      instances: instancesOf(project, layout),
    };
  for (const { objects } of project.extensions)
    for (const object of objects.entities) yield* placesIn(object);
}

/** The places in a custom object: its default variant, and the others. */
function* placesIn(object: EventsBasedObject): Generator<ObjectsPlace> {
  const ofFunctions = object.eventsFunctions.functions.map(({ objectGroups }) => objectGroups);
  for (const variant of variantsOf(object)) {
    const { objects, instances } = variant;
    yield {
      objects: new ObjectsContainersList([objects]),
      groups: variant === object.defaultVariant ? [objects.groups, ...ofFunctions] : [objects.groups],
      instances: [instances],
    };
  }
}

/** All that is placed in a scene, also from external layouts. */
export const instancesOf = (project: Project, { name, instances }: Layout): InitialInstancesContainer[] => [
  instances,
  ...externalInstancesOf(project, name),
];

/** The instances in the external layouts of one scene, and of those that belong to none, as theirs may be gone. */
const externalInstancesOf = (project: Project, sceneName?: string): InitialInstancesContainer[] =>
  project.externalLayouts
    .filter(({ associatedLayout }) =>
      sceneName === undefined ? !project.hasLayoutNamed(associatedLayout) : associatedLayout === sceneName,
    )
    .map(({ instances }) => instances);

/** Where the names of objects mean those of a container. */
export const placesNaming = function* (
  project: Project,
  container: ObjectsContainer,
  name: string,
): Generator<ObjectsPlace> {
  for (const place of objectPlacesOf(project))
    if (place.objects.findDeclaring(name) === container) yield place;
};
