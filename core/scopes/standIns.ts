/*
 * A function's events name its parameters, and the properties of its behavior or object, like objects, variables and
 * resources. These stand-ins are put in containers that the caller owns.
 */

import { moveItem, replaceAll } from '../binding/namedList';
import type { NamedPropertyDescriptor } from '../events/properties/NamedPropertyDescriptor';
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { ValueTypeMetadata } from '../metadata/ValueTypeMetadata';
import type { ObjectsContainer } from '../model/objects/ObjectsContainer';
import type { vnObject } from '../model/objects/vnObject';
import { createResource } from '../model/resources/kinds';
import type { ResourcesContainer } from '../model/resources/ResourcesContainer';
import { Variable } from '../model/variables/Variable';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import type { Project } from '../project/Project';
import { familyOf, resourceKindOf } from '../tables/valueTypes';
import type { FunctionPlace } from './EventsPlace';

/**
 * The caller keeps these containers between calls, and each fill brings them up to date in place.
 * Anything else that was put in them is lost.
 */
export interface StandInContainers {
  readonly parameterObjects: ObjectsContainer;
  readonly parameterVariables: VariablesContainer;
  readonly parameterResources: ResourcesContainer;
  /**
   * Absent for a free function, which has no properties; the fill then skips them.
   */
  readonly propertyVariables?: VariablesContainer;
  readonly propertyResources?: ResourcesContainer;
}

/**
 * The common shape to which parameters, properties and behaviors are reduced, so that they can be
 * filled and compared alike.
 */
interface NameAndType {
  readonly name: string;
  readonly type: string;
}

/**
 * Brings all containers in line with the function as it is now. Parameters and properties are read
 * again on each call, so a rename or a change of type shows only after the next one.
 */
export function fillStandIns(place: FunctionPlace, containers: StandInContainers): void {
  const { project, extension, behavior, object, eventsFunction } = place;
  // A free function has no owner, and its parameters are then resolved among the functions of the
  // extension.
  const owner = behavior ?? object;
  const { parameters } = eventsFunction.getParametersForEvents((owner ?? extension).eventsFunctions);
  // Only behaviors require other behaviors this way; for an object's function the list is empty.
  const requiredBehaviors = (behavior?.properties.properties ?? [])
    .filter(({ type }) => type === 'Behavior')
    .map(({ name, extraInfo }) => ({ name, type: extraInfo.items[0] ?? '' }));
  fillObjects(containers.parameterObjects, project, parameters, requiredBehaviors);
  // Copied through their saved form, so that the container has groups of its own and doesn't share
  // the function's.
  containers.parameterObjects.groups.load(eventsFunction.objectGroups.save());

  // Both fills get the full list and pick by family: a number becomes a variable, a sound file a
  // resource, and an object neither.
  const parameterValues = parameters.map(({ name, valueType }) => ({ name, type: valueType.type }));
  fillVariables(containers.parameterVariables, parameterValues);
  fillResources(containers.parameterResources, parameterValues);

  const properties = [
    ...(owner?.properties.properties ?? []),
    ...(behavior?.sharedProperties.properties ?? []),
  ];
  const propertyValues = properties.map((property) => ({ name: property.name, type: valueTypeOf(property) }));
  if (containers.propertyVariables) fillVariables(containers.propertyVariables, propertyValues);
  if (containers.propertyResources) fillResources(containers.propertyResources, propertyValues);
}

/**
 * The kind of a resource property is in its extra info: image gives imageResource, and no extra
 * info gives jsonResource.
 */
const valueTypeOf = ({ type, extraInfo }: NamedPropertyDescriptor): string =>
  type.toLowerCase() === 'resource'
    ? `${extraInfo.items[0] ?? 'json'}Resource`
    : ValueTypeMetadata.convertPropertyTypeToValueType(type);

/**
 * Objects, each with the behaviors of the parameters that follow it. What still fits stays the same object:
 * editors hold on to it, and ask for the scope all the time.
 */
function fillObjects(
  container: ObjectsContainer,
  project: Project,
  parameters: readonly ParameterMetadata[],
  requiredBehaviors: readonly NameAndType[],
): void {
  // For the parameters Boat (object) and Floating (behavior) and a required Engine, this becomes
  // one entry, Boat with Engine and Floating. A behavior parameter before the first object has
  // nothing to belong to and is dropped.
  const wanted: { name: string; type: string; behaviors: NameAndType[] }[] = [];
  for (const { name, valueType } of parameters) {
    if (valueType.isObject())
      wanted.push({
        name,
        type: valueType.extraInfo,
        behaviors: wanted.length === 0 ? [...requiredBehaviors] : [],
      });
    else if (valueType.isBehavior()) wanted.at(-1)?.behaviors.push({ name, type: valueType.extraInfo });
  }
  // Removal comes first: an object whose type has changed would otherwise be found by its name
  // below and kept with its old type. The loop runs over a copy because removing changes the list.
  for (const object of [...container.objects])
    if (!wanted.some((other) => isSame(object, other))) container.removeObject(object.name);
  // Going up from the first position, what comes before is already in its final place when an
  // object is inserted or moved.
  wanted.forEach(({ name, type, behaviors }, position) => {
    const present = container.findObject(name);
    const object = present ?? container.insertNewObject(project, type, name, position);
    moveItem(container.objects, container.objects.indexOf(object), position);
    fillBehaviors(object, project, behaviors);
  });
}

/**
 * Default behaviors stay although no parameter asks for them, as they don't come from parameters.
 */
function fillBehaviors(object: vnObject, project: Project, wanted: readonly NameAndType[]): void {
  for (const behavior of [...object.behaviors])
    if (!behavior.isDefault && !wanted.some((other) => isSame(behavior, other)))
      object.removeBehavior(behavior.name);
  // The name is enough here, since a behavior of the same name and another type is already gone
  // unless it is a default one.
  for (const { name, type } of wanted)
    if (!object.hasBehaviorNamed(name)) object.addNewBehavior(project, type, name);
}

const isSame = (one: NameAndType, other: NameAndType) => one.name === other.name && one.type === other.type;

/**
 * A parameter of the variable family can be given a variable of whatever type, so its type stays
 * unknown. Families that are not listed make no variable.
 */
const variableTypes = new Map([
  ['number', Variable.Number],
  ['string', Variable.String],
  ['boolean', Variable.Boolean],
  ['variable', Variable.Unknown],
]);

/**
 * Unlike objects, variables are not matched with the present ones: each fill makes new ones, so
 * don't hold on to them.
 */
function fillVariables(container: VariablesContainer, values: readonly NameAndType[]): void {
  container.clear();
  for (const { name, type } of values) {
    const variableType = variableTypes.get(familyOf(type) ?? '');
    // Inserting at the current count keeps the order of the parameters, with no gaps for those
    // that are skipped.
    if (variableType !== undefined) container.insertNew(name, container.count()).type = variableType;
  }
}

/**
 * The new resources are complete before the old ones are replaced. The type decides the class:
 * soundfile makes an audio resource.
 */
function fillResources(container: ResourcesContainer, values: readonly NameAndType[]): void {
  const resources = values
    .filter(({ type }) => familyOf(type) === 'resource')
    .map(({ name, type }) => Object.assign(createResource(resourceKindOf(type)), { name }));
  replaceAll(container.resources, resources);
}
