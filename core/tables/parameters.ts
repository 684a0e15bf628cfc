/** A parameter of a declared instruction or expression. */
export interface Parameter {
  readonly type: string;
  readonly label: string;
  readonly extraInfo?: string;
  /** The default value, as an expression. Parameters without one are required. */
  readonly default?: string;
  /** By default, parameters are optional exactly when they have a default. */
  readonly isOptional?: boolean;
  readonly longDescription?: string;
}
/** By the names that are in braces in the sentence. */
export type Parameters = Readonly<Record<string, Parameter>>;

const ofType =
  (type: string) =>
  (label: string, defaultValue?: string): Parameter => ({ type, label, default: defaultValue });

export const number = ofType('number');
/** A number, too: extensions have it from the start. */
export const expression = ofType('expression');
export const text = ofType('string');
export const yesNo = ofType('yesorno');
export const color = ofType('color');
export const keyboardKey = ofType('keyboardKey');
export const mouseButton = ofType('mouseButton');
export const sceneName = ofType('sceneName');
export const audio = ofType('audioResource');
export const force = ofType('forceMultiplier');

/** A variable itself, with all that is in it. */
export const variable = ofType('variable');
/** Something that holds a single value, and that events can change. */
export const changeable = ofType('variableOrProperty');
/** Something that events only read: in functions, also a parameter. */
export const readable = ofType('variableOrPropertyOrParameter');
/** The name of a child of the variable before it. */
export const childName = (label: string): Parameter => ({ ...text(label), extraInfo: 'childName' });

export const layer = (label = 'Layer'): Parameter => ({ type: 'layer', label, default: '""' });

/** The instances that the event has picked. */
export const objects = (label: string, type = ''): Parameter => ({
  type: 'objectList',
  label,
  extraInfo: type,
});
/** One of the picked instances. */
export const oneObject = (label: string): Parameter => ({ type: 'objectPtr', label });

/** Something that events call by a name of their own: the editor offers the names used so far. */
export const identifier = (label: string, scope: 'scene' | 'object', kind: string): Parameter => ({
  type: 'identifier',
  label,
  extraInfo: scope + kind,
});
export const choice = (label: string, choices: readonly string[], defaultValue?: string): Parameter => ({
  type: 'stringWithSelector',
  label,
  extraInfo: JSON.stringify(choices),
  default: defaultValue,
});
