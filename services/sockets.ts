import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import { enterLobbies } from './api/lobbies';
import { waitForSignIn } from './hosts/authorization';
import type { State } from './state';

/** What answers on each path that takes WebSockets. */
const handlers: Record<string, (socket: WebSocket, state: State) => void> = {
  '/authorization': waitForSignIn,
  '/play/lobbies': enterLobbies,
};

/** Returns the function that ends all connections. */
export function serveSockets(server: Server, state: State): () => void {
  const sockets = new WebSocketServer({ noServer: true, maxPayload: 1_000_000 });
  server.on('upgrade', (request, connection, head) => {
    const handle = handlers[request.url?.split('?')[0] ?? ''];
    if (!handle) return void connection.destroy();
    sockets.handleUpgrade(request, connection, head, (socket) => {
      // A connection that breaks the protocol is closed. Without a listener, it would end the process.
      socket.on('error', () => {});
      handle(socket, state);
    });
  });
  return () => {
    for (const socket of sockets.clients) socket.terminate();
  };
}
