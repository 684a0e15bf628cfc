import { EventsScope } from '../events/EventsScope';
import type { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunction } from '../events/extensions/EventsFunction';
import { walkEvents } from '../events/walkEvents';
import type { ObjectGroupsContainer } from '../model/objects/ObjectGroupsContainer';
import { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { Layout } from '../project/Layout';
import type { Project } from '../project/Project';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { placesNaming, placesToRename } from './objectPlaces';
import { rewriteMappings } from './propertyMappings';
import { renameInBehaviors } from './propertyValues';
import { type Renaming, renameInEvents, renamingVisitor } from './renameInEvents';
import { configurationsOf } from './variants';

/*
 * Objects and groups are renamed while they still have their old name: it resolves which object of that name each
 * reference means.
 */

export const globalObjectOrGroupRenamed = (
  project: Project,
  oldName: string,
  newName: string,
  isObjectGroup: boolean,
): void => renameObjectOrGroup(project, project.objects, oldName, newName, isObjectGroup);

export const objectOrGroupRenamedInScene = (
  project: Project,
  { objects }: Layout,
  oldName: string,
  newName: string,
  isObjectGroup: boolean,
): void => renameObjectOrGroup(project, objects, oldName, newName, isObjectGroup);

/** The children of the other variants get the new name here, so that they stay in sync. */
export function objectOrGroupRenamedInEventsBasedObject(
  project: Project,
  _containers: ProjectScopedContainers,
  owner: EventsBasedObject,
  oldName: string,
  newName: string,
  isObjectGroup: boolean,
): void {
  const { defaultVariant, variants } = owner;
  renameObjectOrGroup(project, defaultVariant.objects, oldName, newName, isObjectGroup);
  for (const { objects } of variants.variants) {
    renameObjectOrGroup(project, objects, oldName, newName, isObjectGroup);
    const renamed = isObjectGroup ? objects.groups.groups : objects.objects;
    for (const item of renamed) if (item.name === oldName) item.name = newName;
  }
  if (isObjectGroup) return;
  rewriteMappings(owner, (mapping) => (mapping.child === oldName ? { ...mapping, child: newName } : mapping));
  // Older objects store child overrides.
  for (const configuration of configurationsOf(project, owner)) configuration.renameChild(oldName, newName);
}

/** For what only one function knows: its object parameters, and its own groups. */
export function objectOrGroupRenamedInEventsFunction(
  _project: Project,
  { place }: ProjectScopedContainers,
  eventsFunction: EventsFunction,
  _objects: ObjectsContainer,
  oldName: string,
  newName: string,
  isObjectGroup: boolean,
): void {
  const scope = new EventsScope({ ...place, eventsFunction });
  if (scope.containers.objects.findDeclaring(oldName)?.sourceType !== ObjectsContainer.Function) return;
  const renaming = { oldName, newName };
  walkEvents(
    eventsFunction.events,
    scope,
    renamingVisitor(renaming, ({ kind }) => kind === 'object'),
  );
  if (!isObjectGroup) renameMembers([eventsFunction.objectGroups], renaming);
}

function renameObjectOrGroup(
  project: Project,
  container: ObjectsContainer,
  oldName: string,
  newName: string,
  isObjectGroup: boolean,
): void {
  const renaming = { oldName, newName };
  renameInEvents(
    project,
    renaming,
    ({ containers }) => containers.objects.findDeclaring(oldName) === container,
    ({ kind }) => kind === 'object',
  );
  for (const { owners, groups, instances } of placesToRename(project, container, oldName)) {
    const placed = instances.flatMap((all) => all.instances);
    const behaviors = owners.flatMap((object) => object.behaviors);
    renameInBehaviors(behaviors, placed, 'objects', renaming);
    if (isObjectGroup) continue;
    renameMembers(groups, renaming);
    for (const instance of placed) if (instance.objectName === oldName) instance.objectName = newName;
  }
}

export function renameMembers(
  containers: readonly ObjectGroupsContainer[],
  { oldName, newName }: Renaming,
): void {
  for (const group of containers.flatMap(({ groups }) => groups))
    group.objectNames = group.objectNames.map((name) => (name === oldName ? newName : name));
}

/*
 * An object that is removed leaves its groups, and its instances go with it. Events keep naming it: users may put it
 * back, or another one in its place, and until then editors show the broken references.
 */

export const globalObjectRemoved = (project: Project, objectName: string): void =>
  removeObject(project, project.objects, objectName);

export const objectRemovedInScene = (project: Project, { objects }: Layout, objectName: string): void =>
  removeObject(project, objects, objectName);

/** The other variants lose the object itself here; the caller removes it from the default one. */
export function objectRemovedInEventsBasedObject(
  project: Project,
  owner: EventsBasedObject,
  objectName: string,
): void {
  removeObject(project, owner.defaultVariant.objects, objectName);
  for (const { objects } of owner.variants.variants) {
    removeObject(project, objects, objectName);
    objects.removeObject(objectName);
  }
  rewriteMappings(owner, (mapping) => (mapping.child === objectName ? undefined : mapping));
  for (const configuration of configurationsOf(project, owner)) configuration.removeChild(objectName);
}

function removeObject(project: Project, container: ObjectsContainer, objectName: string): void {
  for (const { groups, instances } of placesNaming(project, container, objectName)) {
    for (const group of groups.flatMap((all) => all.groups)) group.removeObject(objectName);
    for (const container of instances)
      container.removeInstances((instance) => instance.objectName === objectName);
  }
}
