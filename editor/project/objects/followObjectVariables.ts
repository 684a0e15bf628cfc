import type { SerializerElement, vnObject } from '@core/library';
import { type EditPlace, isNamedVariant } from '../edits/EditTarget';
import { refactorWithSteps } from '../edits/edit';
import { followVariables, getChangedNames } from '../followVariables';

/**
 * Carries the changes of the object's variables over to events and instances, and from the default variant of a custom
 * object to the others.
 */
export function followObjectVariables(
  place: EditPlace,
  object: vnObject,
  oldVariables: SerializerElement,
): void {
  const { project, layout, eventsBasedObject } = place;
  // Those of a global object are found from any scene.
  const instances = (layout ?? eventsBasedObject ?? project.layouts[0])?.getInitialInstances();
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
  if (eventsBasedObject && !isNamedVariant(place))
    vn.ObjectRefactorer.applyChangesToVariants(eventsBasedObject, object.getName(), changeset);
}
