/**
 * A game's economy, as the games platform keeps it. Amounts are whole numbers in decimal digits, exact at any size: points
 * of a value, or the smallest units of a token. What players are and count are numbers.
 */

/** What players earn and spend: coins, gems, keys. */
export interface EconomyValue {
  currency: string;
  /** Players can withdraw it as tokens. */
  claimable: boolean;
  token?: string;
  /** What one point pays, in units of the token. */
  unitsPerPoint?: string;
  /** Null has no limit. */
  maxPointsPerVoucher?: string | null;
}
export type ValueBody =
  | { claimable: false }
  | { claimable: true; token: string; unitsPerPoint: string; maxPointsPerVoucher: string | null };

/** What an event of the game gives. */
export interface EconomyReward {
  event: string;
  currency: string;
  amount: string;
  /** The most that a player gets in a day; null has no limit. */
  dailyCap: string | null;
  cooldownSeconds: number;
  /** Once per player. */
  once: boolean;
  active: boolean;
}
export type RewardBody = Omit<EconomyReward, 'event'>;

export interface EconomyDailyReward {
  currency: string;
  /** For days in a row. */
  amounts: string[];
  afterLast: 'repeat_last' | 'restart';
  active: boolean;
}

export interface EconomyQuest {
  quest: string;
  title: string;
  /** What it counts, up to the target. */
  event: string;
  target: number;
  currency: string;
  amount: string;
  repeat: 'once' | 'daily';
  active: boolean;
}
export type QuestBody = Omit<EconomyQuest, 'quest'>;

export type LeaderboardPeriod = 'daily' | 'weekly' | 'all_time';
export interface EconomyLeaderboard {
  board: string;
  title: string;
  period: LeaderboardPeriod;
  higherIsBetter: boolean;
  maxScore: number | null;
  prizeCurrency: string | null;
  /** The first place's first. */
  prizes: string[];
  active: boolean;
}
export type LeaderboardBody = Omit<EconomyLeaderboard, 'board'>;

export interface GameEconomy {
  values: EconomyValue[];
  rewards: EconomyReward[];
  daily: EconomyDailyReward | null;
  quests?: EconomyQuest[];
  leaderboards?: EconomyLeaderboard[];
}

/** The running period, or the one before. */
export type PeriodChoice = 'current' | 'previous';
export interface EconomyLeaderboardPlaces {
  top: { place: number; player: string; score: number }[];
}

/** Who gets an airdrop. */
export type AirdropTarget =
  | { kind: 'list'; wallets: string[] }
  | { kind: 'leaderboard'; board: string; period: PeriodChoice; top: number }
  | { kind: 'players' }
  | { kind: 'holders'; atLeast: string };
export interface AirdropRequest {
  currency: string;
  /** For each player. */
  amount: string;
  target: AirdropTarget;
}
export interface AirdropPayout {
  token: string;
  units: string;
  /** The game has a reward pool. */
  pool: boolean;
  /** The pool holds as much; null when it could not be read. */
  covered?: boolean | null;
  poolBalance?: string | null;
}
export interface AirdropPreview {
  currency: string;
  amount: string;
  recipients: number;
  total: string;
  listId: string;
  sample: string[];
  /** Only for a value that players can withdraw. */
  payout?: AirdropPayout | null;
}
/** What the creator has confirmed. The same key gives once, however often it is sent. */
export interface AirdropConfirmation {
  idempotencyKey: string;
  recipients: number;
  total: string;
  listId: string;
  note?: string;
}
export interface AirdropRecord {
  id: string;
  createdAt: string;
  currency: string;
  amount: string;
  recipients: number;
  target: { kind: string; board?: string; top?: number };
  note?: string | null;
}

/** Null where it could not be read. */
export interface RewardPoolToken {
  token: string;
  symbol?: string | null;
  decimals?: number | null;
  balance: string | null;
  /** The most that one withdrawal gets; "0" pays nothing. */
  maxPerVoucher: string | null;
  paidLast7Days: string | null;
}
export interface RewardPool {
  address?: string | null;
  contractsOnNetwork: boolean;
  paused: boolean | null;
  tokens: RewardPoolToken[];
}
/** How the money of a sale is split, in hundredths of a percent. */
export interface SaleShares {
  creatorBps: number;
  poolBps: number;
  burnBps: number;
}
export interface RewardPoolOptions {
  defaults: SaleShares;
  platformBps: number;
  available: boolean;
  reason?: string | null;
}
