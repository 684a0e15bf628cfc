/*
 * Checks that readColor turns decimal or hex text into lower-case hex, and anything else into
 * null.
 */
import { expect, it } from 'vitest';
import { readColor } from './colors';

it.each([
  ['255, 200, 0', '#ffc800'],
  ['255;200;0', '#ffc800'],
  ['#F80', '#ff8800'],
  ['ff880080', '#ff880080'],
  ['255, 20', null],
  ['', null],
])('reads "%s" as typed by a user', (text, color) => expect(readColor(text)).toBe(color));
