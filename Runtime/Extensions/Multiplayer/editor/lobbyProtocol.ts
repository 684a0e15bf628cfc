/** What games and the service that knows their lobbies tell each other, over a WebSocket. */

export interface LobbyPlayer {
  number: number;
  name: string;
  /** Whoever has lost the connection keeps the place for a minute. */
  isConnected: boolean;
}
/** The lobby that this player is in, as the service tells it after each change. */
export interface Lobby {
  id: string;
  /** The number of this player. Players keep theirs when others leave. */
  own: number;
  host: number;
  players: LobbyPlayer[];
  isRunning: boolean;
  minPlayers: number;
  maxPlayers: number;
}
export interface ListedLobby {
  id: string;
  players: string[];
  maxPlayers: number;
  isRunning: boolean;
}
export type Refusal = 'FULL' | 'NOT_ENOUGH_PLAYERS' | 'UNKNOWN';

/** The first message of each connection. */
export interface LobbyEntry {
  game: string;
  name: string;
  /** Of the account, for players who are signed in. */
  token?: string;
}
export type EnterRequest = { do: 'enter'; key: string } & LobbyEntry;

/** What a player asks of the service then. `quickJoin` also starts the game, if there are enough players. */
export type LobbyRequest =
  | { do: 'list' | 'create' | 'start' | 'end' | 'leave' | 'beat' }
  | { do: 'join' | 'quickJoin'; lobby?: string }
  /** Without `to`, to all others; `inOrder` also to the sender, so that everybody gets such messages in one order. */
  | { do: 'send'; to?: number; inOrder?: boolean; isState?: boolean; data: unknown };

export type LobbyAnswer =
  /** Whoever enters with the key takes the same place again. */
  | { is: 'welcome'; key: string }
  | { is: 'beat' }
  | { is: 'lobby'; lobby: Lobby | null }
  | { is: 'lobbies'; lobbies: ListedLobby[] }
  | { is: 'refused'; reason: Refusal }
  /** From another player, who can send anything. */
  | { is: 'message'; from: number; data: unknown };
