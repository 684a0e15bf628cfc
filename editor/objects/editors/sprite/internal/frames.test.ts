import { createCoreLibrary } from '@core/initialize';
import type { Direction } from '@core/library';
import { expect, test } from 'vitest';
import { addAnimation, addFrames, duplicateFrames, moveFrames, replaceFrames } from './frames';
import { groupImagesIntoAnimations } from './groupImagesIntoAnimations';
import { findOpaqueBounds } from './opaqueBounds';

globalThis.vn = createCoreLibrary();

const getImages = ({ sprites }: Direction) => sprites.map(({ image }) => image).join('');

test('moves and duplicates scattered frames', () => {
  const direction = addAnimation(new vn.SpriteAnimationList(), '', [...'abcdef']);
  const frames = [direction.getSprite(1), direction.getSprite(3)];
  moveFrames(direction, frames, 0);
  expect(getImages(direction)).toBe('bdacef');
  moveFrames(direction, frames, 9);
  expect(getImages(direction)).toBe('acefbd');
  duplicateFrames(direction, frames);
  expect(getImages(direction)).toBe('acefbbdd');
});

test('new frames take the points that the object shares, or else the direction; edited ones keep theirs', () => {
  const list = new vn.SpriteAnimationList();
  addAnimation(list, 'idle', ['a']).getSprite(0).origin.setX(4);
  const walk = addAnimation(list, 'walk', ['b']);
  const getOrigins = () => walk.sprites.map(({ origin }) => origin.x);
  expect(getOrigins()).toEqual([4]);
  walk.getSprite(0).origin.setX(7);
  addFrames(list, walk, ['c']);
  expect(getOrigins()).toEqual([7, 7]);
  walk.getSprite(1).origin.setX(9);
  replaceFrames(list, walk, [{ name: 'x', originalIndex: 1 }, { name: 'y' }]);
  expect([getImages(walk), getOrigins()]).toEqual(['xy', [9, 0]]);
});

test('guesses animations from the names of images', () => {
  expect([
    ...groupImagesIntoAnimations(['hero_walk_10.png', 'art/hero_run(1).png', 'hero_walk_2.png']),
  ]).toEqual([
    ['walk', ['hero_walk_2.png', 'hero_walk_10.png']],
    ['run', ['art/hero_run(1).png']],
  ]);
});

test.each([
  [
    ['hero_walk_1.png', 'hero_wait_1.png'],
    ['walk', 'wait'],
  ],
  [
    ['HeroJump1.png', 'HeroJog1.png'],
    ['Jump', 'Jog'],
  ],
  [
    ['swim.png', 'sleep.png'],
    ['swim', 'sleep'],
  ],
  [
    ['attack2_1.png', 'attack1_1.png'],
    ['1', '2'],
  ],
  [['coin_1.png', 'coin_2.png'], ['']],
])('the names of the animations of %j keep whole words', (images, names) => {
  expect([...groupImagesIntoAnimations(images).keys()]).toEqual(names);
});

test('finds the outer edges of the opaque pixels', () => {
  const image = { width: 10, height: 10, data: new Uint8ClampedArray(400).fill(63) };
  expect(findOpaqueBounds(image)).toBeNull();
  for (const pixel of [32, 75]) image.data[pixel * 4 + 3] = 64;
  expect(findOpaqueBounds(image)).toEqual({ left: 2, top: 3, right: 6, bottom: 8 });
});
