/** Finds the objects that a tool's arguments name. */
import type { ObjectGroup, ObjectsContainer, Project, vnObject } from '@core/library';
import { getObjectByName } from '@editor/project/objects/getObjectByName';
import { quoteNames, refuse } from '../model/results';
import type { ResolvedScope } from '../scopes/resolveScope';
import { describeObjectSearchPlace } from '../scopes/scopeOperations';

const maxListedObjects = 50;

/** Null if it is neither. Members of a group that no longer exist are left out. */
export function getObjectsOfObjectOrGroup(
  objectsContainer: ObjectsContainer | null,
  globalObjectsContainer: ObjectsContainer | null,
  name: string,
): { objects: vnObject[]; group: ObjectGroup | null } | null {
  const find = (objectName: string) => getObjectByName(globalObjectsContainer, objectsContainer, objectName);
  const object = find(name);
  if (object) return { objects: [object], group: null };
  const group = [objectsContainer, globalObjectsContainer]
    .map((container) => container?.getObjectGroups())
    .find((groups) => groups?.has(name))
    ?.get(name);
  if (!group) return null;
  const memberNames = group.getAllObjectsNames().toJSArray();
  return { objects: memberNames.flatMap((memberName) => find(memberName) ?? []), group };
}

export const findObjectInScope = (scope: ResolvedScope, name: string): vnObject | null =>
  getObjectByName(scope.globalObjectsContainer, scope.objectsContainer, name);

function listObjects({ objectsContainer, globalObjectsContainer }: ResolvedScope): string {
  const objects = [objectsContainer, globalObjectsContainer].flatMap((each) => each?.objects ?? []);
  const names = objects.slice(0, maxListedObjects).map((object) => object.getName());
  const more = objects.length - names.length;
  return `Existing objects: ${quoteNames(names)}${more > 0 ? ` and ${more} more` : ''}.`;
}

/** Throws, with the names that exist, if there is no such object. */
export const getObjectInScope = (scope: ResolvedScope, name: string): vnObject =>
  findObjectInScope(scope, name) ??
  refuse(`Object not found: "${name}" ${describeObjectSearchPlace(scope)}. ${listObjects(scope)}`);

/** The object, or the members of the group. Throws if there is neither. */
export const getObjectsInScope = (scope: ResolvedScope, name: string): vnObject[] =>
  getObjectsOfObjectOrGroup(scope.objectsContainer, scope.globalObjectsContainer, name)?.objects ??
  refuse(`Object or group not found: "${name}" ${describeObjectSearchPlace(scope)}. ${listObjects(scope)}`);

/** The global ones, those of scenes, and the children of custom objects in all their variants. */
export const getAllObjects = (project: Project): vnObject[] =>
  [
    project,
    ...project.layouts,
    ...project.extensions
      .flatMap((extension) => extension.objects.entities)
      .flatMap((customObject) => [customObject, ...customObject.variants.variants]),
  ].flatMap((owner) => owner.getObjects().objects);
