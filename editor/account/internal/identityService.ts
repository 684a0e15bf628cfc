/** The client of the sign-in service. It is large, so it is only loaded where there are accounts. */

import { newUuid } from '@core/tables/uuid';
import { deleteApp, initializeApp } from '@firebase/app';
import {
  type Auth,
  browserLocalPersistence,
  connectAuthEmulator,
  indexedDBLocalPersistence,
  initializeAuth,
  inMemoryPersistence,
} from '@firebase/auth';
import { isLoopbackUrl } from '@foundation/browser/isLoopbackUrl';
import { ProductConfig, setting } from '@foundation/ProductConfig';

export {
  type AuthCredential,
  createUserWithEmailAndPassword,
  GithubAuthProvider,
  GoogleAuthProvider,
  OAuthProvider,
  onIdTokenChanged,
  sendEmailVerification,
  sendPasswordResetEmail,
  signInWithCredential,
  signInWithEmailAndPassword,
  signOut,
  updateCurrentUser,
  updateEmail,
} from '@firebase/auth';

const authenticationServiceConfig = {
  // The SDK wants a key, also where the service on this computer doesn't.
  apiKey: setting('AUTHENTICATION_API_KEY') || 'local',
  authDomain: setting('AUTHENTICATION_DOMAIN'),
  databaseURL: setting('AUTHENTICATION_DATABASE_URL'),
  projectId: setting('AUTHENTICATION_PROJECT_ID'),
  storageBucket: setting('AUTHENTICATION_STORAGE_BUCKET'),
  messagingSenderId: setting('AUTHENTICATION_MESSAGING_SENDER_ID'),
};

function connect(auth: Auth): Auth {
  const { servicesUrl } = ProductConfig;
  if (isLoopbackUrl(servicesUrl)) connectAuthEmulator(auth, servicesUrl, { disableWarnings: true });
  return auth;
}

/** Whoever signed in in an earlier run still is. */
export const startIdentityService = (): Auth =>
  connect(
    initializeAuth(initializeApp(authenticationServiceConfig), {
      persistence: [indexedDBLocalPersistence, browserLocalPersistence],
    }),
  );

/** Runs a login that concerns nobody else in the page until its user is taken over. */
export async function signInApart<Answer>(signIn: (auth: Auth) => Promise<Answer>): Promise<Answer> {
  const app = initializeApp(authenticationServiceConfig, newUuid());
  try {
    return await signIn(connect(initializeAuth(app, { persistence: inMemoryPersistence })));
  } finally {
    void deleteApp(app);
  }
}
