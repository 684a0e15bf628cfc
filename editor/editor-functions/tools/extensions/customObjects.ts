/*
 * Gives the editor two tools that create, change, rename and delete the types of objects an
 * extension holds. One table of settings maps setting names to getters and setters and serves both
 * tools, and results carry the names built by identify. Creation resolves the extension, makes or
 * copies the object, applies the initial settings and hands over to finishExtensionChange.
 * Changing works in two phases: requests are planned and refused first, then applied while a
 * Report collects the sentences of the answer. Deletion leaves that path early and runs checks of
 * its own.
 */
import type { EventsBasedObject } from '@core/library';
import { ensureProperParameters } from '@editor/extensions/edits/ExtensionScope';
import { removeEntity, renameEntity } from '@editor/extensions/edits/entityEdits';
import { getPropertyLists } from '@editor/extensions/edits/properties';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { createEntity, getEntitySource } from '../../extensions/createEntity';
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
  type ResolvedExtensionScope,
  resolveWritableExtensionScope,
} from '../../extensions/extensionRules';
import { fitCustomObjectArea, fittingModes } from '../../extensions/fitCustomObjectArea';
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
  numberSetting,
  optionalFlag,
  planSettings,
  type Settings,
  textSetting,
} from '../../extensions/settings';
import {
  applyVariantChanges,
  ensureBaseLayer,
  planVariantChanges,
  variantChangesArgument,
} from '../../extensions/variantChanges';
import { checkNoDialogIsLost } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import type { EditorFunctionContext } from '../../model/EditorFunction';
import { asTool } from '../../model/editorChanges';
import { refuse } from '../../model/results';
import { getAllObjects } from '../../objects/findObjects';
import { checkObjectsAreNotBeingEdited } from '../../objects/objectArguments';
import { getVariantNames } from '../../scopes/resolveScope';
import { withAccessor } from '../../scopes/scopeOperations';

/**
 * The bound becomes part of the accessor names, so 'MinX' reads with getAreaMinX and writes with
 * setAreaMinX. The template type admits just the six pairs of Min or Max with X, Y or Z, which
 * lets the compiler check both computed method names.
 */
const areaSetting = (bound: `${'Min' | 'Max'}${'X' | 'Y' | 'Z'}`) =>
  numberSetting<EventsBasedObject>(
    (item) => item[`getArea${bound}`](),
    (item, value) => item[`setArea${bound}`](value),
  );

/**
 * The keys are the names callers pass as `setting_name`, and creation uses the same keys for its
 * initial values. A new setting therefore needs an entry here to be changeable, plus an argument
 * in createCustomObject if it should also be settable from the start.
 */
const settings: Settings<EventsBasedObject> = {
  fullName: textSetting(
    (item) => item.getFullName(),
    (item, value) => item.setFullName(value),
  ),
  description: textSetting(
    (item) => item.getDescription(),
    (item, value) => item.setDescription(value),
  ),
  defaultName: textSetting(
    (item) => item.getDefaultName(),
    (item, value) => item.setDefaultName(value),
  ),
  isRenderedIn3D: flagSetting(
    (item) => item.isRenderedIn3D(),
    (item, value) => item.markAsRenderedIn3D(value),
  ),
  isAnimatable: flagSetting(
    (item) => item.isAnimatable(),
    (item, value) => item.markAsAnimatable(value),
  ),
  isTextContainer: flagSetting(
    (item) => item.isTextContainer(),
    (item, value) => item.markAsTextContainer(value),
  ),
  isInnerAreaFollowingParentSize: flagSetting(
    (item) => item.isInnerAreaFollowingParentSize(),
    (item, value) => item.markAsInnerAreaFollowingParentSize(value),
  ),
  isPrivate: flagSetting(
    (item) => item.isPrivate(),
    (item, value) => item.setPrivate(value),
  ),
  areaMinX: areaSetting('MinX'),
  areaMinY: areaSetting('MinY'),
  areaMinZ: areaSetting('MinZ'),
  areaMaxX: areaSetting('MaxX'),
  areaMaxY: areaSetting('MaxY'),
  areaMaxZ: areaSetting('MaxZ'),
};

/**
 * The `objectType` joins both names with "::", so "Combat" and "HealthBar" give
 * "Combat::HealthBar". Deletion compares this same string with the type of the project's objects
 * to find the users.
 */
const identify = (extensionName: string, customObjectName: string) => ({
  extensionName,
  customObjectName,
  objectType: `${extensionName}::${customObjectName}`,
});

/**
 * Each side of the area can be left out on its own. An omitted side has no entry in `area`, so it
 * never reaches the settings and the object keeps the value it has.
 */
const bound = z.number().optional();

export const createCustomObject = defineTool({
  description:
    'Create a type of object made of child objects and events, in an extension of the project. Then add children with `create_or_replace_object` and place them with `put_2d_instances`/`put_3d_instances` (scope "custom_object_variant", variant_name ""), fit its area with `change_custom_object`, and use the returned `objectType` in scenes. Example: {"extension_name":"Combat","custom_object_name":"HealthBar"}',
  args: {
    extension_name: z.string(),
    custom_object_name: nameArgument.min(1),
    duplicated_custom_object_name: optionalText.describe('Start from a copy of this custom object.'),
    duplicated_from_extension_name: optionalText.describe(
      'Where the copied one is; the same extension by default.',
    ),
    full_name: optionalText,
    description: optionalText,
    default_name: optionalText.describe('For new objects of this type.'),
    is_3d: optionalFlag,
    is_animatable: optionalFlag.describe('It has animations, like a Sprite.'),
    is_text_container: optionalFlag.describe(
      'Scenes can set and compare its text. That is the value of its property "Text", which you add with `change_custom_object`; its `doStepPostEvents` function must write it into a child.',
    ),
    is_inner_area_following_parent_size: optionalFlag.describe(
      'Resizing it moves anchored children instead of scaling all.',
    ),
    is_private: optionalFlag.describe('Only for use inside its extension.'),
    area: z
      .strictObject({ minX: bound, minY: bound, minZ: bound, maxX: bound, maxY: bound, maxZ: bound })
      .optional()
      .describe('Its default size, in the coordinates of its children.'),
  },
  returns: '{ extensionName: string; customObjectName: string; objectType: string }',
  modifiesProject: true,
  // The empty last argument of the link is the name that scopes use for the default variant, so
  // the editor opens on that one.
  renderForEditor: ({ args: { extension_name, custom_object_name }, editorCallbacks }) => ({
    text: msg('Created the custom object <0>{custom_object_name}</0> in {extension_name}.', {
      custom_object_name,
      extension_name,
    }),
    links: { 0: () => editorCallbacks.onOpenCustomObjectEditor(extension_name, custom_object_name, '') },
  }),
  launchFunction(context) {
    const { project, args } = context;
    const { extension_name: extensionName, duplicated_custom_object_name: sourceName, area = {} } = args;
    const owner = resolveWritableExtensionScope(project, {
      type: 'extension',
      extension_name: extensionName,
    });
    // Without this refusal the extension name would be ignored and an empty object created,
    // although the caller asked for a copy.
    if (args.duplicated_from_extension_name && !sourceName)
      refuse(
        '`duplicated_from_extension_name` needs `duplicated_custom_object_name`: it says which extension the custom object to copy comes from.',
      );
    // An empty source name counts as no copy, and an empty source extension is turned into
    // undefined so that the default applies: the extension being changed.
    const source = sourceName
      ? getEntitySource(owner, 'object', sourceName, args.duplicated_from_extension_name || undefined)
      : null;

    const scope = createEntity(owner, 'object', args.custom_object_name, source);
    const customObject = scope.eventsBasedObject!;
    // The name is read back from the created object because it can differ from the requested one.
    // The results use this one, and getRenameNotice compares both to tell the caller.
    const { name } = customObject;
    // A given full name wins, else the one the object already has, for instance from its source;
    // if that is empty, the name is used. The keys of `area` are turned into setting names by
    // replacing their first letter: "minX" loses its "m", and "areaM" + "inX" gives "areaMinX".
    applyInitialSettings(settings, customObject, {
      fullName: (args.full_name ?? customObject.getFullName()) || name,
      description: args.description,
      defaultName: args.default_name,
      isRenderedIn3D: args.is_3d,
      isAnimatable: args.is_animatable,
      isTextContainer: args.is_text_container,
      isInnerAreaFollowingParentSize: args.is_inner_area_following_parent_size,
      isPrivate: args.is_private,
      ...Object.fromEntries(Object.entries(area).map(([key, value]) => [`areaM${key.slice(1)}`, value])),
    });
    // The layer and the parameters are put in order before finishExtensionChange, so that it works
    // on a complete object.
    ensureBaseLayer(customObject.defaultVariant);
    ensureProperParameters(scope);
    finishExtensionChange(context, scope);

    const names = identify(extensionName, name);
    const sentence = source
      ? `Copied "${source.extensionName}::${sourceName}" into "${names.objectType}".`
      : `Created the custom object "${names.objectType}".`;
    return {
      success: true,
      message: joinSentences(sentence, getRenameNotice(args.custom_object_name, name)),
      ...names,
    };
  },
});

export const changeCustomObject = defineTool({
  description:
    'Change, rename or delete a custom object: its settings, properties, variants (other looks with the same events) and area. Example: {"extension_name":"Combat","custom_object_name":"HealthBar","fit_area_to_children":"min_at_origin"}',
  args: {
    extension_name: z.string(),
    custom_object_name: z.string(),
    changed_settings: changedSettingsArgument(settings),
    changed_properties: propertyChangesArgument('object').describe(
      'Its events read and set them like variables.',
    ),
    changed_variants: variantChangesArgument.describe('Variants to create or delete.'),
    forward_child_object_functions: z
      .array(z.string())
      .max(100)
      .optional()
      .describe('Children that are custom objects: it gets functions that call theirs.'),
    fit_area_to_children: z
      .enum(fittingModes)
      .optional()
      .describe(
        'Makes its size that of the child instances, and moves them so that its position is their corner or center.',
      ),
    new_name: nameArgument.optional().describe('Objects and events that use it follow.'),
    delete_this_custom_object: z.boolean().optional(),
    delete_even_if_used: z.boolean().optional(),
  },
  returns: '{ extensionName: string; customObjectName: string; objectType: string; variantNames: string[] }',
  modifiesProject: true,
  // A deleted object has no editor left to open, so its text comes without a link.
  renderForEditor({ args, editorCallbacks }) {
    const { extension_name, custom_object_name } = args;
    const values = { extension_name, custom_object_name };
    return args.delete_this_custom_object
      ? { text: msg('Deleted the custom object {extension_name}::{custom_object_name}.', values) }
      : {
          text: msg('Changed the custom object <0>{custom_object_name}</0> in {extension_name}.', values),
          links: {
            0: () => editorCallbacks.onOpenCustomObjectEditor(extension_name, custom_object_name, ''),
          },
        };
  },
  // Everything that can be refused is worked out before the first write, so a wrong argument
  // leaves the project as it was. The steps then run in a fixed order: properties, settings,
  // variants, forwarded functions, area, name. Keep new checks above the Report.
  async launchFunction(context) {
    const { project, args } = context;
    const { extension_name: extensionName, custom_object_name: name } = args;
    const scope = resolveWritableExtensionScope(project, {
      type: 'custom_object',
      extension_name: extensionName,
      custom_object_name: name,
    });
    const { eventsFunctionsExtension: extension } = scope;
    const customObject = scope.eventsBasedObject!;
    const type = `${extensionName}::${name}`;
    // Deletion returns at once, so other changes passed in the same call are not applied.
    if (args.delete_this_custom_object) return deleteCustomObject(context, scope, !!args.delete_even_if_used);

    const plannedSettings = planSettings(settings, args.changed_settings);
    const plannedVariants = planVariantChanges(customObject, args.changed_variants);
    // The set drops children named twice, which would otherwise have their functions generated and
    // reported twice. A missing argument gives an empty set.
    const forwardedChildren = new Set(args.forward_child_object_functions);
    for (const childName of forwardedChildren) checkCanForward(scope, type, childName);
    const newName = getRequestedNewName(args.new_name, name);
    if (newName && extension.objects.has(newName))
      refuse(
        `Name "${newName}" is already used by another custom object of "${extensionName}": pick another \`new_name\`.`,
      );
    // Behaviors and objects of an extension are both addressed as "Extension::Name", so a shared
    // name would make two things answer to the same type.
    if (newName && extension.behaviors.has(newName))
      refuse(
        `Name "${newName}" is already used by a custom behavior of "${extensionName}": pick another \`new_name\`.`,
      );

    const report = new Report();
    // Only the first list is used, the one with the object's own properties. The plan is an
    // argument of applyPropertyChanges, so it is complete before anything is written, and a
    // refusal there still comes ahead of the first change.
    withAccessor(scope, (accessor) => {
      const [list] = getPropertyLists(accessor);
      applyPropertyChanges(list, planPropertyChanges(list, args.changed_properties), report);
    });
    // Descriptive settings are reported with false and the others with true. That way a new
    // description need not weigh like a change of behavior when `needsCodeRegeneration` is read in
    // finish.
    for (const setting of plannedSettings) {
      setting.apply(customObject);
      report.addChange(
        `Set ${setting.name} to ${setting.formattedValue}.`,
        !isDescriptiveSetting(setting.name),
      );
    }
    // Variants come before the area, so one created in this call is fitted too. With "Big" copied
    // from the default variant and `fit_area_to_children` set, "Big" gets its own fitted area.
    applyVariantChanges(scope, plannedVariants, report);
    for (const childName of forwardedChildren) {
      vn.ChildObjectForwardFunctionGenerator.generateChildObjectForwardFunctions(
        project,
        extension,
        customObject,
        childName,
      );
      report.addChange(`Added the functions forwarding the ones of the child object "${childName}".`);
    }
    // This can run twice in one call, before the children are measured and at the end. It reads
    // `needsCodeRegeneration` when it runs, so the second time covers what was reported in
    // between.
    const finish = () => {
      ensureProperParameters(scope);
      finishExtensionChange(context, scope, report.needsCodeRegeneration);
    };
    if (args.fit_area_to_children) {
      // The user may stop it while the children are measured.
      if (report.hasChanged) finish();
      // Measuring is asynchronous and receives the signal of the call, so it can be interrupted.
      // The sentences also tell which areas were not fitted, for example when the size of a child
      // is unknown.
      const sentences = await fitCustomObjectArea(scope, args.fit_area_to_children, context.signal);
      report.addChange(sentences.join(' '));
    }
    // Renaming comes last, so the steps above work under the name with which the scope was
    // resolved. Functions forwarded just before are then already part of the extension whose
    // metadata is reloaded.
    if (newName) {
      // Calls are found by their declarations.
      context.reloadExtensionMetadata(extensionName);
      renameEntity(scope, newName, asTool);
      report.addChange(`Renamed "${type}" to "${extensionName}::${newName}": the objects using it follow.`);
    }

    // The name is taken from the object after the renaming, so the caller gets the one to use in
    // its next call, along with variants created or deleted above.
    const names = {
      ...identify(extensionName, customObject.getName()),
      variantNames: getVariantNames(customObject),
    };
    if (!report.hasChanged) {
      const message = `Nothing to change on the custom object "${type}": pass \`changed_settings\`, \`changed_properties\`, \`changed_variants\`, \`fit_area_to_children\`, \`forward_child_object_functions\`, \`new_name\` or \`delete_this_custom_object\`.`;
      return { ...nothingChanged(joinSentences(report.toString(), message)), ...names };
    }
    finish();
    return { success: true, message: report.toString(), ...names };
  },
});

/**
 * Runs while planning, before anything is written. The child must exist among the object's
 * children and its type must be a custom object of the project: a Sprite child is refused, since
 * it has no events functions to forward. The refusal lists the existing children so that the
 * caller can correct the name.
 */
function checkCanForward(
  { project, eventsBasedObject }: ResolvedExtensionScope,
  type: string,
  childName: string,
): void {
  const children = eventsBasedObject!.getObjects();
  const child =
    children.findObject(childName) ??
    refuse(
      `Child object "${childName}" not found in "${type}": \`forward_child_object_functions\` takes the names of its child objects. Existing child objects: ${listNames(children.objects)}.`,
    );
  if (!project.hasEventsBasedObject(child.getType()))
    refuse(
      `"${childName}" is not a custom object, so it has no functions to forward. Write them with create_custom_function.`,
    );
}

/**
 * Names and users are collected first, because the object is gone once removeEntity has run. All
 * refusals also come before that call, so a refused deletion changes nothing.
 */
async function deleteCustomObject(
  context: EditorFunctionContext,
  scope: ResolvedExtensionScope,
  evenIfUsed: boolean,
) {
  const { project, eventsFunctionsExtension } = scope;
  const names = identify(eventsFunctionsExtension.getName(), scope.eventsBasedObject!.getName());
  const { objectType: type } = names;
  // The comparison is on the exact type, over all the objects of the project, including children
  // of other custom objects.
  const users = getAllObjects(project).filter((object) => object.getType() === type);
  if (users.length > 0 && !evenIfUsed)
    refuse(
      `Custom object "${type}" is still used: objects of this type exist in the project (in a scene, in the global objects or as a child of another custom object). Delete them first, or pass \`delete_even_if_used: true\` to delete it anyway (those objects become invalid).`,
    );
  // These two checks apply even when `delete_even_if_used` is set: that flag accepts invalid
  // objects, not the loss of edits still open in an editor or a dialog.
  checkObjectsAreNotBeingEdited(users);
  checkNoDialogIsLost(`custom object "${type}"`);
  removeEntity(scope, asTool);
  // The scope is rebuilt with just the project and the extension, because the original one still
  // points to the removed object.
  finishExtensionChange(context, { project, eventsFunctionsExtension });
  const message = joinSentences(
    `Deleted the custom object "${type}".`,
    users.length > 0 && 'The objects that were using this type are now invalid: replace or delete them.',
  );
  // The result keeps the shape of a change, with an empty list of variants, so it matches the
  // declared `returns`.
  return { success: true, message, ...names, variantNames: [] };
}
