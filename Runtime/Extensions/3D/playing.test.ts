import { AnimationClip } from 'three';
import { expect, test, vi } from 'vitest';
import { near } from '../../testing/near';
import { playScene } from '../../testing/playScene';
import type { Model3DRuntimeObject } from './Model3DRuntimeObject';
import './Model3DRuntimeObject';

test('events read and change how far a model is in its animation', async () => {
  const animations = [
    { name: 'once', source: 'Jump' },
    { name: 'again and again', source: 'Jump', loop: true },
    { name: 'missing', source: 'Fall' },
  ];
  const { scene, run } = await playScene(
    [{ name: 'Figure', type: 'Scene3D::Model3DObject', content: { animations } }],
    [{ name: 'Figure' }],
  );
  const figure = scene.getObjects('Figure')[0] as Model3DRuntimeObject;
  const model = { ...figure.getModel(), animations: [new AnimationClip('Jump', 1)] };
  vi.spyOn(figure, 'getModel').mockReturnValue(model);
  const look = () => [
    figure.getAnimationDuration(),
    figure.getAnimationElapsedTime(),
    figure.hasAnimationEnded(),
  ];
  const seen = animations.map((_, index) => {
    figure.setAnimationIndex(index);
    run(30);
    const before = look();
    figure.setAnimationElapsedTime(0.75);
    run(30);
    return [before, look()];
  });
  expect(seen).toEqual([
    [
      [1, near(0.5, 0.001), false],
      [1, 1, true],
    ],
    [
      [1, near(0.5, 0.001), false],
      [1, near(0.25, 0.001), false],
    ],
    [
      [0, 0, true],
      [0, 0, true],
    ],
  ]);
});
