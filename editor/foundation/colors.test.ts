/*
 * Checks the colour conversions against fixed values, mostly one orange in each of its written
 * forms. Further cases cover components out of range, texts that are no colour, what users type,
 * brightness and the hue sectors.
 */
import { expect, it } from 'vitest';
import * as colors from './colors';

it('reads and writes the same colour in all its forms', () => {
  expect(colors.rgbStringToRgbColor('"255;128;0"')).toEqual({ r: 255, g: 128, b: 0, a: 1 });
  expect(colors.hexStringToRgbColor('#ff8000')).toEqual({ r: 255, g: 128, b: 0, a: 255 });
  expect(colors.rgbStringToHexNumber('255;128;0')).toBe(0xff8000);
  expect(colors.rgbStringToHexString('255;128;0')).toBe('#ff8000');
  expect(colors.hexNumberToRgbString(0xff8000)).toBe('255;128;0');
  expect(colors.colorStringToHexNumber('255;128;0')).toBe(0xff8000);
  expect(colors.colorStringToHexNumber('#ff8000')).toBe(0xff8000);
  expect(colors.colorStringToRgbString('#ff8000')).toBe('255;128;0');
  expect(colors.rgbToHexString(0, 0, 255)).toBe('#0000ff');
  // Each component is clamped before it is shifted into place: 300 becomes 255 and -1 becomes 0,
  // so neither spills into its neighbours' bits.
  expect(colors.rgbToHexString(300, -1, 0)).toBe('#ff0000');
});

it('returns black, or nothing, for an invalid colour', () => {
  expect(colors.rgbStringToRgbColor('255;128')).toBeNull();
  expect(colors.rgbStringToRgbColor('255;128;x')).toBeNull();
  expect(colors.rgbStringToHexString('red')).toBe('#000000');
  // Parsing "red" as hexadecimal gives NaN, which the bit shifts turn into 0.
  expect(colors.hexStringToRgbColor('red')).toMatchObject({ r: 0, g: 0, b: 0 });
});

// The digits of "f80" are doubled to ff8800, hence 136 for green. Blank text gives an empty
// string, which differs from the null for an invalid colour.
it.each([
  ['255;128;0', '255;128;0'],
  ['255, 128, 0', '255;128;0'],
  [' 255 128 0 ', '255;128;0'],
  [' #FF8000', '255;128;0'],
  ['f80', '255;136;0'],
  ['', ''],
  ['red', null],
  ['blue', null],
  ['1;2;x', null],
  ['1, 2', null],
])('reads "%s" as typed by a user', (text, color) => expect(colors.readTypedColor(text)).toBe(color));

it.each([
  [0xf0f0f0, true],
  [0x0c0c0d, false],
])('tells light colours from dark ones', (color, isLight) => {
  expect(colors.isLightColor(colors.hexNumberToRgbColor(color))).toBe(isLight);
});

it.each([
  [
    [255, 0, 0],
    [0, 1, 0.5],
  ],
  [
    [0, 255, 0],
    [1 / 3, 1, 0.5],
  ],
  [
    [255, 0, 255],
    [5 / 6, 1, 0.5],
  ],
  [
    [102, 102, 102],
    [0, 0, 0.4],
  ],
])('turns %j into hue, saturation and lightness', ([r, g, b], hsl) => {
  const actual = colors.rgbToHsl(r!, g!, b!);
  // Hues such as 1/3 come out of floating-point divisions, so they are compared approximately.
  for (const [index, part] of actual.entries()) expect(part).toBeCloseTo(hsl[index]!);
});
