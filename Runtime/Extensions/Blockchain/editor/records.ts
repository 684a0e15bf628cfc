/** What games and the games platform tell each other. Amounts are whole numbers in decimal digits, exact at any size. */
import type { GameChainConfig, PlatformNetwork } from '@editor/platform/chainRecords';
import type { Check } from '@editor/services/answers';

export type Network = Pick<PlatformNetwork, 'key' | 'name' | 'chainId' | 'nativeCurrency' | 'rpcUrl'>;

export type ChainSettings = GameChainConfig;

export interface PlayerState {
  values: { currency: string; amount: string; claimable: boolean }[];
  quests: { quest: string; title: string; count: number; target: number; isDone: boolean }[];
  /** Null when the game has none. */
  daily: { isReady: boolean; currency: string; amount: string } | null;
  leaderboards: { board: string; title: string }[];
}

/** After everything that can change what the player has. */
interface Changed {
  player: PlayerState;
}
export interface GivenReward extends Changed {
  amount: string;
  /** The quests that this has completed. */
  completed: { quest: string; title: string }[];
}
export interface SentScore {
  isBest: boolean;
}

export interface Place {
  place: number;
  player: string;
  score: number;
}
export interface Leaderboard {
  title: string;
  top: Place[];
  own: Place | null;
  prizes: string[];
  prizeCurrency: string | null;
  /** The places of the period before, unless it never ends. */
  previous: Place[];
}

/** A transaction in base64, and the id under which the platform follows it. */
export interface PreparedPayment {
  id: string;
  transaction: string;
}
export interface PaymentStatus extends Changed {
  status: 'waiting' | 'done' | 'cancelled';
}

export type Side = 'Buy' | 'Sell';
/** In the smallest units. */
export interface SwapQuote {
  get: string;
  fee: string;
}

/** By the key, the platform knows a request again that gives or takes something. */
type Once<Body> = Body & { key: string };
type Call<Body, Answer> = { body: Body; answer: Check<Answer> };

/** What games ask, below the path of their own game. It types both ends: the game, and the platform in `services/`. */
export interface GameEndpoints {
  'GET /chain-config': { answer: Check<ChainSettings> };

  'POST /player/nonce': Call<{ address: string }, { message: string }>;
  'POST /player/verify': Call<{ message: string; signature: string }, { token: string } & Changed>;
  'POST /player/logout': Call<Record<never, never>, void>;
  'GET /player/state': { answer: Check<PlayerState> };

  'POST /player/events': Call<Once<{ event: string }>, GivenReward>;
  'POST /player/spend': Call<Once<{ currency: string; amount: string; reason: string }>, Changed>;
  'POST /player/daily': Call<Once<Record<never, never>>, GivenReward>;
  /** Without an amount, all that can be withdrawn. */
  'POST /player/claims': Call<Once<{ currency: string; amount: string }>, PreparedPayment>;
  /** Without a mint, the player pays with the coin of the network. */
  'POST /player/purchases': Call<Once<{ item: string; mint: string; maxPrice: string }>, PreparedPayment>;
  'GET /player/payments/:payment': { answer: Check<PaymentStatus> };
  'POST /player/scores': Call<Once<{ board: string; score: number }>, SentScore>;
  'GET /player/leaderboards/:board': { answer: Check<Leaderboard> };

  'POST /swap/quote': Call<{ side: Side; amount: string }, SwapQuote>;
  'POST /swap/prepare': Call<
    { side: Side; amount: string; minimum: string; address: string },
    PreparedPayment
  >;
  'GET /swap/:payment': { answer: Check<Pick<PaymentStatus, 'status'>> };
}
export type GameRoute = keyof GameEndpoints;
export type GameRequest<Route extends GameRoute> = GameEndpoints[Route] extends { body: infer Body }
  ? Body
  : undefined;
export type GameAnswer<Route extends GameRoute> = ReturnType<GameEndpoints[Route]['answer']>;
