// @vitest-environment happy-dom

import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { AuthenticationError } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import { CreateAccountDialog } from './CreateAccountDialog';

it('says no longer that a password is too short once it is changed', async () => {
  const props = {
    onClose() {},
    onGoToLogin() {},
    onCreateAccount: async () => {},
    onLoginWithProvider: async () => {},
    createAccountInProgress: false,
  };
  const show = (code: string) => (
    <AuthenticatedUserContext value={makeUser({})}>
      <CreateAccountDialog {...props} error={new AuthenticationError(code)} />
    </AuthenticatedUserContext>
  );
  const { user, rerender } = renderWidget(show('auth/weak-password'));
  const text = () => screen.queryByText(/^Use a longer password/);
  expect(text()).not.toBeNull();
  await user.type(screen.getByLabelText(/^Password/), 'x');
  expect(text()).toBeNull();
  rerender(show('auth/weak-password'));
  expect(text()).not.toBeNull();
});
