import { findUsedResources } from '@core/export/usedResources';
import { Object3D } from 'three';
import { describe, expect, test, vi } from 'vitest';
import { vn } from '../../testing/loadExtensions';
import { near } from '../../testing/near';
import { block, body, type Cube, character, cube, ground, playCubes } from '../../testing/playCubes';
import { scene3d } from '../3D/Scene3DTools';
import { createSave } from '../SaveState/internal/createSave';
import { restoreSave } from '../SaveState/internal/restoreSave';
import type { FirstPersonController } from './firstpersonbehavior';
import './firstpersonbehavior';

const keyCodes = { KeyW: 87, KeyD: 68, KeyC: 67, Space: 32, ShiftLeft: 16 };

async function playPlayer(content = {}, { fps = 60, hasPhysics = true, others = [] as Cube[] } = {}) {
  const controller = { name: 'FirstPerson', type: 'FirstPerson::FirstPersonController', content };
  const player = cube(
    'Player',
    [60, 60, 180],
    [-30, -30, 0],
    controller,
    ...(hasPhysics ? [body(), character()] : []),
  );
  const played = await playCubes([ground, player, ...others], { fps });
  played.play(0.1);
  const { input } = played.game;
  const hold = (seconds: number, keys: (keyof typeof keyCodes)[], watch = () => {}) => {
    for (const key of keys) input.onKeyPressed(keyCodes[key], key);
    played.play(seconds, watch);
    input.releaseAll();
  };
  const object = played.get('Player');
  return {
    ...played,
    hold,
    object,
    layer: object.getRuntimeLayer(),
    player: played.behaviorOf<FirstPersonController>('Player', 'FirstPerson'),
  };
}

describe.each([30, 60, 144].flatMap((fps) => [true, false].map((hasPhysics) => ({ fps, hasPhysics }))))(
  'at $fps frames per second, with physics: $hasPhysics',
  (options) => {
    test('it walks, sprints, crouches and stops', async () => {
      const { object, player, layer, hold } = await playPlayer({}, options);
      player.rotateView(90, 0);
      hold(1, ['KeyW']);
      expect([object.getCenterYInScene(), player.usesPhysics()]).toEqual([near(426, 3), options.hasPhysics]);
      hold(1, ['KeyW', 'KeyD', 'ShiftLeft']);
      expect([player.getSpeed(), layer.camera3D.fieldOfView]).toEqual([near(680, 1), near(76, 0.1)]);
      hold(1, ['KeyW', 'KeyC']);
      expect([player.getSpeed(), player.getCurrentEyeHeight()]).toEqual([near(220, 1), near(99, 0.1)]);
      hold(1, []);
      expect([player.isMoving(), layer.getCameraZ()]).toEqual([false, near(158.4, 1)]);
    });
    test('it jumps once, and the view dips when it lands', async () => {
      const { object, player, hold } = await playPlayer({}, options);
      const seen = { top: 0, jumps: 0, landings: 0, eye: 999 };
      hold(2, ['Space'], () => {
        seen.top = Math.max(seen.top, object.getZ());
        seen.eye = Math.min(seen.eye, player.getEyeZ());
        seen.jumps += Number(player.hasJustJumped());
        seen.landings += Number(player.hasJustLanded());
      });
      expect(seen).toEqual({ top: near(110, 2), jumps: 1, landings: 1, eye: near(147.5, 2) });
    });
    test('it climbs a step smoothly, and hears what it is made of', async () => {
      const step = block('Step', [3000, 900, 34], [200, -400, 0]);
      step.behaviors.push({ name: 'Surface', type: 'FirstPerson::Surface', content: { surface: 'Metal' } });
      const { game, object, player, hold } = await playPlayer(
        { footstepDefault: 'thud', footstepMetal: 'tin_2.mp3', headBob: 0 },
        { ...options, others: [step] },
      );
      game.resources.setResources(
        ['tin_10.mp3', 'tin_2.mp3', 'tin_1.mp3', 'tint_3.mp3'].map((name) => ({
          kind: 'audio',
          name,
          file: name,
        })),
      );
      const playSound = vi.spyOn(game.sounds, 'playSound').mockImplementation(() => {});
      let [eye, jolt] = [player.getEyeZ(), 0];
      hold(1.5, ['KeyW'], () => {
        jolt = Math.max(jolt, player.getEyeZ() - eye);
        eye = player.getEyeZ();
      });
      expect([object.getZ(), jolt < 16, player.getLastFootstepSurface()]).toEqual([
        near(34, 1),
        true,
        'Metal',
      ]);
      expect(playSound.mock.calls.slice(0, 4).map(([name]) => name)).toEqual([
        'thud',
        'tin_2.mp3',
        'tin_1.mp3',
        'tin_10.mp3',
      ]);
    });
  },
);

test('the mouse and a finger turn the camera', async () => {
  const { game, object, player, play } = await playPlayer({
    lookWithoutLock: true,
    pitchMax: 30,
    smoothing: 0.5,
  });
  game.input.onMouseMove(0, 0, 250, -1000);
  play(0);
  expect(player.getYaw()).toEqual(near(15, 0.01));
  play(1);
  const { getCameraForwardX, getCameraForwardY, getCameraForwardZ } = scene3d.camera;
  const camera = [getCameraForwardX, getCameraForwardY, getCameraForwardZ].map((get) =>
    get(object.getScene(), ''),
  );
  expect(camera).toEqual([0.75, 0.433, 0.5].map((value) => near(value, 0.001)));
  expect(player.getForward().toArray()).toEqual(camera.map((value) => near(value, 0.001)));

  player.setInvertY(true);
  for (const [finger, x] of [100, 600].entries()) game.input.onTouchStart(finger, x, 300);
  play(0);
  for (const [finger, x] of [300, 640].entries()) game.input.onTouchMove(finger, x, 260);
  play(1);
  expect([player.getYaw(), player.getPitch()]).toEqual([near(40, 0.01), near(20, 0.01)]);

  // It leaves the screen during a pause, and comes back elsewhere.
  game.input.onTouchEnd(1);
  game.input.onFrameEnded();
  game.input.onTouchStart(1, 790, 100);
  play(1);
  expect([player.getYaw(), player.getPitch()]).toEqual([near(40, 0.01), near(20, 0.01)]);
});

test('a low roof stops it, unless it crouches, and keeps it down', async () => {
  const { object, player, hold } = await playPlayer(
    {},
    { others: [block('Roof', [400, 900, 200], [200, -400, 135])] },
  );
  hold(1, ['KeyW']);
  expect(object.x).toBeLessThan(150);
  hold(1, ['KeyW', 'KeyC']);
  hold(0.5, []);
  expect([object.x > 300, player.isCrouching()]).toEqual([true, true]);
  hold(2, ['KeyW']);
  expect([player.isCrouching(), object.getZ()]).toEqual([false, near(0, 1)]);
});

test.each([20, 60, 144])('at %d frames per second, it lands on a lift that rises', async (fps) => {
  const lift = cube('Lift', [400, 400, 50], [-200, -200, -50]);
  const { get, hold, object } = await playPlayer(
    { stepHeight: 0 },
    { fps, hasPhysics: false, others: [lift] },
  );
  const rise = () => get('Lift').setZ(get('Lift').getZ() + 400 / fps);
  hold(0.1, ['Space'], rise);
  hold(1, [], rise);
  expect(object.getZ() - get('Lift').getZ()).toEqual(near(50, 400 / fps + 1));
  const getPlace = () => [object.x - get('Lift').x, object.y - get('Lift').y];
  const place = getPlace();
  hold(2, [], () => get('Lift').setPosition(get('Lift').x + 300 / fps, get('Lift').y - 200 / fps));
  expect(getPlace()).toEqual(place.map((value) => near(value, 300 / fps + 1)));
});

test('without physics, it stands on the edge between two blocks', async () => {
  const sides = [-100, 0].map((x) => block(`Block ${x}`, [100, 200, 50], [x, -100, 0]));
  const { object, play } = await playPlayer({}, { hasPhysics: false, others: sides });
  object.setZ(50);
  play(1);
  expect([object.getCenterXInScene(), object.getZ()]).toEqual([0, 50]);
});

test('an endless ground that follows it does not carry it', async () => {
  const walk = async (isFollowed: boolean) => {
    const { get, hold, object } = await playPlayer({}, { hasPhysics: false });
    const floor = get('Ground');
    const [x, y] = [floor.x - object.x, floor.y - object.y];
    hold(2, ['KeyW'], () => isFollowed && floor.setPosition(object.x + x, object.y + y));
    return object.x;
  };
  expect(await walk(true)).toEqual(near(await walk(false), 5));
});

test('a push goes on in the air, also in a saved game', async () => {
  const { game, get, player, hold } = await playPlayer();
  player.enableMovement(false);
  player.push(0, 500, 1300);
  hold(0.3, ['KeyW']);
  await restoreSave(game, JSON.parse(JSON.stringify(createSave(game, ['default']))), ['default'], false);
  hold(2, ['KeyW']);
  expect([get('Player').getCenterXInScene(), get('Player').getCenterYInScene()]).toEqual([
    near(0, 1),
    near(525, 15),
  ]);
});

test('events see a jump once, and no movement, when they deactivate the player', async () => {
  const { hold, object, player } = await playPlayer();
  let jumps = 0;
  hold(0.2, ['KeyW', 'Space'], () => {
    jumps += Number(player.hasJustJumped());
    if (jumps > 0) object.activateBehavior('FirstPerson', false);
  });
  expect([jumps, player.isMoving()]).toEqual([1, false]);
});

test('only the own player is hidden from the camera, also once another steers it', async () => {
  const { object, play } = await playPlayer();
  const view = new Object3D();
  object.renderer = { view, update() {}, place() {}, destroy() {} } as never;
  const isSeen = () => {
    object.getScene().callExtensions('onBeforeDraw');
    const isVisible = view.visible;
    object.getScene().callExtensions('onAfterDraw');
    return isVisible;
  };
  const before = isSeen();
  object.isSteeredElsewhere = true;
  play(0);
  expect([before, isSeen()]).toEqual([false, true]);
});

type Played = Awaited<ReturnType<typeof playPlayer>>;
/** The largest value of a measure while keys are held for a second. */
const getMost =
  (keys: (keyof typeof keyCodes)[], measure: (played: Played) => number) => (played: Played) => {
    let most = 0;
    played.hold(1, keys, () => (most = Math.max(most, measure(played))));
    return most;
  };
const getEyeDrop = ({ player, object }: Played) => object.getZ() + 158.4 - player.getEyeZ();
const getShake = (played: Played) => {
  played.player.shake(1);
  return getMost([], ({ layer }) => Math.abs(layer.camera3D.rotationX - 90))(played);
};
const steerInAir = ({ hold, player }: Played) => {
  hold(0.05, ['Space']);
  hold(0.1, ['KeyW']);
  return player.getSpeed();
};
const tapCrouch = ({ hold, play, player }: Played) => {
  hold(0.1, ['KeyC']);
  play(0.5);
  return player.isCrouching();
};
const getJumpSounds = ({ game, hold }: Played) => {
  const sounds: string[] = [];
  game.sounds.playSound = (name, _isLooping, volume) => sounds.push(`${name} ${volume}`);
  hold(1, ['Space']);
  return sounds;
};
const getTilt = getMost(['KeyD'], ({ layer }) => Math.abs(layer.camera3D.rotationY));

test.each<[object, unknown, (played: Played) => unknown]>([
  [{ headBob: 2 }, near(4.4, 0.2), getMost(['KeyW'], getEyeDrop)],
  [{ headBob: 0 }, near(0, 0.01), getMost(['KeyW'], getEyeDrop)],
  [{ landingDip: 1 }, near(10.5, 1), getMost(['Space'], getEyeDrop)],
  [{ landingDip: 0 }, near(0, 0.01), getMost(['Space'], getEyeDrop)],
  [{ strafeTilt: 4 }, near(4, 0.1), getTilt],
  [{ strafeTilt: 0 }, near(0, 0.01), getTilt],
  [{ cameraShake: 1 }, near(2.3, 1.7), getShake],
  [{ cameraShake: 0 }, near(0, 0.01), getShake],
  [{ airControl: 1 }, near(400, 30), steerInAir],
  [{ airControl: 0 }, 0, steerInAir],
  [{ toggleCrouch: true }, true, tapCrouch],
  [{ toggleCrouch: false }, false, tapCrouch],
  [{ jumpSound: 'up', landSound: 'down', footstepVolume: 20 }, ['up 20', 'down 20'], getJumpSounds],
])('how it feels with %j', async (content, expected, measure) => {
  expect(measure(await playPlayer(content, { hasPhysics: false }))).toEqual(expected);
});

test('the variants of a footstep count as used, so that games include them', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const controller = {
    name: 'FirstPerson',
    type: 'FirstPerson::FirstPersonController',
    content: { footstepWood: 'step1.wav' },
  };
  project.load({
    resources: {
      resources: ['step1.wav', 'step2.wav', 'stop1.wav'].map((name) => ({ kind: 'audio', name, file: name })),
    },
    objects: [{ name: 'Player', type: 'Scene3D::Cube3DObject', behaviors: [controller] }],
  });
  expect([...findUsedResources(project).everywhere].filter(Boolean).sort()).toEqual([
    'step1.wav',
    'step2.wav',
  ]);
});
