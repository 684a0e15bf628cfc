import { expect, test } from 'vitest';
import { box, playScene } from '../testing/playScene';
import { separate } from './objects';

test('a crowd is separated as if each object went through all of the others', async () => {
  let seed = 7;
  const random = (most: number) => {
    seed = (seed * 48271) % 2147483647;
    return (seed / 2147483647) * most;
  };
  const instances = Array.from({ length: 200 }, (_, index) => ({
    name: ['Small', 'Wide', 'Small', 'Turned'][index % 4]!,
    x: random(800) - 400,
    y: random(500) - 250,
    angle: index % 4 === 3 ? random(360) : 0,
  }));
  // Calculations can give an object a non-finite position.
  instances.push(
    { name: 'Huge', x: 100, y: 50, angle: 0 },
    { name: 'Small', x: Number.NaN, y: 0, angle: 0 },
    { name: 'Small', x: Number.POSITIVE_INFINITY, y: 0, angle: 0 },
  );
  const shapes = [box('Small', 10, 14), box('Wide', 40, 8), box('Turned', 20, 20), box('Huge', 3000, 60)];
  const play = async () => (await playScene(shapes, instances)).scene.getAllInstances();
  const [crowd, others] = [await play(), await play()];
  const getPlaces = (objects: typeof crowd) => objects.map(({ x, y }) => [x, y]);
  const before = getPlaces(crowd);
  for (let frame = 0; frame < 3; frame++) {
    separate(new Map([['', crowd]]), new Map([['', crowd]]));
    for (const other of others) other.separateFrom(others);
    expect(getPlaces(crowd)).toEqual(getPlaces(others));
  }
  expect(getPlaces(crowd)).not.toEqual(before);
});
