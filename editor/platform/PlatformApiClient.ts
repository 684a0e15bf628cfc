import { type Check, record } from '@editor/services/answers';
import { readAnswerText } from '@foundation/files/readResponse';
import type {
  CoinForm,
  GameChainConfig,
  LaunchOptions,
  PlatformNetwork,
  PreparedLaunch,
  PreparedWalletTransaction,
  TokenCheckResult,
} from './chainRecords';
import type {
  AirdropConfirmation,
  AirdropPreview,
  AirdropRecord,
  AirdropRequest,
  EconomyDailyReward,
  EconomyLeaderboardPlaces,
  GameEconomy,
  LeaderboardBody,
  PeriodChoice,
  QuestBody,
  RewardBody,
  RewardPool,
  RewardPoolOptions,
  SaleShares,
  ValueBody,
} from './economyRecords';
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
export const isSessionEnded = (error: unknown): boolean =>
  error instanceof PlatformApiError && error.status === 401;

export interface PlatformGame {
  id: string;
  name: string;
  /** The wallet that put the game on the platform. */
  creator: string;
}
export interface GamePublication {
  /** The URL of the page where everybody can play it. */
  website: string;
}
export interface SignInResult {
  token: string;
  wallet: string;
  nickname?: string | null;
}
export interface PlatformAccount {
  wallet: string;
  nickname?: string | null;
}
export interface DesktopLoginStart {
  code: string;
  /** Stays with the device that started the sign-in. */
  secret: string;
}
export interface DesktopLoginStatus extends Partial<SignInResult> {
  status: string;
}

/** How the request of a method is sent. */
interface Call {
  method?: 'GET' | 'POST' | 'PUT' | 'DELETE';
  token?: string;
  body?: object;
}

const refuse = (code: string, message: string): never => {
  throw new PlatformApiError(0, code, message);
};
function gamePath(gameId: string, suffix = ''): string {
  if (!isPlatformGameId(gameId)) refuse('bad_game_id', 'The game ID is not valid.');
  return `/v1/games/${gameId.toLowerCase()}${suffix}`;
}
function namePath(gameId: string, collection: string, name: string): string {
  if (!isNameKey(name))
    refuse('bad_name', 'A name starts with a letter and has only small letters, digits and "_".');
  return gamePath(gameId, `/${collection}/${name}`);
}

/** What a change of the reward pool is about. */
export interface PoolAmount {
  token: string;
  /** In the smallest units of the token. */
  amount: string;
}

/** Returns undefined for what isn't JSON. */
function parseJson(text: string) {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

const unexpected = 'The platform answered with something else than it should. Try again later.';
const tooMuch = 'The platform answered with more than the editor can show.';
/** Projects can name a platform of anybody, and its texts are shown. */
const mostMegabytes = 4;
/** For each kind: all are shown, and compared with each other. Creators write them by hand. */
const mostPartsOfEconomy = 1000;

/** Rejects with a `PlatformApiError` when the platform refuses, and with another error when the connection breaks. */
export async function readPlatformAnswer<Answer>(response: Response): Promise<Answer> {
  const tooLarge = new PlatformApiError(response.status, 'too_large', tooMuch);
  const content = await readAnswerText(response, tooLarge, mostMegabytes);
  const answer = content ? parseJson(content) : null;
  // A network that wants its own login first answers in the platform's place, with a page.
  if (response.ok && answer !== undefined) return answer;
  const { code = 'error', message = 'The platform answered with an error.' } = answer?.error ?? {};
  throw new PlatformApiError(response.status, String(code), String(message));
}

const checkEconomy = record<GameEconomy>('values[]', 'rewards[]');

/** Some dialogs can't be closed while they wait. */
const longestWaitMs = 60_000;

interface ClientOptions {
  baseUrl: string;
  fetchImpl?: typeof fetch;
}

/** The games platform: it signs users in with their wallets, and keeps their games' tokens, publications and economies. */
export function createPlatformApiClient({
  baseUrl,
  fetchImpl = (input, init) => fetch(input, { ...init, signal: AbortSignal.timeout(longestWaitMs) }),
}: ClientOptions) {
  const url = baseUrl.replace(/\/+$/, '');

  async function request<Answer>(path: string, { method = 'GET', token, body }: Call = {}): Promise<Answer> {
    const headers = {
      ...(body && { 'content-type': 'application/json' }),
      ...(token !== undefined && { authorization: `Bearer ${token}` }),
    };
    const giveUp = () =>
      refuse('unreachable', 'The platform cannot be reached. Check your connection and try again.');
    const response = await fetchImpl(url + path, {
      method,
      headers,
      body: body && JSON.stringify(body),
    }).catch(giveUp);
    return readPlatformAnswer<Answer>(response).catch((error) => {
      if (error instanceof PlatformApiError) throw error;
      return giveUp();
    });
  }
  /** For what screens show at once: they would break on another answer. */
  const read = async <Answer>(path: string, check: Check<Answer>, call?: Call): Promise<Answer> => {
    const answer = await request<unknown>(path, call);
    try {
      return check(answer, null);
    } catch {
      return refuse('unexpected', unexpected);
    }
  };
  const post = <Answer>(path: string, body: object, token?: string) =>
    request<Answer>(path, { method: 'POST', token, body });
  const put = async (path: string, body: object, token: string) =>
    drop(request(path, { method: 'PUT', token, body }));
  const drop = async (answer: Promise<unknown>): Promise<void> => void (await answer);

  return {
    baseUrl: url,

    // --- Signing in

    prepareSignIn: async (body: { address: string; chainId: number; domain: string; uri: string }) =>
      post<{ message: string }>('/v1/auth/nonce', body),
    verifySignIn: async (body: { message: string; signature: string }) =>
      post<SignInResult>('/v1/auth/verify', body),
    getMe: async (token: string) => request<PlatformAccount>('/v1/me', { token }),
    setNickname: async (token: string, nickname: string) =>
      request<PlatformAccount>('/v1/me', { method: 'PUT', token, body: { nickname } }),
    signOut: async (token: string) => drop(request('/v1/auth/logout', { method: 'POST', token })),
    startDesktopLogin: async () => post<DesktopLoginStart>('/v1/auth/desktop/start', {}),
    completeDesktopLogin: async (token: string, code: string) =>
      post<unknown>('/v1/auth/desktop/complete', { code }, token),
    pollDesktopLogin: async (started: DesktopLoginStart) =>
      post<DesktopLoginStatus>('/v1/auth/desktop/poll', { code: started.code, secret: started.secret }),

    // --- Games

    registerGame: async (token: string, body: { name: string; projectUuid: string }) =>
      post<PlatformGame & { alreadyRegistered: boolean }>('/v1/games', body, token),
    getGame: async (gameId: string) => read(gamePath(gameId), record<PlatformGame>('id', 'name', 'creator')),
    getPublication: async (gameId: string) => request<GamePublication>(gamePath(gameId, '/publication')),

    // --- Networks and tokens

    getNetworks: async () =>
      (await read('/v1/networks', record<{ networks: PlatformNetwork[] }>('networks[]'))).networks,
    getChainConfig: async (gameId: string) =>
      read(gamePath(gameId, '/chain-config'), record<GameChainConfig>('network{}', 'writes{}')),
    setGameNetwork: async (token: string, gameId: string, network: string) =>
      put(gamePath(gameId, '/chain'), { network }, token),
    setMainnetWrites: async (token: string, gameId: string, mainnetWritesEnabled: boolean) =>
      put(gamePath(gameId, '/chain'), { mainnetWritesEnabled }, token),
    checkToken: async (
      token: string,
      gameId: string,
      address: string,
      /** The signature of the transaction that made the token. */
      creationSignature: string | undefined,
      /** The user named a coin of the outside launchpad. */
      kovaOnly: boolean,
    ) =>
      post<TokenCheckResult>(
        gamePath(gameId, '/token/check'),
        { address, creationSignature, kovaOnly },
        token,
      ),
    linkToken: async (
      token: string,
      gameId: string,
      body: { address: string; nonce: string; signature: string },
    ) => put(gamePath(gameId, '/token'), body, token),
    unlinkToken: async (token: string, gameId: string) =>
      drop(request(gamePath(gameId, '/token'), { method: 'DELETE', token })),
    getLaunchOptions: async (network: string) => {
      if (!/^[a-z0-9-]{1,40}$/.test(network)) refuse('bad_network', 'The network is not valid.');
      return request<LaunchOptions>(`/v1/launchpads/kova/${network}`);
    },
    prepareLaunch: async (token: string, gameId: string, coin?: CoinForm) =>
      post<PreparedLaunch>(gamePath(gameId, '/token/launch'), coin ?? {}, token),

    // --- The economy of a game

    async getEconomy(token: string, gameId: string): Promise<GameEconomy> {
      const economy = await read(gamePath(gameId, '/economy'), checkEconomy, { token });
      const isTooLong = Object.values(economy).some((list) => list?.length > mostPartsOfEconomy);
      return isTooLong ? refuse('too_large', tooMuch) : economy;
    },
    saveValue: async (token: string, gameId: string, name: string, body: ValueBody) =>
      put(namePath(gameId, 'values', name), body, token),
    saveReward: async (token: string, gameId: string, name: string, body: RewardBody) =>
      put(namePath(gameId, 'rewards', name), body, token),
    saveDaily: async (token: string, gameId: string, body: EconomyDailyReward) =>
      put(gamePath(gameId, '/daily'), body, token),
    saveQuest: async (token: string, gameId: string, name: string, body: QuestBody) =>
      put(namePath(gameId, 'quests', name), body, token),
    saveLeaderboard: async (token: string, gameId: string, name: string, body: LeaderboardBody) =>
      put(namePath(gameId, 'leaderboards', name), body, token),
    getLeaderboard: async (gameId: string, name: string, period: PeriodChoice) =>
      request<EconomyLeaderboardPlaces>(
        `${namePath(gameId, 'leaderboards', name)}?period=${period}&limit=10`,
      ),

    listAirdrops: async (token: string, gameId: string) =>
      read(gamePath(gameId, '/airdrops'), record<{ airdrops: AirdropRecord[] }>('airdrops[]'), { token }),
    previewAirdrop: async (token: string, gameId: string, body: AirdropRequest) =>
      post<AirdropPreview>(gamePath(gameId, '/airdrops/preview'), body, token),
    sendAirdrop: async (
      token: string,
      gameId: string,
      body: AirdropRequest,
      confirmed: AirdropConfirmation,
    ) => {
      const { idempotencyKey, note, ...expect } = confirmed;
      if (!/^[\w.:-]{8,80}$/.test(idempotencyKey)) refuse('bad_key', 'The request key is not valid.');
      return post<AirdropRecord>(
        gamePath(gameId, '/airdrops'),
        { ...body, idempotencyKey, expect, note: note || undefined },
        token,
      );
    },

    // --- Its reward pool, which only the creator's signed transactions change

    getPool: async (token: string, gameId: string) =>
      read(gamePath(gameId, '/pool'), record<RewardPool>('tokens[]'), { token }),
    getPoolOptions: async (token: string, gameId: string) =>
      read(gamePath(gameId, '/pool/options'), record<RewardPoolOptions>('defaults{}', 'platformBps#'), {
        token,
      }),
    preparePoolCreate: async (token: string, gameId: string, body: SaleShares) =>
      post<PreparedWalletTransaction>(gamePath(gameId, '/pool/create'), body, token),
    /** Without a hash, the platform looks for the pool by itself. */
    confirmPoolCreate: async (token: string, gameId: string, txHash?: string) => {
      if (txHash !== undefined && !/^[1-9A-HJ-NP-Za-km-z]{64,88}$/.test(txHash))
        refuse('bad_hash', 'The wallet did not give a transaction hash.');
      return post<{ status: string }>(gamePath(gameId, '/pool/confirm'), { txHash }, token);
    },
    preparePoolFund: async (token: string, gameId: string, body: PoolAmount) =>
      post<PreparedWalletTransaction>(gamePath(gameId, '/pool/fund'), body, token),
    preparePoolLimit: async (token: string, gameId: string, body: PoolAmount) =>
      post<PreparedWalletTransaction>(gamePath(gameId, '/pool/limit'), body, token),
    preparePoolWithdraw: async (token: string, gameId: string, body: PoolAmount) =>
      post<PreparedWalletTransaction>(gamePath(gameId, '/pool/withdraw'), body, token),
    preparePoolPause: async (token: string, gameId: string, paused: boolean) =>
      post<PreparedWalletTransaction>(gamePath(gameId, '/pool/pause'), { paused }, token),
  };
}
export type PlatformApiClient = ReturnType<typeof createPlatformApiClient>;
