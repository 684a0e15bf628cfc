/*
 * Runs the smooth camera in played scenes and checks where the camera of the base layer ends up.
 * The cases cover custom objects, whose parts have coordinates of their own, online games, where a
 * hero may be steered by someone else, and events that move the camera too. The view is 800 by
 * 600, which explains most expected numbers.
 */
import { CustomRuntimeObject, evtTools, registerObject } from '@runtime/engine';
import { expect, test } from 'vitest';
import { box, playScene } from '../../testing/playScene';
import './juicebehaviors';

test('the camera follows a part of a custom object, inside of a zone that is another part', async () => {
  // Has to be known before playScene creates the ship.
  registerObject('Kit::Ship', CustomRuntimeObject);
  const objects = [
    box('Pilot', 20, 20, { name: 'Camera', type: 'Juice::SmoothCamera' }),
    box('Room', 2000, 600, { name: 'Zone', type: 'Juice::CameraZone' }),
  ];
  const area = { minX: 0, minY: 0, minZ: 0, maxX: 2000, maxY: 600, maxZ: 0 };
  const instances = [
    { name: 'Pilot', x: 40, y: 490 },
    { name: 'Room', x: 0, y: 0 },
  ];
  const ship = { name: 'Ship', defaultVariant: { area, objects, layers: [{ name: '' }], instances } };
  const { scene, run } = await playScene(
    [{ name: 'Ship', type: 'Kit::Ship' }],
    [{ name: 'Ship', x: 3000, y: 1000 }],
    { data: { eventsFunctionsExtensions: [{ name: 'Kit', eventsBasedObjects: [ship] }] } },
  );
  run(1);
  const layer = scene.getLayer('');
  // The pilot's center is at x = 3000 + 40 + 10 = 3050 in the scene, but the room begins at 3000,
  // so half a view further, at 3400, is as far left as the camera gets. The room is as high as the
  // view, which leaves only its middle: 1000 + 300.
  expect([layer.getCameraX(), layer.getCameraY()]).toEqual([3400, 1300]);
});

test('each player of an online game sees their own hero, and another one while they have none', async () => {
  const { scene, run } = await playScene(
    [box('Hero', 20, 20, { name: 'Camera', type: 'Juice::SmoothCamera' })],
    [{ name: 'Hero' }, { name: 'Hero', x: 5000 }],
  );
  const [own, other] = scene.getObjects('Hero');
  // The multiplayer behavior sets it in each frame.
  other!.isSteeredElsewhere = true;
  const layer = scene.getLayer('');
  // Long enough for the smoothing to settle. The hero's center is then at 10, half its width.
  run(300);
  expect(layer.getCameraX()).toBeCloseTo(10, 0);
  own!.deleteFromScene();
  run(300);
  expect(layer.getCameraX()).toBeCloseTo(5010, 0);
  const [camera] = other!.behaviors;
  // Puts NaN into the look-ahead, which would spread to every later position if it were carried
  // along. One frame has to be enough to recover.
  Reflect.get(camera!, 'ahead').x = Number.NaN;
  run(1);
  expect(layer.getCameraX()).toBeCloseTo(5010, 0);
});

test.each([
  ['a camera that follows a hero stays', [{ name: 'Hero', x: 50, y: 500 }], 0],
  ['events can move the camera a little out again', [], 5],
])('events keep the camera in an area: %s', async (_, instances, shake) => {
  const { scene, run } = await playScene(
    [box('Hero', 20, 20, { name: 'Camera', type: 'Juice::SmoothCamera' })],
    instances,
    {
      code: (scene) => () => {
        // Runs in each frame, before the shift below: with a shift of 5, the camera goes to 400
        // and ends at 395.
        evtTools.camera.clampInside(scene, 0, 0, 2000, 600, '');
        const layer = scene.getLayer('');
        layer.setCameraX(layer.getCameraX() - shake);
      },
    },
  );
  run(60);
  const layer = scene.getLayer('');
  // An area of 2000 by 600 allows x from 400 on, and just 300 for y. The hero's center at x = 60
  // would pull the camera further left.
  expect([layer.getCameraX(), layer.getCameraY()]).toEqual([400 - shake, 300]);
});
