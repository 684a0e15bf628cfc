import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { bench } from 'vitest';
import { makeSmallVoxelGame } from '../../testing/smallVoxelGame';

/** The script time of the frames from a change until its meshes are there, in the default world. Nothing is drawn. */
const measure = (change: string) => `(async () => {
  const [world] = gamePage.game.getSceneStack().getCurrentScene().getObjects('World');
  const times = [];
  async function playUntilBuilt(change = () => {}) {
    do {
      await new Promise((done) => setTimeout(done, 16));
      const start = performance.now();
      change();
      change = () => {};
      gamePage.runFrame(1000 / 60, false);
      times.push(performance.now() - start);
    } while (world.getPendingJobCount() > 0);
  }
  await playUntilBuilt();
  times.length = 0;
  for (let turn = 0; turn < 20; turn++) await playUntilBuilt(() => { ${change} });
  times.sort((a, b) => a - b);
  return 'median ' + times[times.length >> 1].toFixed(1) + ' ms, longest ' + times.at(-1).toFixed(1) +
    ' ms; meshing ' + world.getAverageMeshTime().toFixed(1) + ' ms a chunk';
})()`;

const changes = {
  'a block at the corner of four chunks': `world.setBlock(-1, -1, 1, turn % 2 ? 'lamp' : 'air')`,
  '32,768 blocks': `world.fillBlocks(2, -16, -16, 33, 15, 15, turn % 2 ? 'brick' : 'air')`,
};

bench(
  'changing voxels',
  async () => {
    const game = await playProject(makeSmallVoxelGame({}));
    for (const scene of ['Events', 'Physics']) {
      await game.playScene(scene, 1, []);
      for (const [name, change] of Object.entries(changes))
        console.log(`${scene}, ${name}: ${await game.page.evaluate(measure(change))}`);
    }
    await game.close();
    await closeBrowser();
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0, throws: true },
);
