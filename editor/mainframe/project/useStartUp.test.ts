// @vitest-environment happy-dom
import { storagePreferences } from '@editor/storage/preferences';
import type { OpenedFile } from '@editor/storage/StorageProvider';
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { framePreferences } from '../state/preferences';
import { makeProvider, makeTestFrame } from './testing/makeTestFrame';
import { useStartUp } from './useStartUp';

/**
 * Its rejection takes loadJsExtensions into the catch branch, which stores the error as
 * genericError beside an empty list of results.
 */
const brokenLoader = {
  loadAllExtensions: () => Promise.reject(new Error('The folder is missing.')),
};

it.each([
  ['nothing loads them', undefined, 'No extension loader specified.'],
  ['they are not found', brokenLoader, 'The folder is missing.'],
])('reports that the editor has no extensions when %s', async (_, extensionsLoader, message) => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const { frame } = makeTestFrame([makeProvider('Disk', {})]);
  // The loader is set before the hook renders, because the effect reads it from the variant as
  // soon as it runs. With undefined, the error is thrown inside the same try, so both cases end in
  // the same state.
  Object.assign(frame.getServices().variant, { extensionsLoader });
  renderHook(() => useStartUp(frame));
  await expect.poll(() => frame.store.getState().extensionModules?.genericError?.message).toBe(message);
});

it('does not try again to open a project that was moved, or whose disk has not answered', async () => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  // Opening stays pending until the test calls this, like a disk that doesn't answer.
  let fail!: (error: Error) => void;
  const onOpen = vi.fn(
    () =>
      new Promise<OpenedFile>((_, reject) => {
        fail = reject;
      }),
  );
  const { frame } = makeTestFrame([makeProvider('Disk', { onOpen })]);
  const { preferences } = frame.getServices();
  const recentFile = { fileMetadata: { fileIdentifier: 'game.json' }, storageProviderName: 'Disk' };
  preferences.set(storagePreferences.recentProjectFiles, [recentFile]);
  // With this flag off, openFirstProject returns before it reaches the provider.
  preferences.set(framePreferences.hasProjectOpened, true);
  renderHook(() => useStartUp(frame));
  await expect.poll(() => onOpen.mock.calls.length).toBe(1);
  // The attempt is still pending here: the flag was cleared before it began, so an editor closed
  // at this moment wouldn't try again.
  expect(preferences.get(framePreferences.hasProjectOpened)).toBe(false);
  fail(new Error('It is missing.'));
  // This is set once the rejection was handled, so the last check sees the final value.
  await expect.poll(() => frame.store.getState().hasStartedUp).toBe(true);
  expect(preferences.get(framePreferences.hasProjectOpened)).toBe(false);
});
