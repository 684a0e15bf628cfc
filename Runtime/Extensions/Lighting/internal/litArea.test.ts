/*
 * Checks which points a light at 0;0 with a radius of 100 reaches, given obstacles as polygons.
 * Each case lists points that must be inside the lit area and points that must not.
 */
import { expect, test } from 'vitest';
import { isPointInPolygon } from '../../../collisions/polygons';
import { getLitArea } from './litArea';

/**
 * Corners as a flat list of x and y. Passing left and right swapped reverses the winding, which
 * one case relies on.
 */
const box = (left: number, top: number, right: number, bottom: number) => [
  left,
  top,
  right,
  top,
  right,
  bottom,
  left,
  bottom,
];
type Points = [x: number, y: number][];

// Points lie close to the expected edges. For the box at 20, the shadow's edge runs through its
// corner 20;10, so at x = 90 it is at y = 45: 46 is lit, 44 is dark. The point 99;99 is lit
// because the area without obstacles is a square, not a circle.
test.each<[string, number[][], Points, Points]>([
  [
    'no obstacle',
    [],
    [
      [99, 99],
      [-99, 0],
    ],
    [[101, 0]],
  ],
  [
    'a box',
    [box(20, -10, 40, 10)],
    [
      [19, 0],
      [90, 46],
      [-90, 0],
    ],
    [
      [21, 0],
      [90, 44],
    ],
  ],
  [
    'a box with the other winding, where angles wrap around',
    [box(-20, -10, -40, 10)],
    [
      [-19, 0],
      [-90, 46],
    ],
    [
      [-90, 0],
      [-90, -44],
    ],
  ],
  [
    'a wall that is longer than the light reaches',
    [box(-500, 10, 500, 20)],
    [
      [98, 9],
      [-98, 9],
    ],
    [
      [0, 11],
      [98, 11],
    ],
  ],
  [
    'two walls that cross',
    [box(-500, 10, 500, 20), box(30, -500, 40, 500)],
    [[29, 9]],
    [
      [31, 9],
      [29, 11],
    ],
  ],
  [
    'the box that carries the light',
    [box(-5, -5, 5, 5)],
    [
      [90, 0],
      [0, -90],
    ],
    [],
  ],
])('%s', (_name, obstacles, lit, dark) => {
  const area = getLitArea(100, obstacles);
  // Filtering keeps the order, so one comparison finds both a lit point that is missing and a dark
  // one that is inside.
  expect([...lit, ...dark].filter(([x, y]) => isPointInPolygon(area, x, y))).toEqual(lit);
});
