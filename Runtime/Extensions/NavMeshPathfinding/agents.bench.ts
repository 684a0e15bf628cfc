/*
 * Compares the frame time of the extension's characters with that of a bare library crowd and logs
 * both medians and their ratio. The scene is set up first, and its floor and pillars then give the
 * geometry for the second crowd. Both crowds get the same starts and goals, then take turns for
 * 500 frames.
 */
import { bench } from 'vitest';
import { cube, describeCubes } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';
import { NavGeometry } from './A_recast-navigation-generators';
import { TiledMesh } from './internal/TiledMesh';
import type { NavMeshCharacterRuntimeBehavior } from './NavMeshCharacterRuntimeBehavior';
import './NavMeshCharacterRuntimeBehavior';
import { NavMeshObstaclesManager } from './NavMeshObstacleRuntimeBehavior';
import { recastLibrary } from './recast-navigation';

/**
 * 200 agents cross a hall of pillars from both sides, beside the same crowd by hand on the library. A frame of each
 * runs in turn, so that other load affects both equally. Nothing is drawn.
 */
const starts = Array.from({ length: 200 }, (_, index) => ({
  x: (index % 2 ? 1 : -1) * (900 + (Math.floor(index / 2) % 5) * 60),
  y: Math.floor(index / 10) * 60 - 600,
}));
const pillars = [-500, 0, 500].flatMap((x) => [-500, -100, 300].map((y) => ({ name: 'Pillar', x, y })));
const behavior = (name: string) => ({
  name,
  type: `NavMeshPathfinding::NavMesh${name}Behavior`,
  content: {},
});
/**
 * Sorts the given array in place, so the order of the frames is lost. Of 500 times it takes index
 * 250, the upper of the two middle ones.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!;

bench(
  '200 agents, a frame of each',
  async () => {
    const { objects, instances } = describeCubes([
      cube('Floor', [3000, 2000, 50], [-1500, -1000, -50], behavior('Obstacle')),
      cube('Pillar', [120, 120, 300], [0, 0, 0], behavior('Obstacle')),
      cube('Agent', [40, 40, 100], [0, 0, 0], behavior('Character')),
    ]);
    // Cubes are placed by their corner: half of the width of 40 is taken off to have the center on
    // the start.
    const placed = starts.map(({ x, y }) => ({ name: 'Agent', x: x - 20, y: y - 20 }));
    const { scene, run } = await playScene(objects, [instances[0]!, ...pillars, ...placed]);
    // Objects and starts are matched by index, so getObjects has to keep the order of placement.
    // Each goal mirrors x: an agent from -900 walks to 900 at the same y.
    for (const [index, object] of scene.getObjects('Agent').entries())
      (object.getBehavior('Character') as NavMeshCharacterRuntimeBehavior).moveTo(
        -starts[index]!.x,
        starts[index]!.y,
        0,
      );

    const { settings } = NavMeshObstaclesManager.of(scene).getArea('Character');
    const geometry = new NavGeometry({ ...settings, walkableRadius: 20 });
    // Agents are left out, or their starting places would become obstacles in the mesh.
    for (const object of scene.getAllInstances()) if (object.name !== 'Agent') geometry.addObject(object);
    const crowd = new recastLibrary.api!.Crowd(new TiledMesh(geometry).navMesh, {
      maxAgents: 200,
      maxAgentRadius: 20,
    });
    crowd.navMeshQuery.defaultQueryHalfExtents = { x: 50, y: 50, z: 50 };
    const agents = starts.map(({ x, y }) => {
      // The library has y pointing up, so the y of the scene goes into z: the first start, -900
      // and -600, becomes x -900, y 0, z -600.
      const agent = crowd.addAgent(
        { x, y: 0, z: y },
        {
          radius: 20,
          height: 150,
          maxSpeed: 200,
          maxAcceleration: 400,
          collisionQueryRange: 120,
          pathOptimizationRange: 600,
          updateFlags: 27,
        },
      );
      agent.requestMoveTarget({ x: -x, y: 0, z: y });
      return agent;
    });
    // Four numbers per agent, the position and the heading, so that the crowd by hand also pays
    // for reading its results.
    const poses = new Float32Array(4 * agents.length);
    const stepByHand = () => {
      crowd.update(1 / 60);
      for (const [index, agent] of agents.entries()) {
        const [{ x, y, z }, velocity] = [agent.position(), agent.velocity()];
        poses.set([x, y, z, Math.atan2(velocity.z, velocity.x)], 4 * index);
      }
    };

    const times: number[][] = [[], []];
    for (let frame = 0; frame < 500; frame++)
      for (const [index, play] of [() => run(1), stepByHand].entries()) {
        const start = performance.now();
        play();
        times[index]!.push(performance.now() - start);
      }
    const [ours, byHand] = times.map(median) as [number, number];
    console.log(
      `200 agents: ${ours.toFixed(2)} ms, by hand ${byHand.toFixed(2)} ms, ${(ours / byHand).toFixed(2)} times as long`,
    );
  },
  { iterations: 2, time: 0, warmupIterations: 1, warmupTime: 0 },
);
