import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { RuntimeBehavior } from '../behaviors/RuntimeBehavior';
import { evtTools } from '../engine';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { registerBehavior, registerExtensionCallbacks, registerSceneCode } from '../registry';
import { forgetReportedErrors } from '../reportError';
import { LostFileError } from '../resources/loadFile';
import { box, playScene } from '../testing/playScene';
import { WaitTask } from './AsyncTask';
import { EventsFunctionContext } from './EventsFunctionContext';
import { OnceTriggers } from './OnceTriggers';
import { Timers } from './Timer';

let said: string[];
beforeEach(() => {
  forgetReportedErrors();
  said = [];
  vi.spyOn(console, 'error').mockImplementation((message) => said.push(message));
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

test('scenes are opened over others, which wait, and replaced', async () => {
  const log: string[] = [];
  const note = (name: string, act?: (frame: number) => void) =>
    registerSceneCode(name, (scene) => () => {
      log.push(`${name} ${scene.getFrameNumber()}${scene.hasJustResumed() ? ' again' : ''}`);
      act?.(scene.getFrameNumber());
    });
  const { game, run } = await playScene([], [], {
    data: { layouts: [{ name: 'Menu' }, { name: 'End' }] },
    code: (scene) => () => {
      log.push(`Scene ${scene.getFrameNumber()}${scene.hasJustResumed() ? ' again' : ''}`);
      if (scene.getFrameNumber() === 1) evtTools.scene.pushScene(scene, 'Menu');
      if (scene.getFrameNumber() === 2) evtTools.scene.replaceScene(scene, 'End', true);
    },
  });
  note('Menu');
  note('End');
  run(2);
  const menu = game.getSceneStack().getCurrentScene()!;
  evtTools.scene.popScene(menu);
  run(1);
  run(3);
  expect(log).toEqual(['Scene 1', 'Menu 1', 'Menu 2', 'Scene 2 again', 'End 1', 'End 2']);
  evtTools.scene.popScene(game.getSceneStack().getCurrentScene()!);
  evtTools.scene.replaceScene(game.getSceneStack().getCurrentScene()!, 'Nowhere', false);
  run(1);
  expect(game.getSceneStack().getCurrentScene()?.getName()).toBe('End');
  expect(said.join()).toContain('There is no scene "Nowhere"');
});

test('what the player lets go of while a scene is paused counts as released once it is resumed', async () => {
  const ended: unknown[] = [];
  const { game, run } = await playScene([], [], {
    data: { layouts: [{ name: 'Menu' }] },
    code: (scene) => () => {
      const { getLastEndedTouchId, getTouchX, popEndedTouch, hasTouchEnded } = evtTools.input;
      const { wasKeyReleased, wasMouseButtonReleased } = evtTools.input;
      if (wasKeyReleased(scene, 'Right')) ended.push([scene.getFrameNumber(), 'key']);
      if (wasMouseButtonReleased(scene, 'Middle')) ended.push([scene.getFrameNumber(), 'button']);
      while (popEndedTouch(scene)) {
        const touch = getLastEndedTouchId(scene);
        ended.push([scene.getFrameNumber(), touch, getTouchX(scene, touch, ''), hasTouchEnded(scene, touch)]);
      }
      if (scene.getFrameNumber() === 1) evtTools.scene.pushScene(scene, 'Menu');
    },
  });
  registerSceneCode('Menu', (menu) => () => {
    if (menu.getFrameNumber() === 2) evtTools.scene.popScene(menu);
  });
  game.input.onTouchStart(0, 50, 20);
  game.input.onTouchStart(1, 80, 20);
  game.input.onTouchStart(2, 110, 20);
  game.input.onKeyPressed(39, 'ArrowRight');
  game.input.onMouseButtonPressed(1);
  run(1);
  game.input.onKeyReleased(39, 'ArrowRight');
  game.input.onMouseButtonReleased(1);
  game.input.onTouchEnd(0);
  // This thumb is back on its joystick in time.
  game.input.onTouchEnd(2);
  game.input.onTouchStart(2, 110, 20);
  run(5);
  game.input.onTouchEnd(1);
  run(2);
  expect(ended).toEqual([
    [2, 'key'],
    [2, 'button'],
    [2, 2, 50, true],
    [5, 3, 80, true],
  ]);
});

test('extensions set the game up before the events of the first objects', async () => {
  const log: string[] = [];
  class Witness extends RuntimeBehavior {
    override onCreated() {
      log.push('object');
    }
  }
  registerBehavior('Test::Witness', Witness);
  registerExtensionCallbacks('Test', {
    onFirstSceneLoaded: () => log.push('game'),
    onSceneLoaded: () => log.push('scene'),
  });
  await playScene([box('Coin', 10, 10, { name: 'Witness', type: 'Test::Witness' })], [{ name: 'Coin' }]);
  expect(log).toEqual(['game', 'object', 'scene']);
});

test('"trigger once" is true when its conditions become true again', async () => {
  const triggered: number[] = [];
  const { run } = await playScene([], [], {
    code: (scene) => () => {
      const frame = scene.getFrameNumber();
      if (frame !== 4 && scene.triggerOnce(1)) triggered.push(frame);
    },
  });
  run(6);
  expect(triggered).toEqual([1, 5]);
  const triggers = new OnceTriggers();
  const loaded = [500, 501, 20].map((frame) => triggers.trigger(1, frame));
  expect(loaded, 'after a load of an earlier frame').toEqual([true, false, true]);
});

test('events that waited go on with the instances that still live', async () => {
  const { scene, run } = await playScene([box('Coin', 10, 10)], [{ name: 'Coin' }, { name: 'Coin' }], {
    code: (scene) => {
      const then = scene.registerContinuation('1', ({ Coin }) => {
        for (const coin of Coin!) coin.setX(100);
        scene.getVariables().get('Continued').setNumber(Coin!.length);
      });
      return () => {
        if (scene.hasJustBegun()) then(evtTools.time.wait(0.1), { Coin: scene.getObjects('Coin') });
        if (scene.getFrameNumber() === 3) scene.getObjects('Coin')[0]?.deleteFromScene();
      };
    },
  });
  run(5);
  expect(scene.getVariables().has('Continued')).toBe(false);
  run(3);
  expect(scene.getVariables().get('Continued').getAsNumber()).toBe(1);
  expect(scene.getObjects('Coin').map((coin) => coin.getX())).toEqual([100]);
});

test('deleted instances leave their list at once, one by one or many together', async () => {
  const left: number[] = [];
  registerBehavior(
    'Test::Counting',
    class extends RuntimeBehavior {
      override onDestroy(): void {
        left.push(this.getScene().getObjects('Coin').length);
      }
    },
  );
  const coin = box('Coin', 10, 10, { name: 'Count', type: 'Test::Counting' });
  const { scene } = await playScene(
    [coin, box('Rock', 10, 10)],
    ['Coin', 'Rock'].flatMap((name) => [0, 1, 2, 3].map((x) => ({ name, x }))),
  );
  for (const name of ['Coin', 'Rock'])
    for (const object of scene.getObjects(name)) if (object.getX() % 2 === 0) object.deleteFromScene();
  expect(left).toEqual([3, 2]);
  scene.createObject('Rock', { x: 4 });
  const places = (name: string) => scene.getObjects(name).map((object) => object.getX());
  expect([places('Coin'), places('Rock')]).toEqual([
    [1, 3],
    [1, 3, 4],
  ]);
});

test('a behavior that fails when its object is deleted keeps neither the others nor the next scene from going on', async () => {
  const ended: string[] = [];
  registerBehavior(
    'Test::Ending',
    class extends RuntimeBehavior {
      override onDestroy(): void {
        ended.push(`${this.owner.name} ${this.name}`);
        if (this.name === 'Bad') throw new Error('I am broken');
      }
    },
  );
  const [bad, good] = ['Bad', 'Good'].map((name) => ({ name, type: 'Test::Ending' }));
  const { game, scene, run } = await playScene(
    [box('Coin', 10, 10, bad!, good!), box('Rock', 10, 10, good!)],
    [{ name: 'Coin' }, { name: 'Rock' }],
    { data: { layouts: [{ name: 'End' }] } },
  );
  registerSceneCode('End', () => () => {});
  evtTools.scene.replaceScene(scene, 'End', true);
  run(1);
  expect(game.getSceneStack().getCurrentScene()?.getName()).toBe('End');
  expect(ended).toEqual(['Coin Bad', 'Coin Good', 'Rock Good']);
  expect(said).toEqual(['"Coin" failed when it was deleted: I am broken']);
});

test('a behavior that fails leaves the other objects and the events running', async () => {
  registerBehavior(
    'Test::Faulty',
    class extends RuntimeBehavior {
      override doStepPreEvents(): void {
        this.getScene().runAtEndOfStep(() => {
          throw new Error('I am late');
        });
        throw new Error('I am broken');
      }
    },
  );
  const faulty = box('Faulty', 10, 10, { name: 'Bad', type: 'Test::Faulty' });
  const { scene, run } = await playScene(
    [faulty, box('Good', 10, 10)],
    [{ name: 'Faulty' }, { name: 'Good' }],
    {
      code: (scene) => () => {
        for (const good of scene.getObjects('Good')) good.addForce(60, 0, 1);
      },
    },
  );
  run(3);
  expect(scene.getObjects('Good')[0]?.getX()).toBeGreaterThan(1);
  expect(said).toEqual(['"Faulty" failed: I am broken', 'The end of a frame of "Scene" failed: I am late']);
});

test.each([30, 60, 144])(
  'timers that start again at their limit keep its pace at %d frames a second',
  (speed) => {
    const timers = new Timers();
    const rounds = { reached: 0, passed: 0 };
    const count = (name: keyof typeof rounds, isOver: boolean) => {
      if (!isOver) return;
      timers.start(name);
      rounds[name]++;
    };
    for (const name of Object.keys(rounds)) timers.start(name);
    for (let frame = 0; frame <= 10 * speed; frame++) {
      timers.update(1000 / speed);
      count('reached', timers.getTime('reached', 0.05) >= 0);
      count('passed', timers.getTime('passed', 0.1) > 0);
    }
    expect(rounds).toEqual({ reached: 200, passed: 100 });
  },
);

test('a wait of 0.2 seconds is over after 12 frames of a 60th, whatever the last digits of their sum are', () => {
  const wait = new WaitTask(0.2);
  const frames = Array.from({ length: 12 }, () => wait.update(1000 / 60));
  expect(frames.indexOf(true)).toBe(11);
});

test.each([1e300, Number.POSITIVE_INFINITY, Number.NaN])(
  'a scene goes on after a time scale of %d',
  async (scale) => {
    const emitter = { name: 'Fire', type: 'ParticleSystem::ParticleEmitter', content: { flow: 1000 } };
    const walker = { name: 'Run', type: 'PlatformBehavior::PlatformerObjectBehavior' };
    const objects = [box('Hero', 10, 10, walker), emitter];
    const { scene, run } = await playScene(objects, [{ name: 'Hero' }, { name: 'Fire' }]);
    scene.getTimers().start('Round');
    scene.getTimeManager().setTimeScale(scale);
    scene.getLayer('').setTimeScale(scale);
    run(2);
    scene.getTimeManager().setTimeScale(1);
    scene.getTimers().start('Round');
    run(60);
    expect(scene.getTimers().getTime('Round')).toBeCloseTo(1);
    expect(scene.getTimeManager().getTimeFromStart()).toBeLessThan(60_000);
  },
);

test('a game forgets what it has deleted, also while nothing of it is drawn', async () => {
  const { scene, run } = await playScene([box('Shot', 10, 10)], [{ name: 'Shot' }]);
  const shot = scene.getObjects('Shot')[0]!;
  shot.deleteFromScene();
  run(1);
  const look = vi.spyOn(shot, 'wasDeleted');
  run(1);
  expect(look).not.toHaveBeenCalled();
});

test('time passes while a game is hidden, if no frame rate is its minimum', async () => {
  const { game, scene } = await playScene([], [], { data: { properties: { minFPS: 0 } } });
  scene.getTimers().start('Harvest');
  game.step(60_000);
  expect([scene.getTimers().getTime('Harvest'), scene.getLayer('').getElapsedTime()]).toEqual([60, 60_000]);
});

test('a force that fades goes on after the time stood still, and an instant one does not', async () => {
  const { scene, run } = await playScene([box('Ball', 10, 10)], [{ name: 'Ball' }]);
  const ball = scene.getObjects('Ball')[0]!;
  ball.addForce(600, 0, 0.5);
  ball.addForce(0, 600, 0);
  scene.getLayer('').setTimeScale(0);
  run(30);
  scene.getLayer('').setTimeScale(1);
  run(2);
  expect([ball.getX(), ball.getY()]).toEqual([15, 0]);
});

test('an object that fails to be drawn leaves the others drawn, in this frame and the next', async () => {
  const { scene } = await playScene([box('Ball', 10, 10)], [{ name: 'Ball' }, { name: 'Ball' }]);
  const [faulty, good] = scene.getObjects('Ball') as [RuntimeObject, RuntimeObject];
  scene.render();
  const drawn: number[] = [];
  const makeRenderer = (place: () => void) => ({ place, update: place, destroy() {} });
  faulty.renderer = makeRenderer(() => {
    throw new Error('I am broken');
  });
  good.renderer = makeRenderer(() => {
    drawn.push(good.getX());
    // As a text does when it is measured: that waits for the next frame.
    if (good.getX() === 1) good.setX(2);
  });
  for (const object of [faulty, good]) object.setX(1);
  for (let frame = 0; frame < 3; frame++) scene.render();
  expect(drawn).toEqual([1, 2]);
  for (const object of [faulty, good]) object.setX(3);
  scene.render();
  expect(drawn).toEqual([1, 2, 3]);
  expect(said).toEqual([`"Ball" can't be drawn: I am broken`]);
});

test('a camera at a given height sees what its lens and the screen let it see', async () => {
  const layers = [{ name: '', defaultCameraBehavior: 'top-left-anchored-if-never-moved' }];
  const { game, scene } = await playScene([], [], { scene: { layers } });
  const layer = scene.getLayer('');
  const getCorners = () =>
    [layer.toLayer(0, 0), layer.toLayer(800, 600)].map(({ x, y }) => [x, y].map(Math.round));
  layer.setCameraZ(600);
  layer.camera3D.fieldOfView = 90;
  expect(getCorners()).toEqual([
    [-400, -300],
    [1200, 900],
  ]);
  game.setResolution(1600, 1200);
  expect(getCorners()).toEqual([
    [-400, -300],
    [400, 300],
  ]);
  layer.setCameraZ(-1);
  expect(layer.getCameraZoom()).toBeCloseTo(1);
});

test.each([0, 300])('objects are near by their centers, with %i others far away', async (count) => {
  const feet = [
    { x: 0, y: 28 },
    { x: 32, y: 28 },
    { x: 32, y: 32 },
    { x: 0, y: 32 },
  ];
  const sprite = { image: 'hero', hasCustomCollisionMask: true, customCollisionMask: [feet] };
  const hero = { name: 'Hero', type: 'Sprite', animations: [{ directions: [{ sprites: [sprite] }] }] };
  const others = Array.from({ length: count }, () => ({ name: 'Bat', x: 1000 }));
  const { scene } = await playScene(
    [hero, box('Bat', 10, 10)],
    [{ name: 'Hero' }, { name: 'Bat', x: 11, y: -39 }, ...others],
  );
  const countNear = (distance: number) => {
    const bats = new Map([['Bat', scene.getObjects('Bat')]]);
    evtTools.objects.areNear(new Map([['Hero', scene.getObjects('Hero')]]), bats, distance, false);
    return evtTools.objects.countPicked(bats);
  };
  expect([countNear(49), countNear(50)]).toEqual([0, 1]);
});

test('a game that restarts while a scene loads starts with its first scene, once', async () => {
  const { game } = await playScene([], [], { data: { layouts: [{ name: 'Other' }] } });
  const stack = game.getSceneStack();
  let finish = () => {};
  vi.spyOn(game.resources, 'isSceneLoaded').mockReturnValueOnce(false);
  vi.spyOn(game, 'loadScene').mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  stack.replace('Other', true);
  await Promise.all([game.restart(), game.restart()]);
  finish();
  await new Promise((done) => setTimeout(done));
  expect(stack._stack.map((scene) => scene.getName())).toEqual(['Scene']);
});

test('a game that restarts forgets what events and players have set for all of it', async () => {
  const { game } = await playScene([], [], { data: { properties: { sizeOnStartupMode: 'adaptWidth' } } });
  game.onWindowResized({ width: 1200, height: 600 }, true);
  const read = () => [
    game.getResolutionWidth(),
    game.keepsRatio(),
    game.isCursorShown(),
    game.sounds.getGlobalVolume(),
    [game.input.getCursorX(), game.input.getCursorY(), game.input.isCursorInside()],
    game.input.getLastPressedKey(),
  ];
  const atStart = read();
  game.setResolution(320, 200);
  game.setKeepsRatio(false);
  game.showCursor(false);
  game.sounds.setGlobalVolume(10);
  game.input.onMouseMove(30, 40);
  game.input.onMouseLeave();
  game.input.onKeyPressed(32, 'Space');
  await game.restart();
  expect(read()).toEqual(atStart);
  expect(atStart[0]).toBe(1200);
});

test('the next scene waits for events that were lost on their way', async () => {
  const { game } = await playScene([], [], {
    data: { properties: { sceneResourcesPreloading: 'never' }, layouts: [{ name: 'Cave' }] },
  });
  const stack = game.getSceneStack();
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  vi.useFakeTimers();
  game.resources.loadEvents = vi.fn(async () => {}).mockRejectedValueOnce(new Error('offline'));
  stack.replace('Cave');
  await vi.advanceTimersByTimeAsync(1000);
  expect([stack.isLoading(), stack.getCurrentScene()?.getName()]).toEqual([true, 'Scene']);
  await vi.advanceTimersByTimeAsync(2000);
  expect([stack.isLoading(), stack.getCurrentScene()?.getName()]).toEqual([false, 'Cave']);
});

test('a picture that was lost holds up no restart, and gets the size of its instance when it arrives', async () => {
  const cave = {
    name: 'Cave',
    objects: [
      { name: 'Bat', type: 'Sprite', animations: [{ directions: [{ sprites: [{ image: 'bat' }] }] }] },
    ],
    instances: [{ name: 'Bat', customSize: true, width: 64, height: 64 }],
  };
  const { game } = await playScene([], [], {
    data: {
      properties: { sceneResourcesPreloading: 'never' },
      resources: { resources: [{ kind: 'image', name: 'bat', file: 'bat.png' }] },
      layouts: [cave],
    },
  });
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  let isThere = false;
  let arrive = () => {};
  const load = vi.fn(async () => {
    await new Promise<void>((resolve) => {
      arrive = resolve;
    });
    isThere = true;
  });
  game.resources.setLoader('image', { load, unload() {} });
  load.mockRejectedValueOnce(new LostFileError('offline'));
  game.resources.images = {
    getSize: () => (isThere ? { width: 256, height: 256 } : { width: 32, height: 32 }),
    isLoaded: () => isThere,
  };
  const stack = game.getSceneStack();
  stack.replace('Cave');
  await expect.poll(() => stack.getCurrentScene()?.getName()).toBe('Cave');
  stack.replace('Cave');
  expect(stack.isLoading()).toBe(false);
  const [bat] = stack.getCurrentScene()!.getObjects('Bat');
  stack.push('Scene');
  await expect.poll(() => stack.getCurrentScene()?.getName()).toBe('Scene');
  arrive();
  await expect.poll(() => isThere).toBe(true);
  expect([bat!.getWidth(), bat!.getHeight()]).toEqual([64, 64]);
});

test('pictures that were lost while a scene loaded are asked for again and again, ever less often, until they arrive', async () => {
  const { game, run } = await playScene([], [], {
    data: {
      properties: { sceneResourcesPreloading: 'never' },
      resources: { resources: [{ kind: 'image', name: 'bat', file: 'bat.png' }] },
      layouts: [{ name: 'Cave', usedResources: [{ name: 'bat' }] }],
    },
    scene: { usedResources: [] },
  });
  vi.useFakeTimers();
  const start = performance.now();
  const attempts: number[] = [];
  const load = async () => {
    attempts.push((performance.now() - start) / 1000);
    if (attempts.length < 7) throw new LostFileError('offline');
  };
  game.resources.setLoader('image', { load, unload() {} });
  game.getSceneStack().replace('Cave');
  for (let seconds = 0; seconds < 120; seconds++) {
    await vi.advanceTimersByTimeAsync(1000);
    run(1);
  }
  expect(attempts).toEqual([0, 0, 5, 10, 20, 40, 70]);
});

test('a scene that was changed while it loaded opens in its new version', async () => {
  const { game } = await playScene([], [], {
    data: { properties: { sceneResourcesPreloading: 'never' }, layouts: [{ name: 'Cave' }] },
  });
  game.getSceneStack().replace('Cave');
  game.data = { ...game.data, layouts: [{ name: 'Cave', title: 'Deep Cave' }] };
  await expect.poll(() => game.getSceneStack().getCurrentScene()?.data.title).toBe('Deep Cave');
});

test('layers and objects can have names that all records know', async () => {
  const { scene } = await playScene(
    [box('constructor', 10, 10)],
    [{ name: 'constructor', layer: 'constructor' }],
    { scene: { layers: [{ name: '' }, { name: 'constructor' }] } },
  );
  const all = scene.getObjects('constructor');
  expect(all.map(({ layer }) => scene.getLayer(layer).name)).toEqual(['constructor']);
  expect(evtTools.lists.unite({ constructor: all })).toEqual({ constructor: all });
  const context = new EventsFunctionContext('Lab', scene, () => ({ objects: {}, behaviors: {}, values: {} }));
  expect(context.getObjects('constructor')).toEqual(all);
  expect(context.createObject('constructor')?.name).toBe('constructor');
});
