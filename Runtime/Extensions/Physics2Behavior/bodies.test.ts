import type { BehaviorData, InstanceData } from '@core/tables/savedFormat';
import { describe, expect, test, vi } from 'vitest';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import { near } from '../../testing/near';
import { box, playScene } from '../../testing/playScene';
import { unsaved } from '../../testing/unsaved';
import { collide } from '../../tools/objects';
import { createSave } from '../SaveState/internal/createSave';
import { restoreSave } from '../SaveState/internal/restoreSave';
import { box2dLibrary } from './box2d';
import type { Physics2RuntimeBehavior as Body } from './physics2runtimebehavior';
import './physics2runtimebehavior';
import '../TweenBehavior/tweenruntimebehavior';

const type = 'Physics2::Physics2Behavior';
const physics = (content = {}) => ({ name: 'Physics2', type, content });
const floating = { gravityScale: 0, linearDamping: 0, angularDamping: 0 };

/** A crate of 100 by 100 at 0;0 and another at 300;0, above a ground whose top is at 500. */
async function start(
  content: object = {},
  { fps = 60, shared = {}, crate = {} as Partial<InstanceData> } = {},
  ...behaviors: BehaviorData[]
) {
  const objects = [
    box('Crate', 100, 100, physics(content), ...behaviors),
    box('Other', 100, 100, physics(floating)),
    box('Ball', 10, 10, physics({ ...floating, shape: 'Circle' })),
    box('Ground', 20000, 100, physics({ bodyType: 'Static' })),
  ];
  const instances = [
    { name: 'Crate', x: 0, y: 0, ...crate },
    { name: 'Other', x: 300, y: 0 },
    { name: 'Ground', x: -10000, y: 500 },
  ];
  const scene = { behaviorsSharedData: [physics(shared)] };
  const { game } = await playScene(objects, instances, { scene });
  const get = (name: string) =>
    game.getSceneStack().getCurrentScene()!.getObjects(name)[0]!.getBehavior('Physics2') as Body;
  const play = (seconds: number, events = () => {}) => {
    for (let frame = 0; frame < Math.max(1, Math.round(seconds * fps)); frame++) {
      events();
      game.step(1000 / fps);
    }
  };
  return { game, get, play, body: get('Crate'), other: get('Other') };
}

test.each([60, 20])(
  'at %i frames per second, a body that the player holds stays at the pointer, and then falls from rest',
  async (fps) => {
    const { game, get, play } = await start(
      {},
      { fps },
      { name: 'Drag', type: 'DraggableBehavior::Draggable' },
    );
    const crate = get('Crate').owner;
    game.input.onMouseMove(50, 50);
    game.input.onMouseButtonPressed(0);
    play(3);
    expect(crate.y).toEqual(near(0, 2));
    game.input.onMouseMove(50, 20);
    game.input.onMouseButtonReleased(0);
    play(0.1);
    expect(crate.y).toEqual(near(-25, 3));
  },
);

test.each([30, 60, 144])(
  'at %i frames per second, a body that events hold falls from rest, or is thrown',
  async (fps) => {
    const { body, play } = await start({}, { fps });
    play(3, () => body.owner.setPosition(0, 0));
    body.setLinearVelocityX(300);
    play(0.5);
    expect([body.owner.x, body.owner.y]).toEqual([near(146, 5), near(125, 25)]);
    // One that leaves the screen keeps its speed.
    body.owner.setX(-100);
    play(0.1);
    expect(body.owner.x).toEqual(near(-72, 5));
  },
);

test.each([30, 60, 144])('at %i frames per second, a top-down hero soon leaves a wall', async (fps) => {
  const legs = { name: 'Legs', type: 'TopDownMovementBehavior::TopDownMovementBehavior' };
  const { body, get, play } = await start(floating, { fps }, legs);
  const hero = body.owner;
  get('Other').setBodyType('Static');
  const steer = hero.getBehavior('Legs') as unknown as Record<
    'simulateLeftKey' | 'simulateRightKey',
    () => void
  >;
  play(3, () => steer.simulateRightKey());
  const { x } = hero;
  play(0.15, () => steer.simulateLeftKey());
  expect([x, hero.x < x - 3]).toEqual([near(200, 8), true]);
});

test.each([16, 64])('a tower of crates of %i pixels stands straight', async (size) => {
  const { scene, run } = await playScene(
    [box('Crate', size, size, physics()), box('Ground', 2000, 50, physics({ bodyType: 'Static' }))],
    [
      { name: 'Ground', x: -1000, y: 0 },
      ...Array.from({ length: 12 }, (_, level) => ({ name: 'Crate', x: 0, y: -size * (level + 1) })),
    ],
  );
  run(300);
  for (const { x, angle } of scene.getObjects('Crate'))
    expect([x, angle]).toEqual([near(0, 1), near(0, 0.1)]);
});

test('a body falls and drives on while events only round its position, or push it against its way', async () => {
  const { body, other, play } = await start();
  // It begins to fall in the second frame.
  play(0);
  play(0.8, () => {
    body.owner.setY(Math.round(body.owner.y));
    other.setLinearVelocityX(60);
    other.owner.setX(other.owner.x - 1);
  });
  expect([body.owner.y, other.owner.x]).toEqual([near(310, 10), near(300, 2)]);
});

test.each<[string, (crate: RuntimeObject, seconds: number) => void]>([
  ['forces', (crate) => crate.addForce(-200, 0, 0)],
  ['the same step in each frame', (crate) => crate.setX(crate.x - 200 / 60)],
  ['steps for the time of each frame', (crate, seconds) => crate.setX(crate.x - 200 * seconds)],
])('a body that %s hold back keeps its speed', async (_, move) => {
  const { game, body } = await start(floating);
  body.setLinearVelocityX(300);
  for (let frame = 0; frame < 60; frame++) {
    // On a screen, frames are never quite as long as each other.
    const seconds = (1 + (frame % 2) / 50) / 60.6;
    move(body.owner, seconds);
    game.step(seconds * 1000);
  }
  expect(body.owner.x).toEqual(near(100, 2));
});

test('a body that a tween moves follows it, and then falls from rest', async () => {
  const { body, play } = await start({}, {}, { name: 'Tween', type: 'Tween::TweenBehavior' });
  const crate = body.owner;
  const tween = crate.getBehavior('Tween') as unknown as Record<
    'addPositionXTween' | 'addPositionYTween',
    (id: string, to: number, easing: string, seconds: number, deletes: boolean) => void
  >;
  tween.addPositionYTween('Rise', -100, 'linear', 2, false);
  play(2);
  expect(crate.y).toEqual(near(-100, 1));
  play(0.1);
  expect(crate.y).toEqual(near(-92, 3));
  // It still falls while it is only moved sideways.
  tween.addPositionXTween('Shift', 50, 'linear', 0.5, false);
  play(0.5);
  expect([crate.x, crate.y]).toEqual([near(50, 1), near(90, 15)]);
});

const triangle = [
  { x: -50, y: 30 },
  { x: 0, y: -50 },
  { x: 50, y: 30 },
];
test.each<[string, object, number]>([
  ['a box', {}, 400],
  ['a flat box', { shapeDimensionA: 200, shapeDimensionB: 20 }, 440],
  ['a circle', { shape: 'Circle', shapeDimensionA: 80 }, 370],
  ['an edge', { shape: 'Edge' }, 450],
  ['a polygon', { shape: 'Polygon', vertices: triangle }, 420],
  ['a polygon from the corner', { shape: 'Polygon', polygonOrigin: 'TopLeft', vertices: triangle }, 470],
  ['a flat polygon, as a box', { shape: 'Polygon', vertices: [0, 5, 9].map((x) => ({ x, y: x })) }, 400],
  ['a shape that is offset', { shapeOffsetY: 25 }, 375],
  ['a body without density', { density: 0 }, 400],
  ['a body without gravity', { gravityScale: 0 }, 0],
  ['a static body', { bodyType: 'Static' }, 0],
  ['a kinematic body', { bodyType: 'Kinematic' }, 0],
])('%s comes to rest', async (_, content, y) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { body, play } = await start(content);
  play(3);
  expect(body.owner.y).toEqual(near(y, 2));
});

test.each<[string, object, (body: Body) => void, (body: Body) => unknown, unknown]>([
  [
    'the density gives the mass',
    { density: 4 },
    (b) => b.applyImpulse(-2, 0, 50, 50),
    (b) => [b.getMass(), b.getLinearVelocityX()],
    [4, near(-50, 0.1)],
  ],
  [
    'a changed one too',
    {},
    (b) => {
      b.setDensity(2);
      b.applyPolarImpulse(-90, 2, 50, 50);
    },
    (b) => b.getLinearVelocityY(),
    near(-100, 0.1),
  ],
  [
    'and the size',
    {},
    (b) => {
      b.owner.setWidth(50);
      b.setShapeScale(2);
    },
    (b) => [b.getMass(), b.getMassCenterX()],
    [near(2, 0.01), near(25, 0.1)],
  ],
  [
    'an impulse off center spins',
    {},
    (b) => b.applyImpulseTowardPosition(0.1, -900, 50, 50, 100),
    (b) => b.getAngularVelocity(),
    near(17.2, 0.2),
  ],
  [
    'unless the rotation is fixed',
    { fixedRotation: true },
    (b) => b.applyAngularImpulse(1),
    (b) => b.owner.angle,
    0,
  ],
  [
    'damping slows down',
    { linearDamping: 1, angularDamping: 2 },
    (b) => {
      b.setLinearVelocityAngle(180, 100);
      b.setAngularVelocity(100);
    },
    (b) => [b.getLinearVelocityLength(), b.getAngularVelocity(), b.isLinearVelocityAngleAround(-175, 10)],
    [near(37, 1), near(14, 1), true],
  ],
  [
    'the time scale slows all',
    {},
    (b) => {
      b.setTimeScale(0.5);
      b.setLinearVelocityX(-100);
    },
    (b) => b.owner.x,
    near(-50, 1),
  ],
  [
    'so does that of its layer',
    {},
    (b) => {
      b.owner.getRuntimeLayer().setTimeScale(0.5);
      b.setLinearVelocityX(-100);
    },
    (b) => b.owner.x,
    near(-50, 1),
  ],
  ['a resting body sleeps', {}, () => {}, (b) => b.isSleeping(), true],
  ['if it may', { canSleep: false }, () => {}, (b) => b.isSleeping(), false],
  [
    'other layers are passed through',
    {},
    (b) => {
      b.enableMask(1, false);
      b.setLinearVelocityX(600);
    },
    (b) => b.owner.x,
    near(600, 1),
  ],
  [
    'a bouncy body gives its speed away',
    { restitution: 1 },
    (b) => b.setLinearVelocityX(600),
    (b) => b.getLinearVelocityX(),
    near(0, 5),
  ],
  [
    'a deactivated body stays',
    {},
    (b) => {
      b.setLinearVelocityX(100);
      b.activate(false);
    },
    (b) => b.owner.x,
    0,
  ],
  [
    'nonsense is ignored',
    {},
    (b) => {
      b.applyForce(Number.NaN, 0, 0, 0);
      b.setAngularVelocity(1 / 0);
      b.setFriction(Number.NaN);
      b.owner.setSize(0, 0);
    },
    (b) => [b.owner.x, b.owner.angle],
    [near(0, 0.1), 0],
  ],
])('%s', async (_, content, act, read, expected) => {
  const { body, play } = await start({ ...floating, ...content });
  act(body);
  play(1);
  expect(read(body)).toEqual(expected);
});

test.each([30, 60, 144])('gravity, forces and friction act alike at %i frames a second', async (fps) => {
  const { body, other, play } = await start(
    { linearDamping: 0, friction: 0.3 },
    { fps, shared: { gravityY: 5, worldScale: 0 }, crate: { y: 399 } },
  );
  body.setLinearVelocityX(-300);
  play(1, () => {
    other.applyForce(1, 0, other.getMassCenterX(), other.getMassCenterY());
    other.applyTorque(0.1);
  });
  expect([body.getLinearVelocityX(), other.owner.x, other.getAngularVelocity()]).toEqual([
    near(-150, 6),
    near(350, 1.5),
    near(34.4, 0.5),
  ]);
});

const belt = (platform: Body) => {
  platform.setLinearVelocityX(20);
  platform.owner.setX(300);
};
test.each<[string, (platform: Body) => void, number[]]>([
  ['move', ({ owner }) => owner.setX(owner.x + 1), [420, 417, -100]],
  ['put back, but that has a velocity,', belt, [300, 337, -100]],
  ['raise at once', ({ owner }) => owner.setY(-30), [300, 300, -130]],
])(
  'a kinematic platform that events %s carries its load, and hurls nothing away',
  async (_, move, places) => {
    const { get, play } = await start({}, { crate: { x: 300, y: -100 } });
    const [platform, { owner: crate }] = [get('Other'), get('Crate')];
    platform.setBodyType('Kinematic');
    play(1);
    play(2, () => move(platform));
    expect([platform.owner.x, crate.x, crate.y]).toEqual(places.map((place) => near(place, 5)));
  },
);

test('a kinematic hero that events move by whole tiles pushes a crate on in front of it', async () => {
  const { get, play } = await start({ bodyType: 'Kinematic' }, { crate: { x: 200, y: 0 } });
  const [hero, crate] = [get('Crate').owner, get('Other').owner];
  for (const x of [200, 300, 400]) {
    hero.setX(x);
    play(0.5);
  }
  expect([crate.x, crate.y]).toEqual([near(500, 3), near(0, 1)]);
});

test('a wall stops a hero whom events move into it by whole tiles', async () => {
  const { body, other, play } = await start({ ...floating, fixedRotation: true }, { crate: { x: 200 } });
  other.setBodyType('Static');
  for (let step = 0; step < 3; step++) {
    body.owner.setX(body.owner.x + 100);
    play(0.5);
  }
  expect([body.owner.x, body.owner.y]).toEqual([near(200, 3), near(0, 1)]);
});

test('crates that events swap on a grid stay in their cells', async () => {
  const { body, other, play } = await start(floating, { crate: { x: 200 } });
  play(0.1);
  body.owner.setX(300);
  other.owner.setX(200);
  play(0.5);
  expect([body.owner.x, other.owner.x]).toEqual([near(300, 0.1), near(200, 0.1)]);
});

test('a car that events put back keeps its wheel in place', async () => {
  const { scene, run } = await playScene(
    [box('Car', 120, 40, physics(floating)), box('Wheel', 30, 30, physics(floating))],
    [{ name: 'Car' }, { name: 'Wheel', x: 5, y: 20 }],
  );
  const [car, wheel] = ['Car', 'Wheel'].map((name) => scene.getObjects(name)[0]!) as [
    RuntimeObject,
    RuntimeObject,
  ];
  const body = car.getBehavior('Physics2') as Body;
  body.addWheelJoint(20, 35, wheel, 20, 35, 90, 4, 0.7, false, 0, 0, false, null);
  run(10);
  for (const part of [car, wheel]) part.setX(part.x + 800);
  run(1);
  expect([car.angle, wheel.x - car.x]).toEqual([near(0, 0.01), near(5, 0.01)]);
});

describe('among blocks', () => {
  const build = async (
    content: object,
    rows: string[],
    { fps = 60, type = 'Static', gravityY = 9.8 } = {},
  ) => {
    const objects = [
      box('Crate', 32, 32, physics(content)),
      box('Block', 32, 32, physics({ bodyType: type })),
    ];
    const instances = rows.flatMap((row, y) =>
      [...row].flatMap((cell, x) => (cell === '#' ? { name: 'Block', x: x * 32, y: y * 32 } : [])),
    );
    const scene = { behaviorsSharedData: [physics({ gravityY })] };
    const played = await playScene(objects, [{ name: 'Crate', x: 64, y: 0 }, ...instances], { scene });
    const crate = played.scene.getObjects('Crate')[0]!;
    const play = (seconds: number, events = () => {}) => {
      for (let frame = 0; frame < seconds * fps; frame++) {
        played.game.step(1000 / fps);
        events();
      }
    };
    return { crate, body: crate.getBehavior('Physics2') as Body, play };
  };
  test.each(['Box', 'Circle'])('a %s falls into a shaft of its own width', async (shape) => {
    const { crate, play } = await build({ shape }, ['     ', '## ##', '## ##', '## ##', '#####']);
    play(2);
    expect([crate.x, crate.y]).toEqual([near(64, 0.5), near(96, 0.5)]);
  });
  test.each([
    ['Box', 'Static', 300, 141],
    ['Circle', 'Static', 800, 1073],
    ['Circle', 'Kinematic', 800, 1073],
  ])('a %s crosses %s ones at %i as if they were one', async (shape, type, speed, way) => {
    for (const x of [60, 62, 64, 66, 68]) {
      const { crate, body, play } = await build({ shape }, ['', '#'.repeat(70)], { type });
      crate.setX(x);
      play(0.5);
      body.setLinearVelocityX(speed);
      let highest = 0;
      play(2, () => {
        highest = Math.max(highest, -crate.y);
      });
      expect([crate.x - x, highest]).toEqual([near(way, 5), near(0, 0.5)]);
    }
  });
  test('a small ball stops where it meets the seam of a wall', async () => {
    const content = { shape: 'Circle', gravityScale: 0 };
    const { crate, body, play } = await build(content, Array(4).fill('          #'));
    crate.setSize(8, 8);
    crate.setY(60);
    body.setLinearVelocityX(1000);
    play(1);
    expect(crate.x).toEqual(near(260, 52));
  });
  test.each([30, 60, 144])(
    'at %i frames a second, a hero steered into a wall falls along it',
    async (fps) => {
      const rows = [...Array(12).fill('   #'), '####'];
      const { crate, body, play } = await build({ fixedRotation: true }, rows, { fps });
      play(1.2, () => body.setLinearVelocityX(200));
      expect(crate.y).toEqual(near(351, 2));
      // Once it is let go, the wall holds it again where it presses on it.
      crate.setY(100);
      body.setGravityX(30);
      play(1);
      expect(crate.y).toBeLessThan(300);
    },
  );
  test.each([30, 144])('at %i frames a second, a ball bounces on at a small angle', async (fps) => {
    const rows = ['', '', '', '#'.repeat(60)];
    const content = { ...floating, gravityScale: 1, shape: 'Circle', restitution: 1, friction: 0 };
    const { crate, body, play } = await build(content, rows, { fps, gravityY: 0 });
    body.setLinearVelocityAngle(4, 500);
    play(3);
    expect([crate.y, body.getLinearVelocityAngle()]).toEqual([near(23, 2), near(-4, 0.1)]);
  });
});

test.each([30, 60, 144])(
  'at %i frames per second, shots fly straight out of who fires them, and hit others',
  async (fps) => {
    const { body: ship, other, play } = await start(floating, { fps });
    play(0.1);
    const shoot = (y: number) => {
      const shot = ship.getScene().createObject('Ball', { x: 0, y, layer: '' })!;
      (shot.getBehavior('Physics2') as Body).setLinearVelocityX(500);
      return shot;
    };
    const shot = shoot(0);
    play(0.3);
    expect([shot.x, shot.y]).toEqual([near(150, 5), near(0, 0.1)]);
    play(0.5);
    const { x, y, angle } = ship.owner;
    expect([x, y, angle, other.owner.x > 300]).toEqual([0, 0, 0, true]);
    // Two shots aren't fired from each other.
    const [upper, lower] = [shoot(40), shoot(42)];
    play(0.3);
    expect(lower.y - upper.y).toBeGreaterThan(9);
  },
);

test('crates that bounce well stay on the pile that they were placed on, with small gaps', async () => {
  const { game, body, play } = await start({ restitution: 0.9 }, { crate: { y: 399 } });
  for (let y = 298; y > -300; y -= 101) body.getScene().createObject('Crate', { x: 0, y, layer: '' });
  play(3);
  const pile = game.getSceneStack().getCurrentScene()!.getObjects('Crate');
  expect(pile.map(({ x, y }) => [x, y])).toEqual(
    pile.map((_, index) => [near(0, 2), near(400 - index * 100, 5)]),
  );
});

test('bodies of two kinds that events throw together from one place push each other apart', async () => {
  const { body, other, play } = await start();
  play(0.1);
  const ball = body.getScene().createObject('Ball', { x: 380, y: 45, layer: '' })!;
  for (const thrown of [other, ball.getBehavior('Physics2') as Body]) thrown.setLinearVelocityY(-200);
  play(1);
  expect(ball.x - other.owner.x).toBeGreaterThan(99);
});

test('nothing has begun to fall when events turn gravity off at the beginning of the scene', async () => {
  const { body, play } = await start();
  play(0);
  body.setGravityY(0);
  play(1);
  expect(body.owner.y).toBe(0);
});

test('a running game takes over the gravity that was changed in the editor', async () => {
  const { game, body, play } = await start({}, { shared: { gravityX: 1, gravityY: 5 } });
  body.setGravityX(3);
  const scene = game.getSceneStack().getCurrentScene()!;
  scene.data = { ...scene.data, behaviorsSharedData: [physics({ gravityX: 1, gravityY: -2 })] };
  play(0);
  expect([body.getGravityX(), body.getGravityY()]).toEqual([3, -2]);
});

describe('a static body reaches one that sleeps', () => {
  const place = { x: 60, y: 440 };
  test.each<[string, Partial<InstanceData>, (saw: RuntimeObject) => void]>([
    ['when it is moved there', { x: 1000, y: 440 }, (saw) => saw.setX(place.x)],
    ['when it grows', { x: -160, y: 440 }, (saw) => saw.setWidth(180)],
    ['when it is activated', place, (saw) => saw.activateBehavior('Physics2', true)],
    [
      'when it is activated after a move',
      place,
      (saw) => {
        saw.setX(place.x + 1);
        saw.activateBehavior('Physics2', true);
      },
    ],
    ['when it is created', { x: 1000 }, (saw) => saw.getScene().createObject('Saw', { ...place, layer: '' })],
  ])('%s', async (_, at, act) => {
    const objects = [
      box('Crate', 100, 100, physics()),
      box('Saw', 60, 60, physics({ bodyType: 'Static' })),
      box('Ground', 2000, 100, physics({ bodyType: 'Static' })),
    ];
    const instances = [
      { name: 'Crate', x: 0, y: 400 },
      { name: 'Saw', ...at },
      { name: 'Ground', x: -1000, y: 500 },
    ];
    const { scene, run } = await playScene(objects, instances);
    const [crate, saw] = ['Crate', 'Saw'].map((name) => scene.getObjects(name)[0]!);
    if (at === place) saw!.activateBehavior('Physics2', false);
    run(120);
    expect([crate!.x, (crate!.getBehavior('Physics2') as Body).isSleeping()]).toEqual([near(0, 1), true]);
    act(saw!);
    run(60);
    expect(Math.abs(crate!.x)).toBeGreaterThan(15);
  });

  test('through a joint', async () => {
    const { body, get, play } = await start({}, { crate: { x: 0, y: 0 } });
    const hook = get('Ground').owner;
    body.addDistanceJoint(50, 50, hook, 50, 250, 200, 0, 0, false, null);
    play(10);
    expect(body.isSleeping()).toBe(true);
    hook.setY(700);
    play(2);
    expect(body.owner.y).toEqual(near(200, 5));
  });
});

describe('the events of all objects', () => {
  const touch = (...bodies: [Body, Body]) => {
    const [first, second] = bodies.map(({ owner }) => new Map([[owner.name, [owner]]]));
    return collide(first!, second!, false);
  };

  test.each([30, 60, 144])('see a ball hit each wall once at %i frames per second', async (fps) => {
    const { body, other, play } = await start({ ...floating, restitution: 1 }, { fps });
    other.setBodyType('Static');
    body.setLinearVelocityX(800);
    let hits = 0;
    play(1, () => {
      hits += Number(touch(body, other));
    });
    expect([hits, body.getLinearVelocityX()]).toEqual([1, near(-800, 10)]);
  });

  test.each([30, 60, 144])(
    'let a ball bounce off the bricks that they delete at %i frames per second',
    async (fps) => {
      for (const speed of [100, 130, 170, 230, 310, 430]) {
        const { body: ball, other: brick, play } = await start({ ...floating, restitution: 1 }, { fps });
        ball.setLinearVelocityX(speed);
        brick.setBodyType('Static');
        play(300 / speed, () => {
          if (!brick.owner.wasDeleted() && touch(ball, brick)) brick.owner.deleteFromScene();
        });
        expect([brick.owner.wasDeleted(), ball.getLinearVelocityX()]).toEqual([true, near(-speed, 10)]);
      }
    },
  );

  test('see a body touch the ground that it was placed on, until they take it away', async () => {
    const { game, body, get, play } = await start({}, { crate: { y: 400 } });
    const ground = get('Ground');
    play(1);
    expect(touch(body, ground)).toBe(true);
    // It walks.
    body.owner.setX(5);
    expect(touch(body, ground)).toBe(true);
    game.getSceneStack().getCurrentScene()!.getTimeManager().setTimeScale(0);
    body.owner.setY(380);
    expect(touch(body, ground)).toBe(false);
    play(0.1);
    expect(touch(body, ground)).toBe(false);
  });

  test('do not see an object touch what only its body reaches', async () => {
    const { body, other, play } = await start(floating);
    other.setBodyType('Static');
    other.setShapeScale(3);
    play(2, () => {
      body.setLinearVelocityX(100);
      expect(touch(body, other)).toBe(false);
    });
    expect(body.owner.x).toEqual(near(100, 5));
  });

  test.each([
    [0, 0],
    [1, 0],
    [0, 1],
  ])(
    'see a hit once, also when they answer it at once, of a hero who turns by %i and an enemy who moves by %i',
    async (turn, way) => {
      const { body: hero, other: enemy, play } = await start({ ...floating, fixedRotation: true });
      enemy.setBodyType('Static');
      hero.setLinearVelocityX(200);
      let [hits, lives] = [0, 3];
      play(1.2, () => {
        hero.owner.setAngle(hero.owner.angle + turn);
        enemy.owner.setY(enemy.owner.y + way);
        if (touch(hero, enemy)) {
          hero.setLinearVelocityX(-200);
          hits++;
        }
        if (touch(hero, enemy)) lives--;
      });
      expect([hits, lives]).toEqual([1, 2]);
    },
  );

  test('see a hero who turns back in the next frame hit an enemy whom they move once', async () => {
    const { body: hero, other: enemy, play } = await start({ ...floating, fixedRotation: true });
    let hits = 0;
    play(1.2, () => {
      hero.setLinearVelocityX(hits > 0 ? -200 : 200);
      enemy.owner.setX(enemy.owner.x - 1);
      if (touch(hero, enemy)) hits++;
    });
    expect(hits).toBe(1);
  });

  test('see a guard turn at the ground against which a hero pushes him, and not in each frame', async () => {
    const { body: hero, other: guard, get, play } = await start(floating, { crate: { x: 300, y: 150 } });
    guard.owner.setY(300);
    let [way, turns] = [1, 0];
    play(6, () => {
      hero.setLinearVelocityY(100);
      guard.setLinearVelocityY(50 * way);
      if (!touch(guard, get('Ground'))) return;
      way = -way;
      turns++;
    });
    expect(turns).toBeLessThan(20);
  });

  test('see an enemy who stops at a hero touch him on', async () => {
    const { body: hero, other: enemy, play } = await start({}, { crate: { x: 180, y: 400 } });
    enemy.setGravityScale(1);
    enemy.owner.setY(400);
    let bites = 0;
    play(5, () => {
      enemy.setLinearVelocityX(-50);
      if (!touch(hero, enemy)) return;
      enemy.setLinearVelocityX(0);
      bites++;
    });
    expect(bites).toBeGreaterThan(200);
  });

  test('see a hero collide with a coin that only his head overlaps', async () => {
    const shape = { shapeDimensionA: 100, shapeDimensionB: 80, shapeOffsetY: 10 };
    const { body: hero, other: coin, play } = await start(shape, { crate: { x: 300, y: 400 } });
    coin.setBodyType('Static');
    coin.owner.setY(310);
    play(0.5);
    expect(touch(hero, coin)).toBe(true);
  });

  test('see no collision of a ball that spins past a wall', async () => {
    const {
      body: ball,
      other: wall,
      play,
    } = await start({ ...floating, shape: 'Circle' }, { crate: { y: 104 } });
    wall.setBodyType('Static');
    ball.setAngularVelocity(200);
    play(2, () => {
      ball.setLinearVelocityX(300);
      expect(touch(ball, wall)).toBe(false);
    });
  });

  test('see a hero on a platform as soon as they activate it', async () => {
    const { body: hero, other: platform, play } = await start({}, { crate: { x: 300, y: -100 } });
    platform.setBodyType('Static');
    play(0.5);
    platform.owner.activateBehavior('Physics2', false);
    play(0.05);
    platform.owner.activateBehavior('Physics2', true);
    expect(touch(hero, platform)).toBe(true);
  });

  test.each<[string, object, number, number]>([
    ['past its thin trunk', {}, 0.2, 65],
    ['below it, where only his head overlaps it', { shapeDimensionB: 80, shapeOffsetY: 10 }, 1, 90],
  ])('see a hero collide with a tree all along his way %s', async (_, shape, trunkScale, y) => {
    const content = { ...floating, shapeDimensionA: 100, shapeDimensionB: 100, ...shape };
    const { body: hero, other: tree, play } = await start(content, { crate: { x: 100, y } });
    tree.setBodyType('Static');
    tree.setShapeScale(trunkScale);
    play(2, () => {
      hero.setLinearVelocityX(200);
      expect(touch(hero, tree)).toBe(hero.owner.collidesWith(tree.owner));
    });
    expect(hero.owner.x).toEqual(near(500, 5));
  });

  test.each([60, 70])('see a hero whose body is %i pixels wide run into an enemy once', async (width) => {
    for (const speed of [50, 100, 200]) {
      const shape = { shapeDimensionA: width, shapeDimensionB: 100 };
      const { body: hero, other: enemy, play } = await start({ ...floating, ...shape });
      const phases: boolean[] = [];
      play(200 / speed, () => {
        hero.setLinearVelocityX(speed);
        enemy.setLinearVelocityX(-speed / 2);
        const isHit = touch(hero, enemy);
        if (isHit !== phases.at(-1)) phases.push(isHit);
      });
      expect(phases).toEqual([false, true]);
    }
  });

  test.each<[string, (hero: Body, other: Body) => void]>([
    ['a rope', (hero, other) => hero.addRopeJoint(50, 50, other.owner, 350, 50, 900, false, null)],
    ['a mask', (hero) => hero.enableMask(1, false)],
  ])('see a hero collide with a crate that %s lets him pass through', async (_, join) => {
    const { body: hero, other: crate, play } = await start(floating);
    join(hero, crate);
    play(2, () => {
      hero.setLinearVelocityX(300);
      expect(touch(hero, crate)).toBe(hero.owner.collidesWith(crate.owner));
    });
    expect(hero.owner.x).toEqual(near(600, 10));
  });

  test('see a crate on no goal beside its own, although bodies are less exact than objects', async () => {
    const { scene, run } = await playScene(
      [box('Crate', 64, 64, physics(floating)), box('Goal', 64, 64)],
      [{ name: 'Crate', x: 64, y: 0 }, ...[0, 64, 128].map((x) => ({ name: 'Goal', x, y: 0 }))],
    );
    run(10);
    const [crate] = scene.getObjects('Crate');
    expect(scene.getObjects('Goal').map((goal) => crate!.collidesWith(goal))).toEqual([false, true, false]);
  });

  test('see a hero on a grid collide with nothing beside his way', async () => {
    const { body: hero, other, play } = await start(floating, { crate: { x: 100, y: 100 } });
    for (let step = 0; step < 4; step++) {
      hero.owner.setX(hero.owner.x + 100);
      play(0.1, () => expect(touch(hero, other)).toBe(false));
    }
  });

  test.each([
    [30, 200],
    [60, 60],
    [60, 200],
    [144, 200],
  ])(
    'at %i frames per second, turn a guard with a velocity of %i around once at a wall',
    async (fps, speed) => {
      for (const isTurnedFirst of [true, false]) {
        const { body: guard, other: wall, play } = await start(floating, { fps, crate: { x: 100 } });
        wall.setBodyType('Static');
        let velocity = speed;
        play(300 / speed, () => {
          if (!isTurnedFirst) guard.setLinearVelocityX(velocity);
          if (touch(guard, wall)) velocity *= -1;
          if (isTurnedFirst) guard.setLinearVelocityX(velocity);
        });
        expect(guard.owner.x).toEqual(near(0, speed / 10));
      }
    },
  );

  test.each<[string, string, number, (body: Body, other: Body, step: number) => void]>([
    ['on a lift that they raise', 'Kinematic', 0, (_, lift, step) => lift.owner.setY(lift.owner.y - step)],
    ['on a button that it presses down', 'Kinematic', 0, (_, button) => button.owner.setY(404)],
    ['at a wall that it walks against', 'Static', 100, (body) => body.setLinearVelocityX(320)],
    [
      'at a piston that pushes it',
      'Kinematic',
      100,
      (_, piston, step) => piston.owner.setX(piston.owner.x - step),
    ],
  ])('see a crate collide in each frame %s', async (_, bodyType, x, move) => {
    for (const fps of [30, 60, 144]) {
      const { body, other, play } = await start({}, { fps, crate: { y: x ? 400 : 300 } });
      other.setBodyType(bodyType);
      other.owner.setPosition(x, 400);
      play(0.5, () => x && move(body, other, 100 / fps));
      play(1, () => {
        expect(touch(body, other)).toBe(true);
        move(body, other, 100 / fps);
      });
    }
  });

  test('see a hero collide with a lift that sinks, also when he begins to walk on it', async () => {
    const { body: hero, other: lift, play } = await start({}, { fps: 30 });
    lift.setBodyType('Kinematic');
    lift.owner.setPosition(0, 100);
    const sink = () => lift.owner.setY(lift.owner.y + 6);
    play(1, sink);
    play(0.5, () => {
      sink();
      hero.setLinearVelocityX(100);
      expect(touch(hero, lift)).toBe(true);
    });
  });

  test('see a crate stay on a lift that they move, however long each frame is', async () => {
    const phases: boolean[] = [];
    const { game } = await playScene(
      [box('Crate', 50, 50, physics()), box('Lift', 100, 20, physics({ bodyType: 'Kinematic' }))],
      [{ name: 'Crate' }, { name: 'Lift', y: 50 }],
      {
        code: (scene) => () => {
          const [[crate], [lift]] = [scene.getObjects('Crate'), scene.getObjects('Lift')];
          const isHit = collide(new Map([['Crate', [crate!]]]), new Map([['Lift', [lift!]]]), false);
          if (isHit !== phases.at(-1)) phases.push(isHit);
          lift!.setY(50 + 100 * Math.sin(scene.getTimeManager().getTimeFromStart() / 1000));
        },
      },
    );
    for (let frame = 0; frame < 600; frame++) game.step(frame % 3 ? 10 : 20);
    expect(phases).toEqual([false, true]);
  });

  test.each([30, 60, 144])('at %i frames per second, let a crate jump off the ground once', async (fps) => {
    const { body: crate, get, play } = await start({}, { fps, crate: { y: 400 } });
    play(0.5);
    let jumps = 0;
    play(0.2, () => {
      if (!touch(crate, get('Ground'))) return;
      crate.applyImpulse(0, -4 * crate.getMass(), crate.getMassCenterX(), crate.getMassCenterY());
      jumps++;
    });
    expect(jumps).toBe(1);
  });

  test.each([190, 200, 210])(
    'take one life from a hero who runs into an enemy at %i, and begins again',
    async (speed) => {
      const { body: hero, other: enemy, play } = await start(floating);
      enemy.setBodyType('Static');
      let hits = 0;
      play(1.5, () => {
        hero.setLinearVelocityX(speed);
        if (!touch(hero, enemy)) return;
        hits++;
        hero.owner.setPosition(0, 0);
      });
      expect(hits).toBe(1);
    },
  );
});

test('a contact ends when a box flies off a hill, or events let it through', async () => {
  const { body: hill, other: crate, play } = await start({ bodyType: 'Static', shape: 'Circle' });
  const findTouched = () => crate.touches.find('touching').map(({ owner }) => owner.name);
  hill.owner.setWidth(600);
  hill.owner.setHeight(600);
  crate.owner.setPosition(250, -100);
  crate.setGravityScale(1);
  play(0.3);
  expect(findTouched()).toEqual(['Crate']);
  crate.setLinearVelocityX(1200);
  play(0.2);
  expect(findTouched()).toEqual([]);
  play(2);
  expect(findTouched()).toEqual(['Ground']);
  crate.enableMask(1, false);
  play(0.1);
  expect(findTouched()).toEqual([]);
});

test('all others fall on when events delete what lies on the ground, and move that', async () => {
  const { body, other, get, play } = await start({}, { crate: { y: 400 } });
  play(0.5);
  body.owner.deleteFromScene();
  get('Ground').owner.setY(600);
  other.setGravityScale(1);
  play(0);
  expect(other.owner.y).toBeGreaterThan(0);
});

test('a contact starts once, lasts through sleep, a new shape and a load, and stops when its partner is deleted', async () => {
  const { game, body, get, play } = await start({ restitution: 0 }, { crate: { y: 390 } });
  const phases: string[] = [];
  let save = '';
  const watch = () => {
    const now = (['started', 'touching', 'stopped'] as const)
      .filter((phase) => get('Crate').touches.find(phase).length > 0)
      .join();
    if (now.includes('started')) save = JSON.stringify(createSave(game, ['default']));
    if (now !== phases.at(-1)) phases.push(now);
  };
  play(2, watch);
  body.setFriction(1);
  // Events that read from the body give it its new shape at once.
  body.getMass();
  play(2, watch);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  // Time may stand still at first.
  game.step(0);
  play(2, watch);
  get('Ground').owner.deleteFromScene();
  play(0);
  play(1, watch);
  expect(phases.filter((phase) => phase !== 'touching')).toEqual(['', 'started,touching', 'stopped', '']);
  expect(get('Crate').owner.y).toBeGreaterThan(800);
});

const none = [false, null] as const;
const free = [false, 0, 0, 0, false, 0, 0] as const;
/** The generated methods aren't part of the type. */
const call = (body: Body, method: string, ...values: unknown[]) =>
  (body as unknown as Record<string, (...all: unknown[]) => number>)[method]!(1, ...values);

test.each([
  [30, 200],
  [30, 600],
  [144, 200],
])('at %i frames a second, a body that is steered into a wall at %i hits it once', async (fps, speed) => {
  const { body, play } = await start(floating, { fps });
  const counts = { started: 0, stopped: 0 };
  const steer = (velocity: number) => () => {
    body.setLinearVelocityY(velocity);
    for (const phase of ['started', 'stopped'] as const) counts[phase] += body.touches.find(phase).length;
  };
  play(5, steer(speed));
  expect(counts).toEqual({ started: 1, stopped: 0 });
  play(0.2, steer(-speed));
  expect(counts).toEqual({ started: 1, stopped: 1 });
});

test('a body that events keep at its speed bounces off as if they left it alone', async () => {
  const bounce = async (events: (body: Body) => void) => {
    const { body, play } = await start({ ...floating, restitution: 1 });
    const touching: boolean[] = [];
    body.setLinearVelocityY(400);
    play(2, () => {
      touching.push(body.touches.find('touching').length > 0);
      events(body);
    });
    return { frames: touching.filter(Boolean).length, speed: Math.round(body.getLinearVelocityY()) };
  };
  const alone = await bounce(() => {});
  expect(alone.speed).toBe(-400);
  const keepSpeed = (body: Body) => body.setLinearVelocityY(400 * Math.sign(body.getLinearVelocityY()));
  expect(await bounce(keepSpeed)).toEqual(alone);
});

test.each<[string, (body: Body, other: Body) => void, (body: Body, other: Body) => unknown, unknown]>([
  [
    'distance',
    (b, o) => {
      b.addDistanceJoint(50, 50, o.owner, 350, 50, -1, 0, 1, ...none);
      call(b, 'setDistanceJointLength', 200);
    },
    (b, o) => [o.owner.x - b.owner.x, b.isJointFirstObject(1), b.isJointSecondObject(1)],
    [near(200, 1), true, false],
  ],
  [
    'spring',
    (b, o) => {
      b.setBodyType('Static');
      b.addDistanceJoint(50, 50, o.owner, 350, 50, -1, 1, 1, ...none);
      o.setGravityX(4);
      o.setGravityY(0);
      o.setGravityScale(1);
    },
    (b, o) => [o.owner.x, b.getJointReactionForce(1)],
    [near(310.1, 0.6), near(4, 0.2)],
  ],
  [
    'rope',
    (b, o) => {
      b.setBodyType('Static');
      b.addRopeJoint(50, 50, o.owner, 350, 50, 400, ...none);
      o.setLinearVelocityX(500);
    },
    (b) => b.getJointSecondAnchorX(1),
    near(450, 3),
  ],
  [
    'revolute',
    (b) => b.addRevoluteJoint(50, 50, true, 0, -10, 30, true, 90, 100, null),
    (b) => [b.owner.angle, call(b, 'getRevoluteJointAngle'), call(b, 'isRevoluteJointLimitsEnabled')],
    [near(30, 2.5), near(30, 2.5), true],
  ],
  [
    'revolute between two',
    (b, o) => {
      b.setBodyType('Static');
      b.addRevoluteJointBetweenTwoBodies(200, 50, o.owner, 200, 50, false, 0, 0, 0, true, -30, 100, ...none);
    },
    (b, o) => [o.owner.x, o.owner.y, call(b, 'getRevoluteJointSpeed')],
    [near(150, 5), near(-150, 2), near(-30, 0.5)],
  ],
  [
    'prismatic',
    (b, o) => {
      b.setBodyType('Static');
      b.addPrismaticJoint(350, 50, o.owner, 350, 50, -90, true, 0, 0, 120, true, 100, 50, ...none);
    },
    (b, o) => [o.owner.y, call(b, 'getPrismaticJointTranslation'), call(b, 'getPrismaticJointAxisAngle')],
    [near(-120, 1), near(120, 1), near(-90, 0.1)],
  ],
  [
    'pulley',
    (b, o) => {
      b.addPulleyJoint(50, 50, o.owner, 350, 50, 50, -900, 350, -900, 2, ...none);
      b.setGravityScale(1);
    },
    (b, o) => [b.owner.y, o.owner.y, call(b, 'getPulleyJointFirstLength')],
    [near(400, 3), near(-200, 3), near(1350, 3)],
  ],
  [
    'gear',
    (b, o) => {
      b.addRevoluteJoint(50, 50, false, 0, 0, 0, true, 60, 100, null);
      o.addRevoluteJoint(350, 50, ...free, null);
      b.addGearJoint(1, 2, 2, ...none);
    },
    (_, o) => o.getAngularVelocity(),
    near(-30, 1),
  ],
  [
    'mouse',
    (b) => {
      b.addMouseJoint(50, 50, 500, 10, 1);
      b.setMouseJointTarget(1, -200, 100);
    },
    (b) => [b.owner.x, b.owner.y],
    [near(-250, 1), near(50, 1)],
  ],
  [
    'wheel',
    (b, o) => {
      b.setBodyType('Static');
      o.setGravityScale(1);
      b.addWheelJoint(350, 50, o.owner, 350, 50, 90, 1, 1, false, 45, 10, ...none);
      call(b, 'enableWheelJointMotor', true);
    },
    (b) => [call(b, 'getWheelJointTranslation'), call(b, 'getWheelJointSpeed')],
    [near(24.8, 1), near(45, 0.5)],
  ],
  [
    'weld',
    (b, o) => {
      b.addWeldJoint(200, 50, o.owner, 200, 50, 0, 0, 1, ...none);
      b.applyImpulse(-2, 0, 50, 50);
    },
    (_, o) => o.getLinearVelocityX(),
    near(-100, 1),
  ],
  [
    'friction',
    (b, o) => {
      b.setBodyType('Static');
      b.addFrictionJoint(350, 50, o.owner, 350, 50, 2, 1, ...none);
      o.setLinearVelocityX(200);
    },
    (_, o) => o.owner.x,
    near(400, 3),
  ],
  [
    'motor',
    (b, o) => {
      b.setBodyType('Static');
      b.addMotorJoint(o.owner, 0, 0, 45, 1000, 1000, 0.3, ...none);
      b.setMotorJointOffset(1, 400, -100);
    },
    (_, o) => [o.owner.x, o.owner.y, o.owner.angle],
    [near(400, 1), near(-100, 1), near(45, 1)],
  ],
])('a joint does its work: %s', async (_, join, read, expected) => {
  const { body, other, play } = await start(floating);
  join(body, other);
  play(3);
  expect(read(body, other)).toEqual(expected);
});

test.each([30, 60, 144])(
  'at %i frames per second, a strong motor turns back at once after it has pushed against its limit',
  async (fps) => {
    const { body, play } = await start(floating, { fps });
    body.addRevoluteJoint(50, 50, true, 0, -30, 30, true, 360, 1e5, null);
    play(2);
    call(body, 'setRevoluteJointMotorSpeed', -360);
    play(0.3);
    expect(body.owner.angle).toEqual(near(-30, 0.5));
  },
);

test('joints go with their objects, and one to nothing only warns', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { body, other, play } = await start(floating);
  body.addRevoluteJoint(50, 50, ...free, null);
  other.addRevoluteJoint(350, 50, ...free, null);
  body.addGearJoint(1, 2, 1, ...none);
  play(0.1);
  other.owner.deleteFromScene();
  play(0.1);
  warn.mockClear();
  body.addWeldJoint(0, 0, other.owner, 0, 0, 0, 0, 1, ...none);
  body.addRopeJoint(0, 0, body.owner, 0, 0, -1, ...none);
  body.addGearJoint(1, 9, 1, ...none);
  play(0.1);
  expect([warn.mock.calls.length, body.world.simulation!.world.GetJointCount()]).toEqual([3, 1]);
  body.removeJoint(1);
  expect([body.world.simulation!.world.GetJointCount(), body.getJointFirstAnchorX(1)]).toEqual([0, 0]);
});

test('events that add the same joints in each frame add each once', async () => {
  const { body, other, get, play } = await start();
  const { owner } = other;
  let time = 0;
  play(2, () => {
    time += 1 / 60;
    const [x, y] = [body.owner.x + 50, body.owner.y + 50];
    body.addRevoluteJointBetweenTwoBodies(50, 50, owner, 350, 50, ...free, ...none);
    const ends = [x, y, owner, owner.x + 50, owner.y + 50] as const;
    body.addDistanceJoint(...ends, -1, 1, 1, ...none);
    body.addPulleyJoint(...ends, 50, -900, 350, -900, 1, ...none);
    // Two, from corners that move around in a body that turns, with lengths that change.
    const length = Math.hypot(owner.x - 300, owner.y + 300);
    for (const width of [0, 100])
      get('Ground').addRopeJoint(300, -300, owner, owner.x + width, owner.y, length, ...none);
    body.addMouseJoint(x, y + 100 * time, 500, 10, 1);
  });
  expect(body.world.simulation!.world.GetJointCount()).toBe(6);
});

test.each([
  ['that events shorten', (time: number) => 300 - 100 * time, 100],
  ['that events lengthen', (time: number) => 300 + 100 * time, 500],
  ['as long as the way to the load', (_: number, distance: number) => distance, 300],
])('a load hangs on a rope that is added in each frame, %s', async (_, getLength, expected) => {
  const { other, get, play } = await start({ gravityScale: 0 });
  other.setGravityScale(1);
  const { owner } = other;
  let time = 0;
  const measure = () => Math.hypot(owner.x - 300, owner.y + 300);
  play(2, () => {
    time += 1 / 60;
    const length = getLength(time, measure());
    get('Ground').addRopeJoint(350, -250, owner, owner.x + 50, owner.y + 50, length, ...none);
  });
  expect(measure()).toEqual(near(expected, 5));
});

test('a body follows the pointer while events add a mouse joint in each frame', async () => {
  const { body, play } = await start(floating);
  let x = 50;
  play(2, () => {
    x += 2;
    body.addMouseJoint(x, 50, 500, 10, 1);
  });
  expect([body.owner.x + 50, body.world.simulation!.world.GetJointCount()]).toEqual([near(x, 10), 1]);
});

test('what is torn away comes back, and swings on', async () => {
  const { body, play } = await start();
  body.addRevoluteJoint(-200, 50, ...free, null);
  play(0.2);
  body.applyImpulse(3e38, 3e38, 50, 50);
  play(0);
  const { y } = body.owner;
  play(0.5);
  const { owner } = body;
  expect(Math.hypot(owner.getCenterXInScene() + 200, owner.getCenterYInScene() - 50)).toEqual(near(250, 5));
  expect(owner.y).toBeGreaterThan(y + 50);
});

test('a restored game goes on with its velocities, settings and joints', async () => {
  const { game, body, other, get, play } = await start();
  body.setGravityY(3);
  body.addRevoluteJoint(200, -200, ...free, null);
  body.addDistanceJoint(50, 50, other.owner, 350, 50, -1, 0, 1, ...none);
  other.setDensity(3);
  play(0.5);
  const save = JSON.stringify(createSave(game, ['default']));
  play(1);
  const expected = [body, other].flatMap(({ owner }) => [near(owner.x, 1), near(owner.y, 1)]);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  play(1);
  expect(['Crate', 'Other'].flatMap((name) => [get(name).owner.x, get(name).owner.y])).toEqual(expected);
});

test('what a save leaves alone keeps its joints, beside those of the save', async () => {
  const before = await start({}, {}, unsaved);
  before.other.addRevoluteJoint(350, 50, ...free, null);
  const save = JSON.stringify(createSave(before.game, ['default']));
  const { game, body, get, play } = await start({}, {}, unsaved);
  body.addRevoluteJoint(50, 50, ...free, null);
  await restoreSave(game, JSON.parse(save), ['default'], false);
  play(1);
  expect(body.owner.y).toEqual(near(0, 1));
  expect([get('Other').isJointSecondObject(1), body.isJointSecondObject(2)]).toEqual([true, true]);
});

test('scenes leave nothing on the heap', async () => {
  const { game, get, play } = await start({ shape: 'Polygon', vertices: triangle });
  const api = box2dLibrary.api!;
  /** A leak takes the place of this block, or moves it up. */
  const visit = () => {
    game.getSceneStack().replace('Scene', true);
    get('Crate').addRopeJoint(50, 50, get('Other').owner, 350, 50, -1, ...none);
    play(0.1);
    const block = api._malloc(1 << 20);
    api._free(block);
    return block;
  };
  const [, first] = [visit(), visit()];
  for (let count = 0; count < 199; count++) visit();
  expect(visit()).toBeLessThanOrEqual(first);
});
