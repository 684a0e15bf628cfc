import { expect, test } from 'vitest';
import { NavWalker } from './NavWalker';

test('a walker gets around a corner that is a little sharper than a right angle', () => {
  const walker = new NavWalker();
  walker.path = [
    { x: 0, y: 0, z: 0 },
    { x: 97, y: 0, z: 0 },
    { x: 96.9, y: 100, z: 0 },
  ];
  for (let frame = 0; frame < 21; frame++) {
    walker.position = { ...walker.getPlaceAhead(10), z: 0 };
    walker.passNodes();
  }
  expect(walker.position).toEqual(walker.path[2]);
});
