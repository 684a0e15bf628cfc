import type { InstructionRow, ParameterRow } from '@core/tables/instructionTable';
import {
  destroy,
  easing,
  exponential,
  from,
  icons,
  largeIcon,
  milliseconds,
  objectTween,
  seconds,
  to,
} from './sharedRows';

const place = { group: 'Variables', ...icons };

const variableTweens: InstructionRow[] = [
  {
    kind: 'action',
    name: 'AddObjectVariableTween',
    fullName: 'Add object variable tween',
    description: 'Add a tween animation for an object variable.',
    sentence:
      'Tween the variable _PARAM3_ of _PARAM0_ from _PARAM4_ to _PARAM5_ with easing _PARAM6_ over _PARAM7_ms as _PARAM2_',
    ...place,
    parameters: [
      objectTween,
      { type: 'objectvar', label: 'Object variable' },
      from,
      to,
      easing,
      milliseconds,
      destroy,
    ],
    call: 'addVariableTween',
    isHidden: true,
  },
  {
    kind: 'action',
    name: 'AddObjectVariableTween2',
    fullName: 'Tween a number in an object variable',
    description: "Tweens an object variable's numeric value from its current value to a new one.",
    sentence:
      'Tween the variable _PARAM3_ of _PARAM0_ to _PARAM4_ with easing _PARAM5_ over _PARAM6_ms as _PARAM2_',
    ...place,
    parameters: [
      objectTween,
      { type: 'objectvar', label: 'Object variable' },
      to,
      easing,
      milliseconds,
      destroy,
    ],
    call: 'addVariableTween2',
    isHidden: true,
  },
  {
    kind: 'scopedAction',
    name: 'AddObjectVariableTween3',
    fullName: 'Tween a number in an object variable',
    description: "Tweens an object variable's numeric value from its current value to a new one.",
    sentence:
      'Tween the variable _PARAM3_ of _PARAM0_ to _PARAM4_ with easing _PARAM5_ over _PARAM6_ seconds as _PARAM2_',
    ...place,
    parameters: [objectTween, { type: 'objectvar', label: 'Object variable' }, to, easing, seconds, destroy],
    call: 'addVariableTween3',
  },
  {
    kind: 'scopedAction',
    name: 'AddObjectValueTween',
    fullName: 'Tween an object value',
    description: 'Tweens an object value that can be use with the object expression Tween::Value.',
    sentence:
      'Tween the value of _PARAM0_ from _PARAM3_ to _PARAM4_ with easing _PARAM5_ over _PARAM6_ seconds as _PARAM2_',
    ...place,
    parameters: [objectTween, from, to, easing, seconds, exponential, destroy],
    call: 'addValueTween',
  },
];

const target = (label: string): ParameterRow => ({ type: 'expression', label });
const fromCenter: ParameterRow = {
  type: 'yesorno',
  label: 'Scale from the center of the object',
  default: 'no',
  isOptional: false,
};
const effectProperty: ParameterRow[] = [
  { type: 'objectEffectName', label: 'Effect name' },
  { type: 'objectEffectParameterName', label: 'Property name' },
];
const toColor: ParameterRow = { type: 'color', label: 'To color' };

/** A tween of a property. `goal` says where it ends, and shows the parameters from `_PARAM3_` on. */
function propertyTween(
  name: string,
  subject: string,
  parameters: ParameterRow[],
  { goal = 'to _PARAM3_', after = [] as ParameterRow[] } = {},
): InstructionRow {
  const easingIndex = 3 + parameters.length;
  return {
    kind: 'scopedAction',
    name: `AddObject${name}Tween`,
    fullName: `Tween object ${subject}`,
    description: `Tweens the ${subject} of an object from its current value to a new one.`,
    sentence: `Tween the ${subject} of _PARAM0_ ${goal} with easing _PARAM${easingIndex}_ over _PARAM${easingIndex + 1}_ seconds as _PARAM2_`,
    ...icons,
    group: 'Object properties',
    parameters: [objectTween, ...parameters, easing, seconds, destroy, ...after],
    call: `add${name}Tween`,
  };
}

const effectGoal = { goal: '(_PARAM5_ of _PARAM4_) to _PARAM3_' };
const propertyTweens = [
  propertyTween('Position', 'position', [target('To X'), target('To Y')], { goal: 'to _PARAM3_;_PARAM4_' }),
  propertyTween('PositionX', 'X position', [target('To X')]),
  propertyTween('PositionY', 'Y position', [target('To Y')]),
  propertyTween('PositionZ', 'Z position', [target('To Z')]),
  propertyTween('Angle', 'angle', [target('To angle (in degrees)')]),
  propertyTween('RotationX', 'rotation on the X axis', [target('To angle (in degrees)')]),
  propertyTween('RotationY', 'rotation on the Y axis', [target('To angle (in degrees)')]),
  propertyTween('Width', 'width', [target('To width')]),
  propertyTween('Height', 'height', [target('To height')]),
  propertyTween('Depth', 'depth', [target('To depth')]),
  propertyTween('Scale', 'scale', [target('To scale')], { after: [fromCenter] }),
  propertyTween('ScaleX', 'X scale', [target('To scale')], { after: [fromCenter] }),
  propertyTween('ScaleY', 'Y scale', [target('To scale')], { after: [fromCenter] }),
  propertyTween('Opacity', 'opacity', [target('To opacity (0 to 255)')]),
  propertyTween('Color', 'color', [toColor]),
  propertyTween('CharacterSize', 'text size', [target('To character size')]),
  propertyTween('NumberEffectProperty', 'number effect property', [to, ...effectProperty], effectGoal),
  propertyTween('ColorEffectProperty', 'color effect property', [toColor, ...effectProperty], effectGoal),
];

const ofTween = { ...icons, group: 'Playback', parameters: [objectTween] };
const controls: InstructionRow[] = [
  {
    kind: 'scopedCondition',
    name: 'Exists',
    fullName: 'Tween exists',
    description: 'Check if the tween exists.',
    sentence: 'Tween _PARAM2_ on _PARAM0_ exists',
    ...ofTween,
    call: 'exists',
  },
  {
    kind: 'scopedCondition',
    name: 'IsPlaying',
    fullName: 'Tween is playing',
    description: 'Check if the tween is currently playing.',
    sentence: 'Tween _PARAM2_ on _PARAM0_ is playing',
    ...ofTween,
    call: 'isPlaying',
  },
  {
    kind: 'scopedCondition',
    name: 'HasFinished',
    fullName: 'Tween finished playing',
    description: 'Check if the tween has finished playing.',
    sentence: 'Tween _PARAM2_ on _PARAM0_ has finished playing',
    ...ofTween,
    call: 'hasFinished',
  },
  {
    kind: 'scopedAction',
    name: 'PauseTween',
    fullName: 'Pause a tween',
    description: 'Pause the running tween.',
    sentence: 'Pause the tween _PARAM2_ on _PARAM0_',
    ...ofTween,
    call: 'pauseTween',
  },
  {
    kind: 'scopedAction',
    name: 'StopTween',
    fullName: 'Stop a tween',
    description: 'Stop the running tween.',
    sentence: 'Stop the tween _PARAM2_ on _PARAM0_ (jump to the end: _PARAM3_)',
    ...ofTween,
    parameters: [objectTween, { type: 'yesorno', label: 'Jump to the end' }],
    call: 'stopTween',
  },
  {
    kind: 'scopedAction',
    name: 'ResumeTween',
    fullName: 'Resume a tween',
    description: 'Resume the paused tween.',
    sentence: 'Resume the tween _PARAM2_ on _PARAM0_',
    ...ofTween,
    call: 'resumeTween',
  },
  {
    kind: 'scopedAction',
    name: 'RemoveTween',
    fullName: 'Remove a tween',
    description: 'Remove the tween from the object.',
    sentence: 'Remove the tween _PARAM2_ from _PARAM0_',
    ...ofTween,
    call: 'removeTween',
  },
  {
    kind: 'readOnlyValue',
    name: 'Progress',
    fullName: 'Tween progress',
    description: 'the progress of a tween (between 0.0 and 1.0)',
    sentence: 'the progress of the tween _PARAM2_',
    ...ofTween,
    icon: largeIcon,
    call: 'getProgress',
  },
  {
    kind: 'number',
    name: 'Value',
    fullName: 'Tween value',
    description: 'Return the value of a tween. It is always 0 for tweens with several values.',
    ...ofTween,
    icon: largeIcon,
    call: 'getValue',
  },
];

export const objectInstructions = [...variableTweens, ...propertyTweens, ...controls];
