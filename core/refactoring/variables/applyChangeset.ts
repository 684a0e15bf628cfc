import type { EventsScope } from '../../events/EventsScope';
import { walkProject } from '../../events/walkEvents';
import { renameInText } from '../../expressions/namesInText';
import type { InitialInstancesContainer } from '../../model/instances/InitialInstancesContainer';
import type { ObjectGroup } from '../../model/objects/ObjectGroup';
import type { ObjectsContainer } from '../../model/objects/ObjectsContainer';
import { VariablesContainer } from '../../model/variables/VariablesContainer';
import type { Project } from '../../project/Project';
import { ObjectsContainersList } from '../../scopes/ObjectsContainersList';
import type { SerializerElement } from '../../serialization/SerializerElement';
import { objectPlacesOf } from '../objectPlaces';
import { suitVariableInstructions } from '../suitVariableInstructions';
import { fillMissingGroupVariablesToObject } from './groupVariables';
import { VariablesChangeset } from './VariablesChangeset';

export const computeChangesetForVariablesContainer = (
  original: SerializerElement,
  container: VariablesContainer,
): VariablesChangeset => new VariablesChangeset(original, container);

/** For the variables of a project, a scene, an extension or an event, after the user has changed them. */
export function applyRefactoringForVariablesContainer(
  project: Project,
  container: VariablesContainer,
  changeset: VariablesChangeset,
  _original: SerializerElement,
): void {
  withFormerVariables(container, changeset, () => renameInEvents(project, new Set([container]), changeset));
  suitEvents(project, [container], changeset);
}

/** The same for the variables of an object. Its instances follow, too. */
export function applyRefactoringForObjectVariablesContainer(
  project: Project,
  container: VariablesContainer,
  _instances: InitialInstancesContainer,
  objectName: string,
  changeset: VariablesChangeset,
  original: SerializerElement,
): void {
  applyRefactoringForVariablesContainer(project, container, changeset, original);
  changeInstances(project, container, objectName, changeset);
}

/**
 * For the variables that the objects of a group share, of which the user has changed a merged copy. The objects still
 * have theirs as they were, or lack some that were added to the copy before it was compared.
 */
export function applyRefactoringForGroupVariablesContainer(
  project: Project,
  globalObjects: ObjectsContainer,
  objects: ObjectsContainer,
  _instances: InitialInstancesContainer,
  groupVariables: VariablesContainer,
  group: ObjectGroup,
  changeset: VariablesChangeset,
  _original: SerializerElement,
): void {
  const list = ObjectsContainersList.makeNewObjectsContainersListForContainers(globalObjects, objects);
  const members = group.objectNames.flatMap((name) => list.findObject(name) ?? []);
  const containers = members.map(({ variables }) => variables);
  renameInEvents(project, new Set(containers), changeset);
  for (const member of members) {
    changeInstances(project, member.variables, member.name, changeset);
    changeset.applyTo(member.variables.variables, 'everything');
    fillMissingGroupVariablesToObject(member, groupVariables);
  }
  suitEvents(project, containers, changeset);
}

/** Events are resolved against the old names. */
export function withFormerVariables<Result>(
  container: VariablesContainer,
  { formerVariables }: VariablesChangeset,
  action: () => Result,
): Result {
  const current = [...container.variables];
  container.adopt(formerVariables);
  try {
    return action();
  } finally {
    container.adopt(current);
  }
}

/** Where a name can mean the variables of several objects, all of these must have changed. */
function renameInEvents(
  project: Project,
  containers: ReadonlySet<VariablesContainer>,
  changeset: VariablesChangeset,
): void {
  const renamed = changeset.findRenamed();
  if (renamed.length === 0) return;
  const ownNames = new Map([...containers].map((each) => [each, changeset.findOwnNames(each)]));
  walkProject(project, {
    parameter: (text, at, scope) =>
      renamed.some((name) => text.includes(name))
        ? renameInText(text, at, scope, (use) =>
            use.kind === 'variable' &&
            use.containers.length > 0 &&
            use.containers.every((container) => containers.has(container)) &&
            !use.containers.every((each) => ownNames.get(each)?.includes(use.parents[0] ?? use.name))
              ? changeset.newNameOf(use.parents, use.name)
              : use.name,
          )
        : text,
  });
}

/** Numbers and texts are changed by different instructions. */
function suitEvents(
  project: Project,
  containers: readonly VariablesContainer[],
  changeset: VariablesChangeset,
): void {
  const retyped = changeset.findRetyped();
  if (retyped.size === 0) return;
  const isKnown = ({ containers: { variables } }: EventsScope) =>
    containers.some(
      (container) =>
        [VariablesContainer.Object, VariablesContainer.Local].includes(container.sourceType) ||
        variables.containers.includes(container),
    );
  walkProject(project, {
    sheet: (_events, scope) => isKnown(scope),
    ...suitVariableInstructions(retyped),
  });
}

/** Another object can have the same name in one scene or variant: its instances stay as they are. */
function changeInstances(
  project: Project,
  variables: VariablesContainer,
  objectName: string,
  changeset: VariablesChangeset,
): void {
  for (const { objects, instances } of objectPlacesOf(project))
    if (objects.findObject(objectName)?.variables === variables)
      for (const instance of instances.flatMap((container) => container.instances))
        if (instance.objectName === objectName) changeset.applyTo(instance.variables.variables, 'names');
}
