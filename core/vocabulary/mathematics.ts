import { number, type Parameters } from '../tables/parameters';
import type { Entry } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

const ofOne = (name: string, help: string, call: string): Entry => ({
  name,
  help,
  parameters: { value: number('Number') },
  call,
});
const ofTwo = (name: string, help: string, call: string, first: string, second: string): Entry => ({
  name,
  help,
  parameters: { first: number(first), second: number(second) },
  call,
});

const twoPositions: Parameters = {
  x1: number('First X position'),
  y1: number('First Y position'),
  x2: number('Second X position'),
  y2: number('Second Y position'),
};

export const mathematics: ExtensionDeclaration = {
  name: 'BuiltinMathematics',
  fullName: 'Mathematical tools',
  help: 'Random numbers, rounding, angles, distances and the usual functions.',
  category: 'Advanced',
  icon: 'res/actions/calculator_black.svg',
  helpPath: '/all-features/expressions-reference',
  sections: [
    {
      group: 'Random',
      icon: 'res/actions/dice_black.svg',
      context: 'none',
      numbers: {
        Random: {
          name: 'Random integer',
          help: 'Return a whole number from 0 to the maximum, both included.',
          parameters: { maximum: number('Maximum value') },
          call: 'vnrt.random',
        },
        RandomInRange: {
          name: 'Random integer between two numbers',
          help: 'Return a whole number from the minimum to the maximum, both included.',
          parameters: { minimum: number('Minimum value'), maximum: number('Maximum value') },
          call: 'vnrt.randomInRange',
        },
        RandomFloat: {
          name: 'Random number with decimals',
          help: 'Return any number from 0 to the maximum, such as 2.37.',
          parameters: { maximum: number('Maximum value') },
          call: 'vnrt.randomFloat',
        },
        RandomFloatInRange: {
          name: 'Random number with decimals between two numbers',
          help: 'Return any number from the minimum to the maximum, such as 2.37.',
          parameters: { minimum: number('Minimum value'), maximum: number('Maximum value') },
          call: 'vnrt.randomFloatInRange',
        },
      },
    },
    {
      group: 'Rounding and limits',
      icon: 'res/actions/calculator_black.svg',
      tools: 'math',
      context: 'none',
      numbers: {
        Round: ofOne('Round', 'Return the nearest whole number.', 'Math.round'),
        RoundTo: {
          name: 'Round to decimals',
          help: 'Return a number rounded to some digits after the decimal point.',
          parameters: { value: number('Number'), decimals: number('Number of digits', '0') },
          call: 'roundTo',
        },
        Floor: ofOne('Round down', 'Return the next whole number down: 2 for 2.9.', 'Math.floor'),
        Ceil: ofOne('Round up', 'Return the next whole number up: 3 for 2.1.', 'Math.ceil'),
        Abs: ofOne('Absolute value', 'Return the number without its sign: 5 for -5.', 'Math.abs'),
        Sign: ofOne('Sign', 'Return 1 for a number above 0, -1 for one below, and 0 for 0.', 'Math.sign'),
        Min: ofTwo(
          'Minimum',
          'Return the smaller of two numbers.',
          'Math.min',
          'First number',
          'Second number',
        ),
        Max: ofTwo(
          'Maximum',
          'Return the larger of two numbers.',
          'Math.max',
          'First number',
          'Second number',
        ),
        Clamp: {
          name: 'Clamp between two numbers',
          help: 'Return a number, but never less than the minimum or more than the maximum.',
          parameters: { value: number('Number'), minimum: number('Minimum'), maximum: number('Maximum') },
          call: 'clamp',
        },
        Mod: ofTwo(
          'Modulo',
          'Return what remains after a division: 2 when 5 is divided by 3.',
          'mod',
          'Dividend',
          'Divisor',
        ),
        Lerp: {
          name: 'Linear interpolation',
          help: 'Return a number on the way from one to another: the first at 0, the second at 1, halfway at 0.5.',
          parameters: {
            from: number('First number'),
            to: number('Second number'),
            weight: number('How far along the way, from 0 to 1'),
          },
          call: 'lerp',
        },
      },
    },
    {
      group: 'Angles and distances',
      icon: 'res/actions/rotate24_black.png',
      tools: 'math',
      context: 'none',
      numbers: {
        DistanceBetweenPositions: {
          name: 'Distance between two positions',
          help: 'Return the distance between two positions, in pixels.',
          parameters: twoPositions,
          call: 'getDistance',
        },
        AngleBetweenPositions: {
          name: 'Angle between two positions',
          help: 'Return the direction from the first position to the second, in degrees.',
          parameters: twoPositions,
          call: 'getAngle',
        },
        AngleDifference: ofTwo(
          'Difference between two angles',
          'Return how far the second angle is ahead of the first one, from -180 to 180 degrees.',
          'getAngleDifference',
          'First angle, in degrees',
          'Second angle, in degrees',
        ),
        XFromAngleAndDistance: ofTwo(
          'X position from angle and distance',
          'Return how far something gets on the X axis when it moves a distance at an angle.',
          'getXFromAngleAndDistance',
          'Angle, in degrees',
          'Distance',
        ),
        YFromAngleAndDistance: ofTwo(
          'Y position from angle and distance',
          'Return how far something gets on the Y axis when it moves a distance at an angle.',
          'getYFromAngleAndDistance',
          'Angle, in degrees',
          'Distance',
        ),
        ToRad: ofOne('Degrees to radians', 'Return an angle given in degrees as radians.', 'toRadians'),
        ToDeg: ofOne('Radians to degrees', 'Return an angle given in radians as degrees.', 'toDegrees'),
      },
    },
    {
      group: 'Functions',
      icon: 'res/actions/calculator_black.svg',
      context: 'none',
      numbers: {
        Sqrt: ofOne('Square root', 'Return the square root of a number.', 'Math.sqrt'),
        Pow: ofTwo(
          'Power',
          'Return a number multiplied by itself: 2 to the power of 3 is 2 * 2 * 2.',
          'Math.pow',
          'Number',
          'Exponent',
        ),
        Exp: ofOne('Exponential', 'Return e to the power of a number.', 'Math.exp'),
        Log: ofOne('Logarithm', 'Return the natural logarithm of a number.', 'Math.log'),
        Log10: ofOne('Logarithm (base 10)', 'Return the logarithm of a number to the base 10.', 'Math.log10'),
        Log2: ofOne('Logarithm (base 2)', 'Return the logarithm of a number to the base 2.', 'Math.log2'),
        Sin: ofOne(
          'Sine',
          'Return the sine of an angle in radians. ToRad turns degrees into radians.',
          'Math.sin',
        ),
        Cos: ofOne(
          'Cosine',
          'Return the cosine of an angle in radians. ToRad turns degrees into radians.',
          'Math.cos',
        ),
        Tan: ofOne(
          'Tangent',
          'Return the tangent of an angle in radians. ToRad turns degrees into radians.',
          'Math.tan',
        ),
        Asin: ofOne('Arcsine', 'Return the angle, in radians, whose sine is the number.', 'Math.asin'),
        Acos: ofOne('Arccosine', 'Return the angle, in radians, whose cosine is the number.', 'Math.acos'),
        Atan: ofOne('Arctangent', 'Return the angle, in radians, whose tangent is the number.', 'Math.atan'),
        Atan2: ofTwo(
          'Arctangent of two numbers',
          'Return the direction of the point X; Y as seen from 0; 0, in radians.',
          'Math.atan2',
          'Y',
          'X',
        ),
        Pi: { name: 'Pi', help: 'Return the number Pi (3.1415...).', call: 'vnrt.evtTools.math.getPi' },
      },
    },
  ],
};
