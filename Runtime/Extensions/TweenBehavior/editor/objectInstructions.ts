import { color, type Parameters, yesNo } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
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

const variableTweens: Section[] = [
  {
    ...place,
    isUnscoped: true,
    actions: {
      AddObjectVariableTween: {
        name: 'Add object variable tween',
        help: 'Add a tween animation for an object variable.',
        sentence:
          'Tween the variable {objectVariable} of {object} from {from} to {to} with easing {easing} over {milliseconds}ms as {objectTween}',
        parameters: {
          objectTween,
          objectVariable: { type: 'objectvar', label: 'Object variable' },
          from,
          to,
          easing,
          milliseconds,
          destroy,
        },
        isHidden: true,
        call: 'addVariableTween',
      },
      AddObjectVariableTween2: {
        name: 'Tween a number in an object variable',
        help: "Tweens an object variable's numeric value from its current value to a new one.",
        sentence:
          'Tween the variable {objectVariable} of {object} to {to} with easing {easing} over {milliseconds}ms as {objectTween}',
        parameters: {
          objectTween,
          objectVariable: { type: 'objectvar', label: 'Object variable' },
          to,
          easing,
          milliseconds,
          destroy,
        },
        isHidden: true,
        call: 'addVariableTween2',
      },
    },
  },
  {
    ...place,
    actions: {
      AddObjectVariableTween3: {
        name: 'Tween a number in an object variable',
        help: "Tweens an object variable's numeric value from its current value to a new one.",
        sentence:
          'Tween the variable {objectVariable} of {object} to {to} with easing {easing} over {seconds} seconds as {objectTween}',
        parameters: {
          objectTween,
          objectVariable: { type: 'objectvar', label: 'Object variable' },
          to,
          easing,
          seconds,
          destroy,
        },
        call: 'addVariableTween3',
      },
      AddObjectValueTween: {
        name: 'Tween an object value',
        help: 'Tweens an object value that can be use with the object expression Tween::Value.',
        sentence:
          'Tween the value of {object} from {from} to {to} with easing {easing} over {seconds} seconds as {objectTween}',
        parameters: { objectTween, from, to, easing, seconds, exponential, destroy },
        call: 'addValueTween',
      },
    },
  },
];

const target = (label: string): Parameters => ({ target: { type: 'expression', label } });
const toColor: Parameters = { target: color('To color') };
const fromCenter: Parameters = {
  fromCenter: { ...yesNo('Scale from the center of the object', 'no'), isOptional: false },
};

/** A tween of a property. `goal` says where it ends. */
const propertyTween = (
  name: string,
  subject: string,
  parameters: Parameters,
  { goal = 'to {target}', after = {} as Parameters } = {},
): Section => ({
  ...icons,
  group: 'Object properties',
  actions: {
    [`AddObject${name}Tween`]: {
      name: `Tween object ${subject}`,
      help: `Tweens the ${subject} of an object from its current value to a new one.`,
      sentence: `Tween the ${subject} of {object} ${goal} with easing {easing} over {seconds} seconds as {objectTween}`,
      parameters: { objectTween, ...parameters, easing, seconds, destroy, ...after },
      call: `add${name}Tween`,
    },
  },
});

const effectProperty: Parameters = {
  effect: { type: 'objectEffectName', label: 'Effect name' },
  property: { type: 'objectEffectParameterName', label: 'Property name' },
};
const effectGoal = { goal: '({property} of {effect}) to {target}' };
const propertyTweens = [
  propertyTween(
    'Position',
    'position',
    { x: { type: 'expression', label: 'To X' }, y: { type: 'expression', label: 'To Y' } },
    { goal: 'to {x};{y}' },
  ),
  propertyTween('PositionX', 'X position', target('To X')),
  propertyTween('PositionY', 'Y position', target('To Y')),
  propertyTween('PositionZ', 'Z position', target('To Z')),
  propertyTween('Angle', 'angle', target('To angle (in degrees)')),
  propertyTween('RotationX', 'rotation on the X axis', target('To angle (in degrees)')),
  propertyTween('RotationY', 'rotation on the Y axis', target('To angle (in degrees)')),
  propertyTween('Width', 'width', target('To width')),
  propertyTween('Height', 'height', target('To height')),
  propertyTween('Depth', 'depth', target('To depth')),
  propertyTween('Scale', 'scale', target('To scale'), { after: fromCenter }),
  propertyTween('ScaleX', 'X scale', target('To scale'), { after: fromCenter }),
  propertyTween('ScaleY', 'Y scale', target('To scale'), { after: fromCenter }),
  propertyTween('Opacity', 'opacity', target('To opacity (0 to 255)')),
  propertyTween('Color', 'color', toColor),
  propertyTween('CharacterSize', 'text size', target('To character size')),
  propertyTween(
    'NumberEffectProperty',
    'number effect property',
    { target: to, ...effectProperty },
    effectGoal,
  ),
  propertyTween(
    'ColorEffectProperty',
    'color effect property',
    { ...toColor, ...effectProperty },
    effectGoal,
  ),
];

const controls: Section[] = [
  {
    ...icons,
    group: 'Playback',
    conditions: {
      Exists: {
        name: 'Tween exists',
        help: 'Check if the tween exists.',
        sentence: 'Tween {objectTween} on {object} exists',
        parameters: { objectTween },
        call: 'exists',
      },
      IsPlaying: {
        name: 'Tween is playing',
        help: 'Check if the tween is currently playing.',
        sentence: 'Tween {objectTween} on {object} is playing',
        parameters: { objectTween },
        call: 'isPlaying',
      },
      HasFinished: {
        name: 'Tween finished playing',
        help: 'Check if the tween has finished playing.',
        sentence: 'Tween {objectTween} on {object} has finished playing',
        parameters: { objectTween },
        call: 'hasFinished',
      },
    },
    actions: {
      PauseTween: {
        name: 'Pause a tween',
        help: 'Pause the running tween.',
        sentence: 'Pause the tween {objectTween} on {object}',
        parameters: { objectTween },
        call: 'pauseTween',
      },
      StopTween: {
        name: 'Stop a tween',
        help: 'Stop the running tween.',
        sentence: 'Stop the tween {objectTween} on {object} (jump to the end: {jumpToTheEnd})',
        parameters: { objectTween, jumpToTheEnd: yesNo('Jump to the end') },
        call: 'stopTween',
      },
      ResumeTween: {
        name: 'Resume a tween',
        help: 'Resume the paused tween.',
        sentence: 'Resume the tween {objectTween} on {object}',
        parameters: { objectTween },
        call: 'resumeTween',
      },
      RemoveTween: {
        name: 'Remove a tween',
        help: 'Remove the tween from the object.',
        sentence: 'Remove the tween {objectTween} from {object}',
        parameters: { objectTween },
        call: 'removeTween',
      },
    },
  },
  {
    ...icons,
    group: 'Playback',
    icon: largeIcon,
    values: {
      Progress: {
        name: 'Tween progress',
        subject: 'the progress of a tween (between 0.0 and 1.0)',
        sentence: 'the progress of the tween {objectTween}',
        parameters: { objectTween },
        get: 'getProgress',
      },
    },
    numbers: {
      Value: {
        name: 'Tween value',
        help: 'Return the value of a tween. It is always 0 for tweens with several values.',
        parameters: { objectTween },
        call: 'getValue',
      },
    },
  },
];

export const objectInstructions = [...variableTweens, ...propertyTweens, ...controls];
