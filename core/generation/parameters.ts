import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { parseExpression } from '../parser/parse';
import type { Syntax } from '../parser/syntax';
import { formatCubicBezier, isEasingType } from '../tables/easings';
import { familyOf } from '../tables/valueTypes';
import { type CodePlace, sourcesOf } from './CodePlace';
import { valueCode, type Written } from './expressions';
import { textCode } from './javaScript';
import { GivenObjects, mapCode, type ObjectSource, OwnObject, type Picking } from './objects';
import type { NamedValue } from './Surroundings';
import { finiteCode } from './values';
import { findInstance, findValueOf } from './variables';

/** A parameter's value in the events. */
export interface Argument {
  /** As it was typed. */
  readonly text: string;
  /** As an expression, for those that are one. */
  readonly expression: () => Written;
}
export const argumentOf = (text: string): Argument => ({ text, expression: () => parseExpression(text) });
export const argumentIn = (text: string, root: Syntax): Argument => ({
  text: text.slice(root.start, root.end),
  expression: () => ({ text, root }),
});

export interface CallArguments {
  /** All that are declared, those of the object and the behavior included. */
  readonly parameters: readonly ParameterMetadata[];
  /** One for each; code-only parameters have empty ones. */
  readonly values: readonly Argument[];
  /** The number of leading owner parameters, which aren't passed. */
  readonly ownParametersCount: number;
  /** How the call deals with the objects that it gets. */
  readonly picking: Picking;
  readonly isInverted?: boolean;
  /** The argument that replaces an operator and its value; without it, both are left out. */
  readonly newValue?: string;
  /** Replaces the code of an argument that holds a call, for one that must only be calculated once. */
  readonly keep?: (index: number, code: string) => string;
}

/** The arguments of a call of the runtime. */
export function argumentsCode(call: CallArguments, place: CodePlace): string {
  const { parameters, values, newValue } = call;
  const codes: (string | (() => string))[] = [];
  let objectName = '';
  for (let index = 0; index < parameters.length; index++) {
    const parameter = parameters[index]!;
    const { type, extraInfo } = parameter.valueType;
    const value = values[index] ?? argumentOf('');
    if (familyOf(type) === 'object') objectName = value.text;
    if (index < call.ownParametersCount) continue;
    if (type === 'operator' || type === 'relationalOperator') {
      if (newValue !== undefined) codes.push(newValue);
      if (extraInfo !== 'boolean') index++;
    } else if (type === 'conditionInverted') codes.push(String(call.isInverted ?? false));
    // Written last: its empty list would hide the existing instances from the other arguments.
    else if (type === 'objectListOrEmptyIfJustDeclared')
      codes.push(() => objectsCode(type, value.text, call.picking, place));
    else if (type === 'objectsContext') codes.push(objectsContextCode(call, place));
    else if (type === 'eventsFunctionContext') codes.push(functionContextCode(call, place));
    else {
      const code = argumentCode(parameter, value, call.picking, objectName, place);
      const family = familyOf(type);
      const isKept =
        call.keep && value.text.includes('(') && ['number', 'string', 'variable'].includes(family ?? '');
      // Expressions may calculate with infinite numbers: Min(5, 1 / 0) is 5.
      const passed = family === 'number' && (isKept || call.picking !== 'look') ? finiteCode(code) : code;
      codes.push(isKept ? call.keep(index, passed) : passed);
    }
  }
  return codes.map((code) => (typeof code === 'string' ? code : code())).join(', ');
}

const isGiven = (source: ObjectSource) => source instanceof GivenObjects || source instanceof OwnObject;
function objectsContextCode({ parameters, values }: CallArguments, place: CodePlace): string {
  const index = parameters.findIndex(({ valueType }) => valueType.isObject());
  const sources = sourcesOf(values[index]?.text ?? '', place);
  const areGiven = sources.length > 0 && sources.every(isGiven);
  return place.code.script.surroundings.objectsContext(place.code, areGiven);
}

/** A function made of events learns which of its objects the calling one was given. */
function functionContextCode(call: CallArguments, place: CodePlace): string {
  const { code } = place;
  const context = code.script.surroundings.functionContext(code);
  const passed = call.parameters.flatMap(({ valueType }, index) =>
    index >= call.ownParametersCount && valueType.isObject()
      ? sourcesOf(call.values[index]?.text ?? '', place).filter(isGiven)
      : [],
  );
  const names = [...new Set(passed)].map(({ name }) => textCode(name));
  return names.length > 0 ? `${context}.passOn(${names.join(', ')})` : context;
}

export function argumentCode(
  parameter: ParameterMetadata,
  given: Argument,
  picking: Picking,
  objectName: string,
  place: CodePlace,
): string {
  const { code } = place;
  const { surroundings } = code.script;
  const { type, defaultValue } = parameter.valueType;
  const value = given.text.trim() === '' && defaultValue ? argumentOf(defaultValue) : given;
  switch (familyOf(type)) {
    case 'number':
      return valueCode(value.expression(), 'number', place);
    case 'string': {
      const { expression } = isEasingType(parameter.valueType) ? withCurve(value, place) : value;
      return valueCode(expression(), 'string', place);
    }
    case 'boolean':
      return String(['yes', 'True', 'true'].includes(value.text));
    case 'variable':
      return variableCode(variableArgument(value, type, place, objectName));
    case 'object':
      return objectsCode(type, value.text, picking, place);
    case 'resource':
      return surroundings.resourceName(value.text, code);
    case undefined:
      break;
  }
  switch (type) {
    case 'currentScene':
      return surroundings.scene(code);
    case 'currentContainer':
      return surroundings.container(code);
    case 'behavior':
      return surroundings.behaviorName(value.text, objectName, code);
    default:
      return textCode(value.text);
  }
}

/** Games find named easings in the project only, so those of an extension are passed as curves. */
function withCurve(value: Argument, { scope }: CodePlace): Argument {
  const easings = scope.place.extension?.namedEasings.easings;
  const easing = easings?.find(({ name }) => value.text.trim() === textCode(name));
  return easing
    ? argumentOf(textCode(formatCubicBezier([easing.x1, easing.y1, easing.x2, easing.y2])))
    : value;
}

/** The variable, property or parameter that was chosen for a parameter. */
export function variableArgument(
  value: Argument,
  type: string,
  place: CodePlace,
  objectName: string,
): NamedValue {
  const { text, root } = value.expression();
  return root.kind === 'path'
    ? findValueOf({ text, root }, type, place, objectName)
    : { kind: 'variable', code: 'new vnrt.Variable()' };
}
const variableCode = (value: NamedValue): string =>
  value.kind === 'variable' ? value.code : `new vnrt.Variable({ value: ${value.read} })`;

function objectsCode(type: string, name: string, picking: Picking, place: CodePlace): string {
  if (type === 'objectPtr') {
    const { code, isCertain } = findInstance(name, place);
    return isCertain ? code : `${code} ?? null`;
  }
  const created = { objectListOrEmptyIfJustDeclared: 'create', objectListOrEmptyWithoutPicking: 'mention' };
  const special = created[type as keyof typeof created] as Picking | undefined;
  return mapCode(place.code, sourcesOf(name, place), picking === 'look' ? 'look' : (special ?? picking));
}
