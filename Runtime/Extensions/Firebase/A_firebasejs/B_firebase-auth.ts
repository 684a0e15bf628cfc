/*
 * Loads Firebase Authentication and guards it: without a configuration, nobody is signed in.
 */
import '@firebase/auth-compat';
import { guardFirebaseService } from './A_firebase-base';

const calledByEvents = { signOut: async () => {}, sendPasswordResetEmail: async () => {} };
guardFirebaseService('auth', { currentUser: null, ...calledByEvents }, Object.keys(calledByEvents));
