import { createContext } from 'react';

export interface AuthenticatedUserProfile {
  id: string;
  username: string | null;
}

/** The signed-in user and the account operations. */
export interface AuthenticatedUser {
  authenticated: boolean;
  /** "done" once it is known whether somebody is signed in. */
  loginState: 'loggingIn' | 'done';
  profile: AuthenticatedUserProfile | null;
  getAuthorizationHeader(): Promise<string>;
  /** Something was saved in the cloud. */
  onCloudProjectsChanged(): void;
  onOpenLoginDialog(): void;
  onOpenCreateAccountDialog(): void;
}

export const signedOutUser: AuthenticatedUser = {
  authenticated: false,
  loginState: 'done',
  profile: null,
  getAuthorizationHeader: () => Promise.reject(new Error('Nobody is signed in.')),
  onCloudProjectsChanged() {},
  onOpenLoginDialog() {},
  onOpenCreateAccountDialog() {},
};

export const AuthenticatedUserContext = createContext<AuthenticatedUser>(signedOutUser);
