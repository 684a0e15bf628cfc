/** The economy of a game: what its creator has set, and what its players have. Pure state and the rules that several ask for. */
import type {
  AirdropRecord,
  EconomyLeaderboard,
  GameEconomy,
  PeriodChoice,
} from '@editor/platform/economyRecords';
import type { NetworkKey } from './networks';

/** Days are numbers, counted since 1970 in UTC. */
export interface Player {
  /** Points, by the name of the value. */
  values: Map<string, bigint>;
  /** What each event has given so far. */
  rewards: Map<string, { times: number; lastAt: number; day: number; givenThatDay: bigint }>;
  /** The count is that of the day, for quests that come back every day. */
  quests: Map<string, { day: number; count: number; isDone: boolean }>;
  /** When the daily reward was taken last, and the how manieth day in a row that was. */
  daily: { day: number; row: number } | null;
}

/** Points that wait for the player to withdraw them with a transaction. */
export interface Claim {
  /** Names the payment on the chain. */
  id: string;
  /** The one of the game when the player asked. */
  network: NetworkKey;
  wallet: string;
  currency: string;
  points: bigint;
  units: bigint;
  token: string;
  /** Then the player gets the points back. */
  endsAt: number;
}

export interface Economy extends Required<GameEconomy> {
  /** What the shop sells: prices, by the token that pays. */
  items: Map<string, Map<string, bigint>>;
  claims: Claim[];
  /** Payments that players were asked for, until their game knows that they have paid. */
  purchases: { id: string; wallet: string; item: string; token: string }[];
  /** The answers to what games have sent, by wallet and key: a repeated request does nothing more. */
  answers: Map<string, unknown>;
  /** By wallet. */
  players: Map<string, Player>;
  /** Best scores: by leaderboard, by period, by wallet. */
  scores: Map<string, Map<number, Map<string, { score: number; at: number }>>>;
  /** Each change of a player's points, the latest last. */
  history: { wallet: string; currency: string; amount: bigint; reason: string }[];
  /** By idempotency key. */
  airdrops: Map<string, AirdropRecord>;
  /** The periods whose prizes were given, as "board/period". */
  awarded: Set<string>;
}

export const makeEconomy = (): Economy => ({
  values: [],
  rewards: [],
  daily: null,
  quests: [],
  leaderboards: [],
  items: new Map(),
  claims: [],
  purchases: [],
  answers: new Map(),
  players: new Map(),
  scores: new Map(),
  history: [],
  airdrops: new Map(),
  awarded: new Set(),
});

/** Who isn't known yet has nothing. */
export function getPlayer(economy: Economy, wallet: string): Player {
  const known = economy.players.get(wallet);
  if (known) return known;
  const player: Player = { values: new Map(), rewards: new Map(), quests: new Map(), daily: null };
  economy.players.set(wallet, player);
  return player;
}

export const getPoints = (economy: Economy, wallet: string, currency: string): bigint =>
  economy.players.get(wallet)?.values.get(currency) ?? 0n;

/** Every change of points goes through here. Returns whether the player had enough. */
export function changePoints(
  economy: Economy,
  wallet: string,
  currency: string,
  amount: bigint,
  reason: string,
): boolean {
  const { values } = getPlayer(economy, wallet);
  const points = (values.get(currency) ?? 0n) + amount;
  if (points < 0n) return false;
  values.set(currency, points);
  economy.history.push({ wallet, currency, amount, reason });
  return true;
}

const dayLength = 86_400_000;
export const getDay = (time: number): number => Math.floor(time / dayLength);

/** Weeks start on Monday; 1970 started on a Thursday. */
export const getPeriod = (board: EconomyLeaderboard, time: number): number =>
  ({ daily: getDay(time), weekly: Math.floor((getDay(time) + 3) / 7), all_time: 0 })[board.period];

export interface Place {
  place: number;
  player: string;
  score: number;
}
/** All of them, the first place first. Among equal scores, the earlier one is first. */
export function getPlaces(economy: Economy, board: EconomyLeaderboard, period: number): Place[] {
  const sign = board.higherIsBetter ? -1 : 1;
  return [...(economy.scores.get(board.board)?.get(period) ?? [])]
    .sort(([, one], [, other]) => sign * (one.score - other.score) || one.at - other.at)
    .map(([player, { score }], index) => ({ place: index + 1, player, score }));
}
export const choosePeriod = (board: EconomyLeaderboard, choice: PeriodChoice, time: number): number =>
  getPeriod(board, time) - (choice === 'previous' && board.period !== 'all_time' ? 1 : 0);

/** Gives the prizes of the periods that have ended, once. Later changes of the prizes are for later periods. */
export function awardPrizes(economy: Economy, time: number): void {
  for (const board of economy.leaderboards) {
    for (const period of economy.scores.get(board.board)?.keys() ?? []) {
      const key = `${board.board}/${period}`;
      if (period >= getPeriod(board, time) || economy.awarded.has(key)) continue;
      economy.awarded.add(key);
      const places = getPlaces(economy, board, period);
      for (const [index, prize] of board.prizes.entries()) {
        const winner = places[index];
        if (winner && board.prizeCurrency)
          changePoints(economy, winner.player, board.prizeCurrency, BigInt(prize), `prize ${board.board}`);
      }
    }
  }
}
