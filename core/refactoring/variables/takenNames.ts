import { EventsScope } from '../../events/EventsScope';
import type { EventsFunction } from '../../events/extensions/EventsFunction';
import { type EventsVisitor, walkEvents, walkProject } from '../../events/walkEvents';
import type { NameUse } from '../../expressions/names';
import { forEachName } from '../../expressions/namesInText';
import { variablesContainersOfferedFor } from '../../expressions/resolve';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { Project } from '../../project/Project';
import type { EventsPlace } from '../../scopes/EventsPlace';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';
import type { SerializerElement } from '../../serialization/SerializerElement';
import type { Renaming } from '../renameInEvents';
import { withFormerVariables } from './applyChangeset';
import { VariablesChangeset } from './VariablesChangeset';

/*
 * Variables hide those further out that have the same name. With a new name, one could be hidden where events use it, or
 * hide another one that they use: they would go on with the wrong one, and undoing it couldn't tell the two apart.
 */

/** Whether there are events that see all of this at once. */
function isSeenInEvents(project: Project, isSeen: (containers: ProjectScopedContainers) => boolean): boolean {
  let isFound = false;
  walkProject(project, {
    event(_, scope) {
      isFound ||= isSeen(scope.containers);
      return !isFound;
    },
  });
  return isFound;
}

/**
 * Whether events that know an object or group have a variable of its new name: `Name.Child` could then mean a child of the
 * one or a variable of the other.
 */
export const isVariableWhereObjectIsKnown = (project: Project, name: string, newName: string): boolean =>
  isSeenInEvents(
    project,
    ({ objects, variables }) => variables.has(newName) && objects.hasObjectOrGroupNamed(name),
  );

/**
 * `originals` holds lists as events know them, where these haven't followed all changes yet: the new name must suit both the
 * former and the present names in the other lists. A variable that was itself added since may hide others.
 */
export function isVariableNameTaken(
  project: Project,
  container: VariablesContainer,
  name: string,
  newName: string,
  originals: ReadonlyMap<VariablesContainer, SerializerElement> = new Map(),
): boolean {
  const changesets = new Map(
    [...originals].map(([each, original]) => [each, new VariablesChangeset(original, each)]),
  );
  const own = changesets.get(container);
  const oldName = own ? own.formerNameOf(name) : name;
  if (oldName === undefined || oldName === newName) return false;
  const isObjectThere = ({ objects, variables }: ProjectScopedContainers) =>
    objects.hasObjectOrGroupNamed(newName) && variables.containers.includes(container);
  if (isSeenInEvents(project, isObjectThere)) return true;
  const isMixedUpWith = (otherName: string) =>
    findMixUp(
      { oldName, newName: otherName },
      (each) => each === container,
      (visitor) => walkProject(project, visitor),
    );
  if (!own) return isMixedUpWith(newName);
  // Others can have got the new name since: by being added, or by being renamed, which events have yet to follow.
  if (withFormerVariables(container, own, () => isMixedUpWith(newName))) return true;
  const renamed = [...changesets.values()].flatMap((changeset) => changeset.formerNameOf(newName) ?? []);
  const searchFormer = [...changesets].reduce(
    (inner, [each, changeset]) =>
      () =>
        withFormerVariables(each, changeset, inner),
    () => [...new Set([newName, ...renamed])].some(isMixedUpWith),
  );
  return searchFormer();
}

/** The same for a parameter or property, among the local variables in functions that can use it. */
export function isLocalVariableWhereUsed(
  place: EventsPlace,
  functions: readonly EventsFunction[],
  oldName: string,
  newName: string,
): boolean {
  const isOwner = (container: VariablesContainer) =>
    [VariablesContainer.Parameters, VariablesContainer.Properties].includes(container.sourceType) &&
    container.has(oldName);
  return findMixUp({ oldName, newName }, isOwner, (visitor) => {
    for (const eventsFunction of functions)
      walkEvents(eventsFunction.events, new EventsScope({ ...place, eventsFunction }), visitor);
  });
}

function findMixUp(
  { oldName, newName }: Renaming,
  isOwner: (container: VariablesContainer) => boolean,
  walk: (visitor: EventsVisitor) => void,
): boolean {
  const isMixedUp = (use: NameUse, containers: ProjectScopedContainers): boolean => {
    if (use.kind !== 'variable' || use.parents.length > 0) return false;
    const offered = use.parameterType
      ? variablesContainersOfferedFor(use.parameterType, use.objectName, containers)
      : containers.variables.containers;
    const index = offered.findIndex((each) => use.containers.includes(each));
    const declaring = offered[index];
    if (!declaring?.has(use.name)) return false;
    const inner = offered.slice(index + 1);
    if (use.name === oldName && isOwner(declaring)) return inner.some((each) => each.has(newName));
    return use.name === newName && inner.some(isOwner);
  };
  let isFound = false;
  walk({
    event: () => !isFound,
    parameter(text, at, scope) {
      // Most texts have neither name, and need no parsing.
      if (!isFound && (text.includes(oldName) || text.includes(newName)))
        forEachName(text, at, scope, (use) => {
          isFound ||= isMixedUp(use, scope.containers);
        });
      return text;
    },
  });
  return isFound;
}
