import type { SerializerElement, vnObject } from '@core/library';
import type { EditPlace } from '@editor/project/edits/EditTarget';

/** Carries the changes of the object's variables over to events, instances and variants. */
export function followObjectVariables(
  { project, layout, eventsBasedObject }: EditPlace,
  object: vnObject,
  oldVariables: SerializerElement,
): void {
  const instances = (layout ?? eventsBasedObject)?.getInitialInstances();
  if (!instances) return;
  const refactorer = vn.WholeProjectRefactorer;
  const variables = object.getVariables();
  const changeset = refactorer.computeChangesetForVariablesContainer(oldVariables, variables);
  refactorer.applyRefactoringForObjectVariablesContainer(
    project,
    variables,
    instances,
    object.getName(),
    changeset,
    oldVariables,
  );
  if (eventsBasedObject)
    vn.ObjectRefactorer.applyChangesToVariants(eventsBasedObject, object.getName(), changeset);
}

export function renameEffectInEvents(
  { project, layout, eventsFunctionsExtension, eventsBasedObject }: EditPlace,
  object: vnObject,
  ...names: [oldName: string, newName: string]
): void {
  const refactorer = vn.WholeProjectRefactorer;
  if (layout) refactorer.renameObjectEffectInScene(project, layout, object, ...names);
  else if (eventsFunctionsExtension && eventsBasedObject)
    refactorer.renameObjectEffectInEventsBasedObject(
      project,
      eventsFunctionsExtension,
      eventsBasedObject,
      object,
      ...names,
    );
}
