import type { RuntimeBehavior, RuntimeObject } from '@runtime/engine';
import { expect, test } from 'vitest';
import { box, playScene } from '../../testing/playScene';
import './tweenruntimebehavior';

type Tweens = RuntimeBehavior & {
  addPositionXTween(id: string, to: number, easing: string, seconds: number, deletes: boolean): void;
  pauseTween(id: string): void;
};

const start = (tweens: Tweens) => tweens.addPositionXTween('go', 60, 'linear', 1, false);

async function play(act: (frame: number, tweens: Tweens, hero: RuntimeObject) => void) {
  const { scene, run } = await playScene(
    [box('Hero', 20, 20, { name: 'Tween', type: 'Tween::TweenBehavior' })],
    [{ name: 'Hero' }],
    {
      code: (scene) => () => {
        const hero = scene.getObjects('Hero')[0]!;
        const tweens = hero.getBehavior('Tween') as Tweens;
        start(tweens);
        act(scene.getFrameNumber(), tweens, hero);
      },
    },
  );
  run(31);
  return scene.getObjects('Hero')[0]!.getX();
}

const moveBack = (frame: number, tweens: Tweens, hero: RuntimeObject) => {
  if (frame !== 11) return;
  hero.setX(-540);
  start(tweens);
};
const pause = (frame: number, tweens: Tweens) => {
  if (frame > 10 && frame <= 20) tweens.pauseTween('go');
};
test.each([
  ['goes on', () => {}, 30],
  ['begins anew where events have put the object', moveBack, -340],
  ['goes on after a pause', pause, 20],
])('a tween that events start in each frame %s', async (_, act, x) => {
  expect(await play(act)).toBeCloseTo(x);
});
