import { userApi } from '@editor/services/user';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { i18n } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { extractWebApiError, mayPass } from '@foundation/services/WebApiError';
import { type AuthenticatedUserState, signedOutState } from '../AuthenticatedUserContext';
import type { Authentication, SignedInIdentity } from '../Authentication';
import {
  canLoadUserData,
  loadUserData,
  publicDataFields,
  type UserDataField,
  unloadedData,
  userDataFields,
} from '../userData';

const notificationPollingIntervalMs = 600_000;
const firstRetryDelayMs = 5000;
const longestRetryDelayMs = 300_000;

/** What a new user chose for the account's record. */
interface RecordChoices {
  username: string;
  getNewsletterEmail: boolean;
}
const noChoices: RecordChoices = { username: '', getNewsletterEmail: false };

/** No service knows a user before the account has its record, which another window may be making. */
const canRetry = (error: unknown): boolean => mayPass(error) || extractWebApiError(error)?.status === 404;

/** Loads what is known about the signed-in user, and drops it when somebody else is, or nobody. */
export class UserRecord {
  readonly store = new Store<AuthenticatedUserState>({
    ...signedOutState,
    ...unloadedData,
    loginState: null,
  });
  /** The last request for each field: answers to earlier ones are outdated. */
  private readonly requests = new Map<UserDataField | 'profile', object>();
  private isSigningIn = false;
  /** Kept until the record is made, which may take several attempts. */
  private choices = noChoices;
  /** Settles once nothing is stored of the user who left. */
  private cleaning: Promise<unknown> = Promise.resolve();
  /** The user wants it. Otherwise, the session has ended by itself, or in another window. */
  isLoggingOut = false;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private retryDelayMs = firstRetryDelayMs;

  constructor(
    private readonly authentication: Pick<Authentication, 'followUser'>,
    private readonly hasAccounts: boolean,
    /** Removes what the editor stored for the user who was signed in. */
    private readonly cleanUp: (userId: string, hasLoggedOut: boolean) => Promise<unknown>,
  ) {}

  /** Returns a function that ends it. */
  start = (): (() => void) => {
    const stopFollowing = this.authentication.followUser((identity) => this.setIdentity(identity));
    if (!this.hasAccounts) return stopFollowing;
    const polling = setInterval(() => {
      if (document.visibilityState === 'visible') void this.refresh('notifications');
    }, notificationPollingIntervalMs);
    addEventListener('online', this.retry);
    return () => {
      stopFollowing();
      clearInterval(polling);
      this.stopRetrying();
      removeEventListener('online', this.retry);
    };
  };

  private setIdentity(identity: SignedInIdentity | null): void {
    const { session, loginState } = this.store.getState();
    if (identity && identity.userId === session?.userId) {
      this.store.update({ session: identity });
      if (identity.email !== session.email) void this.loadProfile();
      return;
    }
    if (!identity && !session && loginState === 'done') return;
    this.stopRetrying();
    this.retryDelayMs = firstRetryDelayMs;
    this.requests.clear();
    this.choices = noChoices;
    if (session)
      this.cleaning = this.cleanUp(session.userId, this.isLoggingOut).catch((error) =>
        console.error('Error while cleaning up after a user:', error),
      );
    // Nothing of the former user stays, except a claim that waited for the login.
    const { claimedProductOptions } = session ? signedOutState : this.store.getState();
    this.store.update(
      identity
        ? {
            ...signedOutState,
            ...unloadedData,
            session: identity,
            loginState: 'loggingIn',
            claimedProductOptions,
          }
        : signedOutState,
    );
    if (!identity) {
      if (this.hasAccounts) void this.refresh(...publicDataFields);
    } else if (!this.isSigningIn) {
      void this.refresh(...userDataFields);
      void this.loadProfile();
    }
  }

  /** Runs what signs the user out, because the user wants that. */
  async logOut(operation: () => Promise<void>): Promise<void> {
    this.isLoggingOut = true;
    try {
      await operation();
      await this.cleaning;
    } finally {
      this.isLoggingOut = false;
    }
  }

  /** Runs what signs the user in, and loads everything after it: the services refuse an account without a record. */
  async signIn(operation: () => Promise<void>): Promise<void> {
    this.isSigningIn = true;
    try {
      await operation();
    } finally {
      this.isSigningIn = false;
      if (this.store.getState().session) {
        await this.loadProfile();
        void this.refresh(...userDataFields.filter((field) => !this.requests.has(field)));
      }
    }
  }

  /** Makes the record of a new account. When that fails, it is made with the same choices once the profile loads. */
  async createAccountRecord(session: SignedInIdentity, choices: RecordChoices): Promise<void> {
    this.choices = choices;
    await postAccountRecord(session, choices);
  }

  /**
   * Returns the account's record, which it lacks when its creation was interrupted. After a change of the address, the record
   * may have the former one.
   */
  private async readAccount(session: SignedInIdentity) {
    const path = { id: session.userId };
    const read = () => userApi('GET /user/:id', { path, session });
    const account = await read().catch(async (error) => {
      if (extractWebApiError(error)?.status !== 404) throw error;
      await postAccountRecord(session, this.choices);
      // Until now, the services have refused them.
      void this.refresh(...userDataFields);
      return read();
    });
    const email = session.email || account.email;
    if (account.isCreator && email.toLowerCase() === account.email?.toLowerCase()) return account;
    const update = () => userApi('PATCH /user/:id', { path, session, body: { isCreator: true, email } });
    try {
      return await update().catch((error) => {
        if (!mayPass(error)) throw error;
        return retryIfFailed({ times: 3, backoff: { initialDelay: 500 } }, update);
      });
    } catch (error) {
      console.error('Error while updating the user profile:', error);
      return account;
    }
  }

  /** Loads one field, unless a later request or another user makes the answer worthless. */
  private async load<Field extends UserDataField | 'profile'>(
    field: Field,
    ask: (session: SignedInIdentity | null) => Promise<unknown>,
  ): Promise<void> {
    const { session } = this.store.getState();
    const request = {};
    this.requests.set(field, request);
    const isCurrent = () =>
      this.requests.get(field) === request && this.store.getState().session?.userId === session?.userId;
    try {
      const value = await ask(session);
      if (!isCurrent()) return;
      this.store.update(({ loadErrors: { [field]: _, ...loadErrors } }) => ({
        [field]: value,
        loadErrors: loadErrors as AuthenticatedUserState['loadErrors'],
      }));
      if (this.getFieldsToRetry().length === 0) this.retryDelayMs = firstRetryDelayMs;
    } catch (error) {
      if (!isCurrent()) return;
      console.error(`Error while loading the ${field} of the user:`, error);
      this.store.update(({ loadErrors }) => ({ loadErrors: { ...loadErrors, [field]: error } }));
      if (canRetry(error)) this.retryLater();
    }
  }

  refresh = async (...fields: UserDataField[]): Promise<void> => {
    const loaded = fields.filter((field) => canLoadUserData(field, this.store.getState().session));
    await Promise.all(loaded.map((field) => this.load(field, (session) => loadUserData(field, session))));
  };

  loadProfile = async (): Promise<void> => {
    await this.load('profile', async (session) => session && this.readAccount(session));
    if (this.store.getState().profile) this.store.update({ loginState: 'done' });
  };

  private getFieldsToRetry(): string[] {
    const { loadErrors } = this.store.getState();
    return Object.entries(loadErrors).flatMap(([field, error]) => (canRetry(error) ? [field] : []));
  }

  /** A service that is down comes back without a restart of the editor. */
  private retryLater(): void {
    // Usually many fields fail at once.
    if (this.retryTimer !== undefined) return;
    this.retryTimer = setTimeout(this.retry, this.retryDelayMs);
    this.retryDelayMs = Math.min(this.retryDelayMs * 2, longestRetryDelayMs);
  }

  private stopRetrying(): void {
    clearTimeout(this.retryTimer);
    this.retryTimer = undefined;
  }

  private readonly retry = (): void => {
    this.stopRetrying();
    const fields = this.getFieldsToRetry();
    if (fields.includes('profile')) void this.loadProfile();
    void this.refresh(...userDataFields.filter((field) => fields.includes(field)));
  };
}

/** The codes with which the service refuses a name. */
const refusedNames = ['auth/username-used', 'auth/malformed-username'];

async function postAccountRecord(session: SignedInIdentity, choices: RecordChoices): Promise<void> {
  const post = (username: string) =>
    userApi('POST /user', {
      session,
      body: {
        id: session.userId,
        email: session.email,
        username,
        getNewsletterEmail: choices.getNewsletterEmail,
        appLanguage: i18n.locale,
        isCreator: true,
      },
    });
  await post(choices.username).catch((error) => {
    if (!choices.username || !refusedNames.includes(extractWebApiError(error)?.code ?? '')) throw error;
    // Somebody else was faster. The user can choose another name in the profile.
    return post('');
  });
}
