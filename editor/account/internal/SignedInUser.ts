import { reloadIfFailed } from '@editor/services/lostAnswers';
import type { FollowCheck, UserAccount, UserAccountChanges } from '@editor/services/user';
import { userApi } from '@editor/services/user';
import { i18n, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { Store } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import {
  extractWebApiError,
  getServiceErrorText,
  isRefused,
  NotLoggedInError,
} from '@foundation/services/WebApiError';
import type {
  AccountCreationForm,
  AuthenticatedUser,
  EmailVerificationOptions,
  LoginProviderName,
  PurchaseClaim,
} from '../AuthenticatedUserContext';
import type { Authentication, SignedInIdentity } from '../Authentication';
import type { CommunityFollow } from '../community/communityLinkFields';
import type { UserDataField } from '../userData';
import { askProviderForToken } from './askProviderForToken';
import { UserRecord } from './UserRecord';

export type AccountDialog =
  | { name: 'login' | 'createAccount' | 'editProfile' | 'changeEmail' }
  | ({ name: 'verifyEmail' } & EmailVerificationOptions);

const isForLogin = (dialog: AccountDialog | null): boolean =>
  dialog?.name === 'login' || dialog?.name === 'createAccount';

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

const reminderDelayMs = 1000;
/** For so long after its creation, an account has just got its e-mail. */
const newAccountMs = 10_000;

/** The operations on the account, and the state of the dialogs that start them. */
export class SignedInUser implements AuthenticatedUser {
  readonly screens = new Store<AccountScreensState>({
    openedDialog: null,
    isBusy: false,
    error: null,
    message: null,
  });
  private readonly record: UserRecord;
  /** It ends when the user closes the dialog. */
  private latestLogin: AbortController | null = null;
  private isCreatingAccount = false;
  /** For which the user was reminded, if that was necessary. */
  private checkedProfile: UserAccount | null = null;
  /** The user has closed the dialog about it. */
  private knowsAboutVerification = false;
  private reminderTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly authentication: Authentication,
    cleanUpAfterLogout: (userId: string, hasLoggedOut: boolean) => Promise<unknown>,
  ) {
    this.record = new UserRecord(authentication, hasService('user'), (userId, hasLoggedOut) => {
      this.closeScreensOfFormerUser(hasLoggedOut);
      return cleanUpAfterLogout(userId, hasLoggedOut);
    });
  }

  get store() {
    return this.record.store;
  }

  start = (): (() => void) => {
    const stop = this.record.start();
    const stopReminding = this.store.subscribe(this.remindOfVerification);
    return () => {
      stop();
      stopReminding();
      clearTimeout(this.reminderTimer);
    };
  };

  refresh = (...fields: UserDataField[]): Promise<void> => this.record.refresh(...fields);

  private getSession(): SignedInIdentity {
    const { session } = this.store.getState();
    if (!session) throw new NotLoggedInError();
    return session;
  }

  // ------------------------------------------------------------------------------------------------ Dialogs

  openDialog(openedDialog: AccountDialog): void {
    if (hasService('user')) this.screens.update({ openedDialog, error: null });
  }

  closeDialog = (): void => {
    // It can't be taken back.
    if (this.isCreatingAccount) return;
    this.latestLogin?.abort();
    const { openedDialog } = this.screens.getState();
    if (openedDialog?.name === 'verifyEmail') {
      this.knowsAboutVerification = true;
      void this.onRefreshIdentity().catch(() => {});
    }
    this.screens.update({ openedDialog: null, error: null });
    // A claim that waited for the login is given up with it, also when the service has just let the user in.
    if (isForLogin(openedDialog)) this.onOpenPurchaseClaimDialog(null);
  };

  /** Users can sign out in another window, too, or find their account disabled. */
  private closeScreensOfFormerUser(hasLoggedOut: boolean): void {
    const { openedDialog } = this.screens.getState();
    if (!openedDialog || isForLogin(openedDialog)) return;
    this.screens.update({ openedDialog: null, error: null });
    if (!hasLoggedOut) this.screens.update({ message: getServiceErrorText(new NotLoggedInError()) });
  }

  onOpenLoginDialog = (): void => this.openDialog({ name: 'login' });
  onOpenCreateAccountDialog = (): void => this.openDialog({ name: 'createAccount' });
  onOpenEditProfileDialog = (): void => this.openDialog({ name: 'editProfile' });
  onOpenChangeEmailDialog = (): void => this.openDialog({ name: 'changeEmail' });
  onOpenEmailVerificationDialog = (options: EmailVerificationOptions): void =>
    this.openDialog({ name: 'verifyEmail', ...options });
  onOpenPurchaseClaimDialog = (claimedProductOptions: PurchaseClaim | null): void =>
    this.store.update({ claimedProductOptions });

  /** Opens the dialog about the e-mail address a moment after the profile has loaded, until the user has closed it once. */
  private readonly remindOfVerification = (): void => {
    const { session, profile, loginState } = this.store.getState();
    if (!session) this.knowsAboutVerification = false;
    if (loginState !== 'done' || profile === this.checkedProfile) return;
    this.checkedProfile = profile;
    clearTimeout(this.reminderTimer);
    if (!profile || this.isCreatingAccount) return;
    this.reminderTimer = setTimeout(async () => {
      if (session?.emailVerified) return;
      // After a start without a connection, this is only known from the last time.
      const isKnown = await this.onRefreshIdentity().then(
        () => true,
        () => false,
      );
      if (!isKnown) return;
      const { session: current, claimedProductOptions } = this.store.getState();
      if (current?.userId !== profile.id || current.emailVerified || this.knowsAboutVerification) return;
      // What the user does in another dialog comes first.
      if (this.screens.getState().openedDialog || claimedProductOptions) return;
      this.onOpenEmailVerificationDialog({
        sendEmailAutomatically: false,
        showSendEmailButton: Date.now() - profile.createdAt >= newAccountMs,
      });
    }, reminderDelayMs);
  };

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

  /** For a dialog whose user corrects what was refused. */
  forgetError = (): void => {
    if (this.screens.getState().error) this.screens.update({ error: null });
  };

  private greet(withName: string, without: string): void {
    const username = this.store.getState().profile?.username;
    const message = username ? t(withName, { username }) : t(without);
    this.screens.update({ openedDialog: null, message });
  }

  // ------------------------------------------------------------------------------------------------ Logging in

  /** Returns false for a failure that the user must hear of. */
  private async logIn(operation: (signal: AbortSignal) => Promise<void>): Promise<boolean> {
    this.latestLogin = new AbortController();
    const { signal } = this.latestLogin;
    const isCancelled = new Promise<never>((_, reject) =>
      signal.addEventListener('abort', () => reject(signal.reason)),
    );
    const formerUserId = this.store.getState().session?.userId;
    const signingIn = operation(signal);
    // Nobody waits for the answer to what was cancelled.
    const login = this.record.signIn(() => Promise.race([signingIn, isCancelled]));
    const isLoggedIn = await this.run(() => Promise.race([login, isCancelled]));
    if (signal.aborted) {
      this.screens.update({ error: null });
      const { session } = this.store.getState();
      // The service was faster than the user.
      if (session && session.userId !== formerUserId)
        await signingIn.then(
          () => this.authentication.logout(session),
          () => {},
        );
      return true;
    }
    if (isLoggedIn) this.greet('👋 Good to see you {username}!', '👋 Good to see you!');
    return isLoggedIn;
  }

  onLogin = async (form: { email: string; password: string }): Promise<void> => {
    await this.logIn((signal) => this.authentication.login(form, signal));
  };

  /** Logs in with the account of another service, or creates one here for it. */
  onLoginWithProvider = async (provider: LoginProviderName): Promise<void> => {
    const isSettled = await this.logIn(async (signal) =>
      this.authentication.loginWithToken(await askProviderForToken(provider, signal), signal),
    );
    if (!isSettled) this.showProviderError(provider);
  };

  private showProviderError(provider: LoginProviderName): void {
    const { error } = this.screens.getState();
    // The dialog explains this one.
    if (Object(error).code === 'auth/account-exists-with-different-credential') return;
    this.screens.update({ error: null });
    showErrorBox({
      message: t('An error occurred while logging in with provider {provider}.', {
        provider: providerLabels[provider],
      }),
      rawError: error,
      errorId: 'login-with-provider',
      doNotReport: true,
    });
  }

  onCreateAccount = async (form: AccountCreationForm): Promise<void> => {
    const create = async () => {
      await this.authentication.createAccount(form);
      // The account exists, so a failure here isn't one of creating it.
      await this.record
        .createAccountRecord(this.getSession(), form)
        .catch((error) => console.error('Error while creating user:', error));
    };
    this.isCreatingAccount = true;
    if (await this.run(() => this.record.signIn(create)))
      this.greet('👋 Welcome to Varnoth {username}!', '👋 Welcome to Varnoth!');
    this.isCreatingAccount = false;
  };

  /** Rejects when no e-mail can be sent now, but never tells strangers who has an account. */
  onResetPassword = async ({ email }: { email: string }): Promise<void> => {
    try {
      await this.authentication.sendPasswordReset(email);
    } catch (error) {
      console.error('The e-mail to reset a password was not sent:', error);
      if (!['auth/user-not-found', 'auth/user-disabled'].includes(Object(error).code)) throw error;
    }
  };

  mayLogOut: AuthenticatedUser['mayLogOut'] = null;
  onLogout = async (): Promise<void> => {
    const { session } = this.store.getState();
    if (!session || (this.mayLogOut && !(await this.mayLogOut()))) return;
    await this.record.logOut(() => this.authentication.logout(session));
    if (!this.store.getState().session)
      this.screens.update({ openedDialog: null, message: t("You're now logged out") });
  };

  // ------------------------------------------------------------------------------------------------ The account

  onEditProfile = async (changes: UserAccountChanges): Promise<void> => {
    const session = this.getSession();
    const body = { ...changes, appLanguage: i18n.locale };
    const save = async () => {
      const change = userApi('PATCH /user/:id', { path: { id: session.userId }, session, body });
      await reloadIfFailed(change, this.record.loadProfile);
      await this.record.loadProfile();
    };
    if (!(await this.run(save))) throw this.screens.getState().error;
  };

  onSaveProfile = async (changes: UserAccountChanges): Promise<void> => {
    // The dialog says why, and stays open.
    const isSaved = await this.onEditProfile(changes).then(
      () => true,
      () => false,
    );
    if (isSaved) this.closeDialog();
  };

  /** Saves the user's name on the other network first. */
  onUpdateFollow = async (
    { achievementId, name }: CommunityFollow,
    { githubUsername, communityLinks }: UserAccountChanges,
  ): Promise<FollowCheck> => {
    const session = this.getSession();
    try {
      await this.onEditProfile(name === 'githubUsername' ? { githubUsername } : { communityLinks });
      const path = { id: session.userId };
      let check: FollowCheck | null = null;
      await this.run(async () => {
        check = await userApi(`POST /user/:id/action/update-${achievementId}`, { path, session, body: {} });
      });
      if (!check) throw this.screens.getState().error;
      void this.refresh('badges', 'limits');
      return check;
    } finally {
      // Whoever asked says it.
      this.screens.update({ error: null });
    }
  };

  /** Asks whether the address was verified meanwhile. */
  onRefreshIdentity = (): Promise<void> => this.authentication.reloadUser();

  onRefreshUserProfile = async (): Promise<void> => {
    await this.authentication.reloadUser();
    await this.record.loadProfile();
  };

  onSendEmailVerification = (): Promise<void> => this.authentication.sendEmailVerification();

  onChangeEmail = async ({ email }: { email: string }): Promise<void> => {
    const change = async () => {
      await reloadIfFailed(this.authentication.changeEmail(email), this.onRefreshIdentity);
      // The account's record gets the new address with it.
      await this.record.loadProfile();
    };
    if (await this.run(change)) this.closeDialog();
  };

  onDeleteAccount = async (): Promise<void> => {
    const session = this.getSession();
    // It closes a project of the cloud, as before a logout.
    if (this.mayLogOut && !(await this.mayLogOut())) return;
    const deleteRecord = () => userApi('DELETE /user/:id', { path: { id: session.userId }, session });
    const remove = async () => {
      await deleteRecord().catch(async (error) => {
        if (isRefused(error) || error instanceof NotLoggedInError) throw error;
        // Only the answer may have been lost. The service doesn't know the user any more then.
        await deleteRecord().catch((repeated) => {
          const isUnknown = [401, 404].includes(extractWebApiError(repeated)?.status ?? 0);
          if (!isUnknown && !(repeated instanceof NotLoggedInError)) throw repeated;
        });
      });
      await this.record.logOut(() => this.authentication.logout(session));
    };
    if (await this.run(remove))
      this.screens.update({ openedDialog: null, message: t('Your account has been deleted!') });
  };

  // ------------------------------------------------------------------------------------------------ What changed elsewhere

  onCloudProjectsChanged = (): void => void this.refresh('cloudProjects');
}
