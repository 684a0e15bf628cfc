/** What the games platform answers to games. Amounts are whole numbers in decimal digits, exact at any size. */
import type { GameChainConfig, PlatformNetwork } from '@editor/platform/chainRecords';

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
