/*
 * Runs weapons and shootable targets in small simulated games and checks what players and events
 * would notice: damage, recoil, falls, returns, explosions, sounds and weapon switching. A test
 * builds its scene with playShooter, lets time pass with play or with the trigger held through
 * shoot, then reads objects and behaviors back. Order matters, because a step starts from the
 * state that the previous one left. Another group turns a whole round of shooting into one string,
 * so that changing a single weapon property can be shown to change the string. The last tests mark
 * objects as steered elsewhere and hand them state directly, in place of a network.
 */
import { BoxGeometry, type BufferGeometry, Group, Mesh, PlaneGeometry } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { makeMissingModel } from '../../drawing/models/readModel';
import { evtTools, type RuntimeObject } from '../../engine';
import { near } from '../../testing/near';
import { body, type Cube, cube } from '../../testing/playCubes';
import { person, playShooter, shootable, weapon } from '../../testing/playShooter';
import { unsaved } from '../../testing/unsaved';
import { ModelLoader } from '../../three/models/ModelLoader';
import type { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import '../3D/Model3DRuntimeObject';
import { FieldReader, FieldWriter } from '../internal/savedFields';
import { forward, getCameraPose, getRotation, rotate } from '../internal/space';
import { InstanceChanges, readInstance } from '../Multiplayer/internal/instanceState';
import { createSave } from '../SaveState/internal/createSave';
import { restoreSave } from '../SaveState/internal/restoreSave';
import { combat } from './A_weaponstools';
import { getObjectLooks } from './internal/looks';
import { weaponProperties } from './internal/weaponProperties';
import type { ShootableBehavior } from './shootablebehavior';
import type { WeaponBehavior } from './weaponbehavior';

/**
 * The event functions are looked up by name, so a misspelled name is not caught by the type
 * checker and only fails when the test calls it.
 */
const tools = evtTools['weapons'] as Record<string, (...values: unknown[]) => unknown>;
/**
 * Takes away everything that moves the aim between shots, so that damage and hit positions can be
 * compared with fixed numbers.
 */
const steady = { spread: 0, bloom: 0, recoilUp: 0, recoilSide: 0 };
const target = (x: number, content = {}) => person('Target', x, 0, shootable(content));

// The model test replaces a method on the prototype of ModelLoader, which the whole file shares.
// Without this, later tests would load that fake model too.
afterEach(() => vi.restoreAllMocks());

test.each([30, 60, 144])(
  'at %d frames per second, it empties its magazine, climbs and reloads',
  async (fps) => {
    // The same numbers have to come out at each frame rate, so the timing of shots, recoil and
    // reloading may not depend on the length of a frame.
    const { play, shoot, behaviorOf, getPlayer, getScene } = await playShooter(
      [weapon({ reserve: 40 })],
      [],
      { fps },
    );
    const rifle = behaviorOf<WeaponBehavior>('Player', 'Weapon');
    play(0.1);
    // The expected 10 rounds mean that 20 of 30 are gone: at ten shots a second, the twentieth
    // falls at about 1.9 seconds and the next would come at about 2.0. Stopping at 1.97 stays
    // clear of both, also with frames of 1/30 second.
    shoot(1.97);
    expect([rifle.getAmmo(), rifle.getSpread(), getPlayer().recoil.pitch]).toEqual([
      10,
      4.25,
      near(4.6, 0.3),
    ]);
    // Recoil has to move the picture and the aim together. Both directions have length 1, so a
    // distance below 0.05 is an angle of less than three degrees.
    expect(
      rotate(forward, getCameraPose(getScene(), '').rotation).distanceTo(getPlayer().getForward()),
    ).toBeLessThan(0.05);
    // The last 10 rounds need about one second, and the empty magazine then starts the reload
    // without a key press.
    shoot(1.1);
    expect([rifle.getAmmo(), rifle.isReloading()]).toEqual([0, true]);
    play(1.6);
    // 30 of the 40 rounds in reserve went into the empty magazine, which leaves 10. Spread and
    // recoil have settled again in the meantime.
    expect([rifle.getAmmo(), rifle.getReserve(), rifle.getSpread(), getPlayer().recoil.pitch]).toEqual([
      30,
      10,
      0.25,
      near(0, 0.01),
    ]);
  },
);

test.each<[string, object, number, number]>([
  ['automatic', {}, 500, 250],
  ['semi-automatic', { fireMode: 'SemiAutomatic' }, 500, 25],
  ['a burst', { fireMode: 'Burst' }, 500, 75],
  ['a shotgun', { fireMode: 'SemiAutomatic', pellets: 8 }, 500, 200],
  ['falloff', { fireMode: 'SemiAutomatic', falloffStart: 1000, range: 3000 }, 2030, 18.75],
  ['out of range', { range: 400 }, 500, 0],
  ['a rocket', { fireMode: 'SemiAutomatic', weaponType: 'Projectile' }, 500, 124],
  [
    'a rocket that falls short',
    { fireMode: 'SemiAutomatic', weaponType: 'Projectile', projectileGravity: 3000 },
    1500,
    0,
  ],
  ['no rate of fire', { fireRate: 0 }, 500, 0],
])('damage of a second of fire: %s', async (_, content, distance, damage) => {
  // The target has 1000 health so that it outlives even the highest damage in the table, and no
  // knockback, so that it stays at the distance of its row.
  const { play, shoot, getHealth } = await playShooter(
    [weapon({ ...steady, ...content })],
    [target(distance, { maxHealth: 1000, knockback: 0 })],
  );
  play(0.1);
  // Just under a second keeps the eleventh automatic shot out: 10 shots of 25 make 250, one burst
  // makes 3 times 25, and 8 pellets make 200. In the falloff row the near side of the target is at
  // 2000, halfway from 1000 to 3000, where 18.75 is three quarters of 25.
  shoot(0.99);
  expect(1000 - getHealth('Target')).toEqual(near(damage, 1));
});

test('events see each hit once, and a target falls and comes back, also across a load', async () => {
  const { play, shoot, get, getScene, getHealth, behaviorOf, saveAndLoad } = await playShooter(
    [weapon({ ...steady, pellets: 4 }, 'Shotgun')],
    [target(500)],
  );
  // The target is looked up anew for each call, because loading a save may put another object in
  // its place, and each call gets lists of its own, so that no condition can pass a changed list
  // on to the next.
  const picks = (name: string, ...values: unknown[]) =>
    tools[name]!(getScene(), new Map([['Target', [get('Target')]]]), ...values);
  play(0.1);
  // The target is 60 wide, so its near side is at 470, which is 370 away from the start of the
  // ray. Without a limit the ray reaches it, with a limit of 300 it does not.
  expect([
    picks('raycastHitsObject', 100, 0, 50, 1, 0, 0),
    picks('raycastHitsObject', 100, 0, 50, 1, 0, 0, 300),
  ]).toEqual([true, false]);
  shoot();
  expect([picks('objectWasHit', 'Other'), picks('objectWasKilled', 'Shotgun')]).toEqual([false, true]);
  const read = ['hitDamage', 'hitX', 'hitNormalX', 'hitDirectionX', 'hitDistance', 'hitsCount', 'hitWeapon'];
  // The four pellets count as one hit of 4 times 25, enough to kill. The normal points back at the
  // shooter (-1) while the shot travels forward (1).
  expect(read.map((name) => tools[name]!(getScene()))).toEqual([100, 470, -1, 1, 470, 4, 'Shotgun']);
  play(1);
  // Saved while the target lies dead. After loading it must still lie there, with its up axis
  // along x and its center 30 above the ground, and the old hit must not be reported again.
  await saveAndLoad();
  play(0.1);
  expect([picks('objectWasHit'), get('Target').getUpX(), get('Target').getCenterZInScene()]).toEqual([
    false,
    near(1, 0.01),
    near(30, 1),
  ]);
  // By now the target has come back where it started, with full health. Its x is its left edge, so
  // 470 belongs to a center at 500.
  play(2);
  expect([getHealth('Target'), get('Target').x, get('Target').getZ()]).toEqual([
    100,
    near(470, 0.01),
    near(0, 0.01),
  ]);

  picks('damageObjects', 30, 0, 0, 0);
  let seen = 0;
  // The condition is asked in every frame of the 0.2 seconds. A sum of 1 proves that the hit is
  // seen in exactly one of them.
  play(0.2, () => (seen += Number(picks('objectWasHit'))));
  expect([seen, getHealth('Target')]).toEqual([1, 70]);

  // Setting the health to zero kills without a shot. The death must still be reported once, at the
  // target's own position near 500, but with no hits counted and without passing for a hit.
  behaviorOf<ShootableBehavior>('Target', 'Shootable').setHealth(0);
  const deaths: unknown[] = [];
  play(0.2, () => {
    if (picks('objectWasKilled'))
      deaths.push([tools['hitX']!(getScene()), tools['hitsCount']!(getScene()), picks('objectWasHit')]);
  });
  expect(deaths).toEqual([[near(500, 10), 0, false]]);
});

test('a target that is longer than high falls on its side, wherever it was hit', async () => {
  const { play, shoot, get } = await playShooter(
    [weapon({ ...steady, pellets: 4 }, 'Shotgun')],
    [target(500)],
  );
  // Now 400 long, the target would end with its center at about 200 if it tipped over its long
  // side. A center at 30 shows that it rolled over its short side instead.
  get('Target').setWidth(400);
  play(0.1);
  shoot();
  play(1);
  expect(get('Target').getCenterZInScene()).toEqual(near(30, 1));
});

test.each<[string, (target: RuntimeObject) => void]>([
  ['turn it bit by bit', (target) => target.setAngle(target.angle + 2)],
  ['turn it toward something', (target) => target.setAngle(120)],
])('under steady fire, events can %s, but not once it has fallen', async (_, turn) => {
  const { play, shoot, get, behaviorOf } = await playShooter(
    [weapon(steady)],
    [target(500, { maxHealth: 1000 })],
  );
  play(0.1);
  const steer = () => turn(get('Target'));
  shoot(0.2);
  // Steering runs in each frame while shots keep landing. Two degrees a frame make 120 after a
  // second of 60 frames, so a hit reaction that wrote back an older angle would show up as a
  // smaller one.
  shoot(1, steer);
  expect(get('Target').angle).toEqual(near(120, 3));
  play(0.5);
  const { angle } = get('Target');
  // Once the shots have stopped, the sway from the hits must be gone: the target stands upright
  // and keeps the angle that events gave it.
  expect([angle, get('Target').getUpZ()]).toEqual([near(120, 1), near(1, 0.001)]);
  behaviorOf<ShootableBehavior>('Target', 'Shootable').setHealth(0);
  play(0.6);
  const pose = getRotation(get('Target'));
  // The fall is over after 0.6 seconds, so the pose taken before this must survive further
  // attempts to turn the target.
  play(0.5, steer);
  expect(getRotation(get('Target')).angleTo(pose)).toEqual(near(0, 0.001));
});

test('a target that disappears blocks nothing until it comes back, also across a load', async () => {
  const { play, get, getHealth, behaviorOf, saveAndLoad } = await playShooter(
    [],
    [
      person('Target', 500, 0, shootable({ atZeroHealth: 'Disappear' }), body({ bodyType: 'Static' })),
      cube('Crate', [40, 40, 40], [480, -20, 180], body()),
    ],
  );
  play(0.5);
  // The crate has landed on the head of the target, which is 180 high. This makes its height a
  // measure of whether the target is solid.
  expect(get('Crate').getZ()).toEqual(near(180, 1));
  behaviorOf<ShootableBehavior>('Target', 'Shootable').setHealth(0);
  play(0.5);
  expect(get('Crate').getZ()).toBeLessThan(150);
  await saveAndLoad();
  play(3);
  // The crate is lifted above the head again, since it had dropped to the ground. It can only come
  // to rest at 180 if the target is solid once more.
  get('Crate').setZ(200);
  play(2);
  expect([getHealth('Target'), get('Crate').getZ()]).toEqual([100, near(180, 1)]);
});

test('events see a rocket first where it starts', async () => {
  const rocket = weapon({ weaponType: 'Projectile', projectileObject: 'Rocket' });
  const { play, shoot, get, getScene } = await playShooter(
    [rocket],
    [cube('Rocket', [20, 10, 10], [0, 0, 0])],
  );
  // Removes the rocket that was placed in the scene, so that get finds the one that the weapon
  // makes.
  get('Rocket').deleteFromScene();
  play(0.1);
  const seen: number[] = [];
  // Takes the place of the scene's events and notes the height of the rocket each time they run.
  // The single value expected after one shot shows that events already meet the rocket in its
  // first frame, at the height of the shot.
  Object.assign(getScene(), { events: () => seen.push(get('Rocket').getCenterZInScene()) });
  shoot();
  expect(seen).toEqual([near(158.4, 1)]);
  const { x } = get('Rocket');
  getScene().getLayer('').setTimeScale(0);
  play(0.5);
  expect(get('Rocket').x, 'while the time of its layer stands still').toBe(x);
});

test('a rocket that a save leaves alone flies on, and hits once', async () => {
  const flight = { weaponType: 'Projectile', projectileObject: 'Rocket', projectileSpeed: 1000 };
  const rocket = weapon({ ...steady, ...flight, fireMode: 'SemiAutomatic', damage: 25, explosionRadius: 0 });
  // The rocket is marked as not saved, so loading neither removes it nor puts it back. Its flight
  // has to go on from what is still in memory.
  const { game, play, shoot, get, getHealth } = await playShooter(
    [rocket],
    [target(500), cube('Rocket', [20, 10, 10], [0, 0, 0], unsaved)],
  );
  get('Rocket').deleteFromScene();
  play(0.1);
  shoot(0.1);
  const save = JSON.stringify(createSave(game, ['default']));
  await restoreSave(game, JSON.parse(save), ['default'], false);
  const { x } = get('Rocket');
  play(0.1);
  // At a speed of 1000, 0.1 seconds carry it 100 further. A rocket that lost its flight in the
  // load would stay at x.
  expect(get('Rocket').x).toEqual(near(x + 100, 20));
  play(1);
  // With no explosion radius only the direct hit counts: 100 minus 25 is 75. A second hit would
  // leave 50, and the rocket must be gone afterwards.
  expect([get('Rocket'), getHealth('Target')]).toEqual([undefined, 75]);
});

test('an explosion hurts and pushes what it can see', async () => {
  const { play, get, getScene, getHealth } = await playShooter(
    [],
    [
      target(500),
      person('Covered', 200, 0, shootable()),
      cube('Wall', [10, 400, 300], [260, -200, 0]),
      cube('Crate', [40, 40, 40], [330, 60, 0], body({ gravityScale: 0 })),
    ],
  );
  play(0.1);
  tools['createExplosion']!(getScene(), 350, 0, 50);
  play(0.3);
  // The wall at 260 stands between the explosion at 350 and the covered person at 200, who keeps
  // full health. The crate starts at y 60, beside the explosion, and without gravity the push
  // alone carries it past 130.
  expect([getHealth('Target'), getHealth('Covered'), get('Crate').y > 130]).toEqual([75, 100, true]);
});

/**
 * A plane faces along z at first. Turned by minus a quarter turn around y it faces toward negative
 * x, so an explosion at x 350 looks at its back.
 */
const screen = new PlaneGeometry().rotateY(-Math.PI / 2);

test.each<[string, Cube['size'], Cube['at'], number, number, BufferGeometry[]]>([
  ['in a floor', [4000, 2400, 50], [0, 0, -25], -0.3, 75, [new BoxGeometry()]],
  ['at the bottom of a mine', [40, 40, 20], [350, 0, 10], 0, 75, [new BoxGeometry()]],
  ['on a wall', [10, 400, 300], [345, 0, 150], 50, 100, [new BoxGeometry()]],
  ['behind a screen', [1, 400, 300], [300, 0, 150], 50, 100, [screen]],
  ['in a level', [600, 400, 300], [300, 0, 150], 1, 100, [screen, new PlaneGeometry().translate(0, 0, -0.5)]],
])('explosions and rays that start %s, which is a model', async (_, size, center, z, covered, geometries) => {
  // The shapes are one unit in size, and the object's own size stretches them. In the last row the
  // screen therefore stands at x 300, and the plane moved down by half a unit becomes the floor at
  // height 0.
  const scene = new Group().add(...geometries.map((geometry) => new Mesh(geometry)));
  vi.spyOn(ModelLoader.prototype, 'get').mockReturnValue({ ...makeMissingModel(), scene });
  const { play, get, getScene, getHealth } = await playShooter(
    [],
    [
      target(500),
      person('Other', 200, 0, shootable()),
      { ...cube('Model', size, center), type: 'Scene3D::Model3DObject' },
    ],
  );
  play(0.1);
  const targets = new Map([['Target', [get('Target')]]]);
  // The ray starts inside or on the model and must still get out to the target. It rises by 0.1
  // for each unit, so from 0.3 below the top of the floor it is free after 3 units.
  expect(tools['raycastHitsObject']!(getScene(), targets, 350, 0, z, 1, 0, 0.1)).toBe(true);
  tools['createExplosion']!(getScene(), 350, 0, z);
  play(0.1);
  // Both persons have their near side 120 away from the explosion, at 470 and at 230. Uncovered
  // they lose the same 25, so a difference between them comes from the model alone.
  expect([getHealth('Target'), getHealth('Other')]).toEqual([near(75, 0.1), near(covered, 0.1)]);
});

test('events see the last shot of a weapon that they deactivate once', async () => {
  const { play, shoot, get, behaviorOf } = await playShooter([weapon()], []);
  const rifle = behaviorOf<WeaponBehavior>('Player', 'Weapon');
  play(0.1);
  shoot();
  expect(rifle.hasJustFired()).toBe(true);
  // A deactivated behavior no longer takes its steps, so the mark of the last shot has to be
  // cleared in some other way, or events would see that shot for as long as the weapon is off.
  get('Player').activateBehavior('Weapon', false);
  play(0.1);
  expect(rifle.hasJustFired()).toBe(false);
});

test('the weapon in hand goes with its player, and is there again for the next one', async () => {
  const { play, get, getScene } = await playShooter(
    [weapon({ viewmodelObjects: 'Barrel' })],
    [cube('Barrel', [30, 4, 4], [0, -900, 50])],
  );
  const isHidden = () => {
    play(0.1);
    return getObjectLooks(getScene()).get(get('Barrel'))?.isHidden;
  };
  const seen = [isHidden()];
  get('Player').deleteFromScene();
  seen.push(isHidden());
  getScene().createObject('Player', { x: 0, y: 0, layer: '' });
  seen.push(isHidden());
  expect(seen).toEqual([false, true, false]);
});

test('keys, the wheel and Q switch weapons', async () => {
  const { game, play, behaviorOf } = await playShooter(
    [weapon({ slot: 3 }, 'C'), weapon({ slot: 1 }, 'A'), weapon({ slot: 2 }, 'B')],
    [],
  );
  // Performs one step and names the weapons in hand. The keys are released so that none is still
  // held in the next step, and two weapons in hand at once would give a longer text such as A,B.
  const after = (act: () => void) => {
    act();
    play(0.5);
    game.input.releaseAll();
    return [...'ABC'].filter((name) => behaviorOf<WeaponBehavior>('Player', name).isEquipped()).join();
  };
  // The steps build on each other. Q returns to the weapon held before, the wheel moves from slot
  // 1 to slot 2, and deactivating the weapon in hand brings back another. The last step shows that
  // a weapon that was switched off and on again can be returned to.
  const acts = [
    () => {},
    () => game.input.onKeyPressed(51, 'Digit3'),
    () => game.input.onKeyPressed(81, 'KeyQ'),
    () => game.input.onMouseWheel(-1),
    () => behaviorOf('Player', 'B').activate(false),
    () => {
      behaviorOf('Player', 'B').activate(true);
      behaviorOf('Player', 'C').activate(false);
      game.input.onKeyPressed(81, 'KeyQ');
    },
  ];
  expect(acts.map(after)).toEqual(['A', 'C', 'A', 'B', 'A', 'B']);
});

/** Everything that can be seen or heard of a round of shooting. */
async function recordRound(content: object, context: object): Promise<string> {
  // Each sound property gets its own name as its value, so the list of played sounds tells which
  // property a sound came from.
  const sounds = Object.fromEntries(
    weaponProperties.filter(({ type }) => type === 'resource').map(({ name }) => [name, name]),
  );
  // Later entries win: the property under test overrides the context, which overrides these
  // defaults.
  const tested = {
    ...sounds,
    magazine: 8,
    reserve: 3,
    reloadTime: 0.4,
    viewmodelObjects: 'Barrel, Grip',
    slot: 2,
    ...context,
    ...content,
  };
  const surface = (name: string, y: number) => ({
    ...cube(name, [20, 300, 400], [600, y, 0]),
    instance: { initialVariables: [{ name: 'Surface', type: 'string', value: name }] },
  });
  const {
    game,
    play,
    shoot,
    sounds: played,
    getPlayer,
    getScene,
    getHealth,
    behaviorOf,
  } = await playShooter(
    [weapon(tested), weapon({ slot: 1 }, 'Other')],
    [
      target(1800, { maxHealth: 120 }),
      ...['Metal', 'Wood', 'Grass', 'Concrete'].map((name, index) => surface(name, 100 + 300 * index)),
      cube('Barrel', [30, 4, 4], [0, -900, 50]),
      cube('Grip', [6, 4, 12], [0, -900, 38]),
    ],
    { fps: 30, scene: { layers: [{ name: '' }, { name: 'Second' }] } },
  );
  const gun = behaviorOf<WeaponBehavior>('Player', 'Weapon');
  const frames: unknown[] = [];
  const record = () => {
    const scene = getScene();
    const { particles, decals, light } = combat.getParticles(scene, '');
    const hits = combat.getHits(scene).current.map(({ weapon, damage }) => [weapon, damage]);
    const shown = [
      particles.length,
      particles.slice(-12),
      decals.at(-1),
      light,
      combat.getHud(scene),
      [...getObjectLooks(scene).values()],
    ];
    // Turned into text at once, because the game goes on changing these objects and a kept
    // reference would show their last state in every frame.
    frames.push(
      JSON.stringify([
        shown,
        hits,
        gun.getAmmo(),
        getPlayer().getFieldOfView(),
        getPlayer().getForward(),
        getHealth('Target'),
        scene.getLayer('').camera3D,
        scene.getInstancesCount(),
      ]),
    );
  };
  play(0.1, record);
  // The other weapon has slot 1 and is in hand at the start, so this key is needed to draw the
  // tested one. With its slot changed to 5 the key no longer does that, which is how the slot
  // shows in the record.
  game.input.onKeyPressed(50, 'Digit2');
  play(0.5, record);
  // Twelve pulls of the trigger against 8 rounds and 3 in reserve take the gun through a reload
  // and to the end of its ammunition. At yaw 0 it faces the target; at 20, 40, 55 and 62 degrees
  // the shots cross x 600 at about y 218, 503, 857 and 1128, one on each of the four surfaces.
  for (const yaw of [0, 0, 0, 0, 0, 0, 0, 20, 40, 55, 62, 0]) {
    getPlayer().setViewAngles(yaw, -2);
    gun.simulateAim();
    // Looks at the context and not at the tested property, so both records of a pair are fired in
    // the same way.
    if ('aimFrom' in context) gun.fire();
    shoot(0, record);
    play(yaw ? 0.5 : 0.3, () => {
      gun.simulateAim();
      record();
    });
  }
  gun.setAmmo(8);
  // Shooting while moving sideways, crouched and then jumping brings in the properties that only
  // matter in motion.
  for (const move of ['simulateCrouch', 'simulateJump'] as const)
    shoot(0.6, () => {
      getPlayer().simulateRight();
      getPlayer()[move]();
      record();
    });
  play(0.5, record);
  return [...frames, ...played].join();
}

const rocket = { weaponType: 'Projectile', projectileGravity: 20 };
/**
 * Values for properties where the general change below would not do, for example names that must
 * match an object or a known choice. The second entry replaces the context in which the property
 * can show.
 */
const otherValues: Record<string, [value: unknown, context?: object]> = {
  weaponType: ['Projectile'],
  aimFrom: ['Object'],
  layer: ['Second'],
  slot: [5],
  range: [1000],
  pellets: [3],
  fireMode: ['Burst'],
  burstCount: [5, { fireMode: 'Burst' }],
  maxSpread: [0.5],
  falloffStart: [100],
  crosshair: ['Dot'],
  tracerEvery: [3],
  projectileObject: ['Grip', rocket],
  projectileLifetime: [0.1, rocket],
  explosionPush: [0, { ...rocket, projectileLifetime: 0.01 }],
  viewmodelObjects: ['Barrel'],
  magazinePart: ['Grip'],
  muzzlePart: ['Grip'],
  sightPart: ['Grip'],
};

/**
 * Keeps the promise and not its result, so tests that need the same context share one run. The key
 * is the context as text, which makes the order of its properties count.
 */
const usualRecords = new Map<string, Promise<string>>();
function getUsualRecord(context: object): Promise<string> {
  const key = JSON.stringify(context);
  if (!usualRecords.has(key)) usualRecords.set(key, recordRound({}, context));
  return usualRecords.get(key)!;
}

test('the same properties give the same record', async () => {
  // Compared outside of expect, so that a failure does not print two huge texts. The tests below
  // rest on this one: if equal properties could give different records, any difference would look
  // like an effect.
  expect((await recordRound({}, rocket)) === (await getUsualRecord(rocket))).toBe(true);
});

// Weak spots belong to enemies, and are tested with them.
test.each(weaponProperties.filter(({ name }) => name !== 'weakSpotSound'))(
  '$name has an effect',
  async ({ name, type, value }) => {
    // Projectile and explosion properties need a weapon that fires projectiles, and the origin of
    // the shot needs aiming from the object. In the plain context they would change nothing.
    const usual = /^(projectile|explosion)/.test(name)
      ? rocket
      : name.startsWith('shotOrigin')
        ? { aimFrom: 'Object' }
        : {};
    // Numbers are halved, and 0, which halving leaves as it is, becomes 9.
    const changed =
      typeof value === 'number'
        ? value / 2 || 9
        : type === 'boolean'
          ? !value
          : type === 'color'
            ? '1;2;3'
            : 'Else';
    // The defaults only step in for undefined, so the 0 given for explosionPush is kept.
    const [other = changed, context = usual] = otherValues[name] ?? [];
    expect((await recordRound({ [name]: other }, context)) !== (await getUsualRecord(context))).toBe(true);
  },
);

test('another player of an online game has a view and a weapon of their own', async () => {
  const other = person(
    'Other',
    500,
    0,
    shootable(),
    { name: 'View', type: 'FirstPerson::FirstPersonController', content: {} },
    weapon({ ...steady, shotSound: 'bang', volume: 100 }),
  );
  const { play, shoot, get, sounds, getScene, getHealth, behaviorOf } = await playShooter(
    [weapon(steady), shootable()],
    [other],
  );
  // From here on the other player's weapon no longer acts on local input. Its shots come from the
  // count that is set below.
  get('Other').isSteeredElsewhere = true;
  get('Other').setAngle(180);
  play(0.1);
  expect(getCameraPose(getScene(), '').eye.x).toEqual(near(0, 1));
  // The trigger of this player is not theirs.
  shoot();
  // The shot took 25 from the other player, while this one is unhurt and no sound was played, as
  // only the other weapon has a shot sound.
  expect([getHealth('Player'), getHealth('Other'), sounds]).toEqual([100, 75, []]);
  // Their computer tells that they have shot twice.
  Object.assign(behaviorOf<WeaponBehavior>('Other', 'Weapon'), { shotsFired: 2 });
  // The count went from 0 to 2, so both shots are made up for here: 2 times 25 leaves 50, and the
  // sound is heard twice.
  play(0.1);
  expect([getHealth('Player'), sounds]).toEqual([50, ['bang 90', 'bang 90']]);
  // What was shot while this player was away hits nobody.
  Object.assign(behaviorOf<WeaponBehavior>('Other', 'Weapon'), { shotsFired: 200 });
  // A jump of 198 shots at once is taken over without firing them.
  play(0.1);
  expect(getHealth('Player')).toBe(50);
});

test('a rocket of another player hits, although it flies here as a copy of theirs', async () => {
  const rocket = cube('Rocket', [10, 10, 10], [5000, 5000, 0]);
  const launcher = { ...steady, weaponType: 'Projectile', projectileObject: 'Rocket', explosionRadius: 0 };
  const view = { name: 'View', type: 'FirstPerson::FirstPersonController', content: {} };
  const other = person('Other', 500, 0, view, weapon(launcher));
  const { play, get, getScene, getHealth, behaviorOf } = await playShooter([shootable()], [other, rocket]);
  get('Other').isSteeredElsewhere = true;
  get('Other').setAngle(180);
  play(0.1);
  Object.assign(behaviorOf<WeaponBehavior>('Other', 'Weapon'), { shotsFired: 1 });
  // A single frame, just enough for the shot to create its rocket before it has flown far.
  play(1 / 60);
  // Relies on the order of the list: the rocket placed in the scene comes first, the one made by
  // the shot second.
  const [placed, own] = getScene().getObjects('Rocket') as RuntimeObject3D[];
  // Its owner has told of the copy, which takes the place of the one that was made here.
  placed!.isSteeredElsewhere = true;
  // The rocket flies toward smaller x, so the copy sits 40 ahead of the local one, as positions
  // from two computers need not agree.
  placed!.setPosition(own!.getX() - 40, own!.getY());
  placed!.setZ(own!.getZ());
  own!.deleteFromScene();
  play(1);
  expect(getHealth('Player')).toBe(75);
});

test('events see a shot of another player once', async () => {
  const other = person('Other', 500, 300, weapon(steady));
  const { play, shoot, get, behaviorOf } = await playShooter([weapon(steady)], [other]);
  get('Other').isSteeredElsewhere = true;
  const [own, copy] = ['Player', 'Other'].map((name) => behaviorOf<WeaponBehavior>(name, 'Weapon'));
  play(0.1);
  shoot();
  expect(own!.hasJustFired()).toBe(true);
  // It comes between the step of the weapon and the events.
  new FieldReader(new Map(), () => undefined).read(copy!, new FieldWriter(() => undefined).write(own!));
  // Read before the next step, so the shot is not visible yet. The next step shows it for one
  // frame, which leaves events a full frame to see it whatever the moment at which it arrived.
  const seen = [copy!.hasJustFired()];
  for (let frame = 0; frame < 3; frame++) {
    play(1 / 60);
    seen.push(copy!.hasJustFired());
  }
  expect(seen).toEqual([false, true, false, false]);
});

test('another player is seen to switch weapons, and to reload', async () => {
  const view = { name: 'FirstPersonController', type: 'FirstPerson::FirstPersonController', content: {} };
  const weapons = [1, 2].map((slot) => weapon({ ...steady, slot }, `Weapon${slot}`));
  const { play, shoot, get, behaviorOf } = await playShooter(weapons, [
    person('Other', 500, 300, view, ...weapons),
  ]);
  get('Other').isSteeredElsewhere = true;
  const [own, copy] = ['Player', 'Other'].map((name) => behaviorOf<WeaponBehavior>(name, 'Weapon2'));
  play(0.1);
  // The weapon in slot 1 is in hand at first, so the copy only passes if it follows this switch.
  own!.equip();
  play(1);
  shoot(0.5);
  own!.reload();
  const [writer, reader] = [new FieldWriter(() => undefined), new FieldReader(new Map(), () => undefined)];
  const told = new InstanceChanges().pick(
    own!.owner,
    writer,
    { isWhole: true, hasBehaviors: true },
    () => true,
  );
  // Passing the state through text leaves only plain data, as sending it would, and keeps the two
  // players from sharing objects.
  readInstance(copy!.owner, JSON.parse(JSON.stringify(told)), writer, reader);
  reader.finish();
  // Short enough for the reload to be still under way when both weapons are compared.
  play(0.1);
  expect([copy!.isEquipped(), copy!.isReloading(), copy!.getAmmo()]).toEqual([true, true, own!.getAmmo()]);
});
