// @vitest-environment happy-dom

import { expect, test, vi } from 'vitest';
import type { RuntimeGame } from '../game/RuntimeGame';
import { focusField, tryUntilGranted } from './gestures';
import { InputManager } from './InputManager';
import { listenToPage } from './listenToPage';

test('no key sticks that macOS does not report, since Command was held when it was released', () => {
  const input = new InputManager();
  const game = { input } as unknown as RuntimeGame;
  const stop = listenToPage(game, document.createElement('canvas'));
  const send = (type: string, key: string, code: string, keyCode: number) =>
    window.dispatchEvent(new KeyboardEvent(type, { key, code, keyCode }));
  send('keydown', 'Meta', 'MetaLeft', 91);
  send('keydown', 's', 'KeyS', 83);
  expect(input.wasKeyReleased(83)).toBe(false);
  send('keyup', 'Meta', 'MetaLeft', 91);
  expect(input.wasKeyReleased(83)).toBe(true);
  stop();
});

const makeGame = () => {
  const input = new InputManager();
  const size = { getResolutionWidth: () => 800, getResolutionHeight: () => 600 };
  const canvas = document.createElement('canvas');
  document.body.replaceChildren(document.createElement('div'));
  document.body.firstElementChild!.append(canvas);
  return { input, canvas, stop: listenToPage({ input, ...size } as unknown as RuntimeGame, canvas) };
};
const send = (target: EventTarget, type: string, more: object = {}) => {
  const event = Object.assign(new Event(type, { bubbles: true, cancelable: true }), more);
  target.dispatchEvent(event);
  return event;
};

test('thumbs count beside the canvas, but not on what lies over it', () => {
  const { input, stop } = makeGame();
  const button = document.body.appendChild(document.createElement('button'));
  const touch = (target: EventTarget, identifier: number) =>
    send(target, 'touchstart', { changedTouches: [{ identifier, clientX: 5, clientY: 5 }] }).defaultPrevented;
  expect([touch(document.body, 0), touch(button, 1)]).toEqual([true, false]);
  expect(input.getTouchIds()).toHaveLength(1);
  stop();
});

test('Tab leads to what the page shows beside the game, and is a key of the game all the same', () => {
  const { input, stop } = makeGame();
  const pressTab = () =>
    send(document.body, 'keydown', { code: 'Tab', keyCode: 9, key: 'Tab' }).defaultPrevented;
  expect(pressTab()).toBe(true);
  const field = document.body.appendChild(document.createElement('input'));
  field.getClientRects = () => [{}] as unknown as DOMRectList;
  expect([pressTab(), input.isKeyPressed('Tab')]).toEqual([false, true]);
  stop();
});

test('what the browser refuses is tried again with each gesture until it is granted, also in dialogs', async () => {
  const { stop } = makeGame();
  const dialog = document.body.appendChild(document.createElement('div'));
  dialog.addEventListener('mousedown', (event) => event.stopPropagation());
  const attempt = vi.fn(async (gesture: Event | null) => {
    if (gesture?.type !== 'click') throw new Error('refused');
  });
  tryUntilGranted({}, attempt);
  for (const type of ['mousedown', 'click', 'click']) {
    send(dialog, type);
    await Promise.resolve();
  }
  expect(attempt.mock.calls.map(([gesture]) => gesture?.type)).toEqual([undefined, 'mousedown', 'click']);
  stop();
});

test('a field that events have given the focus gets the keyboard of a phone with the next touch, which may be anywhere', async () => {
  const { canvas, stop } = makeGame();
  const field = document.body.appendChild(document.createElement('input'));
  const isFocusedAfterTouch = async () => {
    for (const type of ['touchstart', 'touchend']) {
      send(canvas, type, { changedTouches: [{ identifier: 0, clientX: 5, clientY: 5 }] });
      await Promise.resolve();
    }
    return document.activeElement === field;
  };
  focusField(field);
  expect([await isFocusedAfterTouch(), await isFocusedAfterTouch()]).toEqual([true, false]);
  stop();
});
