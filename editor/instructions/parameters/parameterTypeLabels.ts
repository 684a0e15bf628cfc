import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';

const labelledTypes: [MessageDescriptor, ...types: string[]][] = [
  [msg('Mouse button'), 'mouse', 'mouseButton'],
  [msg('Object'), 'object'],
  [msg('Relational operator'), 'relationalOperator'],
  [msg('Operator'), 'operator'],
  [msg('Yes or No'), 'yesorno'],
  [msg('True or False'), 'trueorfalse'],
  [msg('Number'), 'expression', 'number', 'numberWithChoices'],
  [msg('String'), 'string', 'stringWithSelector'],
  [msg('Easing'), 'easing'],
  [msg('Behavior'), 'behavior'],
  [msg('Variable'), 'anyvar'],
  [msg('Scene variable'), 'scenevar'],
  [msg('Global variable'), 'globalvar'],
  [msg('Object variable'), 'objectvar'],
  [msg('Layer'), 'layer'],
  [msg('Keyboard key'), 'key', 'keyboardKey'],
  [msg('Audio resource'), 'musicfile', 'soundfile', 'audioResource'],
  [msg('Image resource'), 'imageResource'],
  [msg('Video resource'), 'videoResource'],
  [msg('Bitmap font resource'), 'bitmapFontResource'],
  [msg('Font resource'), 'fontResource'],
  [msg('JSON resource'), 'jsonResource'],
  [msg('Tile map resource'), 'tilemapResource'],
  [msg('Atlas resource'), 'atlasResource'],
  [msg('Spine skeleton resource'), 'spineResource'],
  [msg('Color'), 'color'],
  [msg('Instant or permanent force'), 'forceMultiplier'],
  [msg('Scene name'), 'sceneName'],
  [msg('Layer effect name'), 'layerEffectName'],
  [msg('Layer effect property name'), 'layerEffectParameterName'],
  [msg('Object effect name'), 'objectEffectName'],
  [msg('Object effect property name'), 'objectEffectParameterName'],
  [msg('Object point name'), 'objectPointName'],
  [msg('Object animation name'), 'objectAnimationName'],
  [msg('Object skin name'), 'objectSkinName'],
  [msg('Parameter name'), 'functionParameterName'],
  [msg('Name of the external layout'), 'externalLayoutName'],
  [msg('Identifier'), 'identifier'],
];

const parameterTypeLabels = new Map(
  labelledTypes.flatMap(([label, ...types]) => types.map((type) => [type, label] as const)),
);

export const getUserFriendlyTypeName = (type: string): MessageDescriptor | null =>
  parameterTypeLabels.get(vn.ParameterMetadata.isObject(type) ? 'object' : type) ?? null;

/** The translated label, or the type itself when it has none. */
export function getParameterTypeText(type: string): string {
  const label = getUserFriendlyTypeName(type);
  return label ? i18n._(label) : type;
}
