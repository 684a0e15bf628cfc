/** What the games platform takes and answers. Both ends are typed by it: the client here, and the platform in `services/`. */
import { ifGiven, list, nothing, orNull, record } from '@editor/services/answers';
import { type Endpoint, shape } from '@editor/services/endpoints';
import type {
  CoinForm,
  GameChainConfig,
  LaunchOptions,
  PlatformNetwork,
  PlatformToken,
  PreparedLaunch,
  PreparedWalletTransaction,
  TokenCheckResult,
  TokenLinkProof,
} from './chainRecords';
import type {
  AirdropConfirmation,
  AirdropPayout,
  AirdropPreview,
  AirdropRecord,
  AirdropRequest,
  EconomyDailyReward,
  EconomyLeaderboard,
  EconomyLeaderboardPlaces,
  EconomyQuest,
  EconomyReward,
  EconomyValue,
  GameEconomy,
  LeaderboardBody,
  PeriodChoice,
  QuestBody,
  RewardBody,
  RewardPool,
  RewardPoolOptions,
  RewardPoolToken,
  SaleShares,
  ValueBody,
} from './economyRecords';

/**
 * Registering a game and looking one up both answer with this.
 */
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
/**
 * `token` is what later calls pass for endpoints that are not public, as `prepareLaunch` does with
 * `session.token`. The nickname can be missing or null, so readers need another way to name the
 * user, such as the wallet.
 */
export interface SignInResult {
  token: string;
  wallet: string;
  nickname?: string | null;
}
export interface PlatformAccount {
  wallet: string;
  nickname?: string | null;
}
/**
 * The answer of the start call and also the whole body of the poll call. The call that completes
 * the sign-in sends the code alone, so the secret is not needed where the user confirms.
 */
export interface DesktopLoginStart {
  code: string;
  /** Stays with the device that started the sign-in. */
  secret: string;
}
/**
 * The fields of the sign-in result are optional here because a poll can be answered before the
 * user has finished. Check that `token` and `wallet` are there before making a session of them.
 */
export interface DesktopLoginStatus extends Partial<SignInResult> {
  status: string;
}
/** What a change of the reward pool is about. */
export interface PoolAmount {
  /**
   * The address of the token's mint, as in `PlatformToken`. For a token with 6 decimals, an amount
   * of "2500000" beside it means 2.5 tokens.
   */
  token: string;
  /** In the smallest units of the token. */
  amount: string;
}

/**
 * Reading and changing the account give the same answer, so both endpoints share this. In these
 * field lists, a leading `?` marks what can be missing or null. At the end of a name, `#` stands
 * on numbers, `?` on booleans, `$` on amounts in decimal digits and `[]` on arrays. Keep the marks
 * in step with the record types when a field changes.
 */
const account = record<PlatformAccount>('wallet', '?nickname');

/**
 * Each key is the method and the path. `isPublic` marks calls that work without a session; a
 * browser sign-in asks for a nonce message and then sends it back signed, both before there is a
 * token. On the desktop the order is start, complete, poll: the device starts and keeps polling
 * with its secret, while a signed-in session completes the code. `satisfies` checks the entries
 * yet keeps their exact keys and types, which a plain annotation would widen.
 */
export const signInEndpoints = {
  'GET /health': { isPublic: true, answer: nothing },
  'POST /v1/auth/nonce': {
    isPublic: true,
    body: shape<{ address: string; chainId: number; domain: string; uri: string }>(),
    answer: record<{ message: string }>('message'),
  },
  'POST /v1/auth/verify': {
    isPublic: true,
    body: shape<{ message: string; signature: string }>(),
    answer: record<SignInResult>('token', 'wallet', '?nickname'),
  },
  'POST /v1/auth/logout': { answer: nothing },
  'GET /v1/me': { answer: account },
  'PUT /v1/me': { body: shape<{ nickname: string }>(), answer: account },
  'POST /v1/auth/desktop/start': {
    isPublic: true,
    body: shape<Record<never, never>>(),
    answer: record<DesktopLoginStart>('code', 'secret'),
  },
  'POST /v1/auth/desktop/complete': { body: shape<{ code: string }>(), answer: nothing },
  'POST /v1/auth/desktop/poll': {
    isPublic: true,
    body: shape<DesktopLoginStart>(),
    answer: record<DesktopLoginStatus>('status', '?token', '?wallet', '?nickname'),
  },
} satisfies Record<string, Endpoint>;

/**
 * Its decimals are needed to turn the smallest units into what users read: with 9 decimals,
 * 100000000 units are 0.1 of the currency.
 */
const currency = record<PlatformNetwork['nativeCurrency']>('symbol', 'decimals#');
/**
 * Kept as a list because it is spread both into `record`, for a single network, and into `list`,
 * for all of them. A field added here reaches both. `as const` keeps the exact strings, where a
 * plain array would widen them to `string`.
 */
const networkFields = [
  'key',
  'name',
  'chainId#',
  '?explorerUrl',
  '?rpcUrl',
  { nativeCurrency: currency },
] as const;
/**
 * Used for the network in a game's chain configuration and in the transactions prepared for its
 * reward pool.
 */
const network = record<PlatformNetwork>(...networkFields);

/**
 * The type argument says what callers see, while the strings name fields of the answer, and the
 * two lists can differ: `alreadyRegistered` is in the type alone. Changing the chain takes either
 * a network or the mainnet switch in one body, so changing both takes two calls.
 */
export const gameEndpoints = {
  'GET /v1/networks': {
    isPublic: true,
    answer: record<{ networks: PlatformNetwork[] }>({ networks: list<PlatformNetwork>(...networkFields) }),
  },
  'POST /v1/games': {
    body: shape<{ name: string; projectUuid: string }>(),
    answer: record<PlatformGame & { alreadyRegistered: boolean }>('id', 'name', 'creator'),
  },
  'GET /v1/games/:gameId': { isPublic: true, answer: record<PlatformGame>('id', 'name', 'creator') },
  'GET /v1/games/:gameId/chain-config': {
    isPublic: true,
    answer: record<GameChainConfig>({
      network,
      token: orNull(record<PlatformToken>('address', '?name', '?symbol', 'decimals#')),
      writes: record<GameChainConfig['writes']>('enabled?'),
    }),
  },
  'PUT /v1/games/:gameId/chain': {
    body: shape<{ network: string } | { mainnetWritesEnabled: boolean }>(),
    answer: nothing,
  },
} satisfies Record<string, Endpoint>;

/**
 * Has no `source`, because the answer of the check gives that beside the token and not inside it.
 */
const checkedToken = record<TokenCheckResult['token']>('address', '?name', '?symbol', 'decimals#');

/**
 * Linking takes two steps. The check answers with a proof, whose message the signer signs, and the
 * `PUT` sends back its nonce with the signature. A token with a problem, or without a proof, has
 * nothing to sign. The launch endpoint serves two flows with one answer, hence the optional
 * fields: an empty body is for the launchpad's own page, a filled one for a transaction that the
 * wallet signs.
 */
export const tokenEndpoints = {
  'GET /v1/launchpads/kova/:network': {
    isPublic: true,
    answer: record<LaunchOptions>('available?', '?reason'),
  },
  /** Without a form, the coin is made on the launchpad's own page. */
  'POST /v1/games/:gameId/token/launch': {
    body: shape<Partial<CoinForm>>(),
    answer: record<PreparedLaunch>('website', '?url', '?mint', '?transaction'),
  },
  'POST /v1/games/:gameId/token/check': {
    /** The signature is that of the transaction that made the token. With `kovaOnly`, the user named a coin of the launchpad. */
    body: shape<{ address: string; creationSignature?: string; kovaOnly: boolean }>(),
    answer: record<TokenCheckResult>('source', '?launcherKind', {
      token: checkedToken,
      problem: ifGiven(record<{ message: string }>('message')),
      proof: ifGiven(record<TokenLinkProof>('signer', 'signerIsYou?', 'nonce', 'message')),
    }),
  },
  'PUT /v1/games/:gameId/token': {
    body: shape<{ address: string; nonce: string; signature: string }>(),
    answer: nothing,
  },
  'DELETE /v1/games/:gameId/token': { answer: nothing },
} satisfies Record<string, Endpoint>;

/**
 * The archive is sent in parts, each a `Blob` under the same upload and count, and then finished.
 * Both `PUT` paths have the same number of segments and differ in the last one, which is either
 * `finish` or the index of a part.
 */
export const publicationEndpoints = {
  'GET /v1/games/:gameId/publication': { isPublic: true, answer: record<GamePublication>('website') },
  /** Once all parts of the archive have arrived. */
  'PUT /v1/games/:gameId/publication/:upload/:count/finish': { answer: record<GamePublication>('website') },
  'PUT /v1/games/:gameId/publication/:upload/:count/:index': { body: shape<Blob>(), answer: nothing },
} satisfies Record<string, Endpoint>;

/**
 * Shared by the list of past airdrops and the answer to a new one, so both give the same record.
 * `board` and `top` are optional in the target because they belong to leaderboard airdrops; a list
 * of wallets or all players has neither.
 */
const airdrop = [
  'id',
  'createdAt',
  'currency',
  'amount$',
  'recipients#',
  '?note',
  { target: record<AirdropRecord['target']>('kind', '?board', '?top#') },
] as const;

/** What creators set. Players' own calls are in the extension of their games. */
export const economyEndpoints = {
  'GET /v1/games/:gameId/economy': {
    answer: record<GameEconomy>({
      values: list<EconomyValue>(
        'currency',
        'claimable?',
        '?token',
        '?unitsPerPoint$',
        '?maxPointsPerVoucher$',
      ),
      rewards: list<EconomyReward>('event', 'currency', 'amount$', '?dailyCap$', 'cooldownSeconds#'),
      daily: orNull(record<EconomyDailyReward>('currency', 'amounts$[]', 'afterLast')),
      quests: ifGiven(
        list<EconomyQuest>('quest', 'title', 'event', 'target#', 'currency', 'amount$', 'repeat'),
      ),
      leaderboards: ifGiven(
        list<EconomyLeaderboard>('board', 'title', 'period', '?maxScore#', '?prizeCurrency', 'prizes$[]'),
      ),
    }),
  },
  'PUT /v1/games/:gameId/values/:name': { body: shape<ValueBody>(), answer: nothing },
  'PUT /v1/games/:gameId/rewards/:name': { body: shape<RewardBody>(), answer: nothing },
  'PUT /v1/games/:gameId/daily': { body: shape<EconomyDailyReward>(), answer: nothing },
  'PUT /v1/games/:gameId/quests/:name': { body: shape<QuestBody>(), answer: nothing },
  'PUT /v1/games/:gameId/leaderboards/:name': { body: shape<LeaderboardBody>(), answer: nothing },
  'GET /v1/games/:gameId/leaderboards/:name': {
    isPublic: true,
    query: shape<{ period: PeriodChoice; limit: number }>(),
    answer: record<EconomyLeaderboardPlaces>({
      top: list<EconomyLeaderboardPlaces['top'][number]>('place#', 'player', 'score#'),
    }),
  },

  'GET /v1/games/:gameId/airdrops': {
    answer: record<{ airdrops: AirdropRecord[] }>({ airdrops: list<AirdropRecord>(...airdrop) }),
  },
  'POST /v1/games/:gameId/airdrops/preview': {
    body: shape<AirdropRequest>(),
    answer: record<AirdropPreview>('currency', 'amount$', 'recipients#', 'total$', 'listId', 'sample[]', {
      payout: ifGiven(record<AirdropPayout>('token', 'units$', 'pool?', '?covered?', '?poolBalance$')),
    }),
  },
  'POST /v1/games/:gameId/airdrops': {
    body: shape<
      AirdropRequest & {
        /**
         * Must stay the same when a request is repeated after a lost answer. A new key would make
         * the repeat a new airdrop.
         */
        idempotencyKey: string;
        /**
         * Taken from the preview that the creator saw: for 3 recipients at "50" each, the total is
         * "150". It travels with the full request, so that what was confirmed can be compared with
         * what would be given now.
         */
        expect: Pick<AirdropConfirmation, 'recipients' | 'total' | 'listId'>;
        note?: string;
      }
    >(),
    answer: record<AirdropRecord>(...airdrop),
  },
} satisfies Record<string, Endpoint>;

/** For the creator's wallet to sign. */
const prepared = record<PreparedWalletTransaction>('?transaction', { network });
/**
 * Funding, limiting and withdrawing all name a token and an amount, and all answer with a
 * transaction to sign. An answer of the platform is therefore not yet a change of the pool; the
 * wallet still has to send it.
 */
const change = { body: shape<PoolAmount>(), answer: prepared };

/**
 * Creating a pool takes the creator's signature in between: `create` prepares the transaction, the
 * wallet sends it, and `confirm` then reports the status. Balances, limits and payouts can each be
 * null when they could not be read, which is not the same as "0".
 */
export const poolEndpoints = {
  'GET /v1/games/:gameId/pool': {
    answer: record<RewardPool>('?address', 'contractsOnNetwork?', '?paused?', {
      tokens: list<RewardPoolToken>(
        'token',
        '?symbol',
        '?decimals#',
        '?balance$',
        '?maxPerVoucher$',
        '?paidLast7Days$',
      ),
    }),
  },
  'GET /v1/games/:gameId/pool/options': {
    answer: record<RewardPoolOptions>('platformBps#', 'available?', '?reason', {
      defaults: record<SaleShares>('creatorBps#', 'poolBps#', 'burnBps#'),
    }),
  },
  'POST /v1/games/:gameId/pool/create': { body: shape<SaleShares>(), answer: prepared },
  /** Without a hash, the platform looks for the pool by itself. */
  'POST /v1/games/:gameId/pool/confirm': {
    body: shape<{ txHash?: string }>(),
    answer: record<{ status: string }>('status'),
  },
  'POST /v1/games/:gameId/pool/fund': change,
  'POST /v1/games/:gameId/pool/limit': change,
  'POST /v1/games/:gameId/pool/withdraw': change,
  'POST /v1/games/:gameId/pool/pause': { body: shape<{ paused: boolean }>(), answer: prepared },
} satisfies Record<string, Endpoint>;
