// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { act, renderHook } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import { orderBuild } from './orderBuild';
import { type OnlineExportProps, useOnlineBuild } from './useOnlineBuild';

vi.stubGlobal('vn', createCoreLibrary());
vi.mock('./orderBuild', () => ({ orderBuild: vi.fn(async () => ({ id: 'new', status: 'complete' })) }));

const as = (userId: string) => ({ userId }) as SignedInIdentity;

it.each<[string, (SignedInIdentity | null)[], string | null]>([
  ['has verified the address', [as('ben')], 'ben'],
  ['has signed out', [null], null],
  ['has signed out and in again, and may have ordered again', [null, as('ben')], null],
  ['was followed by somebody else', [as('ann')], null],
])('lets nobody pay for a build but who launched it: the user %s', async (_, changes, payer) => {
  vi.mocked(orderBuild).mockClear();
  vi.spyOn(console, 'error').mockReturnValue();
  const showMessageBox = vi.spyOn(EditorWindow, 'showMessageBox').mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  const user = makeUser({ session: as('ben') });
  const props = {
    project: vn.ProjectHelper.createNewVNRTProject(),
    registration: { async registerGameIfNeeded() {} },
    async uploadGame() {
      for (const session of changes) user.store.update({ session });
      return 'key';
    },
    async refreshGameBuilds() {},
    setIsNavigationDisabled() {},
  } as unknown as OnlineExportProps;
  const { result } = renderHook(() => useOnlineBuild(props, 'cordova-build'), {
    wrapper: ({ children }) => <AuthenticatedUserContext value={user}>{children}</AuthenticatedUserContext>,
  });
  await act(() => result.current.order({ type: 'cordova-build' } as never, { payWithCredits: true }));
  expect(vi.mocked(orderBuild).mock.calls.map(([session]) => session)).toEqual(payer ? [as(payer)] : []);
  expect(showMessageBox).toHaveBeenCalledTimes(payer ? 0 : 1);
});
