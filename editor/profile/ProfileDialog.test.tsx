// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { WebApiError } from '@foundation/services/WebApiError';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { ProfileDialog } from './ProfileDialog';

test('a profile that cannot be loaded says why, and can be tried again', async () => {
  const session = {
    userId: 'ada',
    email: 'ada@example.org',
    emailVerified: true,
    getAuthorizationHeader: async () => 'Bearer token',
  };
  // The dialog turns the status 503 into the sentence awaited below. The session is needed as
  // well: without one, the dialog shows a login prompt or a placeholder and no error.
  const loadErrors = { profile: new WebApiError('/user/{id} of User API', 503, null, null) };
  // Resolves without changing the user, so the load error stays and a second attempt ends at the
  // same button.
  const onRefreshUserProfile = vi.fn(async () => {});
  renderWidget(
    <AuthenticatedUserContext value={{ ...makeUser({ session, loadErrors }), onRefreshUserProfile }}>
      <ProfileDialog onClose={() => {}} />
    </AuthenticatedUserContext>,
  );
  await screen.findByText(/The service has a problem at the moment/);
  // The first call comes from the dialog's effect on mounting, the second from the click.
  expect(onRefreshUserProfile).toHaveBeenCalledTimes(1);
  screen.getByRole('button', { name: 'Retry' }).click();
  expect(onRefreshUserProfile).toHaveBeenCalledTimes(2);
  // A placeholder replaces the button while a refresh runs, so the button has to be awaited.
  await screen.findByRole('button', { name: 'Retry' });
});
