import { expect, test } from 'vitest';
import { near } from '../testing/near';
import { Forces } from './Forces';

test('forces that events add in every frame act together, and take no more room with time', () => {
  const forces = new Forces();
  for (let frame = 0; frame < 600; frame++) {
    forces.add(1, 2, 1);
    forces.add(30, 0, 0);
    forces.add(0, 40, 0.5);
    forces.fade(1 / 60);
  }
  expect([forces.x, forces.y]).toEqual([600, near(1240, 0.01)]);
  expect(JSON.stringify(forces).length).toBeLessThan(200);
});

test.each([30, 144])('a blow of a fading force pushes as far at %i frames per second as at 60', (fps) => {
  const push = (frames: number) => {
    const forces = new Forces();
    forces.add(400, 0, 0.9);
    let x = 0;
    for (let frame = 0; frame < frames; frame++) {
      x += forces.x / frames;
      forces.fade(1 / frames);
    }
    return x;
  };
  expect(push(fps)).toEqual(near(push(60), 5));
});
