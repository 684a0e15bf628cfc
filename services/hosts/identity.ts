/**
 * The sign-in service, as far as the client SDK of the editor asks it: accounts with a password or with the account of
 * another service, tokens, and the e-mails that verify an address or reset a password.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { Refusal, refuse } from '../handlers';
import { people } from '../people';
import type { State } from '../state';
import type { HostedRequest } from './hosts';

export interface Identity {
  id: string;
  /**
   * Empty for a guest. Several guests may exist at once, so an address is no key: the map goes by
   * id.
   */
  email: string;
  /** Missing for somebody who only signs in with the account of another service. */
  password?: string;
  /**
   * False after a sign-up and after a change of address, true for an account that signInWithIdp
   * creates. The link of a verification e-mail sets it to true.
   */
  isEmailVerified: boolean;
  /**
   * In milliseconds, like lastLoginAt, whereas the claims of tokens count seconds.
   */
  createdAt: number;
  lastLoginAt?: number;
  displayName?: string;
  photoUrl?: string;
  isDisabled?: boolean;
}

/** An e-mail that the service would have sent. */
export interface Mail {
  to: string;
  subject: string;
  /** What the reader is to click. */
  link: string;
}

interface IdentityState {
  identities: Map<string, Identity>;
  /** By the code in the link of an e-mail. */
  pendingMails: Map<string, { userId: string; purpose: string }>;
  mails: Mail[];
  /**
   * Goes into both the exp claim and expiresIn. With 0, a token has expired as soon as it is made,
   * because readToken wants exp to be greater than the current second.
   */
  tokenLifetimeSeconds: number;
}

/**
 * Each key equals the id inside its identity. readToken relies on that when it looks up the sub
 * claim.
 */
export const seedIdentities = (): IdentityState => ({
  identities: new Map(
    Object.values(people).map(({ id, email, password }) => [
      id,
      { id, email, password, isEmailVerified: true, createdAt: Date.parse('2024-03-01') },
    ]),
  ),
  pendingMails: new Map(),
  mails: [],
  tokenLifetimeSeconds: 3600,
});

const encode = (part: object): string => Buffer.from(JSON.stringify(part)).toString('base64url');
const nowInSeconds = (): number => Math.floor(Date.now() / 1000);

/** The SDK reads its claims. Only this server checks it, so it has no signature. */
function makeToken({ id, email, isEmailVerified }: Identity, { tokenLifetimeSeconds }: State): string {
  const claims = {
    sub: id,
    user_id: id,
    email,
    email_verified: isEmailVerified,
    iat: nowInSeconds(),
    exp: nowInSeconds() + tokenLifetimeSeconds,
  };
  // The dot at the end leaves an empty third part, since a JWT has three parts even without a
  // signature.
  return `${encode({ alg: 'none', typ: 'JWT' })}.${encode(claims)}.`;
}

/** Returns whose token it is: null when it is malformed or has expired, or when there is no such user any more. */
export function readToken(token: string, state: State): Identity | null {
  try {
    // A token without dots has no second part, so JSON.parse gets an empty text, throws, and the
    // catch returns null.
    const { sub, exp } = JSON.parse(Buffer.from(token.split('.')[1] ?? '', 'base64url').toString());
    const identity = state.identities.get(sub);
    // A token made at second 1000 with a lifetime of 3600 has exp 4600 and is accepted through
    // second 4599. The user is looked up anew each time, so disabling or removing an account ends
    // its tokens before they expire.
    return exp > nowInSeconds() && identity && !identity.isDisabled ? identity : null;
  } catch {
    return null;
  }
}

/**
 * Follows from the id alone, so nothing is stored and it stays the same from one sign-in to the
 * next. The function refreshToken finds the user by computing it again for each identity.
 */
const refreshTokenOf = ({ id }: Identity): string => `refresh-${id}`;

/**
 * Refreshing a token and updating an account end here as well, so they also move lastLoginAt.
 */
function signIn(identity: Identity, state: State) {
  identity.lastLoginAt = Date.now();
  return {
    localId: identity.id,
    email: identity.email,
    idToken: makeToken(identity, state),
    refreshToken: refreshTokenOf(identity),
    expiresIn: String(state.tokenLifetimeSeconds),
  };
}

const findByEmail = ({ identities }: State, email: string): Identity | undefined =>
  [...identities.values()].find((identity) => identity.email.toLowerCase() === email.toLowerCase());

function addIdentity(
  state: State,
  details: Pick<Identity, 'email' | 'password' | 'isEmailVerified'>,
): Identity {
  // 14 random bytes make an id of 28 hexadecimal digits.
  const identity = { id: randomBytes(14).toString('hex'), createdAt: Date.now(), ...details };
  state.identities.set(identity.id, identity);
  return identity;
}

function sendMail(state: State, url: string, purpose: string, { id, email }: Identity): void {
  const code = randomUUID();
  // The link carries only the code; whom it concerns and what it does stay on the server. Any
  // purpose other than PASSWORD_RESET counts as a verification, here and in showMailPage.
  state.pendingMails.set(code, { userId: id, purpose });
  const subject = purpose === 'PASSWORD_RESET' ? 'Reset your password' : 'Verify your e-mail address';
  state.mails.push({ to: email, subject, link: `${url}/mail?code=${code}` });
}

type FieldName = 'email' | 'password' | 'idToken' | 'postBody' | 'requestType' | 'newEmail';
type Fields = Partial<Record<FieldName | 'displayName' | 'photoUrl', string>>;

/** By the last part of their path. The codes of refusals are those that the SDK knows. */
const calls = {
  'accounts:signUp'({ email = '', password = '' }, state) {
    // A guest.
    if (!email && !password) return signIn(addIdentity(state, { email, isEmailVerified: false }), state);
    if (!/.@./.test(email)) refuse(400, 'INVALID_EMAIL');
    if (findByEmail(state, email)) refuse(400, 'EMAIL_EXISTS');
    if (password.length < 6) refuse(400, 'WEAK_PASSWORD : Password should be at least 6 characters');
    return signIn(addIdentity(state, { email, password, isEmailVerified: false }), state);
  },
  'accounts:signInWithPassword'({ email = '', password }, state) {
    const identity = findByEmail(state, email);
    // An unknown address, an account without a password and a wrong password get the same answer.
    // That an account is disabled is told only after the right password.
    if (!identity?.password || identity.password !== password) refuse(400, 'INVALID_LOGIN_CREDENTIALS');
    if (identity.isDisabled) refuse(400, 'USER_DISABLED');
    return signIn(identity, state);
  },
  /** The token of another service is simply the address of its user: see the sign-in page. */
  'accounts:signInWithIdp'({ postBody }, state) {
    const fields = new URLSearchParams(postBody);
    // The id_token wins when both are given. The call to refuse throws, so email is a string from
    // here on.
    const email = fields.get('id_token') ?? fields.get('access_token') ?? refuse(400, 'INVALID_IDP_RESPONSE');
    const identity = findByEmail(state, email) ?? addIdentity(state, { email, isEmailVerified: true });
    return { ...signIn(identity, state), providerId: fields.get('providerId'), rawUserInfo: '{}' };
  },
  'accounts:lookup'({ idToken }, state) {
    const { id, email, isEmailVerified, createdAt, lastLoginAt, displayName, photoUrl } = getByToken(
      idToken,
      state,
    );
    // A guest has no address and so gets an empty list of providers.
    const providerUserInfo = email ? [{ providerId: 'password', email }] : [];
    return {
      users: [
        {
          localId: id,
          email,
          emailVerified: isEmailVerified,
          createdAt: String(createdAt),
          lastLoginAt: String(lastLoginAt ?? createdAt),
          displayName,
          photoUrl,
          providerUserInfo,
        },
      ],
    };
  },
  'accounts:update'({ idToken, email, password, ...profile }, state) {
    // This is the object in the map, not a copy, so the assignments below change the stored
    // account.
    const identity = getByToken(idToken, state);
    // The defaults apply only to fields that are missing: an empty displayName replaces the old
    // one.
    const { displayName = identity.displayName, photoUrl = identity.photoUrl } = profile;
    Object.assign(identity, { displayName, photoUrl });
    if (email && email !== identity.email) {
      if (findByEmail(state, email)) refuse(400, 'EMAIL_EXISTS');
      Object.assign(identity, { email, isEmailVerified: false });
    }
    if (password) identity.password = password;
    // Signing in comes last, so that the new token's claims already have the new address and its
    // unverified state.
    return { ...signIn(identity, state), displayName, photoUrl };
  },
  'accounts:sendOobCode'({ requestType = '', email = '', idToken }, state, url) {
    // A token decides whom the e-mail is for, even if an address is given too. Without one, as
    // when somebody has forgotten the password, the address does.
    const identity = idToken ? getByToken(idToken, state) : findByEmail(state, email);
    if (!identity) refuse(400, 'EMAIL_NOT_FOUND');
    sendMail(state, url, requestType, identity);
    return { email: identity.email };
  },
} satisfies Record<string, (fields: Fields, state: State, url: string) => object>;

/** As in "identity accounts:signUp". */
export type IdentityCallName = `identity ${keyof typeof calls}`;

/**
 * A missing or malformed token is refused with TOKEN_EXPIRED as well, because readToken returns
 * null for all of these. The functions in calls may use this constant although it comes later,
 * since they run only after the module has loaded.
 */
const getByToken = (idToken: string | undefined, state: State): Identity =>
  readToken(idToken ?? '', state) ?? refuse(400, 'TOKEN_EXPIRED');

function refreshToken(body: string, state: State): object {
  // This body is a form, whereas the bodies of the other calls are JSON. Without the field, the
  // value is null, which equals no token.
  const given = new URLSearchParams(body).get('refresh_token');
  const identity = [...state.identities.values()].find((each) => refreshTokenOf(each) === given);
  if (!identity) refuse(400, 'USER_NOT_FOUND');
  if (identity.isDisabled) refuse(400, 'USER_DISABLED');
  const { idToken, refreshToken, expiresIn } = signIn(identity, state);
  return {
    access_token: idToken,
    id_token: idToken,
    refresh_token: refreshToken,
    expires_in: expiresIn,
    token_type: 'Bearer',
    user_id: identity.id,
    project_id: 'kelvaro',
  };
}

/** Answers the SDK's requests. */
export async function answerIdentityRequest({
  url,
  state,
  readBody,
  sendJson,
  siteUrl,
  fail,
}: HostedRequest): Promise<void> {
  try {
    const body = await readBody();
    if (url.pathname.startsWith('/securetoken')) return sendJson(200, refreshToken(body.toString(), state));
    const name = url.pathname.split('/').at(-1)!;
    // Only own keys count, so that a path ending in "toString" is refused instead of reaching an
    // inherited function.
    if (!Object.hasOwn(calls, name)) refuse(404, 'OPERATION_NOT_ALLOWED');
    const call = name as keyof typeof calls;
    // When fail returns true, the call doesn't run and changes nothing. An empty body counts as
    // {}, which makes "accounts:signUp" create a guest.
    if (!fail(`identity ${call}`))
      sendJson(200, calls[call](JSON.parse(body.toString() || '{}'), state, siteUrl));
  } catch (error) {
    // Only refusals become answers in the SDK's format, with the code as the message. Other
    // errors, such as that of malformed JSON, go on to the caller.
    if (!(error instanceof Refusal)) throw error;
    sendJson(error.status, { error: { code: error.status, message: error.code } });
  }
}

/** What the link of an e-mail opens: it verifies the address, or asks for a new password. */
export async function showMailPage({
  url,
  state,
  request,
  readBody,
  sendHtml,
}: HostedRequest): Promise<void> {
  const code = url.searchParams.get('code') ?? '';
  const pending = state.pendingMails.get(code);
  const identity = pending && state.identities.get(pending.userId);
  if (!identity) return sendHtml(404, 'This link has expired.');
  if (pending.purpose === 'PASSWORD_RESET') {
    // Opening the link only shows the form and leaves the code valid, because the POST of the form
    // comes to the same URL and needs it again.
    if (request.method !== 'POST')
      return sendHtml(
        200,
        '<form method="post"><input name="password" placeholder="New password"><button>Save</button></form>',
      );
    identity.password = new URLSearchParams((await readBody()).toString()).get('password') ?? '';
  } else identity.isEmailVerified = true;
  // Each link works once: after this, the same code gets the 404 above.
  state.pendingMails.delete(code);
  sendHtml(200, 'Done. You can go back to the editor.');
}
