/*
 * Builds a ready-made project with two scenes around one voxel world, described as plain data that
 * the project loads. The helpers at the top turn short calls into event records, and the event
 * lists combine them into digging, building and walking. Both scenes share the digging and
 * building events and the storage name "world", so blocks saved in one are what the other loads.
 * Walking is written out as events only for the first scene; the second gives that work to
 * behaviors on the player. Event order matters: the ground check zeroes the rise before the jump
 * sets it, or a jump would be lost.
 */
import type { Project } from '@core/library';
import type { JsonRecord } from '@core/serialization/json';
import { drawing } from '@core/testing/drawing';
import { action, always, condition, not, when } from '@core/testing/writeEvents';
import { vn } from './loadExtensions';

/**
 * The values are expressions, so a text needs its own inner quotes: '"world"' is a text, while
 * 'Player' names an object.
 */
const does = (name: string, ...values: string[]) => action(`Voxel::VoxelWorld::${name}`, 'World', ...values);
const is = (name: string, ...values: string[]) => condition(`Voxel::VoxelWorld::${name}`, 'World', ...values);
const set = (name: string, operator: string, value: string) =>
  action('SetNumberVariable', name, operator, value);
/**
 * Adds the inner quotes itself, so callers pass the bare name: key('L') gives the parameter "L" in
 * quotes.
 */
const key = (name: string) => condition('KeyFromTextPressed', `"${name}"`);
const click = (button: string) => condition('MouseButtonReleased', `"${button}"`);
/**
 * Used at the start of a scene, after the load in the same action list, so that the ground height
 * is asked for once that action has run.
 */
const setZ = (object: string, z: string) =>
  action('Scene3D::Base3DBehavior::SetZ', object, 'Object3D', '=', z);

/** A left click digs and a right click builds. Both save the world, which the next start loads. */
const buildEvents = [
  when(
    [condition('DepartScene')],
    [does('LoadFromStorage', '"world"', 'yes'), setZ('Player', 'World.GroundZ(Player.X(), Player.Y())')],
  ),
  when([click('Left')], [does('BreakAimedBlock'), does('SaveToStorage', '"world"')]),
  when([click('Right')], [does('PlaceAimedBlock', 'Material', 'Player'), does('SaveToStorage', '"world"')]),
  always(action('SetStringVariable', 'Aimed', '=', 'World.AimedBlockType()')),
];

/** W walks, Space jumps, L locks the pointer. */
const walkEvents = [
  when([key('L')], [action('Voxel::LockPointer', 'yes')]),
  when(
    [condition('Voxel::IsPointerLocked')],
    [set('Yaw', '+', 'Voxel::MouseMovementX() / 8'), set('Pitch', '-', 'Voxel::MouseMovementY() / 8')],
  ),
  always(set('Speed', '=', '0')),
  when([key('W')], [set('Speed', '=', '280 * TimeDelta()')]),
  when([is('IsOnGround', 'Player')], [set('Rise', '=', '0')]),
  when([is('IsOnGround', 'Player'), key('Space')], [set('Rise', '=', '560')]),
  when([is('IsTouchingCeiling', 'Player')], [set('Rise', '=', 'Min(0, Rise)')]),
  when(
    [not(is('IsOnGround', 'Player'))],
    [
      set('Rise', '-', '1800 * TimeDelta()'),
      action('SetNumberObjectVariable', 'Player', 'AirTime', '+', 'TimeDelta()'),
    ],
  ),
  when(
    [is('IsReady')],
    [
      does(
        'MoveWithCollisions',
        'Player',
        'XFromAngleAndDistance(Yaw, Speed)',
        'YFromAngleAndDistance(Yaw, Speed)',
        'Rise * TimeDelta()',
        '1',
      ),
    ],
  ),
  always(
    action('CameraX', '=', 'Player.X() + 20', '', ''),
    action('CameraY', '=', 'Player.Y() + 20', '', ''),
    action('Scene3D::SetCameraZ', '=', 'Player.Object3D::Z() + 104', '', ''),
    action(
      'Scene3D::TurnCameraTowardPosition',
      'Player.X() + 20 + XFromAngleAndDistance(Yaw, 100)',
      'Player.Y() + 20 + YFromAngleAndDistance(Yaw, 100)',
      'Player.Object3D::Z() + 104 + 100 * Tan(ToRad(Pitch))',
      '',
      '',
      '',
    ),
  ),
];

/**
 * Extra content is spread last, so it adds to the link to 'Object3D' or replaces it. The legs, for
 * example, end up with both object3D and physics3D.
 */
const behavior = (name: string, type: string, content = {}) => ({
  name,
  type,
  content: { object3D: 'Object3D', ...content },
});
/**
 * This one object is in the behavior lists of both the world and the player, so a change to it
 * reaches both. Its name is what the legs refer to in their physics3D property.
 */
const physics = behavior('Physics3D', 'Physics3D::Physics3DBehavior');

/** One walks, digs and builds: in "Events" with the world's own collisions, in "Physics" as a first-person character. */
export function makeSmallVoxelGame(world: JsonRecord = { viewDistance: 2 }): Project {
  // The two scenes differ only in name, events and behaviors. Speed is a distance for one frame,
  // since its event already multiplies by the frame time: at 60 frames per second, 280 / 60 is
  // about 4.7 pixels. Rise is per second and is multiplied only when the player moves.
  const scene = (
    name: string,
    events: JsonRecord[],
    ofWorld: JsonRecord[],
    ofPlayer: JsonRecord[],
  ): JsonRecord => ({
    name,
    layers: [{ name: '', renderingType: '3d', camera3DFieldOfView: 70, camera3DFarPlaneDistance: 20000 }],
    variables: [
      ...['Yaw', 'Pitch', 'Speed', 'Rise'].map((number) => ({ name: number, type: 'number', value: 0 })),
      { name: 'Aimed', type: 'string', value: '' },
      { name: 'Material', type: 'string', value: 'brick' },
    ],
    objects: [
      { name: 'World', type: 'Voxel::VoxelWorld', content: world, behaviors: ofWorld },
      { name: 'RedWorld', type: 'Voxel::VoxelWorld', content: { atlasImage: 'red atlas' } },
      {
        name: 'Player',
        type: 'Scene3D::Cube3DObject',
        content: { width: 40, height: 40, depth: 115 },
        variables: [{ name: 'AirTime', type: 'number', value: 0 }],
        behaviors: ofPlayer,
      },
    ],
    instances: [{ name: 'World' }, { name: 'Player', x: 12, y: 12, hidden: true }],
    events,
  });
  // A world passed by the caller replaces the default content as a whole, so the view distance of
  // 2 is gone unless the caller repeats it.
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    properties: { windowWidth: 800, windowHeight: 600 },
    resources: {
      resources: [
        {
          kind: 'image',
          name: 'red atlas',
          file: drawing(64, 24, '<rect width="64" height="24" fill="red"/>'),
        },
      ],
    },
    layouts: [
      scene('Events', [...buildEvents, ...walkEvents], [], []),
      scene(
        'Physics',
        buildEvents,
        [physics],
        [
          physics,
          behavior('Legs', 'Physics3D::PhysicsCharacter3D', { physics3D: 'Physics3D' }),
          behavior('FirstPerson', 'FirstPerson::FirstPersonController'),
        ],
      ),
    ],
  });
  return project;
}
