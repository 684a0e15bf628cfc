import type {
  EnterRequest,
  ListedLobby,
  Lobby,
  LobbyAnswer,
  LobbyEntry,
  LobbyRequest,
  Refusal,
} from './editor/lobbyProtocol';

export interface LobbyListener {
  onLobby(lobby: Lobby | null): void;
  onLobbies(lobbies: ListedLobby[]): void;
  onRefused(reason: Refusal): void;
  onMessage(from: number, data: unknown): void;
  /** The connection was lost for a while: some messages didn't arrive. */
  onReconnected(): void;
}

/** In milliseconds. A connection without an answer for two of these is lost: nothing else tells of it at once. */
const heartbeat = 2000;
/** How much later than usual the service may answer before new state has to wait. */
const longestQueue = 100;
/** In bytes. The service closes the connection of who sends a longer request. */
const longestRequest = 1_000_000;
const longestAttempt = 5000;
const retryInterval = 300;
/** The service gives the place away then. Until then, players can look at another app of their phone. */
const longestAbsence = 60_000;
/** Closing a connection without it would tell the service that the player has left. */
const lostCode = 4000;

/** What the connection remembers by itself, until the service has answered. */
const askedAgain = new Set<LobbyRequest['do']>(['leave', 'end', 'quickJoin']);

/** Characters have up to three bytes. */
const isTooLong = (text: string): boolean =>
  text.length > longestRequest / 3 && new TextEncoder().encode(text).length > longestRequest;

export const warnOfLength = (text: string): void =>
  console.warn(`More than 1 MB can't be sent to other players: ${text.slice(0, 100)}…`);

const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/**
 * The connection to the service that knows the lobbies. What players tell each other goes through it, too: so they need
 * no open ports, and it knows at once when somebody is gone.
 */
export class LobbyConnection {
  /** Null while the connection is lost. Then, another one takes its place. */
  socket: WebSocket | null = null;
  private key = '';
  private isInLobby = false;
  private hasEnded = false;
  /** Since the last heartbeat. */
  private hasHeard = false;
  /** When each beat was sent that the service hasn't answered yet. */
  private beats: number[] = [];
  /** The next answer is to a beat that no other was ahead of. */
  private isAlone = false;
  /** How soon the service answers when nothing is in a queue. */
  private fastestBeat = Number.POSITIVE_INFINITY;
  /** What is asked while the connection is lost: a request that is repeated waits only once. */
  private waiting = new Set<LobbyRequest>();
  /** The player has left, but the service hasn't confirmed it. What it tells until then is about the former lobby. */
  private isLeaving = false;
  /** The player has ended the game, but the service hasn't said so. */
  private isEnding = false;
  /** The game that the player wants to join, until one runs or the service says why there is none. */
  private wanted: LobbyRequest | null = null;

  private constructor(
    private readonly url: string,
    private readonly entry: LobbyEntry,
    private readonly listener: LobbyListener,
  ) {}

  /** Rejects when the service can't be reached, or doesn't accept the player. */
  static async open(
    serviceUrl: string,
    entry: LobbyEntry,
    listener: LobbyListener,
  ): Promise<LobbyConnection> {
    const url = `${serviceUrl.replace(/^http/, 'ws')}/lobbies`;
    const connection = new LobbyConnection(url, entry, listener);
    await connection.connect();
    return connection;
  }

  private connect(): Promise<void> {
    return new Promise((resolve, reject) => {
      const socket = new WebSocket(this.url);
      const attempt = setTimeout(() => fail(), longestAttempt);
      const fail = () => {
        clearTimeout(attempt);
        socket.onmessage = null;
        socket.close(lostCode);
        reject(new Error('The lobbies could not be reached.'));
      };
      const enter: EnterRequest = { do: 'enter', ...this.entry, key: this.key };
      socket.onopen = () => socket.send(JSON.stringify(enter));
      socket.onclose = () => {
        fail();
        this.onLost(socket);
      };
      socket.onmessage = ({ data }) => {
        this.hasHeard = true;
        const answer = JSON.parse(data) as LobbyAnswer;
        if (answer.is !== 'welcome') return this.receive(answer);
        clearTimeout(attempt);
        this.key = answer.key;
        this.socket = socket;
        this.beats = [];
        this.fastestBeat = Number.POSITIVE_INFINITY;
        this.watch(socket);
        // Before anything else that its answer could have to wait for.
        this.beat();
        resolve();
      };
    });
  }
  private receive(answer: Exclude<LobbyAnswer, { is: 'welcome' }>): void {
    const { listener } = this;
    if (answer.is === 'beat') {
      const sentAt = this.beats.shift();
      if (sentAt === undefined) return;
      const time = performance.now() - sentAt;
      // The network itself can become slower: that is no queue.
      this.fastestBeat = this.isAlone ? time : Math.min(this.fastestBeat, time);
      this.isAlone = false;
      return;
    }
    if (this.hasEnded) return;
    if (this.isLeaving && answer.is !== 'lobbies') {
      if (answer.is === 'lobby' && !answer.lobby) this.isLeaving = this.isInLobby = false;
    } else if (answer.is === 'lobby') {
      this.isInLobby = answer.lobby !== null;
      this.isEnding &&= answer.lobby?.isRunning ?? false;
      if (answer.lobby?.isRunning) this.wanted = null;
      listener.onLobby(answer.lobby);
    } else if (answer.is === 'lobbies') listener.onLobbies(answer.lobbies);
    else if (answer.is === 'refused') {
      this.wanted = null;
      listener.onRefused(answer.reason);
    } else if (answer.is === 'message') listener.onMessage(answer.from, answer.data);
  }

  /** A network that is gone closes no connection. */
  private watch(socket: WebSocket): void {
    let lastTime = performance.now();
    const timer = setInterval(() => {
      if (socket !== this.socket) return clearInterval(timer);
      const now = performance.now();
      // After a long frame, what was heard meanwhile is still to come.
      const isOnTime = now - lastTime < 1.5 * heartbeat;
      lastTime = now;
      if (!this.hasHeard && isOnTime) return this.onLost(socket);
      this.hasHeard = false;
      this.beat();
    }, heartbeat);
  }
  private onLost(socket: WebSocket): void {
    if (socket !== this.socket) return;
    this.socket = null;
    if (socket.readyState === WebSocket.OPEN) socket.close(lostCode);
    void this.reconnect();
  }
  private async reconnect(): Promise<void> {
    const end = performance.now() + longestAbsence;
    // Whoever leaves meanwhile comes back, too: the service would keep the place in the lobby otherwise.
    while (!this.socket && (this.isInLobby || this.isLeaving) && performance.now() < end)
      await this.connect().catch(() => wait(retryInterval));
    if (!this.socket) return this.end();
    // It takes a while until a lost connection is noticed: these may have been asked on one.
    const unheard: LobbyRequest[] = [
      ...(this.isLeaving ? [{ do: 'leave' } as const] : []),
      ...(this.isEnding ? [{ do: 'end' } as const] : []),
      ...(this.wanted ? [this.wanted] : []),
    ];
    const requests = [...unheard, ...this.waiting];
    this.waiting.clear();
    for (const request of requests) this.send(request);
    if (!this.isLeaving) this.listener.onReconnected();
  }
  private end(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.listener.onLobby(null);
    this.listener.onRefused('UNKNOWN');
  }

  /** Also while it is lost for a moment. */
  isOpen(): boolean {
    return !this.hasEnded;
  }
  /**
   * While the network is slow, old state would only delay what comes after it. It can wait in many places, also where no
   * page sees it: so each state is followed by a beat, whose answer tells that it has got through.
   */
  isBusy(): boolean {
    const [oldest = Number.POSITIVE_INFINITY] = this.beats;
    return !this.socket || performance.now() - oldest > this.fastestBeat + longestQueue;
  }
  /** Returns whether the service accepts it. */
  ask(request: LobbyRequest): boolean {
    if (request.do === 'end') this.isEnding = this.isInLobby;
    if (request.do === 'quickJoin') this.wanted = request;
    if (request.do !== 'leave') return this.send(request);
    this.leave();
    return true;
  }
  /** For the player, that is done at once. */
  private leave(): void {
    if (this.hasEnded) return;
    this.isLeaving = true;
    this.isEnding = false;
    this.wanted = null;
    this.waiting.clear();
    this.send({ do: 'leave' });
    if (this.isInLobby) this.listener.onLobby(null);
  }
  private send(request: LobbyRequest): boolean {
    const isState = request.do === 'send' && request.isState === true;
    const text = JSON.stringify(request);
    if (isTooLong(text)) {
      // State can be divided.
      if (!isState) warnOfLength(text);
      return false;
    }
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(text);
    else if (!askedAgain.has(request.do) && !isState) this.waiting.add(request);
    return true;
  }
  /**
   * New state of the game. Only this is long, and repeated so often that it can fill a queue. Returns whether the service
   * accepts it.
   */
  sendState(data: unknown): boolean {
    // This answer tells how fast the network is now, whatever waits in it later.
    if (this.beats.length === 0) this.beat();
    const isAccepted = this.send({ do: 'send', isState: true, data });
    if (isAccepted) this.beat();
    return isAccepted;
  }
  private beat(): void {
    if (this.socket?.readyState !== WebSocket.OPEN) return;
    const request: LobbyRequest = { do: 'beat' };
    this.socket.send(JSON.stringify(request));
    if (this.beats.length === 0) this.isAlone = true;
    this.beats.push(performance.now());
  }
}
