/*
 * Answers a read-only request about one extension with a plain object: a summary of the whole
 * extension, plus details of the custom object, behavior, variant or function that was asked for.
 * The arguments are first resolved to a scope, the extension or one of its objects or behaviors,
 * and that scope then decides where functions are looked up and how their call forms are computed.
 * The summary gives short signatures, while full declarations are built just for the selected
 * object, behavior or function. Variants are described apart, because the sizes of their children
 * have to be awaited before the instances can be listed.
 */
import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunction,
  Project,
} from '@core/library';
import { type ExtensionScope, getFunctionsContainer } from '@editor/extensions/edits/ExtensionScope';
import { getFixedParametersCount } from '@editor/extensions/edits/parameters';
import { isExtensionFromStore } from '@editor/project/extensions';
import { getInstancesInLayer } from '@editor/project/objects/instances';
import { msg } from '@foundation/i18n';
import * as z from 'zod';
import { getGeneratedCallForms } from '../../extensions/callForms';
import { listNames, optionalText, type ResolvedExtensionScope } from '../../extensions/extensionRules';
import { getOwner } from '../../extensions/functionRules';
import { getObjectSizeInfo } from '../../instances/objectSizes';
import { defineTool } from '../../model/defineTool';
import { refuse } from '../../model/results';
import type { EditorFunctionScope } from '../../model/scopeArguments';
import { summarizeProperties } from '../../objects/properties';
import {
  getEventsFunctionTypeName,
  getSimplifiedArea,
  getSimplifiedCustomBehavior,
  getSimplifiedCustomObject,
  getSimplifiedDependencies,
  getSimplifiedEventsFunction,
  getSimplifiedTests,
  isLifecycleEventsFunction,
} from '../../projectSummary/extensionSummary';
import { getSimplifiedVariables } from '../../projectSummary/simplifiedForms';
import { whenSet } from '../../projectSummary/whenSet';
import { getVariantNames, resolveScope } from '../../scopes/resolveScope';
import { getEventsFunctionInScope } from '../../scopes/scopeOperations';
import { getSimplifiedInstance } from '../describeInstances';

export const inspectExtensionTool = defineTool({
  description:
    'Read an extension of the project: an overview, and on request one of its custom objects, behaviors or functions, with the forms in which EventScript calls them. For the events of a function use `read_events_source`; for built-in extensions, `read_full_docs`.',
  args: {
    extension_name: z.string(),
    custom_object_name: optionalText,
    custom_behavior_name: optionalText,
    variant_name: optionalText.describe(
      'With `custom_object_name`: its children and their instances. "" is the default variant.',
    ),
    function_name: optionalText.describe('Of the custom object or behavior, or else of the extension.'),
  },
  returns:
    '{ extension: any; customObject?: any; variant?: any; customBehavior?: any; functionDeclaration?: any }',
  modifiesProject: false,
  renderForEditor: ({ args: { extension_name }, editorCallbacks }) => ({
    text: msg('Inspect the extension <0>{extension_name}</0>.', { extension_name }),
    links: { 0: () => editorCallbacks.onOpenEventsFunctionsExtension(extension_name, {}) },
  }),
  async launchFunction({ project, args }) {
    const { extension_name, custom_object_name, custom_behavior_name, variant_name, function_name } = args;
    // Without this refusal the behavior would silently replace the object in `scope` below, and a
    // function name would be searched in the wrong place.
    if (custom_object_name && custom_behavior_name)
      refuse(
        'Pass `custom_object_name` or `custom_behavior_name`, not both: a function belongs to one custom object or to one custom behavior.',
      );
    // Compared with undefined, not tested for truth, because an empty `variant_name` is a real
    // request: it selects the default variant.
    if (variant_name !== undefined && !custom_object_name)
      refuse('`variant_name` requires `custom_object_name`: variants belong to a custom object.');

    // The cast narrows the general result of `resolveScope`. It holds only as long as the scopes
    // passed to this helper are extensions or parts of one.
    const resolve = (scope: EditorFunctionScope) => resolveScope(project, scope) as ResolvedExtensionScope;
    const extensionScope = resolve({ type: 'extension', extension_name });
    // Starts as the whole extension and is narrowed when an object or behavior is named. With
    // `custom_behavior_name` "Health" and `function_name` "Hit", the function is looked up in
    // Health; with `function_name` alone, it is looked up among the free functions of the
    // extension.
    let scope = extensionScope;
    if (custom_object_name) scope = resolve({ type: 'custom_object', extension_name, custom_object_name });
    if (custom_behavior_name)
      scope = resolve({ type: 'custom_behavior', extension_name, custom_behavior_name });
    const { eventsBasedObject: customObject, eventsBasedBehavior: behavior } = scope;
    // The variant is resolved apart and does not replace `scope`, so that functions are still
    // looked up on the custom object when a variant is requested too.
    const variant =
      custom_object_name && variant_name !== undefined
        ? resolve({ type: 'custom_object_variant', extension_name, custom_object_name, variant_name })
            .eventsBasedObjectVariant
        : null;
    // Tells whether the platform currently has an extension registered under this name. The result
    // only selects the closing message: the project's own data is returned either way.
    const isDeclared = vn.JsPlatform.get()
      .getAllPlatformExtensions()
      .items.some((each) => each.getName() === extension_name);
    // Parts that were not requested are left undefined. The overview receives `extensionScope` and
    // not `scope`, since it lists the free functions of the extension even when an object or
    // behavior was selected.
    return {
      success: true,
      extension: getExtensionOverview(extensionScope),
      customObject: customObject ? describeCustomObject(scope, customObject) : undefined,
      customBehavior: behavior ? describeCustomBehavior(scope, behavior) : undefined,
      functionDeclaration: function_name
        ? {
            ...getFunctionDeclaration(scope, getEventsFunctionInScope(scope, function_name)),
            owner: getOwner(scope),
          }
        : undefined,
      variant: customObject && variant ? await describeVariant(project, customObject, variant) : undefined,
      message: isDeclared
        ? "In the call forms, replace `Object` by the name of the object to act on and `Behavior` by the name of that object's behavior."
        : 'This extension has no generated metadata in the editor yet, so no call form could be computed. Its functions are still declared as listed.',
    };
  },
});

/**
 * Builds the part that is returned for each request. Objects, behaviors and functions get one-line
 * signatures, which keeps the answer short and gives the names to pass in a more precise call.
 */
function getExtensionOverview(scope: ExtensionScope) {
  const { eventsFunctionsExtension: extension } = scope;
  const { name } = extension;
  // Drives both the flag and `readOnlyReason`. For an editable extension that reason is the value
  // false and not a text, so it goes through `whenSet` with the other facts that may be absent.
  const isReadOnly = isExtensionFromStore(extension);
  return {
    extensionName: name,
    fullName: extension.fullName,
    shortDescription: extension.shortDescription,
    isReadOnly,
    globalVariables: getSimplifiedVariables(extension.globalVariables),
    sceneVariables: getSimplifiedVariables(extension.sceneVariables),
    dependencies: getSimplifiedDependencies(extension),
    tests: getSimplifiedTests(extension.tests),
    customObjects: extension.objects.entities.map((object) => ({
      objectName: object.name,
      objectType: `${name}::${object.name}`,
      signature: getCustomObjectSignature(object),
      ...whenSet({ fullName: object.fullName, isPrivate: object.isPrivate() }),
    })),
    customBehaviors: extension.behaviors.entities.map((behavior) => ({
      behaviorName: behavior.name,
      behaviorType: `${name}::${behavior.name}`,
      signature: countMembers(behavior),
      ...whenSet({
        fullName: behavior.fullName,
        objectType: behavior.objectType,
        isPrivate: behavior.isPrivate(),
      }),
    })),
    freeFunctions: extension.eventsFunctions.functions.map((eventsFunction) => ({
      functionName: eventsFunction.name,
      functionType: getEventsFunctionTypeName(eventsFunction),
      signature: getFunctionSignature(scope, eventsFunction),
      ...whenSet({
        isPrivate: eventsFunction.isPrivate(),
        isLifecycle: isLifecycleEventsFunction('extension', eventsFunction.name),
      }),
    })),
    ...whenSet({
      readOnlyReason:
        isReadOnly &&
        `"${name}" is installed from the Kelvaro extension store and updated from there: it is read-only for the AI tools (the editor can edit it, but the changes would be lost at the next update).`,
      description: extension.description,
      category: extension.category,
      tags: extension.tags.items.join(', '),
      version: extension.version,
      author: extension.author,
      originIdentifier: extension.originIdentifier,
    }),
  };
}

/**
 * Objects and behaviors both carry functions and properties, so they share this count. Four
 * functions and two properties give "4 functions, 2 properties".
 */
const countMembers = ({ eventsFunctions, properties }: EventsBasedObject | EventsBasedBehavior): string =>
  `${eventsFunctions.getEventsFunctionsCount()} functions, ${properties.getCount()} properties`;

/**
 * A custom object with the children Bar and Label, four functions and two properties starts with
 * "2 child objects (Bar, Label), 4 functions, 2 properties", followed by its variants. With no
 * children the parentheses are left out.
 */
function getCustomObjectSignature(object: EventsBasedObject): string {
  const children = object.getObjects().objects.map(({ name }) => name);
  const names = children.length > 0 ? ` (${children.join(', ')})` : '';
  return `${children.length} child objects${names}, ${countMembers(object)}, variants: ${listNames(object.variants.variants)}`;
}

/**
 * Skips the leading parameters that the scope imposes and lists only those declared for the
 * function itself. If the fixed count were 2 and the parameters Object, Behavior and Damage, only
 * Damage would appear, as in "Hit(Damage: number)".
 */
function getFunctionSignature(scope: ExtensionScope, { name, parameters }: EventsFunction): string {
  const own = parameters.parameters.slice(getFixedParametersCount(scope));
  return `${name}(${own.map((parameter) => `${parameter.name}: ${parameter.getType()}`).join(', ')})`;
}

/**
 * Keyed by the exact function name, and partial because an ordinary function has no entry. Each
 * text has to read well after the word "Called", as `getFunctionDeclaration` puts it there:
 * "Called when a scene is resumed."
 */
const lifecycleDescriptions: Partial<Record<string, string>> = {
  onFirstSceneLoaded: 'once, when the first scene is loaded',
  onSceneLoaded: 'when a scene is loaded',
  onScenePreEvents: 'at each frame, before the events of the scene',
  onScenePostEvents: 'at each frame, after the events of the scene',
  onScenePaused: 'when a scene is paused',
  onSceneResumed: 'when a scene is resumed',
  onSceneUnloading: 'when a scene is about to end',
  onCreated: 'when an instance is created',
  onActivate: 'when the behavior is activated again',
  onDeActivate: 'when the behavior is deactivated',
  doStepPreEvents: 'for each instance at each frame, before the events of the scene',
  doStepPostEvents: 'for each instance at each frame, after the events of the scene',
  onDestroy: 'when an instance is deleted',
  onHotReloading: 'when a running preview is updated',
};

/**
 * Extends the common summary of a function with what a caller needs: the forms in which events
 * call it or the reason why there are none, and for a lifecycle function the moment at which it
 * runs. The scope must be the one that owns the function, since the owner, the container and the
 * call forms are all derived from it.
 */
function getFunctionDeclaration(scope: ExtensionScope, eventsFunction: EventsFunction) {
  const summary = getSimplifiedEventsFunction(eventsFunction, getOwner(scope), getFunctionsContainer(scope));
  // Several forms are joined into one text. With no form at all the text is falsy, and the reason
  // is then given, except for lifecycle functions, for which having no call form is not a sign of
  // missing metadata.
  const callForm = getGeneratedCallForms(scope, eventsFunction).join(' | ');
  // The name alone is not enough: the summary must also count the function as a lifecycle one for
  // its owner. A function that merely shares a name with the table gets no description.
  const moment = summary.isLifecycle && lifecycleDescriptions[eventsFunction.name];
  return {
    ...summary,
    ...whenSet({
      callForm,
      callFormUnavailableReason:
        !callForm &&
        !summary.isLifecycle &&
        'No generated metadata for this function yet: the extension must be regenerated by the editor (it is after any change made to it).',
      lifecycleDescription: moment && `Called ${moment}.`,
    }),
  };
}

/**
 * Declares the functions of whatever the scope points to, so callers must pass the scope of the
 * object or behavior. The extension scope would give the free functions instead.
 */
const getFunctionDeclarations = (scope: ExtensionScope) =>
  getFunctionsContainer(scope).functions.map((eventsFunction) =>
    getFunctionDeclaration(scope, eventsFunction),
  );

/**
 * The full variants are taken out of the summary and replaced by their names, as their content can
 * be long. `describeVariant` gives the details of a single one on request.
 */
function describeCustomObject(scope: ExtensionScope, object: EventsBasedObject) {
  const { variants: _, ...summary } = getSimplifiedCustomObject(object);
  return {
    ...summary,
    objectType: `${scope.eventsFunctionsExtension.name}::${object.name}`,
    variantNames: getVariantNames(object),
    functions: getFunctionDeclarations(scope),
  };
}

/**
 * The empty `sharedProperties` has to come before the spread: it guarantees that the key exists,
 * and the summary overwrites it when it has a value of its own.
 */
const describeCustomBehavior = (scope: ExtensionScope, behavior: EventsBasedBehavior) => ({
  sharedProperties: [],
  ...getSimplifiedCustomBehavior(behavior),
  behaviorType: `${scope.eventsFunctionsExtension.name}::${behavior.name}`,
  functions: getFunctionDeclarations(scope),
});

/**
 * Describes the content of one variant. The children, layers and instances come from the variant,
 * but the object groups are read from the custom object.
 */
async function describeVariant(
  project: Project,
  customObject: EventsBasedObject,
  variant: EventsBasedObjectVariant,
) {
  const children = variant.objects.objects;
  // Sizes are fetched once for each child and in parallel, then kept by object name, because the
  // instances are mapped synchronously below and many can share one object. If a single size fails
  // to load, `Promise.all` rejects and the whole description fails with it.
  const sizes = new Map(
    await Promise.all(
      children.map(async (child) => [child.name, await getObjectSizeInfo(child, project)] as const),
    ),
  );
  // The default variant is recognized by identity and not by its stored name. It is then reported
  // under the value that `variant_name` accepts for it, so the answer can be used in another call.
  const isDefaultVariant = variant === customObject.defaultVariant;
  // The order of this array matters twice: the index of a layer becomes its `position`, and
  // instances are gathered layer by layer in the same order. An instance whose layer is not in the
  // array would not be listed, and one whose object is not among the children gets null as its
  // size.
  const { layers } = variant.layers;
  return {
    variantName: isDefaultVariant ? '' : variant.name,
    isDefaultVariant,
    area: getSimplifiedArea(variant),
    layers: layers.map((layer, position) => ({
      layerName: layer.getName(),
      position,
      visible: layer.getVisibility(),
      effects: layer
        .getEffects()
        .effects.map((effect) => ({ effectName: effect.getName(), effectType: effect.getEffectType() })),
      ...whenSet({ isBaseLayer: layer.getName() === '' }),
    })),
    childObjects: children.map((child) => ({
      objectName: child.name,
      objectType: child.getType(),
      behaviors: [...child.behaviors.values()].map((behavior) => ({
        behaviorName: behavior.getName(),
        behaviorType: behavior.getTypeName(),
      })),
      objectVariables: getSimplifiedVariables(child.getVariables()),
      configuration: summarizeProperties(child.getConfiguration().getProperties()),
    })),
    objectGroups: customObject.getObjects().groups.groups.map((group) => ({
      objectGroupName: group.getName(),
      objectNames: group.getAllObjectsNames().toJSArray(),
    })),
    instances: layers
      .flatMap((layer) => getInstancesInLayer(variant.instances, layer.getName()))
      .map((instance) => getSimplifiedInstance(instance, sizes.get(instance.getObjectName()) ?? null)),
    ...whenSet({
      assetStoreAssetId: variant.assetStoreAssetId,
      assetStoreOriginalName: variant.assetStoreOriginalName,
    }),
  };
}
