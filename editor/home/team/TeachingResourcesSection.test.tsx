// @vitest-environment happy-dom
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { makeUser } from '@editor/account/testing/makeUser';
import { screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it } from 'vitest';
import { TeachingResourcesSection } from './TeachingResourcesSection';

// Both names are filled in, so the address alone holds the form back. Had the request started, the
// loading placeholder would have replaced the field together with its message.
it('keeps the form open while the address is none', async () => {
  const session = { userId: 'ben' } as SignedInIdentity;
  const { user } = renderWidget(
    <AuthenticatedUserContext value={makeUser({ session })}>
      <TeachingResourcesSection />
    </AuthenticatedUserContext>,
  );
  await user.type(screen.getByLabelText(/First name/), 'Ben');
  await user.type(screen.getByLabelText(/Last name/), 'Bright');
  // Enter submits while the field keeps the focus, so the message comes from the check at
  // submission, not from the one on blur.
  await user.type(screen.getByLabelText(/Email/), 'nowhere{Enter}');
  expect(screen.getByText('Invalid email address.')).toBeTruthy();
});
