import { isRecord } from '@core/tables/isRecord';
import { guard } from '@runtime/engine';
import type { Lobby, LobbyRequest } from './editor/lobbyProtocol';
import type { LobbyConnection } from './peer';

type Receive = (content: unknown, from: number) => void;

const interval = 300;
/** Each repetition of a message comes later than the one before. */
const longestPause = 2000;
const attempts = 20;
/** In milliseconds. By then, all players have heard of a new owner, and of what that one has. */
export const settlingTime = 4000;
/** How many of each player's messages are remembered, to recognise those that come again. */
const remembered = 10_000;
/** How many may wait for earlier ones. */
const mostEarly = 10_000;
/** In characters of JSON. */
const longestEarly = 5_000_000;

/** A message on its way to a player. */
interface Delivery {
  request: Extract<LobbyRequest, { do: 'send' }>;
  /** The id of the one before it. */
  former: number;
}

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
  private readonly unconfirmed = new Map<number, Map<number, Delivery>>();
  /** The id of the latest message to each player. */
  private readonly latest = new Map<number, number>();
  private readonly received = new Map<number, Set<number>>();
  /** Messages that came before an earlier one, by their sender and the id of that. */
  private readonly early = new Map<string, Record<string, unknown>>();
  private earlyLength = 0;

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
   * Repeats the message until each of the others has confirmed it. They hear such messages in their order. The service
   * keeps a limited number of messages for players who have lost the connection: they get one copy.
   */
  deliver(kind: string, content: unknown): void {
    const id = ++this.lastId;
    const deliveries = new Map<number, Delivery>();
    for (const to of this.getOthers()) {
      deliveries.set(to, { request: { do: 'send', to, data: null }, former: this.latest.get(to) ?? 0 });
      this.latest.set(to, id);
    }
    this.unconfirmed.set(id, deliveries);
    /** For whom the service keeps it. */
    const kept = new Set<number>();
    const attempt = (left: number, pause = interval) => {
      const present = this.getOthers();
      const missing = [...(this.unconfirmed.get(id) ?? [])].filter(([to]) => present.includes(to));
      if (missing.length === 0 || left === 0) {
        this.unconfirmed.delete(id);
        return;
      }
      const due = missing.filter(([to]) => !kept.has(to) || !this.isAway(to));
      for (const [to, { request, former }] of due) {
        // Nobody waits for one that was given up.
        const after = this.unconfirmed.get(former)?.has(to) ? former : undefined;
        request.data = { kind, id, content, after };
        if (this.connection?.ask(request) === false) {
          this.unconfirmed.delete(id);
          return;
        }
        if (this.isAway(to)) kept.add(to);
        else kept.delete(to);
      }
      const { lobby, connection } = this;
      const socket = connection?.socket;
      const leftThen = due.length > 0 ? left - 1 : left;
      const wait = (time: number) =>
        setTimeout(() => {
          // Those on a lost connection don't count, and it takes a while until that is noticed.
          if (socket === null || this.connection?.socket !== socket) attempt(attempts);
          // A receiver may have lost the connection, or be back.
          else if (this.lobby !== lobby) attempt(leftThen);
          // The former copy may still be on its way: another one would hold up everything else.
          else if (time < pause || connection?.isBusy()) wait(time + interval);
          else attempt(leftThen, Math.min(2 * pause, longestPause));
        }, interval);
      wait(interval);
    };
    attempt(attempts);
  }

  onMessage(from: number, data: unknown): void {
    this.inbox.push({ from, data });
  }
  receiveAll(): void {
    for (const { from, data } of this.inbox.splice(0))
      for (let next = isRecord(data) ? data : undefined; next; next = this.takeEarly(from, next['id'])) {
        const message = next;
        guard(`A message of player ${from} failed`, () => this.receive(from, message));
      }
  }
  /** The message that has waited for this one. */
  private takeEarly(from: number, id: unknown): Record<string, unknown> | undefined {
    const key = `${from} ${id}`;
    const message = this.received.get(from)?.has(Number(id)) ? this.early.get(key) : undefined;
    if (message) {
      this.early.delete(key);
      this.earlyLength -= JSON.stringify(message).length;
    }
    return message;
  }
  private keepEarly(key: string, message: Record<string, unknown>): void {
    if (this.early.has(key) || this.early.size >= mostEarly) return;
    const { length } = JSON.stringify(message);
    // Its sender repeats it until it is confirmed.
    if (this.earlyLength + length > longestEarly) return;
    this.early.set(key, message);
    this.earlyLength += length;
  }
  private receive(from: number, message: Record<string, unknown>): void {
    const { kind, id, content, confirms, after } = message;
    if (typeof confirms === 'number') this.unconfirmed.get(confirms)?.delete(from);
    if (typeof id === 'number') {
      const known = this.received.get(from) ?? new Set();
      if (typeof after === 'number' && !known.has(after) && !known.has(id)) {
        this.keepEarly(`${from} ${after}`, message);
        return;
      }
      this.connection?.ask({ do: 'send', to: from, data: { confirms: id } });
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
    this.early.clear();
    this.earlyLength = 0;
    this.unconfirmed.clear();
    this.latest.clear();
  }
}

export const peers = new Peers();
