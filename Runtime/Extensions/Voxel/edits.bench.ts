import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { bench } from 'vitest';
import { makeSmallVoxelGame } from '../../testing/smallVoxelGame';

const changes = {
  'a block under the player, between four chunks': (turn: number) =>
    `setBlock(-1, -1, 1, '${turn % 2 ? 'lamp' : 'air'}')`,
  '32,768 blocks': (turn: number) => `fillBlocks(2, -16, -16, 33, 15, 15, '${turn % 2 ? 'brick' : 'air'}')`,
};
const world = `gamePage.game.getSceneStack().getCurrentScene().getObjects('World')[0]`;

/**
 * The frames from a change until its meshes are there, in the default world. Nothing is drawn. Times are those that
 * the page's scripts spent on the CPU: they include the messages of the workers, and not the other load of the machine.
 */
bench(
  'changing voxels',
  async () => {
    const game = await playProject(makeSmallVoxelGame({}));
    const session = await game.page.context().newCDPSession(game.page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    async function readClock(): Promise<number> {
      const { metrics } = await session.send('Performance.getMetrics');
      return 1000 * metrics.find(({ name }) => name === 'ScriptDuration')!.value;
    }
    async function playUntilBuilt(change: string): Promise<number[]> {
      const times: number[] = [];
      for (let clock = await readClock(), pending = 1; pending > 0; ) {
        const frame = `${times.length === 0 ? change : ''}; gamePage.runFrame(1000 / 60, false); done(${world}.getPendingJobCount())`;
        // Only callbacks of the page count as script.
        pending = await game.page.evaluate(`new Promise((done) => setTimeout(() => { ${frame} }, 16))`);
        const before = clock;
        clock = await readClock();
        times.push(clock - before);
      }
      return times;
    }

    for (const scene of ['Events', 'Physics']) {
      await game.playScene(scene, 1, []);
      await playUntilBuilt('');
      for (const [name, change] of Object.entries(changes)) {
        const longest: number[] = [];
        for (let turn = 0; turn < 20; turn++)
          longest.push(Math.max(...(await playUntilBuilt(`${world}.${change(turn)}`))));
        const [median, worst] = [10, 19].map((rank) => longest.sort((a, b) => a - b)[rank]!.toFixed(1));
        console.log(`${scene}, ${name}: the longest frame takes ${median} ms, at worst ${worst} ms`);
      }
    }
    await game.close();
    await closeBrowser();
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0, throws: true },
);
