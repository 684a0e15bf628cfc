// @vitest-environment happy-dom

import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { makeProvider, makeTestFrame, openFile } from '../project/testing/makeTestFrame';
import { useResourceAccess } from './useResourceAccess';

it('gets access to the files of the open project as soon as the user has logged in again', async () => {
  globalThis.vn = createCoreLibrary();
  const content = buildRichProject().save() as object;
  const onEnsureCanAccessResources = vi.fn(async () => {});
  const { frame } = makeTestFrame([
    makeProvider('Cloud', { onOpen: async () => ({ content }), onEnsureCanAccessResources }),
  ]);
  await openFile(frame, { fileIdentifier: 'moon' });
  const user = makeUser({});
  renderHook(() => useResourceAccess(frame), {
    wrapper: ({ children }) => <AuthenticatedUserContext value={user}>{children}</AuthenticatedUserContext>,
  });
  expect(onEnsureCanAccessResources).not.toHaveBeenCalled();
  act(() => user.store.update({ session: { userId: 'ada' } as SignedInIdentity }));
  expect(onEnsureCanAccessResources).toHaveBeenCalledOnce();
});
