/*
 * Applies one requested change to a resource of the project: a deletion or a new name. The
 * resource is looked up first, and a deletion then has to pass two searches for uses, one over the
 * objects and one over the whole project, including content that is being edited. Whatever can't
 * be done is thrown by `refuse` before the project is touched, so an error never stands for a
 * half-done change.
 */
import type { Project } from '@core/library';
import { withEditedAndFormerContent } from '@editor/project/edits/edit';
import { removeResources, renameResource } from '@editor/resources/resourceEdits';
import * as z from 'zod';
import { refuse } from '../model/results';

export const resourceChange = z.strictObject({
  resource_name: z.string(),
  new_resource_name: z.string().optional().describe('Objects and events follow.'),
  delete_this_resource: z.boolean().optional().describe('Only if nothing uses it. Its file stays.'),
  replace_file_with_attachment_id: z
    .string()
    .optional()
    .describe('A file that the user attached in the chat.'),
});

/** Renames or deletes a resource. Returns the change line, or throws. */
export function applyChangedResource(project: Project, item: z.output<typeof resourceChange>): string {
  const { resource_name: name, new_resource_name: newName } = item;
  const resources = project.getResourcesManager();
  const resource =
    resources.findResource(name) ??
    refuse(
      `Resource not found: "${name}". Resources can be listed with \`inspect_project_properties_resources\`. Skipped.`,
    );
  // Deletion comes first and returns, so a new name in the same item is ignored.
  if (item.delete_this_resource) {
    checkIsUnused(project, name);
    removeResources(project, [name], { origin: 'tool' });
    return `Deleted resource "${name}".`;
  }
  // A name of spaces only counts as missing, but an accepted name is used as given, untrimmed.
  if (!newName?.trim())
    refuse(
      `No change requested for resource "${name}": set \`new_resource_name\` or \`delete_this_resource\`. Skipped.`,
    );
  // Has to come before the next check, which would find the resource itself and report its own
  // name as taken.
  if (newName === name) return `Resource already named "${name}".`;
  if (resources.hasResource(newName))
    refuse(`A resource named "${newName}" already exists. "${name}" was not renamed.`);
  renameResource(project, resource, newName, { origin: 'tool' });
  return `Renamed resource "${name}" to "${newName}" (objects and events using it were updated).`;
}

function checkIsUnused(project: Project, name: string): void {
  // Objects are searched first because this collector can name them in the message; the second
  // search only tells whether there is a use.
  const collector = new vn.ObjectsUsingResourceCollector(project.getResourcesManager(), name);
  vn.ProjectBrowserHelper.exposeProjectObjects(project, collector);
  const objectNames = collector.getObjectNames().toJSArray();
  // The names are read out before this, and `refuse` throws only after it, so the collector is
  // released in both cases.
  collector.delete();
  if (objectNames.length > 0)
    refuse(
      `Resource "${name}" was NOT deleted because it is still used by: ${objectNames.join(', ')}. Do NOT modify or update these objects to force the deletion. Stop and report the problem instead, so the user can decide what to do with these objects.`,
    );
  const inUse = new vn.ResourcesInUseHelper(project.getResourcesManager());
  // A resource counts as used even if only an edit in progress holds it, or the content that
  // cancelling would bring back. Without the wrapper, closing a dialog could put the name of a
  // deleted resource into the project.
  withEditedAndFormerContent(() => vn.ResourceExposer.exposeWholeProjectResources(project, inUse));
  const isUsed = inUse.getAllResources().toNewVectorString().toJSArray().includes(name);
  inUse.delete();
  if (isUsed)
    refuse(
      `Resource "${name}" was NOT deleted because it is still used by the project (e.g. in events, like a "Play sound" action, or in effects). Do NOT modify or update these to force the deletion. Stop and report the problem instead, so the user can decide what to do.`,
    );
}
