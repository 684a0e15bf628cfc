/*
 * Builds the client through which the editor talks to the games platform. Calls end in `send`,
 * which takes a route such as 'GET /v1/me' apart, sends the request and has `checkAnswer` compare
 * the answer with what the `endpoints` table expects. `read`, `change`, `save` and `readPublic`
 * turn routes into methods, with the types of bodies and answers taken from that table. Game IDs,
 * entry names and some other arguments are checked first, and bad ones are refused before anything
 * is sent.
 */
import type { Check } from '@editor/services/answers';
import {
  type AnswerOf,
  type CallOptions,
  type Endpoint,
  fillPath,
  type PathArguments,
  readAnswer,
  sendRequest,
} from '@editor/services/endpoints';
import { UnexpectedAnswer } from '@foundation/services/WebApiError';
import type { CoinForm } from './chainRecords';
import type { AirdropConfirmation, AirdropRequest, GameEconomy, PeriodChoice } from './economyRecords';
import {
  type DesktopLoginStart,
  economyEndpoints,
  gameEndpoints,
  poolEndpoints,
  publicationEndpoints,
  signInEndpoints,
  tokenEndpoints,
} from './endpoints';
import { isNameKey, isPlatformGameId } from './platformNames';

/** The only error that the client raises. Its message is shown as it is. */
export class PlatformApiError extends Error {
  override readonly name = 'PlatformApiError';

  constructor(
    /** The answer's HTTP status; 0 when nothing was sent, or nothing came back. */
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}
/**
 * Refusals made on this side have status 0, so just a 401 from the platform counts.
 */
export const isSessionEnded = (error: unknown): boolean =>
  error instanceof PlatformApiError && error.status === 401;

const endpoints = {
  ...signInEndpoints,
  ...gameEndpoints,
  ...tokenEndpoints,
  ...publicationEndpoints,
  ...economyEndpoints,
  ...poolEndpoints,
};
type Endpoints = typeof endpoints;
type Route = keyof Endpoints;
type BodyOf<Name extends Route> = Endpoints[Name] extends { body: infer Body } ? Body : undefined;
type AnswerTo<Name extends Route> = Promise<AnswerOf<Endpoints[Name]>>;

/** The calls about a game, by what their path names besides. */
type GameRoute = {
  /**
   * Keeps a route when its path has a `gameId` and no other parameter. One with `:name` too passes
   * the first test and fails the second.
   */
  [Name in Route]: PathArguments<Name> extends { gameId: string }
    ? keyof PathArguments<Name> extends 'gameId'
      ? Name
      : never
    : never;
}[Route];
type EntryRoute = {
  /**
   * Here the first test rules out parameters besides `gameId` and `name`, and the second demands
   * `name`, which leaves out the routes of `GameRoute`.
   */
  [Name in Route]: keyof PathArguments<Name> extends 'gameId' | 'name'
    ? PathArguments<Name> extends { name: string }
      ? Name
      : never
    : never;
}[Route];

/**
 * Returning `never` lets it stand as a branch of an expression, as in `ofGame`, without changing
 * the type of the result.
 */
const refuse = (code: string, message: string): never => {
  throw new PlatformApiError(0, code, message);
};
/**
 * Throws before an invalid ID gets into a path. Lower case makes spellings of one ID lead to the
 * same path.
 */
const ofGame = (gameId: string) => ({
  gameId: isPlatformGameId(gameId)
    ? gameId.toLowerCase()
    : refuse('bad_game_id', 'The game ID is not valid.'),
});
/**
 * The name is checked before the game ID, so when both are wrong the error is 'bad_name'.
 */
const ofEntry = (gameId: string, name: string) => ({
  name: isNameKey(name)
    ? name
    : refuse('bad_name', 'A name starts with a letter and has only small letters, digits and "_".'),
  ...ofGame(gameId),
});

const unexpected = 'The platform answered with something else than it should. Try again later.';
const tooMuch = 'The platform answered with more than the editor can show.';
/** Projects can name a platform of anybody, and its texts are shown. */
const mostMegabytes = 4;
/** For each kind: all are shown, and compared with each other. Creators write them by hand. */
const mostPartsOfEconomy = 1000;
const tooLarge = () => new PlatformApiError(0, 'too_large', tooMuch);

function checkAnswer<Answer>({ ok, status }: Response, data: unknown, check: Check<Answer>): Answer {
  // A network that wants its own login first answers in the platform's place, with a page.
  if (!ok || typeof data === 'string') {
    // `Object` makes even null readable, and the defaults fill what is missing: status 502 with
    // null as data gives the code 'error' and the general message.
    const { code = 'error', message = 'The platform answered with an error.' } = Object(data).error ?? {};
    // These values haven't been through any check and can be of any type, so they are made into
    // text.
    throw new PlatformApiError(status, String(code), String(message));
  }
  try {
    return check(data, null);
  } catch (error) {
    // Only an answer of the wrong shape is translated. Anything else that the check throws goes on
    // unchanged, so that a mistake in the code isn't blamed on the platform.
    if (error instanceof UnexpectedAnswer) refuse('unexpected', unexpected);
    throw error;
  }
}
/** Rejects with a `PlatformApiError` when the platform refuses, and with another error when the connection breaks. */
export const readPlatformAnswer = async <Answer>(response: Response, check: Check<Answer>): Promise<Answer> =>
  checkAnswer(response, await readAnswer(response, tooLarge(), mostMegabytes), check);

/** Some dialogs can't be closed while they wait. */
const longestWaitMs = 60_000;

/**
 * A given `fetchImpl` replaces the default along with its time limit, so it has to bring its own
 * if calls shouldn't wait for longer.
 */
interface ClientOptions {
  baseUrl: string;
  fetchImpl?: typeof fetch;
}
interface AnyOptions {
  path?: Record<string, string>;
  query?: Record<string, string | number>;
  body?: unknown;
  token?: string | null;
}

/** The games platform: it signs users in with their wallets, and keeps their games' tokens, publications and economies. */
export function createPlatformApiClient({
  baseUrl,
  fetchImpl = (input, init) => fetch(input, { ...init, signal: AbortSignal.timeout(longestWaitMs) }),
}: ClientOptions) {
  // The paths of the routes start with a slash, which one at the end of the base would double.
  const url = baseUrl.replace(/\/+$/, '');

  async function send(route: Route, { path, query, body, token }: AnyOptions): Promise<unknown> {
    // 'GET /v1/me' gives 'GET' and '/v1/me'. The defaults are there for the types, as each route
    // has both parts.
    const [method = '', pattern = ''] = route.split(' ');
    const parameters = query
      ? `?${new URLSearchParams(Object.entries(query).map(([name, value]) => [name, String(value)]))}`
      : '';
    // Without a token, no Authorization header is set at all.
    const request = {
      method,
      headers: token ? { Authorization: `Bearer ${token}` } : undefined,
      body,
      tooLarge: tooLarge(),
      mostMegabytes,
    };
    const { response, data } = await sendRequest(
      url + fillPath(pattern, path) + parameters,
      request,
      fetchImpl,
    ).catch((error) => {
      // Errors of the client's own kind, such as `tooLarge()`, keep their message. The rest, such
      // as a lost connection or the time limit, become 'unreachable'.
      if (error instanceof PlatformApiError) throw error;
      return refuse('unreachable', 'The platform cannot be reached. Check your connection and try again.');
    });
    const { answer }: Endpoint = endpoints[route];
    // Stands after the `catch`, so that an error thrown by the check isn't reported as a lost
    // connection.
    return checkAnswer(response, data, answer);
  }
  // For routes that don't fit the helpers below, or need a query. The cast relies on `send` having
  // put the answer through the check of the same route.
  const call = <Name extends Route>(
    route: Name,
    options: CallOptions<Name, Endpoints[Name], { token: string }>,
  ) => send(route, options) as AnswerTo<Name>;

  // Most calls are about a game, in the name of its creator.
  const read =
    <Name extends GameRoute>(route: Name) =>
    async (token: string, gameId: string) =>
      send(route, { token, path: ofGame(gameId) }) as AnswerTo<Name>;
  // The inner function is async so that a refusal by `ofGame` rejects the promise, like any
  // failure of the call, instead of being thrown at the caller.
  const change =
    <Name extends GameRoute>(route: Name) =>
    async (token: string, gameId: string, body: BodyOf<Name>) =>
      send(route, { token, path: ofGame(gameId), body }) as AnswerTo<Name>;
  const save =
    <Name extends EntryRoute>(route: Name) =>
    async (token: string, gameId: string, name: string, body: BodyOf<Name>) =>
      send(route, { token, path: ofEntry(gameId, name), body }) as AnswerTo<Name>;
  // Passes no token, so these methods can be called without a session.
  const readPublic =
    <Name extends GameRoute>(route: Name) =>
    async (gameId: string) =>
      send(route, { path: ofGame(gameId) }) as AnswerTo<Name>;

  // Both settings of the chain go through this route, each sending its own field alone.
  const changeChain = change('PUT /v1/games/:gameId/chain');
  const readEconomy = read('GET /v1/games/:gameId/economy');

  return {
    baseUrl: url,

    // --- Signing in

    prepareSignIn: async (body: BodyOf<'POST /v1/auth/nonce'>) => call('POST /v1/auth/nonce', { body }),
    verifySignIn: async (body: BodyOf<'POST /v1/auth/verify'>) => call('POST /v1/auth/verify', { body }),
    getMe: async (token: string) => call('GET /v1/me', { token }),
    setNickname: async (token: string, nickname: string) => call('PUT /v1/me', { token, body: { nickname } }),
    signOut: async (token: string) => call('POST /v1/auth/logout', { token }),
    startDesktopLogin: async () => call('POST /v1/auth/desktop/start', { body: {} }),
    completeDesktopLogin: async (token: string, code: string) =>
      call('POST /v1/auth/desktop/complete', { token, body: { code } }),
    // Takes no token: the code and the secret from the start of the login stand in for one.
    pollDesktopLogin: async ({ code, secret }: DesktopLoginStart) =>
      call('POST /v1/auth/desktop/poll', { body: { code, secret } }),

    // --- Games

    registerGame: async (token: string, body: BodyOf<'POST /v1/games'>) =>
      call('POST /v1/games', { token, body }),
    getGame: readPublic('GET /v1/games/:gameId'),
    getPublication: readPublic('GET /v1/games/:gameId/publication'),

    // --- Networks and tokens

    getNetworks: async () => (await call('GET /v1/networks', {})).networks,
    getChainConfig: readPublic('GET /v1/games/:gameId/chain-config'),
    setGameNetwork: (token: string, gameId: string, network: string) =>
      changeChain(token, gameId, { network }),
    setMainnetWrites: (token: string, gameId: string, mainnetWritesEnabled: boolean) =>
      changeChain(token, gameId, { mainnetWritesEnabled }),
    checkToken: (
      token: string,
      gameId: string,
      address: string,
      creationSignature: string | undefined,
      kovaOnly: boolean,
    ) =>
      change('POST /v1/games/:gameId/token/check')(token, gameId, { address, creationSignature, kovaOnly }),
    linkToken: change('PUT /v1/games/:gameId/token'),
    unlinkToken: read('DELETE /v1/games/:gameId/token'),
    // The network becomes a part of the path, so it is limited to 1 to 40 small letters, digits
    // and hyphens.
    getLaunchOptions: async (network: string) => {
      if (!/^[a-z0-9-]{1,40}$/.test(network)) refuse('bad_network', 'The network is not valid.');
      return call('GET /v1/launchpads/kova/:network', { path: { network } });
    },
    // Without a coin, the body is an empty object rather than none.
    prepareLaunch: (token: string, gameId: string, coin?: CoinForm) =>
      change('POST /v1/games/:gameId/token/launch')(token, gameId, coin ?? {}),

    // --- The economy of a game

    async getEconomy(token: string, gameId: string): Promise<GameEconomy> {
      const economy = await readEconomy(token, gameId);
      // Each list is measured by itself: 1000 entries pass, 1001 don't. A missing list has no
      // length, and the comparison is then false.
      if (Object.values(economy).some((list) => list?.length > mostPartsOfEconomy)) throw tooLarge();
      return economy;
    },
    saveValue: save('PUT /v1/games/:gameId/values/:name'),
    saveReward: save('PUT /v1/games/:gameId/rewards/:name'),
    saveDaily: change('PUT /v1/games/:gameId/daily'),
    saveQuest: save('PUT /v1/games/:gameId/quests/:name'),
    saveLeaderboard: save('PUT /v1/games/:gameId/leaderboards/:name'),
    getLeaderboard: async (gameId: string, name: string, period: PeriodChoice) =>
      call('GET /v1/games/:gameId/leaderboards/:name', {
        path: ofEntry(gameId, name),
        query: { period, limit: 10 },
      }),

    listAirdrops: read('GET /v1/games/:gameId/airdrops'),
    previewAirdrop: change('POST /v1/games/:gameId/airdrops/preview'),
    // The key comes from the caller, so that a repeated attempt can carry the same one.
    sendAirdrop: async (
      token: string,
      gameId: string,
      body: AirdropRequest,
      { idempotencyKey, note, ...expect }: AirdropConfirmation,
    ) => {
      if (!/^[\w.:-]{8,80}$/.test(idempotencyKey)) refuse('bad_key', 'The request key is not valid.');
      // What remains of the confirmation goes under `expect`, apart from the request itself. An
      // empty note counts as none.
      const request = { ...body, idempotencyKey, expect, note: note || undefined };
      return change('POST /v1/games/:gameId/airdrops')(token, gameId, request);
    },

    // --- Its reward pool, which only the creator's signed transactions change

    getPool: read('GET /v1/games/:gameId/pool'),
    getPoolOptions: read('GET /v1/games/:gameId/pool/options'),
    preparePoolCreate: change('POST /v1/games/:gameId/pool/create'),
    confirmPoolCreate: async (token: string, gameId: string, txHash?: string) => {
      if (txHash !== undefined && !/^[1-9A-HJ-NP-Za-km-z]{64,88}$/.test(txHash))
        refuse('bad_hash', 'The wallet did not give a transaction hash.');
      return change('POST /v1/games/:gameId/pool/confirm')(token, gameId, { txHash });
    },
    preparePoolFund: change('POST /v1/games/:gameId/pool/fund'),
    preparePoolLimit: change('POST /v1/games/:gameId/pool/limit'),
    preparePoolWithdraw: change('POST /v1/games/:gameId/pool/withdraw'),
    preparePoolPause: (token: string, gameId: string, paused: boolean) =>
      change('POST /v1/games/:gameId/pool/pause')(token, gameId, { paused }),
  };
}
/**
 * Follows the returned object, so a method added there is part of the type at once.
 */
export type PlatformApiClient = ReturnType<typeof createPlatformApiClient>;
