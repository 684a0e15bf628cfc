import type { PlatformToken } from '@editor/platform/chainRecords';
import type { PlatformGame } from '@editor/platform/endpoints';
import { makeChain } from './chain';
import type { Economy } from './economy';
import type { NetworkKey } from './networks';

export interface SignInRequest {
  code: string;
  secret: string;
  /** The wallet that approved it. */
  wallet?: string;
  expiresAt: number;
}

export interface GameRecord extends PlatformGame {
  projectUuid: string;
  network: NetworkKey;
  mainnetWritesEnabled: boolean;
  token: PlatformToken | null;
  economy: Economy;
}

/** All that the local platform remembers. Every answer follows from it. */
export const makePlatformState = () => ({
  /** The texts that wallets were asked to sign, with their addresses. */
  challenges: new Map<string, string>(),
  /** Wallets, by the token of their session. */
  sessions: new Map<string, string>(),
  /** By wallet. */
  nicknames: new Map<string, string>(),
  /** The texts that players were asked to sign for a game. */
  playerChallenges: new Map<string, { gameId: string; wallet: string }>(),
  /** Players of games, by token: creators' tokens are others. */
  players: new Map<string, { gameId: string; wallet: string }>(),
  /** By code. */
  signInRequests: new Map<string, SignInRequest>(),
  games: new Map<string, GameRecord>(),
  /** The files of published games, by game. */
  publications: new Map<string, Record<string, Uint8Array>>(),
  /** The archives that are still arriving. Those that were published are empty. */
  uploads: new Map<string, { gameId: string; chunks: Map<number, Buffer>; isPublished: boolean }>(),
  /** The texts by which wallets link tokens to games, by nonce. */
  tokenProofs: new Map<string, { gameId: string; signer: string; message: string; token: PlatformToken }>(),
  chains: { solana: makeChain(), 'solana-devnet': makeChain() },
  /** The platform can stop all transactions. */
  areTransactionsPaused: false,
  /** Tests can replace it, to get to another day. */
  getTime: () => Date.now(),
});
export type PlatformState = ReturnType<typeof makePlatformState>;
