/*
 * Plays a scene with a lamp and a wall both inside a scaled, turned custom object and outside of
 * it, and checks which obstacles findLightObstacles reports to each lamp, in that lamp's own
 * coordinates. The custom object is an obstacle as well, so the same scene shows that it doesn't
 * block the lamp that it carries.
 */
import { CustomRuntimeObject, type RuntimeObject, registerObject } from '@runtime/engine';
import { expect, test } from 'vitest';
import { box, playScene } from '../../testing/playScene';
import { findLightObstacles } from './lightobstacleruntimebehavior';

const obstacle = { name: 'Obstacle', type: 'Lighting::LightObstacleBehavior' };

test('walls stop a light inside and outside of custom objects, but not what carries the light', async () => {
  registerObject('Kit::House', CustomRuntimeObject);
  const area = { minX: 0, minY: 0, minZ: 0, maxX: 100, maxY: 100, maxZ: 0 };
  const objects = [box('Lamp', 0, 0), box('Wall', 10, 10, obstacle)];
  const instances = [
    { name: 'Lamp', x: 50, y: 50 },
    { name: 'Wall', x: 70, y: 50 },
  ];
  const house = { name: 'House', defaultVariant: { area, objects, layers: [{ name: '' }], instances } };
  // Twice as large, and turned around its center.
  const size = { customSize: true, width: 200, height: 200, angle: 90 };
  const { scene } = await playScene(
    [...objects, { name: 'House', type: 'Kit::House', behaviors: [obstacle] }],
    [
      { name: 'House', x: 100, y: 100, ...size },
      { name: 'Lamp', x: 200, y: 200 },
      { name: 'Wall', x: 200, y: 160 },
      { name: 'Wall', x: 900, y: 200 },
    ],
    { data: { eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: [house] }] } },
  );
  const [carrier] = scene.getObjects('House') as [CustomRuntimeObject];
  /** Left, top, right and bottom of each wall that the lamp sees, from the lamp. */
  const findWalls = ([lamp]: RuntimeObject[]) =>
    findLightObstacles(lamp!, 100).map((polygon) => {
      const [xs, ys] = [0, 1].map((axis) => polygon.filter((_, i) => i % 2 === axis)) as [number[], number[]];
      // Adding 0 turns a rounded -0 into 0, which toEqual would tell apart.
      return [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)].map(
        (at) => Math.round(at) + 0,
      );
    });
  // The outer wall starts 40 above the center of the house. Undoing the quarter turn and the scale
  // of 2 puts it at -20 to -15 by -5 to 0. The wall at x = 900 is out of reach.
  expect(findWalls(carrier.children.getObjects('Lamp'))).toEqual([
    [20, 0, 30, 10],
    [-20, -5, -15, 0],
  ]);
  // The house doesn't carry the scene's lamp and would be found too, so it stops being an obstacle
  // first.
  carrier.activateBehavior('Obstacle', false);
  expect(findWalls(scene.getObjects('Lamp'))).toEqual([
    [-20, 40, 0, 60],
    [0, -40, 10, -30],
  ]);
});
