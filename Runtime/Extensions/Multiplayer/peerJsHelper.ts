import { guard } from '@runtime/engine';
import type { Lobby, LobbyRequest } from './editor/lobbyProtocol';
import { isRecord } from './internal/isRecord';
import type { LobbyConnection } from './peer';

type Receive = (content: unknown, from: number) => void;

const interval = 300;
const attempts = 20;
/** In milliseconds. By then, all players have heard of a new owner, and of what that one has. */
export const settlingTime = 4000;
/** How many of each player's messages are remembered, to recognise those that come again. */
const remembered = 10_000;

/** The other players of the lobby, and how messages get to them. */
class Peers {
  lobby: Lobby | null = null;
  connection: LobbyConnection | null = null;

  private readonly receivers = new Map<string, Receive>();
  /** In the order in which they came. They wait for the start of a frame, so that no event sees half of a change. */
  private inbox: { from: number; data: unknown }[] = [];
  /** Numbers go to others when somebody leaves, whose last messages may still come: so each page has ids of its own. */
  private lastId = Math.floor(Math.random() * 2 ** 48);
  /** What is asked again for the players who haven't confirmed a message yet. */
  private readonly unconfirmed = new Map<number, Map<number, LobbyRequest>>();
  private readonly received = new Map<number, Set<number>>();

  /** `receive` is called at the start of a frame. */
  on(kind: string, receive: Receive): void {
    this.receivers.set(kind, receive);
  }

  isPlaying(): boolean {
    return this.lobby?.isRunning ?? false;
  }
  getOthers(): number[] {
    const { lobby } = this;
    return lobby ? lobby.players.map(({ number }) => number).filter((number) => number !== lobby.own) : [];
  }
  private isAway(player: number): boolean {
    return this.lobby?.players.some(({ number, isConnected }) => number === player && !isConnected) ?? false;
  }
  /** Who has what belongs to a player number. The host, which is 0, also has what belongs to nobody who is here. */
  resolve(owner: number): number {
    const { lobby } = this;
    return lobby?.players.some(({ number }) => number === owner) ? owner : (lobby?.host ?? 0);
  }

  /**
   * Whether this player may give away what belongs to one, to another. The same events run for all, but the others only
   * accept it from the owner and the host. Everybody can take.
   */
  mayGive(owner: number, to: number): boolean {
    const { lobby } = this;
    return !lobby?.isRunning || [this.resolve(owner), lobby.host, to].includes(lobby.own);
  }

  send(
    kind: string,
    content: unknown,
    options: { to?: number; inOrder?: boolean; isState?: boolean } = {},
  ): void {
    this.connection?.ask({ do: 'send', ...options, data: { kind, content } });
  }

  /**
   * Repeats the message until each of the others has confirmed it. The service keeps a limited number of messages for
   * players who have lost the connection: they get one copy.
   */
  deliver(kind: string, content: unknown): void {
    const id = ++this.lastId;
    const data = { kind, id, content };
    this.unconfirmed.set(id, new Map(this.getOthers().map((to) => [to, { do: 'send', to, data }])));
    /** For whom the service keeps it. */
    const kept = new Set<number>();
    const attempt = (left: number) => {
      const present = this.getOthers();
      const waiting = this.unconfirmed.get(id) ?? new Map<number, LobbyRequest>();
      const missing = [...waiting].filter(([to]) => present.includes(to));
      if (missing.length === 0 || left === 0) {
        this.unconfirmed.delete(id);
        return;
      }
      const due = missing.filter(([to]) => !kept.has(to) || !this.isAway(to));
      for (const [to, request] of due) {
        this.connection?.ask(request);
        if (this.isAway(to)) kept.add(to);
        else kept.delete(to);
      }
      setTimeout(() => attempt(due.length > 0 ? left - 1 : left), interval);
    };
    attempt(attempts);
  }

  onMessage(from: number, data: unknown): void {
    this.inbox.push({ from, data });
  }
  receiveAll(): void {
    for (const { from, data } of this.inbox.splice(0))
      if (isRecord(data)) guard(`A message of player ${from} failed`, () => this.receive(from, data));
  }
  private receive(from: number, { kind, id, content, confirms }: Record<string, unknown>): void {
    if (typeof confirms === 'number') this.unconfirmed.get(confirms)?.delete(from);
    if (typeof id === 'number') {
      this.connection?.ask({ do: 'send', to: from, data: { confirms: id } });
      const known = this.received.get(from) ?? new Set();
      if (known.has(id)) return;
      this.received.set(from, known.add(id));
      const [oldest] = known;
      if (known.size > remembered) known.delete(oldest!);
    }
    this.receivers.get(String(kind))?.(content, from);
  }

  /** Forgets the lobby. What was on its way to others there must not reach strangers in the next one. */
  reset(): void {
    this.lobby = null;
    this.inbox = [];
    this.received.clear();
    this.unconfirmed.clear();
  }
}

export const peers = new Peers();
