// @vitest-environment happy-dom

import { expect, test } from 'vitest';
import type { RuntimeGame } from '../game/RuntimeGame';
import { InputManager } from './InputManager';
import { listenToPage } from './listenToPage';

test('no key sticks that macOS does not report, since Command was held when it was released', () => {
  const input = new InputManager();
  const game = { input, sounds: { unlock() {} } } as unknown as RuntimeGame;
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
