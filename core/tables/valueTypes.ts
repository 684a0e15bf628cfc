/** The types of parameters and expressions, by what their values are. */

export const objectTypes = [
  'object',
  'objectPtr',
  'objectList',
  'objectListOrEmptyIfJustDeclared',
  'objectListOrEmptyWithoutPicking',
] as const;

const numberTypes = ['number', 'expression', 'numberWithChoices', 'forceMultiplier'] as const;

/** Written as a string expression in events. */
const stringTypes = [
  'string',
  'stringWithSelector',
  'color',
  'easing',
  'externalLayoutName',
  'file',
  'functionParameterName',
  'identifier',
  'keyboardKey',
  'layer',
  'layerEffectName',
  'layerEffectParameterName',
  'leaderboardId',
  'mouseButton',
  'objectAnimationName',
  'objectEffectName',
  'objectEffectParameterName',
  'objectPointName',
  'objectSkinName',
  'sceneName',
] as const;

const booleanTypes = ['boolean', 'yesorno', 'trueorfalse'] as const;

export const variableTypes = [
  'variable',
  'variableOrProperty',
  'variableOrPropertyOrParameter',
  'scenevar',
  'globalvar',
  'objectvar',
] as const;

export const resourceKinds = [
  'audio',
  'image',
  'font',
  'video',
  'json',
  'tilemap',
  'tileset',
  'bitmapFont',
  'model3D',
  'atlas',
  'spine',
  'javascript',
] as const;

/** Older names of parameters that hold an audio resource. */
const olderResourceTypes = ['soundfile', 'musicfile'];

/** The kind of resource that a type stands for. */
export const resourceKindOf = (type: string): string =>
  olderResourceTypes.includes(type) ? 'audio' : type.replace(/Resource$/, '');

/** What a value is, whatever the way in which it is chosen. */
export type ValueFamily = 'number' | 'string' | 'boolean' | 'variable' | 'object' | 'resource';

const families = new Map<string, ValueFamily>([
  ...objectTypes.map((type) => [type, 'object'] as const),
  ...numberTypes.map((type) => [type, 'number'] as const),
  ...stringTypes.map((type) => [type, 'string'] as const),
  ...booleanTypes.map((type) => [type, 'boolean'] as const),
  ...variableTypes.map((type) => [type, 'variable'] as const),
  ...resourceKinds.map((kind) => [`${kind}Resource`, 'resource'] as const),
  ...olderResourceTypes.map((type) => [type, 'resource'] as const),
]);

/** The family of a value type; none for behaviors, operators and what only the generated code receives. */
export const familyOf = (type: string): ValueFamily | undefined => families.get(type);
