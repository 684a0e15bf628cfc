/** The project's own extensions as JSON, the way their author sees them. */
import type {
  EventsBasedBehavior,
  EventsBasedObject,
  EventsBasedObjectVariant,
  EventsFunction,
  EventsFunctionsContainer,
  EventsFunctionsExtension,
  ParameterMetadataContainer,
  Project,
  PropertiesContainer,
  PropertyDescriptor,
  TestsContainer,
} from '@core/library';
import { isExtensionFromStore } from '@editor/project/extensions';
import {
  getInstancesDescription,
  getSimplifiedLayers,
  getSimplifiedObjectGroups,
  getSimplifiedObjectsJson,
  getSimplifiedVariables,
} from './simplifiedForms';
import { whenSet } from './whenSet';

/**
 * Who a function belongs to. It decides how many leading parameters are implicit and which list of
 * lifecycle names applies.
 */
export type FunctionOwner = 'extension' | 'behavior' | 'object';

/**
 * Names of the members to look up on `vn.EventsFunction`; they double as the text shown in the
 * summary.
 */
const functionTypeNames = [
  'Action',
  'Condition',
  'Expression',
  'ExpressionAndCondition',
  'ActionWithOperator',
] as const;

/**
 * The function holds an enum value, so each name's value is read from `vn` and compared. A type
 * outside the list becomes `unknown` instead of failing.
 */
export const getEventsFunctionTypeName = ({ functionType }: EventsFunction) =>
  functionTypeNames.find((name) => vn.EventsFunction[name] === functionType) ?? 'unknown';

/** The first parameters of a function, which its owner supplies: the object, then the behavior. */
const getImplicitParametersCount = (owner: FunctionOwner): number =>
  ({ extension: 0, object: 1, behavior: 2 })[owner];

/**
 * The same name can be a lifecycle function for one kind of owner and an ordinary one for another,
 * so the owner picks the test.
 */
export function isLifecycleEventsFunction(owner: FunctionOwner, name: string): boolean {
  const helper = vn.MetadataDeclarationHelper;
  if (owner === 'behavior') return helper.isBehaviorLifecycleEventsFunction(name);
  if (owner === 'object') return helper.isObjectLifecycleEventsFunction(name);
  return helper.isExtensionLifecycleEventsFunction(name);
}

/**
 * A parameter is implicit by its position alone. For a behavior, indexes 0 and 1 are (the object
 * and the behavior); for an object, index 0; for a free function, none.
 */
const getSimplifiedParameters = ({ parameters }: ParameterMetadataContainer, owner: FunctionOwner) =>
  parameters.map((parameter, index) => ({
    name: parameter.name,
    type: parameter.getType(),
    ...whenSet({
      label: parameter.getDescription(),
      extraInfo: parameter.getExtraInfo(),
      optional: parameter.isOptional(),
      isImplicit: index < getImplicitParametersCount(owner),
    }),
  }));

/**
 * `container` must be the one that holds the function: the parameters seen by events may depend on
 * the other functions in it.
 */
export function getSimplifiedEventsFunction(
  eventsFunction: EventsFunction,
  owner: FunctionOwner,
  container: EventsFunctionsContainer,
) {
  const functionType = getEventsFunctionTypeName(eventsFunction);
  const parameters = getSimplifiedParameters(eventsFunction.parameters, owner);
  // An action with an operator is the one type whose parameters in events are asked for
  // separately. The others reuse the declared list, so the comparison below finds them equal.
  const forEvents =
    functionType === 'ActionWithOperator'
      ? getSimplifiedParameters(eventsFunction.getParametersForEvents(container), owner)
      : parameters;
  // Equal length, and the same names and types in the same order. A difference in label or extra
  // information alone is not counted.
  const areSame =
    forEvents.length === parameters.length &&
    forEvents.every(({ name, type }, at) => name === parameters[at]?.name && type === parameters[at].type);
  // `parametersForEvents` is present only when it differs from `parameters`; spreading `false`
  // adds no key. For a function that isn't an expression, `expressionType` is given to `whenSet`
  // as false, without reading the type.
  return {
    functionName: eventsFunction.name,
    functionType,
    parameters,
    eventsCount: eventsFunction.events.getEventsCount(),
    ...(!areSame && { parametersForEvents: forEvents }),
    ...whenSet({
      fullName: eventsFunction.fullName,
      description: eventsFunction.description,
      sentence: eventsFunction.sentence,
      isPrivate: eventsFunction.isPrivate(),
      isAsync: eventsFunction.isAsync(),
      isDeprecated: eventsFunction.isDeprecated(),
      isLifecycle: isLifecycleEventsFunction(owner, eventsFunction.name),
      expressionType: eventsFunction.isExpression() && eventsFunction.expressionType.getName(),
      getterName: eventsFunction.getterName,
    }),
  };
}

/**
 * Passes the container on with each function, as an action with an operator needs it to work out
 * its parameters.
 */
const getSimplifiedFunctions = (container: EventsFunctionsContainer, owner: FunctionOwner) =>
  container.functions.map((eventsFunction) => getSimplifiedEventsFunction(eventsFunction, owner, container));

/**
 * Plain value and label pairs in place of the library's objects. The summary of what extensions
 * declare to the platform uses the same form.
 */
export const getSimplifiedChoices = ({ choices }: PropertyDescriptor) =>
  choices.items.map((choice) => ({ value: choice.getValue(), label: choice.getLabel() }));

/** Empty for a property without a unit. */
export const getMeasurementUnitName = ({ unit }: PropertyDescriptor): string =>
  unit.isUndefined() ? '' : unit.getName();

/**
 * Serves the properties of behaviors and of objects as well as shared properties. `extraInfo` is
 * copied into a plain array, so the result doesn't hold the library's list.
 */
const getSimplifiedProperties = ({ properties }: PropertiesContainer) =>
  properties.map((property) => ({
    propertyName: property.name,
    type: property.type,
    ...whenSet({
      label: property.label,
      description: property.description,
      defaultValue: property.value,
      group: property.getGroup(),
      choices: getSimplifiedChoices(property),
      extraInfo: [...property.extraInfo.items],
      hidden: property.hidden,
      advanced: property.advanced,
      deprecated: property.deprecated,
      measurementUnit: getMeasurementUnitName(property),
    }),
  }));

/**
 * Shared properties are kept apart from the behavior's own properties but have the same form.
 */
export const getSimplifiedCustomBehavior = (behavior: EventsBasedBehavior) => ({
  behaviorName: behavior.name,
  properties: getSimplifiedProperties(behavior.properties),
  functions: getSimplifiedFunctions(behavior.eventsFunctions, 'behavior'),
  ...whenSet({
    fullName: behavior.fullName,
    description: behavior.description,
    objectType: behavior.objectType,
    isPrivate: behavior.isPrivate(),
    sharedProperties: getSimplifiedProperties(behavior.sharedProperties),
  }),
});

/**
 * Works for a custom object and for one of its variants because both offer the same getters.
 * Bounds are given as minimum and maximum, so a width is `maxX - minX`.
 */
export const getSimplifiedArea = (owner: EventsBasedObject | EventsBasedObjectVariant) => ({
  minX: owner.getAreaMinX(),
  minY: owner.getAreaMinY(),
  minZ: owner.getAreaMinZ(),
  maxX: owner.getAreaMaxX(),
  maxY: owner.getAreaMaxY(),
  maxZ: owner.getAreaMaxZ(),
});

/**
 * True when children are declared but none is placed. A variant without any child object gives
 * false, as there is nothing to place.
 */
const hasNoChildInstance = ({ objects, instances }: EventsBasedObjectVariant): boolean =>
  objects.getObjectsCount() > 0 && instances.getInstancesCount() === 0;

/**
 * The named variants repeat the parts that can differ from the default one: area, layers, children
 * and instances. Properties and functions belong to the custom object and are listed there once.
 */
const getSimplifiedCustomObjectVariant = (variant: EventsBasedObjectVariant) => ({
  variantName: variant.name,
  area: getSimplifiedArea(variant),
  layers: getSimplifiedLayers(variant.layers),
  childObjects: getSimplifiedObjectsJson(variant.objects),
  instancesDescription: getInstancesDescription(variant.instances, variant.layers, 'custom-object'),
  ...whenSet({
    hasNoChildInstance: hasNoChildInstance(variant),
    assetStoreAssetId: variant.assetStoreAssetId,
    assetStoreOriginalName: variant.assetStoreOriginalName,
  }),
});

export function getSimplifiedCustomObject(object: EventsBasedObject) {
  // The object's own children, layers and instances are those of its default variant; the named
  // variants are listed apart, under `variants`.
  const { objects, layers, instances } = object.defaultVariant;
  // Describing the object groups takes a list of containers. The children are the only objects in
  // reach inside a custom object, so the same container fills both places.
  const children = vn.ObjectsContainersList.makeNewObjectsContainersListForContainers(objects, objects);
  return {
    objectName: object.name,
    area: getSimplifiedArea(object),
    properties: getSimplifiedProperties(object.properties),
    functions: getSimplifiedFunctions(object.eventsFunctions, 'object'),
    childObjects: getSimplifiedObjectsJson(objects),
    layers: getSimplifiedLayers(layers),
    instancesDescription: getInstancesDescription(instances, layers, 'custom-object'),
    ...whenSet({
      fullName: object.fullName,
      description: object.description,
      hasNoChildInstance: hasNoChildInstance(object.defaultVariant),
      defaultName: object.defaultName,
      isRenderedIn3D: object.isRenderedIn3D(),
      isAnimatable: object.isAnimatable(),
      isTextContainer: object.isTextContainer(),
      isInnerAreaFollowingParentSize: object.isInnerAreaFollowingParentSize(),
      isPrivate: object.isPrivate(),
      objectGroups: getSimplifiedObjectGroups(objects.groups, children),
      variants: object.variants.variants.map(getSimplifiedCustomObjectVariant),
    }),
  };
}

/**
 * The status and time of the last run appear together, and only for a test that has a status.
 */
export const getSimplifiedTests = ({ tests }: TestsContainer) =>
  tests.map((test) => ({
    testName: test.name,
    ...whenSet({ type: test.getType(), description: test.getDescription(), source: test.getSource() }),
    ...(test.getLastRunStatus()
      ? { lastRunStatus: test.getLastRunStatus(), lastRunAt: test.getLastRunAt() }
      : {}),
  }));

/**
 * Name and type are given for each dependency, while the export name and version go through
 * `whenSet`.
 */
export const getSimplifiedDependencies = ({ dependencies }: EventsFunctionsExtension) =>
  dependencies.items.map((dependency) => ({
    dependencyName: dependency.getName(),
    type: dependency.getDependencyType(),
    ...whenSet({ exportName: dependency.getExportName(), version: dependency.getVersion() }),
  }));

/**
 * The identity of the extension comes first, and everything else goes through `whenSet`. Tags
 * become one string separated by commas. `originIdentifier` is read only for an extension from the
 * store; for others the value passed is false.
 */
const getSimplifiedExtension = (extension: EventsFunctionsExtension) => ({
  extensionName: extension.name,
  fullName: extension.fullName,
  shortDescription: extension.shortDescription,
  ...whenSet({
    description: extension.description,
    category: extension.category,
    tags: extension.tags.items.join(', '),
    version: extension.version,
    author: extension.author,
    isFromStore: isExtensionFromStore(extension),
    originIdentifier: isExtensionFromStore(extension) && extension.originIdentifier,
    globalVariables: getSimplifiedVariables(extension.globalVariables),
    sceneVariables: getSimplifiedVariables(extension.sceneVariables),
    freeFunctions: getSimplifiedFunctions(extension.eventsFunctions, 'extension'),
    customBehaviors: extension.behaviors.entities.map(getSimplifiedCustomBehavior),
    customObjects: extension.objects.entities.map(getSimplifiedCustomObject),
    tests: getSimplifiedTests(extension.tests),
    dependencies: getSimplifiedDependencies(extension),
  }),
});

/**
 * Takes the extensions held by the project itself, in their order, and not those built into the
 * platform.
 */
export const getSimplifiedExtensions = ({ extensions }: Project) => extensions.map(getSimplifiedExtension);
