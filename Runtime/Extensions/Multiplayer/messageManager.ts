import { isRecord } from '@core/tables/isRecord';
import type { RuntimeScene, Variable } from '@runtime/engine';
import { Happenings } from './internal/Happenings';
import { peers } from './peerJsHelper';

/** A part of the running game that players share, such as its variables. */
export interface SharedState {
  /** What has changed of what this player owns, or all of it. Undefined when there is nothing to tell. */
  collect(scene: RuntimeScene, options: CollectOptions): unknown;
  receive(scene: RuntimeScene, content: unknown, from: number): void;
  /** The parts of something collected that is too long for one message. None if it has no parts. */
  divide?(content: unknown): unknown[];
  onPlayerJoined?(player: number): void;
  onPlayerLeft?(player: number): void;
  /** The former host may have gone before it handed over what it had kept for a player who has just joined. */
  onBecomingHost?(): void;
  /** Of what others told until now, something may be missing, or belong to another game than the one just joined. */
  onOwnersUncertain?(hasJoined: boolean): void;
}
interface CollectOptions {
  now: number;
  isWhole: boolean;
  /** Somebody waits for it. */
  isAsked: boolean;
}
export const sharedStates: Record<string, SharedState> = {};

/** Two halves. What has a single entry can't be divided. */
export function halve(record: Record<string, unknown>): Record<string, unknown>[] {
  const entries = Object.entries(record);
  const middle = Math.floor(entries.length / 2);
  return middle > 0 ? [entries.slice(0, middle), entries.slice(middle)].map(Object.fromEntries) : [];
}

interface CustomMessage {
  name: string;
  data: unknown;
  from: number;
  /** In characters of JSON. */
  length: number;
}

/** Each frame shows one message of a name, so that none is missed. */
let waiting: CustomMessage[] = [];
/** Of each player. One who sends faster than this game runs would be heard later and later. */
const mostWaiting = 1000;
/** In characters: of those of each player that wait, and of the latest ones. */
const mostKept = 5_000_000;
/** By their names, those that came last at the end. */
const latest = new Map<string, CustomMessage>();
const mostNames = 1000;
const receivedNow = new Set<string>();

export function receiveCustomMessage(name: string, data: unknown, from: number): void {
  waiting.push({ name, data, from, length: JSON.stringify({ name, data }).length });
}
peers.on('custom', (content, from) => {
  if (isRecord(content)) receiveCustomMessage(String(content['name']), content['data'], from);
});

function dropOldest(messages: CustomMessage[]): CustomMessage[] {
  const kept = new Map<number, { count: number; length: number }>();
  const isKept = ({ from, length }: CustomMessage) => {
    const { count, length: former } = kept.get(from) ?? { count: 0, length: 0 };
    kept.set(from, { count: count + 1, length: former + length });
    return count < mostWaiting && former + length <= mostKept;
  };
  return messages.reverse().filter(isKept).reverse();
}
function dropLatest(): void {
  let total = 0;
  for (const { length } of latest.values()) total += length;
  for (const [name, { length }] of latest) {
    if (latest.size <= mostNames && total <= mostKept) return;
    latest.delete(name);
    total -= length;
  }
}

const joined = new Happenings<number>();
const left = new Happenings<number>();
let lastJoined = 0;
let lastLeft = 0;

export function notePlayerJoined(player: number): void {
  joined.add(player);
  lastJoined = player;
}
export function notePlayerLeft(player: number): void {
  // The next one with this number has another.
  pings.delete(player);
  left.add(player);
  lastLeft = player;
}

export function forgetMessages(): void {
  waiting = [];
  latest.clear();
  receivedNow.clear();
  joined.forget();
  left.forget();
  [lastJoined, lastLeft] = [0, 0];
}

/** In milliseconds. */
const pings = new Map<number, number>();
peers.on('ping', (sentAt, from) => {
  if (typeof sentAt === 'number') peers.send('pong', sentAt, { to: from, isState: true });
});
peers.on('pong', (sentAt, from) => void pings.set(from, Math.round(performance.now() - Number(sentAt))));
let lastPing = 0;

export function beginMessagesFrame(now: number): void {
  joined.beginFrame();
  left.beginFrame();
  receivedNow.clear();
  dropLatest();
  waiting = dropOldest(waiting).filter((message) => {
    if (receivedNow.has(message.name)) return true;
    receivedNow.add(message.name);
    latest.delete(message.name);
    latest.set(message.name, message);
    return false;
  });
  if (now - lastPing < 1000 || peers.getOthers().length === 0) return;
  lastPing = now;
  peers.send('ping', now, { isState: true });
}

/** To each other player; of this one, that to the host. */
function getPlayerPing(player: number): number {
  const to = player === peers.lobby?.own ? peers.lobby.host : player;
  return peers.getOthers().includes(to) ? (pings.get(to) ?? 0) : 0;
}

export const multiplayerMessageManager = {
  sendCustomMessage: (name: string, data: string) => peers.deliver('custom', { name, data }),
  sendVariableCustomMessage: (name: string, variable: Variable) =>
    peers.deliver('custom', { name, data: variable.toObject() }),
  getVariableCustomMessageData: (name: string, variable: Variable) =>
    variable.fromObject(latest.get(name)?.data),
  hasCustomMessageBeenReceived: (name: string): boolean => receivedNow.has(name),
  getCustomMessageData(name: string): string {
    const data = latest.get(name)?.data ?? '';
    return typeof data === 'object' ? JSON.stringify(data) : String(data);
  },
  getCustomMessageSender: (name: string): number => latest.get(name)?.from ?? 0,

  hasAnyPlayerJustLeft: (): boolean => left.hasAny(),
  hasPlayerJustLeft: (player: number): boolean => left.has(player),
  getLatestPlayerWhoJustLeft: (): number => lastLeft,
  hasAnyPlayerJustJoined: (): boolean => joined.hasAny(),
  hasPlayerJustJoined: (player: number): boolean => joined.has(player),
  getLatestPlayerWhoJustJoined: (): number => lastJoined,

  getPlayerPing,
  getCurrentPlayerPing: (): number => getPlayerPing(peers.lobby?.own ?? 0),
};
