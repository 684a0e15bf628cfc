import { objectsOf, placedInstancesOf } from '../analysis/objectsOf';
import type { EventsScope } from '../events/EventsScope';
import type { EventsBasedBehavior } from '../events/extensions/EventsBasedBehavior';
import type { EventsBasedEntity } from '../events/extensions/EventsBasedEntity';
import { EventsBasedObject } from '../events/extensions/EventsBasedObject';
import type { EventsFunctionsExtension } from '../events/extensions/EventsFunctionsExtension';
import type { PropertiesContainer } from '../events/properties/PropertiesContainer';
import { walkFunctions } from '../events/walkEvents';
import type { NameUse } from '../expressions/names';
import { canMeanParameter } from '../expressions/resolve';
import type { Behavior } from '../model/behaviors/Behavior';
import type { BehaviorContent } from '../model/behaviors/BehaviorContent';
import type { BehaviorsSharedData } from '../model/behaviors/BehaviorsSharedData';
import type { CustomObjectConfiguration } from '../model/objects/CustomObjectConfiguration';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Project } from '../project/Project';
import type { EventsPlace } from '../scopes/EventsPlace';
import { familyOf } from '../tables/valueTypes';
import { renameMember } from './functions';
import { rewriteMappings } from './propertyMappings';
import { renamingVisitor } from './renameInEvents';
import { suitVariableInstructions } from './suitVariableInstructions';
import { isLocalVariableWhereUsed } from './variables/takenNames';
import { customConfigurationsOf } from './variants';

/*
 * The properties of behaviors and objects made of events: the events of their owner name them like variables, and
 * whatever has the behavior or is of the type keeps a value for each.
 */

// --- Names. The property still has its old one.

export function renameEventsBasedBehaviorProperty(
  project: Project,
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
  oldName: string,
  newName: string,
): void {
  const type = `${extension.name}::${behavior.name}`;
  renameInOwner({ project, extension, behavior }, behavior, behavior.properties, oldName, newName);
  renameMember(project, type, `Property${oldName}`, `Property${newName}`);
  for (const each of behaviorsOfType(project, type)) each.renameProperty(oldName, newName);
}

export function renameEventsBasedBehaviorSharedProperty(
  project: Project,
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
  oldName: string,
  newName: string,
): void {
  const type = `${extension.name}::${behavior.name}`;
  renameInOwner({ project, extension, behavior }, behavior, behavior.sharedProperties, oldName, newName);
  renameMember(project, type, `SharedProperty${oldName}`, `SharedProperty${newName}`);
  for (const each of sharedDataOfType(project, type)) each.renameProperty(oldName, newName);
}

export function renameEventsBasedObjectProperty(
  project: Project,
  extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  oldName: string,
  newName: string,
): void {
  const type = `${extension.name}::${object.name}`;
  renameInOwner({ project, extension, object }, object, object.properties, oldName, newName);
  renameMember(project, type, `Property${oldName}`, `Property${newName}`);
  for (const configuration of configurationsOfType(project, type))
    configuration.renameProperty(oldName, newName);
  rewriteMappings(object, (mapping) =>
    mapping.property === oldName ? { ...mapping, property: newName } : mapping,
  );
  for (const owner of project.extensions.flatMap(({ objects }) => objects.entities)) {
    const children = owner.defaultVariant.objects.objects.filter((child) => child.type === type);
    rewriteMappings(owner, (mapping) =>
      mapping.childProperty === oldName && children.some(({ name }) => name === mapping.child)
        ? { ...mapping, childProperty: newName }
        : mapping,
    );
  }
}

function renameInOwner(
  place: EventsPlace,
  owner: EventsBasedEntity,
  properties: PropertiesContainer,
  oldName: string,
  newName: string,
): void {
  const { eventsFunctions } = owner;
  const isMeant = recognize(owner, properties, oldName);
  walkFunctions(eventsFunctions, place, renamingVisitor({ oldName, newName }, isMeant));
}

/** Tells whether a use of the name means the property. An own one hides the shared one of the same name. */
function recognize(
  { eventsFunctions, properties: ownProperties }: EventsBasedEntity,
  properties: PropertiesContainer,
  propertyName: string,
): (use: NameUse, scope: EventsScope) => boolean {
  const property = properties.properties.find(({ name }) => name === propertyName);
  const isHidden = properties !== ownProperties && ownProperties.has(propertyName);
  if (!property || isHidden) return () => false;
  const type = property.type.toLowerCase();
  // Other objects can have a parameter of that name for a behavior of theirs.
  const isOwner = (objectName: string, { place: { eventsFunction } }: EventsScope) =>
    eventsFunction?.getParametersForEvents(eventsFunctions).parameters[0]?.name === objectName;
  return (use, scope) =>
    type === 'behavior'
      ? use.kind === 'behavior' && isOwner(use.objectName, scope)
      : type === 'resource'
        ? use.kind === 'value' && familyOf(use.place.type) === 'resource'
        : use.kind === 'variable' &&
          use.parents.length === 0 &&
          use.containers.some(({ sourceType }) => sourceType === VariablesContainer.Properties);
}

/**
 * Whether events that use a property would find a parameter or a local variable instead if the property had the new name.
 * What they change is never a parameter: a setter can give its "Value" to a property of that name.
 */
export function isPropertyNameTaken(
  project: Project,
  extension: EventsFunctionsExtension,
  owner: EventsBasedBehavior | EventsBasedObject,
  properties: PropertiesContainer,
  propertyName: string,
  newName: string,
): boolean {
  const { eventsFunctions } = owner;
  const isMeant = recognize(owner, properties, propertyName);
  const ofOwner = owner instanceof EventsBasedObject ? { object: owner } : { behavior: owner };
  const place = { project, extension, ...ofOwner };
  let isFound = false;
  walkFunctions(eventsFunctions, place, {
    sheet: (_events, { place: { eventsFunction } }) =>
      eventsFunction?.getParametersForEvents(eventsFunctions).hasParameterNamed(newName),
    ...renamingVisitor({ oldName: propertyName, newName }, (use, scope) => {
      const isVariableItself = use.kind === 'variable' && !canMeanParameter(use.parameterType);
      isFound ||= !isVariableItself && isMeant(use, scope);
      return false;
    }),
  });
  return isFound || isLocalVariableWhereUsed(place, eventsFunctions.functions, propertyName, newName);
}

// --- Types. The property has its new one already, or isn't there: then it is a shared one, whose type isn't passed.

export function changeEventsBasedBehaviorPropertyType(
  project: Project,
  extension: EventsFunctionsExtension,
  behavior: EventsBasedBehavior,
  propertyName: string,
): void {
  const visitor = suitVariableInstructions(new Set([propertyName]));
  walkFunctions(behavior.eventsFunctions, { project, extension, behavior }, visitor);
  const type = `${extension.name}::${behavior.name}`;
  for (const each of [...behaviorsOfType(project, type), ...sharedDataOfType(project, type)])
    convertValue(each, propertyName);
}

export function changeEventsBasedObjectPropertyType(
  project: Project,
  extension: EventsFunctionsExtension,
  object: EventsBasedObject,
  propertyName: string,
): void {
  const visitor = suitVariableInstructions(new Set([propertyName]));
  walkFunctions(object.eventsFunctions, { project, extension, object }, visitor);
  for (const each of configurationsOfType(project, `${extension.name}::${object.name}`))
    convertValue(each, propertyName);
}

/** What the user entered, and what has become of it. */
interface Conversion {
  entered: string;
  stored: string;
}
/** The last one of each property. */
const conversions = new WeakMap<BehaviorContent | CustomObjectConfiguration, Map<string, Conversion>>();

/**
 * Converts the stored value to the property's new type; non-numeric values become 0. Each conversion starts from what was
 * entered, so that trying out a type loses nothing. Where no value is stored, the default goes on counting.
 */
function convertValue(owner: BehaviorContent | CustomObjectConfiguration, name: string): void {
  const read = () => owner.getProperties().items.get(name)?.value;
  const value = read();
  if (value === undefined || !owner.content.hasChild(name)) return;
  const ofOwner = conversions.get(owner) ?? new Map<string, Conversion>();
  const last = ofOwner.get(name);
  const entered = last?.stored === value ? last.entered : value;
  if (!owner.updateProperty(name, entered)) owner.updateProperty(name, '0');
  conversions.set(owner, ofOwner.set(name, { entered, stored: read() ?? '' }));
}

// --- Who has values

/** Includes what instances change of their objects' behaviors. */
function* behaviorsOfType(project: Project, type: string): Generator<Behavior> {
  for (const { behaviors } of objectsOf(project))
    for (const each of behaviors) if (each.type === type) yield each;
  for (const { overridings } of placedInstancesOf(project))
    for (const each of overridings) if (each.type === type) yield each;
}

const sharedDataOfType = (project: Project, type: string): BehaviorsSharedData[] =>
  project.layouts.flatMap(({ behaviorsSharedData }) =>
    behaviorsSharedData.filter((each) => each.type === type),
  );

function* configurationsOfType(project: Project, type: string): Generator<CustomObjectConfiguration> {
  for (const configuration of customConfigurationsOf(project))
    if (configuration.type === type) yield configuration;
}
