import '../testing/loadExtensions';
import { expect, test } from 'vitest';
import { box, playScene } from '../testing/playScene';
import { raycast } from './surfaces';

test('a 2D ray passes through what it starts in, such as a background, down to the ground', async () => {
  const { scene } = await playScene(
    [box('Background', 800, 600), box('Ground', 800, 50)],
    [
      { name: 'Background', x: 0, y: 0 },
      { name: 'Ground', x: 0, y: 500 },
    ],
  );
  const hits = raycast(scene, {
    mode: '2d',
    includedObjectNames: null,
    excludedObjectNames: [],
    excludedInstanceUuids: [],
    // From above the ground, and from its upper edge.
    rays: [100, 500].map((y) => ({ from: [400, y, 0], to: [400, 2000, 0] })),
  });
  expect(hits).toMatchObject([
    { objectName: 'Ground', y: 500 },
    { objectName: 'Ground', y: 500 },
  ]);
});
