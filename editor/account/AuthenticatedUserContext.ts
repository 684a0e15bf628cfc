import type { ProductListingData } from '@editor/services/shop';
import type { UserAccount, UserAccountChanges } from '@editor/services/user';
import { Store, useStoreValue } from '@foundation/Store';
import { createContext, useContext } from 'react';
import type { SignedInIdentity } from './Authentication';
import { signedOutData, type UserData, type UserDataField } from './userData';

export type LoginProviderName = 'google' | 'github' | 'apple';

export interface AccountCreationForm {
  email: string;
  password: string;
  /** May be empty. */
  username: string;
  getNewsletterEmail: boolean;
}

export interface EmailVerificationOptions {
  sendEmailAutomatically: boolean;
  /** For an address that got its e-mail a while ago. */
  showSendEmailButton: boolean;
}

/** A purchase that somebody else made for the user. */
export interface PurchaseClaim {
  productListingData: ProductListingData;
  purchaseId: string;
  claimableToken: string;
}

/** All that is known about the signed-in user, with a field for each row of `userData.ts`. */
export interface AuthenticatedUserState extends UserData {
  /** Null until it is known whether somebody is signed in; "done" once that and the profile are. */
  loginState: 'loggingIn' | 'done' | null;
  /** For calls of web services in the name of the user. Null while nobody is signed in. */
  session: SignedInIdentity | null;
  /** Null while nobody is signed in, and until it has loaded. */
  profile: UserAccount | null;
  /** Why fields couldn't be loaded. They are tried again, and keep what they had. */
  loadErrors: Partial<Record<UserDataField | 'profile', unknown>>;
  /** The purchase that is being claimed, which may wait for the user to log in. */
  claimedProductOptions: PurchaseClaim | null;
}

/**
 * The signed-in user, and the operations on the account. It is the same object for as long as the page lives, and its
 * store changes. Read that with `useAuthenticatedUser` in components, and with `store.getState()` in functions when they
 * run.
 */
export interface AuthenticatedUser {
  readonly store: Store<AuthenticatedUserState>;
  /** Loads these fields again. Never rejects: a field that can't be loaded keeps its value. */
  refresh(...fields: UserDataField[]): Promise<void>;
  onOpenLoginDialog(): void;
  onOpenCreateAccountDialog(): void;
  onOpenEditProfileDialog(): void;
  onOpenChangeEmailDialog(): void;
  onOpenEmailVerificationDialog(options: EmailVerificationOptions): void;
  /** Null when there is nothing to claim any more. */
  onOpenPurchaseClaimDialog(claim: PurchaseClaim | null): void;
  onLogout(): Promise<void>;
  /** Asked before the user logs out. The frame sets it: unsaved work in the cloud can't be saved afterwards. */
  mayLogOut: (() => Promise<boolean>) | null;
  /** Rejects when the profile can't be saved. */
  onEditProfile(changes: UserAccountChanges): Promise<void>;
  /** Loads the profile again, and whether the address was verified. */
  onRefreshUserProfile(): Promise<void>;
  /** Something was saved in the cloud. */
  onCloudProjectsChanged(): void;
}

export const signedOutState: AuthenticatedUserState = {
  ...signedOutData,
  loginState: 'done',
  session: null,
  profile: null,
  loadErrors: {},
  claimedProductOptions: null,
};

const doNothing = async (): Promise<void> => {};

/** What there is without a provider. */
export const signedOutUser: AuthenticatedUser = {
  store: new Store(signedOutState),
  refresh: doNothing,
  onOpenLoginDialog() {},
  onOpenCreateAccountDialog() {},
  onOpenEditProfileDialog() {},
  onOpenChangeEmailDialog() {},
  onOpenEmailVerificationDialog() {},
  onOpenPurchaseClaimDialog() {},
  onLogout: doNothing,
  mayLogOut: null,
  onEditProfile: doNothing,
  onRefreshUserProfile: doNothing,
  onCloudProjectsChanged() {},
};

export const AuthenticatedUserContext = createContext<AuthenticatedUser>(signedOutUser);

/** Renders the component only when the selected value changes: `useAuthenticatedUser(({ profile }) => profile)`. */
export const useAuthenticatedUser = <Value>(select: (user: AuthenticatedUserState) => Value): Value =>
  useStoreValue(useContext(AuthenticatedUserContext).store, select);
