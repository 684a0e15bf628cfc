/*
 * Adds one behavior, together with the behaviors it requires, to a single object or to the objects
 * of a group. The tool first settles what is common to them: the scope, the type (which may have
 * to be loaded), the name and whether it suits a child object; a failure there refuses the call
 * before any object is edited. Each object then goes through `addBehavior`, where a problem with
 * that object becomes a warning and the others still get their turn. Both levels write to one
 * `lines` record, which becomes the result.
 */
import type { vnObject } from '@core/library';
import {
  enumerateBehaviorsMetadata,
  getAllRequiredBehaviorTypes,
  getBehaviorMetadata,
  isBehaviorCapability,
} from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { listBehaviorTypes } from '@editor/project/objects/behaviors';
import { followObjectBehaviors } from '@editor/project/objects/objectEdits';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import type { ChangeLines } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import { editAsTool } from '../../model/editorChanges';
import { changesAndWarnings, refuse } from '../../model/results';
import { getScopeLabelFromArgs } from '../../model/scopeArguments';
import { getObjectsInScope } from '../../objects/findObjects';
import {
  checkObjectsAreNotBeingEdited,
  ensureTypeIsAvailable,
  objectsScopeArgument,
  suggestType,
} from '../../objects/objectArguments';
import { summarizeProperties } from '../../objects/properties';
import { type ResolvedScope, resolveWritableScope } from '../../scopes/resolveScope';
import { checkScopeIsDefaultVariant } from '../../scopes/scopeOperations';

export const addBehaviorTool = defineTool({
  description:
    'Add a behavior, with those that it requires, to an object or to each object of a group. Returns its name, which events use, and its properties. Example: {"scope":{"type":"scene","scene_name":"Level"},"object_name":"Player","behavior_type":"PlatformBehavior::PlatformerObjectBehavior"}',
  args: {
    scope: objectsScopeArgument,
    object_name: z.string().describe('An object or a group.'),
    behavior_type: z.string().describe('"Extension::Behavior". Find types with `search_docs`.'),
    behavior_name: z.string().max(200).optional().describe('By default, the usual name for the type.'),
  },
  returns: '{ addedBehaviors: Array<{ objectName: string; behaviorName: string; behaviorType: string }> }',
  modifiesProject: true,
  renderForEditor: ({ args }) => ({
    text: msg('Add <0>{behavior}</0> behavior to <1>{object_name}</1> in {scopeLabel}.', {
      behavior: args.behavior_name || args.behavior_type,
      object_name: args.object_name,
      scopeLabel: getScopeLabelFromArgs(args),
    }),
  }),
  async launchFunction(context) {
    const { project, args } = context;
    const { object_name: objectName, behavior_type: type } = args;
    const scope = resolveWritableScope(project, args.scope);
    checkScopeIsDefaultVariant(scope);
    // Tested before the type is loaded, so an empty group does not start a load. Without it, the
    // call would end with no change and no warning to explain why.
    if (getObjectsInScope(scope, objectName).length === 0)
      refuse(`Group "${objectName}" has no object, so the behavior was not added.`);

    // A function rather than a list, because the known types can grow during the await below: the
    // suggestion in the refusal is built from a new enumeration. Hidden types are left out of it.
    const getKnownTypes = () =>
      enumerateBehaviorsMetadata(project.getCurrentPlatform(), project, scope.eventsFunctionsExtension)
        .filter(({ behaviorMetadata }) => !behaviorMetadata.isHidden())
        .map((each) => each.type);
    await ensureTypeIsAvailable(context, type, getKnownTypes);
    const metadata = getBehaviorMetadata(type);
    // Tested after the await, since the metadata of a type can only be read once its extension is
    // there. An empty type is refused by its own test, whatever metadata it would yield.
    if (!type || vn.MetadataProvider.isBadBehaviorMetadata(metadata))
      refuse(`Behavior type "${type}" does not exist.${suggestType(type, getKnownTypes())}`);
    // An empty `behavior_name` counts as left out and also gives the default name. Only a name
    // that the caller chose is checked: it passes if `getSafeName` returns it unchanged, and is
    // otherwise refused with the usable form rather than silently replaced.
    const name = args.behavior_name || metadata.getDefaultName();
    if (args.behavior_name && vn.Project.getSafeName(name) !== name)
      refuse(
        `"${name}" is not a valid \`behavior_name\`: use "${vn.Project.getSafeName(name)}", or leave it out.`,
      );
    checkIsUsableOnChild(scope, objectName, name, type);

    // Looked up again: the user may have deleted some while the extension was loading.
    const objects = getObjectsInScope(scope, objectName);
    // No await follows this check, so nobody can open an object for editing between it and the
    // edits.
    checkObjectsAreNotBeingEdited(objects);
    const lines: ChangeLines = { changes: [], warnings: [] };
    // The filter does the work as well as the selection: `addBehavior` edits each object and says
    // whether to list it. In a group of three where one gains the behavior, one had it already and
    // one is of the wrong type, `owners` has two objects and `lines` has two changes and one
    // warning.
    const owners = objects.filter((object) => addBehavior(scope, object, name, type, lines));
    return {
      ...changesAndWarnings(lines.changes, lines.warnings, context.toolsVersion),
      addedBehaviors: owners.map((object) => ({
        objectName: object.getName(),
        behaviorName: name,
        behaviorType: type,
      })),
    };
  },
});

/**
 * Required types whose metadata is bad are dropped, so they count neither in the child object
 * check nor in the search for missing capabilities.
 */
const getRequiredBehaviors = (type: string) =>
  getAllRequiredBehaviorTypes(type)
    .map((each) => ({ type: each, metadata: getBehaviorMetadata(each) }))
    .filter(({ metadata }) => !vn.MetadataProvider.isBadBehaviorMetadata(metadata));

/**
 * Applies only inside a custom object, where the scope has both an extension and an events-based
 * object. The required behaviors are tested too, because they would be added along with the main
 * one: a single one that is not relevant for child objects is enough to refuse.
 */
function checkIsUsableOnChild(scope: ResolvedScope, objectName: string, name: string, type: string): void {
  const { eventsFunctionsExtension: extension, eventsBasedObject } = scope;
  const all = [getBehaviorMetadata(type), ...getRequiredBehaviors(type).map(({ metadata }) => metadata)];
  if (extension && eventsBasedObject && !all.every((metadata) => metadata.isRelevantForChildObjects()))
    refuse(
      `Behavior "${name}" (type "${type}") cannot be added to "${objectName}": it is not usable on a child object of a custom object (the editor does not offer it there). Add it to an object placed in a scene instead: the custom object "${extension.getName()}::${eventsBasedObject.getName()}" itself, or the object to simulate.`,
    );
}

/** Returns whether the object has the behavior afterwards. */
function addBehavior(
  scope: ResolvedScope,
  object: vnObject,
  name: string,
  type: string,
  lines: ChangeLines,
): boolean {
  // `done` and `skip` return the value that `addBehavior` must return, so each outcome is recorded
  // and ended in one statement.
  const done = (line: string) => {
    lines.changes.push(line);
    return true;
  };
  const skip = (line: string) => {
    lines.warnings.push(line);
    return false;
  };
  const objectName = object.getName();
  const metadata = getBehaviorMetadata(type);
  const ownTypes = listBehaviorTypes(object);
  const subject = `Behavior "${name}" (type "${type}")`;

  // The name is compared first, since a behavior is looked up by its name on an object. The same
  // name with the same type counts as success, so repeating a call is harmless; with another type,
  // the existing behavior stays as it is.
  if (object.hasBehaviorNamed(name))
    return object.getBehavior(name).getTypeName() === type
      ? done(`Behavior "${name}" already on "${objectName}".`)
      : skip(`Behavior "${name}" already on "${objectName}" with different type ("${type}").`);
  // A default capability comes with the object's type and can't be added by hand. An object that
  // has it under another name still counts as having it, because types are compared here.
  if (isBehaviorCapability(metadata))
    return ownTypes.includes(type)
      ? done(`${subject} is a default capability already on "${objectName}".`)
      : skip(`${subject} is a default capability; cannot be added to "${objectName}".`);
  // An empty object type means that the behavior accepts objects of different types, so the
  // comparison is skipped.
  const objectType = metadata.getObjectType();
  if (objectType && objectType !== object.getType())
    return skip(`${subject} requires object type "${objectType}"; "${objectName}" is not.`);
  // Hidden required behaviors are treated as capabilities, which the refactorer call below must
  // not be left to supply. Visible ones that are missing don't block: they are added with the main
  // behavior.
  const missing = getRequiredBehaviors(type).find(
    (each) => each.metadata.isHidden() && !ownTypes.includes(each.type),
  );
  if (missing)
    return skip(
      `${subject} needs a capability that "${objectName}" (type "${object.getType()}") does not have: "${missing.metadata.getFullName() || missing.type}" (${missing.type}). It cannot be added to this object. Capabilities come with the type of an object: use an object of another type.`,
    );

  // Taken before the edit and with the new name included, so that the later difference holds only
  // the extra behaviors. With "A" on the object and "B" requested, an object that ends with "A",
  // "B" and "C" reports "C" as required.
  const namesBefore = [name, ...object.getAllBehaviorNames().toJSArray()];
  editAsTool({ kind: 'objects', place: scope, object, isNewTypeUsed: true }, () => {
    // The behaviors are added first, then `followObjectBehaviors` runs on the updated object, both
    // within the same edit.
    vn.WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(scope.project, object, type, name);
    followObjectBehaviors(scope, object);
  });
  // Success is judged by looking at the object again, not by the call above. The
  // `getBehavior(name)` in the final message relies on this test.
  if (!object.hasBehaviorNamed(name))
    return skip(`Unexpected error: behavior "${name}" not added to "${objectName}".`);
  const required = object
    .getAllBehaviorNames()
    .toJSArray()
    .filter((each) => !namesBefore.includes(each));
  return done(
    `Added behavior "${name}" (type "${type}") to "${objectName}". Properties: ${summarizeProperties(object.getBehavior(name).getProperties())}.${required.map((each) => ` Also added "${each}", which it requires.`).join('')}`,
  );
}
