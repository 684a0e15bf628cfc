/*
 * Checks the pixel counts read from hand-made bytes, which are written as hex and passed in as
 * data URLs.
 */
import { expect, test } from 'vitest';
import { countPixels } from './TextureBudget';

const start = 'ffd8';
/** 300 × 200 pixels. */
const frame = 'ffc0001108 00c8 012c 03011100021101031101';

test.each([
  ['a JPEG', [start, frame], 60_000],
  ['one with fill bytes before a marker', [start, 'ffffff', frame], 60_000],
  ['one with an empty EXIF segment', [start, 'ffe10008457869660000', frame], 60_000],
  ['one whose thumbnail comes first', [start, 'ffe1000affc0000008000100', frame], 60_000],
  ['a JPEG without a picture', [start, 'ffd9'], null],
  ['a text', ['3132'], null],
])('counts the pixels of %s', async (_, parts, pixels) => {
  // The spaces only group digits and must go: `Buffer.from` stops at the first character that
  // isn't hex.
  const bytes = Buffer.from(parts.join('').replaceAll(' ', ''), 'hex');
  expect(await countPixels(`data:;base64,${bytes.toString('base64')}`)).toBe(pixels);
});
