// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { makeProvider, makeTestFrame } from './testing/makeTestFrame';
import { useStartUp } from './useStartUp';

const brokenLoader = {
  loadAllExtensions: () => Promise.reject(new Error('The folder is missing.')),
};

it.each([
  ['nothing loads them', undefined, 'No extension loader specified.'],
  ['they are not found', brokenLoader, 'The folder is missing.'],
])('reports that the editor has no extensions when %s', async (_, extensionsLoader, message) => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
  const { frame } = makeTestFrame([makeProvider('Disk', {})]);
  Object.assign(frame.getServices().variant, { extensionsLoader });
  renderHook(() => useStartUp(frame));
  await expect.poll(() => frame.store.getState().extensionModules?.genericError?.message).toBe(message);
});
