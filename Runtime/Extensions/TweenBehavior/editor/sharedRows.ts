import { defaultEasingNames } from '@core/tables/easings';
import type { ParameterRow } from '@core/tables/instructionTable';

export const largeIcon = 'JsPlatform/Extensions/tween_behavior32.png';
export const icons = { icon: 'JsPlatform/Extensions/tween_behavior24.png', smallIcon: largeIcon };

export const legacyEasing: ParameterRow = {
  type: 'easing',
  label: 'Easing',
  extraInfo: JSON.stringify(defaultEasingNames),
};
export const easing: ParameterRow = { ...legacyEasing, default: '"linear"', isOptional: false };
export const seconds: ParameterRow = { type: 'expression', label: 'Duration (in seconds)' };
export const milliseconds: ParameterRow = { type: 'expression', label: 'Duration (in milliseconds)' };
export const layer: ParameterRow = { type: 'layer', label: 'Layer', isOptional: true };
export const from: ParameterRow = { type: 'expression', label: 'From value' };
export const to: ParameterRow = { type: 'expression', label: 'To value' };
export const exponential: ParameterRow = {
  type: 'yesorno',
  label: 'Exponential interpolation',
  default: 'no',
  isOptional: false,
};
export const destroy: ParameterRow = {
  type: 'yesorno',
  label: 'Destroy this object when tween finishes',
  default: 'no',
  isOptional: false,
};
export const sceneTween: ParameterRow = {
  type: 'identifier',
  label: 'Tween Identifier',
  extraInfo: 'sceneTween',
};
export const objectTween: ParameterRow = { ...sceneTween, extraInfo: 'objectTween' };
