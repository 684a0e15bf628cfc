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
