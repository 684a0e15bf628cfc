import { type UserAccount, userApi } from '@editor/services/user';
import { delay } from '@foundation/async/delay';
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
/** For so long, another window may need to make the record of an account that it has just created. */
const recordCreationMs = 3000;

/** What a new user chose for the account's record. */
interface RecordChoices {
  username: string;
  getNewsletterEmail: boolean;
}
const noChoices: RecordChoices = { username: '', getNewsletterEmail: false };

/** No service knows a user before the account has its record, which another window may be making. */
const isMissing = (error: unknown): boolean => extractWebApiError(error)?.status === 404;
const canRetry = (error: unknown): boolean => mayPass(error) || isMissing(error);

/** Loads what is known about the signed-in user, and drops it when somebody else is, or nobody. */
export class UserRecord {
  readonly store = new Store<AuthenticatedUserState>({
    ...signedOutState,
    ...unloadedData,
    loginState: null,
  });
  /** The last request for each field: answers to earlier ones are outdated. */
  private readonly requests = new Map<UserDataField | 'profile', Promise<void>>();
  private isSigningIn = false;
  /** Whether the user signed in in this window, rather than in another one or an earlier run. */
  private hasSignedInHere = false;
  /** Kept until the record is made, which may take several attempts. */
  private choices = noChoices;
  /** Settles once nothing is stored of the user who left. */
  private cleaning: Promise<unknown> = Promise.resolve();
  /** The user wants it. Otherwise, the session has ended by itself, or in another window. */
  isLoggingOut = false;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private retryDelayMs = firstRetryDelayMs;

  constructor(
    private readonly authentication: Pick<Authentication, 'followUser' | 'reloadUser'>,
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
    this.hasSignedInHere = this.isSigningIn;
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
    await makeAccountRecord(session, choices);
  }

  /** Returns the account's record. It lacks one when its creation was interrupted, or goes on in another window. */
  private async readRecord(session: SignedInIdentity): Promise<UserAccount> {
    const read = () => userApi('GET /user/:id', { path: { id: session.userId }, session });
    const find = () => read().catch((error) => (isMissing(error) ? null : Promise.reject(error)));
    let account = await find();
    if (account) return account;
    if (!this.hasSignedInHere) {
      await delay(recordCreationMs);
      account = await find();
    }
    if (!account) {
      await makeAccountRecord(session, this.choices);
      account = await read();
    }
    // Until now, the services have refused them.
    void this.refresh(...userDataFields);
    return account;
  }

  /** After a change of the address, the account's record may have the former one. */
  private async readAccount(session: SignedInIdentity): Promise<UserAccount> {
    const account = await this.readRecord(session);
    const path = { id: session.userId };
    const findNewEmail = () => {
      const email = this.store.getState().session?.email;
      return email?.toLowerCase() === account.email?.toLowerCase() ? undefined : email;
    };
    try {
      // It may as well be the session that is outdated, when the address was changed on another computer.
      if (findNewEmail()) await this.authentication.reloadUser();
      const email = findNewEmail();
      if (account.isCreator && !email) return account;
      const body = { isCreator: true, ...(email && { email }) };
      const update = () => userApi('PATCH /user/:id', { path, session, body });
      return await update().catch((error) => {
        if (!mayPass(error)) throw error;
        return retryIfFailed({ times: 3, backoff: { initialDelay: 500 } }, update);
      });
    } catch (error) {
      console.error('Error while updating the user profile:', error);
      return account;
    }
  }

  /**
   * Loads one field. After a later request, or for another user, the answer is dropped, and whoever waits for it gets the
   * later one.
   */
  private load(
    field: UserDataField | 'profile',
    ask: (session: SignedInIdentity | null) => Promise<unknown>,
  ): Promise<void> {
    const isCurrent = () => this.requests.get(field) === loading;
    const loading: Promise<void> = ask(this.store.getState().session).then(
      (value) => {
        if (!isCurrent()) return this.requests.get(field);
        this.store.update(({ loadErrors: { [field]: _, ...loadErrors } }) => ({
          [field]: value,
          loadErrors: loadErrors as AuthenticatedUserState['loadErrors'],
        }));
        if (this.getFieldsToRetry().length === 0) this.retryDelayMs = firstRetryDelayMs;
      },
      (error) => {
        if (!isCurrent()) return this.requests.get(field);
        console.error(`Error while loading the ${field} of the user:`, error);
        this.store.update(({ loadErrors }) => ({ loadErrors: { ...loadErrors, [field]: error } }));
        if (canRetry(error)) this.retryLater();
      },
    );
    this.requests.set(field, loading);
    return loading;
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

const isNameRefused = (error: unknown): boolean =>
  ['auth/username-used', 'auth/malformed-username'].includes(extractWebApiError(error)?.code ?? '');

async function makeAccountRecord(session: SignedInIdentity, choices: RecordChoices): Promise<void> {
  const { getNewsletterEmail } = choices;
  const post = (username: string) =>
    userApi('POST /user', {
      session,
      body: {
        id: session.userId,
        email: session.email,
        username,
        getNewsletterEmail,
        appLanguage: i18n.locale,
        isCreator: true,
      },
    });
  const make = (username: string) =>
    post(username).catch(async (error) => {
      if (extractWebApiError(error)?.status !== 409 || isNameRefused(error)) throw error;
      // Another window has made it meanwhile, and may not know what the user chose.
      if (choices === noChoices) return;
      const body = { getNewsletterEmail, ...(username && { username }) };
      await userApi('PATCH /user/:id', { path: { id: session.userId }, session, body });
    });
  await make(choices.username).catch((error) => {
    if (!choices.username || !isNameRefused(error)) throw error;
    // Somebody else was faster. The user can choose another name in the profile.
    return make('');
  });
}
