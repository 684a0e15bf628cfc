import { expect, test } from 'vitest';
import { box, playScene } from '../testing/playScene';
import { isCursorOnObject, isMouseButtonJustPressed, wasMouseButtonReleased } from '../tools/input';
import { InputManager } from './InputManager';

test('a key that goes down and up within a frame is seen in it, and only in it', () => {
  const input = new InputManager();
  input.onKeyPressed(32, 'Space');
  input.onKeyReleased(32, 'Space');
  const ask = () => [
    input.isKeyPressed('Space'),
    input.isKeyJustPressed('Space'),
    input.wasKeyReleased('Space'),
  ];
  expect(ask()).toEqual([true, true, true]);
  input.onFrameEnded();
  expect(ask()).toEqual([false, false, false]);
});

test('letters follow the layout of the keyboard, paired keys their location', () => {
  const input = new InputManager();
  // On a French keyboard, the key in place of Q writes an A.
  input.onKeyPressed(65, 'KeyQ');
  input.onKeyPressed(16, 'ShiftRight');
  expect(['A', 'a', 'Q', 'q'].map((key) => input.isKeyPressed(key))).toEqual([true, true, false, false]);
  expect([input.isKeyPressed('RightShift'), input.isKeyPressed('LeftShift')]).toEqual([true, false]);
});

test('the cursor follows the first finger, and the button is down until the last one has left', () => {
  const input = new InputManager();
  input.onTouchStart(0, 10, 20);
  input.onTouchStart(1, 300, 400);
  expect([input.getCursorX(), input.getCursorY(), input.isMouseButtonPressed('Left')]).toEqual([
    10,
    20,
    true,
  ]);
  expect(input.getTouchIds()).toHaveLength(2);
  input.onTouchEnd(0);
  input.onFrameEnded();
  expect(input.isMouseButtonPressed('Left')).toBe(true);
  expect(input.getTouchIds().map((id) => input.getTouch(id)?.x)).toEqual([300]);
  input.onTouchEnd(1);
  input.onFrameEnded();
  expect(input.isMouseButtonPressed('Left')).toBe(false);
});

test('any finger presses and releases a button on the screen, while another one steers', async () => {
  const seen: string[] = [];
  const { game, run } = await playScene([box('Fire', 50, 50)], [{ name: 'Fire', x: 700, y: 500 }], {
    code: (scene) => () => {
      if (!isCursorOnObject(scene, new Map([['Fire', [...scene.getObjects('Fire')]]]), true, false)) return;
      if (isMouseButtonJustPressed(scene, 'Left')) seen.push('pressed');
      if (wasMouseButtonReleased(scene, 'Left')) seen.push('released');
      if (isMouseButtonJustPressed(scene, 'Right') || wasMouseButtonReleased(scene, 'Right'))
        seen.push('right');
    },
  });
  game.input.onTouchStart(0, 100, 500);
  run(2);
  game.input.onTouchStart(1, 720, 520);
  run(2);
  expect(seen).toEqual(['pressed']);
  game.input.onTouchEnd(1);
  run(2);
  expect(seen).toEqual(['pressed', 'released']);
});

test('a finger that has left the screen points at nothing, until the mouse moves', async () => {
  const { game, scene, run } = await playScene([box('Left', 50, 50)], [{ name: 'Left' }]);
  const isPointed = () => {
    const lists = new Map([['Left', [...scene.getObjects('Left')]]]);
    return isCursorOnObject(scene, lists, true, false);
  };
  const seen: boolean[] = [];
  const report = [
    () => game.input.onTouchStart(0, 20, 20),
    () => game.input.onTouchEnd(0),
    () => {},
    () => game.input.onMouseMove(20, 20),
  ];
  for (const happen of report) {
    happen();
    seen.push(isPointed());
    run(1);
  }
  expect(seen).toEqual([true, true, false, true]);
});

test('a player points at one of two cells side by side', async () => {
  const { game, scene } = await playScene([box('Cell', 32, 32)], [{ name: 'Cell' }, { name: 'Cell', x: 32 }]);
  const findPointed = () => {
    const cells = scene.getObjects('Cell');
    isCursorOnObject(scene, new Map([['Cell', cells]]), true, false);
    return cells.map((cell) => cell.getX());
  };
  const seen = [findPointed()];
  game.input.onMouseMove(32, 0);
  expect([...seen, findPointed()]).toEqual([[], [32]]);
});

test('a player points at nothing on a hidden layer', async () => {
  const { game, scene } = await playScene([box('Menu', 64, 64)], [{ name: 'Menu', layer: 'Menu' }], {
    scene: { layers: [{ name: '' }, { name: 'Menu', visibility: false }] },
  });
  const menu = scene.getObjects('Menu')[0]!;
  const isPointed = () => isCursorOnObject(scene, new Map([['Menu', [menu]]]), false, false);
  game.input.onMouseMove(20, 20);
  const seen = [isPointed()];
  scene.getLayer('Menu').show(true);
  seen.push(isPointed());
  menu.hide(true);
  expect([...seen, isPointed()]).toEqual([false, true, true]);
});

test('a press that has led to another scene is over for it, and its end is not noticed there', () => {
  const input = new InputManager();
  const ask = () => [
    input.isMouseButtonPressed('Left'),
    input.wasMouseButtonReleased('Left'),
    input.getPointedPlaces().length,
  ];
  input.onTouchStart(0, 10, 20);
  input.endPresses();
  input.onFrameEnded();
  expect(ask()).toEqual([false, false, 1]);
  input.onTouchMove(0, 15, 20);
  input.onTouchEnd(0);
  expect(ask()).toEqual([false, false, 0]);
});

test('when the window loses the focus, nothing stays pressed', () => {
  const input = new InputManager();
  input.onKeyPressed(37, 'ArrowLeft');
  input.onMouseButtonPressed(0);
  input.onTouchStart(0, 10, 20);
  input.releaseAll();
  input.onFrameEnded();
  expect([input.isAnyKeyPressed(), input.isMouseButtonPressed('Left')]).toEqual([false, false]);
});
