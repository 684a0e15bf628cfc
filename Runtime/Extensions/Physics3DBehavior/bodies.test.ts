import { describe, expect, test } from 'vitest';
import { near } from '../../testing/near';
import { block, body, car, character, cube, ground, handling, playCubes } from '../../testing/playCubes';
import { unsaved } from '../../testing/unsaved';
import { collide } from '../../tools/objects';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import { createSave } from '../SaveState/internal/createSave';
import { restoreSave } from '../SaveState/internal/restoreSave';
import { bodyProperties } from './internal/bodyProperties';
import type { ContactPhase } from './internal/Contacts';
import { carProperties } from './internal/carProperties';
import { characterProperties } from './internal/characterProperties';
import { handlingProperties } from './internal/handlingProperties';
import { joltLibrary } from './jolt';
import type { Physics3DRuntimeBehavior as Body } from './Physics3DRuntimeBehavior';
import type { PhysicsCharacter3DRuntimeBehavior as Character } from './PhysicsCharacter3DRuntimeBehavior';
import '../FirstPerson/firstpersonbehavior';
import '../TweenBehavior/tweenruntimebehavior';

const floating = { gravityScale: 0, linearDamping: 0, angularDamping: 0 };

async function playCrate(
  content: object,
  { z = 0, others = [ground], ...options } = {} as { z?: number; others?: (typeof ground)[] } & Parameters<
    typeof playCubes
  >[1],
) {
  const played = await playCubes(
    [cube('Crate', [100, 100, 100], [0, 0, z], body(content)), ...others],
    options,
  );
  return { ...played, crate: played.get('Crate'), physics: played.behaviorOf<Body>('Crate', 'Physics3D') };
}

test.each<[string, object, number]>([
  ['a box', {}, 0],
  ['a flat box', { shapeDimensionC: 20 }, -40],
  ['a sphere', { shape: 'Sphere', shapeDimensionA: 80 }, 30],
  ['an upright cylinder', { shape: 'Cylinder', shapeDimensionB: 40 }, -30],
  [
    'a lying capsule',
    { shape: 'Capsule', shapeOrientation: 'X', shapeDimensionA: 20, shapeDimensionB: 300 },
    -30,
  ],
  ['a shape that is offset', { shapeOffsetZ: -25 }, 25],
  ['a body without gravity', { gravityScale: 0 }, 200],
  ['a static body', { bodyType: 'Static' }, 200],
  ['a kinematic body', { bodyType: 'Kinematic' }, 200],
  ['a mesh, which is static', { shape: 'Mesh' }, 200],
])('%s comes to rest', async (_, content, z) => {
  const { crate, play } = await playCrate(content, { z: 200 });
  play(3);
  expect(crate.getZ()).toEqual(near(z, 1));
});

test.each([
  ['body', [], 292],
  ['character', [character()], 292],
  ['player', [character(), { name: 'FirstPerson', type: 'FirstPerson::FirstPersonController' }], 282],
])('a %s that a tween lifts follows it, and then falls from rest', async (_, behaviors, fallenTo) => {
  const tween = { name: 'Tween', type: 'Tween::TweenBehavior' };
  const { get, play } = await playCubes([
    cube('Crate', [100, 100, 100], [0, 0, 0], body(), ...behaviors, tween),
  ]);
  const crate = get('Crate');
  const lift = crate.getBehavior('Tween') as unknown as Record<
    'addPositionZTween',
    (id: string, to: number, easing: string, seconds: number, deletes: boolean) => void
  >;
  lift.addPositionZTween('Lift', 300, 'linear', 2, false);
  play(2);
  expect(crate.getZ()).toEqual(near(300, 1));
  play(0.1);
  expect(crate.getZ()).toEqual(near(fallenTo, 3));
});

test.each<[string, object, (physics: Body) => void, (physics: Body) => number, unknown]>([
  [
    'the density gives the mass',
    { density: 4 },
    (p) => p.applyImpulseAtCenter(2, 0, 0),
    (p) => p.getLinearVelocityX(),
    near(50, 0.1),
  ],
  [
    'a mass replaces it',
    { density: 4, massOverride: 2 },
    (p) => p.applyImpulseTowardPosition(2, 50, 900, 550),
    (p) => p.getLinearVelocityY(),
    near(100, 0.1),
  ],
  [
    'an impulse off center spins',
    {},
    (p) => p.applyImpulse(1, 0, 0, 50, 0, 550),
    (p) => p.getAngularVelocityZ(),
    near(172, 2),
  ],
  [
    'unless the mass is there',
    { massCenterOffsetY: -50 },
    (p) => p.applyImpulse(1, 0, 0, 50, 0, 550),
    (p) => p.getAngularVelocityZ(),
    near(0, 0.1),
  ],
  [
    'or the rotation is fixed',
    { fixedRotation: true },
    (p) => p.applyAngularImpulse(0, 0, 1),
    (p) => p.getAngularVelocityZ(),
    0,
  ],
  [
    'damping slows',
    { linearDamping: 1 },
    (p) => p.setLinearVelocityX(100),
    (p) => p.getLinearVelocityLength(),
    near(37, 1),
  ],
  [
    'and slows spins',
    { angularDamping: 1 },
    (p) => p.setAngularVelocityY(100),
    (p) => p.getAngularVelocityY(),
    near(37, 1),
  ],
  [
    'a rotation reaches the object',
    {},
    (p) => p.setAngularVelocityY(60),
    (p) => p.owner.getRotationY(),
    near(60, 0.5),
  ],
  [
    'a velocity survives a change of the body',
    {},
    (p) => {
      p.setLinearVelocityX(100);
      p.getMass();
      p.owner.setWidth(300);
    },
    (p) => p.getLinearVelocityX() * p.getMass(),
    near(300, 0.1),
  ],
  [
    'the time scale of its layer slows it',
    {},
    (p) => {
      p.owner.getRuntimeLayer().setTimeScale(0.5);
      p.setLinearVelocityX(100);
    },
    (p) => p.owner.x,
    near(50, 1),
  ],
  [
    'what is not a number is ignored',
    {},
    (p) => {
      p.setLinearVelocityX(Number.NaN);
      p.applyImpulseAtCenter(Number.POSITIVE_INFINITY, 0, 0);
    },
    (p) => p.owner.x,
    near(0, 0.01),
  ],
])('%s', async (_, content, act, read, expected) => {
  const { physics, play } = await playCrate({ ...floating, ...content }, { z: 500 });
  act(physics);
  play(1);
  expect(read(physics)).toEqual(expected);
});

test.each(['Box', 'Sphere'].flatMap((shape) => [30, 60, 144].map((fps) => ({ shape, fps }))))(
  'at $fps frames per second, a $shape gets through a tunnel of its own size',
  async ({ shape, fps }) => {
    const places = [0, 1, 2, 3, 4].flatMap((x) => [
      [x, -1, 0] as const,
      [x, 1, 0] as const,
      [x, 0, 1] as const,
    ]);
    const tunnel = places.map(([x, y, z]) =>
      block('Block', [100, 100, 100], [200 + 100 * x, 100 * y, 100 * z]),
    );
    const { crate, physics, play } = await playCrate({ shape }, { fps, others: [ground, ...tunnel] });
    play(6, () => physics.applyForceAtCenter(shape === 'Box' ? 5 : 1, 0, 0));
    expect([crate.x > 600, crate.y]).toEqual([true, near(0, 5)]);
  },
);

test.each([30, 60, 144])('forces and gravity at %i frames per second', async (fps) => {
  const { crate, physics, play } = await playCrate({ linearDamping: 0 }, { z: 1000, fps });
  // It begins to fall in the second frame.
  play(0);
  play(1, () => physics.applyForceAtCenter(2, 0, 0));
  expect([physics.getLinearVelocityX(), crate.getZ()]).toEqual([near(200, 7), near(510, 9)]);
});

test('friction, restitution and bullets', async () => {
  const slide = async (friction: number) => {
    const { crate, physics, play } = await playCrate({ friction });
    physics.setLinearVelocityX(300);
    play(1);
    return crate.x;
  };
  expect([await slide(0), await slide(1)]).toEqual([near(285, 5), near(80, 10)]);

  const ball = await playCrate({ shape: 'Sphere', restitution: 0.9 }, { z: 200 });
  ball.play(1.2);
  expect(ball.crate.getZ()).toBeGreaterThan(120);

  for (const bullet of [false, true]) {
    const { crate, physics, play } = await playCrate(
      { ...floating, bullet },
      { others: [block('Wall', [2, 500, 500], [1200, -200, -200])] },
    );
    physics.setLinearVelocityX(40000);
    play(0.2);
    expect(crate.x < 1200).toBe(bullet);
  }
});

test('nothing has begun to fall when events turn gravity off at the beginning of the scene', async () => {
  const { crate, physics, play } = await playCrate({}, { z: 500 });
  play(0);
  physics.setGravityZ(0);
  play(1);
  expect(crate.getZ()).toBe(500);
});

test('the scene gives gravity and scale, and a scale of 0 is the default one', async () => {
  for (const [worldScale, speed] of [
    [50, 100],
    [0, 200],
  ] as const) {
    const behaviorsSharedData = [body({ gravityX: 2, gravityZ: 0, worldScale })];
    const { physics, play } = await playCrate(
      { linearDamping: 0 },
      { z: 500, scene: { behaviorsSharedData } },
    );
    // It begins to fall in the second frame.
    play(0);
    play(1);
    expect([physics.getLinearVelocityX(), physics.getLinearVelocityZ()]).toEqual([near(speed, 0.1), 0]);
  }
});

test.each<[string, (played: Awaited<ReturnType<typeof playCrate>>) => void]>([
  ['is deleted', ({ get }) => get('Ground').deleteFromScene()],
  ['is moved', ({ get }) => get('Ground').setZ(-5000)],
  ['is deactivated', ({ get }) => get('Ground').activateBehavior('Physics3D', false)],
  ['leaves its layer', ({ behaviorOf }) => behaviorOf<Body>('Ground', 'Physics3D').enableLayer(1, false)],
  ['is masked out', ({ physics }) => physics.enableMask(1, false)],
  ['becomes dynamic', ({ behaviorOf }) => behaviorOf<Body>('Ground', 'Physics3D').setBodyType('dynamic')],
])('a sleeping body falls when its floor %s', async (_, change) => {
  const played = await playCrate({});
  played.play(2);
  expect(played.physics.isAwake).toBe(false);
  change(played);
  played.play(1);
  expect(played.crate.getZ()).toBeLessThan(-300);
});

test('a contact starts once, lasts through sleep and a load, and stops once', async () => {
  const { game, behaviorOf, play } = await playCrate({ restitution: 0 }, { z: 20 });
  const getTouched = (phase: ContactPhase) => behaviorOf<Body>('Crate', 'Physics3D').getTouched(phase);
  const counts = { started: 0, stopped: 0 };
  let save = '';
  const count = () => {
    if (getTouched('started').length > 0) save = JSON.stringify(createSave(game, ['default']));
    for (const phase of ['started', 'stopped'] as const) counts[phase] += getTouched(phase).length;
  };
  play(3, count);
  expect([counts, getTouched('touching').map(({ name }) => name)]).toEqual([
    { started: 1, stopped: 0 },
    ['Ground'],
  ]);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  // Time may stand still at first.
  game.step(0);
  play(1, count);
  expect(counts).toEqual({ started: 1, stopped: 0 });
  behaviorOf<Body>('Crate', 'Physics3D').setLinearVelocityZ(900);
  play(0.5, count);
  expect([counts, getTouched('touching')]).toEqual([{ started: 1, stopped: 1 }, []]);
});

test.each([
  [30, 600],
  [60, 400],
  [144, 200],
])('at %i frames per second, a body that is steered into a wall at %i rests there', async (fps, speed) => {
  const wall = block('Wall', [50, 500, 180], [-150, -250, 0]);
  const { crate, physics, play } = await playCrate({ fixedRotation: true }, { others: [ground, wall], fps });
  let starts = 0;
  let farthest = -100;
  play(3, () => {
    physics.setLinearVelocityX(-speed);
    starts += physics.getTouched('started').filter(({ name }) => name === 'Wall').length;
  });
  play(1, () => {
    physics.setLinearVelocityX(-speed);
    farthest = Math.max(farthest, crate.x);
  });
  expect([starts, farthest]).toEqual([1, near(-100, 1)]);
  play(0.1, () => physics.setLinearVelocityX(speed));
  expect(physics.getTouched('touching').map(({ name }) => name)).toEqual(['Ground']);
});

test.each([30, 60])('at %i frames per second, a wall stops a crate that events move at 600', async (fps) => {
  const wall = block('Wall', [50, 500, 180], [300, -250, 0]);
  const { crate, play } = await playCrate({}, { others: [ground, wall], fps });
  play(3, () => crate.setX(crate.x + 600 / fps));
  expect(crate.x).toEqual(near(200, 40));
});

const getTouched = (physics: Body) => physics.getTouched('touching').map(({ name }) => name);
const doCollide = (object: RuntimeObject3D, other: RuntimeObject3D) =>
  collide(new Map([['A', [object]]]), new Map([['B', [other]]]), false);

test.each([30, 60, 144])(
  'at %i frames per second, a ball bounces off a brick that the events of all objects delete',
  async (fps) => {
    const ball = body({ ...floating, shape: 'Sphere', restitution: 1 });
    for (const x of [0, 3, 7]) {
      const { get, behaviorOf, play } = await playCubes(
        [cube('Ball', [40, 40, 40], [x, 0, 0], ball), block('Brick', [60, 100, 60], [300, -30, 0])],
        { fps },
      );
      const [object, brick] = [get('Ball'), get('Brick')];
      const physics = behaviorOf<Body>('Ball', 'Physics3D');
      physics.setLinearVelocityX(600);
      play(1, () => {
        if (!brick.wasDeleted() && doCollide(object, brick)) brick.deleteFromScene();
      });
      expect([brick.wasDeleted(), physics.getLinearVelocityX()]).toEqual([true, near(-600, 60)]);
    }
  },
);

test('the events of all objects see a character push a crate, until they put it elsewhere', async () => {
  const hero = cube('Hero', [60, 60, 180], [-200, 20, 0], body(), character());
  const { crate, get, behaviorOf, play } = await playCrate({}, { others: [ground, hero] });
  play(1, () => behaviorOf<Character>('Hero', 'Character').simulateForwardKey());
  const seen = [doCollide(get('Hero'), crate)];
  get('Hero').setX(-300);
  expect([...seen, doCollide(get('Hero'), crate)]).toEqual([true, false]);
});

test.each<[string, object, (played: Awaited<ReturnType<typeof playCrate>>, seconds: number) => void]>([
  [
    'a ball on a board that they tilt',
    { shape: 'Sphere' },
    ({ get }, seconds) => get('Board').setRotationY(5 * Math.sin(seconds * 5)),
  ],
  [
    'a ball that jumps up from a board',
    { shape: 'Sphere' },
    ({ physics }) => {
      if (physics.getTouched('touching').length > 0) physics.setLinearVelocityZ(200);
    },
  ],
  [
    'a crate that a character pushes',
    {},
    ({ behaviorOf }) => behaviorOf<Character>('Hero', 'Character').simulateForwardKey(),
  ],
])('the events of all objects see %s collide in each frame', async (_, content, move) => {
  for (const fps of [30, 60, 144]) {
    const board = cube('Board', [2000, 1000, 40], [-1000, -500, -40], body({ bodyType: 'Kinematic' }));
    const hero = cube('Hero', [60, 60, 180], [-65, 20, 0], body(), character());
    const isBall = 'shape' in content;
    const played = await playCrate(content, { fps, others: isBall ? [board] : [board, hero] });
    const other = played.get(isBall ? 'Board' : 'Hero');
    let seconds = 0;
    const play = () => {
      seconds += 1 / fps;
      move(played, seconds);
    };
    played.play(0.5, play);
    played.play(1, () => {
      expect(doCollide(played.crate, other)).toBe(true);
      play();
    });
  }
});

test('the events of all objects see a crate collide with a wall as long as a force presses it there', async () => {
  const { crate, get, physics, play } = await playCrate(
    {},
    { others: [ground, block('Wall', [50, 500, 180], [120, -250, 0])] },
  );
  const press = () => physics.applyForceAtCenter(160, 0, 0);
  play(0.5, press);
  play(1, () => {
    expect(doCollide(crate, get('Wall'))).toBe(true);
    press();
  });
});

test.each<[string, (played: Awaited<ReturnType<typeof playCrate>>) => void]>([
  ['put elsewhere at once', ({ crate }) => crate.setX(2000)],
  [
    'freeze and let slide away',
    ({ crate, physics, play }) => {
      physics.setBodyType('Static');
      play(3, () => crate.setX(crate.x + 2));
    },
  ],
])('a crate that events %s no longer collides with what it lay on', async (_, move) => {
  const table = block('Table', [200, 200, 50], [-50, -50, -50]);
  const played = await playCrate({}, { others: [table] });
  const isOnTable = () => doCollide(played.crate, played.get('Table'));
  played.play(2);
  expect(isOnTable()).toBe(true);
  move(played);
  expect(isOnTable()).toBe(false);
});

test('a crate that sleeps on a lift keeps touching it when events put the lift where it already is', async () => {
  const lift = cube('Lift', [300, 300, 40], [-100, -100, -40], body({ bodyType: 'Kinematic' }));
  const { get, physics, play } = await playCrate({}, { others: [lift] });
  play(2);
  play(0.1, () => {
    expect(getTouched(physics)).toEqual(['Lift']);
    get('Lift').setZ(-40);
  });
});

test.each([
  ['body', []],
  ['character', [character()]],
])('a foe that events move touches a %s that flees more slowly', async (_, behaviors) => {
  const prey = cube('Prey', [50, 50, 50], [200, 0, 0], body({ fixedRotation: true }), ...behaviors);
  const { crate, physics, behaviorOf, play } = await playCrate({}, { others: [ground, prey] });
  const flee = () =>
    behaviors.length > 0
      ? behaviorOf<Character>('Prey', 'Character').setCurrentForwardSpeed(150)
      : behaviorOf<Body>('Prey', 'Physics3D').setLinearVelocityX(150);
  play(1, () => {
    flee();
    crate.setX(crate.x + 5);
  });
  expect(getTouched(physics)).toContain('Prey');
});

test('a foe with a velocity no longer touches what it has hit once events have put it back', async () => {
  const wall = block('Wall', [50, 100, 100], [200, 0, 0]);
  const { crate, physics, play } = await playCrate({}, { others: [ground, wall] });
  const run = () => physics.setLinearVelocityX(200);
  play(1, run);
  expect(getTouched(physics)).toContain('Wall');
  crate.setX(-500);
  play(0, run);
  expect(getTouched(physics)).not.toContain('Wall');
});

test('a crate touches a press that events lower onto it, and no trap beside which they put it', async () => {
  const press = block('Press', [100, 100, 50], [0, 0, 120]);
  const trap = block('Trap', [100, 100, 10], [500, 100, 0]);
  const { crate, get, physics, play } = await playCrate({}, { others: [ground, press, trap] });
  play(0.5, () => get('Press').setZ(get('Press').getZ() - 0.7));
  expect(getTouched(physics)).toContain('Press');
  crate.setX(500);
  play(0.5);
  expect([doCollide(crate, get('Press')), doCollide(crate, get('Trap'))]).toEqual([false, false]);
});

test.each([
  ['a wall', 300, 0],
  ['a saw that they move', 0, -3],
  ['a saw that they move away from it', 600, 1],
])('all events see a crate hit %s, also when the first one answers', async (_, speed, way) => {
  const saw = block('Saw', [50, 100, 100], [200, 0, 0]);
  const { crate, get, physics, play } = await playCrate({ fixedRotation: true }, { others: [ground, saw] });
  physics.setLinearVelocityX(speed);
  let [answers, lives] = [0, 3];
  play(1, () => {
    if (answers === 0) get('Saw').setX(get('Saw').x + way);
    if (doCollide(crate, get('Saw'))) {
      physics.setLinearVelocityX(-400);
      answers++;
    }
    if (doCollide(crate, get('Saw'))) lives--;
  });
  expect([answers, lives]).toEqual([1, 2]);
});

test('events no longer see a crate hit a wall once they have put it beside the wall', async () => {
  const wall = block('Wall', [50, 100, 100], [200, 0, 0]);
  const { crate, get, physics, play } = await playCrate({}, { others: [ground, wall] });
  physics.setLinearVelocityX(600);
  let hits = 0;
  play(0.5, () => {
    if (!doCollide(crate, get('Wall'))) return;
    hits++;
    crate.setY(500);
    expect(doCollide(crate, get('Wall'))).toBe(false);
  });
  expect(hits).toBe(1);
});

test('a crate that turns back in the next frame has hit a foe that events move once', async () => {
  const foe = cube('Foe', [100, 100, 100], [200, 0, 0], body({ fixedRotation: true }));
  const { crate, get, physics, play } = await playCrate({ fixedRotation: true }, { others: [ground, foe] });
  let hits = 0;
  play(0.6, () => {
    physics.setLinearVelocityX(hits > 0 ? -300 : 300);
    get('Foe').setX(get('Foe').x - 2.5);
    if (doCollide(crate, get('Foe'))) hits++;
  });
  expect(hits).toBe(1);
});

test('a truck that events move deep into a crate hits it once if they throw the crate away', async () => {
  const truck = block('Truck', [200, 100, 100], [400, 0, 0]);
  const { crate, get, physics, play } = await playCrate({ fixedRotation: true }, { others: [ground, truck] });
  let hits = 0;
  play(0.6, () => {
    get('Truck').setX(get('Truck').x - 1000 / 60);
    if (!doCollide(crate, get('Truck'))) return;
    hits++;
    physics.setLinearVelocityX(-1100);
    physics.setLinearVelocityZ(500);
  });
  expect(hits).toBe(1);
});

test('a character who turns back at a foe that a tween holds has hit it once', async () => {
  const tween = { name: 'Tween', type: 'Tween::TweenBehavior' };
  const { get, behaviorOf, play } = await playCubes([
    ground,
    cube('Hero', [60, 60, 180], [-200, 0, 0], body(), character()),
    cube('Foe', [60, 60, 180], [0, 0, 0], body({ fixedRotation: true }), tween),
  ]);
  const hold = get('Foe').getBehavior('Tween') as unknown as Record<string, (...values: unknown[]) => void>;
  for (const axis of ['X', 'Y', 'Z']) hold[`addPosition${axis}Tween`]!(axis, 0, 'linear', 9, false);
  const walk = (speed: number) => behaviorOf<Character>('Hero', 'Character').setCurrentForwardSpeed(speed);
  let hits = 0;
  play(1.5, () => {
    walk(hits > 0 ? -300 : 300);
    if (!doCollide(get('Hero'), get('Foe'))) return;
    hits++;
    walk(-300);
  });
  expect(hits).toBe(1);
});

test('an explosion that appears around a foe touches him, although he runs from it', async () => {
  const blast = cube('Blast', [300, 300, 300], [9000, 0, 0], body({ shape: 'Sphere' }));
  const { game, physics, play } = await playCrate(floating, { others: [blast] });
  const run = () => physics.setLinearVelocityX(200);
  play(0.1, run);
  game.getSceneStack().getCurrentScene()!.createObject('Blast')!.setPosition(-150, -100);
  play(0, run);
  expect(getTouched(physics)).toEqual(['Blast']);
});

test.each([
  ['lies', {}],
  ['floats', floating],
])(
  'a crate that %s collides again with a wall once events have moved it away and back',
  async (_, content) => {
    const wall = block('Wall', [50, 500, 180], [110, -250, 0]);
    const { crate, get, play } = await playCrate(content, { others: [ground, wall] });
    const seen = [20, -1, 1].map((way) => {
      play(Math.abs(way) / 60, () => crate.setX(crate.x + Math.sign(way)));
      return doCollide(crate, get('Wall'));
    });
    expect(seen).toEqual([true, false, true]);
  },
);

test('a guard at a wall turns around once after a load, too', async () => {
  const others = [block('Wall', [50, 500, 180], [110, -250, 0])];
  const { game, get, play } = await playCrate({ ...floating, bodyType: 'Kinematic' }, { others });
  const isAtWall = () => doCollide(get('Crate'), get('Wall'));
  while (!isAtWall()) play(0, () => get('Crate').setX(get('Crate').x + 1));
  await restoreSave(game, JSON.parse(JSON.stringify(createSave(game, ['default']))), ['default'], false);
  play(0);
  let speed = 1;
  play(1, () => {
    if (isAtWall()) speed *= -1;
    get('Crate').setX(get('Crate').x + speed);
  });
  expect(get('Crate').x).toBeLessThan(-40);
});

const putElsewhere = (crate: RuntimeObject3D, _: Body, speed: number) => crate.setX(crate.x + speed / 60);
const setVelocity = (_: RuntimeObject3D, physics: Body, speed: number) => physics.setLinearVelocityX(speed);
test.each<[string, string, (crate: RuntimeObject3D, physics: Body, speed: number) => void]>([
  ['put elsewhere', 'Dynamic', putElsewhere],
  ['put elsewhere', 'Kinematic', putElsewhere],
  ['give a velocity', 'Dynamic', setVelocity],
  ['give a velocity', 'Kinematic', setVelocity],
])(
  'a guard that events %s turns around once when they see it touch a wall (%s)',
  async (_, bodyType, move) => {
    const wall = block('Wall', [50, 500, 180], [300, -250, 0]);
    for (const isMovedFirst of [true, false]) {
      const { crate, get, physics, play } = await playCrate({ ...floating, bodyType }, { others: [wall] });
      let speed = 200;
      play(3, () => {
        if (isMovedFirst) move(crate, physics, speed);
        if (doCollide(crate, get('Wall'))) speed *= -1;
        if (!isMovedFirst) move(crate, physics, speed);
      });
      expect(crate.x).toEqual(near(-190, 20));
    }
  },
);

test('a guard whose body is narrower turns around once where events see it touch a wall', async () => {
  const others = [block('Wall', [50, 500, 180], [300, -250, 0])];
  const { crate, get, physics, play } = await playCrate({ ...floating, shapeDimensionA: 80 }, { others });
  let speed = 200;
  play(3, () => {
    if (doCollide(crate, get('Wall'))) speed *= -1;
    physics.setLinearVelocityX(speed);
  });
  expect(crate.x).toEqual(near(-190, 20));
});

test('a character who walks forward turns around once when events see it touch a wall', async () => {
  const hero = cube('Hero', [60, 60, 180], [0, 0, 0], body(), character());
  const wall = block('Wall', [50, 500, 180], [300, -250, 0]);
  const { get, behaviorOf, play } = await playCubes([ground, hero, wall]);
  let turns = 0;
  play(2, () => {
    behaviorOf<Character>('Hero', 'Character').simulateForwardKey();
    if (!doCollide(get('Hero'), get('Wall'))) return;
    get('Hero').setAngle(get('Hero').angle + 180);
    turns++;
  });
  expect([turns, get('Hero').x < 100]).toEqual([1, true]);
});

test.each([30, 60, 144])(
  'at %i frames per second, events see a ball hit the paddle that they move, once',
  async (fps) => {
    const bouncy = { ...floating, shape: 'Sphere', restitution: 1 };
    const { get, behaviorOf, play } = await playCubes(
      [cube('Ball', [24, 24, 24], [60, 0, 0], body(bouncy)), block('Paddle', [140, 20, 24], [0, 200, 0])],
      { fps },
    );
    behaviorOf<Body>('Ball', 'Physics3D').setLinearVelocityY(400);
    let hits = 0;
    play(1, () => {
      get('Paddle').setX(get('Paddle').x + 30 / fps);
      if (doCollide(get('Ball'), get('Paddle'))) hits++;
    });
    expect(hits).toBe(1);
  },
);

test('the events of all objects do not see an object touch what only its body reaches', async () => {
  const field = cube('Field', [50, 50, 50], [300, 0, 0], body({ bodyType: 'Static', shapeDimensionA: 200 }));
  const { crate, get, physics, play } = await playCrate(
    { ...floating, fixedRotation: true },
    { others: [field] },
  );
  play(2, () => {
    physics.setLinearVelocityX(100);
    expect(doCollide(crate, get('Field'))).toBe(false);
  });
  expect(crate.x).toEqual(near(125, 5));
});

test('a body that events keep at its speed bounces off as if they left it alone', async () => {
  const bounce = async (events: (body: Body) => void) => {
    const { physics, play } = await playCrate({ ...floating, restitution: 1 }, { z: 300 });
    const touching: boolean[] = [];
    physics.setLinearVelocityZ(-400);
    play(2, () => {
      touching.push(physics.getTouched('touching').length > 0);
      events(physics);
    });
    return { frames: touching.filter(Boolean).length, speed: Math.round(physics.getLinearVelocityZ()) };
  };
  const alone = await bounce(() => {});
  expect(alone.speed).toBe(400);
  const keepSpeed = (body: Body) => body.setLinearVelocityZ(400 * Math.sign(body.getLinearVelocityZ()));
  expect(await bounce(keepSpeed)).toEqual(alone);
});

const belt = (platform: RuntimeObject3D) => {
  (platform.getBehavior('Physics3D') as Body).setLinearVelocityX(60);
  platform.setX(-150);
};
test.each<[string, (platform: RuntimeObject3D) => void, number[]]>([
  ['move', (platform) => platform.setX(platform.x + 1), [-30, 117, 0]],
  ['put back, but that has a velocity,', belt, [-150, 117, 0]],
  ['raise at once', (platform) => platform.setZ(10), [-150, 0, 30]],
])(
  'a kinematic platform that events %s carries its load, and hurls nothing away',
  async (_, move, places) => {
    const size: [number, number, number] = [400, 400, 20];
    const platform = cube('Platform', size, [-150, -150, -20], body({ bodyType: 'Kinematic', friction: 1 }));
    const { crate, get, play } = await playCrate({}, { others: [platform] });
    play(1);
    play(2, () => move(get('Platform')));
    expect([get('Platform').x, crate.x, crate.getZ()]).toEqual(places.map((place) => near(place, 5)));
  },
);

test('a kinematic hero that events move by whole tiles pushes a crate on in front of it', async () => {
  const hero = cube('Hero', [100, 100, 100], [-100, 0, 0], body({ bodyType: 'Kinematic' }));
  const { crate, get, play } = await playCrate({}, { others: [ground, hero] });
  for (const x of [-100, 0, 100]) {
    get('Hero').setX(x);
    play(0.5);
  }
  expect([crate.x, crate.y, crate.getZ()]).toEqual([near(200, 5), near(0, 5), near(0, 1)]);
});

test('a kinematic hero that events move by whole tiles collides with a trap only where he is on it', async () => {
  const others = [block('Trap', [100, 100, 5], [100, 0, 0])];
  const { crate, get, play } = await playCrate({ bodyType: 'Kinematic' }, { others });
  const seen = [0, 100, 200].map((x) => {
    crate.setX(x);
    play(0.5);
    return doCollide(crate, get('Trap'));
  });
  expect(seen).toEqual([false, true, false]);
});

test('a crate falls once events take away the platform on which it sleeps', async () => {
  const platform = cube('Platform', [200, 200, 20], [-50, -50, -20], body({ bodyType: 'Kinematic' }));
  const { crate, get, play } = await playCrate({}, { others: [platform] });
  play(1);
  get('Platform').setX(300);
  play(0.5);
  expect(crate.getZ()).toBeLessThan(-50);
});

test('a body that forces hold back keeps its speed', async () => {
  const { crate, physics, play } = await playCrate(floating, { others: [] });
  physics.setLinearVelocityX(300);
  play(1, () => crate.addForce(-200, 0, 0));
  expect(crate.x).toEqual(near(100, 1));
});

test('a kinematic platform stays where a tween of all its axes has left it', async () => {
  const platform = cube('Platform', [400, 400, 20], [0, 0, 0], body({ bodyType: 'Kinematic' }), {
    name: 'Tween',
    type: 'Tween::TweenBehavior',
  });
  const { get, play } = await playCubes([platform]);
  const tween = get('Platform').getBehavior('Tween') as unknown as Record<
    'addPositionTween' | 'addPositionZTween',
    (id: string, ...values: unknown[]) => void
  >;
  tween.addPositionTween('Aside', 300, 200, 'easeOutQuad', 1.05, false);
  tween.addPositionZTween('Up', 100, 'easeOutQuad', 1.05, false);
  play(3);
  const { x, y } = get('Platform');
  expect([x, y, get('Platform').getZ()]).toEqual([300, 200, 100].map((value) => near(value, 0.01)));
});

test.each([30, 60, 144])(
  'at %i frames per second, a body that events hold up falls from rest, or is thrown',
  async (fps) => {
    const { crate, physics, play } = await playCrate({}, { fps });
    play(3, () => crate.setZ(400));
    expect(physics.getLinearVelocityZ()).toEqual(near(0, 40));
    physics.setLinearVelocityX(300);
    play(0.5);
    expect([crate.x, crate.getZ()]).toEqual([near(146, 3), near(268, 15)]);
  },
);

test.each([
  [60, 'Box'],
  [60, 'Sphere'],
  [144, 'Box'],
  [144, 'Sphere'],
])('at %i frames per second, a %s crosses the seams of a floor as if it were one', async (fps, shape) => {
  const tiles = Array.from({ length: 80 }, (_, index) =>
    block('Tile', [100, 100, 100], [100 * (index >> 1) - 100, 100 * (index & 1) - 100, -100]),
  );
  const slide = async (others: (typeof ground)[]) => {
    const { crate, physics, play } = await playCrate({ shape }, { others, fps });
    crate.setY(-60);
    play(0.5);
    physics.setLinearVelocityX(1000);
    let highest = 0;
    play(2, () => {
      highest = Math.max(highest, crate.getZ());
    });
    return [crate.x, crate.y, highest];
  };
  const [x, y, highest] = await slide([ground]);
  expect(await slide(tiles)).toEqual([near(x!, 10), near(y!, 1), near(highest!, 2)]);
});

test.each([30, 144])(
  'at %i frames a second, a ball bounces off a wall of blocks at a small angle',
  async (fps) => {
    const wall = Array.from({ length: 20 }, (_, index) =>
      block('Wall', [100, 100, 100], [100 * index, 150, 0]),
    );
    const content = { ...floating, shape: 'Sphere', restitution: 1, friction: 0 };
    const { crate, physics, play } = await playCrate(content, { others: wall, fps });
    physics.setLinearVelocityX(500);
    physics.setLinearVelocityY(35);
    play(3);
    expect([crate.x, crate.y]).toEqual([near(1500, 5), near(-5, 5)]);
  },
);

test('a small ball stops where it meets the seam of a wall', async () => {
  const wall = [-100, 0].map((y) => block('Wall', [100, 100, 100], [400, y, -50]));
  const ball = cube('Ball', [6, 6, 6], [0, -3, -3], body({ ...floating, shape: 'Sphere' }));
  const { get, behaviorOf, play } = await playCubes([ball, ...wall]);
  behaviorOf<Body>('Ball', 'Physics3D').setLinearVelocityX(1000);
  play(1);
  expect(get('Ball').x).toEqual(near(340, 54));
});

test.each(
  [30, 60, 144].flatMap((fps) => [
    { fps, shooter: 'a character', behaviors: [body(), character()] },
    { fps, shooter: 'a ship', behaviors: [body(floating)] },
  ]),
)(
  'at $fps frames per second, the shots of $shooter fly straight and hit others',
  async ({ fps, behaviors }) => {
    const { game, get, play } = await playCubes(
      [
        ground,
        cube('Shooter', [60, 60, 50], [0, 0, 0], ...behaviors),
        cube('Enemy', [60, 60, 100], [400, 0, 0], body()),
        cube('Bullet', [12, 12, 12], [900, 900, 0], body({ ...floating, shape: 'Sphere' })),
      ],
      { fps },
    );
    play(0.1);
    const bullet = game.getSceneStack().getCurrentScene()!.createObject('Bullet') as RuntimeObject3D;
    bullet.setPosition(10, 24);
    bullet.setZ(30);
    const physics = bullet.getBehavior('Physics3D') as Body;
    physics.setLinearVelocityX(1500);
    const touched: string[] = [];
    play(0.4, () => touched.push(...physics.getTouched('started').map(({ name }) => name)));
    // Events see both: it could also have been shot at whom it begins in.
    const hits = ['Shooter', 'Enemy'];
    expect([get('Shooter').x, get('Shooter').y, touched]).toEqual([near(0, 0.1), near(0, 0.1), hits]);
  },
);

test('coins that events throw up one after the other from one place push each other apart', async () => {
  const { game, play } = await playCubes([ground, cube('Coin', [20, 20, 20], [900, 0, 0], body())]);
  const coins = Array.from({ length: 3 }, () => {
    play(0.05);
    const coin = game.getSceneStack().getCurrentScene()!.createObject('Coin') as RuntimeObject3D;
    coin.setZ(100);
    (coin.getBehavior('Physics3D') as Body).setLinearVelocityZ(200);
    return coin;
  });
  play(3);
  const getDistance = (one: RuntimeObject3D, other: RuntimeObject3D) =>
    Math.hypot(one.x - other.x, one.y - other.y, one.getZ() - other.getZ());
  const distances = coins.map((coin, index) => getDistance(coin, coins.at(index - 1)!));
  expect(Math.min(...distances)).toBeGreaterThan(17);
});

test('an object without a size, and rays', async () => {
  const { get, physics, play } = await playCrate(
    {},
    { others: [ground, cube('Dot', [0, 0, 0], [500, 0, 50], body({ density: 0 }))] },
  );
  const [from, to] = [
    { x: 50, y: 50, z: 300 },
    { x: 50, y: 50, z: -300 },
  ];
  expect(physics.world.castRay(from, to)).toMatchObject({
    object: { name: 'Crate' },
    distance: near(200, 0.1),
    normal: { z: 1 },
  });
  expect(physics.world.castRay(from, to, ({ name }) => name !== 'Crate')?.position.z).toEqual(near(0, 0.1));
  play(2);
  expect(get('Dot').getZ()).toEqual(near(0, 1));
});

test('an object with its own surface is static, and follows its changes', async () => {
  const { get, crate, play } = await playCrate(
    {},
    { z: 100, others: [cube('Terrain', [0, 0, 0], [0, 0, 0], body())] },
  );
  const triangleAt = (z: number) => new Float32Array([-900, -900, z, 2000, -900, z, -900, 2000, z]);
  let surfaces = [triangleAt(30)];
  Object.assign(get('Terrain'), { getPhysicsSurfaces: () => surfaces });
  play(2);
  expect(crate.getZ()).toEqual(near(30, 1));
  surfaces = [triangleAt(-70), new Float32Array(9)];
  play(2);
  expect(crate.getZ()).toEqual(near(-70, 1));
});

describe('joints', () => {
  const hang = () =>
    playCrate(
      { linearDamping: 2, angularDamping: 2 },
      { z: 1000, others: [block('Hook', [10, 10, 10], [345, 45, 1045])] },
    );
  test.each<[string, (physics: Body, hook: Body['owner']) => void, number, number]>([
    ['fixed', (physics, hook) => physics.addFixedJoint(hook), 0, 1000],
    ['ball', (physics, hook) => physics.addBallJoint(hook, 350, 50, 1050), 300, 700],
    ['hinge that swings', (physics, hook) => physics.addHingeJoint(hook, 350, 50, 1050, 0, 1, 0), 300, 700],
    ['hinge like a door', (physics, hook) => physics.addHingeJoint(hook, 350, 50, 1050, 0, 0, 1), 0, 1000],
  ])('%s', async (_, join, x, z) => {
    const { crate, get, physics, play } = await hang();
    join(physics, get('Hook'));
    play(0.5);
    physics.setDensity(2);
    play(8);
    expect([crate.x, crate.getZ()]).toEqual([near(x, 6), near(z, 6)]);
    get('Hook').setZ(945);
    play(2);
    expect(crate.getZ()).toBeLessThan(z - 30);
    get('Hook').deleteFromScene();
    play(2);
    expect(crate.getZ()).toBeLessThan(z - 400);
  });

  test('events that add the same joints in each frame add each once', async () => {
    const { get, physics, play } = await hang();
    play(3, () => {
      for (const y of [46, 54]) physics.addBallJoint(get('Hook'), 350, y, 1050);
    });
    expect([physics.world.joints.length, get('Crate').x]).toEqual([2, near(300, 60)]);
  });

  test('also where both objects move on', async () => {
    const bob = cube('Bob', [100, 100, 100], [300, 0, 3000], body());
    const { get, physics, play } = await playCrate({}, { z: 3000, others: [bob] });
    play(0.5, () => physics.addBallJoint(get('Bob'), 200, 50, 3050));
    expect(physics.world.joints.length).toBe(1);
  });
});

const everything = [
  ground,
  cube('Crate', [100, 100, 100], [0, 0, 900], body()),
  cube(
    'Bob',
    [100, 100, 100],
    [0, 900, 900],
    body({ shape: 'Capsule', shapeDimensionA: 20, massCenterOffsetZ: 5 }),
  ),
  cube('Hero', [50, 50, 180], [900, 0, 0], body(), character()),
  cube('Car', [200, 100, 60], [0, -900, 0], body(), car(), handling()),
];
const start = async () => {
  const played = await playCubes(everything);
  const set = () => {
    played.behaviorOf<Body>('Bob', 'Physics3D').addBallJoint(played.get('Ground'), 300, 950, 950);
    for (const name of ['Crate', 'Car']) played.behaviorOf<Body>(name, 'Physics3D').setLinearVelocityX(300);
  };
  const look = (margin = 0) =>
    everything.flatMap(({ name }) =>
      [played.get(name).x, played.get(name).getZ()].map((value) => (margin ? near(value, margin) : value)),
    );
  return { ...played, set, look };
};

test('a saved game, and a scene that was paused, go on as they would have', async () => {
  const { game, play, set, look } = await start();
  set();
  play(0.4);
  const save = JSON.stringify(createSave(game, ['default']));
  play(0.5);
  const expected = look(3);

  await restoreSave(game, JSON.parse(save), ['default'], false);
  play(0.2);
  game.getSceneStack().push('Other');
  play(1);
  game.getSceneStack().pop();
  play(0.3);
  expect(look()).toEqual(expected);
});

test('what a save leaves alone hangs on', async () => {
  const hook = cube('Hook', [50, 50, 50], [0, 0, 800], body({ bodyType: 'Static' }), unsaved);
  const lamp = cube('Lamp', [50, 50, 50], [0, 0, 700], body(), unsaved);
  const { game, get, behaviorOf, play } = await playCubes([hook, lamp]);
  behaviorOf<Body>('Lamp', 'Physics3D').addBallJoint(get('Hook'), 25, 25, 800);
  const save = JSON.stringify(createSave(game, ['default']));
  await restoreSave(game, JSON.parse(save), ['default'], false);
  play(2);
  expect(get('Lamp').getZ()).toEqual(near(700, 1));
});

test('200 scene changes leave the heap as it was', async () => {
  const { game, play, set, behaviorOf } = await start();
  const visit = () => {
    set();
    play(0.05);
    behaviorOf<Body>('Crate', 'Physics3D').world.castRay({ x: 0, y: 0, z: 50 }, { x: 0, y: 0, z: -50 });
    game.getSceneStack().replace('Other', true);
    return joltLibrary.api!.JoltInterface.prototype.sGetFreeMemory();
  };
  const free = visit();
  for (let count = 0; count < 199; count++) visit();
  expect(visit()).toBe(free);
});

test.each([0, -1])(
  'characters and cars survive sizes and properties of %i, and a frame of a minute',
  async (value) => {
    const [ofBody, ofCharacter, ofCar, ofHandling] = [
      bodyProperties,
      characterProperties,
      carProperties,
      handlingProperties,
    ].map((rows) =>
      Object.fromEntries(rows.flatMap(({ name, type }) => (type === 'number' ? [[name, value]] : []))),
    );
    const broken = [
      cube('Dot', [0, 0, 0], [0, 0, 9], body(), character()),
      cube('Toy', [0, 0, 0], [500, 0, 9], body(), car(), handling()),
      cube('Hero', [50, 50, 180], [1000, 0, 9], body(ofBody), character(ofCharacter)),
      cube('Car', [200, 100, 60], [1500, 0, 9], body(ofBody), car(ofCar), handling(ofHandling)),
    ];
    const { game, get, play } = await playCubes([ground, ...broken]);
    game.data.properties = { minFPS: 0 };
    game.step(60000);
    play(2, () => {
      for (const { name } of broken)
        for (const method of ['simulateForwardKey', 'simulateLeftKey', 'simulateJumpKey']) {
          const driver = get(name).behaviors[1]!;
          Reflect.get(driver, method)?.call(driver);
        }
    });
    expect(broken.map(({ name }) => get(name).x + get(name).getZ() + get(name).angle)).toEqual(
      broken.map(() => near(0, 20000)),
    );
  },
);
