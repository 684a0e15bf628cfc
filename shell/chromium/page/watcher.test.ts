// @vitest-environment happy-dom
import { beforeAll, expect, it, vi } from 'vitest';
import { installWatcher } from './watcher';

const platform = vi.spyOn(navigator, 'platform', 'get');
beforeAll(() => installWatcher(() => {}, false, ''));

const [left, f] = [37, 70];
it.each([
  ['MacIntel', { altKey: true, keyCode: left }, false],
  ['MacIntel', { ctrlKey: true, keyCode: f }, false],
  ['MacIntel', { metaKey: true, keyCode: f }, true],
  ['Linux x86_64', { altKey: true, keyCode: left }, true],
  ['Linux x86_64', { ctrlKey: true, keyCode: f }, true],
])('on %s, %j is a shortcut of the browser: %s', (name, keys, isPrevented) => {
  platform.mockReturnValue(name);
  const event = new KeyboardEvent('keydown', { ...keys, bubbles: true, cancelable: true });
  document.body.dispatchEvent(event);
  expect(event.defaultPrevented).toBe(isPrevented);
});
