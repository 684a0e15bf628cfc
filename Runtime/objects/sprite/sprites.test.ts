import type { AnimationData } from '@core/tables/savedFormat';
import { describe, expect, test } from 'vitest';
import { playScene } from '../../testing/playScene';
import type { SpriteRuntimeObject } from './SpriteRuntimeObject';

const frames = (...images: string[]) => images.map((image) => ({ image }));
const animation = (name: string, looping: boolean, images: string[]): AnimationData => ({
  name,
  directions: [{ looping, timeBetweenFrames: 0.1, sprites: frames(...images) }],
});

/** Images are 32 x 32 without a renderer. */
async function play(animations: AnimationData[]) {
  const { scene, run } = await playScene([{ name: 'Hero', type: 'Sprite', animations }], [{ name: 'Hero' }]);
  return { hero: scene.getObjects('Hero')[0] as SpriteRuntimeObject, run };
}

describe('a sprite', () => {
  test('plays its animation in a loop, or to its end', async () => {
    const { hero, run } = await play([
      animation('walk', true, ['a', 'b']),
      animation('fall', false, ['c', 'd', 'e']),
      animation('flash', false, ['f']),
    ]);
    run(7);
    expect([hero.getFrame()?.image, hero.hasAnimationEnded()]).toEqual(['b', false]);
    run(6);
    expect(hero.getFrame()?.image).toBe('a');
    hero.setAnimationName('fall');
    run(14);
    expect([hero.getFrame()?.image, hero.hasAnimationEnded()]).toEqual(['e', false]);
    run(6);
    expect([hero.getAnimationFrame(), hero.hasAnimationEnded()]).toEqual([2, true]);
    hero.setAnimationName('unknown');
    expect(hero.getAnimationName()).toBe('fall');
    hero.setAnimationName('flash');
    run(5);
    expect(hero.hasAnimationEnded()).toBe(false);
    run(2);
    expect(hero.hasAnimationEnded()).toBe(true);
  });

  test('goes on with an animation that events leave and come back to within each frame', async () => {
    const { hero, run } = await play([
      animation('stand', true, ['a']),
      animation('walk', true, ['b', 'c', 'd', 'e']),
      animation('duck', true, ['f']),
    ]);
    const seen: (string | undefined)[] = [];
    for (let frame = 0; frame < 20; frame++) {
      if (frame > 14) hero.setAnimationName('walk');
      if (frame !== 12) hero.setAnimationName(frame < 10 ? 'stand' : 'duck');
      if (frame > 0 && frame < 19) hero.setAnimationName('walk');
      run(1);
      seen.push(hero.getFrame()?.image);
    }
    expect(seen.filter((image, index) => image !== seen[index - 1])).toEqual(['a', 'b', 'c', 'd', 'f']);
  });

  test('plays an animation again that an event chooses after another one', async () => {
    const { hero, run } = await play([
      animation('shoot', false, ['a', 'b']),
      animation('stand', true, ['c']),
    ]);
    // The event before had chosen the same one for good.
    for (const times of [0, 1]) {
      if (times > 0) hero.setAnimationName('shoot');
      run(20);
      for (const name of ['stand', 'shoot']) hero.setAnimationName(name);
      expect([hero.getAnimationFrame(), hero.hasAnimationEnded()]).toEqual([0, false]);
    }
  });

  test('plays an animation again that has ended, while events ask for it', async () => {
    const { hero, run } = await play([
      animation('stand', true, ['a']),
      animation('strike', false, ['b', 'c']),
    ]);
    let strikes = 0;
    for (let frame = 0; frame < 60; frame++) {
      if (hero.hasAnimationEnded()) hero.setAnimationName('stand');
      hero.setAnimationName('strike');
      if (hero.getAnimationFrame() === 0 && hero.getAnimationElapsedTime() === 0) strikes++;
      run(1);
    }
    expect(strikes).toBe(5);
  });

  test('stays at the end of its jump when events begin to choose that after its run', async () => {
    const { hero, run } = await play([animation('run', true, ['a']), animation('jump', false, ['b', 'c'])]);
    for (let frame = 0; frame < 24; frame++) {
      if (frame > 20) hero.setAnimationName('run');
      hero.setAnimationName('jump');
      run(1);
    }
    expect(hero.hasAnimationEnded()).toBe(true);
  });

  test('takes the size that it was given before its image had loaded', async () => {
    const animations = [animation('walk', true, ['a', 'b'])];
    const boss = { name: 'Boss', type: 'Sprite', animations, usedResources: [{ name: 'a' }] };
    const { game, scene, run } = await playScene([boss], []);
    let isLoaded = false;
    const sizes: Record<string, number> = { a: 100, b: 50 };
    game.resources.images = {
      getSize: (name) => ({ width: (isLoaded && sizes[name]) || 32, height: 32 }),
      isLoaded: () => isLoaded,
    };
    const [placed] = scene.createInstances([{ name: 'Boss', customSize: true, width: 200, height: 64 }]);
    const [resized, scaled] = [scene.createObject('Boss')!, scene.createObject('Boss')!];
    resized.setWidth(300);
    scaled.setWidth(300);
    scaled.setScale(4);
    // They show the next image by now.
    run(7);
    isLoaded = true;
    await expect.poll(() => placed!.getScaleX()).toBe(2);
    expect([placed, resized, scaled].map((each) => each!.getWidth())).toEqual([100, 150, 200]);
    expect([placed, resized, scaled].map((each) => each!.getHeight())).toEqual([64, 32, 128]);
  });

  test('has points that turn and are mirrored with it', async () => {
    const hand = { name: 'Hand', x: 32, y: 16 };
    const { hero } = await play([{ directions: [{ sprites: [{ image: 'a', points: [hand] } as never] }] }]);
    const getHand = () => [Math.round(hero.getPointX('Hand')), Math.round(hero.getPointY('Hand'))];
    expect(getHand()).toEqual([32, 16]);
    hero.flipX(true);
    expect(getHand()).toEqual([0, 16]);
    hero.setAngle(90);
    expect(getHand()).toEqual([16, 0]);
    hero.setScale(2);
    expect(getHand()).toEqual([32, 0]);
  });

  test('collides with the masks that were drawn for it', async () => {
    const lowerHalf = [
      { x: 0, y: 16 },
      { x: 32, y: 16 },
      { x: 32, y: 32 },
      { x: 0, y: 32 },
    ];
    const sprite = { image: 'a', hasCustomCollisionMask: true, customCollisionMask: [lowerHalf] };
    const { hero } = await play([{ directions: [{ sprites: [sprite as never] }] }]);
    expect([hero.isPointInside(16, 8), hero.isPointInside(16, 24)]).toEqual([false, true]);
    hero.flipY(true);
    expect([hero.isPointInside(16, 8), hero.isPointInside(16, 24)]).toEqual([true, false]);
  });
});
