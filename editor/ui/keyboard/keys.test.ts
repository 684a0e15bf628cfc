// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { isCancelKey, isValidateKey } from './keys';

it.each([
  ['the user', {}, true],
  ['an input method', { isComposing: true }, false],
  ['an input method in Safari', { keyCode: 229 }, false],
])('applies and cancels with a key of %s: %s', (_, event, isOwn) => {
  const press = (key: string) => new KeyboardEvent('keydown', { key, ...event });
  expect(isValidateKey(press('Enter'))).toBe(isOwn);
  expect(isCancelKey(press('Escape'))).toBe(isOwn);
});
