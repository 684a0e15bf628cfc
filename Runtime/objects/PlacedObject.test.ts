import { expect, test } from 'vitest';
import { registerObject } from '../registry';
import { box, playScene } from '../testing/playScene';
import { separate } from '../tools/objects';
import { CustomRuntimeObject } from './custom/CustomRuntimeObject';

const blocks = Array.from({ length: 20 }, (_, i) => ({ name: 'Block', x: i * 32 }));
const area = { minX: 0, minY: 0, minZ: 0, maxX: 640, maxY: 32, maxZ: 0 };
const defaultVariant = { area, objects: [box('Block', 32, 32)], layers: [{ name: '' }], instances: blocks };
const data = {
  eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [{ name: 'Wall', defaultVariant }] }],
};

test.each([
  ['blocks', blocks],
  ['blocks that were created from the right', [...blocks].reverse()],
  ['the parts of a custom object', [{ name: 'Wall' }]],
])('slides along a wall made of %s', async (_, wall) => {
  registerObject('Ui::Wall', CustomRuntimeObject);
  const { scene } = await playScene(
    [box('Hero', 28, 28), box('Block', 32, 32), { name: 'Wall', type: 'Ui::Wall' }],
    [...wall, { name: 'Hero', x: 300, y: 32 }],
    { data },
  );
  const hero = scene.getObjects('Hero')[0]!;
  for (const direction of [-1, 1]) {
    const startX = hero.getX();
    for (let frame = 0; frame < 60; frame++) {
      hero.setPosition(hero.getX() + direction, hero.getY() - 2);
      hero.separateFrom([...scene.getObjects('Block'), ...scene.getObjects('Wall')]);
    }
    expect([hero.getX() - startX, hero.getY()]).toEqual([direction * 60, 32]);
  }
});

test('stays in a room made of blocks, whatever it runs into', async () => {
  const walls = Array.from({ length: 100 }, (_, i) => ({ x: i % 10, y: Math.floor(i / 10) }))
    .filter(({ x, y }) => x % 9 === 0 || y % 9 === 0 || (x === 4 && y === 4))
    .map(({ x, y }) => ({ name: 'Block', x: x * 16, y: y * 16 }));
  const { scene } = await playScene(
    [box('Hero', 10, 10), box('Block', 16, 16)],
    [...walls, { name: 'Hero', x: 20, y: 20 }],
  );
  const hero = scene.getObjects('Hero')[0]!;
  let seed = 7;
  let angle = 0;
  for (let frame = 0; frame < 1000; frame++) {
    seed = (seed * 48271) % 2147483647;
    if (frame % 12 === 0) angle = ((seed % 8) * Math.PI) / 4;
    // As fast as a hero at 20 frames per second.
    hero.setPosition(hero.getX() + 10 * Math.cos(angle), hero.getY() + 10 * Math.sin(angle));
    hero.separateFrom(scene.getObjects('Block'));
    const isInside = [hero.getX(), hero.getY()].every((at) => at > 15.9 && at < 134.1);
    expect(isInside, `in frame ${frame}`).toBe(true);
  }
});

test('is pushed only as far as it got into a corner of blocks', async () => {
  const column = Array.from({ length: 5 }, (_, row) => ({ name: 'Block', x: 48, y: row * 16 }));
  const { scene } = await playScene(
    [box('Hero', 30, 40), box('Block', 16, 16)],
    [...column, { name: 'Block', x: 32, y: 48 }, { name: 'Hero', x: 23.5, y: 13.75 }],
  );
  const hero = scene.getObjects('Hero')[0]!;
  hero.separateFrom(scene.getObjects('Block'));
  expect([hero.getX(), hero.getY()]).toEqual([18, 8]);
});

test('enemies that crowd around a point keep each other apart calmly', async () => {
  const places = Array.from({ length: 60 }, (_, i) => ({ x: (i * 37) % 150, y: (i * 61) % 150 }));
  const { scene } = await playScene(
    [box('Enemy', 20, 20)],
    places.map((place) => ({ name: 'Enemy', ...place })),
  );
  const enemies = scene.getObjects('Enemy');
  let pushed = 0;
  for (let frame = 0; frame < 120; frame++) {
    const walked = enemies.map((enemy) => {
      const angle = Math.atan2(75 - enemy.getY(), 75 - enemy.getX());
      enemy.setPosition(enemy.getX() + Math.cos(angle), enemy.getY() + Math.sin(angle));
      return [enemy.getX(), enemy.getY()] as const;
    });
    const lists = new Map([['Enemy', enemies]]);
    separate(lists, lists);
    if (frame < 60) continue;
    for (const [i, [x, y]] of walked.entries())
      pushed += Math.hypot(enemies[i]!.getX() - x, enemies[i]!.getY() - y);
  }
  // In each frame, about as far as they have walked.
  expect(pushed / 60 / enemies.length).toBeLessThan(1.5);
});

test('who pushes against a wall touches it in each frame, however slowly', async () => {
  const { scene } = await playScene(
    [box('Car', 40, 20), box('Wall', 10, 200)],
    [{ name: 'Car' }, { name: 'Wall', x: 40, y: -90 }],
  );
  const [car, wall] = ['Car', 'Wall'].map((name) => scene.getObjects(name)[0]!);
  for (const way of [0.05, 0.01, 0.001]) {
    car!.setX(car!.getX() + way);
    expect(car!.collidesWith(wall!)).toBe(true);
    car!.separateFrom([wall!]);
    expect(car!.collidesWith(wall!)).toBe(false);
  }
});

test('a tank on a grid only collides with the block that it drives into', async () => {
  const { scene } = await playScene(
    [box('Tank', 16, 16), box('Block', 16, 16)],
    [{ name: 'Tank' }, { name: 'Block' }],
  );
  const [tank, block] = ['Tank', 'Block'].map((name) => scene.getObjects(name)[0]!);
  const collidesAt = (x: number, y: number) => {
    block!.setPosition(tank!.getX() + x, tank!.getY() + y);
    return tank!.collidesWith(block!);
  };
  for (const angle of [0, 90, 180, 270])
    for (let column = 0; column < 10; column++) {
      tank!.setPosition(column * 16, 16);
      tank!.setAngle(angle);
      const beside = [collidesAt(16, 0), collidesAt(-16, 0), collidesAt(0, 16), collidesAt(0, -16)];
      expect([...beside, collidesAt(15, 0)]).toEqual([false, false, false, false, true]);
    }
});
