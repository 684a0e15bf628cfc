import { expect, test } from 'vitest';
import { near } from '../../testing/near';
import { block, body, type Cube, car, cube, ground, handling, playCubes } from '../../testing/playCubes';
import type { CarHandling3DRuntimeBehavior as Handling } from './CarHandling3DRuntimeBehavior';
import { carProperties } from './internal/carProperties';
import { handlingProperties } from './internal/handlingProperties';
import type { Physics3DRuntimeBehavior as Body } from './Physics3DRuntimeBehavior';
import type { PhysicsCar3DRuntimeBehavior as Car } from './PhysicsCar3DRuntimeBehavior';

type Key = 'Forward' | 'Backward' | 'Left' | 'Right' | 'HandBrake';

async function playCar(content = {}, { fps = 60, others = [] as Cube[] } = {}) {
  const played = await playCubes(
    [ground, cube('Car', [200, 100, 60], [-100, -50, 0], body(), car(content), handling(content)), ...others],
    { fps },
  );
  const [engine, feel] = [
    played.behaviorOf<Car>('Car', 'Car'),
    played.behaviorOf<Handling>('Car', 'Handling'),
  ];
  const drive = (seconds: number, keys: Key[], watch = () => {}) =>
    played.play(seconds, () => {
      for (const key of keys) engine[`simulate${key}Key`]();
      watch();
    });
  return { ...played, object: played.get('Car'), engine, feel, drive };
}

test.each([30, 60, 144])(
  'at %i frames per second it stands, shifts, turns, brakes and reverses',
  async (fps) => {
    const { object, engine, feel, drive } = await playCar({}, { fps });
    drive(1, []);
    expect([object.x, object.getZ(), engine.getCurrentGear(), feel.getWheelsOnGround()]).toEqual([
      near(-100, 0.5),
      near(0, 1),
      0,
      4,
    ]);
    drive(3, ['Forward']);
    expect([feel.getForwardSpeed(), engine.getCurrentGear(), feel.getSkidIntensity()]).toEqual([
      near(940, 40),
      4,
      0,
    ]);
    drive(0.5, ['Forward', 'Left']);
    expect([object.angle, engine.getSteerAngle()]).toEqual([near(-35, 5), near(-46, 2)]);
    drive(0.2, ['Backward']);
    expect([feel.isBraking(), feel.isReversing()]).toEqual([true, false]);
    drive(2, ['Backward']);
    expect([
      feel.isBraking(),
      feel.isReversing(),
      engine.getCurrentGear(),
      feel.getForwardSpeed() < -300,
    ]).toEqual([false, true, -1, true]);
  },
);

test('the hand brake makes it drift', async () => {
  for (const keys of [[], ['HandBrake']] as Key[][]) {
    const { feel, drive } = await playCar();
    drive(3, ['Forward']);
    drive(0.4, ['Forward', 'Right', ...keys]);
    expect(feel.isDrifting(15, 400)).toBe(keys.length > 0);
  }
});

const ramp = block('Ramp', [800, 900, 20], [2200, -450, 90], { rotationY: -15 });

test.each([30, 144])(
  'at %i frames per second it jumps, lands on its wheels, and hits a wall',
  async (fps) => {
    const { feel, drive } = await playCar(
      {},
      { fps, others: [ramp, block('Wall', [100, 3000, 900], [6500, -1500, 0])] },
    );
    const airTimes: number[] = [];
    let hardest = 0;
    drive(9, ['Forward'], () => {
      if (feel.hasJustLanded()) airTimes.push(feel.getLastAirTime());
      hardest = Math.max(hardest, feel.getImpactStrength());
    });
    expect([airTimes[0], hardest > 900, feel.isFlipped()]).toEqual([near(0.9, 0.2), true, false]);
  },
);

test.each(['Physics3D', 'Car', 'Handling'])(
  'events see its landing once when they deactivate %s',
  async (name) => {
    const { object, feel, drive } = await playCar();
    object.setZ(300);
    const seen = { hits: 0, landings: 0 };
    drive(1, [], () => {
      seen.hits += Number(feel.hasJustHit(100));
      seen.landings += Number(feel.hasJustLanded());
      if (feel.hasJustLanded()) object.activateBehavior(name, false);
    });
    expect(seen).toEqual({ hits: 1, landings: 1 });
  },
);

test('it is put back on its wheels, and teleported', async () => {
  const { object, feel, drive } = await playCar({ pitchRollAngleMax: 180 });
  object.setRotationX(180);
  object.setAngle(30);
  drive(1, []);
  expect(feel.isFlipped()).toBe(true);
  feel.putBackOnWheels(40);
  drive(1, []);
  expect([feel.isFlipped(), object.angle, feel.getWheelsOnGround()]).toEqual([false, near(30, 1), 4]);
  drive(2, ['Forward']);
  feel.teleport(500, 600, 0, 90);
  drive(0.5, []);
  expect([object.getCenterXInScene(), object.getCenterYInScene(), object.angle, feel.getSpeed()]).toEqual([
    near(500, 1),
    near(600, 1),
    near(90, 1),
    near(0, 1),
  ]);
});

test('each property changes how it drives', async () => {
  const base = {
    hasBackWheelDrive: true,
    gearRatio6: 0.6,
    airControl: 20,
    downforce: 0.5,
    shiftUpRpm: 3000,
    shiftDownRpm: 2000,
    wheelInertia: 1,
    pitchRollAngleMax: 10,
    brakeTorqueMax: 300,
    handBrakeTorqueMax: 300,
    engineSpeedMax: 3500,
  };
  const lap = async (content: object) => {
    const { object, drive } = await playCar({ ...base, ...content }, { others: [ramp] });
    drive(7, ['Forward']);
    drive(1.5, ['Forward', 'Right']);
    drive(1, ['Forward', 'Left', 'HandBrake']);
    drive(2, ['Forward', 'Right']);
    drive(4, ['Backward']);
    return [object.x, object.y];
  };
  const usual = await lap({});
  const unread = [];
  for (const { name, value } of [...carProperties, ...handlingProperties]) {
    const current = { ...base }[name as keyof typeof base] ?? value;
    if (typeof current === 'string' || name === 'useModelWheels') continue;
    const [x, y] = await lap({
      [name]: typeof current === 'boolean' ? !current : name === 'engineTorqueMax' ? 50 : current * 0.6 || 8,
    });
    if (Math.hypot(x! - usual[0]!, y! - usual[1]!) < 0.5) unread.push(name);
  }
  expect([await lap({}), unread]).toEqual([usual.map((value) => near(value, 0.1)), []]);
}, 60000);

test.each([
  ['drives on', () => {}, 1000, near(0, 5)],
  ['spins if they say so', (physics: Body) => physics.setAngularVelocityZ(720), 0, near(140, 30)],
])('it %s when events delete the coin that it has hit', async (_, answer, way, angle) => {
  const coin = block('Coin', [40, 40, 40], [600, -20, 10]);
  const { object, get, behaviorOf, drive } = await playCar({}, { others: [coin] });
  const physics = behaviorOf<Body>('Car', 'Physics3D');
  drive(3, ['Forward'], () => {
    if (!physics.getTouched('touching').includes(get('Coin'))) return;
    answer(physics);
    get('Coin').deleteFromScene();
  });
  expect([get('Coin'), object.x > way, object.angle]).toEqual([undefined, true, angle]);
});

test('a rocket pushes it on, also when events delete the rocket that has hit', async () => {
  const rocket = cube('Rocket', [50, 50, 30], [-400, -25, 20], body({ gravityScale: 0, massOverride: 300 }));
  const { object, get, behaviorOf, drive } = await playCar({}, { others: [rocket] });
  behaviorOf<Body>('Rocket', 'Physics3D').setLinearVelocityX(1000);
  drive(2, [], () => {
    if (behaviorOf<Body>('Car', 'Physics3D').getTouched('touching').includes(get('Rocket')))
      get('Rocket').deleteFromScene();
  });
  expect([get('Rocket'), object.x]).toEqual([undefined, near(20, 20)]);
});
