import type { WebSocket } from 'ws';

/** A silent connection is gone after two of these, in milliseconds. */
const heartbeat = 1500;
/** New state is left out while the player answers so much later than usual, and so many characters are on their way. */
const longestDelay = 300;
const mostOnTheWay = 50_000;
const shortestPingInterval = 50;
/** In bytes. Who reads nothing, but answers, would fill the memory. */
const mostUnread = 20_000_000;

/** Sends no more to a player than their network takes. */
export class PlayerConnection {
  private isAlive = true;
  /** In characters. */
  private sent = 0;
  private arrived = 0;
  /** Those that the player hasn't answered yet, with what was sent before: its answer tells that this has arrived. */
  private pings: { time: number; sent: number }[] = [];
  private lastPing = 0;
  /** The next answer is to a ping that no other was ahead of. */
  private isAlone = false;
  /** How soon the player answers when nothing is in a queue. */
  private fastestAnswer = Number.POSITIVE_INFINITY;

  constructor(private readonly socket: WebSocket) {
    const timer = setInterval(() => {
      if (!this.isAlive) return this.end();
      this.isAlive = false;
      this.ping();
    }, heartbeat);
    socket.on('close', () => clearInterval(timer));
    // An answer can have to wait for long messages.
    socket.on('message', () => {
      this.isAlive = true;
    });
    socket.on('pong', (sentAt) => this.onPong(Number(sentAt)));
    this.ping();
  }

  private ping(): void {
    const now = performance.now();
    if (this.pings.length === 0) this.isAlone = true;
    this.pings.push({ time: now, sent: this.sent });
    this.lastPing = now;
    this.socket.ping(String(now));
  }
  private onPong(sentAt: number): void {
    this.isAlive = true;
    // Browsers may leave out all answers but the last, and send some that nobody has asked for.
    const answered = this.pings.filter(({ time }) => time <= sentAt).at(-1);
    if (!answered) return;
    this.pings = this.pings.filter(({ time }) => time > sentAt);
    this.arrived = answered.sent;
    const time = performance.now() - answered.time;
    // The network itself can become slower: that is no queue.
    this.fastestAnswer = this.isAlone ? time : Math.min(this.fastestAnswer, time);
    this.isAlone = false;
  }
  private isBusy(): boolean {
    const [oldest] = this.pings;
    if (!oldest || this.sent - this.arrived < mostOnTheWay) return false;
    return performance.now() - oldest.time > this.fastestAnswer + longestDelay;
  }

  /** State is repeated: what is left out of it comes later. */
  send(text: string, isState = false): void {
    const { socket } = this;
    if (socket.readyState !== socket.OPEN || (isState && this.isBusy())) return;
    if (socket.bufferedAmount > mostUnread) {
      this.end();
      return;
    }
    socket.send(text);
    this.sent += text.length;
    if (isState && performance.now() - this.lastPing >= shortestPingInterval) this.ping();
  }
  end(): void {
    this.socket.terminate();
  }
}
