/*
 * Creates an object from the asset store or from scratch, copies one, moves a scene object to the
 * global list, or gives an existing object the look of an asset. The launch function resolves the
 * scope and looks the name up: a free name leads to a copy or a creation, a taken one to a move, a
 * new look, a refusal or a reply that nothing changed. New objects go through finishNewObjects,
 * which reports the edit and gathers the notes for the final message. When copying or creating
 * from scratch, the refusals come before the insertion, so a refused call leaves no half-made
 * object.
 */
import type { ObjectsContainer, Project, vnObject } from '@core/library';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import { wouldContainItself } from '@editor/project/objects/insertObjects';
import {
  followObjectList,
  getScenesUsingName,
  getValidatedObjectOrGroupName,
  isGlobalObject,
  renderIn3DForFirstChild,
  reservedChildName,
} from '@editor/project/objects/objectEdits';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { getObjectSizeInfo, objectSizeInfoType } from '../../instances/objectSizes';
import {
  addCustomObjectWithoutInstancesHint,
  addObjectSizeInfo,
  getCustomObjectWithoutInstancesNotice,
} from '../../instances/sizeHints';
import { defineTool } from '../../model/defineTool';
import type {
  EditorFunctionContext,
  EditorFunctionRendering,
  EditorFunctionRenderOptions,
  EditorFunctionResult,
} from '../../model/EditorFunction';
import { asTool, editAsTool } from '../../model/editorChanges';
import { forAssetStore } from '../../model/onlineArguments';
import { getErrorMessage, quoteNames, refuse } from '../../model/results';
import {
  getSceneNameFromArgs,
  getScopeLabelFromArgs,
  instancesScopeTypes,
  scopeArgument,
} from '../../model/scopeArguments';
import { findObjectInScope } from '../../objects/findObjects';
import {
  checkObjectsAreNotBeingEdited,
  ensureTypeIsAvailable,
  getReservedChildNameMessage,
  makeSceneLink,
  objectsScopeArgument,
  suggestType,
} from '../../objects/objectArguments';
import { summarizeProperties } from '../../objects/properties';
import { type ResolvedScope, resolveScope, resolveWritableScope } from '../../scopes/resolveScope';
import {
  checkScopeIsDefaultVariant,
  describeObjectSearchPlace,
  getScopeObjectsContainer,
  withAccessor,
} from '../../scopes/scopeOperations';

const forStore = (purpose: string) => z.string().optional().describe(`${forAssetStore}: ${purpose}`);

/**
 * One schema serves several operations, so most fields are optional. Which combinations make sense
 * is decided in launchFunction, not by zod.
 */
const shape = {
  scope: objectsScopeArgument,
  object_name: z.string().max(200).describe('Letters, digits and _, not starting with a digit.'),
  object_type: z
    .string()
    .optional()
    .describe(
      'Such as "Sprite", "TiledSpriteObject::TiledSprite", "TextObject::Text", "PrimitiveDrawing::Drawer", "Scene3D::Cube3DObject", "Scene3D::Model3DObject", or "MyExtension::MyCustomObject".',
    ),
  target_object_scope: z
    .enum(['scene', 'global'])
    .optional()
    .describe('"global" creates it for all scenes, or makes an existing object global.'),
  duplicated_object_name: z.string().optional().describe('Create it as a copy of this object.'),
  duplicated_object_scope: scopeArgument(
    instancesScopeTypes,
    'Where the copied object is; `scope` by default.',
  ).optional(),
  replace_existing_object: z
    .boolean()
    .optional()
    .describe(`${forAssetStore}: give an existing object the look of an asset.`),
  search_terms: forStore('what to search for.'),
  description: forStore('what the asset should look like.'),
  asset_id: forStore('the id of an asset.'),
  two_dimensional_view_kind: forStore('such as "side view" or "top-down".'),
};

/**
 * Derived from the schema, so a field added to the shape reaches the handlers without a second
 * declaration.
 */
type Args = z.output<z.ZodObject<typeof shape>>;
type Context = EditorFunctionContext<Args>;

export const createOrReplaceObjectTool = defineTool({
  description:
    'Create an object in a scene, globally, or as a child of a custom object; copy one; or make one global. An object only shows in the game once it has instances (`put_2d_instances`, `put_3d_instances`) or events create it. Set its look with `change_object_properties_effects`. Example: {"scope":{"type":"scene","scene_name":"Level"},"object_name":"Score","object_type":"TextObject::Text"}',
  args: shape,
  returns: `{ objectSizeInfo?: ${objectSizeInfoType} }`,
  modifiesProject: true,
  renderForEditor,
  // The order of the branches decides what a call means. A free name can only lead to a new
  // object. For a taken name, a type conflict is refused first, then come the move to the global
  // list, the replacement of the look and the refused copy, and a plain repeat ends as a success
  // without change.
  async launchFunction(context) {
    const { project, args } = context;
    const { object_name: name, object_type: type, target_object_scope: target } = args;
    // The schema accepts an empty string, so this has to be checked here. Code below relies on
    // refuse never returning.
    if (!name) refuse('`object_name` is empty: give the object a name. Nothing was created.');
    const scope = resolveWritableScope(project, args.scope);
    checkScopeIsDefaultVariant(scope);
    // A custom object keeps its children to itself, so a global target is refused here instead of
    // being dropped by the fallback of getTargetContainer.
    if (scope.eventsBasedObject) {
      if (target === 'global')
        refuse(
          `\`target_object_scope\` only applies to scenes: a child of ${scope.label} is always local to it.`,
        );
      if (name === reservedChildName)
        refuse(`${getReservedChildNameMessage(scope)} Use another \`object_name\`.`);
    }

    // The result can be a global object as well as one of the scope itself, which is why isGlobal
    // is worked out below.
    const existing = findObjectInScope(scope, name);
    if (!existing) {
      // Covers a type given by the caller. A copy takes its type from the source, so
      // duplicateObject repeats the check with that type.
      if (type) checkChildTypeIsNotCircular(scope, type);
      checkNewName(scope, name);
      return args.duplicated_object_name
        ? duplicateObject(context, scope, args.duplicated_object_name)
        : createObjectFromAssetOrScratch(context, scope);
    }

    const isGlobal = isGlobalObject(project, existing);
    const alreadyExists = `Object "${name}" already exists ${isGlobal ? 'globally' : `in ${scope.label}`}`;
    // Passing the type the object already has is fine and goes on to the next branches. Asking for
    // "Sprite" when "Score" is a "TextObject::Text" stops here.
    if (type && type !== existing.getType())
      refuse(`${alreadyExists} with type "${existing.getType()}". Cannot (re)create as type "${type}".`);
    if (target === 'global' && !isGlobal) return moveToGlobalObjects(scope, name);
    // The move works in one direction only: a scene object can become global, but not the reverse.
    if (target === 'scene' && isGlobal)
      refuse(`"${name}" is global; global objects cannot be moved to ${scope.label}.`);
    if (args.replace_existing_object) {
      // Without a criterion there is nothing to search for. Empty strings count as missing here.
      if (!(args.search_terms || args.description || args.two_dimensional_view_kind || args.asset_id))
        refuse(`No search_terms/description/asset_id provided for "${name}". Not replaced.`);
      return replaceObjectLook(context, scope, existing);
    }
    if (args.duplicated_object_name)
      refuse(
        `${alreadyExists}. Not duplicated. Use another \`object_name\`, or delete the existing object first.`,
      );
    // A repeated request counts as a success, since the object is there, while didModifyProject
    // tells the caller that this call did not touch the project.
    return {
      success: true,
      message: `Object "${name}" already exists - nothing was changed. Set replace_existing_object to true to replace its assets from the asset store.`,
      meta: { didModifyProject: false },
    };
  },
});

/**
 * Chooses the sentence from the arguments alone, testing replacement before duplication and
 * falling back to "Add". The keys of links match the numbered tags in the text: the scene is tag 1
 * when adding or replacing, but tag 2 when duplicating, because two object names come before it.
 * Without a scene name the scope label is shown and there is no link.
 */
function renderForEditor({
  args,
  editorCallbacks,
}: EditorFunctionRenderOptions<Args>): EditorFunctionRendering {
  const { object_name, duplicated_object_name: duplicatedObjectName = '' } = args;
  const scene_name = getSceneNameFromArgs(args);
  const values = { object_name, duplicatedObjectName, scene_name, scopeLabel: getScopeLabelFromArgs(args) };
  const link = makeSceneLink(editorCallbacks, scene_name);
  if (args.replace_existing_object)
    return scene_name
      ? {
          text: msg('Replace <0>{object_name}</0> in scene <1>{scene_name}</1>.', values),
          links: { 1: link },
        }
      : { text: msg('Replace <0>{object_name}</0> in {scopeLabel}.', values) };
  if (duplicatedObjectName)
    return scene_name
      ? {
          text: msg(
            'Duplicate <0>{duplicatedObjectName}</0> as <1>{object_name}</1> in scene <2>{scene_name}</2>.',
            values,
          ),
          links: { 2: link },
        }
      : {
          text: msg(
            'Duplicate <0>{duplicatedObjectName}</0> as <1>{object_name}</1> in {scopeLabel}.',
            values,
          ),
        };
  return scene_name
    ? { text: msg('Add <0>{object_name}</0> to scene <1>{scene_name}</1>.', values), links: { 1: link } }
    : { text: msg('Add <0>{object_name}</0> to {scopeLabel}.', values) };
}

/** Later calls use the name, so it is refused rather than adjusted. */
function checkNewName(scope: ResolvedScope, name: string): void {
  // The validated name equals the requested one when it can be used. Otherwise it differs, and
  // then serves as the suggestion in the refusal.
  const validName = withAccessor(scope, (accessor) => getValidatedObjectOrGroupName(accessor, name));
  if (validName === name) return;
  // If making the name safe leaves it as it is, the spelling is fine and the problem is a clash.
  // "my hero" is changed by that step, so it is reported as invalid; "All" is not, so it is
  // reported as taken by a group or a variable.
  const problem =
    vn.Project.getSafeName(name) === name
      ? `is already the name of a group or a variable in ${scope.label}`
      : 'is not a valid name (letters, digits and _, not starting with a digit)';
  refuse(`"${name}" ${problem}. Use another \`object_name\`, such as "${validName}". Nothing was created.`);
}

/**
 * Refuses both the custom object itself and a type that contains it at some depth, because
 * creating an instance would then need another instance of itself without end.
 */
function checkChildTypeIsNotCircular(scope: ResolvedScope, type: string): void {
  if (wouldContainItself(scope, type))
    refuse(
      `Cannot use type "${type}" for a child of ${scope.label}: "${type}" is (or contains) this custom object, which would be circular.`,
    );
}

/**
 * Falls back to the container of the scope when the target isn't global, or when the scope has no
 * global container.
 */
const getTargetContainer = (scope: ResolvedScope, args: Args): ObjectsContainer =>
  (args.target_object_scope === 'global' && scope.globalObjectsContainer) || getScopeObjectsContainer(scope);

/**
 * Gives a sentence with a leading space, ready to be appended to a message, or an empty string
 * when no scene has an object of that name.
 */
function describeHidingScenes(scope: ResolvedScope, name: string): string {
  const names = getScenesUsingName(scope, name).map((scene) => scene.getName());
  return names.length > 0
    ? ` These scenes have their own "${name}", which hides it: ${quoteNames(names)}.`
    : '';
}

/**
 * Moves the object itself instead of copying it, so its type, behaviors, properties and effects go
 * along with it.
 */
function moveToGlobalObjects(scope: ResolvedScope, name: string): EditorFunctionResult {
  const globals = scope.project.getObjects();
  // The scene's object can be hiding a global one of the same name. Moving it would put two
  // objects of that name in the global list.
  if (globals.hasObjectNamed(name)) refuse(`Object "${name}" already exists globally. No change.`);
  const objects = getScopeObjectsContainer(scope);
  // The move and the update of what follows the object list belong to one reported edit.
  editAsTool({ kind: 'objects', place: scope }, () => {
    const node = objects.getRootFolder().getObjectNamed(name);
    // The last argument puts the object first in the root folder of the global list.
    objects.moveObjectFolderOrObjectToAnotherContainerInFolder(node, globals, globals.getRootFolder(), 0);
    followObjectList(scope);
  });
  return {
    success: true,
    message: `Moved "${name}" to global objects; type/behaviors/properties/effects unchanged.${describeHidingScenes(scope, name)}`,
  };
}

/** Reports the new objects. Returns the sentences about what else changed or needs to be done. */
function finishNewObjects(
  scope: ResolvedScope,
  objects: readonly vnObject[],
  isNewTypeUsed: boolean,
): string {
  const { project, eventsFunctionsExtension: extension, eventsBasedObject } = scope;
  // The objects are already in their container at this point; the edit covers what has to follow
  // from that. For a custom object this includes correcting the parameters of its functions.
  editAsTool({ kind: 'objects', place: scope, isNewTypeUsed }, () => {
    followObjectList(scope);
    if (extension && eventsBasedObject)
      vn.WholeProjectRefactorer.ensureObjectEventsFunctionsProperParameters(extension, eventsBasedObject);
  });
  // Each part is either empty or starts with a space, so they are joined without a separator.
  // Building the list is more than formatting, since describe3DRendering may change the custom
  // object.
  return [
    ...objects.map((object) =>
      isGlobalObject(project, object) ? describeHidingScenes(scope, object.getName()) : '',
    ),
    describe3DRendering(scope),
    getCustomObjectWithoutInstancesNotice(scope),
  ].join('');
}

const getObjectMetadata = (project: Project, type: string) =>
  vn.MetadataProvider.getObjectMetadata(project.getCurrentPlatform(), type);

/**
 * Despite its name this has an effect: renderIn3DForFirstChild does the switch to 3D and tells
 * whether it happened. The sentence is therefore returned just when there is a change to announce.
 */
function describe3DRendering(scope: ResolvedScope): string {
  if (!renderIn3DForFirstChild(scope, asTool)) return '';
  return ` The custom object "${scope.eventsFunctionsExtension?.getName()}::${scope.eventsBasedObject?.getName()}" is now rendered in 3D, as its first child is a 3D object.`;
}

/**
 * Inserts a blank object of the source's type, then loads the serialized source over it. The
 * source may be in another scope, such as a scene object copied into a custom object.
 */
function duplicateObject(
  { project, args }: Context,
  scope: ResolvedScope,
  sourceName: string,
): EditorFunctionResult {
  let sourceScope: ResolvedScope;
  // Catches the error only to add that nothing was duplicated; refuse then ends the call, so
  // sourceScope is set on the lines below.
  try {
    sourceScope = resolveScope(project, args.duplicated_object_scope ?? args.scope);
  } catch (error) {
    refuse(`${getErrorMessage(error)} Not duplicated.`);
  }
  const source =
    findObjectInScope(sourceScope, sourceName) ??
    refuse(`Object "${sourceName}" not found ${describeObjectSearchPlace(sourceScope)}. Not duplicated.`);
  // The type that counts here is the source's, whatever object_type says.
  checkChildTypeIsNotCircular(scope, source.getType());

  const name = args.object_name;
  const container = getTargetContainer(scope, args);
  const copy = container.insertNewObject(project, source.getType(), name, container.getObjectsCount());
  // The name comes after the spread so that it wins over the one in the source's JSON. Copying
  // "Score" as "Lives" loads everything of "Score" with the name "Lives"; without this the copy
  // would be called "Score" too.
  unserializeFromJSObject(
    copy,
    { ...(serializeToJSObject(source) as object), name },
    'unserializeFrom',
    project,
  );
  // The loaded JSON can carry the source's persistent identifier, which two objects must not
  // share.
  copy.resetPersistentUuid();
  // The type can't be new to the project, as the source already uses it.
  const notes = finishNewObjects(scope, [copy], false);
  const placeOf = (object: vnObject, { label }: ResolvedScope) =>
    isGlobalObject(project, object) ? 'global objects' : label;
  return {
    success: true,
    message: `Duplicated "${sourceName}" (${placeOf(source, sourceScope)}) as "${name}" (${placeOf(copy, scope)}); same type/behaviors/properties/effects.${notes}`,
  };
}

/**
 * Terms given by the caller are used as they are, and none are made up when an asset id is given
 * or the type is unknown. Otherwise they are built from the tag of the type and the object name:
 * "RedCar_big" becomes "RedCar big", then "Red Car big", giving the tag, "Red Car big" and
 * "default" separated by commas. A type without a tag gives an empty string, which makes the
 * caller skip the search.
 */
function getSearchTerms({ args, getAssetStoreTagForNewObject }: Context): string {
  if (args.search_terms || args.asset_id || !args.object_type) return args.search_terms ?? '';
  const tag = getAssetStoreTagForNewObject(args.object_type);
  const readableName = args.object_name
    .replaceAll('_', ' ')
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .trim();
  return tag ? [tag, readableName, 'default'].filter(Boolean).join(', ') : '';
}

/**
 * Shared by the search for a new object and the one for a new look. An empty asset id becomes
 * null, so it isn't taken for an id.
 */
const getStoreSearch = (context: Context, searchTerms: string) => ({
  searchTerms,
  description: context.args.description ?? '',
  twoDimensionalViewKind: context.args.two_dimensional_view_kind ?? '',
  exactOrPartialAssetId: context.args.asset_id || null,
  relatedAiRequestId: context.relatedAiRequestId,
  ...context.getRelatedAiRequestLastMessages(),
});

/**
 * Keeps the object and its type and swaps in the look of an asset. Unlike creation there is no
 * fallback: if no asset gets installed, the call is refused with the advice to edit the
 * properties.
 */
async function replaceObjectLook(
  context: Context,
  scope: ResolvedScope,
  object: vnObject,
): Promise<EditorFunctionResult> {
  // Comes before the search because the swap changes this very object, which an open editor could
  // be working on.
  checkObjectsAreNotBeingEdited([object]);
  const [name, type] = [object.getName(), object.getType()];
  const place = {
    ...scope,
    globalObjectsContainer: scope.globalObjectsContainer ?? null,
    objectsContainer: getScopeObjectsContainer(scope),
  };
  const result = await context
    .searchAndSwapAsset({ place, object, ...getStoreSearch(context, context.args.search_terms ?? '') })
    .catch((error) =>
      refuse(`Unexpected error while searching/installing object (${getErrorMessage(error)}).`),
    );
  if (result.status !== 'asset-installed')
    refuse(
      `No asset store match for "${name}" in ${scope.label} (${result.message}) Instead, inspect and modify the object's properties to match what you need.`,
    );
  const where = isGlobalObject(scope.project, object) ? 'global' : scope.label;
  return {
    success: true,
    message: `Replaced ${where} object "${name}" with asset store object (same type "${type}"): it now looks like "${result.assetShortHeader?.name}".`,
  };
}

/**
 * Refuses on a failure, and also when a precise asset id finds nothing, as another object would
 * not be what was asked for. A search by terms that finds nothing is returned normally, so that
 * the caller can create the object from scratch.
 */
async function searchAsset(context: Context, scope: ResolvedScope, searchTerms: string) {
  const { args } = context;
  const result = await context
    .searchAndInstallAsset({
      objectsContainer: getTargetContainer(scope, args),
      objectName: args.object_name,
      objectType: args.object_type ?? '',
      ...getStoreSearch(context, searchTerms),
    })
    .catch((error) =>
      refuse(`Unexpected error while searching/installing object (${getErrorMessage(error)}).`),
    );
  if (result.status === 'error') refuse(`Unable to search/install object (${result.message}).`);
  if (result.status === 'nothing-found' && args.asset_id)
    refuse(`No object found with id "${args.asset_id}" (${result.message}). Object not created.`);
  return result;
}

/**
 * Tries the asset store first if there is something to search for, then falls back to a blank
 * object of the given type. Without a type, only the store can provide the object.
 */
async function createObjectFromAssetOrScratch(
  context: Context,
  scope: ResolvedScope,
): Promise<EditorFunctionResult> {
  const { project, args } = context;
  const { object_name: name, object_type: type } = args;
  const place = args.target_object_scope === 'global' ? 'global' : scope.label;
  const terms = getSearchTerms(context);
  if (!type && !terms && !args.asset_id)
    refuse(
      `No search_terms or asset_id provided for "${name}". Not created. Pass \`object_type\` to create it from scratch.`,
    );

  // Null means that no search took place, which the note about unmatched assets further down tells
  // apart from a search without result.
  const search = terms || args.asset_id ? await searchAsset(context, scope, terms) : null;
  if (search?.status === 'asset-installed') {
    const { createdObjects: objects } = search;
    const notes = finishNewObjects(scope, objects, search.isTheFirstOfItsTypeInProject);
    const [object] = objects;
    // The new name, size and next step are described for a single object; several are just listed
    // with their types.
    if (!object || objects.length > 1) {
      const list = objects.map((each) => `"${each.getName()}" (type "${each.getType()}")`).join(', ');
      return { success: true, message: `Created from asset store in ${place}: ${list}.${notes}` };
    }
    // The installed object may have received another name. The caller must learn it, because later
    // calls find the object by name.
    const nameNote =
      object.getName() === name
        ? ''
        : ` (requested name "${name}" was taken; use "${object.getName()}" from now on)`;
    return describeNewObject(scope, object, place, `from asset store.${nameNote}${notes}`);
  }

  if (!type)
    refuse(`Could not install asset for "${name}", and no "object_type" provided to create from scratch.`);
  // A function instead of a list, because loading an extension can add types: the suggestions
  // after the wait are computed afresh.
  const getKnownTypes = () =>
    enumerateObjectTypes(project, scope.eventsFunctionsExtension).map((each) => each.type);
  await ensureTypeIsAvailable(context, type, getKnownTypes);
  // The user may have taken the name while the extension was loading.
  if (findObjectInScope(scope, name)) refuse(`The user has just created "${name}". Nothing was created.`);
  // Loading is over by now, so a type that still has no proper metadata doesn't exist, and the
  // closest known one is suggested.
  if (vn.MetadataProvider.isBadObjectMetadata(getObjectMetadata(project, type)))
    refuse(`Object type "${type}" does not exist.${suggestType(type, getKnownTypes())}`);

  // Has to be scanned before the insertion, since the new object would itself count as a use of
  // the type.
  const isFirstOfItsType = !vn.UsedObjectTypeFinder.scanProject(project, type);
  const container = getTargetContainer(scope, args);
  const object = container.insertNewObject(project, type, name, container.getObjectsCount());
  // Reaching this line with a search result means that the search installed nothing.
  const noAssetNote = search
    ? ` No asset matched "${terms}", so this object was created with no resource (no texture/3D model/font/etc...).`
    : '';
  const notes = finishNewObjects(scope, [object], isFirstOfItsType);
  return describeNewObject(scope, object, place, `from scratch.${noAssetNote}${notes}`);
}

/**
 * Tells the caller what to do with the object next. A Sprite without animations shows nothing, so
 * it gets that instruction instead of its list of properties.
 */
function describeNextStep(object: vnObject): string {
  const configuration = object.getConfiguration();
  if (object.getType() === 'Sprite' && configuration.getAnimationsCount() === 0)
    return 'It has no image yet: give it animations with `raw_json` of `change_object_properties_effects`.';
  const properties = `Properties: ${summarizeProperties(configuration.getProperties())}.`;
  return object.getType() === 'Scene3D::Cube3DObject'
    ? `${properties} In the game, faces without an image show its \`tint\`.`
    : properties;
}

/**
 * The ending already contains the notes, so the next step closes the message. The size is loaded
 * asynchronously and keyed by the object's final name, which may differ from the requested one.
 */
async function describeNewObject(scope: ResolvedScope, object: vnObject, place: string, ending: string) {
  const name = object.getName();
  const message = `Created object "${name}" (type "${object.getType()}", ${place}) ${ending} ${describeNextStep(object)}`;
  const sizes = { [name]: await getObjectSizeInfo(object, scope.project) };
  return addCustomObjectWithoutInstancesHint(addObjectSizeInfo({ success: true, message }, sizes), scope);
}
