/*
 * Changes, renames or deletes one object of a scene or custom object. A call takes one of two
 * paths: raw JSON and renames of animations or points are handed to their own modules, while
 * properties, effects and deletion are handled here. On the second path, checks come first, then
 * deletion or the installation of resources, then properties, then effects, with changes and
 * warnings gathered in one `lines` record. Edits go through `editAsTool`, either around the change
 * or just after it. The renderer at the end describes the same arguments without applying them.
 */
import type { vnObject } from '@core/library';
import { getObjectByName } from '@editor/project/objects/getObjectByName';
import {
  followObjectList,
  removeObjects,
  renameObjectOrGroup,
  reservedChildName,
} from '@editor/project/objects/objectEdits';
import { renameObjectEffect } from '@editor/project/objects/objectRenaming';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { applyChangedEffect, effectChange } from '../../effects/effectChanges';
import {
  addCustomObjectWithoutInstancesHint,
  getCustomObjectWithoutInstancesNotice,
} from '../../instances/sizeHints';
import type { ChangeLines } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import type { EditorFunctionRendering, EditorFunctionRenderOptions } from '../../model/EditorFunction';
import { editAsTool } from '../../model/editorChanges';
import { changesAndWarnings, getErrorMessage, refuse } from '../../model/results';
import { getSceneNameFromArgs, getScopeLabelFromArgs } from '../../model/scopeArguments';
import { applyObjectRawJson } from '../../objects/applyObjectRawJson';
import { supportsEffects } from '../../objects/behaviorFacts';
import { getObjectInScope } from '../../objects/findObjects';
import { installLibraryResources } from '../../objects/libraryResources';
import {
  checkObjectsAreNotBeingEdited,
  getReservedChildNameMessage,
  objectsScopeArgument,
  toObjectsPlace,
} from '../../objects/objectArguments';
import {
  type ChangedProperty,
  changedPropertiesArgument,
  matchPropertyName,
  setProperty,
  simplifyName,
  suggestProperties,
} from '../../objects/properties';
import { renameObjectAnimationsAndPoints } from '../../objects/renameAnimationsAndPoints';
import { type ResolvedScope, resolveWritableScope } from '../../scopes/resolveScope';
import {
  checkScopeIsDefaultVariant,
  complyVariantsInScope,
  withAccessor,
} from '../../scopes/scopeOperations';

/**
 * Shared by the renames of animations and of points; animations add an `index` because several can
 * have the same name.
 */
const rename = { old_name: z.string(), new_name: z.string() };

const shape = {
  scope: objectsScopeArgument,
  object_name: z.string(),
  changed_properties: changedPropertiesArgument.describe(
    'Names are those of `inspect_object_properties_effects`. "name" renames the object, also in events.',
  ),
  changed_effects: z.array(effectChange).max(100).optional(),
  raw_json: z
    .string({ error: 'Nothing was changed: `raw_json` must be a string: pass `JSON.stringify(rawJson)`.' })
    .optional()
    .describe(
      'The complete configuration (`rawJson` of `inspect_object_properties_effects`), edited, as a JSON string. For a new Sprite: {"preScale":1,"updateIfNotVisible":false,"adaptCollisionMaskAutomatically":false,"animations":[{"name":"Idle","directions":[{"looping":true,"timeBetweenFrames":0.1,"sprites":[{"image":"hero.png"}]}]}]}, where "hero.png" is an image resource.',
    ),
  renamed_animations: z
    .array(
      z.strictObject({
        ...rename,
        index: z.int().min(0).optional().describe('When several have the old name.'),
      }),
    )
    .max(200)
    .optional()
    .describe('Events follow.'),
  renamed_points: z.array(z.strictObject(rename)).max(200).optional().describe('Events follow.'),
  delete_this_object: z.boolean().optional().describe('Also deletes its instances.'),
};

type Args = z.output<z.ZodObject<typeof shape>>;

export const changeObjectPropertiesTool = defineTool({
  description:
    'Change, rename or delete an object. One call does one of: properties and effects; `raw_json`; renames of animations and points. Position, angle and layer belong to instances. Example: {"scope":{"type":"scene","scene_name":"Level"},"object_name":"Score","changed_properties":[{"property_name":"text","new_value":"Score: 0"}]}',
  args: shape,
  modifiesProject: true,
  renderForEditor,
  async launchFunction(context) {
    const { project, args, toolsVersion } = context;
    const { changed_properties: properties = [], changed_effects: effects = [], raw_json: rawJson } = args;
    const { renamed_animations: animations = [], renamed_points: points = [] } = args;
    const scope = resolveWritableScope(project, args.scope);
    const object = getObjectInScope(scope, args.object_name);

    // Compared with undefined, so an empty string still counts as raw JSON and is handled as such
    // instead of being ignored.
    const isRaw = rawJson !== undefined;
    const isRenaming = animations.length + points.length > 0;
    const isOther = properties.length + effects.length > 0 || args.delete_this_object;
    // Counts kinds of change, not items: two properties and an effect make one kind and pass,
    // while `raw_json` with one property makes two and is refused. Deletion belongs to the third
    // kind. A call with no change at all also passes.
    if ([isRaw, isRenaming, isOther].filter(Boolean).length > 1)
      refuse(
        'Nothing was changed: `raw_json`, the renames (`renamed_animations`/`renamed_points`) and the other changes must be done in separate calls.',
      );
    if (isRaw || isRenaming) {
      // The await inside the try matters: without it, a rejection of `applyObjectRawJson` would
      // get past this catch and lose the "Nothing was changed" message.
      try {
        const { changes, warnings } = isRaw
          ? await applyObjectRawJson(scope, object, rawJson, context.signal)
          : renameObjectAnimationsAndPoints(scope, object, animations, points);
        return changesAndWarnings(changes, warnings, toolsVersion);
      } catch (error) {
        refuse(`Nothing was changed: ${getErrorMessage(error)}`);
      }
    }

    // Computed before any effect is applied: adding an effect makes its name exist, and the same
    // test would then answer differently. The result is used twice, for the variant check below
    // and for bringing the variants in line at the end.
    const changesEffectsList = effects.some((item) => isChangeOfList(object, item));
    // Deleting, renaming and changing the list of effects need the default variant. Setting plain
    // property or effect values doesn't, so those stay possible in another variant.
    if (
      args.delete_this_object ||
      changesEffectsList ||
      properties.some((item) => isObjectName(object, item))
    )
      checkScopeIsDefaultVariant(scope);
    // Runs before both deletion and installation, so an object that is open for editing stops the
    // call before anything is fetched or removed.
    checkObjectsAreNotBeingEdited([object]);
    // Deletion takes precedence: properties and effects given in the same call are ignored.
    if (args.delete_this_object) return deleteObject(scope, object);

    const lines: ChangeLines = { changes: [], warnings: [] };
    // Resources are installed before any property is written, so that a property can refer to
    // them. `refused` holds the very items of `properties`, which is why the loop below can skip
    // them by identity.
    const { installed, refused } = await installLibraryResources(context, object, properties, lines);
    // The user goes on working while the library answers.
    if (!object.isAlive) refuse(`The user has deleted "${args.object_name}".`);
    // Repeated because the first check dates from before the await, during which the object may
    // have been opened. The remaining steps don't wait, so it holds until the end.
    checkObjectsAreNotBeingEdited([object]);
    // Items are applied in order, on the object itself and not by its name. A rename in the middle
    // of the list therefore doesn't disturb the items after it; their messages simply use the new
    // name.
    for (const item of properties) {
      if (refused.has(item)) continue;
      if (isObjectName(object, item)) renameObject(scope, object, item.new_value, lines);
      else applyChangedObjectProperty(scope, object, item, lines);
    }
    // Only the effects are given up here: the properties applied above stay changed, and the
    // warning says so.
    if (effects.length > 0 && !supportsEffects(object))
      lines.warnings.push(
        `Object "${object.getName()}" does not support effects (its type has no effect capability). Effects were NOT changed.`,
      );
    else
      for (const changedEffect of effects)
        applyChangedEffect({
          project,
          effectsContainer: object.getEffects(),
          changedEffect,
          targetLabel: `object "${object.getName()}"`,
          ...lines,
          // Receives the change as a function and runs it within an edit of this object, so the
          // effects module needs to know nothing about the scope.
          editEffects: (change, { isNewTypeUsed, refactors }) =>
            editAsTool({ kind: 'objects', place: scope, object, isNewTypeUsed }, change, { refactors }),
          // The scope is completed with the object, because an effect's name is only meaningful
          // together with the object that carries it.
          renameInEvents: (...names) => renameObjectEffect({ ...scope, object }, ...names),
        });
    // Done once after all the effects, rather than after each, and only in a custom object, where
    // variants exist. Changes of values alone don't need it.
    if (changesEffectsList && scope.eventsBasedObject)
      editAsTool({ kind: 'objects', place: scope, object }, () => complyVariantsInScope(scope));
    // The key is left out when nothing was installed, instead of being given as an empty list.
    return {
      ...changesAndWarnings(lines.changes, lines.warnings, toolsVersion),
      ...(installed.length > 0 && { newlyAddedResources: installed }),
    };
  },
});

/** A custom object may have a property of its own that is called "Name". */
const isObjectName = (object: vnObject | null, { property_name: name }: ChangedProperty): boolean =>
  ['name', 'objectname'].includes(simplifyName(name)) &&
  !object?.getConfiguration().getProperties().has(name);

/** Variants only have values of their own for the effects of the default one. */
const isChangeOfList = (object: vnObject, change: z.output<typeof effectChange>): boolean =>
  !!(change.delete_this_effect || change.new_effect_name) ||
  change.new_effect_position !== undefined ||
  (!!change.effect_type && !object.getEffects().hasEffectNamed(change.effect_name));

function deleteObject(scope: ResolvedScope, object: vnObject) {
  // Read before the deletion, because the object must not be used once it is removed.
  const name = object.getName();
  editAsTool(
    { kind: 'objects', place: scope },
    () => {
      // The removal comes first so that `followObjectList` works from the list without the object.
      // Both are in one edit, marked as a refactoring since it reaches beyond the object list.
      removeObjects(toObjectsPlace(scope), [object]);
      followObjectList(scope);
    },
    { refactors: true },
  );
  const message = `Deleted object "${name}".${getCustomObjectWithoutInstancesNotice(scope)}`;
  return addCustomObjectWithoutInstancesHint({ success: true, message }, scope);
}

/**
 * Each outcome is one line in `changes` or `warnings`. The numbers that `push` returns are not
 * used; returning them just ends the function.
 */
function renameObject(
  scope: ResolvedScope,
  object: vnObject,
  wantedName: string,
  { changes, warnings }: ChangeLines,
) {
  const oldName = object.getName();
  // Asking for the current name counts as success and makes no edit. This must be settled early:
  // the test after the edit takes an unchanged name as a failure.
  if (wantedName === oldName) return changes.push(`Object "${oldName}" already named "${wantedName}".`);
  if (!wantedName.trim()) return warnings.push(`The new name of "${oldName}" is empty. Skipped.`);
  // The reserved name is only a problem among the children of a custom object; in a scene it is
  // accepted.
  if (scope.eventsBasedObject && wantedName === reservedChildName)
    return warnings.push(`${getReservedChildNameMessage(scope)} Skipped.`);
  // Variants are brought in line after the rename and within the same edit, so that they don't
  // keep the old name of the child.
  editAsTool({ kind: 'objects', place: scope, object }, () => {
    withAccessor(scope, (accessor) => renameObjectOrGroup(scope, accessor, object, wantedName));
    complyVariantsInScope(scope);
  });
  // A refused rename shows only through the name being unchanged. The success message also reads
  // the name from the object, so it tells what was really set.
  if (object.getName() === oldName)
    return warnings.push(
      `"${oldName}" was NOT renamed: the name "${wantedName}" is taken, or events can't use it.`,
    );
  return changes.push(
    `Renamed object "${oldName}" to "${object.getName()}" (events and references updated).`,
  );
}

/**
 * Meant for names that went through `simplifyName`. The anchors require the whole name to match:
 * "rotationx" and "zorder" do, while "shadowopacity" or "width" don't.
 */
const instanceAttribute = /^([xyz]|position|rotation[xyz]?|angle|opacity|zorder|layer)$/;

/**
 * Sets one property of the object's configuration. Effects and renames are handled elsewhere, and
 * a name that belongs to instances gets a warning that points to the right tools.
 */
function applyChangedObjectProperty(
  scope: ResolvedScope,
  object: vnObject,
  item: ChangedProperty,
  lines: ChangeLines,
): void {
  const name = object.getName();
  const configuration = object.getConfiguration();
  const properties = configuration.getProperties();
  const requested = simplifyName(item.property_name);
  const isAttribute = instanceAttribute.test(requested);
  // The match can come from a label and not only from a name. If "opacity" is requested and the
  // match is a property named "shadowOpacity", it is dropped and the per-instance warning is
  // given; a property really named "opacity" is kept. For names that are not instance attributes,
  // a match by label is accepted.
  const match = matchPropertyName(properties, item.property_name);
  // The label "Opacity" may be that of a shadow.
  const found = isAttribute && match && simplifyName(match.foundPropertyName) !== requested ? null : match;
  if (!found) {
    lines.warnings.push(
      isAttribute
        ? `"${item.property_name}" is a per-instance attribute, not a property of object "${name}". Use \`put_2d_instances\`/\`put_3d_instances\` to change it.`
        : `Property "${item.property_name}" not found on object "${name}".${suggestProperties(item.property_name, properties)}`,
    );
    return;
  }
  const location = `"${found.foundPropertyName}" on "${name}"`;
  // `setProperty` reports to `lines` by itself. When nothing was set, it leaves here, so no edit
  // is reported and the aspect ratio warning doesn't appear.
  if (!setProperty(scope.project, [configuration], found, item.new_value, location, lines)) return;
  const hasResourceChanged = found.foundProperty.getType().toLowerCase() === 'resource';
  // The value is already set, so the edit only reports it; a property of type resource also flags
  // the change of resource.
  editAsTool({ kind: 'objects', place: scope, object, hasResourceChanged });
  // The change is kept, and the warning is only added to it. The name must be exactly one of the
  // three dimensions, in any case: "Width" counts, "maxWidth" doesn't. An object without
  // "keepAspectRatio" gets no warning.
  if (
    /^(width|height|depth)$/i.test(found.foundPropertyName) &&
    properties.items.get('keepAspectRatio')?.value === 'true'
  )
    lines.warnings.push(
      `"${name}" has "keepAspectRatio" enabled: the rendered size keeps the model's aspect ratio, so this change may have no visible effect. Set "keepAspectRatio" to false first to control each dimension exactly.`,
    );
}

/**
 * The tests go from the most specific request to the most general, and the first that applies
 * gives the text. As the arguments are not checked against each other here, a call that mixes
 * kinds still gets a text, even if the tool refuses it.
 */
function renderForEditor({ project, args }: EditorFunctionRenderOptions<Args>): EditorFunctionRendering {
  const { object_name, changed_properties: properties = [] } = args;
  const scene_name = getSceneNameFromArgs(args);
  const values = { object_name, scene_name, scopeLabel: getScopeLabelFromArgs(args) };
  // Outside a scene, the text stays general: it gives neither labels nor values, and only tells a
  // removal from an update.
  if (!scene_name)
    return {
      text: args.delete_this_object
        ? msg('Remove object <0>{object_name}</0> (in {scopeLabel}).', values)
        : msg('Update <0>{object_name}</0> (in {scopeLabel}).', values),
    };
  if (args.delete_this_object)
    return { text: msg('Remove object <0>{object_name}</0> (in scene {scene_name}).', values) };
  if (args.raw_json !== undefined)
    return {
      text: msg(
        'Update the animations and settings of <0>{object_name}</0> (in scene {scene_name}).',
        values,
      ),
    };
  if (args.renamed_animations?.length || args.renamed_points?.length)
    return {
      text: msg('Rename animations or points of <0>{object_name}</0> (in scene {scene_name}).', values),
    };
  // Effects are mentioned without their values, even when properties are changed too.
  if (args.changed_effects?.length)
    return {
      text:
        properties.length > 0
          ? msg('Update properties and effects of <0>{object_name}</0> (in scene {scene_name}).', values)
          : msg('Update effects of <0>{object_name}</0> (in scene {scene_name}).', values),
    };

  // Looks among both the project's objects and the scene's. The result is null if the project is
  // absent or the scene or object isn't found, and the names from the arguments are then shown.
  const object = project?.hasLayoutNamed(scene_name)
    ? getObjectByName(project.getObjects(), project.getLayout(scene_name).getObjects(), object_name)
    : null;
  // An empty label falls back to the requested name, as a missing property does.
  const getLabel = ({ property_name: name }: ChangedProperty) =>
    (object && matchPropertyName(object.getConfiguration().getProperties(), name)?.foundProperty.label) ||
    name;
  const [only] = properties;
  if (only && properties.length === 1) {
    // With no object to look at, `isObjectName` can't find a property of its own called "name", so
    // such a change is described as a rename.
    const change = { ...values, label: getLabel(only), newValue: only.new_value };
    return {
      text: isObjectName(object, only)
        ? msg('Rename <0>{object_name}</0> to <1>{newValue}</1> (in scene {scene_name}).', change)
        : msg(
            'Update <0>{label}</0> of <1>{object_name}</1> (in scene {scene_name}) to <2>{newValue}</2>.',
            change,
          ),
    };
  }
  // Covers several properties, or none, in which case the count is 0. Each detail has its whole
  // text in the label, so `text` stays empty.
  return {
    text: msg('Update {0} properties of <0>{object_name}</0> (in scene {scene_name}).', {
      ...values,
      0: properties.length,
    }),
    hasDetailsToShow: true,
    details: properties.map((item) => ({
      label: isObjectName(object, item)
        ? msg('Renamed object to {0}.', { 0: item.new_value })
        : msg('<0>{0}</0> set to {1}.', { 0: getLabel(item), 1: item.new_value }),
      text: '',
    })),
  };
}
