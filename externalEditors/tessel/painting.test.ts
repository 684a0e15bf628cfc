/*
 * Tests the painting functions on tiny surfaces written as rows of digits, where each digit is one
 * pixel's colour. The functions change the surface in place, so the tests read the result back
 * from it as rows.
 */
import { expect, test } from 'vitest';
import { drawLine, drawMoved, fillArea, type Surface } from './painting';

const surfaceOf = (...rows: string[]): Surface => ({
  width: rows[0]!.length,
  height: rows.length,
  pixels: Uint32Array.from(rows.join(''), Number),
});
const rowsOf = ({ pixels, width }: Surface) => pixels.join('').match(new RegExp(`.{${width}}`, 'g'));

test('a line has no gaps and ends at the edges', () => {
  const surface = surfaceOf('00000', '00000', '00000');
  drawLine(surface, { x: 0, y: 0 }, { x: 4, y: 2 }, 1, 1);
  expect(rowsOf(surface)).toEqual(['10000', '01100', '00011']);
  // The brush of 3 reaches one pixel around each point: at (4, 0) it covers columns 3 to 5 and
  // rows -1 to 1, and only the part inside is painted.
  drawLine(surface, { x: 4, y: 0 }, { x: 9, y: -5 }, 3, 2);
  expect(rowsOf(surface)).toEqual(['10022', '01122', '00011']);
});

test.each([
  [
    'an area with a bay and an island',
    ['00010', '01010', '01000', '01111'],
    ['22212', '21212', '21222', '21111'],
  ],
  ['no way around a corner', ['0100', '1000'], ['2100', '1000']],
  ['nothing where the colour is there already', ['22', '20'], ['22', '20']],
])('filling: %s', (_, before, after) => {
  const surface = surfaceOf(...before);
  fillArea(surface, { x: 0, y: 0 }, 2);
  expect(rowsOf(surface)).toEqual(after);
});

test.each([
  [1, 1, ['000', '012', '045']],
  [-2, 0, ['300', '600', '900']],
  [0, -2, ['789', '000', '000']],
  [3, 0, ['000', '000', '000']],
  [0, 9, ['000', '000', '000']],
])('moving by %i and %i', (x, y, after) => {
  const surface = surfaceOf('123', '456', '789');
  // Needs a copy, because drawMoved clears the surface before it reads the picture.
  drawMoved(surface, surface.pixels.slice(), { x, y });
  expect(rowsOf(surface)).toEqual(after);
});
