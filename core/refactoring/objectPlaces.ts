import { variantsOf } from '../analysis/objectsOf';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import type { ObjectGroupsContainer } from '../model/objects/ObjectGroupsContainer';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import { ObjectsContainersList } from '../scopes/ObjectsContainersList';

/** Somewhere outside events where objects are named. */
export interface ObjectsPlace {
  /** The scope of the names there. */
  readonly objects: ObjectsContainersList;
  /** The objects there, whose behaviors can name others. */
  readonly owners: readonly vnObject[];
  readonly groups: readonly ObjectGroupsContainer[];
  readonly instances: readonly InitialInstancesContainer[];
}

export function* objectPlacesOf(project: Project): Generator<ObjectsPlace> {
  yield globalPlaceOf(project);
  for (const layout of project.layouts)
    yield {
      objects: ObjectsContainersList.makeNewObjectsContainersListForProjectAndLayout(project, layout),
      owners: layout.objects.objects,
      groups: [layout.objects.groups],
      instances: instancesOf(project, layout),
    };
  for (const { objects } of project.extensions)
    for (const object of objects.entities) yield* placesIn(object);
}

const globalPlaceOf = (project: Project): ObjectsPlace => ({
  objects: new ObjectsContainersList([project.objects]),
  owners: project.objects.objects,
  groups: [project.objects.groups],
  instances: externalInstancesOf(project),
});

/** The places in a custom object: its default variant, and the others. */
function* placesIn(object: EventsBasedObject): Generator<ObjectsPlace> {
  const ofFunctions = object.eventsFunctions.functions.map(({ objectGroups }) => objectGroups);
  for (const variant of variantsOf(object)) {
    const { objects, instances } = variant;
    yield {
      objects: new ObjectsContainersList([objects]),
      owners: objects.objects,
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

/**
 * The same, for renames. What is global can also name what is in a scene, and follows unless another scene has something
 * of that name.
 */
export const placesToRename = function* (
  project: Project,
  container: ObjectsContainer,
  name: string,
): Generator<ObjectsPlace> {
  yield* placesNaming(project, container, name);
  if (container === project.objects) return;
  const containers = [project, ...project.layouts].map(({ objects }) => objects);
  const [meant, ...others] = containers.filter((each) => each.hasObjectNamed(name) || each.groups.has(name));
  if (meant === container && others.length === 0) yield { ...globalPlaceOf(project), instances: [] };
};
