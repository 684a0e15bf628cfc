// @vitest-environment happy-dom
import type { GamePage } from '@runtime/engine';
import { expect, test, vi } from 'vitest';
import { authenticatePlayer } from './playerauthenticationtools';

test('a guest can play where the page has no storage', async () => {
  // Reading the property itself throws here, before any method of the storage is called.
  const readStorage = vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('The operation is insecure.', 'SecurityError');
  });
  // Not awaited yet: the form is created before the first pause, so it can be filled in right
  // away, and only submitting it resolves the promise.
  const player = authenticatePlayer({ game: { options: {} }, element: document.body } as unknown as GamePage);
  document.querySelector('input')!.value = 'Ben';
  document.querySelector('form')!.dispatchEvent(new Event('submit'));
  expect(await player).toEqual({ name: 'Ben' });
  readStorage.mockRestore();
});
