// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { popOuts } from '../navigation/popOuts';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { useWindowCloseGuard } from './useWindowCloseGuard';

const shell = vi.hoisted(() => ({ saveAndClose() {} }));
vi.mock('@foundation/optionalRequire', () => {
  const channels = {
    on(_event: string, listener: () => void) {
      shell.saveAndClose = listener;
    },
  };
  return { isDesktop: true, optionalRequire: (name: string) => (name === 'channels' ? channels : null) };
});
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

it('asks to close the dialog of a pop-out first, instead of closing again and again', async () => {
  const { frame } = makeTestFrame([makeProvider('Disk', {})]);
  renderHook(() => useWindowCloseGuard(frame));
  const close = vi.spyOn(EditorWindow, 'close').mockReturnValue();
  const page = document.implementation.createHTMLDocument();
  page.body.innerHTML = '<div role="presentation" class="MuiDialog-root"></div>';
  const popOut = { document: page, focus: vi.fn() };
  popOuts.set('events', { window: popOut as unknown as Window, dialogs: frame.getServices().dialogs });

  shell.saveAndClose();
  await expect.poll(() => popOut.focus).toHaveBeenCalledOnce();
  expect(frame.store.getState().snackMessage).not.toBeNull();
  expect(close).not.toHaveBeenCalled();

  page.body.replaceChildren();
  shell.saveAndClose();
  await expect.poll(() => close).toHaveBeenCalledOnce();
  popOuts.clear();
});
