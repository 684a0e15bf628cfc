export interface LobbyPlayer {
  number: number;
  name: string;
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

/** What a player asks of the service. `quickJoin` also starts the game, if there are enough players. */
export type LobbyRequest =
  | { do: 'list' | 'create' | 'start' | 'end' | 'leave' }
  | { do: 'join' | 'quickJoin'; lobby?: string }
  /** Without `to`, to all others; `inOrder` also to the sender, so that everybody gets such messages in one order. */
  | { do: 'send'; to?: number; inOrder?: boolean; isState?: boolean; data: unknown };

type Answer =
  | { is: 'welcome' }
  | { is: 'lobby'; lobby: Lobby | null }
  | { is: 'lobbies'; lobbies: ListedLobby[] }
  | { is: 'refused'; reason: Refusal }
  /** From another player, who can send anything. */
  | { is: 'message'; from: number; data: unknown };

export interface LobbyListener {
  onLobby(lobby: Lobby | null): void;
  onLobbies(lobbies: ListedLobby[]): void;
  onRefused(reason: Refusal): void;
  onMessage(from: number, data: unknown): void;
}

/**
 * The connection to the service that knows the lobbies. What players tell each other goes through it, too: so they need
 * no open ports, and it knows at once when somebody is gone.
 */
export class LobbyConnection {
  private constructor(private readonly socket: WebSocket) {}

  /** Rejects when the service can't be reached, or doesn't accept the player. */
  static open(
    serviceUrl: string,
    entry: { game: string; name: string; token?: string },
    listener: LobbyListener,
  ): Promise<LobbyConnection> {
    return new Promise((resolve, reject) => {
      const socket = new WebSocket(`${serviceUrl.replace(/^http/, 'ws')}/lobbies`);
      const connection = new LobbyConnection(socket);
      socket.onopen = () => socket.send(JSON.stringify({ do: 'enter', ...entry }));
      socket.onclose = () => {
        reject(new Error('The lobbies could not be reached.'));
        listener.onLobby(null);
        listener.onRefused('UNKNOWN');
      };
      socket.onmessage = ({ data }) => {
        const answer = JSON.parse(data) as Answer;
        if (answer.is === 'welcome') resolve(connection);
        else if (answer.is === 'lobby') listener.onLobby(answer.lobby);
        else if (answer.is === 'lobbies') listener.onLobbies(answer.lobbies);
        else if (answer.is === 'refused') listener.onRefused(answer.reason);
        else listener.onMessage(answer.from, answer.data);
      };
    });
  }

  isOpen(): boolean {
    return this.socket.readyState === WebSocket.OPEN;
  }
  /** While the network is slow, old state would only delay what comes after it. */
  isBusy(): boolean {
    return this.socket.bufferedAmount > 100_000;
  }
  ask(request: LobbyRequest): void {
    if (this.isOpen()) this.socket.send(JSON.stringify(request));
  }
  close(): void {
    this.socket.close();
  }
}
