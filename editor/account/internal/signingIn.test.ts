// @vitest-environment happy-dom
import { startTestServices } from '@editor/services/testing/startTestServices';
import { NotLoggedInError } from '@foundation/services/WebApiError';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { Authentication, type SignedInIdentity } from '../Authentication';
import { SignedInUser } from './SignedInUser';

vi.mock('./askProviderForToken', () => ({
  askProviderForToken: async () => ({ provider: 'google', data: { credential: 'ben@example.org' } }),
}));

/**
 * The tests talk to this one instance, and what they change in `services.state` isn't put back in
 * their bodies: the last one disables `people.ben` and shortens the life of tokens. Mind that when
 * adding or reordering tests.
 */
const services = await startTestServices();

it('obeys whoever cancels, signs out elsewhere, or is too late to cancel', async () => {
  const authentication = new Authentication();
  const user = new SignedInUser(authentication, async () => {});
  const stop = user.start();
  const { screens, store } = user;

  // The service has let the user in already. What waited for the login must not be activated after all.
  for (const logIn of [() => user.onLoginWithProvider('google'), () => user.onLogin(people.ada)]) {
    // Without a session, `setIdentity` carries this claim over into the new login. That is why
    // cancelling has to drop it explicitly.
    user.onOpenPurchaseClaimDialog({ purchaseId: 'p', claimableToken: 't', productListingData: {} as never });
    user.onOpenLoginDialog();
    const login = logIn();
    // The session is in the store as soon as the identity arrives, while the profile is still
    // loading. Closing the dialog now therefore cancels a login that the service has already
    // granted.
    await store.waitFor(({ session }) => session !== null);
    user.closeDialog();
    // Checked before the next await: the claim must be gone at once, not only after the sign-out.
    expect(store.getState().claimedProductOptions).toBeNull();
    await login;
    expect(store.getState().session).toBeNull();
    expect(screens.getState()).toMatchObject({ openedDialog: null, message: null, error: null });
  }

  user.onOpenCreateAccountDialog();
  const form = {
    email: 'eve@example.org',
    password: 'eve-password',
    username: 'Eve',
    getNewsletterEmail: false,
  };
  const creation = user.onCreateAccount(form);
  // An account that is being created can't be cancelled, so the dialog stays open until the
  // creation ends.
  user.closeDialog();
  expect(screens.getState().openedDialog).toEqual({ name: 'createAccount' });
  await creation;
  expect(screens.getState()).toMatchObject({ openedDialog: null, message: expect.stringContaining('Eve') });

  user.onOpenEditProfileDialog();
  // This bypasses `user.onLogout`, so the record sees a session that ended without the user's
  // wish. The open dialog must go, and a message must say why.
  await authentication.logout(store.getState().session!);
  expect(screens.getState()).toMatchObject({
    openedDialog: null,
    message: expect.stringContaining('no longer logged in'),
  });
  user.onOpenLoginDialog();
  await user.onLogin(people.ada);
  expect(store.getState().profile?.username).toBe('Ada');
  stop();
});

it('lets in whoever logs in after a login that was cancelled, however late its answer comes', async () => {
  const authentication = new Authentication();
  // The spy still calls the real method. It only keeps the promise of each call, which is needed
  // below.
  const login = vi.spyOn(authentication, 'login');
  const user = new SignedInUser(authentication, async () => {});
  const stop = user.start();
  let answer = () => {};
  const isAnswered = new Promise<undefined>((resolve) => {
    answer = () => resolve(undefined);
  });
  let isFirst = true;
  // Holds up the first password login until `answer` is called, and lets later ones through.
  // `isFirst` also tells the test that the request has reached the service.
  services.disturb(async (path) => {
    if (!path.includes('signInWithPassword') || !isFirst) return undefined;
    isFirst = false;
    return isAnswered;
  });
  user.onOpenLoginDialog();
  const cancelled = user.onLogin(people.ada);
  await expect.poll(() => isFirst).toBe(false);
  user.closeDialog();
  await expect.poll(() => user.screens.getState().isBusy).toBe(false);
  user.onOpenLoginDialog();
  await user.onLogin(people.cleo);
  // Ada's answer is released only now that Cleo is signed in, the moment at which it could replace
  // her session.
  answer();
  await cancelled;
  // The first call is Ada's. Its promise rejects, whereas `onLogin` above resolves, since a
  // cancelled login is no error for the user.
  await expect(login.mock.results[0]!.value).rejects.toThrow();
  services.workAgain();
  expect(user.store.getState().session?.userId).toBe(people.cleo.id);
  await user.onLogout();
  stop();
});

it('changes an address or deletes an account though the answer gets lost, and closes projects before a deletion', async () => {
  const user = new SignedInUser(new Authentication(), async () => {});
  const stop = user.start();
  await user.onLogin(people.dan);
  services.failNext('user PATCH /user/:id', 'connection ends');
  await user.onChangeEmail({ email: 'daniel@example.org' });
  expect(services.state.accounts.get(people.dan.id)?.email).toBe('daniel@example.org');
  // A refusal here must stop the deletion before the account is touched; null, set below, means
  // that nobody objects.
  user.mayLogOut = async () => false;
  await user.onDeleteAccount();
  expect(services.state.accounts.has(people.dan.id)).toBe(true);
  user.mayLogOut = null;
  // The editor can't tell from the lost answer whether the account is gone, yet it must report
  // success and end the session.
  services.failNext('user DELETE /user/:id', 'answer is lost');
  await user.onDeleteAccount();
  expect(services.state.accounts.has(people.dan.id)).toBe(false);
  expect(user.screens.getState()).toMatchObject({ error: null, message: 'Your account has been deleted!' });
  expect(user.store.getState().session).toBeNull();
  stop();
});

it('makes no account of empty fields', async () => {
  const authentication = new Authentication();
  // The first row lacks both fields and expects the code for the address, so that one is checked
  // first.
  for (const [form, code] of [
    [{ email: '', password: '' }, 'auth/missing-email'],
    [{ email: 'fay@example.org', password: '' }, 'auth/missing-password'],
  ] as const)
    await expect(authentication.createAccount(form)).rejects.toMatchObject({ code });
});

it('says when no e-mail to reset a password can be sent, but not whose address is known', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const user = new SignedInUser(new Authentication(), async () => {});
  // Resolves although nobody has this address: a rejection would reveal which addresses have
  // accounts.
  await user.onResetPassword({ email: 'nobody@example.org' });
  services.failNext('identity accounts:sendOobCode', new Refusal(400, 'TOO_MANY_ATTEMPTS_TRY_LATER'));
  const refused = user.onResetPassword(people.ada);
  await expect(refused).rejects.toMatchObject({ code: 'auth/too-many-requests' });
});

it('lets nobody act for a user who has left, also when they are back, and logs nobody else out', async () => {
  const authentication = new Authentication();
  let session: SignedInIdentity | null = null;
  authentication.followUser((identity) => {
    session = identity;
  });
  const signIn = async (person: { email: string; password: string }) => {
    await authentication.login(person);
    return session!;
  };
  const former = await signIn(people.cleo);
  // Ada replaces Cleo without a logout in between, so `former` is outdated while somebody else is
  // signed in.
  const next = await signIn(people.ada);
  await authentication.logout(former);
  expect(await next.getAuthorizationHeader()).toContain('Bearer');
  await signIn(people.cleo);
  // Cleo is back with the same user ID, but an identity belongs to one sign-in and doesn't revive
  // with the next.
  await expect(former.getAuthorizationHeader()).rejects.toBeInstanceOf(NotLoggedInError);
  await authentication.logout(session!);
});

it('ends the session of a disabled account', async () => {
  const authentication = new Authentication();
  const session = new Promise<SignedInIdentity>((resolve) =>
    authentication.followUser((identity) => identity && resolve(identity)),
  );
  // Set before the login, so that its token is about to expire. The header then needs a new token,
  // which a disabled account doesn't get; a token with a long life would hide that.
  services.state.tokenLifetimeSeconds = 1;
  await authentication.login(people.ben);
  services.state.identities.get(people.ben.id)!.isDisabled = true;
  await expect((await session).getAuthorizationHeader()).rejects.toBeInstanceOf(NotLoggedInError);
});
