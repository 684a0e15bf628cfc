// @vitest-environment happy-dom
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it, vi } from 'vitest';
import { people } from '../../../services/people';
import { Authentication } from '../Authentication';
import { SignedInUser } from './SignedInUser';

vi.mock('./askProviderForToken', () => ({
  askProviderForToken: async () => ({ provider: 'google', data: { credential: 'ben@example.org' } }),
}));

await startTestServices();

it('obeys whoever cancels, signs out elsewhere, or is too late to cancel', async () => {
  const authentication = new Authentication();
  const user = new SignedInUser(authentication, async () => {});
  const stop = user.start();
  const { screens, store } = user;

  // The provider has given its token already.
  user.onOpenLoginDialog();
  const login = user.onLoginWithProvider('google');
  await store.waitFor(({ session }) => session !== null);
  user.closeDialog();
  await login;
  expect(store.getState().session).toBeNull();
  expect(screens.getState()).toMatchObject({ openedDialog: null, message: null, error: null });

  user.onOpenCreateAccountDialog();
  const form = {
    email: 'eve@example.org',
    password: 'eve-password',
    username: 'Eve',
    getNewsletterEmail: false,
  };
  const creation = user.onCreateAccount(form);
  user.closeDialog();
  expect(screens.getState().openedDialog).toEqual({ name: 'createAccount' });
  await creation;
  expect(screens.getState()).toMatchObject({ openedDialog: null, message: expect.stringContaining('Eve') });

  user.onOpenEditProfileDialog();
  await authentication.logout();
  expect(screens.getState().openedDialog).toBeNull();
  user.onOpenLoginDialog();
  await user.onLogin(people.ada);
  expect(store.getState().profile?.username).toBe('Ada');
  stop();
});
