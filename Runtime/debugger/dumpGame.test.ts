import { expect, test } from 'vitest';
import { box, playScene } from '../testing/playScene';
import { findDumped, getDumpMessages } from './dumpGame';

test.each([3, 300])(
  'edits reach the instance that was dumped, of %i, while the game plays on',
  async (count) => {
    const instances = Array.from({ length: count }, () => ({ name: 'Enemy' }));
    const { game, scene, run } = await playScene([box('Enemy', 10, 10)], instances);
    const [first, second] = scene.getObjects('Enemy');
    const find = (index: number) =>
      findDumped(game, ['_sceneStack', '_stack', '0', '_instances', 'items', 'Enemy', String(index)]);
    for (const _message of getDumpMessages(game));
    first!.deleteFromScene();
    run(1);
    expect([find(0), find(1)]).toEqual([undefined, second]);
    for (const _message of getDumpMessages(game));
    expect(find(0)).toBe(second);
  },
);
