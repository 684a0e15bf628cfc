import type { Entry, ExtensionDeclaration } from './declarations';
import { number, type Parameters } from './parameters';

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
          name: 'Random integer in range',
          help: 'Return a whole number from the minimum to the maximum, both included.',
          parameters: { minimum: number('Minimum value'), maximum: number('Maximum value') },
          call: 'vnrt.randomInRange',
        },
        RandomFloat: {
          name: 'Random float',
          help: 'Return a number from 0 to the maximum, with decimals.',
          parameters: { maximum: number('Maximum value') },
          call: 'vnrt.randomFloat',
        },
        RandomFloatInRange: {
          name: 'Random float in range',
          help: 'Return a number from the minimum to the maximum, with decimals.',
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
          help: 'Return a number with as many digits after the decimal point as wanted.',
          parameters: { value: number('Number'), decimals: number('Number of digits', '0') },
          call: 'roundTo',
        },
        Floor: ofOne('Round down', 'Return the nearest whole number below.', 'Math.floor'),
        Ceil: ofOne('Round up', 'Return the nearest whole number above.', 'Math.ceil'),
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
          name: 'Clamp (restrict a value to a range)',
          help: 'Return the number, or the nearest end of the range when it lies outside.',
          parameters: { value: number('Number'), minimum: number('Minimum'), maximum: number('Maximum') },
          call: 'clamp',
        },
        Mod: ofTwo('Modulo', 'Return the rest of a division: 2 for 5 and 3.', 'mod', 'Dividend', 'Divisor'),
        Lerp: {
          name: 'Linear interpolation',
          help: 'Return a number between two others: the first one at 0, the second one at 1, the middle at 0.5.',
          parameters: {
            from: number('First number'),
            to: number('Second number'),
            weight: number('Position between the two, from 0 to 1'),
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
          help: 'Return the angle in which the second position lies from the first one, in degrees.',
          parameters: twoPositions,
          call: 'getAngle',
        },
        AngleDifference: ofTwo(
          'Difference between two angles',
          'Return how far the first angle is ahead of the second one, from -180 to 180 degrees.',
          'getAngleDifference',
          'First angle, in degrees',
          'Second angle, in degrees',
        ),
        XFromAngleAndDistance: ofTwo(
          'X position from angle and distance',
          'Return how far something moves on the X axis when it goes a distance in the direction of an angle.',
          'getXFromAngleAndDistance',
          'Angle, in degrees',
          'Distance',
        ),
        YFromAngleAndDistance: ofTwo(
          'Y position from angle and distance',
          'Return how far something moves on the Y axis when it goes a distance in the direction of an angle.',
          'getYFromAngleAndDistance',
          'Angle, in degrees',
          'Distance',
        ),
        ToRad: ofOne('Degrees to radians', 'Return an angle in radians.', 'toRadians'),
        ToDeg: ofOne('Radians to degrees', 'Return an angle in degrees.', 'toDegrees'),
      },
    },
    {
      group: 'Functions',
      icon: 'res/actions/calculator_black.svg',
      context: 'none',
      numbers: {
        Sqrt: ofOne('Square root', 'Return the square root of a number.', 'Math.sqrt'),
        Pow: ofTwo('Power', 'Return a number to the power of another one.', 'Math.pow', 'Number', 'Exponent'),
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
        Asin: ofOne('Arcsine', 'Return the angle, in radians, that has a sine.', 'Math.asin'),
        Acos: ofOne('Arccosine', 'Return the angle, in radians, that has a cosine.', 'Math.acos'),
        Atan: ofOne('Arctangent', 'Return the angle, in radians, that has a tangent.', 'Math.atan'),
        Atan2: ofTwo(
          'Arctangent of two numbers',
          'Return the angle, in radians, in which the point X; Y lies.',
          'Math.atan2',
          'Y',
          'X',
        ),
        Pi: { name: 'Pi', help: 'Return the number Pi (3.1415...).', call: 'vnrt.evtTools.math.getPi' },
      },
    },
  ],
};
