// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { useWindowCloseGuard } from './useWindowCloseGuard';

globalThis.vn = createCoreLibrary();

it('asks about what is still being typed when the window closes', () => {
  const { frame, edit } = makeTestFrame([makeProvider('Disk', {})]);
  frame.store.update({ currentProject: new vn.Project() });
  renderHook(() => useWindowCloseGuard(frame));
  const isAsked = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(isAsked()).toBe(false);

  const field = document.body.appendChild(document.createElement('input'));
  field.addEventListener('focusout', edit);
  field.focus();
  expect(isAsked()).toBe(true);
});
