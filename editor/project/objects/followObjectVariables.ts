import type { SerializerElement, vnObject } from '@core/library';
import type { EditPlace } from '../edits/EditTarget';
import { refactorWithSteps } from '../edits/edit';
import { followVariables, getChangedNames } from '../followVariables';

/** Carries the changes of the object's variables over to events, instances and variants. */
export function followObjectVariables(
  { project, layout, eventsBasedObject }: EditPlace,
  object: vnObject,
  oldVariables: SerializerElement,
): void {
  const instances = (layout ?? eventsBasedObject)?.getInitialInstances();
  const refactorer = vn.WholeProjectRefactorer;
  const variables = object.getVariables();
  const changeset = refactorer.computeChangesetForVariablesContainer(oldVariables, variables);
  if (!instances) {
    followVariables(project, variables, changeset, oldVariables);
    return;
  }
  refactorWithSteps(getChangedNames(changeset), () =>
    refactorer.applyRefactoringForObjectVariablesContainer(
      project,
      variables,
      instances,
      object.getName(),
      changeset,
      oldVariables,
    ),
  );
  if (eventsBasedObject)
    vn.ObjectRefactorer.applyChangesToVariants(eventsBasedObject, object.getName(), changeset);
}
