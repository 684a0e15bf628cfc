import { Store } from '@foundation/Store';
import {
  type AuthenticatedUser,
  type AuthenticatedUserState,
  signedOutState,
  signedOutUser,
} from '../AuthenticatedUserContext';

/** Returns a user of whom this is known, for tests without the sign-in of the editor. */
export const makeUser = (state: Partial<AuthenticatedUserState>): AuthenticatedUser => ({
  ...signedOutUser,
  store: new Store<AuthenticatedUserState>({ ...signedOutState, ...state }),
});
