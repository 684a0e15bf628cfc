/**
 * Running previews and the editor page that launched them talk through a server of that editor window. It numbers
 * the games and relays messages in both directions, without interpreting them.
 *
 * A game connects to `ws://<address>:<port>/?token=<token>`. The server listens on the whole local network, so
 * that other devices can play, and refuses connections without the token, which only exported previews are given.
 */
import { randomBytes, timingSafeEqual } from 'node:crypto';
import { once } from 'node:events';
import { createServer, type IncomingMessage } from 'node:http';
import type { Socket } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';
import type { DebuggerServerAddress } from './channels';
import { findLocalIp } from './localNetwork/findLocalIp';
import { isLocalRequest } from './localNetwork/isLocalRequest';
import { listenOnAvailablePort } from './localNetwork/listenOnAvailablePort';
import { mostConnections } from './localNetwork/mostConnections';
import type { Log } from './log';
import { sendEvent } from './mainChannels';
import type { Feature, MainProcess } from './mainProcess';

/** In milliseconds. */
const pingInterval = 30_000;

interface Callbacks {
  /** Ids are never reused: the page may still hear of the connections of a server that was closed. */
  makeId(): string;
  onMessage(message: { id: string; message: string }): void;
  /** The server failed, and has closed. */
  onError(error: Error): void;
  onConnectionOpen(connection: { id: string }): void;
  onConnectionClose(connection: { id: string }): void;
  onConnectionError(connection: { id: string; errorMessage: string }): void;
}

export class DebuggerServer {
  private readonly connections = new Map<string, WebSocket>();

  private constructor(
    private readonly server: WebSocketServer,
    private readonly port: number,
    private readonly token: string,
    private readonly windowId: number,
    private readonly callbacks: Callbacks,
    private readonly log: Log,
  ) {
    server.on('connection', (socket, { socket: connection }) => this.welcome(socket, connection));
    server.on('error', (error) => {
      log.error(`Debugger server errored for window ${windowId}.`, error);
      this.close();
      callbacks.onError(error);
    });
  }

  static async start(windowId: number, callbacks: Callbacks, log: Log): Promise<DebuggerServer> {
    const token = randomBytes(16).toString('hex');
    const verifyClient = ({ req }: { req: IncomingMessage }) =>
      isLocalRequest(req.headers) && hasToken(req.url, token);
    let server!: WebSocketServer;
    const port = await listenOnAvailablePort(3030, 4000, (port) => {
      const httpServer = createServer((_request, response) => response.writeHead(426).end());
      httpServer.maxConnections = mostConnections;
      server = new WebSocketServer({ server: httpServer, verifyClient });
      server.once('close', () => httpServer.close());
      httpServer.listen(port);
      return once(server, 'listening');
    }).catch((error) => {
      log.error(`Could not find a port for the Debugger server for window ${windowId}.`);
      throw error;
    });
    log.info(`Debugger listening for connections for window ${windowId}.`);
    return new DebuggerServer(server, port, token, windowId, callbacks, log);
  }

  /** Not cached: the computer may have changed networks. */
  getAddress(): DebuggerServerAddress {
    return { address: findLocalIp() ?? '127.0.0.1', port: this.port, token: this.token };
  }

  /** Returns an error message when the message could not be sent. */
  send({ id, message }: { id: string; message: string }): Promise<string | undefined> {
    const socket = this.connections.get(id);
    if (!socket)
      return Promise.resolve(
        `Debugger connection with id "${id}" does not exist for window ${this.windowId}`,
      );
    return new Promise((resolve) => socket.send(message, (error) => resolve(error?.message)));
  }

  close(): void {
    for (const socket of this.server.clients) socket.terminate();
    this.server.close();
  }

  private welcome(socket: WebSocket, { localAddress, remoteAddress }: Socket): void {
    const { callbacks, connections, log, windowId } = this;
    let id = '';
    let missedPongs = 0;
    const onAlive = () => {
      missedPongs = 0;
      if (connections.has(id)) return;
      id = callbacks.makeId();
      connections.set(id, socket);
      log.info(`Debugger connection "${id}" opened for window ${windowId}.`);
      callbacks.onConnectionOpen({ id });
    };
    const onGone = () => {
      if (!connections.delete(id)) return;
      log.info(`Debugger connection "${id}" closed for window ${windowId}.`);
      callbacks.onConnectionClose({ id });
    };
    // Another device that loses its network or power closes no connection. One that only sleeps comes back. On this
    // computer, a page that is silent stands at a breakpoint: it answers no ping behind a long message.
    const pings =
      localAddress !== remoteAddress &&
      setInterval(() => {
        if (missedPongs++ === 2) onGone();
        socket.ping();
      }, pingInterval);

    socket.on('pong', onAlive);
    socket.on('message', (data) => {
      onAlive();
      callbacks.onMessage({ id, message: data.toString() });
    });
    socket.on('close', () => {
      if (pings) clearInterval(pings);
      onGone();
    });
    socket.on('error', ({ message }) => {
      const errorMessage = message || 'Unknown error';
      log.error(`Debugger connection "${id}" errored for window ${windowId}: ${errorMessage}`);
      callbacks.onConnectionError({ id, errorMessage });
    });
    onAlive();
  }
}

/** The URL can be any string: a URL parser would throw on some, and crash the process. */
function hasToken(address = '', token: string): boolean {
  const query = new URLSearchParams(address.replace(/^[^?]*/, ''));
  const given = Buffer.from(query.get('token') ?? '');
  return given.length === token.length && timingSafeEqual(given, Buffer.from(token));
}

export function registerDebuggerServer({ channels, log }: MainProcess): Feature {
  /** By the id of the editor window. */
  const servers = new Map<number, Promise<DebuggerServer>>();
  let connectionsCount = 0;
  const getServer = (windowId: number) => servers.get(windowId)?.catch(() => undefined);
  const closeServer = async (windowId: number): Promise<void> => {
    const server = getServer(windowId);
    servers.delete(windowId);
    (await server)?.close();
  };

  channels.on('debugger-start-server', async ({ sender, window }) => {
    log.info(`Received event debugger-start-server from window ${window.id}.`);
    const started =
      servers.get(window.id) ??
      DebuggerServer.start(
        window.id,
        {
          makeId: () => `preview-ws-${connectionsCount++}`,
          onMessage: (message) => sendEvent(sender, 'debugger-message-received', message),
          onError: (error) => {
            servers.delete(window.id);
            sendEvent(sender, 'debugger-error-received', error);
          },
          onConnectionOpen: (connection) => sendEvent(sender, 'debugger-connection-opened', connection),
          onConnectionClose: (connection) => sendEvent(sender, 'debugger-connection-closed', connection),
          onConnectionError: (connection) => sendEvent(sender, 'debugger-connection-errored', connection),
        },
        log,
      );
    servers.set(window.id, started);
    try {
      sendEvent(sender, 'debugger-start-server-done', { address: (await started).getAddress() });
    } catch (error) {
      servers.delete(window.id);
      sendEvent(sender, 'debugger-error-received', error as Error);
    }
  });

  channels.on('debugger-send-message', async ({ sender, window }, message) => {
    const server = await getServer(window.id);
    const error = server ? await server.send(message) : `No debugger server for window ${window.id}`;
    if (error) sendEvent(sender, 'debugger-send-message-done', error);
    else sendEvent(sender, 'debugger-send-message-done');
  });

  // The server closes too: the games know its token, and must not reach the next project with it.
  channels.on('debugger-close-all-connections', ({ window }) => closeServer(window.id));

  return {
    releaseWindow: closeServer,
    stop: async () => {
      await Promise.all([...servers.keys()].map(closeServer));
    },
  };
}
