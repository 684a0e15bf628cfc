import type { UserAccount } from '@editor/services/user';
import { Store, useStoreValue } from '@foundation/Store';
import { createContext, useContext } from 'react';
import type { SignedInIdentity } from './Authentication';
import { noUserData, type UserData, type UserDataField } from './userData';

/** All that is known about the signed-in user, with a field for each row of `userData.ts`. */
export interface AuthenticatedUserState extends UserData {
  /** Null until it is known whether somebody is signed in; "done" once that and the profile are. */
  loginState: 'loggingIn' | 'done' | null;
  /** For calls of web services in the name of the user. Null while nobody is signed in. */
  session: SignedInIdentity | null;
  /** Null while nobody is signed in, and until it has loaded. */
  profile: UserAccount | null;
}

/**
 * The signed-in user, and the operations on the account. It is the same object for as long as the page lives, and its
 * store changes. Read that with `useAuthenticatedUser` in components, and with `store.getState()` in functions when they run.
 */
export interface AuthenticatedUser {
  readonly store: Store<AuthenticatedUserState>;
  /** Loads these fields again. Never rejects: a field that can't be loaded keeps its value. */
  refresh(...fields: UserDataField[]): Promise<void>;
  onLogin(form: { email: string; password: string }): Promise<void>;
  onLogout(): Promise<void>;
  onOpenLoginDialog(): void;
  onOpenCreateAccountDialog(): void;
  /** Something was saved in the cloud. */
  onCloudProjectsChanged(): void;
}

export const signedOutState: AuthenticatedUserState = {
  ...noUserData,
  loginState: 'done',
  session: null,
  profile: null,
};

/** What there is without a provider. */
export const signedOutUser: AuthenticatedUser = {
  store: new Store(signedOutState),
  async refresh() {},
  async onLogin() {},
  async onLogout() {},
  onOpenLoginDialog() {},
  onOpenCreateAccountDialog() {},
  onCloudProjectsChanged() {},
};

export const AuthenticatedUserContext = createContext<AuthenticatedUser>(signedOutUser);

/** Renders the component only when the selected value changes: `useAuthenticatedUser(({ profile }) => profile)`. */
export const useAuthenticatedUser = <Value>(select: (user: AuthenticatedUserState) => Value): Value =>
  useStoreValue(useContext(AuthenticatedUserContext).store, select);
