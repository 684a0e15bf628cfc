/*
 * Checks `swapLook` on small hand-made records, without a project or images. Sprites are checked
 * for animations, points and scale, 3D models for their dimensions, and a panel for the fields
 * that stay with the object.
 */
import { expect, it } from 'vitest';
import { type ObjectRecord, swapLook } from './swapLook';

const point = (x: number, y = x) => ({ x, y });
/**
 * `at` sets all points of a frame to one coordinate, so a scaled point shows as a single changed
 * number.
 */
const frame = (image: string, at = 0) => ({
  image,
  originPoint: point(at),
  centerPoint: { ...point(at), automatic: true },
  points: [{ ...point(at), name: 'Hand' }],
});
const animation = (name: string, ...frames: object[]) => ({ name, directions: [{ sprites: frames }] });
const sprite = (more: object): ObjectRecord => ({ type: 'Sprite', ...more }) as ObjectRecord;
const size = (width: number) => ({ width, height: width });

it('keeps the animations, the points and the size of a sprite', () => {
  const own = sprite({
    name: 'Hero',
    preScale: 2,
    behaviors: ['own'],
    animations: [animation('Idle', frame('idle', 10)), animation('Run', frame('run', 4))],
  });
  const other = sprite({
    name: 'Robot',
    assetStoreId: 'robot',
    animations: [
      animation('Idle', frame('robot_idle'), frame('robot_idle_2')),
      animation('Jump', frame('jump')),
    ],
  });
  // The images go from 32 to 64, a factor of 2: points at 10 and 4 move to 20 and 8, and the scale
  // of 2 is halved. "Run" is unknown to the robot, so it gets the frames of its first animation.
  // "Jump" is added with its own points.
  expect(swapLook(own, other, size(32), size(64))).toEqual({
    ...own,
    assetStoreId: 'robot',
    preScale: 1,
    animations: [
      animation('Idle', frame('robot_idle', 20), frame('robot_idle_2', 20)),
      animation('Run', frame('robot_idle', 8), frame('robot_idle_2', 8)),
      animation('Jump', frame('jump')),
    ],
  });
  // 48 / 32 = 1.5, so the scale is 2 / 1.5, about 1.33.
  expect(swapLook(own, other, size(32), size(48))!.preScale).toBeCloseTo(2 / 1.5);
  // With one size unknown there is no factor, and the scale stays.
  expect(swapLook(own, other, null, size(48))!.preScale).toBe(2);
  expect(swapLook(own, sprite({ animations: [] }))!.animations).toEqual(own.animations);
});

// Each row lists the own, the other and the resulting dimensions. The result has the other's
// proportions and the own volume: 8 / 64 has the cube root 0.5, which turns 4 into 2. A volume of
// zero gives no usable factor, so the other's dimensions are taken unchanged.
it.each([
  [
    [2, 2, 2],
    [1, 2, 4],
    [1, 2, 4],
  ],
  [
    [2, 2, 2],
    [4, 4, 4],
    [2, 2, 2],
  ],
  [
    [2, 2, 2],
    [4, 0, 4],
    [4, 0, 4],
  ],
])('a model of %j becomes one of %j with the size %j', (own, other, result) => {
  const model = ([width, height, depth]: number[]) =>
    ({
      type: 'Scene3D::Model3DObject',
      content: { width, height, depth, animations: [] },
    }) as unknown as ObjectRecord;
  expect(swapLook(model(own), model(other))!.content).toMatchObject({
    width: result[0],
    height: result[1],
    depth: result[2],
  });
});

it('takes all but what the object does from other types, and refuses to change the type', () => {
  const panel = (name: string) => ({
    type: 'PanelSpriteObject::PanelSprite',
    name,
    texture: name,
    variables: [name],
  });
  expect(swapLook(panel('Wall'), panel('Fence'))).toMatchObject({
    name: 'Wall',
    texture: 'Fence',
    variables: ['Wall'],
  });
  // Differing types are refused before any field is read.
  expect(swapLook(sprite({}), panel('Fence'))).toBe(null);
});
