import type { Result, Sent } from '../handlers';
import type { PlatformState } from './state';

/** What a handler knows besides what the client has sent. */
export interface PlatformCall {
  /** The wallet that is signed in. Refuses the call when there is none. */
  getWallet(): string;
  /** Where the calling page is from, as the browser says. */
  origin: string;
  token: string;
  state: PlatformState;
  siteUrl: string;
}
/** A call about a game. */
export interface GameCall extends PlatformCall {
  path: { gameId: string };
}

/** One function for each endpoint of the platform, typed by the client's table. */
export type PlatformHandlers<Endpoints> = {
  [Route in keyof Endpoints]: (
    call: PlatformCall & Sent<Route, Endpoints[Route]>,
  ) => Result<Endpoints[Route]>;
};
