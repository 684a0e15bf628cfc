// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useNumberInput } from './useNumberInput';

it('reads a decimal comma, and leaves what an input method composes to the browser', () => {
  const insert = vi.fn();
  document.execCommand = insert;
  const input = document.createElement('input');
  renderHook(() => useNumberInput({ current: input }, true));
  const type = (data: string, cancelable: boolean) =>
    input.dispatchEvent(new InputEvent('beforeinput', { data, cancelable }));
  type('１２', false);
  expect(insert).not.toHaveBeenCalled();
  type('0,5', true);
  expect(insert).toHaveBeenCalledWith('insertText', false, '0.5');
});
