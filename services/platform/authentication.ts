/** Signing in: a wallet proves with a signature that it is there, on this device or on another one. */
import { randomBytes, randomUUID } from 'node:crypto';
import type { signInEndpoints } from '@editor/platform/endpoints';
import { refuse } from '../handlers';
import type { PlatformHandlers } from './handlers';
import { isGameOrigin } from './publications';
import { isSignedBy } from './signatures';
import type { PlatformState } from './state';

/**
 * The token is the key of the session, so one wallet can be signed in several times, and a logout
 * ends just the session of its own token. The nickname is null until the wallet has chosen one.
 */
function startSession(wallet: string, { sessions, nicknames }: PlatformState) {
  const token = randomUUID();
  sessions.set(token, wallet);
  return { token, wallet, nickname: nicknames.get(wallet) ?? null };
}

/**
 * How long another device has to finish a sign-in request: ten minutes in milliseconds.
 */
const requestLifetime = 10 * 60_000;

export const signInHandlers: PlatformHandlers<typeof signInEndpoints> = {
  'GET /health': () => ({ ok: true }),

  'POST /v1/auth/nonce'({ body, origin, state, siteUrl }) {
    const { address, domain, uri, chainId } = body;
    // A page can only ask for a signature that says its own name.
    const isItself = uri === `${origin}/` && domain === origin.split('//')[1];
    if (origin && !isItself) refuse(400, 'not_found');
    // Who signs in here can publish and pay: games have a sign-in of their own.
    if (isGameOrigin(origin)) refuse(403, 'not_for_games');
    const message = `${domain} wants you to sign in to ${new URL(siteUrl).host}, the games platform, with your Solana account:
${address}

Signing in costs nothing.

URI: ${uri}
Chain ID: ${chainId}
Nonce: ${randomUUID()}`;
    // The whole text is the key, so it has to come back unchanged. The random nonce keeps two
    // requests of the same wallet apart.
    state.challenges.set(message, address);
    return { message };
  },
  'POST /v1/auth/verify'({ body, state }) {
    const { message, signature } = body;
    // The address is the one stored with the challenge; the request can't name another one.
    const address = state.challenges.get(message) ?? refuse(400, 'expired');
    if (!isSignedBy(address, Buffer.from(message), signature)) refuse(400, 'bad_signature');
    // Deleted after the check of the signature: a wrong signature leaves the challenge open for
    // another try, and a right one uses it up.
    state.challenges.delete(message);
    return startSession(address, state);
  },
  'POST /v1/auth/logout'({ token, state }) {
    state.sessions.delete(token);
  },
  'GET /v1/me'({ getWallet, state }) {
    const wallet = getWallet();
    return { wallet, nickname: state.nicknames.get(wallet) ?? null };
  },
  'PUT /v1/me'({ getWallet, body, state }) {
    const wallet = getWallet();
    const nickname = body.nickname;
    // The wallet's own entry doesn't count, so it can change `ada` to `Ada`, while nobody else can
    // take either spelling.
    const isTaken = [...state.nicknames].some(
      ([owner, name]) => owner !== wallet && name.toLowerCase() === nickname.toLowerCase(),
    );
    if (isTaken) refuse(409, 'nickname_taken');
    state.nicknames.set(wallet, nickname);
    return { wallet, nickname };
  },

  'POST /v1/auth/desktop/start'({ state }) {
    // Completing a request takes the code alone, but polling for its session takes the secret too.
    // Whoever sees just the code can't fetch the session.
    const request = { code: randomBytes(16).toString('hex'), secret: randomUUID() };
    state.signInRequests.set(request.code, { ...request, expiresAt: Date.now() + requestLifetime });
    return request;
  },
  'POST /v1/auth/desktop/complete'({ getWallet, body, state }) {
    const wallet = getWallet();
    const request = state.signInRequests.get(body.code) ?? refuse(404, 'expired');
    // The first wallet stays. A second completion changes nothing and isn't refused.
    request.wallet ??= wallet;
  },
  'POST /v1/auth/desktop/poll'({ body, state }) {
    const request = state.signInRequests.get(body.code);
    if (!request || request.expiresAt < Date.now()) refuse(404, 'expired');
    // The answer is the same as for an unknown code, so it doesn't tell that the code exists.
    if (request.secret !== body.secret) refuse(404, 'expired');
    if (!request.wallet) return { status: 'pending' };
    // The session is given once.
    state.signInRequests.delete(request.code);
    return { status: 'complete', ...startSession(request.wallet, state) };
  },
};
