// @vitest-environment happy-dom
import {
  AuthenticatedUserContext,
  type AuthenticatedUserState,
  signedOutState,
  signedOutUser,
} from '@editor/account/AuthenticatedUserContext';
import { Store } from '@foundation/Store';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import { TeachingResourcesSection } from './TeachingResourcesSection';

it('keeps the form open while the address is none', async () => {
  const session = { userId: 'ben' } as AuthenticatedUserState['session'];
  const store = new Store<AuthenticatedUserState>({ ...signedOutState, session });
  const { user } = renderWidget(
    <AuthenticatedUserContext value={{ ...signedOutUser, store }}>
      <TeachingResourcesSection />
    </AuthenticatedUserContext>,
  );
  await user.type(screen.getByLabelText(/First name/), 'Ben');
  await user.type(screen.getByLabelText(/Last name/), 'Bright');
  await user.type(screen.getByLabelText(/Email/), 'nowhere{Enter}');
  expect(screen.getByText('Invalid email address.')).toBeTruthy();
});
