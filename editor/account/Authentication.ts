import type { Session } from '@editor/services/makeServiceClient';
import type { Auth, User, UserCredential } from '@firebase/auth';
import { loadOnce } from '@foundation/async/loadOnce';
import { hasService } from '@foundation/services/serviceUrls';
import { NotLoggedInError } from '@foundation/services/WebApiError';

type Sdk = typeof import('./internal/identityService');
interface Service {
  sdk: Sdk;
  auth: Auth;
}

/** Somebody as the sign-in service knows them. */
export interface SignedInIdentity extends Session {
  readonly email: string;
  readonly emailVerified: boolean;
}

/** Why the sign-in service refused. The SDK's own errors may hold tokens, and errors are logged and reported. */
export class AuthenticationError extends Error {
  override name = 'AuthenticationError';

  constructor(
    /** As in "auth/wrong-password". */
    readonly code: string,
  ) {
    super(`The sign-in service refused: ${code}.`);
  }
}

/** Runs a call of the SDK. */
async function ask<Answer>(call: Promise<Answer>): Promise<Answer> {
  try {
    return await call;
  } catch (error) {
    const { code } = Object(error) as { code?: unknown };
    throw typeof code === 'string' ? new AuthenticationError(code) : error;
  }
}

/** The account was disabled, deleted, or got another password: the SDK has signed the user out. */
const isSessionOver = (error: unknown): boolean =>
  ['auth/user-disabled', 'auth/user-token-expired'].includes(Object(error).code);

/** The address is set by now, so a failure isn't one of setting it: the user can ask for another e-mail. */
const sendFirstVerification = (sdk: Sdk, user: User): Promise<void> =>
  ask(sdk.sendEmailVerification(user)).catch((error) =>
    console.error('The e-mail to verify the address was not sent:', error),
  );

/** What the sign-in page of another service gives. */
export interface ProviderToken {
  provider: string;
  data: { credential?: string; accessToken?: string; id_token?: string; raw_nonce?: string };
}

/** Signs users in and out. Where there are no accounts, nobody is ever signed in, and nothing is loaded. */
export class Authentication {
  private readonly hasAccounts = hasService('user');
  private identity: SignedInIdentity | null = null;
  /** Another one each time that somebody signs in: sessions of an earlier one have ended, also for the same user. */
  private stay = {};
  private readonly listeners = new Set<(identity: SignedInIdentity | null) => void>();
  private hasChecked = false;
  private readonly getService = loadOnce(async (): Promise<Service> => {
    if (!this.hasAccounts) throw new Error('There are no accounts in this editor.');
    const sdk = await import('./internal/identityService');
    const auth = sdk.startIdentityService();
    // The SDK calls this when another tab of the browser signs in or out, too.
    sdk.onIdTokenChanged(auth, (user) => this.setUser(user));
    return { sdk, auth };
  });

  constructor() {
    if (this.hasAccounts)
      this.getService().catch((error) => console.error('Unable to start the sign-in service:', error));
  }

  private async getUser(): Promise<Service & { user: User }> {
    const { sdk, auth } = await this.getService();
    if (!auth.currentUser) throw new NotLoggedInError();
    return { sdk, auth, user: auth.currentUser };
  }

  /** The SDK reports changes too, but later than its calls resolve. */
  private setUser(user: User | null): void {
    const former = this.identity;
    if (former?.userId !== user?.uid) this.stay = {};
    const identity = user && this.makeIdentity(user);
    const isSame =
      former?.userId === identity?.userId &&
      former?.email === identity?.email &&
      former?.emailVerified === identity?.emailVerified;
    // Only a token was renewed.
    if (this.hasChecked && isSame) return;
    this.hasChecked = true;
    this.identity = identity;
    for (const listener of [...this.listeners]) listener(identity);
  }

  private makeIdentity(user: User): SignedInIdentity {
    const { uid: userId, email, emailVerified } = user;
    const { stay } = this;
    return {
      userId,
      email: email ?? '',
      emailVerified,
      getAuthorizationHeader: async () => {
        const readToken = () =>
          ask(user.getIdToken()).catch((error) => (isSessionOver(error) ? '' : Promise.reject(error)));
        const token = this.stay === stay ? await readToken() : '';
        // Asked again: the user may have signed out while the token was renewed.
        if (!token || this.stay !== stay) throw new NotLoggedInError();
        return `Bearer ${token}`;
      },
    };
  }

  /**
   * Calls the listener with whoever is signed in, as soon as that is known, and at each change. Returns a function that
   * ends it.
   */
  followUser(listener: (identity: SignedInIdentity | null) => void): () => void {
    this.listeners.add(listener);
    if (this.hasChecked || !this.hasAccounts) listener(this.identity);
    return () => this.listeners.delete(listener);
  }

  /** The SDK can't cancel a request. Until it is answered, the user may have logged in as somebody else. */
  private async signIn(
    request: (sdk: Sdk, auth: Auth) => Promise<UserCredential>,
    signal?: AbortSignal,
  ): Promise<void> {
    const { sdk, auth } = await this.getService();
    const { user } = await ask(sdk.signInApart((apart) => request(sdk, apart)));
    signal?.throwIfAborted();
    await ask(sdk.updateCurrentUser(auth, user));
    this.setUser(auth.currentUser);
  }

  login({ email, password }: { email: string; password: string }, signal?: AbortSignal): Promise<void> {
    return this.signIn((sdk, auth) => sdk.signInWithEmailAndPassword(auth, email, password), signal);
  }

  /** Makes an account for whoever has none yet. */
  async loginWithToken({ provider, data }: ProviderToken, signal?: AbortSignal): Promise<void> {
    const { sdk } = await this.getService();
    const makeCredential = (): import('@firebase/auth').AuthCredential => {
      if (provider === 'google') return sdk.GoogleAuthProvider.credential(data.credential);
      if (provider === 'github') return sdk.GithubAuthProvider.credential(data.accessToken ?? '');
      return new sdk.OAuthProvider('apple.com').credential({
        idToken: data.id_token,
        rawNonce: data.raw_nonce,
      });
    };
    await this.signIn((sdk, auth) => sdk.signInWithCredential(auth, makeCredential()), signal);
  }

  /** The new user is signed in, and gets an e-mail to verify the address. */
  async createAccount({ email, password }: { email: string; password: string }): Promise<void> {
    // The service takes empty fields for a guest, and makes an account that nobody can come back to.
    if (!email) throw new AuthenticationError('auth/missing-email');
    if (!password) throw new AuthenticationError('auth/missing-password');
    const { sdk, auth } = await this.getService();
    const { user } = await ask(sdk.createUserWithEmailAndPassword(auth, email, password));
    this.setUser(auth.currentUser);
    void sendFirstVerification(sdk, user);
  }

  async sendPasswordReset(email: string): Promise<void> {
    const { sdk, auth } = await this.getService();
    await ask(sdk.sendPasswordResetEmail(auth, email));
  }

  /** Asks the service again, to see whether the address was verified meanwhile. */
  async reloadUser(): Promise<void> {
    const { auth, user } = await this.getUser();
    await ask(user.reload());
    // The user may have logged out meanwhile.
    this.setUser(auth.currentUser);
  }

  /** Sends nothing once the address is verified. */
  async sendEmailVerification(): Promise<void> {
    await this.reloadUser();
    const { sdk, user } = await this.getUser();
    if (!user.emailVerified) await ask(sdk.sendEmailVerification(user));
  }

  async changeEmail(email: string): Promise<void> {
    const { sdk, auth, user } = await this.getUser();
    await ask(sdk.updateEmail(user, email));
    this.setUser(auth.currentUser);
    await sendFirstVerification(sdk, user);
  }

  /** Somebody else who has signed in meanwhile stays. */
  async logout({ userId }: Session): Promise<void> {
    const { sdk, auth } = await this.getService();
    if (auth.currentUser?.uid === userId) await ask(sdk.signOut(auth));
    this.setUser(auth.currentUser);
  }
}
