import type { UserAccountChanges } from '@editor/services/user';
import { userApi } from '@editor/services/user';
import { i18n, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { Store } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import type {
  AccountCreationForm,
  AuthenticatedUser,
  LoginProviderName,
  PurchaseClaim,
} from '../AuthenticatedUserContext';
import type { Authentication, SignedInIdentity } from '../Authentication';
import type { UserDataField } from '../userData';
import { askProviderForToken } from './askProviderForToken';
import { createAccountRecord, UserRecord } from './UserRecord';

export type AccountDialog = { name: 'login' } | { name: 'createAccount' };

interface AccountScreensState {
  openedDialog: AccountDialog | null;
  /** An operation that was started in the dialog runs. */
  isBusy: boolean;
  /** Why the last one failed. */
  error: unknown;
  /** Shown for a moment at the bottom of the window. */
  message: string | null;
}

const providerLabels: Record<LoginProviderName, string> = {
  google: 'Google',
  github: 'GitHub',
  apple: 'Apple',
};

/** The operations on the account, and the state of the dialogs that start them. */
export class SignedInUser implements AuthenticatedUser {
  readonly screens = new Store<AccountScreensState>({
    openedDialog: null,
    isBusy: false,
    error: null,
    message: null,
  });
  private readonly record: UserRecord;
  private providerLogin: AbortController | null = null;

  constructor(
    private readonly authentication: Authentication,
    cleanUpAfterLogout: () => Promise<unknown>,
  ) {
    this.record = new UserRecord(authentication, hasService('user'), cleanUpAfterLogout);
  }

  get store() {
    return this.record.store;
  }

  start = (): (() => void) => this.record.start();
  refresh = (...fields: UserDataField[]): Promise<void> => this.record.refresh(...fields);

  private getSession(): SignedInIdentity {
    const { session } = this.store.getState();
    if (!session) throw new Error('User is not authenticated.');
    return session;
  }

  // ------------------------------------------------------------------------------------------------ Dialogs

  openDialog(openedDialog: AccountDialog): void {
    if (hasService('user')) this.screens.update({ openedDialog, error: null });
  }

  closeDialog = (): void => {
    this.providerLogin?.abort();
    this.screens.update({ openedDialog: null, error: null });
    // A claim that waited for the login is given up with it.
    if (!this.store.getState().session) this.onOpenPurchaseClaimDialog(null);
  };

  onOpenLoginDialog = (): void => this.openDialog({ name: 'login' });
  onOpenCreateAccountDialog = (): void => this.openDialog({ name: 'createAccount' });
  onOpenPurchaseClaimDialog = (claimedProductOptions: PurchaseClaim | null): void =>
    this.store.update({ claimedProductOptions });

  /** Runs what was started in a dialog, which shows the error. Returns whether it succeeded. */
  private async run(operation: () => Promise<unknown>): Promise<boolean> {
    this.screens.update({ isBusy: true, error: null });
    try {
      await operation();
      return true;
    } catch (error) {
      this.screens.update({ error });
      return false;
    } finally {
      this.screens.update({ isBusy: false });
    }
  }

  private greet(withName: string, without: string): void {
    const username = this.store.getState().profile?.username;
    const message = username ? t(withName, { username }) : t(without);
    this.screens.update({ openedDialog: null, message });
  }

  // ------------------------------------------------------------------------------------------------ Logging in

  onLogin = async (form: { email: string; password: string }): Promise<void> => {
    if (await this.run(() => this.record.signIn(() => this.authentication.login(form))))
      this.greet('👋 Good to see you {username}!', '👋 Good to see you!');
  };

  /** Logs in with the account of another service, or creates one here for it. */
  onLoginWithProvider = async (provider: LoginProviderName): Promise<void> => {
    const login = new AbortController();
    this.providerLogin = login;
    const logIn = async () =>
      this.authentication.loginWithToken(await askProviderForToken(provider, login.signal));
    if (await this.run(() => this.record.signIn(logIn)))
      this.greet('👋 Good to see you {username}!', '👋 Good to see you!');
    else if (login.signal.aborted) this.screens.update({ error: null });
    else this.showProviderError(provider);
    if (this.providerLogin === login) this.providerLogin = null;
  };

  private showProviderError(provider: LoginProviderName): void {
    const { error } = this.screens.getState();
    // The dialog explains this one.
    if (Object(error).code === 'auth/account-exists-with-different-credential') return;
    this.screens.update({ error: null });
    showErrorBox({
      message: t(
        'An error occurred while logging in with provider {provider}. Please check your internet connection or try again later.',
        { provider: providerLabels[provider] },
      ),
      rawError: error,
      errorId: 'login-with-provider',
      doNotReport: true,
    });
  }

  onCreateAccount = async (form: AccountCreationForm): Promise<void> => {
    const create = async () => {
      await this.authentication.createAccount(form);
      // The account exists. A record that couldn't be made is made with the next login.
      await createAccountRecord(this.getSession(), form).catch((error) =>
        console.error('Error while creating user:', error),
      );
    };
    if (await this.run(() => this.record.signIn(create)))
      this.greet('👋 Welcome to Varnoth {username}!', '👋 Welcome to Varnoth!');
  };

  /** Says nothing about a failure, which would tell strangers who has an account. */
  onResetPassword = async ({ email }: { email: string }): Promise<void> => {
    await this.authentication
      .sendPasswordReset(email)
      .catch((error) => console.error('The e-mail to reset a password was not sent:', error));
  };

  onLogout = async (): Promise<void> => {
    await this.authentication.logout();
    await this.record.cleaning;
    this.screens.update({ openedDialog: null, message: t("You're now logged out") });
  };

  // ------------------------------------------------------------------------------------------------ The account

  onEditProfile = async (changes: UserAccountChanges): Promise<void> => {
    const session = this.getSession();
    const body = { ...changes, appLanguage: i18n.locale };
    const isSaved = await this.run(() =>
      userApi('PATCH /user/:id', { path: { id: session.userId }, session, body }),
    );
    if (!isSaved) throw this.screens.getState().error;
    await this.record.loadProfile();
  };

  onRefreshUserProfile = async (): Promise<void> => {
    await this.authentication.reloadUser();
    await this.record.loadProfile();
  };

  onSendEmailVerification = (): Promise<void> => this.authentication.sendEmailVerification();

  onChangeEmail = async ({ email }: { email: string }): Promise<void> => {
    const change = async () => {
      await this.authentication.changeEmail(email);
      const session = this.getSession();
      await userApi('PATCH /user/:id', { path: { id: session.userId }, session, body: { email } });
      await this.record.loadProfile();
    };
    if (await this.run(change)) this.closeDialog();
  };

  onDeleteAccount = async (): Promise<void> => {
    const session = this.getSession();
    const remove = async () => {
      await userApi('DELETE /user/:id', { path: { id: session.userId }, session });
      await this.authentication.logout();
      await this.record.cleaning;
    };
    if (await this.run(remove))
      this.screens.update({ openedDialog: null, message: t('Your account has been deleted!') });
  };

  // ------------------------------------------------------------------------------------------------ What changed elsewhere

  onCloudProjectsChanged = (): void => void this.refresh('cloudProjects');
  onPurchaseSuccessful = (): Promise<void> =>
    this.refresh(
      'receivedAssetPacks',
      'receivedAssetShortHeaders',
      'receivedGameTemplates',
      'receivedBundles',
    );
}
