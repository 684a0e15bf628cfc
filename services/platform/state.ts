import type { PlatformGame } from '@editor/platform/PlatformApiClient';

export interface SignInRequest {
  code: string;
  secret: string;
  /** The wallet that approved it. */
  wallet?: string;
  expiresAt: number;
}

/** All that the local platform remembers. Every answer follows from it. */
export const makePlatformState = () => ({
  /** The texts that wallets were asked to sign, with their addresses. */
  challenges: new Map<string, string>(),
  /** Wallets, by the token of their session. */
  sessions: new Map<string, string>(),
  /** By wallet. */
  nicknames: new Map<string, string>(),
  /** By code. */
  signInRequests: new Map<string, SignInRequest>(),
  games: new Map<string, PlatformGame & { projectUuid: string }>(),
});
export type PlatformState = ReturnType<typeof makePlatformState>;
