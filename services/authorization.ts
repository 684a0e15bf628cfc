/**
 * Signing in with the account of another service: the editor waits on a WebSocket for what the user does on the sign-in
 * page, which the system's browser shows.
 */
import { randomUUID } from 'node:crypto';
import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import type { HostedRequest } from './hosts';
import { people } from './people';
import type { State } from './state';

interface AuthorizationState {
  /** Editors that wait, by the id of their connection. */
  waitingEditors: Map<string, WebSocket>;
}

export const seedAuthorization = (): AuthorizationState => ({ waitingEditors: new Map() });

export function serveAuthorization(server: Server, state: State): void {
  const sockets = new WebSocketServer({ server, path: '/authorization' });
  sockets.on('connection', (socket) => {
    const connectionId = randomUUID();
    socket.on('message', (message) => {
      if (readAction(String(message)) !== 'getConnectionId') return;
      state.waitingEditors.set(connectionId, socket);
      socket.send(JSON.stringify({ type: 'connectionId', data: { connectionId } }));
    });
    // A connection that breaks the protocol is closed. Without a listener, it would end the process.
    socket.on('error', () => {});
    socket.on('close', () => state.waitingEditors.delete(connectionId));
  });
}

/** Undefined when the message isn't one of an editor. */
function readAction(message: string): unknown {
  try {
    return JSON.parse(message)?.action;
  } catch {
    return undefined;
  }
}

/** The token of another service is simply the address of its user: see `accounts:signInWithIdp`. */
const makeTokens = (email: string) => ({
  google: { credential: email },
  github: { accessToken: email },
  apple: { id_token: email, raw_nonce: 'nonce' },
});

/** A button for each person, and a field for somebody new. */
const chooser = `<form method="post">
  ${Object.values(people)
    .map(({ email }) => `<p><button name="email" value="${email}">${email}</button></p>`)
    .join('')}
</form>
<form method="post"><input name="email" type="email" placeholder="somebody@else.example"> <button>Log in</button></form>`;

export async function showSignInPage({
  request,
  url,
  state,
  readBody,
  sendHtml,
}: HostedRequest): Promise<void> {
  const editor = state.waitingEditors.get(url.searchParams.get('connection-id') ?? '');
  if (!editor) return sendHtml(404, 'The editor does not wait any more.');
  if (request.method !== 'POST') return sendHtml(200, chooser);
  const provider = url.searchParams.get('provider') as keyof ReturnType<typeof makeTokens>;
  const email = new URLSearchParams((await readBody()).toString()).get('email') ?? '';
  const data = { provider, data: makeTokens(email)[provider] };
  editor.send(JSON.stringify({ type: 'authenticationResult', data }));
  sendHtml(200, 'You are logged in. You can go back to the editor.');
}
