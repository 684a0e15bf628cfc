/** The tools for extensions as a whole. */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { isExtensionNameTaken } from '@editor/project/extensions';
import { insertNewExtension, setExtensionName } from '@editor/project/items/extensions';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import {
  finishExtensionChange,
  getRenameNotice,
  getRequestedNewName,
  joinSentences,
  listNames,
  nameArgument,
  nothingChanged,
  optionalText,
  Report,
  resolveWritableExtensionScope,
} from '../../extensions/extensionRules';
import { makeFieldNotes } from '../../extensions/settings';
import { checkNoDialogIsLost } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import type { EditorFunctionContext } from '../../model/EditorFunction';
import { editAsTool } from '../../model/editorChanges';
import { quoteNames, refuse } from '../../model/results';

/**
 * One list serves twice: it gives the accepted names in the signature of `setExtensionProperty`
 * and, with "tags" added, the enum of `property_name` in `changeExtensionProperties`. A name added
 * here is at once accepted by that tool, so it must be a string property that can be assigned
 * directly on the extension. `tags` stays out because it is a list and needs parsing.
 */
const textProperties = [
  'fullName',
  'shortDescription',
  'description',
  'category',
  'version',
  'author',
  'helpPath',
  'previewIconUrl',
  'iconUrl',
  'dimension',
] as const;

/**
 * Writes one property given as text, whether the value comes from creation arguments or from a
 * list of changes.
 */
function setExtensionProperty(
  extension: EventsFunctionsExtension,
  name: (typeof textProperties)[number] | 'tags',
  value: string | undefined,
): void {
  // Undefined means that the argument was not passed, so the current value stays. An empty text is
  // not undefined: it is written, which lets a caller clear a property.
  if (value === undefined) return;
  // Tags are replaced as a whole, not merged: the splice removes all the old items of the same
  // array and inserts the parsed ones. Each piece is trimmed, and a blank piece becomes an empty
  // array that `flatMap` flattens away. For example, "combat, , health " is split into three
  // pieces and stored as the two tags "combat" and "health".
  if (name !== 'tags') extension[name] = value;
  else extension.tags.items.splice(0, Infinity, ...value.split(',').flatMap((tag) => tag.trim() || []));
}

export const createExtension = defineTool({
  description:
    'Create an extension, which holds reusable functions, custom behaviors and custom objects, all made of events. Fill it with `create_custom_function`, `create_custom_behavior` and `create_custom_object`. Example: {"extension_name":"Combat"}',
  args: {
    extension_name: nameArgument.min(1),
    duplicated_extension_name: optionalText.describe('Start from a copy of this extension of the project.'),
    full_name: optionalText,
    short_description: optionalText,
    description: optionalText,
    category: optionalText,
    tags: optionalText.describe('Separated by commas.'),
    author: optionalText,
  },
  returns: '{ extensionName: string }',
  modifiesProject: true,
  renderForEditor: ({ args: { extension_name }, editorCallbacks }) => ({
    text: msg('Created the extension <0>{extension_name}</0>.', { extension_name }),
    links: { 0: () => editorCallbacks.onOpenEventsFunctionsExtension(extension_name, {}) },
  }),
  launchFunction(context) {
    const { project, args } = context;
    const sourceName = args.duplicated_extension_name;
    // The source is checked before `insertNewExtension`, so that a wrong name is refused without
    // leaving a new, half-made extension in the project.
    if (sourceName && !project.hasEventsFunctionsExtensionNamed(sourceName))
      refuse(
        `Extension to duplicate not found: "${sourceName}". Existing extensions: ${listNames(project.extensions)}. Omit \`duplicated_extension_name\` to create an empty extension.`,
      );
    // The requested name is first turned into a safe one, and the name in use is then read back
    // from the inserted extension. The rest of the method relies on `name`, not on the argument,
    // and `getRenameNotice` receives both so that the answer can mention a difference.
    const extension = insertNewExtension(project, vn.Project.getSafeName(args.extension_name));
    const name = extension.getName();
    if (sourceName) {
      // The copy is made by writing the source to a plain record and loading that record into the
      // extension just inserted. Loading brings in the name of the source too, so `name` has to be
      // set again afterwards.
      const record = serializeToJSObject(project.getEventsFunctionsExtension(sourceName));
      unserializeFromJSObject(extension, record, 'unserializeFrom', project);
      extension.setName(name);
      extension.setOrigin('', '');
      // Only the old name is passed here, so the new one can come only from the extension itself:
      // this call must stay after `setName`. It makes references inside the copy that go through
      // the source's name follow the new name.
      vn.WholeProjectRefactorer.updateExtensionNameInExtension(project, extension, sourceName);
    }
    // The display name falls back in two steps: the argument, then what the extension already has,
    // which for a copy is the full name of the source, then the technical name. As `||` covers
    // both first choices, an empty `full_name` also ends up as the technical name.
    setExtensionProperty(extension, 'fullName', (args.full_name ?? extension.fullName) || name);
    setExtensionProperty(extension, 'shortDescription', args.short_description);
    // Arguments that were left out are skipped by `setExtensionProperty`, so a copy keeps the
    // description, category, tags and author of its source unless the call replaces them.
    for (const key of ['description', 'category', 'tags', 'author'] as const)
      setExtensionProperty(extension, key, args[key]);
    finishExtensionChange(context, { project, eventsFunctionsExtension: extension });
    const sentence = sourceName
      ? `Copied "${sourceName}" into "${name}": the copy is yours to edit and never receives store updates. Everything it contains is now called "${name}::<Name>".`
      : `Created the extension "${name}".`;
    return {
      success: true,
      message: joinSentences(sentence, getRenameNotice(args.extension_name, name)),
      extensionName: name,
    };
  },
});

/**
 * One entry can create, edit, rename or delete a dependency, depending on whether
 * `dependency_name` exists and which fields are present. The schema can't know which dependencies
 * exist, so `type` is optional here and `checkDependencyChanges` demands it for new ones.
 */
const dependencyChange = z.strictObject({
  dependency_name: nameArgument.min(1).describe('Created if it does not exist.'),
  delete_this_dependency: z.boolean().optional(),
  type: z.enum(['npm', 'cordova']).optional().describe('Required for a new one.'),
  new_name: nameArgument.min(1).optional(),
  export_name: optionalText.describe('The name of the package or plugin.'),
  version: optionalText,
  extra_settings: z.record(z.string(), z.string()).optional(),
});

type DependencyChange = z.output<typeof dependencyChange>;

export const changeExtensionProperties = defineTool({
  description:
    'Describe, rename or delete an extension of the project, or change the packages that exported games need for it. Example: {"extension_name":"Combat","changed_properties":[{"property_name":"version","new_value":"1.1.0"}]}',
  args: {
    extension_name: z.string(),
    changed_properties: z
      .array(z.strictObject({ property_name: z.enum([...textProperties, 'tags']), new_value: z.string() }))
      .max(100)
      .optional(),
    changed_dependencies: z.array(dependencyChange).max(100).optional(),
    new_name: nameArgument.optional().describe('Objects and events that use it follow.'),
    delete_this_extension: z.boolean().optional(),
    delete_even_if_used: z.boolean().optional(),
  },
  returns: '{ extensionName: string }',
  modifiesProject: true,
  renderForEditor: ({ args: { extension_name, delete_this_extension }, editorCallbacks }) =>
    delete_this_extension
      ? { text: msg('Deleted the extension {extension_name}.', { extension_name }) }
      : {
          text: msg('Changed the extension <0>{extension_name}</0>.', { extension_name }),
          links: { 0: () => editorCallbacks.onOpenEventsFunctionsExtension(extension_name, {}) },
        },
  async launchFunction(context) {
    const { project, args } = context;
    const { extension_name: name, changed_dependencies: dependencies = [] } = args;
    const scope = resolveWritableExtensionScope(project, { type: 'extension', extension_name: name });
    const extension = scope.eventsFunctionsExtension;
    // Deletion wins over everything else in the call: property changes, dependency changes and a
    // new name passed along with it are not looked at.
    if (args.delete_this_extension) return deleteExtension(context, extension, !!args.delete_even_if_used);

    // The dependency list and the new name are both checked before the first write. A refusal at
    // this stage leaves the extension as it was, whereas a check placed among the edits could stop
    // halfway.
    checkDependencyChanges(extension, dependencies);
    const newName = getRequestedNewName(args.new_name, name);
    if (newName && isExtensionNameTaken(newName, project))
      refuse(`Name "${newName}" is already used by another extension: pick another \`new_name\`.`);

    const report = new Report();
    // Property changes are applied in the order given, so when a property is listed twice the last
    // value stays. They pass false as the second argument of `addChange`, unlike the dependency
    // and rename changes, which use its default.
    for (const { property_name: property, new_value: value } of args.changed_properties ?? []) {
      setExtensionProperty(extension, property, value);
      report.addChange(`Set ${property} to "${value}".`, false);
    }
    for (const change of dependencies) applyDependencyChange(extension, change, report);
    // The rename comes after the other edits and goes through `editAsTool` with the old and new
    // names, because objects and events elsewhere in the project refer to the extension by name.
    if (newName) {
      const rename = () => setExtensionName(project, extension, newName);
      editAsTool({ kind: 'extensions', place: scope, extensionNames: [newName] }, rename, {
        refactors: true,
        items: [{ from: { kind: 'extension', name }, to: { kind: 'extension', name: newName } }],
      });
      report.addChange(
        `Renamed "${name}" to "${newName}": everything it contains is now called "${newName}::<Name>".`,
      );
    }

    // Read after the possible rename, so the answer gives the name to use in the next call.
    const extensionName = extension.getName();
    if (!report.hasChanged) {
      const message = `Nothing to change on the extension "${name}": pass \`changed_properties\`, \`changed_dependencies\`, \`new_name\` or \`delete_this_extension\`.`;
      return { ...nothingChanged(message), extensionName };
    }
    finishExtensionChange(context, scope, report.needsCodeRegeneration);
    return { success: true, message: report.toString(), extensionName };
  },
});

/**
 * Yields one phrase for each use found, such as `extension "Arena" uses it`, looking in turn at
 * other extensions, objects, behaviors and event sheets. It changes nothing, and yields nothing
 * for an unused extension.
 */
function* findUses(project: Project, extension: EventsFunctionsExtension) {
  // The extension itself is filtered out, as its own references to itself must not block its
  // deletion.
  for (const name of vn.UsedExtensionsFinder.findExtensionsDependentOn(project, extension).toJSArray())
    if (name !== extension.name) yield `extension "${name}" uses it`;
  for (const { name } of extension.objects.entities)
    if (vn.UsedObjectTypeFinder.scanProject(project, `${extension.name}::${name}`))
      yield `objects of type "${extension.name}::${name}" exist`;
  for (const behavior of extension.behaviors.entities) {
    const types = vn.WholeProjectRefactorer.getAllObjectTypesUsingEventsBasedBehavior(
      project,
      extension,
      behavior,
    )
      .toNewVectorString()
      .toJSArray();
    if (types.length > 0)
      yield `behavior "${extension.name}::${behavior.name}" is on objects of type ${quoteNames(types)}`;
  }
  // A place can carry external events, a scene or both. External events are tested first, so that
  // the phrase names the sheet that holds the call and not the scene linked to it.
  const places = vn.UsedExtensionsFinder.findSheetsDependentOn(project, extension);
  for (const { layout, externalEvents } of places)
    yield externalEvents
      ? `external events "${externalEvents.name}" call it`
      : `scene "${layout?.name}" calls it`;
}

async function deleteExtension(
  context: EditorFunctionContext,
  extension: EventsFunctionsExtension,
  evenIfUsed: boolean,
) {
  const { project } = context;
  const extensionName = extension.getName();
  // The uses are collected before the removal, while the extension can still be scanned, and
  // joined into one text. That text is falsy when there are none, which lets it act as the
  // condition for the refusal and for the warning in the final message.
  const uses = [...findUses(project, extension)].join(', ');
  if (uses && !evenIfUsed)
    refuse(
      `Extension "${extensionName}" is still used: ${uses}. Remove these usages first, or pass \`delete_even_if_used: true\` to delete it anyway (what used it becomes invalid).`,
    );
  checkNoDialogIsLost(`extension "${extensionName}"`);
  // The removal is described to `editAsTool` with a null target, where a rename gives a new name.
  // After this call only the saved `extensionName` is used, not the `extension` object.
  editAsTool(
    {
      kind: 'extensions',
      place: { project },
      extensionNames: [extensionName],
      needsCodeRegeneration: true,
      deleted: true,
    },
    () => project.removeEventsFunctionsExtension(extensionName),
    { refactors: true, items: [{ from: { kind: 'extension', name: extensionName }, to: null }] },
  );
  const message = joinSentences(
    `Deleted the extension "${extensionName}".`,
    uses && `It was still used (${uses}): what relied on it is now invalid.`,
  );
  return { success: true, message, extensionName };
}

/**
 * Plays the changes on a list of names without touching the extension, so that the whole batch is
 * accepted or refused before anything is applied. Order counts: with "alpha" existing, renaming it
 * to "beta" and then deleting "beta" passes, but deleting "beta" first is refused.
 */
function checkDependencyChanges(
  extension: EventsFunctionsExtension,
  changes: readonly DependencyChange[],
): void {
  const names = extension.dependencies.items.map((dependency) => dependency.getName());
  for (const {
    dependency_name: name,
    new_name: newName = name,
    type,
    delete_this_dependency: isDeleted,
  } of changes) {
    // A known name is taken out and, unless deleted, put back below under its new name, which
    // defaults to the old one. Only unknown names reach the two refusals: one can't be deleted,
    // and can't be created without a type.
    if (names.includes(name)) names.splice(names.indexOf(name), 1);
    else if (isDeleted)
      refuse(
        `Dependency "${name}" not found: it cannot be deleted. Existing dependencies: ${quoteNames(names)}.`,
      );
    else if (!type) refuse(`Creating the dependency "${name}" needs a \`type\`: "npm", "cordova".`);
    if (!isDeleted) names.push(newName);
  }
}

/**
 * Applies one change that `checkDependencyChanges` has accepted. The entries must run in the order
 * in which they were checked, since the index is looked up afresh each time and a deletion counts
 * on finding the name.
 */
function applyDependencyChange(
  extension: EventsFunctionsExtension,
  change: DependencyChange,
  report: Report,
): void {
  const { dependency_name: name, extra_settings: settings } = change;
  const index = extension.dependencies.items.findIndex((each) => each.getName() === name);
  if (change.delete_this_dependency) {
    extension.removeDependencyAt(index);
    report.addChange(`Deleted the dependency "${name}".`);
    return;
  }
  // For an unknown name the index is -1, the array read gives undefined, and a new dependency is
  // added under that name. A `new_name` in the same entry is then applied on top.
  const dependency = extension.dependencies.items[index] ?? extension.addDependency().setName(name);
  const { notes, set } = makeFieldNotes();
  // Each phrase is built even when its field was not passed, so `set` has to ignore undefined
  // values. Otherwise the notes would never be empty and the "nothing to change" case below could
  // not occur.
  set(change.new_name, (value) => dependency.setName(value), `renamed to "${change.new_name}"`);
  set(change.type, (value) => dependency.setDependencyType(value), `type "${change.type}"`);
  set(change.export_name, (value) => dependency.setExportName(value), `export name "${change.export_name}"`);
  set(change.version, (value) => dependency.setVersion(value), `version "${change.version}"`);
  // Settings are written key by key, so this loop does not touch existing keys that the call
  // leaves out. Each descriptor is a native object that has to be released by hand, and only after
  // `setExtraSetting` has used it.
  for (const [key, value] of Object.entries(settings ?? {})) {
    const setting = new vn.PropertyDescriptor(value);
    dependency.setExtraSetting(key, setting);
    setting.delete();
  }
  if (settings && Object.keys(settings).length > 0)
    notes.push(`extra settings ${quoteNames(Object.keys(settings))}`);
  // The index was taken before any creation, so a negative one still means that the dependency is
  // new. A new "alpha" of type npm and version "2.0.0" gives `Added the dependency "alpha" (type
  // "npm", version "2.0.0").`
  if (index < 0) report.addChange(`Added the dependency "${name}" (${notes.join(', ')}).`);
  else if (notes.length > 0) report.addChange(`Dependency "${name}": ${notes.join(', ')}.`);
  else report.addNote(`Dependency "${name}": nothing to change.`);
}
