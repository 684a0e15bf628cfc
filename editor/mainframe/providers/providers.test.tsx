// @vitest-environment happy-dom

import { UnsavedChangesContext, useHasUnsavedChanges } from '@editor/project/UnsavedChangesContext';
import { UnsavedChangesProvider } from '@editor/project/UnsavedChangesProvider';
import { RouterContext } from '@editor/workbench/RouterContext';
import { act, cleanup, renderHook } from '@testing-library/react';
import { type ReactNode, useContext } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { RouterProvider } from './RouterProvider';

// Unmounts what a test has rendered, so the next one starts with an empty document.
afterEach(cleanup);

it('counts the changes since the last save, and only renders for the first', () => {
  // The clock stands still at 1000 until the test moves it, which makes the times below exact.
  vi.useFakeTimers({ now: 1000 });
  let rendersCount = 0;
  const { result } = renderHook(
    () => {
      rendersCount++;
      useHasUnsavedChanges();
      return useContext(UnsavedChangesContext);
    },
    { wrapper: UnsavedChangesProvider },
  );
  // `act` lets React finish its updates, so the number of renders is settled before it is
  // compared.
  const change = () => act(() => result.current.triggerUnsavedChanges());
  for (let times = 0; times < 3; times++) change();
  // Three changes but two renders: the first one on mounting, the second when the first change
  // turns "unsaved" on. The other two changes only raise the count.
  expect([result.current.getChangesCount(), rendersCount]).toEqual([3, 2]);
  act(() => result.current.sealUnsavedChanges());
  expect(result.current.getTimeOfFirstChangeSinceLastSave()).toBeNull();
  // A later time shows that the first change after sealing gets its own time, 2000, and not the
  // 1000 of the earlier changes.
  vi.setSystemTime(2000);
  change();
  expect(result.current.getTimeOfFirstChangeSinceLastSave()).toBe(2000);
  expect(result.current.getChangesCount()).toBe(1);
  vi.useRealTimers();
});

it('keeps what the editor was asked to show in the URL, until it is shown', () => {
  // Done before rendering, so that the provider finds the arguments in the URL from the start.
  window.history.replaceState(null, '', '?initial-dialog=create&other=1');
  const wrapper = ({ children }: { children: ReactNode }) => <RouterProvider>{children}</RouterProvider>;
  const { result } = renderHook(() => useContext(RouterContext), { wrapper });
  expect(result.current.routeArguments).toEqual({ 'initial-dialog': 'create', other: '1' });
  act(() => result.current.removeRouteArguments(['initial-dialog']));
  expect(window.location.search).toBe('?other=1');
  // The route's name ends up under `initial-dialog`, its arguments are added, and `other` stays
  // because nothing removed it.
  act(() => result.current.navigateToRoute('store', { 'asset-pack': 'sea' }));
  expect(result.current.routeArguments).toEqual({
    other: '1',
    'asset-pack': 'sea',
    'initial-dialog': 'store',
  });
  // Looks for a part of the query only, so the order of the arguments doesn't matter.
  expect(window.location.search).toContain('asset-pack=sea');
});
