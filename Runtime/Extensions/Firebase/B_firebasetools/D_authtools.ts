/*
 * Provides the sign-in and account functions that events call, on top of Firebase Authentication.
 * Actions with a `state` variable run through `tellFirebaseState`, which writes 'ok' or 'error'
 * when the work ends, so an error thrown on the way becomes a state. Getters answer at once, with
 * an empty string or false while nobody is signed in.
 */
import firebase from '@firebase/app-compat';
import type {} from '@firebase/auth-compat';
import { addGameCompanion, type Variable } from '@runtime/engine';
import { firebaseTools, tellFirebaseState } from './C_firebasetools';

const getUser = () => firebase.auth().currentUser;
/**
 * For work that can't go on without a user. The error is meant to be thrown inside
 * `tellFirebaseState`, which catches it.
 */
function needUser() {
  const user = getUser();
  if (!user) throw new Error('Nobody is signed in.');
  return user;
}

/** Events read it at any time, but the SDK only promises it. */
let token = '';
addGameCompanion(() => {
  // Without an app, the guarded service has no `onIdTokenChanged` to call.
  if (firebase.apps.length > 0)
    firebase.auth().onIdTokenChanged(async (user) => {
      // Signing out passes null, which empties the token. After a sign-in, the new token is there
      // only once the promise has resolved.
      token = (await user?.getIdToken()) ?? '';
    });
});

/**
 * Read as soon as the script loads, so the auth service must be loaded by then: the type import
 * above loads nothing. The guard copies these classes onto its own function.
 */
const { GoogleAuthProvider, FacebookAuthProvider, GithubAuthProvider, TwitterAuthProvider } = firebase.auth;
type Provider = Parameters<ReturnType<typeof firebase.auth>['signInWithPopup']>[0];
const providers: Record<string, new () => Provider> = {
  google: GoogleAuthProvider,
  facebook: FacebookAuthProvider,
  github: GithubAuthProvider,
  twitter: TwitterAuthProvider,
};
function makeProvider(name = '') {
  const Chosen = providers[name];
  if (!Chosen) throw new Error(`There is no sign-in with "${name}".`);
  return new Chosen();
}

const reauthenticate = (email: string, password: string) =>
  needUser().reauthenticateWithCredential(firebase.auth.EmailAuthProvider.credential(email, password));
/**
 * With a mail, the address changes only after the user follows the link in it, so 'ok' then means
 * that the mail was sent.
 */
const changeEmail = (newEmail: string, sendsMail: boolean) =>
  sendsMail ? needUser().verifyBeforeUpdateEmail(newEmail) : needUser().updateEmail(newEmail);

/** For actions that tell nobody how they ended. */
const warn = (error: Error) => console.warn(`Firebase: ${error.message}`);

firebaseTools['auth'] = {
  createAccountWithEmail: (email: string, password: string, state: Variable) =>
    tellFirebaseState(state, () => firebase.auth().createUserWithEmailAndPassword(email, password)),
  signInWithEmail: (email: string, password: string, state: Variable) =>
    tellFirebaseState(state, () => firebase.auth().signInWithEmailAndPassword(email, password)),
  signInWithProvider: (provider: string, state: Variable) =>
    tellFirebaseState(state, async () => firebase.auth().signInWithPopup(makeProvider(provider))),
  anonymSignIn: (state: Variable) => tellFirebaseState(state, () => firebase.auth().signInAnonymously()),
  isAuthenticated: () => getUser() !== null,
  token: () => token,

  userManagement: {
    isEmailVerified: () => getUser()?.emailVerified ?? false,
    getEmail: () => getUser()?.email ?? '',
    getCreationTime: () => getUser()?.metadata.creationTime ?? '',
    getLastLoginTime: () => getUser()?.metadata.lastSignInTime ?? '',
    getDisplayName: () => getUser()?.displayName ?? '',
    getPhoneNumber: () => getUser()?.phoneNumber ?? '',
    getUID: () => getUser()?.uid ?? '',
    getTenantID: () => getUser()?.tenantId ?? '',
    getRefreshToken: () => getUser()?.refreshToken ?? '',
    getPhotoURL: () => getUser()?.photoURL ?? '',
    // Without a user, the whole chain is skipped, including `catch`.
    sendVerificationEmail: () => void getUser()?.sendEmailVerification().catch(warn),
    setDisplayName: (displayName: string) => void getUser()?.updateProfile({ displayName }).catch(warn),
    setPhotoURL: (photoURL: string) => void getUser()?.updateProfile({ photoURL }).catch(warn),

    dangerous: {
      changeEmail: (email: string, password: string, newEmail: string, sendsMail: boolean, state: Variable) =>
        tellFirebaseState(state, async () => {
          // Firebase refuses sensitive changes when the last sign-in is too long ago, so the user
          // signs in again first.
          await reauthenticate(email, password);
          await changeEmail(newEmail, sendsMail);
        }),
      changeEmailProvider: (newEmail: string, sendsMail: boolean, state: Variable) =>
        tellFirebaseState(state, async () => {
          // Turns an id such as 'google.com' into the key 'google'. Without a linked provider, or
          // with one like 'password', `makeProvider` throws and the state becomes 'error'.
          const provider = needUser().providerData[0]?.providerId.replace('.com', '');
          await needUser().reauthenticateWithPopup(makeProvider(provider));
          await changeEmail(newEmail, sendsMail);
        }),
      changePassword: (
        email: string,
        password: string,
        newPassword: string,
        sendsMail: boolean,
        state: Variable,
      ) =>
        tellFirebaseState(state, async () => {
          // Each step waits for the one before, so a wrong password or a failed mail leaves the
          // old password in place.
          await reauthenticate(email, password);
          if (sendsMail) await needUser().sendEmailVerification();
          await needUser().updatePassword(newPassword);
        }),
    },
  },
};
