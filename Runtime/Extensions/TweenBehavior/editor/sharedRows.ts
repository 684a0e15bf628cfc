import { defaultEasingNames } from '@core/tables/easings';
import type { Parameter } from '@core/tables/parameters';

export const largeIcon = 'JsPlatform/Extensions/tween_behavior32.png';
export const icons = { icon: 'JsPlatform/Extensions/tween_behavior24.png', smallIcon: largeIcon };

export const legacyEasing: Parameter = {
  type: 'easing',
  label: 'Easing',
  extraInfo: JSON.stringify(defaultEasingNames),
};
export const easing: Parameter = { ...legacyEasing, default: '"linear"', isOptional: false };
export const seconds: Parameter = { type: 'expression', label: 'Duration (in seconds)' };
export const milliseconds: Parameter = { type: 'expression', label: 'Duration (in milliseconds)' };
export const layer: Parameter = { type: 'layer', label: 'Layer', isOptional: true };
export const from: Parameter = { type: 'expression', label: 'From value' };
export const to: Parameter = { type: 'expression', label: 'To value' };
export const exponential: Parameter = {
  type: 'yesorno',
  label: 'Exponential interpolation',
  default: 'no',
  isOptional: false,
};
export const destroy: Parameter = {
  type: 'yesorno',
  label: 'Destroy this object when tween finishes',
  default: 'no',
  isOptional: false,
};
export const sceneTween: Parameter = {
  type: 'identifier',
  label: 'Tween Identifier',
  extraInfo: 'sceneTween',
};
export const objectTween: Parameter = { ...sceneTween, extraInfo: 'objectTween' };
