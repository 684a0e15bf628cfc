// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { externalEditorStore } from '@editor/resources/externalEditors/externalEditorStore';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { popOuts } from '../navigation/popOuts';
import { quit } from '../project/closeProject';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import type { Frame } from '../state/Frame';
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

const isAsked = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));

function openPopOutWithDialog(frame: Frame) {
  const page = document.implementation.createHTMLDocument();
  page.body.innerHTML = '<div role="presentation" class="MuiDialog-root"></div>';
  const popOut = { document: page, focus: vi.fn() };
  popOuts.set('events', { window: popOut as unknown as Window, dialogs: frame.getServices().dialogs });
  onTestFinished(() => popOuts.clear());
  return popOut;
}

it('asks about what is still being typed when the window closes', () => {
  const { frame, edit } = makeTestFrame([makeProvider('Disk', {})]);
  frame.store.update({ currentProject: new vn.Project() });
  onTestFinished(renderHook(() => useWindowCloseGuard(frame)).unmount);
  expect(isAsked()).toBe(false);

  const field = document.body.appendChild(document.createElement('input'));
  field.addEventListener('focusout', edit);
  field.focus();
  expect(isAsked()).toBe(true);
});

it('asks to close the dialog of a pop-out first, instead of closing again and again', async () => {
  const { frame } = makeTestFrame([makeProvider('Disk', {})]);
  onTestFinished(renderHook(() => useWindowCloseGuard(frame)).unmount);
  const close = vi.spyOn(EditorWindow, 'close').mockReturnValue();
  const popOut = openPopOutWithDialog(frame);

  shell.saveAndClose();
  await expect.poll(() => popOut.focus).toHaveBeenCalledOnce();
  expect(frame.store.getState().snackMessage).not.toBeNull();
  expect(close).not.toHaveBeenCalled();

  popOut.document.body.replaceChildren();
  shell.saveAndClose();
  await expect.poll(() => close).toHaveBeenCalledOnce();
});

it("doesn't ask again when the user quits without saving, unless the window stays open or more is changed", async () => {
  const { frame, edit, answers } = makeTestFrame([makeProvider('Disk', {})]);
  frame.store.update({ currentProject: new vn.Project() });
  onTestFinished(renderHook(() => useWindowCloseGuard(frame)).unmount);
  const quitProgram = vi.spyOn(EditorWindow, 'quit').mockReturnValue();
  openPopOutWithDialog(frame);
  edit();
  const quitWithoutSaving = async () => {
    answers.push(1);
    await quit(frame);
  };
  await quitWithoutSaving();
  expect([isAsked(), isAsked()]).toEqual([false, true]);
  await quitWithoutSaving();
  edit();
  expect(isAsked()).toBe(true);
  expect(frame.getServices().unsavedChanges.getChangesCount()).toBe(2);

  // The window of an external editor asks by itself.
  externalEditorStore.update({ isOpen: true });
  onTestFinished(() => externalEditorStore.update({ isOpen: false }));
  await quit(frame);
  expect(quitProgram).toHaveBeenCalledTimes(3);
  expect(isAsked()).toBe(true);
});

it('asks while a save runs, and stays open to tell that it failed, unless the next one succeeds', async () => {
  const fileMetadata = { fileIdentifier: 'game.json' };
  const onSaveProject = vi.fn(async () => ({ wasSaved: true, fileMetadata }));
  const { frame, edit } = makeTestFrame([makeProvider('Disk', { onSaveProject })]);
  const { store } = frame;
  store.update({ currentProject: new vn.Project(), currentFileMetadata: { fileIdentifier: 'game.json' } });
  onTestFinished(renderHook(() => useWindowCloseGuard(frame)).unmount);
  const close = vi.spyOn(EditorWindow, 'close').mockReturnValue();
  close.mockClear();
  const saveAndClose = async (result: object, isSavingCopy = true) => {
    store.update({ isSavingProject: true, isSavingCopy });
    expect(isAsked()).toBe(true);
    shell.saveAndClose();
    store.update({ ...result, isSavingProject: false, isSavingCopy: false });
    await new Promise((resolve) => setTimeout(resolve));
  };
  await saveAndClose({});
  expect(close).not.toHaveBeenCalled();
  expect(isAsked()).toBe(false);
  await saveAndClose({ currentFileMetadata: { fileIdentifier: 'copy' } });
  expect(close).toHaveBeenCalledOnce();
  // A version that was to be restored has no changes, and still isn't saved.
  await saveAndClose({}, false);
  expect(close).toHaveBeenCalledOnce();
  edit();
  await saveAndClose({}, false);
  expect(onSaveProject).toHaveBeenCalledOnce();
  expect(close).toHaveBeenCalledTimes(2);
});
