import type { RuntimeBehavior, RuntimeObject } from '@runtime/engine';
import { expect, test } from 'vitest';
import { box, playScene } from '../../testing/playScene';
import './tweenruntimebehavior';

type Tweens = RuntimeBehavior & {
  addPositionXTween(id: string, to: number, easing: string, seconds: number, deletes: boolean): void;
  pauseTween(id: string): void;
  stopTween(id: string, jumpsToEnd: boolean): void;
  addValueTween(id: string, from: number, to: number, easing: string, seconds: number): void;
  getValue(id: string): number;
  hasFinished(id: string): boolean;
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
const moveBackOften = (frame: number, tweens: Tweens, hero: RuntimeObject) => {
  if (frame > 16) return;
  hero.setX(0);
  start(tweens);
};
const pause = (frame: number, tweens: Tweens) => {
  if (frame > 10 && frame <= 20) tweens.pauseTween('go');
};
const stop = (frame: number, tweens: Tweens) => {
  if (frame === 11) tweens.stopTween('go', false);
};
test.each([
  ['goes on', () => {}, 30],
  ['begins anew where events have put the object', moveBack, -340],
  ['begins anew when they no longer put it back in each frame', moveBackOften, 15],
  ['goes on after a pause', pause, 20],
  ['begins anew after it was stopped', stop, 10 + (50 * 19) / 60],
])('a tween that events start in each frame %s', async (_, act, x) => {
  expect(await play(act)).toBeCloseTo(x);
});

test.each([
  ['the same number', () => 0],
  ['where it is', (value: number) => value],
])('a value that events tween in each frame from %s goes on, too', async (_, getStart) => {
  let value = 0;
  await play((_, tweens) => {
    tweens.addValueTween('value', getStart(value), 60, 'linear', 1);
    value = tweens.getValue('value');
  });
  expect(value).toBeCloseTo(30);
});

test('two tweens that start each other when they have finished go on for ever', async () => {
  const { scene, run } = await playScene(
    [box('Guard', 20, 20, { name: 'Tween', type: 'Tween::TweenBehavior' })],
    [{ name: 'Guard' }],
    {
      code: (scene) => () => {
        const tweens = scene.getObjects('Guard')[0]!.getBehavior('Tween') as Tweens;
        const move = (id: string, to: number) => tweens.addPositionXTween(id, to, 'linear', 0.5, false);
        if (scene.getFrameNumber() === 1) move('go', 60);
        if (tweens.hasFinished('go')) move('back', 0);
        if (tweens.hasFinished('back')) move('go', 60);
      },
    },
  );
  run(1);
  for (const x of [60, 0, 60, 0]) {
    run(30);
    expect(scene.getObjects('Guard')[0]!.getX()).toBeCloseTo(x);
  }
});
