import { userApi } from '@editor/services/user';
import { t } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import {
  type AuthenticatedUser,
  type AuthenticatedUserState,
  signedOutState,
} from '../AuthenticatedUserContext';
import type { Authentication, SignedInIdentity } from '../Authentication';
import { type UserDataField, userDataFields, userDataLoads } from '../userData';

export type AccountDialog = { name: 'login' } | { name: 'createAccount' };

interface AccountDialogsState {
  opened: AccountDialog | null;
  /** An operation that was started in the dialog runs. */
  isBusy: boolean;
  /** Why the last one failed. */
  error: unknown;
  /** Shown for a moment at the bottom of the window. */
  message: string | null;
}

/** Loads what is known about the user, and operates on the account. */
export class SignedInUser implements AuthenticatedUser {
  readonly store = new Store<AuthenticatedUserState>({ ...signedOutState, loginState: null });
  readonly dialogs = new Store<AccountDialogsState>({
    opened: null,
    isBusy: false,
    error: null,
    message: null,
  });
  private profileLoad: Promise<void> = Promise.resolve();

  constructor(private readonly authentication: Authentication) {}

  /** Returns a function that ends it. */
  start = (): (() => void) => this.authentication.followUser((identity) => this.setIdentity(identity));

  private setIdentity(identity: SignedInIdentity | null): void {
    const { session, loginState } = this.store.getState();
    if (identity && identity.userId === session?.userId) {
      this.store.update({ session: identity });
      return;
    }
    if (!identity && !session && loginState === 'done') return;
    // Nothing of the former user stays.
    this.store.update({ ...signedOutState, session: identity, loginState: identity ? 'loggingIn' : 'done' });
    if (!identity) return;
    void this.refresh(...userDataFields);
    this.profileLoad = this.loadProfile(identity);
  }

  /** Whether the user is still signed in. Answers that arrive for another one are dropped. */
  private isCurrent = ({ userId }: SignedInIdentity): boolean =>
    this.store.getState().session?.userId === userId;

  private async loadProfile(session: SignedInIdentity): Promise<void> {
    try {
      const profile = await userApi('GET /user/:id', { path: { id: session.userId }, session });
      if (this.isCurrent(session)) this.store.update({ profile, loginState: 'done' });
    } catch (error) {
      console.error('Error while fetching the user profile:', error);
    }
  }

  refresh = async (...fields: UserDataField[]): Promise<void> => {
    const { session } = this.store.getState();
    if (!session) return;
    await Promise.all(
      fields.map(async (field) => {
        try {
          const value = await userDataLoads[field](session);
          if (this.isCurrent(session)) this.store.update({ [field]: value });
        } catch (error) {
          console.error(`Error while loading the ${field} of the user:`, error);
        }
      }),
    );
  };

  /** Runs what was started in a dialog. Its error is shown there. */
  private async run(operation: () => Promise<void>): Promise<void> {
    this.dialogs.update({ isBusy: true, error: null });
    try {
      await operation();
    } catch (error) {
      this.dialogs.update({ error });
    }
    this.dialogs.update({ isBusy: false });
  }

  onLogin = (form: { email: string; password: string }): Promise<void> =>
    this.run(async () => {
      await this.authentication.login(form);
      await this.profileLoad;
      const username = this.store.getState().profile?.username;
      const message = username ? t('👋 Good to see you {username}!', { username }) : t('👋 Good to see you!');
      this.dialogs.update({ opened: null, message });
    });

  onLogout = async (): Promise<void> => {
    await this.authentication.logout();
    this.dialogs.update({ message: t("You're now logged out") });
  };

  openDialog(opened: AccountDialog): void {
    if (hasService('user')) this.dialogs.update({ opened, error: null });
  }

  onOpenLoginDialog = (): void => this.openDialog({ name: 'login' });
  onOpenCreateAccountDialog = (): void => this.openDialog({ name: 'createAccount' });
  onCloudProjectsChanged = (): void => {};
}
