import { describe, expect, test } from 'vitest';
import { near } from '../../testing/near';
import { block, body, type Cube, character, cube, ground, playCubes } from '../../testing/playCubes';
import type { PhysicsCharacter3DRuntimeBehavior as Character } from './PhysicsCharacter3DRuntimeBehavior';

async function playHero(content = {}, others: Cube[] = [], { fps = 60, shape = 'Capsule', z = 0 } = {}) {
  const played = await playCubes(
    [ground, cube('Hero', [50, 50, 160], [0, 0, z], body({ shape }), character(content)), ...others],
    { fps },
  );
  played.play(0.1);
  return { ...played, hero: played.get('Hero'), legs: played.behaviorOf<Character>('Hero', 'Character') };
}

describe.each([30, 60, 144])('at %i frames per second', (fps) => {
  test('it speeds up and stops', async () => {
    const { hero, legs, play } = await playHero({ forwardDeceleration: 600 }, [], { fps });
    legs.setForwardAngle(90);
    play(1, () => legs.simulateForwardKey());
    expect([hero.y, legs.getCurrentForwardSpeed(), legs.isMovingEvenALittle()]).toEqual([
      near(450, 2),
      600,
      true,
    ]);
    play(1.5);
    expect([hero.x, hero.y, legs.isMovingEvenALittle()]).toEqual([near(0, 1), near(750, 2), false]);
    play(0.1, () => legs.simulateForwardKey());
    hero.activateBehavior('Character', false);
    expect([legs.getCurrentForwardSpeed(), legs.isMovingEvenALittle()]).toEqual([0, false]);
  });
  test.each([
    [0.01, 112, 12],
    [3, 200, 2],
  ])('a key held for %d seconds makes one jump of %i', async (seconds, height, margin) => {
    const { hero, legs, play } = await playHero({}, [], { fps });
    let top = 0;
    const watch = () => {
      top = Math.max(top, hero.getZ());
    };
    play(seconds, () => {
      legs.simulateJumpKey();
      watch();
    });
    if (seconds < 1) play(1.5, watch);
    expect([top, hero.getZ(), legs.getFloor()?.name]).toEqual([near(height, margin), near(0, 1), 'Ground']);
  });
  test('it still falls when it touches an enemy, and still jumps when it touches a block', async () => {
    const enemy = cube('Enemy', [60, 60, 40], [0, 0, 0], body());
    const roof = block('Roof', [60, 60, 40], [0, 0, 250]);
    const { get, legs, play } = await playHero({}, [enemy, roof], { fps, z: 80 });
    const seen: Record<string, boolean[]> = { Enemy: [], Roof: [] };
    const watch = () => {
      for (const { name } of legs.getPhysics()!.getTouched('started'))
        seen[name]?.push(name === 'Roof' ? legs.isJumping() : legs.isFalling());
    };
    play(0.7, watch);
    expect([legs.isFalling(), legs.isOnFloor(), get('Hero').getZ()]).toEqual([false, true, near(40, 2)]);
    play(1.5, () => {
      legs.simulateJumpKey();
      watch();
    });
    expect(seen).toEqual({ Enemy: [true, true], Roof: [true] });
  });
  test.each(['Box', 'Capsule'])('a %s stays out of a wall that stands on a curb', async (shape) => {
    const wall = [
      block('Curb', [300, 400, 20], [200, -200, 0]),
      block('Wall', [300, 400, 400], [200, -200, 20]),
    ];
    const { hero, legs, play } = await playHero({}, wall, { fps, shape });
    play(2, () => {
      legs.simulateForwardKey();
      expect(hero.x).toBeLessThan(152);
    });
  });
  test.each(['Box', 'Capsule'])(
    'a %s pushes an enemy over the seams of a floor, and never falls',
    async (shape) => {
      const tiles = Array.from({ length: 30 }, (_, index) =>
        block('Tile', [100, 100, 100], [100 * (index >> 1) - 100, 100 * (index & 1) - 80, 0]),
      );
      const enemy = cube('Enemy', [60, 60, 60], [300, 0, 100], body(), character());
      const { hero, legs, play } = await playHero({}, [...tiles, enemy], { fps, shape, z: 100 });
      let highest = 0;
      let falls = 0;
      play(2, () => {
        legs.simulateForwardKey();
        highest = Math.max(highest, hero.getZ());
        falls += Number(legs.isFalling());
      });
      expect([hero.x > 500, highest, falls]).toEqual([true, near(100, 0.1), 0]);
    },
  );
  test.each(['Box', 'Capsule'])(
    'a %s that runs into a wall of blocks jumps as high as elsewhere',
    async (shape) => {
      const wall = Array.from({ length: 12 }, (_, index) =>
        block('Wall', [100, 100, 100], [100, 100 * (index % 3) - 130, 100 * Math.floor(index / 3)]),
      );
      const { hero, legs, play } = await playHero({}, wall, { fps, shape });
      let top = 0;
      play(1, () => {
        legs.simulateForwardKey();
        legs.simulateJumpKey();
        top = Math.max(top, hero.getZ());
      });
      expect([hero.x, top]).toEqual([near(50, 1), near(200, 4)]);
    },
  );
  test.each(['Box', 'Capsule'])('a %s stops in front of a wall with a low base', async (shape) => {
    const wall = [
      block('Base', [100, 600, 10], [200, -300, 0]),
      block('Wall', [100, 600, 300], [200, -300, 10]),
    ];
    const { hero, legs, play } = await playHero({}, wall, { fps, shape });
    let [farthest, highest] = [0, 0];
    play(1.5, () => {
      legs.simulateForwardKey();
      farthest = Math.max(farthest, hero.x);
      highest = Math.max(highest, hero.getZ());
    });
    expect([farthest, highest]).toEqual([near(150, 1), near(0, 1)]);
  });
  test('it stays on a lift that rises along a wall of blocks', async () => {
    const lift = cube('Lift', [200, 200, 20], [-78, -75, 0], body({ bodyType: 'Kinematic' }));
    const wall = Array.from({ length: 5 }, (_, level) =>
      block('Wall', [100, 300, 100], [125, -100, 100 * level]),
    );
    const { get, legs, play } = await playHero({}, [lift, ...wall], { fps, z: 20 });
    let inAir = 0;
    play(2, () => {
      get('Lift').setZ(get('Lift').getZ() + 100 / fps);
      legs.simulateForwardKey();
      inAir += Number(!legs.isOnFloor());
    });
    expect(inAir).toBe(0);
  });
  test.each([
    ['Capsule', 20, true],
    ['Box', 20, true],
    ['Box', 5, false],
  ])('a %s that may climb %i pixels takes a step of 18: %s', async (shape, stairHeightMax, climbs) => {
    const { hero, legs, play } = await playHero(
      { stairHeightMax },
      [block('Step', [2000, 900, 18], [200, -400, 0])],
      { fps, shape },
    );
    play(1.5, () => legs.simulateForwardKey());
    expect([hero.getZ(), hero.x > 300]).toEqual([near(climbs ? 18 : 0, 1), climbs]);
  });
});

test.each([
  [50, true],
  [20, false],
])('with a limit of %i degrees, it climbs a slope of 30: %s', async (slopeMaxAngle, climbs) => {
  const { hero, legs, play } = await playHero({ slopeMaxAngle }, [
    block('Slope', [4000, 900, 20], [-1600, -400, -10], { rotationY: -30 }),
  ]);
  play(2, () => legs.simulateForwardKey());
  play(1);
  const z = hero.getZ();
  play(1);
  expect([z > 200, hero.getZ()]).toEqual([climbs, near(z, 0.5)]);
});

test.each(['Box', 'Capsule', 'Cylinder'])(
  'a %s finds into a tunnel of its own size from beside it, and turns in there',
  async (shape) => {
    const tunnel = [
      [-1, 0],
      [1, 0],
      [0, 1],
    ].flatMap(([side = 0, level = 0]) =>
      Array.from({ length: 10 }, (_, index) =>
        block('Block', [100, 100, 100], [200 + 100 * index, 100 * side, 100 * level]),
      ),
    );
    const hero = cube('Hero', [100, 100, 100], [0, 20, 0], body({ shape }), character());
    const { get, behaviorOf, play } = await playCubes([hero, ground, ...tunnel]);
    const legs = behaviorOf<Character>('Hero', 'Character');
    const { owner } = legs;
    play(1.5, () => legs.simulateForwardKey());
    play(1, () => owner.setAngle(owner.angle + 3));
    play(1.6, () => legs.simulateForwardKey());
    expect([owner.angle, get('Hero').getZ(), owner.x < 150]).toEqual([180, near(0, 2), true]);
  },
);

test('sticks, sideways speeds, and a forward angle of its own', async () => {
  const { hero, legs, play } = await playHero({
    shouldBindObjectAndForwardAngle: false,
    sidewaysDeceleration: 100,
  });
  legs.setForwardAngle(180);
  play(1, () => legs.simulateStick(0, 0.5));
  expect([hero.angle, hero.y, legs.getCurrentSidewaysSpeed()]).toEqual([0, near(-175, 2), 200]);
  play(1);
  expect(legs.getCurrentSidewaysSpeed()).toEqual(near(100, 1));
});

test('falls, air jumps, and ceilings', async () => {
  const { hero, legs, play } = await playHero(
    { fallingSpeedMax: 300 },
    [block('Roof', [900, 900, 20], [-400, -400, 1200])],
    { z: 1000 },
  );
  play(0.3, () => legs.simulateJumpKey());
  expect([legs.isFalling(), legs.canJump(), legs.getCurrentFallSpeed()]).toEqual([true, false, 300]);
  legs.setCanJump();
  play(0.1, () => legs.simulateJumpKey());
  expect([legs.isJumping(), legs.isFalling(), legs.canJump()]).toEqual([true, false, false]);
  play(0.25, () => legs.simulateJumpKey());
  expect([legs.isJumping(), hero.getZ()]).toEqual([false, near(1025, 15)]);
});

test.each([
  [0.01, true],
  [500, false],
])('with %d kilograms on its head, it jumps: %s', async (massOverride, jumps) => {
  const hat = cube('Hat', [40, 40, 20], [5, 5, 160], body({ massOverride }));
  const { hero, legs, play } = await playHero({}, [hat]);
  play(0.2, () => legs.simulateJumpKey());
  expect([hero.getZ() > 50, legs.isJumping()]).toEqual([jumps, jumps]);
});

test.each([
  ['Capsule', 60],
  ['Capsule', 144],
  ['Box', 144],
])('a %s at %i frames per second stays on the floor on stairs, down and up', async (shape, fps) => {
  const steps = Array.from({ length: 10 }, (_, index) =>
    block(`Step${index}`, [60, 400, 400], [100 + 60 * index, -200, -220 - 18 * index]),
  );
  const { hero, legs, play } = await playHero(
    {},
    [block('Top', [900, 400, 400], [-800, -200, -202]), ...steps],
    { fps, shape, z: 198 },
  );
  let inAir = 0;
  const walk = () => {
    legs.simulateForwardKey();
    inAir += Number(!legs.isOnFloor());
  };
  play(1.5, walk);
  const bottom = hero.getZ();
  legs.setForwardAngle(180);
  play(2.5, walk);
  expect([bottom, hero.getZ(), inAir]).toEqual([near(0, 1), near(198, 1), 0]);
});
test.each([30, 60, 144])('at %i frames per second, it turns and crouches on a sinking lift', async (fps) => {
  const lift = cube('Lift', [400, 400, 20], [-200, -200, 2000], body({ bodyType: 'Kinematic' }));
  const { hero, legs, get, play } = await playHero({}, [lift], { fps, z: 2020 });
  let inAir = 0;
  play(2, () => {
    get('Lift').setZ(get('Lift').getZ() - 200 / fps);
    hero.setAngle(hero.angle + 1);
    if (hero.angle % 10 === 0) hero.setDepth(hero.getDepth() === 160 ? 100 : 160);
    inAir += Number(!legs.isOnFloor());
  });
  expect([hero.getZ(), inAir]).toEqual([near(1620, 5), 0]);
});

test.each([30, 60, 144])(
  'at %i frames per second, a crate that it runs into slides ahead of it',
  async (fps) => {
    const floor = Array.from({ length: 20 }, (_, x) => block('Floor', [100, 100, 100], [x * 100, 0, 0]));
    const crate = cube('Crate', [100, 100, 100], [200, 0, 100], body());
    const hero = cube('Hero', [100, 100, 100], [0, 0, 100], body(), character());
    const { get, play, behaviorOf } = await playCubes([...floor, hero, crate], { fps });
    play(0.5);
    let tilt = 0;
    play(2, () => {
      behaviorOf<Character>('Hero', 'Character').simulateForwardKey();
      const other = get('Crate');
      tilt = Math.max(tilt, ...[other.getRotationX(), other.getRotationY(), other.angle].map(Math.abs));
    });
    expect([tilt, get('Crate').x > 900]).toEqual([near(0, 1), true]);
  },
);

test('it stands firmly on a crate that is smaller than itself', async () => {
  const crate = cube('Crate', [35, 35, 35], [7.5, 7.5, 0], body());
  const { legs, play } = await playHero({}, [crate], { shape: 'Box', z: 37 });
  play(1);
  play(2, () => expect(legs.isOnFloor()).toBe(true));
});

test.each([
  [30, 100],
  [60, 200],
  [144, 400],
])(
  'at %i frames per second, a door that closes by %i pixels a second leaves it beside the wall',
  async (fps, speed) => {
    const door = cube('Door', [100, 100, 200], [300, -30, 0], body({ bodyType: 'Kinematic' }));
    const wall = block('Wall', [50, 300, 200], [-50, -100, 0]);
    const { get, hero, legs, play } = await playHero({}, [wall, door], { fps });
    play(4, () => get('Door').setX(Math.max(20, get('Door').x - speed / fps)));
    expect(hero.x).toEqual(near(0, 1));
    play(1, () => legs.simulateRightKey());
    expect([hero.x, hero.y > 200]).toEqual([near(0, 2), true]);
  },
);

test.each([30, 60, 144])('at %i frames per second, it leaves a loose plank where it is', async (fps) => {
  const plank = cube('Plank', [600, 100, 20], [-50, -25, 0], body());
  const { get, hero, legs, play } = await playHero({}, [plank], { fps, shape: 'Box', z: 20 });
  play(1.5, () => legs.simulateForwardKey());
  expect([hero.x > 600, get('Plank').x]).toEqual([true, near(-50, 1)]);
});

test.each([30, 60, 144])('at %i frames per second, coins that it collects never stop it', async (fps) => {
  const walk = async (coins: Cube[]) => {
    const { hero, legs, play } = await playHero({}, coins, { fps });
    let collected = 0;
    play(1, () => {
      for (const coin of legs.getPhysics()!.getTouched('started')) {
        if (!coin.name.startsWith('Coin')) continue;
        coin.deleteFromScene();
        collected++;
      }
      legs.simulateForwardKey();
    });
    return [collected, hero.x];
  };
  const [, x] = await walk([]);
  const coins = [100, 200, 300].map((at) => block(`Coin${at}`, [30, 30, 30], [at, 10, 30]));
  expect(await walk(coins)).toEqual([3, near(x!, 0.1)]);
});

test.each([20, 0])('it rides a platform of 20 pixels, placed at %i', async (z) => {
  const lift = cube('Lift', [400, 400, 20], [-175, -175, 0], body({ bodyType: 'Kinematic' }));
  const { hero, legs, get, play } = await playHero({}, [lift], { z });
  play(2, () => {
    get('Lift').setX(get('Lift').x + 2);
    get('Lift').setZ(get('Lift').getZ() + 1);
  });
  expect([hero.x, hero.getZ(), legs.getFloor()?.name]).toEqual([near(240, 4), near(140, 3), 'Lift']);
});

test('it stands on a lift that the first events place around its feet', async () => {
  const lift = cube('Lift', [400, 400, 20], [900, 900, 0], body({ bodyType: 'Kinematic' }));
  const { game, get, play } = await playCubes([
    ground,
    cube('Hero', [50, 50, 160], [0, 0, 0], body(), character()),
    lift,
  ]);
  play(0);
  game.getSceneStack().getCurrentScene()!.createObject('Lift')!.setPosition(-175, -175);
  play(0.5);
  expect(get('Hero').getZ()).toEqual(near(20, 1));
});

test.each([30, 60, 144])(
  'at %i frames per second, a lift carries it with a crate on its head',
  async (fps) => {
    const lift = cube('Lift', [400, 400, 20], [-200, -200, 0], body({ bodyType: 'Kinematic' }));
    const crate = cube('Crate', [60, 60, 60], [-5, -5, 182], body());
    const { hero, get, play } = await playHero({}, [lift, crate], { fps, z: 20 });
    play(2, () => get('Lift').setZ(get('Lift').getZ() + 100 / fps));
    expect(hero.getZ() - get('Lift').getZ()).toEqual(near(20, 2));
  },
);

test.each([
  ['a crate', [body()], true, 60],
  ['a crate', [body()], true, 144],
  ['a character', [body(), character()], true, 144],
  ['a character that resists', [body(), character({ canBePushed: false })], false, 144],
])('it pushes %s: %s, at %i frames per second', async (_, behaviors, isPushed, fps) => {
  const { hero, legs, get, play } = await playHero(
    {},
    [cube('Other', [100, 100, 100], [150, -25, 0], ...behaviors)],
    { fps },
  );
  let touches = 0;
  play(1.5, () => {
    legs.simulateForwardKey();
    touches += Number(legs.getPhysics()!.getTouched('started').includes(get('Other')));
  });
  expect([get('Other').x > 250, hero.x < get('Other').x, touches]).toEqual([isPushed, true, 1]);
});
