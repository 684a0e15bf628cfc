import { bench } from 'vitest';
import { box, playScene } from '../../testing/playScene';
import { box2dLibrary } from './box2d';
import './physics2runtimebehavior';

/**
 * 2,000 boxes fall on a heap, beside the same scene by hand on the library. A frame of each runs in turn, so that
 * other load affects both equally. Nothing is drawn.
 */
const corners = Array.from({ length: 2000 }, (_, index) => {
  const level = Math.floor(index / 100);
  return { x: (index % 100) * 70 + (level % 2) * 30, y: -100 - level * 70 };
});

/** Returns a frame: a step, then the position and the angle of each moving box. */
function startByHand(): () => void {
  const api = box2dLibrary.api!;
  const world = new api.b2World(new api.b2Vec2(0, 9.8));
  const addBox = (type: number, x: number, y: number, halfWidth: number, halfHeight: number) => {
    const position = new api.b2Vec2(x, y);
    const body = world.CreateBody(
      Object.assign(new api.b2BodyDef(), { type, position, linearDamping: 0.1, angularDamping: 0.1 }),
    );
    const shape = new api.b2PolygonShape();
    shape.SetAsBox(halfWidth, halfHeight);
    body.CreateFixture(
      Object.assign(new api.b2FixtureDef(), { shape, density: 1, friction: 0.3, restitution: 0.1 }),
    );
    return body;
  };
  addBox(api.b2_staticBody, 0, 0.5, 100, 0.5);
  const boxes = corners.map(({ x, y }) =>
    addBox(api.b2_dynamicBody, x / 100 + 0.25, y / 100 + 0.25, 0.25, 0.25),
  );
  const poses = boxes.map(() => ({ x: 0, y: 0, angle: 0 }));
  return () => {
    world.Step(1 / 60, 8, 3);
    for (const [index, body] of boxes.entries()) {
      if (!body.IsAwake()) continue;
      const { x, y } = body.GetPosition();
      poses[index] = { x, y, angle: body.GetAngle() };
    }
  };
}

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!;

bench(
  '2,000 boxes, a frame of each',
  async () => {
    const physics = (content = {}) => ({ name: 'Physics2', type: 'Physics2::Physics2Behavior', content });
    const { run } = await playScene(
      [box('Ground', 20000, 100, physics({ bodyType: 'Static' })), box('Box', 50, 50, physics())],
      [{ name: 'Ground', x: -10000, y: 0 }, ...corners.map((corner) => ({ name: 'Box', ...corner }))],
    );
    const players = [() => run(1), startByHand()];
    const times: number[][] = [[], []];
    for (let frame = 0; frame < 240; frame++)
      for (const [index, play] of players.entries()) {
        const start = performance.now();
        play();
        times[index]!.push(performance.now() - start);
      }
    const [ours, byHand] = times.map(median) as [number, number];
    console.log(
      `2,000 boxes: ${ours.toFixed(2)} ms, by hand ${byHand.toFixed(2)} ms, ${(ours / byHand).toFixed(2)} times as long`,
    );
  },
  { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0 },
);
