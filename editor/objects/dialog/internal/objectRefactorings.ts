/*
 * Renames an effect in the events that can mention the object, choosing the refactorer call by
 * whether the place is a scene or a custom object. A place with neither leaves everything
 * unchanged.
 */
import type { vnObject } from '@core/library';
import type { EditPlace } from '@editor/project/edits/EditTarget';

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
