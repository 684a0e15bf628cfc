import startJolt from 'jolt-physics';
import { bench } from 'vitest';
import { body, cube, describeCubes, ground } from '../../testing/playCubes';
import { playScene } from '../../testing/playScene';

/**
 * 1,000 boxes fall on a heap, beside the same scene by hand on the library. A frame of each runs in turn, so that
 * other load affects both equally. Nothing is drawn.
 */
const corners = Array.from({ length: 1000 }, (_, index) => {
  const level = Math.floor(index / 100);
  return {
    x: (index % 10) * 70 + level * 13,
    y: (Math.floor(index / 10) % 10) * 70 + level * 7,
    z: 100 + level * 70,
  };
});
const frames = 180;

/** Returns a frame: a step, then the position and the rotation of each moving box. */
async function startByHand(): Promise<() => void> {
  const Jolt = await startJolt();
  const settings = new Jolt.JoltSettings();
  const pairs = new Jolt.ObjectLayerPairFilterTable(2);
  const broadPhase = new Jolt.BroadPhaseLayerInterfaceTable(2, 2);
  for (const layer of [0, 1]) {
    pairs.EnableCollision(layer, 1);
    broadPhase.MapObjectToBroadPhaseLayer(layer, new Jolt.BroadPhaseLayer(layer));
  }
  settings.mObjectLayerPairFilter = pairs;
  settings.mBroadPhaseLayerInterface = broadPhase;
  settings.mObjectVsBroadPhaseLayerFilter = new Jolt.ObjectVsBroadPhaseLayerFilterTable(
    broadPhase,
    2,
    pairs,
    2,
  );
  const jolt = new Jolt.JoltInterface(settings);
  const system = jolt.GetPhysicsSystem();
  system.SetGravity(new Jolt.Vec3(0, 0, -9.8));
  system.SetPhysicsSettings(Object.assign(system.GetPhysicsSettings(), { mPenetrationSlop: 0.005 }));

  const addBox = (half: [number, number, number], center: [number, number, number], isMoving: boolean) => {
    const type = isMoving ? Jolt.EMotionType_Dynamic : Jolt.EMotionType_Static;
    const shape = new Jolt.BoxShape(new Jolt.Vec3(...half), 0.025);
    const creation = new Jolt.BodyCreationSettings(
      shape,
      new Jolt.RVec3(...center),
      new Jolt.Quat(0, 0, 0, 1),
      type,
      Number(isMoving),
    );
    Object.assign(creation, { mFriction: 0.3, mRestitution: 0.1, mLinearDamping: 0.1, mAngularDamping: 0.1 });
    const made = system.GetBodyInterface().CreateBody(creation);
    system.GetBodyInterface().AddBody(made.GetID(), Jolt.EActivation_Activate);
    return made;
  };
  addBox([300, 300, 0.5], [0, 0, -0.5], false);
  const boxes = corners.map(({ x, y, z }) =>
    addBox([0.25, 0.25, 0.25], [x / 100 + 0.25, y / 100 + 0.25, z / 100 + 0.25], true),
  );
  system.OptimizeBroadPhase();

  const poses = new Float32Array(7 * boxes.length);
  return () => {
    jolt.Step(1 / 60, 1);
    for (const [index, box] of boxes.entries()) {
      if (!box.IsActive()) continue;
      const [position, rotation] = [box.GetPosition(), box.GetRotation()];
      poses.set(
        [
          position.GetX(),
          position.GetY(),
          position.GetZ(),
          rotation.GetX(),
          rotation.GetY(),
          rotation.GetZ(),
          rotation.GetW(),
        ],
        7 * index,
      );
    }
  };
}

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!;

bench(
  '1,000 boxes, a frame of each',
  async () => {
    const { objects, instances } = describeCubes([ground, cube('Box', [50, 50, 50], [0, 0, 0], body())]);
    const { run } = await playScene(objects, [
      instances[0]!,
      ...corners.map((corner) => ({ name: 'Box', ...corner })),
    ]);
    const players = [() => run(1), await startByHand()];
    const times: number[][] = [[], []];
    for (let frame = 0; frame < frames; frame++)
      for (const [index, play] of players.entries()) {
        const start = performance.now();
        play();
        times[index]!.push(performance.now() - start);
      }
    const [ours, byHand] = times.map(median) as [number, number];
    console.log(
      `1,000 boxes: ${ours.toFixed(2)} ms, by hand ${byHand.toFixed(2)} ms, ${(ours / byHand).toFixed(2)} times as long`,
    );
  },
  { iterations: 2, time: 0, warmupIterations: 1, warmupTime: 0 },
);
