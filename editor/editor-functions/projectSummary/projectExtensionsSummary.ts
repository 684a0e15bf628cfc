/** What the project's own extensions declare to the platform, as far as the events being written may use it. */
import type {
  BehaviorMetadata,
  EffectMetadata,
  ExpressionMetadata,
  InstructionMetadata,
  MapStringPropertyDescriptor,
  ObjectMetadata,
  ParameterMetadata,
  PlatformExtension,
  Project,
  PropertyDescriptor,
} from '@core/library';
import { familyOf } from '@core/tables/valueTypes';
import {
  type AuthoringScope,
  isInstructionVisibleFromScope,
} from '@editor/instructions/catalogue/filterInstructionsForScope';
import { getMeasurementUnitName, getSimplifiedChoices } from './extensionSummary';
import { whenSet } from './whenSet';

function summarizeParameter(parameter: ParameterMetadata) {
  // The platform's type is simplified below: `expression` becomes `number`, any type of the object
  // family becomes `object`, and the rest is kept as it is.
  const type = parameter.getType();
  return {
    type: type === 'expression' ? 'number' : familyOf(type) === 'object' ? 'object' : type,
    ...whenSet({
      description: parameter.getDescription(),
      longDescription: parameter.getLongDescription(),
      name: parameter.name,
      isCodeOnly: parameter.codeOnly,
      isOptional: parameter.isOptional(),
      extraInfo: parameter.getExtraInfo(),
    }),
  };
}

/**
 * Serves actions, conditions and expressions. `isAsync` is added only if the metadata has such a
 * method, and `relevantForSceneEvents` only when it is false, so its absence means that the
 * instruction suits scene events.
 */
const summarizeInstruction = (metadata: InstructionMetadata | ExpressionMetadata) => ({
  type: metadata.name,
  description: metadata.getDescription(),
  parameters: metadata.parameters.parameters.map(summarizeParameter),
  ...('isAsync' in metadata && { isAsync: metadata.isAsync() }),
  ...whenSet({ hidden: metadata.hidden }),
  ...(!metadata.isRelevantForLayoutEvents() && { relevantForSceneEvents: false }),
});

/**
 * The name is passed in because properties that come from a map are known by their key. The unit
 * is wrapped as `{ name }`, or undefined when the property has none.
 */
function summarizeProperty(name: string, property: PropertyDescriptor) {
  const unit = getMeasurementUnitName(property);
  return {
    name,
    description: property.description,
    type: property.type,
    ...whenSet({
      label: property.label,
      group: property.getGroup(),
      measurementUnit: unit ? { name: unit } : undefined,
      choices: getSimplifiedChoices(property),
      hidden: property.hidden,
      deprecated: property.deprecated,
      advanced: property.advanced,
      extraInfo: [...property.extraInfo.items],
    }),
  };
}

/**
 * `items` yields pairs of name and property, which the second argument of `Array.from` turns into
 * summaries in the same pass.
 */
const summarizeProperties = ({ items }: MapStringPropertyDescriptor) =>
  Array.from(items, ([name, property]) => summarizeProperty(name, property));

const summarizeType = (metadata: ObjectMetadata | BehaviorMetadata | EffectMetadata) => ({
  name: metadata.name,
  fullName: metadata.getFullName(),
  description: metadata.getDescription(),
});

/**
 * The restrictions are written out even when false, so an effect's limits can be read without
 * knowing any defaults.
 */
const summarizeEffect = (effect: EffectMetadata) => ({
  ...summarizeType(effect),
  notWorkingForObjects: effect.isMarkedAsNotWorkingForObjects(),
  onlyWorkingFor2D: effect.isMarkedAsOnlyWorkingFor2D(),
  onlyWorkingFor3D: effect.isMarkedAsOnlyWorkingFor3D(),
  unique: effect.isMarkedAsUnique(),
  properties: summarizeProperties(effect.properties),
});

/**
 * `scope` is where the events are being written. It decides which private types and instructions
 * are listed.
 */
function summarizeExtension(project: Project, extension: PlatformExtension, scope: AuthoringScope | null) {
  const summarizeInstructions = (
    owner: PlatformExtension | ObjectMetadata | BehaviorMetadata,
    ownerKey?: 'objectMetadata' | 'behaviorMetadata',
  ) => {
    // Free instructions have no owner type, so they are filtered by the extension's name and their
    // own privacy. Those of an object or behavior also carry whether that type is private.
    const visibility = {
      extensionName: extension.name,
      ...(ownerKey && { [ownerKey]: { name: owner.name, isPrivate: owner.isPrivate() } }),
    };
    const summarize = (all: Iterable<InstructionMetadata | ExpressionMetadata>) =>
      [...all]
        .filter((each) => isInstructionVisibleFromScope({ ...visibility, isPrivate: each.private }, scope))
        .map(summarizeInstruction);
    // Number and string expressions are stored apart but listed together, numbers first.
    return {
      actions: summarize(owner.actions.items.values()),
      conditions: summarize(owner.conditions.items.values()),
      expressions: summarize([...owner.expressions.items.values(), ...owner.strExpressions.items.values()]),
    };
  };
  // Makes an object keyed by type name, so a type can be looked up directly. If two had the same
  // name, the later would replace the earlier.
  const byType = <Metadata extends { name: string }, Summary>(
    all: Metadata[],
    summarize: (metadata: Metadata) => Summary,
  ) => Object.fromEntries(all.map((metadata) => [metadata.name, summarize(metadata)]));
  // Private types are shown only when writing events inside the same extension. Without a scope
  // the comparison is with undefined, so they are hidden.
  const isVisible = (type: ObjectMetadata | BehaviorMetadata) =>
    !type.isPrivate() || scope?.extensionName === extension.name;

  const free = summarizeInstructions(extension);
  // An object type gets `properties` only if the project has a custom object of that name, since
  // they are read from the project and not from the metadata. Behaviors and effects take theirs
  // from the metadata.
  return {
    extensionName: extension.name,
    extensionFullName: extension.getFullName(),
    description: extension.getDescription(),
    shortDescription: extension.getShortDescription(),
    dimension: extension.getDimension(),
    freeActions: free.actions,
    freeConditions: free.conditions,
    freeExpressions: free.expressions,
    objects: byType([...extension.objects.values()].filter(isVisible), (object) => ({
      ...summarizeType(object),
      ...(project.hasEventsBasedObject(object.name) && {
        properties: project
          .getEventsBasedObject(object.name)
          .properties.properties.map((property) => summarizeProperty(property.name, property)),
      }),
      ...summarizeInstructions(object, 'objectMetadata'),
    })),
    behaviors: byType([...extension.behaviors.values()].filter(isVisible), (behavior) => ({
      ...summarizeType(behavior),
      properties: summarizeProperties(behavior.getProperties()),
      sharedProperties: summarizeProperties(behavior.getSharedProperties()),
      ...summarizeInstructions(behavior, 'behaviorMetadata'),
      ...whenSet({ objectType: behavior.objectType }),
    })),
    effects: byType([...extension.effects.values()], summarizeEffect),
  };
}

export function getProjectSpecificExtensionsSummary(
  project: Project,
  { authoringScope = null }: { authoringScope?: AuthoringScope | null } = {},
) {
  const start = performance.now();
  // The platform also lists its built-in extensions. Only those whose name matches an extension of
  // the project are kept, so an extension that isn't registered on the platform is absent from the
  // result.
  const extensionSummaries = project
    .getCurrentPlatform()
    .extensions.filter(({ name }) => project.hasEventsFunctionsExtensionNamed(name))
    .map((extension) => summarizeExtension(project, extension, authoringScope));
  const duration = Math.round(performance.now() - start);
  console.info(`Project specific extensions summary generated in ${duration}ms`);
  return { extensionSummaries };
}
