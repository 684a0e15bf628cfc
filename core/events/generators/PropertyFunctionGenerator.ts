/*
 * Gives a behavior or a custom object one events function that reads a property and one that
 * changes it, and writes or adapts the return action of single functions. Both public entries for
 * properties lead to the same helper: it derives the names, appends the two functions, lets one of
 * two writers fill them by the property's family, and then sees to the entity's own parameters.
 * Callers have to ask canGenerateGetterAndSetter first, as the helper doesn't check whether the
 * names are free. No state is kept between calls; the results go into the entity or function
 * passed in.
 */
import { MetadataProvider } from '../../metadata/MetadataProvider';
import { ValueTypeMetadata } from '../../metadata/ValueTypeMetadata';
import type { Project } from '../../project/Project';
import { eventTypes } from '../../tables/eventTypes';
import { familyOf } from '../../tables/valueTypes';
import { JsPlatform } from '../../vocabulary/JsPlatform';
import { EventsScope } from '../EventsScope';
import type { EventsBasedBehavior } from '../extensions/EventsBasedBehavior';
import { EventsBasedObject } from '../extensions/EventsBasedObject';
import { EventsFunction } from '../extensions/EventsFunction';
import type { EventsFunctionsExtension } from '../extensions/EventsFunctionsExtension';
import { ensureOwnParameters } from '../extensions/ensureOwnParameters';
import type { NamedPropertyDescriptor } from '../properties/NamedPropertyDescriptor';
import { walkEvents } from '../walkEvents';
import { instruction, returnBoolean, returnValue, standardEvent } from './records';

type Entity = EventsBasedBehavior | EventsBasedObject;

/** Generates the getter and setter functions of a property, and skeletons of other functions. */
export class PropertyFunctionGenerator {
  /**
   * True when the property holds a number, a string or a boolean and both names are free. It turns
   * false for the same property once its functions are generated, because they now occupy those
   * names.
   */
  static canGenerateGetterAndSetter(entity: Entity, property: NamedPropertyDescriptor): boolean {
    const { getterName, setterName } = namesFor(property);
    const { eventsFunctions } = entity;
    return (
      familyOfProperty(property) !== undefined &&
      // In events, the getter would take the place of that expression.
      !(
        entity instanceof EventsBasedObject &&
        MetadataProvider.hasEveryObjectExpression(JsPlatform.get(), getterName)
      ) &&
      !eventsFunctions.hasEventsFunctionNamed(getterName) &&
      !eventsFunctions.hasEventsFunctionNamed(setterName)
    );
  }
  static generateBehaviorGetterAndSetter(
    _project: Project,
    extension: EventsFunctionsExtension,
    behavior: EventsBasedBehavior,
    property: NamedPropertyDescriptor,
    _isSharedProperty: boolean,
  ): void {
    generateGetterAndSetter(extension, behavior, property);
  }
  static generateObjectGetterAndSetter(
    _project: Project,
    extension: EventsFunctionsExtension,
    object: EventsBasedObject,
    property: NamedPropertyDescriptor,
  ): void {
    generateGetterAndSetter(extension, object, property);
  }

  /** The skeleton of a condition: it returns true until the user adds conditions. */
  static generateConditionSkeleton(_project: Project, eventsFunction: EventsFunction): void {
    eventsFunction.events.load([standardEvent([], [returnBoolean('yes')])]);
  }
  static generateExpressionSkeleton(_project: Project, eventsFunction: EventsFunction): void {
    // The type is read once, while the skeleton is written. When it changes later,
    // updateReturnActionType has to bring the action in line.
    const isNumber = eventsFunction.expressionType.isNumber();
    eventsFunction.events.load([standardEvent([], [returnValue(isNumber, '')])]);
  }
  /** Makes the events return a number or a string, to match the function's current type. */
  static updateReturnActionType(project: Project, eventsFunction: EventsFunction): void {
    const type = eventsFunction.expressionType.isNumber() ? 'SetReturnNumber' : 'SetReturnString';
    walkEvents(eventsFunction.events, new EventsScope({ project }), {
      instruction: (action) => {
        // Swapping just the type keeps the parameters, so the returned expression survives the
        // change. Other instructions, such as SetReturnBoolean, stay as they are.
        if (action.type === 'SetReturnNumber' || action.type === 'SetReturnString') action.type = type;
      },
    });
  }
}

function familyOfProperty({ type }: NamedPropertyDescriptor): 'number' | 'string' | 'boolean' | undefined {
  // Resources are turned down before their family is looked up, in whatever letter case the type
  // is written.
  if (type.toLowerCase() === 'resource') return undefined;
  const family = familyOf(ValueTypeMetadata.convertPropertyTypeToValueType(type));
  return family === 'number' || family === 'string' || family === 'boolean' ? family : undefined;
}

function namesFor({ name }: NamedPropertyDescriptor) {
  // Only the first letter changes: 'maxSpeed' gives 'MaxSpeed' and 'SetMaxSpeed'. Properties named
  // 'flag' and 'Flag' thus claim the same two functions, and the check refuses whichever comes
  // second.
  const getterName = name.charAt(0).toUpperCase() + name.slice(1);
  return { getterName, setterName: `Set${getterName}` };
}

function generateGetterAndSetter(
  extension: EventsFunctionsExtension,
  entity: Entity,
  property: NamedPropertyDescriptor,
): void {
  const family = familyOfProperty(property);
  // Leaving before the first insertion means that an unsupported property gets no function at all,
  // rather than an empty pair.
  if (!family) return;
  const { eventsFunctions } = entity;
  const { getterName, setterName } = namesFor(property);
  const add = (name: string) => {
    // The current count is the position after the last function, so the setter lands right behind
    // its getter.
    const added = eventsFunctions.insertNewEventsFunction(name, eventsFunctions.getEventsFunctionsCount());
    // Must be set before the writers run, since they build their descriptions and sentences from
    // the full name.
    added.setFullName(property.label || property.name);
    // A nested group changes its separator: 'Look > Colors' becomes 'Look/Colors'.
    added.setGroup(property.group.replaceAll(' > ', '/'));
    return added;
  };
  const [getter, setter] = [add(getterName), add(setterName)];
  // The number of own parameters is also the index of the first parameter after them. With Object
  // and Behavior it is 2, so the setter's sentence refers to _PARAM2_.
  if (family === 'boolean') writeForBoolean(property, getter, setter, eventsFunctions.ownParametersCount);
  else writeForValue(property, getter, setter, family === 'number');
  ensureOwnParameters(extension, entity);
}

function writeForValue(
  { name, description }: NamedPropertyDescriptor,
  getter: EventsFunction,
  setter: EventsFunction,
  isNumber: boolean,
): void {
  // What editors write around it makes it a condition or an expression.
  getter.functionType = EventsFunction.ExpressionAndCondition;
  getter.expressionType.type = isNumber ? 'expression' : 'string';
  getter.description = description || `the ${inSentence(getter)} of the object.`;
  getter.sentence = `the ${inSentence(getter)}`;
  getter.events.load([standardEvent([], [returnValue(isNumber, name)])]);

  setter.functionType = EventsFunction.ActionWithOperator;
  // Ties the setter to its getter by name, so renaming one means updating the other. No parameter
  // is added here, unlike for a boolean, yet the events can use Value.
  setter.getterName = getter.name;
  const type = isNumber ? 'SetNumberVariable' : 'SetStringVariable';
  setter.events.load([standardEvent([], [instruction(type, name, '=', 'Value')])]);
}

function writeForBoolean(
  { name }: NamedPropertyDescriptor,
  getter: EventsFunction,
  setter: EventsFunction,
  valueIndex: number,
): void {
  const isTrue = (variable: string) => instruction('BooleanVariable', variable, 'True');
  getter.functionType = EventsFunction.Condition;
  getter.description = `Check if the ${inSentence(getter)} of the object is true.`;
  getter.sentence = `The ${inSentence(getter)} of _PARAM0_ is true`;
  // No event returns 'no': when the property is false, the function ends without reaching a return
  // action.
  getter.events.load([standardEvent([isTrue(name)], [returnBoolean('yes')])]);

  setter.description = `Change the ${inSentence(getter)} of the object.`;
  setter.sentence = `Change the ${inSentence(getter)} of _PARAM0_: _PARAM${valueIndex}_`;
  // The name has to match the one tested in the first event below, and the parameter has to come
  // right after the own ones for the index in the sentence to hold.
  setter.parameters.addNewParameter('Value').setType('yesorno').setDescription('New value');
  // Two events copy the boolean: the first sets True when Value is true, the second sets False
  // otherwise. The second is a standard event whose type is overridden, which works because type
  // comes after the spread.
  setter.events.load([
    standardEvent([isTrue('Value')], [instruction('SetBooleanVariable', name, 'True')]),
    { ...standardEvent([], [instruction('SetBooleanVariable', name, 'False')]), type: eventTypes.else },
  ]);
}

/**
 * Lowers the first letter to fit inside a sentence: 'Flag' becomes 'flag'. An empty name stays
 * empty.
 */
const inSentence = ({ fullName }: EventsFunction) => fullName.charAt(0).toLowerCase() + fullName.slice(1);
