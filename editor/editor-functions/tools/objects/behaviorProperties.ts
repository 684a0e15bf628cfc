/** The tools for a behavior that an object already has. */
import type { vnObject } from '@core/library';
import {
  hasMultiplayerObjectBehavior,
  multiplayerObjectBehaviorType,
} from '@editor/project/objects/behaviors';
import { followObjectBehaviors } from '@editor/project/objects/objectEdits';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import type { ChangeLines } from '../../model/changeLists';
import { defineTool } from '../../model/defineTool';
import type {
  EditorFunctionContext,
  EditorFunctionRendering,
  EditorFunctionRenderOptions,
} from '../../model/EditorFunction';
import { editAsTool } from '../../model/editorChanges';
import { changesAndWarnings, quoteNames, refuse } from '../../model/results';
import { getSceneNameFromArgs, getScopeLabelFromArgs } from '../../model/scopeArguments';
import { getBehaviorFacts, networkSettingName } from '../../objects/behaviorFacts';
import { getObjectsInScope, getObjectsOfObjectOrGroup } from '../../objects/findObjects';
import {
  checkObjectsAreNotBeingEdited,
  makeSceneLink,
  objectsScopeArgument,
} from '../../objects/objectArguments';
import {
  type ChangedProperty,
  changedPropertiesArgument,
  getPropertyEntries,
  matchPropertyName,
  propertyEntryType,
  setProperty,
  simplifyName,
  suggestProperties,
} from '../../objects/properties';
import { type ResolvedScope, resolveScope, resolveWritableScope } from '../../scopes/resolveScope';
import { checkScopeIsDefaultVariant } from '../../scopes/scopeOperations';

/**
 * Spread into the arguments of the change tool and used as they are by the two other tools, so a
 * field added here reaches all three.
 */
const behaviorShape = {
  scope: objectsScopeArgument,
  object_name: z.string().describe('An object or a group.'),
  behavior_name: z.string().describe('Its name on the object, such as "PlatformerObject"; not its type.'),
};

/**
 * The two optional fields belong to the change tool only. Keeping them optional lets
 * `removeBehavior`, `getOwners` and the renderer accept the arguments of the other tools as well.
 */
type Args = z.output<z.ZodObject<typeof behaviorShape>> & {
  changed_properties?: ChangedProperty[];
  delete_this_behavior?: boolean;
};

const getTextValues = (args: Args) => ({
  object_name: args.object_name,
  behavior_name: args.behavior_name,
  scene_name: getSceneNameFromArgs(args),
  scopeLabel: getScopeLabelFromArgs(args),
});

/**
 * Names are gathered over all the given objects and passed through a Set: if two objects of a
 * group both have "Physics", it is quoted once.
 */
const listBehaviors = (objects: readonly vnObject[]): string =>
  `Existing behaviors: ${quoteNames([...new Set(objects.flatMap((object) => object.getAllBehaviorNames().toJSArray()))])}.`;

/** The objects that have the behavior. Throws if none does. */
function getOwners(scope: ResolvedScope, args: Args): [vnObject, ...vnObject[]] {
  const objects = getObjectsInScope(scope, args.object_name);
  const [first, ...others] = objects.filter((object) => object.hasBehaviorNamed(args.behavior_name));
  if (!first)
    refuse(`Behavior "${args.behavior_name}" not on "${args.object_name}". ${listBehaviors(objects)}`);
  return [first, ...others];
}

/**
 * Asks only for `layout`, so the renderer can call it with a scene that it found itself, without a
 * resolved scope. Gives null when there is no scene, or when the scene holds no shared data under
 * that name.
 */
const findSharedData = ({ layout }: Pick<ResolvedScope, 'layout'>, name: string) =>
  layout?.hasBehaviorSharedData(name) ? layout.getBehaviorSharedData(name) : null;

export const inspectBehaviorPropertiesTool = defineTool({
  description:
    'Read the properties of a behavior of an object, and those that all objects of the scene share (such as gravity).',
  args: behaviorShape,
  returns: `{ properties: Array<${propertyEntryType}>; sharedProperties?: Array<{ name: string; value: string; type: string }> }`,
  modifiesProject: false,
  renderForEditor: ({ args }) => ({
    text: msg(
      'Inspect <0>{behavior_name}</0> behavior of <1>{object_name}</1> in {scopeLabel}.',
      getTextValues(args),
    ),
  }),
  launchFunction({ project, args }) {
    const scope = resolveScope(project, args.scope);
    // For a group, the values shown are those of the first object that has the behavior; other
    // owners may hold different ones.
    const [object] = getOwners(scope, args);
    const behavior = object.getBehavior(args.behavior_name);
    const sharedData = findSharedData(scope, args.behavior_name);
    const properties = getPropertyEntries(behavior.getProperties());
    // Stays undefined, rather than an empty list, when the scene has no shared data for this
    // behavior.
    const sharedProperties = sharedData ? getPropertyEntries(sharedData.getProperties()) : undefined;
    const facts = getBehaviorFacts(object, behavior);
    // The hint to use events appears only if all three sources are empty. Shared data that exists
    // but has no properties counts as empty too.
    const isEmpty = properties.length === 0 && !sharedProperties?.length && Object.keys(facts).length === 0;
    return {
      success: true,
      behaviorName: args.behavior_name,
      properties,
      sharedProperties,
      ...facts,
      message: isEmpty
        ? 'This behavior has nothing to set: use its actions and conditions in events.'
        : undefined,
    };
  },
});

export const removeBehaviorTool = defineTool({
  description:
    'Remove a behavior, and those that depend on it, from an object or from each object of a group.',
  args: behaviorShape,
  modifiesProject: true,
  // This tool has no `delete_this_behavior` argument, so the flag is set here to make the common
  // renderer choose its removal texts.
  renderForEditor: (options) =>
    renderForEditor({ ...options, args: { ...options.args, delete_this_behavior: true } }),
  launchFunction: removeBehavior,
});

export const changeBehaviorPropertyTool = defineTool({
  description:
    'Set properties of a behavior (on each object, for a group) or those that the scene shares, or remove the behavior. Example: {"scope":{"type":"scene","scene_name":"Level"},"object_name":"Player","behavior_name":"PlatformerObject","changed_properties":[{"property_name":"JumpSpeed","new_value":"700"}]}',
  args: {
    ...behaviorShape,
    changed_properties: changedPropertiesArgument.describe(
      `Names are those of \`inspect_behavior_properties\`, or "${networkSettingName}" in multiplayer games.`,
    ),
    delete_this_behavior: z.boolean().optional().describe('Also removes the behaviors that depend on it.'),
  },
  modifiesProject: true,
  renderForEditor,
  launchFunction(context) {
    const { project, args, toolsVersion } = context;
    // Removal wins over `changed_properties`, which are then ignored. It leaves before
    // `getOwners`, so an object without the behavior leads to a warning there instead of a
    // refusal.
    if (args.delete_this_behavior) return removeBehavior(context);
    const scope = resolveWritableScope(project, args.scope);
    const owners = getOwners(scope, args);
    checkObjectsAreNotBeingEdited(owners);
    // Members of the group that lack the behavior are warned about once, before the properties are
    // handled, and not once per property.
    const lines: ChangeLines = {
      changes: [],
      warnings: getObjectsInScope(scope, args.object_name)
        .filter((object) => !owners.includes(object))
        .map((object) => `Behavior "${args.behavior_name}" not on "${object.getName()}". Not changed.`),
    };
    // Properties are applied one after the other in the given order. A name that matches nothing
    // adds a warning and the next item still runs, so a call can be partly applied.
    for (const item of args.changed_properties ?? []) changeProperty(scope, owners, args, item, lines);
    return changesAndWarnings(lines.changes, lines.warnings, toolsVersion);
  },
});

/**
 * Serves both the removal tool and the change tool when its flag is set. Unlike a change of
 * values, it checks that the scope is the default variant, since it alters which behaviors an
 * object has.
 */
function removeBehavior({ project, args, toolsVersion }: EditorFunctionContext<Args>) {
  const scope = resolveWritableScope(project, args.scope);
  checkScopeIsDefaultVariant(scope);
  const objects = getObjectsInScope(scope, args.object_name);
  checkObjectsAreNotBeingEdited(objects);
  const name = args.behavior_name;
  const { changes, warnings }: ChangeLines = { changes: [], warnings: [] };
  for (const object of objects) {
    // Each object gets exactly one line: a warning if the behavior is absent or is a default
    // capability, otherwise a change. The absence test must come first, because the next one reads
    // the behavior.
    if (!object.hasBehaviorNamed(name))
      warnings.push(
        `Behavior "${name}" not on "${object.getName()}". Not removed. ${listBehaviors([object])}`,
      );
    else if (object.getBehavior(name).isDefaultBehavior())
      warnings.push(`Behavior "${name}" is a default capability of "${object.getName()}". Not removed.`);
    else {
      // Looked up while the behavior is still on the object, since the search starts from it.
      // Leaving the dependents in place would keep behaviors whose requirement is gone.
      const dependents = vn.WholeProjectRefactorer.findDependentBehaviorNames(
        project,
        object,
        name,
      ).toJSArray();
      // The behavior and its dependents go in one edit, and `followObjectBehaviors` runs after the
      // last removal so that it sees the final set.
      editAsTool({ kind: 'objects', place: scope, object, isNewTypeUsed: true }, () => {
        for (const each of [name, ...dependents]) object.removeBehavior(each);
        followObjectBehaviors(scope, object);
      });
      const note = dependents.length > 0 ? ` (also removed dependents: ${dependents.join(', ')})` : '';
      changes.push(`Removed behavior "${name}" from "${object.getName()}"${note}.`);
    }
  }
  return changesAndWarnings(changes, warnings, toolsVersion);
}

/**
 * Looks for the property in three places and stops at the first match: the behavior on the object,
 * the data shared by the scene, then the network setting. A property of the behavior therefore
 * hides a shared one of the same name.
 */
function changeProperty(
  scope: ResolvedScope,
  owners: [vnObject, ...vnObject[]],
  { object_name: objectName, behavior_name: name }: Args,
  { property_name: propertyName, new_value: value }: ChangedProperty,
  lines: ChangeLines,
): void {
  // Only the first owner's properties are used to match the name; the match is then applied to
  // every owner.
  const properties = owners[0].getBehavior(name).getProperties();
  const found = matchPropertyName(properties, propertyName);
  const sharedData = findSharedData(scope, name);
  const foundShared = sharedData && matchPropertyName(sharedData.getProperties(), propertyName);
  // Called once the values are set, so these edits carry no function to run; they only report each
  // owner as changed.
  const reportEdits = (hasResourceChanged = false) => {
    for (const object of owners) editAsTool({ kind: 'objects', place: scope, object, hasResourceChanged });
  };

  if (found) {
    const behaviors = owners.map((object) => object.getBehavior(name));
    const location = `"${found.foundPropertyName}" on behavior "${name}"`;
    // Nothing is reported as edited unless `setProperty` says that it changed something. The
    // property's type decides whether the edit is also flagged as a change of resource.
    if (setProperty(scope.project, behaviors, found, value, location, lines))
      reportEdits(found.foundProperty.getType().toLowerCase() === 'resource');
  } else if (foundShared) {
    const location = `"${foundShared.foundPropertyName}" on shared behavior "${name}"`;
    // Shared data belongs to the scene, not to an object, so one edit of the scene's properties is
    // reported however many owners there are.
    if (setProperty(scope.project, [sharedData], foundShared, value, location, lines))
      editAsTool({ kind: 'properties', place: scope });
  } else if (simplifyName(propertyName) === simplifyName(networkSettingName)) {
    // Tried last, so a real property with the same simplified name takes precedence. This setting
    // is a flag on the behavior itself, which is why it doesn't go through `setProperty`.
    if (setSynchronizedOverNetwork(owners, name, value, lines)) reportEdits();
  } else {
    // Suggestions draw on the shared properties as well when the scene has some, since this tool
    // can set both kinds.
    const suggestion = suggestProperties(
      propertyName,
      properties,
      ...(sharedData ? [sharedData.getProperties()] : []),
    );
    // Without a scene, shared data can't be found at all, so the warning says where such a
    // property can be changed.
    const sceneNote = scope.layout
      ? ''
      : ' Shared properties are per scene: change them in a scene using this object.';
    lines.warnings.push(
      `Property "${propertyName}" not on behavior "${name}" of "${objectName}".${suggestion}${sceneNote}`,
    );
  }
}

function setSynchronizedOverNetwork(
  owners: readonly vnObject[],
  name: string,
  value: string,
  lines: ChangeLines,
): boolean {
  // The value is validated before any owner is touched, so an unusable one leaves the whole group
  // unchanged.
  const location = `"${networkSettingName}" on behavior "${name}"`;
  // Case and outer spaces don't matter: " TRUE " becomes "true" and is accepted, while "yes" gets
  // the warning.
  const text = value.trim().toLowerCase();
  if (!['true', 'false', '1', '0'].includes(text)) {
    lines.warnings.push(`Could not set ${location}: use "true" or "false".`);
    return false;
  }
  const isSynchronized = text === 'true' || text === '1';
  // The flag is set even on an object without the multiplayer behavior, ready for when it is
  // added. Such an object gets its own warning, and the result still counts as a change.
  for (const object of owners) {
    object.getBehavior(name).setSynchronizedOverNetwork(isSynchronized);
    if (!hasMultiplayerObjectBehavior(object))
      lines.warnings.push(
        `"${object.getName()}" has no "${multiplayerObjectBehaviorType}" behavior: "${networkSettingName}" has no effect until it's added.`,
      );
  }
  // One line for all owners, written from the boolean: a value of "1" is reported as "true".
  lines.changes.push(`Set ${location} = "${isSynchronized}".`);
  return true;
}

/**
 * Also runs for the removal tool. The project may be absent and the arguments may name things that
 * don't exist, so each lookup falls back to the text of the arguments instead of failing.
 */
function renderForEditor({
  project,
  args,
  editorCallbacks,
}: EditorFunctionRenderOptions<Args>): EditorFunctionRendering {
  const { behavior_name: name, changed_properties: items = [] } = args;
  // The key 0 fills the `{0}` placeholder of the texts that give a number of settings.
  const values = { ...getTextValues(args), 0: items.length };
  const sceneName = values.scene_name;
  if (!sceneName)
    return {
      text: args.delete_this_behavior
        ? msg('Remove <0>{behavior_name}</0> behavior from <1>{object_name}</1> in {scopeLabel}.', values)
        : msg(
            'Update {0} settings of behavior {behavior_name} on object {object_name} (in {scopeLabel}).',
            values,
          ),
    };
  if (args.delete_this_behavior)
    return {
      text: msg(
        'Remove <0>{behavior_name}</0> behavior from <1>{object_name}</1> in scene {scene_name}.',
        values,
      ),
    };

  const layout = project?.hasLayoutNamed(sceneName) ? project.getLayout(sceneName) : null;
  const found =
    project &&
    layout &&
    getObjectsOfObjectOrGroup(layout.getObjects(), project.getObjects(), args.object_name);
  // For a group, labels come from the first object found with the behavior, in line with how the
  // property names are matched when the change is made.
  const behavior = found?.objects.find((object) => object.hasBehaviorNamed(name))?.getBehavior(name);
  // The label of the behavior's own property comes before that of a shared one. An empty label is
  // skipped by `find(Boolean)`, and without any label the requested name is shown as it was given.
  const getLabel = ({ property_name: propertyName }: ChangedProperty) =>
    [behavior, findSharedData({ layout }, name)]
      .map((owner) => owner && matchPropertyName(owner.getProperties(), propertyName)?.foundProperty.label)
      .find(Boolean) ?? propertyName;
  const [only] = items;
  // A single change fits in one sentence with its new value. The key 2 in `links` refers to the
  // `<2>` tag around the scene name.
  if (only && items.length === 1)
    return {
      text: msg(
        'Update <0>{label}</0> of behavior {behavior_name} on object <1>{object_name}</1> (in scene <2>{scene_name}</2>) to <3>{newValue}</3>.',
        { ...values, label: getLabel(only), newValue: only.new_value },
      ),
      links: { 2: makeSceneLink(editorCallbacks, sceneName) },
    };
  // Reached with several changes, or with none: the text then gives 0 and the details are empty.
  return {
    text: msg(
      'Update {0} settings of behavior {behavior_name} on object {object_name} (in scene {scene_name}).',
      values,
    ),
    hasDetailsToShow: true,
    details: items.map((item) => ({
      label: msg('<0>{0}</0> set to {1}.', { 0: getLabel(item), 1: item.new_value }),
      text: '',
    })),
  };
}
