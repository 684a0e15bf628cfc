import '@firebase/auth-compat';
import { guardFirebaseService } from './A_firebase-base';

guardFirebaseService('auth', {
  currentUser: null,
  signOut: async () => {},
  sendPasswordResetEmail: async () => {},
});
