/**
 * Where players of a game meet. The service numbers them, says who the host is, and passes on what they send each other.
 * It knows nothing of their games.
 */
import { randomUUID } from 'node:crypto';
import type { LobbyConfiguration, playApi } from '@editor/services/play';
import type {
  EnterRequest,
  LobbyAnswer,
  LobbyRequest,
  Refusal,
} from '@runtime/Extensions/Multiplayer/editor/lobbyProtocol';
import type { WebSocket } from 'ws';
import { type Handlers, refuse } from '../handlers';
import { onMessage } from '../onMessage';
import { PlayerConnection } from '../PlayerConnection';
import type { State } from '../state';
import { getOwnedGame } from './game';
import { getCapabilities } from './usage';

interface Member {
  number: number;
  visitor: Visitor;
}
interface Lobby {
  id: string;
  game: string;
  host: number;
  /** In the order in which they have joined. */
  members: Member[];
  isRunning: boolean;
}

interface LobbiesState {
  lobbies: Lobby[];
  /** By the id of the game, as its developer has set them. */
  lobbyConfigurations: Map<string, LobbyConfiguration>;
  /** Connections of players who look at the list of a game. */
  lobbyWatchers: Map<PlayerConnection, string>;
  /** By the key with which each comes back after losing the connection. */
  lobbyVisitors: Map<string, Visitor>;
  /** For tests: how long messages take, in milliseconds, and which part of the state updates gets lost. */
  playerNetwork: { delay: number; loss: number };
  /** In milliseconds. So long, players who have lost the connection keep their place in a lobby. */
  longestAbsence: number;
}

export const seedLobbies = (): LobbiesState => ({
  lobbies: [],
  lobbyConfigurations: new Map([['ada-game-1', { minPlayers: 2, maxPlayers: 4, canJoinAfterStart: false }]]),
  lobbyWatchers: new Map(),
  lobbyVisitors: new Map(),
  playerNetwork: { delay: 0, loss: 0 },
  longestAbsence: 60_000,
});

const defaultConfiguration: LobbyConfiguration = { minPlayers: 1, maxPlayers: 8, canJoinAfterStart: true };
const getLobbyConfiguration = ({ lobbyConfigurations }: State, game: string): LobbyConfiguration =>
  lobbyConfigurations.get(game) ?? defaultConfiguration;

export const lobbyConfigurationHandlers: Pick<
  Handlers<typeof playApi>,
  | 'GET /game/:id/lobby-configuration'
  | 'PATCH /game/:id/lobby-configuration'
  | 'POST /game/:id/lobby-configuration/action/copy'
> = {
  'GET /game/:id/lobby-configuration': ({ path, userId, state }) =>
    getLobbyConfiguration(state, getOwnedGame(state, path.id, userId).id),
  'PATCH /game/:id/lobby-configuration'({ path, body, userId, state }) {
    const { id } = getOwnedGame(state, path.id, userId);
    const { minPlayers, maxPlayers, canJoinAfterStart } = body;
    const mostPlayers = getCapabilities(state, userId).multiplayer.maxPlayersPerLobby;
    if (!(minPlayers >= 1 && minPlayers <= maxPlayers && maxPlayers >= 2 && maxPlayers <= mostPlayers))
      refuse(400);
    const configuration = { minPlayers, maxPlayers, canJoinAfterStart };
    state.lobbyConfigurations.set(id, configuration);
    return configuration;
  },
  'POST /game/:id/lobby-configuration/action/copy'({ path, body, userId, state }) {
    const configuration = { ...getLobbyConfiguration(state, body.sourceGameId) };
    state.lobbyConfigurations.set(getOwnedGame(state, path.id, userId).id, configuration);
    return configuration;
  },
};

const longestName = 40;
const mostMissedMessages = 1000;
/** In characters. */
const longestMissed = 5_000_000;
/** How a page closes its connection by itself: 1001 when the page is closed. */
const leavingCodes = [1000, 1001, 1005];

export function enterLobbies(socket: WebSocket, state: State): void {
  let visitor: Visitor | undefined;
  const connection = new PlayerConnection(socket);
  onMessage(socket, (message) => {
    const request = message as EnterRequest | LobbyRequest;
    if (request.do !== 'enter') visitor?.answer(request);
    else if (!visitor) {
      const key = String(request.key ?? '');
      visitor =
        state.lobbyVisitors.get(key) ??
        new Visitor(state, String(request.game ?? ''), readName(request, state));
      visitor.connect(connection, key !== '');
    }
  });
  socket.on('close', (code) => {
    state.lobbyWatchers.delete(connection);
    visitor?.disconnect(connection, leavingCodes.includes(code));
  });
}

/** The name of a user who is signed in, or the one that a guest has chosen. */
function readName({ token, name }: EnterRequest, { playerTokens, accounts }: State): string {
  const account = accounts.get(playerTokens.get(String(token)) ?? '');
  return (
    account?.username ||
    String(name ?? '')
      .trim()
      .slice(0, longestName) ||
    'Player'
  );
}

/** A player on the way into a lobby, or in one. */
class Visitor {
  private readonly key = randomUUID();
  private connection: PlayerConnection | null = null;
  /** Messages of others that came while the connection was lost. */
  private missed: string[] = [];
  private missedLength = 0;
  private absence: NodeJS.Timeout | undefined;
  private lobby?: Lobby;
  private member?: Member;

  constructor(
    private readonly state: State,
    private readonly game: string,
    readonly name: string,
  ) {
    state.lobbyVisitors.set(this.key, this);
  }

  // --- The connection

  connect(connection: PlayerConnection, isBack: boolean): void {
    clearTimeout(this.absence);
    const former = this.connection;
    this.connection = connection;
    former?.end();
    this.tell({ is: 'welcome', key: this.key });
    if (this.lobby) {
      // When all had lost the connection, the host may still be away.
      this.lobby.host = findHost(this.lobby);
      this.tellMembers(this.lobby);
    } else if (isBack) this.tell({ is: 'lobby', lobby: null });
    this.missedLength = 0;
    for (const message of this.missed.splice(0)) this.send(message);
  }
  disconnect(connection: PlayerConnection, hasLeft: boolean): void {
    if (connection !== this.connection) return;
    this.connection = null;
    const { lobby, member } = this;
    if (lobby && member && !hasLeft) {
      this.absence = setTimeout(() => this.end(), this.state.longestAbsence).unref();
      // The others can't wait for their host.
      lobby.host = findHost(lobby);
      this.tellMembers(lobby);
    } else this.end();
  }
  isConnected(): boolean {
    return this.connection !== null;
  }
  private end(): void {
    this.leave();
    this.state.lobbyVisitors.delete(this.key);
  }
  tell(answer: LobbyAnswer): void {
    this.send(JSON.stringify(answer));
  }
  private send(text: string, isState = false): void {
    if (this.connection) this.connection.send(text, isState);
    else if (!isState && this.missed.length < mostMissedMessages && this.missedLength < longestMissed) {
      this.missed.push(text);
      this.missedLength += text.length;
    }
  }

  answer(request: LobbyRequest): void {
    const { lobby, member, connection } = this;
    if (!connection) return;
    if (request.do === 'beat') this.tell({ is: 'beat' });
    else if (request.do === 'list') {
      this.state.lobbyWatchers.set(connection, this.game);
      this.tellLobbies(connection);
    } else if (request.do === 'leave') {
      this.leave();
      this.tell({ is: 'lobby', lobby: null });
    } else if (!lobby || !member) this.find(request);
    else if (request.do === 'quickJoin') this.startOrChange(request, lobby);
    else if (request.do === 'send') this.pass(request, lobby, member);
    else {
      const isHost = member.number === lobby.host;
      if (request.do === 'end') lobby.isRunning = false;
      else if (request.do === 'start' && isHost) this.start(lobby);
      this.tellMembers(lobby);
    }
  }
  private start(lobby: Lobby): void {
    lobby.isRunning ||= lobby.members.length >= this.configuration.minPlayers;
  }
  /** For who waits in a lobby, and wants to play now. */
  private startOrChange(request: LobbyRequest, lobby: Lobby): void {
    const wanted = 'lobby' in request ? request.lobby : undefined;
    if (wanted !== undefined && wanted !== lobby.id) {
      this.leave();
      this.find(request);
      return;
    }
    this.start(lobby);
    if (lobby.isRunning) this.tellMembers(lobby);
    else this.tell({ is: 'refused', reason: 'NOT_ENOUGH_PLAYERS' });
  }

  // --- Finding a lobby

  private get configuration(): LobbyConfiguration {
    return getLobbyConfiguration(this.state, this.game);
  }
  private find(request: LobbyRequest): void {
    const { minPlayers } = this.configuration;
    const wanted = 'lobby' in request ? request.lobby : undefined;
    const all = this.state.lobbies.filter(
      (lobby) => lobby.game === this.game && (wanted === undefined ? hasPlayers(lobby) : lobby.id === wanted),
    );
    const found = all.find((lobby) => this.isOpen(lobby));
    const refuse = (reason: Refusal) => this.tell({ is: 'refused', reason });
    if (request.do === 'create') this.join(this.make());
    else if (request.do === 'join') {
      if (found) this.join(found);
      else refuse(all.length > 0 ? 'FULL' : 'UNKNOWN');
    } else if (request.do === 'quickJoin') {
      if (!found && wanted !== undefined) refuse(all.length > 0 ? 'FULL' : 'UNKNOWN');
      else if ((found?.members.length ?? 0) + 1 < minPlayers)
        refuse(!found && all.length > 0 ? 'FULL' : 'NOT_ENOUGH_PLAYERS');
      else {
        const lobby = found ?? this.make();
        lobby.isRunning = true;
        this.join(lobby);
      }
    }
  }
  private isOpen({ members, isRunning }: Lobby): boolean {
    const { maxPlayers, canJoinAfterStart } = this.configuration;
    return members.length < maxPlayers && (!isRunning || canJoinAfterStart);
  }
  private make(): Lobby {
    const lobby = { id: randomUUID(), game: this.game, host: 1, members: [], isRunning: false };
    this.state.lobbies.push(lobby);
    return lobby;
  }
  private join(lobby: Lobby): void {
    const taken = lobby.members.map(({ number }) => number);
    let number = 1;
    while (taken.includes(number)) number++;
    this.lobby = lobby;
    this.member = { number, visitor: this };
    lobby.members = [...lobby.members, this.member];
    // All others may be away.
    lobby.host = findHost(lobby);
    if (this.connection) this.state.lobbyWatchers.delete(this.connection);
    this.tellMembers(lobby);
  }

  private leave(): void {
    const { lobby, member, state } = this;
    if (!lobby || !member) return;
    this.lobby = undefined;
    this.member = undefined;
    lobby.members = lobby.members.filter((each) => each !== member);
    if (lobby.members.length === 0) state.lobbies = state.lobbies.filter((each) => each !== lobby);
    else lobby.host = findHost(lobby);
    this.tellMembers(lobby);
  }

  // --- Telling the players

  private tellMembers({ id, host, members, isRunning }: Lobby): void {
    const { minPlayers, maxPlayers } = this.configuration;
    const players = members
      .map(({ number, visitor }) => ({ number, name: visitor.name, isConnected: visitor.isConnected() }))
      .sort((one, other) => one.number - other.number);
    for (const { visitor, number: own } of members)
      if (visitor.isConnected())
        visitor.tell({
          is: 'lobby',
          lobby: { id, own, host, players, isRunning, minPlayers, maxPlayers },
        });
    for (const [watcher, game] of this.state.lobbyWatchers) if (game === this.game) this.tellLobbies(watcher);
  }
  private tellLobbies(watcher: PlayerConnection): void {
    const { maxPlayers } = this.configuration;
    const lobbies = this.state.lobbies
      .filter(
        (lobby) => lobby.game === this.game && hasPlayers(lobby) && (!lobby.isRunning || this.isOpen(lobby)),
      )
      .map(({ id, members, isRunning }) => ({
        id,
        players: members.map(({ visitor }) => visitor.name),
        maxPlayers,
        isRunning,
      }));
    const answer: LobbyAnswer = { is: 'lobbies', lobbies };
    watcher.send(JSON.stringify(answer));
  }

  /** The receivers learn the number of the sender from here, so nobody can speak for somebody else. */
  private pass(
    { to, inOrder, isState, data }: Extract<LobbyRequest, { do: 'send' }>,
    { members }: Lobby,
    sender: Member,
  ): void {
    const { delay, loss } = this.state.playerNetwork;
    const message: LobbyAnswer = { is: 'message', from: sender.number, data };
    // Data that is nested too deeply fails here, and at none of the receivers.
    const text = JSON.stringify(message);
    for (const member of members) {
      const isReceiver = to === undefined ? inOrder || member !== sender : member.number === to;
      if (!isReceiver || (isState && Math.random() < loss)) continue;
      const send = () => member.visitor.send(text, isState === true);
      if (delay > 0) setTimeout(send, delay);
      else send();
    }
  }
}

/** Players who are all cut off for a moment find their game as they have left it: newcomers get another one. */
const hasPlayers = ({ members }: Lobby): boolean => members.some(({ visitor }) => visitor.isConnected());

/** The present host as long as it is there, then who has been here longest: newcomers don't have the game's state yet. */
function findHost({ members, host }: Lobby): number {
  const present = members.filter(({ visitor }) => visitor.isConnected());
  return (present.find(({ number }) => number === host) ?? present[0] ?? members[0]!).number;
}
