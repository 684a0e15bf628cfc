/*
 * Creates, changes, renames and deletes the behaviors that an extension of the project defines
 * with events. Both tools share one table of settings and one way of naming the result. Creation
 * checks its arguments, makes the behavior, then fills it in. A change is planned in full before
 * being applied, and also updates the objects of the project that own the behavior, as does a
 * deletion.
 */
import type { EventsBasedBehavior } from '@core/library';
import { ensureProperParameters } from '@editor/extensions/edits/ExtensionScope';
import { removeEntity, renameEntity } from '@editor/extensions/edits/entityEdits';
import { getPropertyLists } from '@editor/extensions/edits/properties';
import { listBehaviorTypes } from '@editor/project/objects/behaviors';
import { addMissingRequiredBehaviors } from '@editor/project/objects/objectEdits';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { createEntity, getEntitySource } from '../../extensions/createEntity';
import {
  checkObjectTypeExists,
  finishExtensionChange,
  getRenameNotice,
  getRequestedNewName,
  joinSentences,
  listNames,
  nameArgument,
  nothingChanged,
  optionalText,
  Report,
  type ResolvedExtensionScope,
  resolveWritableExtensionScope,
} from '../../extensions/extensionRules';
import {
  applyPropertyChanges,
  planPropertyChanges,
  propertyChangesArgument,
} from '../../extensions/propertyChanges';
import {
  applyInitialSettings,
  changedSettingsArgument,
  flagSetting,
  isDescriptiveSetting,
  optionalFlag,
  planSettings,
  type Settings,
  textSetting,
} from '../../extensions/settings';
import { checkNoDialogIsLost } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import type { EditorFunctionContext } from '../../model/EditorFunction';
import { asTool, editAsTool } from '../../model/editorChanges';
import { quoteNames, refuse } from '../../model/results';
import { getAllObjects } from '../../objects/findObjects';
import { checkObjectsAreNotBeingEdited } from '../../objects/objectArguments';
import { withAccessor } from '../../scopes/scopeOperations';

/**
 * Pairs a getter and a setter for each setting. The keys are the names that callers pass in
 * `changed_settings` and that reports quote; creation fills in the same table from its own
 * arguments.
 */
const settings: Settings<EventsBasedBehavior> = {
  fullName: textSetting(
    (item) => item.getFullName(),
    (item, value) => item.setFullName(value),
  ),
  description: textSetting(
    (item) => item.getDescription(),
    (item, value) => item.setDescription(value),
  ),
  objectType: textSetting(
    (item) => item.getObjectType(),
    (item, value) => item.setObjectType(value),
  ),
  isPrivate: flagSetting(
    (item) => item.isPrivate(),
    (item, value) => item.setPrivate(value),
  ),
};

const returns = '{ extensionName: string; customBehaviorName: string; behaviorType: string }';

/**
 * The type joins both names with "::", so "Health" in "Combat" is "Combat::Health". Objects refer
 * to the behavior by this string, which is why a renaming must reach them.
 */
const identify = (extensionName: string, customBehaviorName: string) => ({
  extensionName,
  customBehaviorName,
  behaviorType: `${extensionName}::${customBehaviorName}`,
});

export const createCustomBehavior = defineTool({
  description:
    'Create a behavior made of events, in an extension of the project. Example: {"extension_name":"Combat","custom_behavior_name":"Health"}',
  args: {
    extension_name: z.string(),
    custom_behavior_name: nameArgument.min(1),
    duplicated_custom_behavior_name: optionalText.describe('Start from a copy of this behavior.'),
    duplicated_from_extension_name: optionalText.describe(
      'Where the copied one is; the same extension by default.',
    ),
    full_name: optionalText,
    description: optionalText,
    object_type: optionalText.describe(
      'The only type of object that can have it, such as "Sprite". Any by default.',
    ),
    is_private: optionalFlag.describe('Only for use inside its extension.'),
  },
  returns,
  modifiesProject: true,
  renderForEditor: ({ args: { extension_name, custom_behavior_name }, editorCallbacks }) => ({
    text: msg('Create the behavior <0>{custom_behavior_name}</0> in extension <1>{extension_name}</1>.', {
      custom_behavior_name,
      extension_name,
    }),
    links: {
      1: () =>
        editorCallbacks.onOpenEventsFunctionsExtension(extension_name, {
          behaviorName: custom_behavior_name,
        }),
    },
  }),
  launchFunction(context) {
    const { project, args } = context;
    const { extension_name: extensionName, duplicated_custom_behavior_name: sourceName } = args;
    const owner = resolveWritableExtensionScope(project, {
      type: 'extension',
      extension_name: extensionName,
    });
    // Checked before anything is created, so a wrong type doesn't leave a behavior behind. An
    // empty type stands for any object.
    checkObjectTypeExists(project, args.object_type ?? '');
    // Without a source the behavior starts blank. `||` also turns an empty extension name into
    // undefined, which selects the default, the same extension.
    const source = sourceName
      ? getEntitySource(owner, 'behavior', sourceName, args.duplicated_from_extension_name || undefined)
      : null;

    const scope = createEntity(owner, 'behavior', args.custom_behavior_name, source);
    const behavior = scope.eventsBasedBehavior!;
    // Follows the copy, so values given in the call replace those of the source.
    applyInitialSettings(settings, behavior, {
      fullName: args.full_name,
      description: args.description,
      objectType: args.object_type,
      isPrivate: args.is_private,
    });
    ensureProperParameters(scope);
    finishExtensionChange(context, scope);

    // Read back from the behavior, since the name it received may differ from the requested one.
    // The notice added to the message compares the two.
    const { name, objectType } = behavior;
    const names = identify(extensionName, name);
    const message = joinSentences(
      `Created the custom behavior "${names.behaviorType}" for ${objectType ? `objects of type "${objectType}"` : 'any object'}.`,
      getRenameNotice(args.custom_behavior_name, name),
      source && `Copied "${source.extensionName}::${sourceName}" with its properties and functions.`,
      `Add functions to it with create_custom_function (scope { type: "custom_behavior", extension_name: "${extensionName}", custom_behavior_name: "${name}" }), properties with change_custom_behavior, and put it on objects with add_behavior (behavior_type "${names.behaviorType}").`,
    );
    return { success: true, message, ...names };
  },
});

export const changeCustomBehavior = defineTool({
  description:
    'Change, rename or delete a custom behavior, and declare its properties, which its events read and set like variables. Example: {"extension_name":"Combat","custom_behavior_name":"Health","changed_properties":[{"property_name":"Points","default_value":"100","generate_getter_and_setter":true}]}',
  args: {
    extension_name: z.string(),
    custom_behavior_name: z.string(),
    changed_settings: changedSettingsArgument(settings),
    changed_properties: propertyChangesArgument('behavior').describe('Each object has its own values.'),
    changed_shared_properties: propertyChangesArgument('behavior-shared').describe(
      'Each scene has one value for all objects.',
    ),
    new_name: nameArgument.optional().describe('Objects and events that use it follow.'),
    delete_this_custom_behavior: z.boolean().optional(),
    delete_even_if_used: z.boolean().optional().describe('Also removes it from all objects.'),
  },
  returns,
  modifiesProject: true,
  renderForEditor({ args, editorCallbacks }) {
    const { extension_name, custom_behavior_name } = args;
    const values = { extension_name, custom_behavior_name };
    return args.delete_this_custom_behavior
      ? {
          text: msg(
            'Delete the behavior <0>{custom_behavior_name}</0> of extension {extension_name}.',
            values,
          ),
        }
      : {
          text: msg(
            'Update the behavior <0>{custom_behavior_name}</0> of extension {extension_name}.',
            values,
          ),
          links: {
            0: () =>
              editorCallbacks.onOpenEventsFunctionsExtension(extension_name, {
                behaviorName: custom_behavior_name,
              }),
          },
        };
  },
  // Works in three stages: checks, then settings and properties, then the name. Objects and scenes
  // are brought up to date at the end, once the extension is in its final state.
  async launchFunction(context) {
    const { project, args } = context;
    const { extension_name: extensionName, custom_behavior_name: name } = args;
    const scope = resolveWritableExtensionScope(project, {
      type: 'custom_behavior',
      extension_name: extensionName,
      custom_behavior_name: name,
    });
    const behavior = scope.eventsBasedBehavior!;
    // The other arguments are ignored when deleting.
    if (args.delete_this_custom_behavior) return deleteBehavior(context, scope, !!args.delete_even_if_used);

    const plannedSettings = planSettings(settings, args.changed_settings);
    // The only setting that refers to something outside the behavior, so its value is verified
    // before any edit.
    for (const setting of plannedSettings)
      if (setting.name === 'objectType') checkObjectTypeExists(project, String(setting.value));
    const { behaviors, objects } = scope.eventsFunctionsExtension;
    const newName = getRequestedNewName(args.new_name, name);
    if (newName && behaviors.has(newName))
      refuse(
        `Name "${newName}" is already used by another custom behavior of extension "${extensionName}". Existing custom behaviors: ${listNames(behaviors.entities)}. Pass a free name in \`new_name\`.`,
      );
    // Custom objects of the extension count too: a behavior may not take the name of one.
    if (newName && objects.has(newName))
      refuse(
        `Name "${newName}" is already used by a custom object of "${extensionName}": pick another \`new_name\`.`,
      );

    const report = new Report();
    withAccessor(scope, (accessor) => {
      // Both lists, own and shared, are planned before any setting is applied. A refusal over a
      // shared property thus can't leave the ordinary ones half changed.
      const plans = getPropertyLists(accessor).map((list) => ({
        list,
        plan: planPropertyChanges(
          list,
          list.isShared ? args.changed_shared_properties : args.changed_properties,
        ),
      }));
      for (const setting of plannedSettings) {
        // Skipping equal values keeps the report empty for a call that changes nothing, which the
        // test on `hasChanged` below depends on.
        if (setting.isSet(behavior)) continue;
        setting.apply(behavior);
        report.addChange(
          `${setting.name} set to ${setting.formattedValue}.`,
          !isDescriptiveSetting(setting.name),
        );
      }
      for (const { list, plan } of plans) applyPropertyChanges(list, plan, report);
    });
    // Waits for the settings and properties, so that the declarations reloaded here include them
    // before calls are searched.
    if (newName) {
      // Calls are found by their declarations.
      context.reloadExtensionMetadata(extensionName);
      renameEntity(scope, newName, asTool);
      report.addChange(
        `Renamed to "${extensionName}::${newName}": the objects using it and the events calling its functions were updated.`,
      );
      report.addNote(getRenameNotice(args.new_name?.trim() ?? '', newName));
    }

    // Asks the behavior instead of reusing `name`, which still holds the old name after a
    // renaming.
    const names = identify(extensionName, behavior.getName());
    if (!report.hasChanged) {
      // The report is included although nothing changed, because it can still hold notes.
      const message = joinSentences(
        `Nothing changed on the custom behavior "${names.behaviorType}": it already had these values.`,
        report.toString(),
        'Pass `changed_settings`, `changed_properties`, `changed_shared_properties`, `new_name` or `delete_this_custom_behavior` to change something.',
      );
      return { ...nothingChanged(message), ...names };
    }
    ensureProperParameters(scope);
    finishExtensionChange(context, scope, report.needsCodeRegeneration);
    // A changed property may require another behavior on every owner, so the missing ones are
    // added first and the shared data of the scenes is updated after, to take them into account.
    // Settings or a new name alone skip this.
    if (args.changed_properties?.length || args.changed_shared_properties?.length) {
      addMissingRequiredBehaviors(project, asTool);
      editAsTool({ kind: 'objects', place: { project }, isNewTypeUsed: true }, () =>
        vn.WholeProjectRefactorer.updateBehaviorsSharedData(project),
      );
    }
    return { success: true, message: `Custom behavior "${names.behaviorType}": ${report}`, ...names };
  },
});

/**
 * Deletes the behavior after removing it from its owners. It refuses if there are some and the
 * caller didn't ask for their removal too. Events are not rewritten, as the message warns.
 */
async function deleteBehavior(
  context: EditorFunctionContext,
  scope: ResolvedExtensionScope,
  evenIfUsed: boolean,
) {
  const { project, eventsFunctionsExtension } = scope;
  // Taken before the removal, as the message and the result still need these names afterwards.
  const names = identify(eventsFunctionsExtension.getName(), scope.eventsBasedBehavior!.getName());
  const { behaviorType: type } = names;
  // A function rather than a list, so that each use searches the project again and the removal
  // works on the owners found after the checks.
  const findOwners = () =>
    getAllObjects(project).filter((object) => listBehaviorTypes(object).includes(type));
  // Reduced to distinct types: five sprites having the behavior are reported as one "Sprite".
  const objectTypes = [...new Set(findOwners().map((object) => object.getType()))];
  if (objectTypes.length > 0 && !evenIfUsed)
    refuse(
      `Custom behavior "${type}" is used by objects of type ${quoteNames(objectTypes)}: deleting it would leave them with an unknown behavior. Remove it from these objects first, or pass \`delete_even_if_used: true\` to delete it and remove it from every object using it.`,
    );
  // Objects are about to lose a behavior, so this check covers the owners, and the next one the
  // behavior itself.
  checkObjectsAreNotBeingEdited(findOwners());
  checkNoDialogIsLost(`custom behavior "${type}"`);

  const owners = findOwners();
  // With no owner, no edit of the objects is made at all.
  if (owners.length > 0)
    editAsTool({ kind: 'objects', place: { project } }, () => {
      // Matches by type but removes by name, since a behavior can have another name on each
      // object. The values are copied first because removing one changes the collection being
      // read.
      for (const object of owners)
        for (const behavior of [...object.behaviors.values()])
          if (behavior.getTypeName() === type) object.removeBehavior(behavior.getName());
      // Part of the same edit, and after the loop, so that the shared data reflects the objects
      // without the behavior.
      vn.WholeProjectRefactorer.updateBehaviorsSharedData(project);
    });
  // Comes after the owners are cleared, so no object is left with a type that has gone.
  removeEntity(scope, asTool);
  // Passes only the project and the extension, not the whole scope, which still refers to the
  // removed behavior.
  finishExtensionChange(context, { project, eventsFunctionsExtension });
  // Counts objects, not behaviors: one object that had the behavior twice counts as 1.
  const removal = owners.length > 0 ? `, and removed it from ${owners.length} object(s) of the project` : '';
  const message = `Deleted the custom behavior "${type}"${removal}. The events using its actions, conditions and expressions are now invalid: update them.`;
  return { success: true, message, ...names };
}
