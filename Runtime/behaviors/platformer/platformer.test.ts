import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { describe, expect, test } from 'vitest';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import { near } from '../../testing/near';
import { box, playScene } from '../../testing/playScene';
import type { PlatformerObjectBehavior } from './PlatformerObjectBehavior';

const hero = box('Hero', 20, 40, { name: 'Platformer', type: 'PlatformBehavior::PlatformerObjectBehavior' });
const platform = (name: string, width: number, height: number, platformType = 'Platform'): ObjectData =>
  box(name, width, height, {
    name: 'Platform',
    type: 'PlatformBehavior::PlatformBehavior',
    content: { platformType },
  });

const objects = [
  hero,
  platform('Ground', 1000, 50),
  platform('Wall', 50, 200),
  platform('Ledge', 100, 10, 'JumpThru'),
  platform('Ladder', 30, 200, 'Ladder'),
  box('Slime', 30, 16),
];

async function play(...instances: InstanceData[]) {
  const { game, scene, run } = await playScene(objects, [
    { name: 'Ground', x: 0, y: 400 },
    { name: 'Hero', x: 100, y: 300 },
    ...instances,
  ]);
  const character = scene.getObjects('Hero')[0] as RuntimeObject;
  const platformer = character.getBehavior('Platformer') as PlatformerObjectBehavior;
  /** Holds keys for some frames. */
  const hold = (frames: number, ...keyCodes: number[]) => {
    for (const key of keyCodes) game.input.onKeyPressed(key);
    run(frames);
    for (const key of keyCodes) game.input.onKeyReleased(key);
  };
  return { character, platformer, run, hold, scene, game };
}
const [left, up, right, down, space] = [37, 38, 39, 40, 32];

describe('a platformer character', () => {
  test('falls onto the ground and stays there', async () => {
    const { character, platformer, run } = await play();
    run(10);
    expect(platformer.isFalling()).toBe(true);
    run(60);
    expect(platformer.isOnFloor()).toBe(true);
    expect(character.getY()).toBeCloseTo(360, 1);
    run(60);
    expect(platformer.isMovingEvenALittle()).toBe(false);
  });

  test('stands on the ground where it begins, and does not fall there', async () => {
    const { character, platformer, run } = await play({ name: 'Ledge', x: 60, y: 340 });
    expect(character.getBottom()).toBe(340);
    run(1);
    expect([platformer.isOnFloor(), platformer.isFalling()]).toEqual([true, false]);
  });

  test.each([1e9, -1e9, 1e300, -1e300])('gets to the end of the frame with a speed of %d', async (speed) => {
    const { character, platformer, hold } = await play({ name: 'Wall', x: 200, y: 200 });
    platformer.setDeceleration(-speed);
    platformer.setMaxSpeed(speed);
    platformer.setJumpSpeed(speed);
    platformer.setCurrentSpeed(speed);
    hold(10, right, space);
    expect(character.getX() + character.getY()).not.toBeNaN();
  });

  test('forgets a jump that is simulated during a pause', async () => {
    const { character, platformer, run } = await play({ name: 'Wall', x: 500 });
    run(60);
    character.getRuntimeLayer().setTimeScale(0);
    platformer.simulateJumpKey();
    run(1);
    character.getRuntimeLayer().setTimeScale(1);
    run(10);
    expect(platformer.isOnFloor()).toBe(true);
  });

  test('stays at the pointer that drags it, and then falls from rest', async () => {
    const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
    const { game, scene, run } = await playScene(
      [{ ...hero, behaviors: [drag, ...hero.behaviors!] }],
      [{ name: 'Hero' }],
    );
    const character = scene.getObjects('Hero')[0]!;
    game.input.onMouseMove(10, 10);
    game.input.onMouseButtonPressed(0);
    run(60);
    expect(character.getY()).toBe(0);
    game.input.onMouseButtonReleased(0);
    run(6);
    expect(character.getY()).toBeLessThan(10);

    game.input.onMouseButtonPressed(0);
    run(60);
    const { y } = character;
    const legs = character.getBehavior('Platformer') as PlatformerObjectBehavior;
    legs.setCanJump();
    legs.simulateJumpKey();
    run(1);
    game.input.onMouseButtonReleased(0);
    run(6);
    expect(character.getY()).toBeLessThan(y - 20);
  });

  test('runs out of the ground it starts in, although rounding leaves an overlap', async () => {
    const { scene, run } = await playScene(objects, [
      { name: 'Ground', x: 0, y: 328.40350369382816 },
      { name: 'Hero', x: 100, y: 295.61843026737614 },
    ]);
    const character = scene.getObjects('Hero')[0] as RuntimeObject;
    const platformer = character.getBehavior('Platformer') as PlatformerObjectBehavior;
    for (let frame = 0; frame < 30; frame++) {
      platformer.simulateRightKey();
      run(1);
    }
    expect([platformer.isOnFloor(), character.getX() > 150]).toEqual([true, true]);
  });

  test('runs until a wall stops it', async () => {
    const { character, platformer, run, hold } = await play({ name: 'Wall', x: 300, y: 200 });
    run(60);
    hold(120, right);
    expect(character.getX()).toBeCloseTo(280, 1);
    expect(platformer.isOnFloor()).toBe(true);
    hold(60, left);
    expect(character.getX()).toBeLessThan(100);

    // In the air, its edge is no step to walk up.
    character.setPosition(279, 163);
    platformer.setCurrentSpeed(250);
    platformer.setCurrentFallSpeed(-1);
    hold(1, right);
    expect(character.getX()).toBeCloseTo(280, 1);
    expect(character.getY()).toBeGreaterThan(163);
  });

  test('gets into openings of its own size', async () => {
    // Positions and speeds of which none ends at a whole pixel.
    for (const shift of [0, 0.3, 1 / 3, 0.7]) {
      const corridor = await play({ name: 'Wall', x: 200, y: 160 });
      corridor.run(60);
      corridor.hold(60, right);
      expect(corridor.character.getX()).toBeGreaterThan(250);

      const shaft = await play(
        { name: 'Wall', x: 100 + shift, y: 250 },
        { name: 'Wall', x: 170 + shift, y: 200 },
      );
      shaft.character.setPosition(120, 200);
      shaft.hold(90, right);
      expect(shaft.character.getX()).toBeCloseTo(150 + shift, 1);
      expect(shaft.character.getY()).toBeCloseTo(360, 1);
    }
  });

  test('jumps higher while the key is held, and lands again', async () => {
    const { character, platformer, run } = await play();
    const jump = (framesHeld: number) => {
      run(100);
      let top = character.getY();
      for (let frame = 0; frame < 100; frame++) {
        if (frame < framesHeld) platformer.simulateJumpKey();
        run(1);
        top = Math.min(top, character.getY());
      }
      expect(platformer.isOnFloor()).toBe(true);
      return 360 - top;
    };
    const short = jump(1);
    expect(short).toBeGreaterThan(150);
    expect(jump(20)).toBeGreaterThan(short + 80);
  });

  test('jumps equally high each time, whatever part of a step the frames are early or late', async () => {
    const heights = [];
    for (const late of [-0.01, 0, 0.01]) {
      const { character, platformer, run, game } = await play();
      character.setWidth(30);
      run(60);
      let top = 360;
      for (let frame = 0; frame < 60; frame++) {
        platformer.simulateJumpKey();
        game.step(1000 / 60 + late);
        top = Math.min(top, character.getY());
      }
      heights.push(Math.round(360 - top));
    }
    expect(heights).toEqual([305, 305, 305]);
  });

  test('jumps again in the air when events allow it, and stops rising when they say so', async () => {
    const { platformer, run, hold } = await play();
    run(60);
    hold(5, space);
    run(5);
    hold(1, space);
    expect([platformer.isJumping(), platformer.canJump()]).toEqual([true, false]);
    run(40);
    expect(platformer.isFalling()).toBe(true);
    platformer.setCanJump();
    hold(2, space);
    expect([platformer.isJumping(), platformer.canJump()]).toEqual([true, false]);
    platformer.abortJump();
    expect([platformer.isFalling(), platformer.getCurrentFallSpeed()]).toEqual([true, 0]);
  });

  test('is thrown by a trampoline while the key of the last jump is held', async () => {
    const { game, platformer, run } = await play();
    game.input.onKeyPressed(space);
    run(60);
    expect(platformer.isOnFloor()).toBe(true);
    platformer.simulateJumpKey();
    run(1);
    expect(platformer.isJumping()).toBe(true);
  });

  test('jumps up through a ledge, lands on it and drops through it', async () => {
    const { character, platformer, run, hold } = await play({ name: 'Ledge', x: 60, y: 260 });
    run(60);
    hold(15, space);
    run(100);
    expect(platformer.isOnFloor()).toBe(true);
    expect(character.getY()).toBeCloseTo(220, 1);
    hold(1, down);
    run(60);
    expect(character.getY()).toBeCloseTo(360, 1);
    hold(10, down);
    expect(character.getY()).toBeCloseTo(360, 1);
  });

  test('does not drop where firm ground is beside the ledge', async () => {
    const { character, run, hold } = await play(
      { name: 'Ledge', x: 60, y: 340 },
      { name: 'Wall', x: 110, y: 340 },
    );
    run(60);
    expect(character.getY()).toBeCloseTo(300, 1);
    hold(10, down);
    expect(character.getY()).toBeCloseTo(300, 1);
  });

  test('runs up no higher steps when it is faster', async () => {
    const { character, platformer, run, hold } = await play({ name: 'Ground', x: 300, y: 390 });
    platformer.setMaxSpeed(1200);
    platformer.setAcceleration(1e5);
    run(60);
    hold(60, right);
    expect(character.getX()).toBeCloseTo(280, 1);
  });

  test('walks up and down a slope that is not too steep', async () => {
    const slope = { name: 'Ground', x: 195, y: 330, customSize: true, width: 400, height: 200 };
    const { character, platformer, run, hold } = await play({ ...slope, angle: -20 });
    run(60);
    hold(80, right);
    const high = character.getY();
    expect(high).toBeLessThan(320);
    expect(platformer.isOnFloor()).toBe(true);
    hold(30, left);
    expect(character.getY()).toBeGreaterThan(high + 20);
    expect(platformer.isOnFloor()).toBe(true);

    // Also in the air, such a slope is no wall.
    hold(30, right);
    const speeds = new Set<number>();
    for (let frame = 0; frame < 90; frame++) {
      platformer.simulateRightKey();
      if (frame < 2) platformer.simulateJumpKey();
      run(1);
      speeds.add(platformer.getCurrentSpeed());
    }
    expect([platformer.isOnFloor(), ...speeds]).toEqual([true, 250]);

    const steep = await play({ ...slope, angle: -70 });
    steep.run(60);
    steep.hold(80, right);
    expect(steep.character.getY()).toBeCloseTo(360, 0);
  });

  test.each(['Ledge', 'Ground'])('runs up a sloped %s, under a ledge, to a wall', async (name) => {
    const { character, platformer, hold } = await play(
      { name, x: 0, y: 0, customSize: true, width: 1000, height: 20, angle: -30 },
      { name: 'Ledge', x: 350, y: 30 },
      { name: 'Wall', x: 600, y: -200 },
    );
    // It lands while it runs.
    for (let height = 0; height < 30; height += 3) {
      character.setPosition(100, 50 - height);
      hold(180, right);
      expect([platformer.isOnFloor(), character.getY() < 0]).toEqual([true, true]);
    }
  });

  test('lands on a sloped ledge that rises faster than its jump', async () => {
    const { character, platformer, hold } = await play({
      ...{ name: 'Ledge', x: -500, y: 0, customSize: true, width: 2000, height: 20, angle: -45 },
    });
    platformer.setMaxSpeed(900);
    character.setPosition(200, 200);
    hold(60);
    hold(60, right, space);
    hold(60);
    expect([platformer.isOnFloor(), character.getY() < 0]).toEqual([true, true]);
  });

  test('stays on a sloped ledge when it gets wider beside a wall', async () => {
    const { character, platformer, run, hold } = await play(
      { name: 'Ledge', x: 0, y: 200, customSize: true, width: 1000, height: 20, angle: -20 },
      { name: 'Wall', x: 50, y: 200 },
    );
    character.setPosition(150, 250);
    hold(60, left);
    character.setWidth(26);
    character.setX(character.getX() - 3);
    run(60);
    expect([platformer.isOnFloor(), character.getY() < 340]).toEqual([true, true]);
  });

  test('walks down a low sloping tunnel and up again', async () => {
    const rock = { name: 'Ground', customSize: true, width: 1000, height: 20, angle: 10 };
    const { character, hold } = await play({ ...rock, x: 0, y: 200 }, { ...rock, x: 0, y: 131 });
    character.setPosition(300, 124);
    hold(60, right);
    expect(character.getX()).toBeGreaterThan(450);
    hold(60, left);
    expect(character.getX()).toBeLessThan(350);
  });

  test('walks past a low ledge in a corridor that has no room for the step', async () => {
    const rock = { name: 'Ground', x: 0, customSize: true, width: 1000, height: 20 };
    const { character, hold } = await play(
      { ...rock, y: 200 },
      { ...rock, y: 136 },
      { name: 'Ledge', x: 200, y: 195 },
    );
    character.setPosition(100, 159.9);
    hold(120, right);
    expect(character.getX()).toBeGreaterThan(300);
  });

  test('gets out from between a slope and a wall when it gets taller in a jump', async () => {
    const { character, platformer, hold } = await play(
      { name: 'Ground', x: -400, y: 300, angle: -20 },
      { name: 'Wall', x: 50, y: 200 },
    );
    character.setY(200);
    hold(60, left);
    platformer.setCurrentFallSpeed(-1);
    character.setHeight(48);
    hold(30, right);
    expect(character.getX()).toBeGreaterThan(130);
  });

  test('climbs a ladder and stays on it', async () => {
    const { character, platformer, run, hold } = await play({ name: 'Ladder', x: 95, y: 200 });
    run(60);
    hold(30, up);
    expect(platformer.isOnLadder()).toBe(true);
    const height = character.getY();
    expect(height).toBeLessThan(300);
    run(30);
    expect(character.getY()).toBe(height);
    hold(120, down);
    expect(platformer.isOnFloor()).toBe(true);
  });

  test('holds on to the end of a ladder, and steps off it onto a ledge', async () => {
    const { character, platformer, run, hold } = await play(
      { name: 'Ladder', x: 95, y: 200 },
      { name: 'Ledge', x: 125, y: 200 },
    );
    run(60);
    hold(180, up);
    run(30);
    expect(platformer.isOnLadder()).toBe(true);
    expect(character.getY()).toBeCloseTo(160, -1);
    hold(20, right);
    run(10);
    expect(platformer.isOnFloor()).toBe(true);
    expect(character.getY()).toBeCloseTo(160, 1);
  });

  test('climbs a ladder up to the ledge above it, and down again', async () => {
    const { character, platformer, run, hold } = await play(
      { name: 'Ladder', x: 95, y: 200 },
      { name: 'Ledge', x: 60, y: 200 },
    );
    run(60);
    hold(180, up);
    expect([platformer.isOnLadder(), platformer.isOnFloor()]).toEqual([false, true]);
    hold(10, right);
    expect(character.getY()).toBeCloseTo(160, 1);
    hold(10, left);
    hold(30, down);
    expect(platformer.isOnLadder()).toBe(true);
    expect(character.getY()).toBeGreaterThan(200);
  });

  test('keeps its feet on a ledge when its size changes', async () => {
    const { character, platformer, run } = await play({ name: 'Ledge', x: 60, y: 350 });
    run(60);
    const resize = (height: number, y = character.getY()) => {
      character.setHeight(height);
      character.setY(y);
      run(1);
      expect(platformer.isOnFloor()).toBe(true);
      expect(character.getBottom()).toBeCloseTo(350, 1);
    };
    resize(44);
    resize(36);
    // Events can also keep the feet in place.
    resize(20, character.getY() + 16);
    resize(40, character.getY() - 20);
    // But they can also lower it through the ledge.
    character.setY(character.getY() + 5);
    run(60);
    expect(character.getY()).toBeCloseTo(360, 1);
  });

  test('stands still at a wall, however wide its pictures are', async () => {
    const { character, game, platformer, run, hold } = await play({ name: 'Wall', x: 200, y: 200 });
    hold(90, right);
    game.input.onKeyPressed(right);
    for (let frame = 0; frame < 20; frame++) {
      character.setWidth(frame % 2 ? 20 : 28);
      run(1);
      expect([platformer.isMovingEvenALittle(), Math.round(character.getRight())]).toEqual([false, 200]);
    }
  });

  test.each([
    ['ground', 400],
    ['air', 350],
  ])('stays on a ledge that sways up and down from the %s', async (_, y) => {
    const { character, platformer, run, scene } = await play({ name: 'Ledge', x: 60, y });
    run(60);
    const ledge = scene.getObjects('Ledge')[0]!;
    for (let frame = 0; frame < 200; frame++) {
      ledge.setY(y - 50 + 50 * Math.cos(frame / 30));
      ledge.setAngle(3 * Math.sin(frame / 30));
      run(1);
      expect(platformer.isOnFloor()).toBe(true);
      expect(Math.abs(character.getBottom() - ledge.getY())).toBeLessThan(3);
    }
  });

  test('lands on a ledge that rises, wherever the two meet', async () => {
    for (let start = 100; start < 110; start++) {
      const { character, platformer, run, scene } = await play({ name: 'Ledge', x: 60, y: 390 });
      character.setY(start);
      const lift = scene.getObjects('Ledge')[0]!;
      for (let frame = 0; frame < 60 && !platformer.isOnFloor(); frame++) {
        lift.setY(lift.getY() - 3);
        run(1);
      }
      expect(character.getBottom()).toBeCloseTo(lift.getY(), 1);
    }
  });

  test('gets out of the ground also where a block is beside its head', async () => {
    const { character, platformer, hold } = await play({ name: 'Wall', x: 118, y: 164 });
    character.setY(365);
    hold(2);
    expect([platformer.isOnFloor(), Math.round(character.getY())]).toEqual([true, 360]);
    hold(30, left);
    expect(character.getX()).toBeLessThan(90);
  });

  test('walks out from between a lift and the edge of a ceiling, but no further in', async () => {
    const { character, platformer, run, hold, scene } = await play({ name: 'Wall', x: 60, y: 100 });
    run(60);
    const lift = scene.getObjects('Ground')[0]!;
    for (; lift.getY() > 335; run(1)) lift.setY(lift.getY() - 1);
    hold(20, left);
    expect(character.getX()).toBeCloseTo(100, 1);
    hold(20, right);
    expect([platformer.isOnFloor(), character.getX() > 110]).toEqual([true, true]);
  });

  test('is neither pressed into thin ground by a lift nor run over by a leaning wall', async () => {
    const { scene, run } = await playScene(objects, [
      { name: 'Ground', x: 0, y: 400, customSize: true, width: 1000, height: 32 },
      { name: 'Hero', x: 100, y: 360 },
      { name: 'Ground', x: 0, y: 250 },
      { name: 'Wall', x: -100, y: 190, angle: 30 },
    ]);
    const character = scene.getObjects('Hero')[0] as RuntimeObject;
    const move = (object: RuntimeObject, frames: number, x: number, y: number) => {
      for (let frame = 0; frame < frames; frame++) {
        object.setPosition(object.getX() + x, object.getY() + y);
        run(1);
      }
    };
    const lift = scene.getObjects('Ground')[1]!;
    move(lift, 50, 0, 2);
    move(lift, 50, 0, -2);
    expect([character.getX(), Math.round(character.getY())]).toEqual([100, 360]);

    move(scene.getObjects('Wall')[0]!, 125, 2, 0);
    expect([character.getX() > 150, Math.round(character.getY())]).toEqual([true, 360]);
  });

  test('touches what it stands on and runs into, until it turns around', async () => {
    const { character, hold, run, scene } = await play({ name: 'Wall', x: 130, y: 200 });
    const getTouched = () =>
      ['Ground', 'Wall'].filter((name) => character.touches(scene.getObjects(name)[0] as RuntimeObject));
    run(60);
    expect(getTouched()).toEqual(['Ground']);
    hold(30, right);
    expect(getTouched()).toEqual(['Ground', 'Wall']);
    hold(1, left);
    expect(getTouched()).toEqual(['Ground']);
  });

  test('walks away from a wall where events turn it around, also when they steer it before they do so', async () => {
    const { character, platformer, run, scene } = await play({ name: 'Wall', x: 200, y: 200 });
    let [direction, turns] = [1, 0];
    for (let frame = 0; frame < 90; frame++) {
      run(1);
      if (direction > 0) platformer.simulateRightKey();
      else platformer.simulateLeftKey();
      if (!character.touches(scene.getObjects('Wall')[0]!)) continue;
      direction = -direction;
      turns++;
    }
    expect([turns, character.getX() < 120]).toEqual([1, true]);
  });

  describe.each([30, 60, 144])('at %i frames per second', (fps) => {
    const playBlock = async () => {
      const { character, game, platformer, scene } = await play({
        name: 'Wall',
        customSize: true,
        width: 40,
        height: 40,
      });
      const block = scene.getObjects('Wall')[0]!;
      const step = (seconds: number, watch = () => {}) => {
        for (let frame = 0; frame < seconds * fps; frame++) {
          game.step(1000 / fps);
          watch();
        }
      };
      return { character, game, platformer, block, step };
    };
    test.each([100, 250, 600])('walks over steps of half a tile of 16 pixels at %i', async (speed) => {
      const { character, game, platformer, block, step } = await playBlock();
      block.setPosition(200, 392);
      platformer.setMaxSpeed(speed);
      step(1);
      game.input.onKeyPressed(right);
      step(200 / speed + 0.3, () => expect(platformer.isOnFloor()).toBe(true));
      expect(character.getX()).toBeGreaterThan(240);
    });
    test('is stopped by a tile of 8 pixels when it is as small as two of them', async () => {
      const { character, game, block, step } = await playBlock();
      block.setPosition(200, 392);
      character.setHeight(16);
      step(1);
      game.input.onKeyPressed(right);
      step(1);
      expect(character.getRight()).toBeCloseTo(200, 1);
    });
    test('touches a block that ends its jump, in one frame', async () => {
      const { character, game, block, platformer, step } = await playBlock();
      for (let height = 100; height < 110; height++) {
        block.setPosition(100, 320 - height);
        character.setPosition(105, 360);
        step(0.1);
        game.input.onKeyPressed(space);
        const hits: boolean[] = [];
        step(0.5, () => {
          if (character.touches(block)) hits.push(platformer.isJumping());
        });
        game.input.releaseAll();
        expect(hits, 'and is still jumping then').toEqual([true]);
        expect(platformer.isJumping()).toBe(false);
      }
    });
    test('falls onto a low enemy, also when it lands in the same frame', async () => {
      for (let height = 300; height < 320; height += 2) {
        const { character, game, platformer, scene } = await play({ name: 'Slime', x: 95, y: 384 });
        character.setY(360 - height);
        while (!character.touches(scene.getObjects('Slime')[0]!)) game.step(1000 / fps);
        expect(platformer.isFalling()).toBe(true);
        for (let frame = 0; frame < fps / 5; frame++) game.step(1000 / fps);
        expect([platformer.isFalling(), platformer.isOnFloor()]).toEqual([false, true]);
      }
    });
    test('passes under spikes that are as high above the floor as it is tall', async () => {
      const { character, game, platformer, scene } = await play({ name: 'Slime', x: 95, y: 344 });
      for (let height = 20; height < 120; height += 5) {
        character.setY(360 - height);
        game.step(1000 / fps);
        while (!platformer.isOnFloor()) game.step(1000 / fps);
        expect(character.touches(scene.getObjects('Slime')[0]!)).toBe(false);
      }
    });
    test('stays in touch with a crate that gives way to it', async () => {
      const { character, game, block, step } = await playBlock();
      block.setPosition(200, 360);
      character.setPosition(170, 360);
      game.input.onKeyPressed(right);
      step(2, () => {
        if (character.touches(block)) block.setX(block.getX() + 200 / fps);
      });
      expect(block.getX()).toBeGreaterThan(550);
    });
  });

  test('walks on a platform as far as on the ground, however fast that moves to and fro', async () => {
    const walk = async (groundSpeed: number) => {
      const { character, run, hold, scene } = await play();
      const ground = scene.getObjects('Ground')[0] as RuntimeObject;
      run(60);
      for (let frame = 0; frame < 600; frame++) {
        ground.setX(Math.abs((((groundSpeed * frame) / 60 + 200) % 400) - 200));
        hold(1, [right, left][Math.floor(frame / 35) % 2]!);
      }
      return Math.round(character.getX() - ground.getX());
    };
    const distances = await Promise.all([0, 50, 125, 250, 300].map(walk));
    expect(new Set(distances).size).toBe(1);
  });

  test.each<[string, (heroX: number, groundX: number, lastHeroX: number) => number]>([
    ['follows it', (heroX) => heroX - 100],
    ['has yet to get to where it follows it', (heroX) => heroX - 110],
    ['follows the camera', (_, __, lastHeroX) => lastHeroX - 100],
    ['follows it by tiles', (heroX) => Math.floor(heroX / 64) * 64 - 200],
    ['leaps ahead', (heroX, groundX) => (heroX > groundX + 200 ? groundX + 100 : groundX)],
  ])('is not carried by an endless ground that %s', async (_, place) => {
    let lastX = 100;
    const { game, scene, run } = await playScene(
      objects,
      [
        { name: 'Hero', x: 100, y: 310 },
        { name: 'Ground', x: 0, y: 350 },
      ],
      {
        code: (scene) => () => {
          const [ground, { x }] = [scene.getObjects('Ground')[0]!, scene.getObjects('Hero')[0]!];
          ground.setX(place(x, ground.x, lastX));
          lastX = x;
        },
      },
    );
    run(5);
    game.input.onKeyPressed(right);
    run(120);
    game.input.onKeyReleased(right);
    run(60);
    expect(scene.getObjects('Hero')[0]!.getX()).toBeCloseTo(600, -1);
  });

  test.each([
    [0, 0],
    [20, 0],
    [20, -140],
  ])(
    'stays on a ground that events raise at the beginning of the scene, also when they place it at %i;%i',
    async (x, y) => {
      const { scene, run } = await playScene(objects, [{ name: 'Hero' }, { name: 'Ground', y: 40 }], {
        code: (scene) => () => {
          if (!scene.hasJustBegun()) return;
          scene.getObjects('Hero')[0]!.setPosition(x, y);
          scene.getObjects('Ground')[0]!.setPosition(x / 2, -100);
        },
      });
      run(5);
      const character = scene.getObjects('Hero')[0]!;
      expect([character.getX(), character.getY()]).toEqual([x, near(-140, 0.1)]);
    },
  );

  test.each([30, 60, 144])('at %i frames per second, it crosses a bridge of uneven planks', async (fps) => {
    const planks = Array.from({ length: 60 }, (_, index) => ({
      name: 'Plank',
      x: 32 * index,
      y: 200 + 5 * (index % 2),
    }));
    const { game, scene } = await playScene(
      [hero, platform('Plank', 32, 8, 'JumpThru')],
      [{ name: 'Hero', x: 640, y: 150 }, ...planks],
    );
    const character = scene.getObjects('Hero')[0]!;
    for (const key of [right, left, right, left, right]) {
      game.input.onKeyPressed(key);
      for (let frame = 0; frame < 1.2 * fps; frame++) game.step(1000 / fps);
      game.input.onKeyReleased(key);
      expect(character.getBottom()).toBeLessThan(206);
    }
  });

  test('is shown on a lift that events move', async () => {
    const { scene, run } = await playScene(
      objects,
      [
        { name: 'Hero', x: 100, y: 310 },
        { name: 'Ledge', x: 60, y: 350 },
      ],
      { code: (scene) => () => scene.getObjects('Ledge')[0]!.setY(scene.getObjects('Ledge')[0]!.getY() + 2) },
    );
    run(30);
    expect(scene.getObjects('Ledge')[0]!.getY() - scene.getObjects('Hero')[0]!.getBottom()).toBeCloseTo(0, 1);
  });

  test('stays where events put it, also when they move what it stood on', async () => {
    const { character, platformer, run, scene } = await play({ name: 'Ledge', x: 60, y: 340 });
    run(60);
    scene.getObjects('Ledge')[0]!.setY(440);
    character.setPosition(300, 360);
    run(5);
    expect(platformer.isOnFloor()).toBe(true);
    expect([character.getX(), Math.round(character.getY())]).toEqual([300, 360]);
  });

  test('rides on a ledge while events round its position to whole pixels', async () => {
    const { character, platformer, run, scene } = await play({ name: 'Ledge', x: 60, y: 340 });
    run(60);
    const lift = scene.getObjects('Ledge')[0]!;
    for (let frame = 0; frame < 100; frame++) {
      lift.setY(lift.getY() - 0.4);
      character.setY(Math.round(character.getY()));
      run(1);
      expect(platformer.isOnFloor()).toBe(true);
    }
  });

  test.each(['Ledge', 'Wall'])('stands still on a moving %s, which carries it', async (name) => {
    const { character, platformer, run, scene } = await play({ name, x: 60, y: 350 });
    run(60);
    const lift = scene.getObjects(name)[0]!;
    for (let frame = 0; frame < 30; frame++) {
      lift.setPosition(lift.getX() + 2, lift.getY() - 1);
      run(1);
      expect([platformer.isOnFloor(), platformer.isMovingEvenALittle()]).toEqual([true, false]);
    }
    run(1);
    expect(character.getX()).toBeCloseTo(160, 0);
    expect(character.getY()).toBeCloseTo(280, 0);
  });
});
