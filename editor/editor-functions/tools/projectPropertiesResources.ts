/*
 * Gives the editor two tools over one project: one reads its properties, folder, scene names and
 * resources, the other changes properties and resources in batches. The reading tool answers with
 * a resource list when a name filter or the list flag is given, and with counts per kind
 * otherwise. The changing tool collects what it did and what was refused in one shared `lines`
 * object. It goes through properties, then existing resources, then files of the project folder,
 * and hands over the attached files last, in a single batch. The text shown in the editor is
 * worked out from the arguments alone, before any outcome is known.
 */
import type { Resource } from '@core/library';
import { filterResourcesByName } from '@editor/resources/filterResourcesByName';
import { getAllResources } from '@editor/resources/getAllResources';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import * as z from 'zod';
import { type ChangeLines, warnIfRefused, warnIfRejected } from '../model/changeLists';
import { defineTool } from '../model/defineTool';
import { changesAndWarnings, refuse } from '../model/results';
import { changedPropertiesArgument } from '../objects/properties';
import { whenSet } from '../projectSummary/whenSet';
import { type Addition, addAttachedFilesAsResources, type Replacement } from '../resources/attachedFiles';
import { addProjectFolderFile, findProjectFolder } from '../resources/projectFolderFiles';
import { resourceAddition } from '../resources/resourceAdditions';
import { applyChangedResource, resourceChange } from '../resources/resourceChanges';
import { readGameProperties, setGameProperty, settableGamePropertyNames } from '../scenes/gameProperties';
import { getSceneNames } from '../scopes/resolveScope';

/**
 * Also quoted in the argument description and in the truncation warning, so the limit that is
 * announced stays the one that is applied.
 */
const maxListedResources = 200;

export const inspectProjectPropertiesResources = defineTool({
  description:
    'Read the properties of the project (name, resolution, first scene…), its folder and the names of its scenes, and count or list its resources (images, sounds, fonts, 3D models…).',
  args: {
    filter_by_resource_name: z.string().optional().describe('Lists the resources whose name contains it.'),
    list_all_resources: z.boolean().optional().describe(`Lists up to ${maxListedResources}.`),
  },
  returns:
    '{ properties: Record<string, string | number | boolean>; projectFolder?: string; sceneNames: string[]; resources?: Array<{ name: string; kind: string }>; resourcesSummary?: { total: number; byKind: Record<string, number> }; warnings?: string }',
  modifiesProject: false,
  // An empty filter falls through to the general texts, just as `launchFunction` treats it as no
  // filter.
  renderForEditor({ args: { filter_by_resource_name: resourceNameFilter, list_all_resources } }) {
    if (resourceNameFilter)
      return {
        text: msg('Read the project properties and resources named " {resourceNameFilter}".', {
          resourceNameFilter,
        }),
      };
    return {
      text: list_all_resources
        ? msg('Read the project properties and resources.')
        : msg('Read the project properties.'),
    };
  },
  // The default makes an omitted filter and an empty one the same. When both arguments are given,
  // the filter still narrows the list.
  launchFunction({ project, args: { filter_by_resource_name: filter = '', list_all_resources } }) {
    const resources = getAllResources(project.getResourcesManager());
    // The spread adds either `resources`, perhaps with `warnings`, or `resourcesSummary`, never
    // both.
    return {
      success: true,
      properties: readGameProperties(project),
      projectFolder: findProjectFolder(project) ?? undefined,
      sceneNames: getSceneNames(project),
      ...(filter || list_all_resources ? listResources(resources, filter) : summarizeResources(resources)),
    };
  },
});

function listResources(all: Resource[], filter: string) {
  const matches = filterResourcesByName(all, filter);
  // The cut comes after filtering, so the limit counts matches and not all resources. Only the
  // name and kind are copied into the answer.
  const resources = matches.slice(0, maxListedResources).map(({ name, kind }) => ({ name, kind }));
  // Testing `filter` first keeps a project without resources out of this branch when everything is
  // listed: it gets an empty list and no warning. The total counts all resources, not the matches.
  if (filter && matches.length === 0)
    return {
      resources,
      warnings: `No resource name contains "${filter}" (the project has ${all.length} resources in total). Set \`list_all_resources\` to true to list them all.`,
    };
  // Equal lengths mean that nothing was cut. Exactly 200 matches give no warning, while 250 give
  // 200 entries and "50 more not shown".
  if (matches.length === resources.length) return { resources };
  return {
    resources,
    warnings: `Only the first ${maxListedResources} resources are listed (${matches.length - resources.length} more not shown). Use \`filter_by_resource_name\` to narrow down the list.`,
  };
}

function summarizeResources(all: Resource[]) {
  const byKind: Record<string, number> = {};
  // The count of a kind starts at 0 the first time it is met, so two images and one font give {
  // image: 2, font: 1 }. Kinds that no resource has are absent rather than 0.
  for (const { kind } of all) byKind[kind] = (byKind[kind] ?? 0) + 1;
  const hint =
    all.length > 0
      ? 'Use `filter_by_resource_name` to search resources by name, or set `list_all_resources` to true to list them all.'
      : '';
  return { resourcesSummary: { total: all.length, byKind, ...whenSet({ hint }) } };
}

/**
 * Kept as a schema of its own so that `describeCall` can derive its argument type from it, while
 * the tool takes its `shape`.
 */
const changeArguments = z.object({
  changed_properties: changedPropertiesArgument.describe(
    `Properties: ${settableGamePropertyNames.join(', ')}. firstLayout is the scene that the game starts with; scaleMode "nearest" suits pixel art.`,
  ),
  changed_resources: z.array(resourceChange).max(200).optional(),
  added_resources: z
    .array(resourceAddition)
    .max(200)
    .optional()
    .describe(
      'Objects and events can only use a file once it is a resource. Write or copy it into the `projectFolder` of `inspect_project_properties_resources` first.',
    ),
});

export const changeProjectPropertiesResources = defineTool({
  description:
    'Set properties of the project, and add, rename or delete resources (images, sounds, fonts, 3D models…). An item that is refused becomes a warning, and the others are applied. Example: {"changed_properties": [{"property_name": "windowWidth", "new_value": "1280"}]}',
  args: changeArguments.shape,
  returns: '{ warnings?: string }',
  modifiesProject: true,
  renderForEditor: ({ args }) => ({ text: describeCall(args) }),
  async launchFunction({ project, args, toolsVersion, attachmentsForResources, signal }) {
    const {
      changed_properties: properties = [],
      changed_resources: resources = [],
      added_resources: additions = [],
    } = args;
    // Omitted and empty lists count alike. The check comes before any change to the project.
    if (properties.length + resources.length + additions.length === 0)
      refuse(
        'Missing or empty "changed_properties", "changed_resources" and "added_resources" arguments: at least one change must be provided.',
      );
    const lines: ChangeLines = { changes: [], warnings: [] };
    // Each property gets its own `warnIfRefused`, so that a refused one doesn't stop those after
    // it. The change is recorded only once `setGameProperty` has returned.
    for (const { property_name, new_value } of properties)
      warnIfRefused(lines, () => lines.changes.push(setGameProperty(project, property_name, new_value)));
    const replacements: Replacement[] = [];
    for (const item of resources) {
      const { resource_name, replace_file_with_attachment_id: attachment_id } = item;
      // New files from attachments wait for the batch at the end, with just the resource name and
      // the attachment id. Other changes are applied at once, in the order of the list.
      if (attachment_id) replacements.push({ resource_name, attachment_id });
      else warnIfRefused(lines, () => lines.changes.push(applyChangedResource(project, item)));
    }
    const attached: Addition[] = [];
    for (const item of additions) {
      const { file_path, attachment_id } = item;
      // An attachment id wins over a file path when an item has both. Writing `attachment_id`
      // again after the spread tells the type checker that it is set, which the optional field of
      // `item` doesn't.
      if (attachment_id) attached.push({ ...item, attachment_id });
      else if (file_path)
        await warnIfRejected(
          lines,
          signal,
          addProjectFolderFile(project, file_path, item, signal).then(
            (change) => void lines.changes.push(change),
          ),
        );
      else
        lines.warnings.push(
          `Missing "file_path" or "attachment_id" in added_resources item: ${JSON.stringify(item)}. Skipped.`,
        );
    }
    // Skipped when nothing is attached. Additions and replacements share one call, which also
    // receives `lines`, and a rejection of the whole call is reported with the one general warning
    // below.
    if (attached.length + replacements.length > 0)
      await warnIfRejected(
        lines,
        signal,
        addAttachedFilesAsResources(
          project,
          { additions: attached, replacements },
          attachmentsForResources,
          lines,
          signal,
        ),
        'The attached files could not be used.',
      );
    return changesAndWarnings(lines.changes, lines.warnings, toolsVersion);
  },
});

/**
 * Picks one text per call, the first that fits, so additions hide other changes: two attached
 * files and a changed property read as "Add 2 attached files".
 */
function describeCall(args: z.output<typeof changeArguments>): MessageDescriptor {
  const {
    changed_properties: properties = [],
    changed_resources: resources = [],
    added_resources: additions = [],
  } = args;
  // One item with a file path is enough for this text, whatever the other additions are, so it
  // must be tested before the counts.
  if (additions.some((item) => item.file_path)) return msg('Add files to the project resources.');
  if (additions.length === 1) return msg('Add an attached file to the project resources.');
  if (additions.length > 1)
    return msg('Add {0} attached files to the project resources.', { 0: additions.length });
  if (properties.length > 0 && resources.length > 0)
    return msg('Update some project properties and resources.');
  if (resources.length > 1)
    return msg('Update {changedResourcesCount} project resources.', {
      changedResourcesCount: resources.length,
    });
  const [resource] = resources;
  // Past the checks above, a resource here is the only one, and no property changes with it.
  if (resource) {
    const values = { resourceName: resource.resource_name };
    // Tested before deletion, in keeping with `launchFunction`, where an attachment id decides
    // what happens to the item. Renaming is what remains when neither field is set.
    if (resource.replace_file_with_attachment_id)
      return msg('Replace the file of resource <0>{resourceName}</0> by an attached file.', values);
    return resource.delete_this_resource
      ? msg('Remove resource <0>{resourceName}</0>.', values)
      : msg('Rename resource <0>{resourceName}</0>.', values);
  }
  // Only property changes are left here. The length check is what makes `properties[0]!` sound.
  return properties.length === 1
    ? msg('Change project property <0>{propertyName}</0>.', { propertyName: properties[0]!.property_name })
    : msg('Change {changedPropertiesCount} project properties.', {
        changedPropertiesCount: properties.length,
      });
}
