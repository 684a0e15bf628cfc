// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { type AuthenticatedUser, AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import type { Build } from '@editor/services/build';
import { WebApiError } from '@foundation/services/WebApiError';
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { orderBuild } from './orderBuild';
import { type OnlineExportProps, useOnlineBuild } from './useOnlineBuild';

// `openScreen` makes its project with this global, which the editor's code expects as well.
vi.stubGlobal('vn', createCoreLibrary());
// By default an order gives a build that has already ended. A test that needs a pending one
// overrides this once.
vi.mock('./orderBuild', () => ({ orderBuild: vi.fn(async () => ({ id: 'new', status: 'complete' })) }));
// Asking for a build gives a 404, as for one that was deleted. The timeout lets the answer come in
// a later task, like that of a real request, and not while the order is still being handled.
vi.mock('@editor/services/build', () => ({
  async buildApi() {
    await new Promise((resolve) => setTimeout(resolve));
    throw new WebApiError('The service', 404, null, null);
  },
}));

const as = (userId: string) => ({ userId }) as SignedInIdentity;

/** Somebody on the export screen, in whose session something happens while the game is uploaded. */
function openScreen(user: AuthenticatedUser, duringUpload = () => {}) {
  // Just the members that the hook uses on this path, hence the cast.
  const props = {
    project: vn.ProjectHelper.createNewVNRTProject(),
    registration: { async registerGameIfNeeded() {} },
    async uploadGame() {
      // Runs between the moment the hook reads the session and the moment it orders the build.
      duringUpload();
      return 'key';
    },
    async refreshGameBuilds() {},
    setIsNavigationDisabled() {},
  } as unknown as OnlineExportProps;
  // The hook reads the user from the context, so it is rendered inside a provider.
  return renderHook(() => useOnlineBuild(props, 'cordova-build'), {
    wrapper: ({ children }) => <AuthenticatedUserContext value={user}>{children}</AuthenticatedUserContext>,
  }).result;
}

it('lets nobody pay for a build but who launched it', async () => {
  // Forgets the calls of other tests but keeps the default answer.
  vi.mocked(orderBuild).mockClear();
  const session = as('ben');
  const user = makeUser({ session });
  // Ann takes over the session during Ben's upload. The order still has to go out with Ben's.
  const result = openScreen(user, () => user.store.update({ session: as('ann') }));
  await act(() => result.current.order({ type: 'cordova-build' } as never, { payWithCredits: true }));
  expect(vi.mocked(orderBuild).mock.calls.map(([payer]) => payer)).toEqual([session]);
});

it('can be launched again once its build was deleted', async () => {
  // Only a pending build is followed further, so the watcher asks for it and gets the 404.
  const pending = { id: 'new', status: 'pending', createdAt: Date.now() } as Build;
  vi.mocked(orderBuild).mockResolvedValueOnce(pending);
  const result = openScreen(makeUser({ session: as('ben') }));
  await act(() => result.current.order({ type: 'cordova-build' } as never));
  // The deletion arrives after the order has ended, so the state is polled. Once the result is
  // forgotten, `build` is null and nothing blocks another launch.
  await expect.poll(() => result.current).toMatchObject({ build: null, isBusy: false, isExporting: false });
});
