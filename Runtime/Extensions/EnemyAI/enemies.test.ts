import type { BehaviorData } from '@core/tables/savedFormat';
import { afterEach, expect, test, vi } from 'vitest';
import { evtTools } from '../../engine';
import { near } from '../../testing/near';
import { body, type Cube, cube, ground } from '../../testing/playCubes';
import { enemy, enemyPart, person, playShooter, shootable, weapon } from '../../testing/playShooter';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import { FieldReader, FieldWriter } from '../internal/savedFields';
import { readInstance } from '../Multiplayer/internal/instanceState';
import { recastLibrary } from '../NavMeshPathfinding/recast-navigation';
import { combat } from '../Weapons/A_weaponstools';
import { getObjectLooks } from '../Weapons/internal/looks';
import type { ShootableBehavior } from '../Weapons/shootablebehavior';
import type { EnemyBehavior } from './enemybehavior';
import { getAlertIcon } from './internal/Displays';
import { enemyProperties } from './internal/properties';

const tools = evtTools['enemyAI'] as Record<string, (...values: unknown[]) => unknown>;
const guard = { wanderRadius: 0, lookAround: false, meleePush: 0 };
const wall = cube('Wall', [50, 1500, 300], [400, -1200, 0]);
const point = (name: string, x: number, y: number) => cube(name, [20, 20, 20], [x - 10, y - 10, 0]);

/** It stands at 900; 0. */
async function playEnemy(
  content: object,
  { angle = 180, fps = 60, others = [] as Cube[], isArmed = false, scene = {} } = {},
) {
  const behaviors = [
    shootable(),
    enemy(content),
    ...(isArmed ? [weapon({ damage: 2 }), weapon({ damage: 3 }, 'Second')] : []),
  ];
  const played = await playShooter(
    [
      weapon({ spread: 0, recoilUp: 0, recoilSide: 0, weakSpotSound: 'weak' }),
      shootable({ maxHealth: 1000, knockback: 0 }),
    ],
    [{ ...person('Enemy', 900, 0, ...behaviors), instance: { angle } }, ...others],
    { fps, scene },
  );
  const getEnemy = (name = 'Enemy') => played.behaviorOf<EnemyBehavior>(name, 'Enemy');
  /** Returns the states that it goes through. */
  const follow = (seconds: number, events = () => {}) => {
    const states: string[] = [];
    played.play(seconds, () => {
      events();
      if (states.at(-1) !== getEnemy().getState()) states.push(getEnemy().getState());
    });
    return states.join();
  };
  return { ...played, getEnemy, follow };
}

afterEach(() => vi.restoreAllMocks());

test.each([30, 60, 144])('at %d frames per second, it spots, chases and strikes', async (fps) => {
  const { follow, getHealth, getEnemy, getScene } = await playEnemy(guard, { fps });
  getScene().getLayer('').setTimeScale(0);
  expect(follow(2), 'while the time of its layer stands still').toBe('Idle');
  getScene().getLayer('').setTimeScale(1);
  expect(follow(5.8)).toBe('Idle,Alert,Chase,Attack');
  expect([
    getHealth('Player'),
    getEnemy().getDistanceToTarget(),
    tools['enemiesHunting']!(getScene()),
  ]).toEqual([955, near(110, 25), 1]);
});

test.each<[string, object, object, string]>([
  ['behind it', {}, { angle: 0 }, 'Idle'],
  ['too far', { viewDistance: 800 }, {}, 'Idle'],
  ['behind a wall', {}, { others: [wall] }, 'Idle'],
  ['hunting at once', { huntAtOnce: true }, { others: [wall] }, 'Idle,Chase,Attack'],
  ['as a turret', { walkSpeed: 0, runSpeed: 0 }, {}, 'Idle,Alert,Chase'],
  ['with a weapon', {}, { isArmed: true }, 'Idle,Alert,Chase,Attack'],
])('a player %s', async (_, content, options, states) => {
  expect((await playEnemy({ ...guard, ...content }, options)).follow(5)).toBe(states);
});

test('it hears a shot, searches behind the wall, and returns, also across a load', async () => {
  const { play, shoot, follow, get, saveAndLoad } = await playEnemy(
    { ...guard, searchTime: 2 },
    { others: [wall] },
  );
  play(0.2);
  shoot();
  get('Player').setPosition(3100, -1100);
  expect(follow(4)).toBe('Search');
  await saveAndLoad();
  let closest = Number.POSITIVE_INFINITY;
  expect(follow(20, () => (closest = Math.min(closest, get('Enemy').getDistanceToPosition(0, 0))))).toBe(
    'Search,Return,Idle',
  );
  expect([closest, get('Enemy').getDistanceToPosition(900, 0)]).toEqual([near(0, 3), near(0, 3)]);
});

test.each([
  ['Loop', 'ABCAB'],
  ['BackAndForth', 'ABCBA'],
])('it patrols a group of points: %s', async (patrolMode, visits) => {
  const others = [
    wall,
    point('A', 900, -200),
    point('B', 1200, -200),
    point('C', 1200, -500),
    point('Far', 3000, 0),
  ];
  const scene = { objectsGroups: [{ name: 'Route', objects: ['C', 'B', 'A'] }] };
  const { play, get } = await playEnemy(
    { patrolRoute: 'Far, Route', patrolMode, patrolWait: 0.2 },
    { others, scene },
  );
  let visited = '';
  play(13, () => {
    const name = [...'ABC'].find((candidate) => get(candidate).getDistanceToObject(get('Enemy')) < 5);
    if (name && !visited.endsWith(name)) visited += name;
  });
  expect([visited.slice(0, 5), get('Far').hidden]).toEqual([visits, true]);
});

test('events see once that it has spotted the player, also when they deactivate it', async () => {
  const { play, get, getEnemy } = await playEnemy(guard);
  let spottings = 0;
  play(2, () => {
    spottings += Number(getEnemy().hasJustSpotted());
    if (spottings > 0) get('Enemy').activateBehavior('Enemy', false);
  });
  expect(spottings).toBe(1);
});

test('a target that it cannot reach gives one warning, until the wall is gone', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { follow, get } = await playEnemy(
    { ...guard, huntAtOnce: true },
    { others: [cube('Wall', [50, 2400, 300], [400, -1200, 0])] },
  );
  expect([follow(4), warn.mock.calls.length, get('Enemy').x]).toEqual(['Idle,Chase', 1, near(465, 20)]);
  get('Wall').deleteFromScene();
  expect(follow(3)).toBe('Chase,Attack');
});

test.each([
  [2.5, 6, 14],
  [0, 1, 2.5],
])('with an aim error of %d, a default weapon kills in %d to %d seconds', async (aimError, least, most) => {
  const soldier = person('Enemy', 700, 0, shootable(), enemy({ ...guard, aimError }), weapon());
  const { play, getHealth } = await playShooter([shootable()], [{ ...soldier, instance: { angle: 180 } }]);
  let alive = 0;
  for (; alive < most && getHealth('Player') > 0; alive += 0.1) play(0.1);
  expect([getHealth('Player'), alive > least]).toEqual([0, true]);
});

const head = cube('Head', [40, 40, 40], [880, -20, 180], enemyPart({ role: 'Head' }));

test('the enemy of another player keeps the parts that it has here, and can be shot once it is revived', async () => {
  const { play, shoot, get, getEnemy, getHealth, behaviorOf } = await playEnemy(guard, { others: [head] });
  get('Enemy').isSteeredElsewhere = true;
  play(0.1);
  // Its parts aren't shared.
  const writer = new FieldWriter(
    () => undefined,
    ({ name }) => (name === 'Enemy' ? name : ''),
  );
  const tell = () =>
    Object.fromEntries(
      get('Enemy').behaviors.map((behavior) => [
        behavior.name,
        { isActive: true, ...writer.write(behavior) },
      ]),
    );
  const follow = (behaviors: object) => {
    readInstance(get('Enemy'), { behaviors }, writer, new FieldReader(new Map(), () => undefined));
    play(0.1);
  };
  const alive = tell();
  follow(alive);
  expect(getEnemy().getParts()).toEqual([get('Head')]);
  behaviorOf<ShootableBehavior>('Enemy', 'Shootable').setHealth(0);
  play(0.1);
  expect(getEnemy().getState()).toBe('Dead');
  follow(alive);
  shoot(0.1);
  expect([getEnemy().getState() === 'Dead', getHealth('Enemy') < 100]).toEqual([false, true]);
});

test('whatever another player tells of theirs, the other enemies go on', async () => {
  const alone = { ...guard, alertRadius: 0 };
  const others = [person('Theirs', 900, 600, shootable(), enemy({ ...alone, viewDistance: 1, hearing: 0 }))];
  const { play, get } = await playEnemy(alone, { others });
  play(0.1);
  const behaviors = { Enemy: { isActive: true, fields: { state: 'Lost' } } };
  const reader = new FieldReader(new Map(), () => undefined);
  readInstance(get('Theirs'), { behaviors }, new FieldWriter(() => undefined), reader);
  play(3);
  expect(get('Enemy').getX()).toBeLessThan(700);
});

test('a shot at its head counts double and alerts a friend; it falls with its parts and is removed', async () => {
  const friend = person('Friend', 1500, 600, shootable(), enemy({ ...guard, hearing: 0 }));
  const { play, shoot, get, getHealth, getEnemy, getPlayer, getScene, sounds, saveAndLoad } = await playEnemy(
    { ...guard, corpseTime: 2 },
    { angle: 0, others: [head, friend] },
  );
  const shootAt = (name: string) => {
    getPlayer().lookAtPosition(
      get(name).getCenterXInScene(),
      get(name).getCenterYInScene(),
      get(name).getCenterZInScene(),
    );
    shoot();
  };
  play(0.2);
  await saveAndLoad();
  play(0.1);
  shootAt('Head');
  expect([
    getHealth('Enemy'),
    getEnemy().hasJustBeenHitInWeakSpot(),
    getEnemy().getState(),
    getEnemy('Friend').getState(),
    sounds,
  ]).toEqual([50, true, 'Hit', 'Chase', ['weak 70']]);
  play(0.3);
  expect(get('Enemy').getCenterXInScene()).toEqual(near(950, 12));
  shootAt('Head');
  play(1);
  expect([
    getEnemy().getState(),
    get('Head').getCenterZInScene(),
    tools['enemiesAlive']!(getScene()),
  ]).toEqual(['Dead', near(30, 1), 1]);
  play(3);
  expect([get('Enemy'), get('Head')]).toEqual([undefined, undefined]);
});

/** Everything that can be seen or heard of a life: it wanders, fights, loses its target, is shot and dies. */
async function recordLife(
  content: object,
  { isArmed = false, ...context }: Record<string, unknown>,
): Promise<string> {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const sounds = Object.fromEntries(
    enemyProperties.filter(({ type }) => type === 'resource').map(({ name }) => [name, name]),
  );
  const others = [
    person('Friend', 1600, 0, shootable(), enemy({ walkSpeed: 0, runSpeed: 0, viewDistance: 0, hearing: 0 })),
    cube('Cover', [20, 300, 100], [500, -700, 0]),
    ...[0, 1, 2].map((index) => point(`Point${index}`, 900 + 60 * index, -40 * index)),
  ];
  const played = await playEnemy(
    { ...sounds, patrolWait: 0.2, memoryTime: 1, searchTime: 1, corpseTime: 1, ...context, ...content },
    {
      fps: 30,
      isArmed: !!isArmed,
      others,
      scene: { objectsGroups: [{ name: 'Route', objects: ['Point0', 'Point1', 'Point2'] }] },
    },
  );
  const { get, play, getScene, getEnemy, getPlayer } = played;
  const [mind, friend, object] = [getEnemy(), getEnemy('Friend'), get('Enemy')];
  const frames: unknown[] = [];
  const record = () => {
    const pose = [
      object.x,
      object.y,
      object.getZ(),
      object.angle,
      object.getRotationY(),
      object.wasDeleted(),
    ];
    const rest = [
      mind.state,
      getAlertIcon(mind),
      friend.state,
      played.getHealth('Player'),
      get('Player').x,
      get('Point0').hidden,
    ];
    frames.push(
      pose,
      rest,
      mind.getShootable()!.getHealth(),
      combat.getParticles(getScene(), '').particles.length,
      getObjectLooks(getScene()).get(object)?.opacity,
    );
  };
  const hidePlayer = () => get('Player').setPosition(-5000, 0);
  hidePlayer();
  play(4, record);
  tools['makeNoise']!(getScene(), 0, 0, 0, 2000);
  play(0.3, record);
  get('Player').setPosition(0, -30);
  play(6, record);
  hidePlayer();
  play(6, record);
  get('Player').setPosition(object.x + 300, object.y);
  for (const height of [150, 60, 60, 60, 60, 60]) {
    getPlayer().lookAtPosition(
      object.getCenterXInScene(),
      object.getCenterYInScene(),
      object.getZ() + height,
    );
    played.shoot(0, record);
    play(0.3, record);
  }
  play(3.5, record);
  return [...frames, ...played.sounds].join();
}

const route = { patrolRoute: 'Route' };
const armed = { isArmed: true };
const otherValues: Record<string, [value: unknown, context?: Record<string, unknown>]> = {
  target: ['Friend'],
  radius: [90],
  hoverBob: [0, { hoverHeight: 50 }],
  patrolRoute: ['Route'],
  patrolMode: ['BackAndForth', route],
  hidePatrolPoints: [false, route],
  viewDistance: [300],
  viewAngle: [0],
  hearing: [0],
  memoryTime: [0.2],
  alertRadius: [10],
  eyeHeight: [5000],
  attackType: ['Melee', armed],
  attackRange: [300],
  weaponName: ['Second', armed],
  staggerDamage: [99],
  weakSpot: ['None'],
  weakSpotTop: [0.01],
  deathStyle: ['BreakApart'],
  corpseEnd: ['Fade'],
};
const usualRecords = new Map<string, Promise<string>>();
function getUsualRecord(context: Record<string, unknown>): Promise<string> {
  const key = JSON.stringify(context);
  if (!usualRecords.has(key)) usualRecords.set(key, recordLife({}, context));
  return usualRecords.get(key)!;
}

test('the same properties give the same record', async () => {
  expect((await recordLife({}, armed)) === (await getUsualRecord(armed))).toBe(true);
});

// The others need a renderer.
const playedRows = enemyProperties.filter(
  (row) => 'group' in row && !row.group.startsWith('Animations') && row.name !== 'showState',
);

test.each(playedRows)('$name has an effect', async (row) => {
  const { name, value } = row;
  const changed = typeof value === 'number' ? value / 2 || 40 : typeof value === 'boolean' ? !value : 'Else';
  const [other = changed, context = 'group' in row && row.group.startsWith('Ranged') ? armed : {}] =
    otherValues[name] ?? [];
  expect((await recordLife({ [name]: other }, context)) !== (await getUsualRecord(context))).toBe(true);
});

test.each<[string, object, Cube[]]>([
  ['stands', guard, []],
  ['walks', {}, []],
  ['pushes what is in its way', {}, [cube('Crate', [100, 100, 100], [1050, -50, 0], body())]],
])('with 3D physics, it %s as without', async (_, content, others) => {
  const follow = async (...behaviors: BehaviorData[]) => {
    const someone = person('Enemy', 900, 0, shootable(), enemy(content), ...behaviors);
    const { get, play } = await playShooter([], [{ ...someone, instance: { angle: 0 } }, ground, ...others]);
    play(3);
    return [get('Enemy').x, get('Enemy').y, get('Enemy').getZ()];
  };
  expect(await follow(body())).toEqual(await follow());
});

test.each([
  ['hunts a player', { huntAtOnce: true }, 'Idle,Chase,Attack'],
  ['patrols to a point', { patrolRoute: 'Far' }, 'Idle,Patrol,Idle'],
])('without a floor, it %s far away', async (_, content, states) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { follow, get } = await playEnemy(
    { ...guard, ...content, viewDistance: 500, walkSpeed: 3000, runSpeed: 3000, acceleration: 9000 },
    { others: [point('Far', 12000, 0)] },
  );
  get('Floor').deleteFromScene();
  get('Player').setPosition(12000, 3000);
  let closest = Number.POSITIVE_INFINITY;
  const followed = follow(8, () => (closest = Math.min(closest, 12000 - get('Enemy').x)));
  expect([followed.slice(0, states.length), closest]).toEqual([states, near(0, 100)]);
});

test('on a large floor under a sky, it comes through a narrow door, and later ones come, too', async () => {
  const { follow, getScene, play, get } = await playEnemy(
    { ...guard, huntAtOnce: true },
    {
      others: [
        cube('Land', [40000, 40000, 50], [-20000, -20000, -51]),
        cube('Left', [60, 5000, 300], [400, -5075, 0]),
        cube('Right', [60, 5000, 300], [400, 75, 0]),
        cube('Sky', [39000, 39000, 20000], [-19500, -19500, -100]),
      ],
    },
  );
  expect(follow(6)).toBe('Idle,Chase,Attack');
  const late = getScene().createObject('Enemy', { x: 60000, y: 0, layer: '' })!;
  play(3);
  expect([late.x < 59500, get('Sky').getWidth()]).toEqual([true, 39000]);
});

test('only while a larger enemy lives, ways are wide enough for it, and no frame has all of them built again', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { getScene, play } = await playEnemy(
    { ...guard, huntAtOnce: true },
    {
      others: [
        cube('Land', [9000, 9000, 50], [-4500, -4500, -51]),
        cube('Left', [60, 4425, 300], [2000, -4500, 0]),
        cube('Right', [60, 4425, 300], [2000, 75, 0]),
      ],
    },
  );
  play(1);
  const build = vi.spyOn(recastLibrary.api!.NavMesh.prototype, 'addTile');
  const [giant, other] = [0, 600].map(
    (y) => getScene().createObject('Enemy', { x: 3000, y, layer: '' }) as RuntimeObject3D,
  );
  giant!.setWidth(300);
  giant!.setHeight(300);
  let [before, most] = [0, 0];
  const follow = () =>
    play(6, () => {
      most = Math.max(most, build.mock.calls.length - before);
      before = build.mock.calls.length;
    });
  follow();
  expect([giant!.x > 2000, other!.x > 2000]).toEqual([true, true]);
  (giant!.getBehavior('Shootable') as ShootableBehavior).setHealth(0);
  follow();
  expect([other!.x < 1000, most]).toEqual([true, near(5, 5)]);
});
