import { describe, expect, test } from 'vitest';
import { CustomRuntimeObject } from '../objects/custom/CustomRuntimeObject';
import type { RuntimeObject } from '../objects/RuntimeObject';
import type { TextRuntimeObject } from '../objects/TextRuntimeObject';
import { registerBehavior, registerObject } from '../registry';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { box, playScene } from '../testing/playScene';
import { separate } from '../tools/objects';
import type { DraggableBehavior } from './DraggableBehavior';
import { RuntimeBehavior } from './RuntimeBehavior';
import type { TopDownMovementBehavior } from './TopDownMovementBehavior';

describe('top-down movement', () => {
  const makeHero = (content = {}) =>
    box('Hero', 10, 10, {
      name: 'Move',
      type: 'TopDownMovementBehavior::TopDownMovementBehavior',
      content: { maxSpeed: 100, acceleration: 1000, deceleration: 1000, ...content },
    });

  const keyCodes = { Left: 37, Up: 38, Right: 39, Down: 40 };
  test.each<[how: string, keys: (keyof typeof keyCodes)[], settings: object, speed: [x: number, y: number]]>([
    ['as its keys say', ['Right'], {}, [100, 0]],
    ['no faster across', ['Right', 'Down'], {}, [71, 71]],
    ['nowhere with keys against each other', ['Left', 'Right'], {}, [0, 0]],
    [
      'where the later key says, when it can not go across',
      ['Right', 'Down'],
      { allowDiagonals: false },
      [0, 100],
    ],
  ])('goes %s', async (_, keys, settings, speed) => {
    const { game, scene, run } = await playScene([makeHero(settings)], [{ name: 'Hero' }]);
    for (const key of keys) {
      game.input.onKeyPressed(keyCodes[key], `Arrow${key}`);
      run(30);
    }
    const hero = scene.getObjects('Hero')[0]!;
    const [x, y] = [hero.getX(), hero.getY()];
    run(60);
    expect([Math.round(hero.getX() - x), Math.round(hero.getY() - y)]).toEqual(speed);
    game.input.releaseAll();
    run(30);
    expect((hero.getBehavior('Move') as TopDownMovementBehavior).isMoving()).toBe(false);
  });

  test('turns away at once from a wall that pushes it out, and finds the door in it', async () => {
    const settings = { maxSpeed: 200, acceleration: 400, deceleration: 800, rotateObject: false };
    const { game, scene, run } = await playScene(
      [makeHero(settings), box('Wall', 100, 10)],
      [{ name: 'Hero' }, { name: 'Wall', y: 50 }, { name: 'Wall', x: 110, y: 50 }],
    );
    const hero = scene.getObjects('Hero')[0]!;
    const hold = (frames: number, ...keys: (keyof typeof keyCodes)[]) => {
      for (const key of keys) game.input.onKeyPressed(keyCodes[key], `Arrow${key}`);
      const [walkers, walls] = ['Hero', 'Wall'].map((name) => new Map([[name, scene.getObjects(name)]]));
      for (let frame = 0; frame < frames; frame++) {
        run(1);
        separate(walkers!, walls!);
      }
      game.input.releaseAll();
    };
    hold(120, 'Down');
    expect(hero.getY()).toBeCloseTo(40);
    hold(12, 'Up');
    expect(hero.getY()).toBeLessThan(35);
    // It is as wide as the door.
    hold(120, 'Down', 'Right');
    expect(hero.getY()).toBeGreaterThan(60);
  });

  test('goes in the nearest direction when a stick points across, but it can not go there', async () => {
    const { scene, run } = await playScene([makeHero({ allowDiagonals: false })], [{ name: 'Hero' }]);
    const hero = scene.getObjects('Hero')[0]!;
    const push = (frames: number) => {
      for (let frame = 0; frame < frames; frame++) {
        (hero.getBehavior('Move') as TopDownMovementBehavior).simulateStick(5, 1);
        run(1);
      }
    };
    push(30);
    const [x, y] = [hero.getX(), hero.getY()];
    push(60);
    expect([Math.round(hero.getX() - x), hero.getY() - y]).toEqual([100, 0]);
  });
});

describe.each([
  ['TopDownMovementBehavior::TopDownMovementBehavior', 'isMoving'],
  ['PlatformBehavior::PlatformerObjectBehavior', 'isMovingEvenALittle'],
] as const)('%s', (type, isMoving) => {
  const play = async () => {
    const ground = box('Ground', 1000, 10, { name: 'Platform', type: 'PlatformBehavior::PlatformBehavior' });
    const { scene, run } = await playScene(
      [box('Hero', 10, 10, { name: 'Move', type }), ground],
      [{ name: 'Hero' }, { name: 'Ground', x: -500, y: 10 }],
    );
    const hero = scene.getObjects('Hero')[0]!;
    const behavior = hero.getBehavior('Move') as unknown as Record<
      'simulateLeftKey' | 'simulateRightKey' | typeof isMoving,
      () => unknown
    >;
    return { hero, behavior, run };
  };
  test('stands still from when it is deactivated', async () => {
    const { hero, behavior, run } = await play();
    behavior.simulateRightKey();
    run(1);
    expect(behavior[isMoving]()).toBe(true);
    hero.activateBehavior('Move', false);
    run(1);
    expect(behavior[isMoving]()).toBe(false);
  });
  test('moves also while it turns around', async () => {
    const { behavior, run } = await play();
    const walk = (key: 'simulateLeftKey' | 'simulateRightKey') =>
      Array.from({ length: 60 }, () => {
        behavior[key]();
        run(1);
        return behavior[isMoving]();
      });
    expect([...walk('simulateRightKey'), ...walk('simulateLeftKey')]).not.toContain(false);
  });
});

test('of objects that overlap, the one in front is dragged, and follows the pointer', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const { game, scene, run } = await playScene(
    [box('Card', 50, 50, drag)],
    [
      { name: 'Card', zOrder: 2 },
      { name: 'Card', zOrder: 1, x: 10, y: 10 },
    ],
  );
  game.input.onMouseMove(20, 20);
  game.input.onMouseButtonPressed(0);
  run(1);
  game.input.onMouseMove(120, 30);
  run(1);
  game.input.onMouseButtonReleased(0);
  run(1);
  game.input.onMouseMove(500, 500);
  run(1);
  expect(scene.getObjects('Card').map((card) => [card.getX(), card.getY()])).toEqual([
    [100, 10],
    [10, 10],
  ]);
});

test('what covers or hides a custom object keeps its children from being dragged', async () => {
  registerObject('Ui::Bag', CustomRuntimeObject);
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const type = {
    name: 'Bag',
    defaultVariant: {
      area: { minX: 0, minY: 0, minZ: 0, maxX: 50, maxY: 50, maxZ: 0 },
      objects: [box('Item', 50, 50, drag)],
      layers: [{ name: '' }],
      instances: [{ name: 'Item', zOrder: 9 }],
    },
  };
  const { game, scene, run } = await playScene(
    [box('Crate', 50, 50, drag), { name: 'Bag', type: 'Ui::Bag' }],
    [
      { name: 'Crate', zOrder: 2 },
      { name: 'Bag', zOrder: 1 },
    ],
    { data: { eventsFunctionsExtensions: [{ name: 'Ui', eventsBasedObjects: [type] }] } },
  );
  const crate = scene.getObjects('Crate')[0]!;
  const bag = scene.getObjects('Bag')[0] as CustomRuntimeObject;
  const item = bag.children.getObjects('Item')[0]!;
  const findDragged = () => {
    game.input.onMouseMove(20, 20);
    game.input.onMouseButtonPressed(0);
    run(1);
    const dragged = [crate, item].filter((each) =>
      (each.getBehavior('Drag') as DraggableBehavior).isDragged(),
    );
    game.input.onMouseButtonReleased(0);
    run(1);
    return dragged.map(({ name }) => name);
  };
  expect(findDragged()).toEqual(['Crate']);
  bag.setZOrder(3);
  expect(findDragged()).toEqual(['Item']);
  bag.hide();
  expect(findDragged()).toEqual(['Crate']);
});

test('an object is dropped for one frame, also when that deactivates its behavior', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const drops: boolean[] = [];
  const { game, scene, run } = await playScene([box('Card', 50, 50, drag)], [{ name: 'Card' }], {
    code: (scene) => () => {
      const card = scene.getObjects('Card')[0]!;
      const behavior = card.getBehavior('Drag') as DraggableBehavior;
      if (behavior.wasJustDropped()) card.activateBehavior('Drag', false);
      drops.push(behavior.wasJustDropped());
    },
  });
  const card = scene.getObjects('Card')[0]!;
  game.input.onMouseMove(20, 20);
  game.input.onMouseButtonPressed(0);
  run(1);
  game.input.onMouseButtonReleased(0);
  run(2);
  expect(drops.splice(0)).toEqual([false, true, false]);

  card.activateBehavior('Drag', true);
  game.input.onMouseButtonPressed(0);
  game.input.onMouseButtonReleased(0);
  run(2);
  expect([drops, card.getX(), card.getY()], 'a short tap').toEqual([[false, true], 0, 0]);
});

test('what events keep on a track while it is dragged stays on it when it is dropped', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const { game, scene, run } = await playScene([box('Knob', 50, 50, drag)], [{ name: 'Knob' }], {
    code: (scene) => () => {
      const knob = scene.getObjects('Knob')[0]!;
      const isDragged = (knob.getBehavior('Drag') as DraggableBehavior).isDragged();
      if (isDragged) knob.setPosition(Math.min(100, knob.getX()), 0);
    },
  });
  game.input.onMouseMove(20, 20);
  game.input.onMouseButtonPressed(0);
  run(1);
  game.input.onMouseMove(300, 60);
  run(1);
  game.input.onMouseButtonReleased(0);
  run(2);
  const knob = scene.getObjects('Knob')[0]!;
  expect([knob.getX(), knob.getY()]).toEqual([100, 0]);
});

test('what the player let go of during a pause stays there, whatever they press next', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const { game, scene, run } = await playScene([box('Card', 50, 50, drag)], [{ name: 'Card' }]);
  game.input.onMouseMove(20, 20);
  game.input.onMouseButtonPressed(0);
  run(1);
  game.pause(true);
  game.input.onMouseButtonReleased(0);
  run(1);
  game.input.onMouseMove(400, 300);
  game.input.onMouseButtonPressed(0);
  run(1);
  game.pause(false);
  run(2);
  const card = scene.getObjects('Card')[0]!;
  const isDragged = (card.getBehavior('Drag') as DraggableBehavior).isDragged();
  expect([card.getX(), card.getY(), isDragged]).toEqual([0, 0, false]);
});

test('a player can let go and take the object again within one frame', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const drops: boolean[] = [];
  const getDrag = (scene: RuntimeScene) =>
    scene.getObjects('Card')[0]!.getBehavior('Drag') as DraggableBehavior;
  const { game, scene, run } = await playScene([box('Card', 50, 50, drag)], [{ name: 'Card' }], {
    code: (scene) => () => drops.push(getDrag(scene).wasJustDropped()),
  });
  const card = scene.getObjects('Card')[0]!;
  game.input.onTouchStart(0, 20, 20);
  run(1);
  game.input.onTouchMove(0, 120, 20);
  game.input.onTouchEnd(0);
  game.input.onTouchStart(0, 130, 20);
  run(1);
  expect([drops, getDrag(scene).isDragged(), card.getX()]).toEqual([[false, true], true, 100]);
  game.input.onTouchMove(0, 230, 20);
  run(1);
  expect(card.getX()).toBe(200);
});

test('what is anchored to a fixed corner stays in place when events move the camera', async () => {
  const anchor = (leftEdgeAnchor: string) => ({
    name: 'Anchor',
    type: 'AnchorBehavior::AnchorBehavior',
    content: { leftEdgeAnchor, relativeToOriginalWindowSize: true },
  });
  const { game, scene, run } = await playScene(
    [box('Lives', 10, 10, anchor('WindowLeft')), box('Score', 10, 10, anchor('WindowRight'))],
    [{ name: 'Lives' }, { name: 'Score', x: 790 }],
    { scene: { layers: [{ name: '', defaultCameraBehavior: 'top-left-anchored-if-never-moved' }] } },
  );
  const layer = scene.getLayer('');
  const getPlaces = () =>
    scene.getAllInstances().map((each) => Math.round(layer.toScreen(each.getX(), each.getY()).x));
  game.setResolution(1000, 600);
  run(1);
  for (const shift of [5, -5]) {
    layer.setCameraX(layer.getCameraX() + shift);
    run(1);
  }
  expect(getPlaces()).toEqual([0, 990]);
  game.setResolution(1200, 600);
  run(1);
  expect(getPlaces()).toEqual([0, 1190]);
});

test('a text that is anchored with one edge never wraps', async () => {
  const behaviors = [
    { name: 'Anchor', type: 'AnchorBehavior::AnchorBehavior', content: { leftEdgeAnchor: 'WindowRight' } },
  ];
  const title = { name: 'Title', type: 'TextObject::Text', content: { text: 'Hello' }, behaviors };
  const { game, scene, run } = await playScene([title], [{ name: 'Title', x: 100.3 }]);
  game.setResolution(1601, 1200);
  run(1);
  const [text] = scene.getObjects('Title') as [TextRuntimeObject];
  expect([Math.round(text.getX()), text.isWrapping()]).toEqual([501, false]);
});

test('a text that is anchored in two ways comes back to its place', async () => {
  const content = { topEdgeAnchor: 'WindowTop', bottomEdgeAnchor: 'Proportional' };
  const behaviors = [{ name: 'Anchor', type: 'AnchorBehavior::AnchorBehavior', content }];
  const look = { text: 'Hello', verticalTextAlignment: 'center' };
  const title = { name: 'Title', type: 'TextObject::Text', content: look, behaviors };
  const { game, scene, run } = await playScene([title], [{ name: 'Title', x: 100, y: 300 }]);
  for (const height of [900, 300, 600]) {
    game.setResolution(800, height);
    run(1);
  }
  expect(scene.getObjects('Title')[0]!.getY()).toBeCloseTo(300);
});

test('what is anchored at both edges has its size again after the window was too small for it', async () => {
  const content = {
    leftEdgeAnchor: 'WindowLeft',
    rightEdgeAnchor: 'WindowRight',
    topEdgeAnchor: 'WindowTop',
    bottomEdgeAnchor: 'WindowBottom',
  };
  const panel = box('Panel', 400, 300, { name: 'Anchor', type: 'AnchorBehavior::AnchorBehavior', content });
  const { game, scene, run } = await playScene([panel], [{ name: 'Panel', x: 200, y: 150 }]);
  const object = scene.getObjects('Panel')[0]!;
  const resize = (width: number, height: number) => {
    game.setResolution(width, height);
    run(2);
    return [object.getWidth(), object.getHeight()];
  };
  expect([resize(300, 200), resize(200, 250), resize(800, 600)]).toEqual([
    [0, 0],
    [0, 0],
    [400, 300],
  ]);
});

test('what goes far away from the camera is deleted, but not what has yet to come near', async () => {
  const shot = box('Shot', 10, 10, {
    name: 'End',
    type: 'DestroyOutsideBehavior::DestroyOutside',
    content: { extraBorder: 100 },
  });
  const { scene, run } = await playScene(
    [shot],
    [
      { name: 'Shot', x: 850 },
      { name: 'Shot', x: 2000 },
    ],
  );
  const getPlaces = () => scene.getObjects('Shot').map((each) => each.getX());
  run(2);
  expect(getPlaces()).toEqual([850, 2000]);
  scene.getObjects('Shot')[0]!.setX(905);
  run(2);
  expect(getPlaces()).toEqual([2000]);
  scene.getLayer('').setCameraX(2000);
  run(2);
  expect(getPlaces()).toEqual([2000]);
  scene.getLayer('').setCameraX(400);
  run(2);
  expect(getPlaces()).toEqual([]);
});

test('what a tilted camera sees is kept, up to the horizon and close to the camera', async () => {
  const shot = box('Shot', 10, 10, { name: 'End', type: 'DestroyOutsideBehavior::DestroyOutside' });
  const { scene, run } = await playScene([shot], [{ name: 'Shot', x: 400, y: 300 }]);
  scene.getLayer('').setProjection({
    toLayer: (x, y) => ({ x: 400 + (x - 400) * (7 - y / 100), y: 10 * y - 6000 }),
    toScreen: (x, y) => ({ x, y }),
  });
  const areThere = [300, -5900, 500, -6500].map((y) => {
    scene.getObjects('Shot')[0]!.setY(y);
    run(1);
    return scene.getObjects('Shot').length === 1;
  });
  expect(areThere).toEqual([true, true, true, false]);
});

test('what flies away far outside the screen is deleted, although it was never near', async () => {
  const end = { name: 'End', type: 'DestroyOutsideBehavior::DestroyOutside' };
  const { scene, run } = await playScene(
    [box('Shot', 10, 10, end)],
    [
      { name: 'Shot', x: 2000 },
      { name: 'Shot', x: 30_000 },
      { name: 'Shot', x: 30_000 },
    ],
  );
  const [away, waiting, coming] = scene.getObjects('Shot');
  run(1);
  away!.setX(12_500);
  coming!.setX(15_000);
  run(1);
  expect(scene.getObjects('Shot')).toEqual([waiting, coming]);
});

test.each(['onCreated', 'doStepPreEvents', 'doStepPostEvents'] as const)(
  'once a behavior has deleted its owner in %s, the others do nothing more',
  async (step) => {
    const ran: string[] = [];
    const register = (name: string, act: (owner: RuntimeObject) => void) =>
      registerBehavior(
        `Test::${name}`,
        class extends RuntimeBehavior {
          [step](): void {
            ran.push(name);
            act(this.owner);
          }
        },
      );
    register('Early', () => {});
    register('Fuse', (owner) => owner.deleteFromScene());
    register('Late', () => {});
    const behaviors = ['Early', 'Fuse', 'Late'].map((name) => ({ name, type: `Test::${name}` }));
    const { run } = await playScene([box('Bomb', 10, 10, ...behaviors)], [{ name: 'Bomb' }]);
    run(1);
    expect(ran).toEqual(['Early', 'Fuse']);
  },
);

test('a behavior that has its first steps after a hot reload takes them', async () => {
  registerBehavior('Test::Walk', class extends RuntimeBehavior {});
  const walk = { name: 'Walk', type: 'Test::Walk' };
  const { scene, run } = await playScene([box('Hero', 10, 10, walk)], [{ name: 'Hero' }]);
  run(1);
  registerBehavior(
    'Test::Walk',
    class extends RuntimeBehavior {
      override doStepPreEvents(): void {
        this.owner.setX(this.owner.getX() + 1);
      }
      override doStepPostEvents(): void {
        this.owner.setY(this.owner.getY() + 1);
      }
    },
  );
  scene.followReload();
  run(2);
  const hero = scene.getObjects('Hero')[0]!;
  expect([hero.getX(), hero.getY()]).toEqual([2, 2]);
});

test('a hot reload that removes a behavior and adds one keeps the order of the steps', async () => {
  const steps: string[] = [];
  registerBehavior(
    'Test::Note',
    class extends RuntimeBehavior {
      override doStepPreEvents(): void {
        steps.push(`${this.name} before`);
      }
      override doStepPostEvents(): void {
        steps.push(`${this.name} after`);
      }
    },
  );
  const note = (name: string) => ({ name, type: 'Test::Note' });
  const { scene, run } = await playScene(
    [box('Hero', 10, 10, ...['A', 'B', 'C'].map(note))],
    [{ name: 'Hero' }],
  );
  scene.getObjects('Hero')[0]!.updateFrom(box('Hero', 10, 10, ...['A', 'C', 'D'].map(note)));
  run(1);
  expect(steps).toEqual(['A before', 'C before', 'D before', 'A after', 'C after', 'D after']);
});
