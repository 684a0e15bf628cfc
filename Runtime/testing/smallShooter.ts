/*
 * Builds a complete project with a walled yard, an armed player and two robots made of separate
 * boxes. The list `objects` describes each kind of box once, and `place`, `wall` and `robot` turn
 * positions into instances, with `place` reading sizes back from that list. The events write
 * kills, damage and the enemies' states into scene variables, where they can be read from outside.
 * Weapons, groups and behaviors are tied together by name.
 */
import type { Project } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { drawing } from '@core/testing/drawing';
import { action, always, condition, when } from '@core/testing/writeEvents';
import { vn } from './loadExtensions';

/**
 * Each key becomes an image resource of that name, and `box` accepts no other images.
 */
const colors = {
  floor: '#7d8489',
  wall: '#b9ad98',
  wood: '#c08c4c',
  steel: '#4a525c',
  armor: '#b5413a',
  white: '#eeeeee',
};
type Triple = [number, number, number];

/**
 * `content` is spread last, so a caller can replace the `object3D` entry too.
 */
const behavior = (name: string, type: string, content = {}) => ({
  name,
  type,
  content: { object3D: 'Object3D', ...content },
});
const physics = (content = {}) => behavior('Physics3D', 'Physics3D::Physics3DBehavior', content);
const fixed = physics({ bodyType: 'Static' });
const health = (content = {}) => behavior('Shootable', 'Weapons::Shootable', content);
/**
 * Refers to the behavior from `health` by its name, so an enemy needs both on the same object.
 */
const enemy = (content = {}) => behavior('Enemy', 'EnemyAI::Enemy', { shootable: 'Shootable', ...content });
/**
 * Nothing here names the enemy that a part belongs to. `robot` puts the parts around their body.
 */
const part = (role: string) => behavior('Part', 'EnemyAI::EnemyPart', { role });

function box(
  name: string,
  [width, height, depth]: Triple,
  image: keyof typeof colors,
  ...behaviors: JsonRecord[]
) {
  // Floor and wall repeat their image, since they are far larger than its 128 pixels. The others
  // stretch it over each face.
  const faces = ['front', 'back', 'left', 'right', 'top', 'bottom'].flatMap((face) => [
    [`${face}FaceResourceName`, image],
    [`${face}FaceVisible`, true],
    [`${face}FaceResourceRepeat`, image === 'floor' || image === 'wall'],
  ]);
  const content = {
    width,
    height,
    depth,
    materialType: 'StandardWithoutMetalness',
    ...Object.fromEntries(faces),
  };
  return { name, type: 'Scene3D::Cube3DObject', content, behaviors };
}

/**
 * "Gun" is two things here: the weapon behavior of the soldier, and a box of its own with the role
 * "Weapon". The brute has no weapon behavior.
 */
const objects = [
  box('Floor', [3000, 2400, 50], 'floor', fixed),
  box('Wall', [50, 50, 300], 'wall', fixed),
  box(
    'Crate',
    [80, 80, 80],
    'wood',
    physics(),
    behavior('Surface', 'FirstPerson::Surface', { surface: 'Wood' }),
  ),
  box('Point', [20, 20, 20], 'white'),
  box(
    'Player',
    [60, 60, 180],
    'white',
    physics(),
    behavior('Legs', 'Physics3D::PhysicsCharacter3D', { physics3D: 'Physics3D' }),
    behavior('FirstPerson', 'FirstPerson::FirstPersonController'),
    behavior('Rifle', 'Weapons::Weapon', { viewmodelObjects: 'RifleParts', magazinePart: 'Magazine' }),
    behavior('Launcher', 'Weapons::Weapon', {
      slot: 2,
      weaponType: 'Projectile',
      fireMode: 'SemiAutomatic',
      viewmodelObjects: 'Tube',
    }),
    health({ maxHealth: 500 }),
  ),
  box('Stock', [22, 4, 6], 'steel'),
  box('Barrel', [16, 2, 2], 'steel'),
  box('Magazine', [4, 3, 9], 'wood'),
  box('Tube', [36, 8, 8], 'armor'),
  box(
    'Soldier',
    [34, 50, 65],
    'armor',
    health(),
    enemy({ patrolRoute: 'Point' }),
    behavior('Gun', 'Weapons::Weapon', { damage: 4, fireRate: 6 }),
  ),
  box('Brute', [34, 50, 65], 'wood', health(), enemy({ wanderRadius: 0, deathStyle: 'BreakApart' })),
  box('Head', [30, 30, 30], 'steel', part('Head')),
  box('Visor', [6, 24, 8], 'white', part('Eye')),
  box('Leg', [18, 18, 80], 'steel', part('Leg')),
  box('Arm', [14, 14, 62], 'steel', part('Arm')),
  box('Gun', [60, 9, 11], 'steel', part('Weapon')),
];

/** By the middle of its bottom. */
function place(name: string, x: number, y: number, z = 0) {
  // The name has to be in `objects`, or this throws. The player is 60 wide, so at 0, 0 its corner
  // goes to -30, -30.
  const { width, height } = objects.find((object) => object.name === name)!.content;
  return { name, x: x - width / 2, y: y - height / 2, z };
}
/**
 * Takes the corner, unlike `place`. `height` runs along Y, and how far the wall rises stays at the
 * object's 300.
 */
const wall = (x: number, y: number, width: number, height: number) => ({
  name: 'Wall',
  x,
  y,
  customSize: true,
  width,
  height,
});
/**
 * Faces along X. The legs are 80 tall, so the body starts at 80 and ends at 145, and the head
 * follows at 148. Arms at 33 to each side begin at 33 - 7 = 26, just clear of the body's 25. The
 * visor is centered on the front of the head, 15 ahead, and sticks out by 3.
 */
const robot = (name: string, x: number, y: number) => [
  place(name, x, y, 80),
  place('Head', x, y, 148),
  place('Visor', x + 15, y, 162),
  ...[-1, 1].flatMap((side) => [place('Leg', x, y + 14 * side), place('Arm', x, y + 33 * side, 82)]),
];

/** A yard with a wall across it. Behind the wall a soldier patrols, and a brute stands guard. */
export function makeSmallShooter(): Project {
  // Text values need quotes of their own inside the string, as in '"Gun"', because they are
  // expressions. `ShotDamage` adds up over all hits, while `States` is written anew in each frame,
  // the soldier's first.
  const events = [
    when(
      [condition('Weapons::ObjectKilled', 'Enemies', '')],
      [action('SetNumberVariable', 'Kills', '+', '1')],
    ),
    when(
      [condition('Weapons::ObjectHit', 'Player', '"Gun"')],
      [action('SetNumberVariable', 'ShotDamage', '+', 'Weapons::HitDamage()')],
    ),
    when(
      [condition('KeyFromTextPressed', '"M"')],
      [action('EnemyAI::ShowStates', 'yes'), action('EnemyAI::ShowNavigation', 'yes')],
    ),
    always(action('SetStringVariable', 'States', '=', 'Soldier.Enemy::State() + " " + Brute.Enemy::State()')),
  ];
  // Both take Z as up, like the boxes, whose `z` is their height above the floor.
  const lights = [
    {
      name: 'Sky',
      effectType: 'Scene3D::HemisphereLight',
      doubleParameters: { intensity: 0.7, elevation: 90 },
      stringParameters: { skyColor: '255;255;255', groundColor: '110;110;120', top: 'Z+' },
    },
    {
      name: 'Sun',
      effectType: 'Scene3D::DirectionalLight',
      doubleParameters: { intensity: 0.6, elevation: 50, rotation: 150 },
      stringParameters: { color: '255;245;225', top: 'Z+' },
    },
  ];
  // The group "Enemies" lets one event count the kills of both robots, and "RifleParts" is what
  // the player's rifle names as its view model. The launcher names the single object "Tube"
  // instead.
  const project = vn.ProjectHelper.createNewVNRTProject();
  // The floor reaches from -600 to 2400 in X and from -1200 to 1200 in Y, and the outer walls
  // stand just inside these edges. The wall across, at x 500, ends at -1200 + 1550 = 350, which
  // leaves a gap of 800 up to the outer wall at 1150. It stands between the player at 0 and the
  // robots at 800. The rifle's parts are placed to touch: the stock ends at x 11, where the barrel
  // begins at 19 - 8, and the magazine's top meets the stock's bottom at z 50.
  project.load({
    properties: { windowWidth: 800, windowHeight: 600 },
    resources: {
      resources: Object.entries(colors).map(([name, color]) => ({
        kind: 'image',
        name,
        file: drawing(
          128,
          128,
          `<rect width="128" height="128" fill="${color}" stroke="#0003" stroke-width="6"/>`,
        ),
      })),
    },
    objects,
    objectsGroups: [
      { name: 'Enemies', objects: ['Soldier', 'Brute'] },
      { name: 'RifleParts', objects: ['Stock', 'Barrel', 'Magazine'] },
    ],
    layouts: [
      {
        name: 'Yard',
        ...{ r: 150, v: 200, b: 250 },
        layers: [{ name: '', effects: lights }],
        variables: [
          ...['Kills', 'ShotDamage'].map((name) => ({ name, type: 'number', value: 0 })),
          { name: 'States', type: 'string', value: '' },
        ],
        instances: [
          { name: 'Floor', x: -600, y: -1200, z: -50 },
          ...[-1200, 1150].map((y) => wall(-600, y, 3000, 50)),
          ...[-600, 2350].map((x) => wall(x, -1200, 50, 2400)),
          wall(500, -1200, 50, 1550),
          ...[0, 80].map((z) => place('Crate', 380, -250, z)),
          place('Player', 0, 0),
          ...[
            place('Stock', 0, -900, 50),
            place('Barrel', 19, -900, 53),
            place('Magazine', 3, -900, 41),
            place('Tube', 0, -800, 50),
          ],
          ...[place('Point', 900, -500), place('Point', 1200, -500), place('Point', 1200, -100)],
          ...robot('Soldier', 800, -500),
          place('Gun', 835, -470, 112),
          ...robot('Brute', 800, 0),
        ],
        events,
      },
    ],
  });
  return project;
}
