// @vitest-environment happy-dom

import {
  AuthenticatedUserContext,
  type AuthenticatedUserState,
  signedOutState,
  signedOutUser,
} from '@editor/account/AuthenticatedUserContext';
import { Store } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { CoursePurchaseDialog } from './CoursePurchaseDialog';

vi.mock('@editor/services/shop', () => ({
  getCheckoutUrl: () => 'https://shop.example/pay',
  shopApi: vi.fn(),
}));

afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const listing = { id: 'design', name: 'Game design', prices: [{ name: 'default', usageType: 'default' }] };

async function continueToPayment(refreshed: Partial<AuthenticatedUserState>, leaves = false) {
  const openExternalURL = vi.spyOn(EditorWindow, 'openExternalURL').mockReturnValue();
  openExternalURL.mockClear();
  const profile = { id: 'ada', email: 'ada@example.com' };
  const store = new Store({
    ...signedOutState,
    profile,
    coursePurchases: [],
  } as never as AuthenticatedUserState);
  const refresh = async () => store.update(refreshed);
  const { unmount } = render(
    <AuthenticatedUserContext value={{ ...signedOutUser, store, refresh }}>
      <CoursePurchaseDialog
        course={{ isLocked: true } as never}
        listing={listing as never}
        onClose={() => {}}
      />
    </AuthenticatedUserContext>,
  );
  await act(async () => {
    fireEvent.click(screen.getByText('Continue'));
    if (leaves) unmount();
  });
  return openExternalURL.mock.calls.length;
}

it('asks for a payment only when none is made, and the user still wants to', async () => {
  expect(await continueToPayment({})).toBe(1);
  cleanup();
  expect(await continueToPayment({}, true)).toBe(0);
  expect(await continueToPayment({ coursePurchases: [{ productId: 'design' }] as never })).toBe(0);
  // It is bought, but the course is still locked.
  screen.getByText('Waiting for the purchase confirmation...');
  cleanup();
  expect(await continueToPayment({ loadErrors: { coursePurchases: new Error('No connection') } })).toBe(0);
});
