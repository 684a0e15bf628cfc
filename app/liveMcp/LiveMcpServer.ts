/*
 * Relays JSON-RPC messages between agents, which use HTTP, and the pages of editor windows, which
 * use channels. A request passes the checks in `answer`, gets its session in `handleMessages`, and
 * is put into `pending` by `forwardRequest` before it goes to the page. Its promise stays open
 * until `onWindowResponse` finds the matching entry, or until `settle` ends it with an error
 * because the page, the window or the server is gone. Both remove the entry before they resolve
 * it. Sessions survive a reload of their page, but not the closing of their window or a restart of
 * the server.
 */
import { randomUUID, timingSafeEqual } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { ShellWindow } from '@shell/api';
import { mostConnections } from '../localNetwork/mostConnections';
import type { Log } from '../log';
import { sendEvent } from '../mainChannels';
import { ProductConfig } from '../ProductConfig';
import { isRequest, type JsonRpcMessage, makeError } from './jsonRpc';

/**
 * Counts the wanted port too: from 52520, the last one tried is 52529.
 */
const portAttempts = 10;
const maxBodyBytes = 10 * 1024 * 1024;
const mcpPath = '/mcp';
/** How long agents have to read why the server stops. */
const goodbyeMs = 1000;
const { productName } = ProductConfig;

/**
 * A request that was passed to a page and has no answer yet. Ids are chosen by the agents, so an
 * id identifies a request only together with its session.
 */
interface PendingResponse {
  id: JsonRpcMessage['id'];
  sessionId: string;
  windowId: number;
  progressToken: unknown;
  /** Sends a notification ahead of the answer. */
  notify: Notify;
  /**
   * Takes the page's answer or an error made here. The promise isn't rejected when a window
   * closes: the agent gets a regular JSON-RPC error.
   */
  resolve(answer: unknown): void;
}

type Notify = (notification: JsonRpcMessage) => void;

/**
 * What `respond` writes. Without a body the response is empty; with one it is JSON, unless
 * progress has already opened a stream.
 */
interface Answer {
  status: number;
  headers?: Record<string, string>;
  body?: unknown;
}

/**
 * The id is null because the refusal concerns the whole HTTP request and not one message in it.
 */
const refuse = (status: number, code: number, message: string): Answer => ({
  status,
  body: makeError(null, code, message),
});

const isLoopbackHost = (host: string): boolean =>
  ['127.0.0.1', 'localhost', '[::1]'].includes(host.replace(/:\d+$/, ''));

/** Agents send no origin; a page of another site does, and is refused. */
const isLocalRequest = ({ host = '', origin }: IncomingMessage['headers']): boolean =>
  isLoopbackHost(host) &&
  (origin === undefined || (URL.canParse(origin) && isLoopbackHost(new URL(origin).host)));

/**
 * Lets agents on this computer work on the project that an editor window has open. It doesn't interpret messages: each
 * session is bound to the window that had the focus last when it began, and this relays between the two.
 */
export class LiveMcpServer {
  private readonly sessions = new Map<string, ShellWindow>();
  private readonly pending = new Set<PendingResponse>();
  private server: Server | null = null;
  /**
   * Empty until the first start; `isAuthorized` accepts nothing while it is.
   */
  private token = '';
  private port: number | null = null;

  constructor(
    private readonly getTargetWindow: () => ShellWindow | null,
    /** Whether the window's page has loaded. It would never answer earlier requests. */
    private readonly isReady: (window: ShellWindow) => boolean,
    private readonly log: Log,
  ) {}

  getPort(): number | null {
    return this.port;
  }

  getSessionsCount(): number {
    return this.sessions.size;
  }

  /** Restarts the server, on this port or one of the next. */
  async start({ port, token }: { port: number; token: string }): Promise<number> {
    // Waits until the earlier server has closed, so that its port is free again when the same one
    // is wanted.
    await this.stop();
    this.token = token;
    for (let candidate = port; ; candidate++) {
      const server = createServer((request, response) => void this.respond(request, response));
      // A call of a tool can take minutes.
      server.requestTimeout = 0;
      server.maxConnections = mostConnections;
      try {
        server.listen(candidate, '127.0.0.1');
        // `once` rejects when the server emits an error instead, which is how a failed `listen`
        // gets to the catch below.
        await once(server, 'listening');
      } catch (error) {
        const isTaken = (error as NodeJS.ErrnoException).code === 'EADDRINUSE';
        // Only a taken port leads to another attempt. Other errors, and the tenth taken port, go
        // to the caller; `port` then stays null.
        if (isTaken && candidate < port + portAttempts - 1) continue;
        throw error;
      }
      this.server = server;
      this.port = candidate;
      this.log.info(`[MCP] Live editor server listening on port ${candidate}.`);
      return candidate;
    }
  }

  /**
   * The order matters: pages are told, then waiting agents get their error, and only then does the
   * server close, while the connections can still carry that error.
   */
  async stop(): Promise<void> {
    for (const [sessionId, window] of this.sessions) endSession(sessionId, window);
    this.sessions.clear();
    this.settle(() => true, `The ${productName} MCP server was stopped.`);
    const { server } = this;
    // Both fields are cleared before the first wait, so a second call in the meantime finds no
    // server to close.
    this.server = null;
    this.port = null;
    if (!server) return;
    const closed = once(server, 'close');
    // Ends idle connections, and the others with their responses.
    server.close();
    // A connection that is still open after this time is cut, so that a slow agent can't hold up
    // the stop or a restart.
    const timer = setTimeout(() => server.closeAllConnections(), goodbyeMs);
    await closed;
    clearTimeout(timer);
  }

  /** A response from a page, or news of one. It is dropped unless a request of that page's sessions is pending. */
  onWindowResponse({ sessionId, text }: { sessionId: string; text: string }, windowId: number): void {
    let answer: JsonRpcMessage | null;
    try {
      answer = JSON.parse(text);
    } catch {
      return;
    }
    // The text "null" is valid JSON, but has no fields to read.
    if (!answer) return;
    // The window is compared as well as the session, so a page can't answer for the session of
    // another window.
    const requests = [...this.pending].filter(
      (one) => one.sessionId === sessionId && one.windowId === windowId,
    );
    // A message with a method is news and not an answer: it leaves the request pending. The
    // request carried its progress token in `_meta`, whereas the notification has it directly in
    // its params.
    if (answer.method !== undefined) {
      const { progressToken } = answer.params ?? {};
      requests.find((one) => one.progressToken === progressToken)?.notify(answer);
      return;
    }
    // The comparison is strict: an answer with the id "1" doesn't settle a request with the id 1.
    const waiting = requests.find(({ id }) => id === answer.id);
    if (!waiting) return;
    this.pending.delete(waiting);
    waiting.resolve(answer);
  }

  /** The sessions go on with the page that loads in its place. */
  onPageGone(windowId: number): void {
    this.settle(
      (one) => one.windowId === windowId,
      `The ${productName} window of this session was loaded again. Check what is open, then repeat the call.`,
    );
  }

  onWindowClosed(windowId: number): void {
    // Requests are settled here, then the sessions go. A later message of such a session gets a
    // 404, which tells the agent to begin a new one.
    this.settle((one) => one.windowId === windowId, `The ${productName} window of this session was closed.`);
    for (const [sessionId, window] of this.sessions)
      if (window.id === windowId) this.sessions.delete(sessionId);
  }

  /**
   * Ends the chosen requests with an error under their own ids. The HTTP status is still 200,
   * since the error is part of the message.
   */
  private settle(isMeant: (pending: PendingResponse) => boolean, message: string): void {
    for (const one of [...this.pending].filter(isMeant)) {
      this.pending.delete(one);
      one.resolve(makeError(one.id, -32000, message));
    }
  }

  private async respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    let answer: Answer | null;
    // With the first notification, the response becomes a stream of events.
    const writeEvent = (message: unknown): void => {
      if (!response.headersSent)
        response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
      response.write(`event: message\ndata: ${JSON.stringify(message)}\n\n`);
    };
    // Clients that don't accept events get plain JSON at the end, and the progress is dropped.
    const notify: Notify = request.headers.accept?.includes('text/event-stream') ? writeEvent : () => {};
    try {
      answer = await this.answer(request, notify);
    } catch (error) {
      this.log.error('[MCP] Error while handling a request:', error);
      answer = refuse(500, -32603, 'Internal error.');
    }
    // Null stands for a body that was too large; the connection ends without a response.
    if (!answer) return void request.destroy();
    const { status, headers, body } = answer;
    // Once the stream has begun, status and headers are sent and can't change. The answer, or an
    // internal error, follows as an event, and a batch as one event for each answer.
    if (response.headersSent) {
      for (const message of [body].flat()) writeEvent(message);
      return void response.end();
    }
    if (body === undefined) response.writeHead(status, headers).end();
    else
      response
        .writeHead(status, { 'Content-Type': 'application/json', ...headers })
        .end(JSON.stringify(body));
  }

  /** The response; null if the request was too large. */
  private async answer(request: IncomingMessage, notify: Notify): Promise<Answer | null> {
    // The query is ignored: "/mcp?a=1" is accepted. All checks up to the method come before the
    // body is read, so a refused request doesn't get its body buffered.
    if (request.url?.replace(/\?.*$/s, '') !== mcpPath) return { status: 404, body: { error: 'Not found.' } };
    if (!isLocalRequest(request.headers)) return { status: 403, body: { error: 'Forbidden.' } };
    if (!this.isAuthorized(request.headers.authorization))
      return {
        ...refuse(401, -32000, 'Invalid or missing bearer token.'),
        headers: { 'WWW-Authenticate': 'Bearer' },
      };
    const sessionId = request.headers['mcp-session-id']?.toString();
    if (request.method === 'DELETE') return this.endSession(sessionId);
    if (request.method !== 'POST') return { status: 405, headers: { Allow: 'POST, DELETE' } };

    const body = await readBody(request);
    return body === null ? null : this.handleMessages(body, notify, sessionId);
  }

  private isAuthorized(authorization = ''): boolean {
    const [, given = ''] = /^bearer\s+(.*)$/is.exec(authorization) ?? [];
    const [actual, expected] = [Buffer.from(given.trim()), Buffer.from(this.token)];
    // `timingSafeEqual` throws when the lengths differ, so they are compared first.
    return expected.length > 0 && actual.length === expected.length && timingSafeEqual(actual, expected);
  }

  private endSession(sessionId = ''): Answer {
    const window = this.sessions.get(sessionId);
    if (!window) return refuse(404, -32001, 'Session not found.');
    this.sessions.delete(sessionId);
    // Calls the function at the end of the module, not this method: it tells the page that the
    // session is over.
    endSession(sessionId, window);
    return { status: 204 };
  }

  private async handleMessages(body: string, notify: Notify, givenSessionId?: string): Promise<Answer> {
    let parsed: unknown;
    try {
      parsed = JSON.parse(body);
    } catch {
      return refuse(400, -32700, 'Parse error.');
    }
    // From here on a single message is treated as a batch of one. One invalid entry refuses the
    // whole batch before any of it reaches a page.
    const messages = [parsed].flat() as JsonRpcMessage[];
    if (messages.length === 0 || messages.some((message) => typeof message !== 'object' || message === null))
      return refuse(400, -32600, 'Invalid request.');

    // An initialization begins a new session even if the request names an existing one.
    const isNew = messages.some(({ method }) => method === 'initialize');
    const sessionId = isNew ? this.beginSession() : givenSessionId;
    // Null comes from `beginSession` and means that no loaded window is there; undefined means
    // that the agent sent no header.
    if (sessionId === null) return refuse(503, -32000, `No ${productName} window is opened.`);
    if (!sessionId) return refuse(400, -32000, 'Missing Mcp-Session-Id header.');
    const window = this.sessions.get(sessionId);
    if (!window) return refuse(404, -32001, 'Session not found.');

    const headers = isNew ? { 'Mcp-Session-Id': sessionId } : undefined;
    const requests = messages.filter(isRequest);
    // Notifications get no entry in `pending`, since no answer will come. A body of nothing else
    // is done with a 202.
    for (const message of messages) if (!isRequest(message)) relay(sessionId, window, message);
    if (requests.length === 0) return { status: 202, headers };
    // The answers keep the order of the requests, whichever the page finishes first, and the
    // response waits for the last of them.
    const answers = await Promise.all(
      requests.map((message) => this.forwardRequest(sessionId, window, message, notify)),
    );
    return { status: 200, headers, body: Array.isArray(parsed) ? answers : answers[0] };
  }

  private beginSession(): string | null {
    const window = this.getTargetWindow();
    if (!window || !this.isReady(window)) return null;
    const sessionId = randomUUID();
    this.sessions.set(sessionId, window);
    this.log.info(`[MCP] Agent session ${sessionId} bound to the window ${window.id}.`);
    return sessionId;
  }

  /**
   * Refusals are resolved as error answers and not thrown, so the other requests of a batch still
   * get theirs.
   */
  private forwardRequest(
    sessionId: string,
    window: ShellWindow,
    message: JsonRpcMessage,
    notify: Notify,
  ): Promise<unknown> {
    const { id } = message;
    // With a duplicate id the responses couldn't be told apart: one request would stay pending forever.
    if ([...this.pending].some((one) => one.sessionId === sessionId && one.id === id))
      return Promise.resolve(makeError(id, -32600, 'A request with this id is still running.'));
    if (window.isDestroyed())
      return Promise.resolve(
        makeError(
          id,
          -32000,
          `The ${productName} window of this session was closed. Reconnect to use the window now opened.`,
        ),
      );
    if (!this.isReady(window))
      return Promise.resolve(
        makeError(
          id,
          -32000,
          `The ${productName} window of this session is still loading. Try again in a moment.`,
        ),
      );
    return new Promise((resolve) => {
      const progressToken = message.params?._meta?.progressToken;
      // The entry must exist before the message leaves, or an answer could arrive with nothing to
      // match it.
      this.pending.add({ id, sessionId, windowId: window.id, progressToken, notify, resolve });
      relay(sessionId, window, message);
    });
  }
}

/**
 * The page receives the message as JSON text with the session id, and has to send both the id and
 * its answer back in the same form.
 */
const relay = (sessionId: string, { webContents }: ShellWindow, message: JsonRpcMessage): void =>
  sendEvent(webContents, 'mcp-live-message', { sessionId, line: JSON.stringify(message) });

const endSession = (sessionId: string, { webContents }: ShellWindow): void =>
  sendEvent(webContents, 'mcp-live-session-closed', { sessionId });

/** The body as text, or null when it is too large. */
async function readBody(request: IncomingMessage): Promise<string | null> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    // Counts bytes, and checks before the chunk is kept: a body of exactly 10,485,760 bytes still
    // passes.
    if (size > maxBodyBytes) return null;
    chunks.push(chunk);
  }
  // Decoded only as a whole, because a character of several bytes can be split between two chunks.
  return Buffer.concat(chunks).toString();
}
