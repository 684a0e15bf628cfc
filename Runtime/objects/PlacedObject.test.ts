import { expect, test } from 'vitest';
import { box, playScene } from '../testing/playScene';

test.each([1, -1])('slides along a wall made of blocks, created in either order', async (order) => {
  const blocks = Array.from({ length: 20 }, (_, i) => ({ name: 'Block', x: i * 32 })).sort(
    (a, b) => (a.x - b.x) * order,
  );
  const { scene } = await playScene(
    [box('Hero', 28, 28), box('Block', 32, 32)],
    [...blocks, { name: 'Hero', x: 300, y: 32 }],
  );
  const hero = scene.getObjects('Hero')[0]!;
  for (const direction of [-1, 1]) {
    const startX = hero.getX();
    for (let frame = 0; frame < 60; frame++) {
      hero.setPosition(hero.getX() + direction, hero.getY() - 2);
      hero.separateFrom(scene.getObjects('Block'));
    }
    expect([hero.getX() - startX, hero.getY()]).toEqual([direction * 60, 32]);
  }
});
