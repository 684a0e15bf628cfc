/**
 * Signing in with the account of another service: the editor waits on a WebSocket for what the user does on the sign-in
 * page, which the system's browser shows.
 */
import { randomUUID } from 'node:crypto';
import type { WebSocket } from 'ws';
import { onMessage } from '../onMessage';
import { people } from '../people';
import type { State } from '../state';
import type { HostedRequest } from './hosts';

interface AuthorizationState {
  /** Editors that wait, by the id of their connection. */
  waitingEditors: Map<string, WebSocket>;
}

export const seedAuthorization = (): AuthorizationState => ({ waitingEditors: new Map() });

/** An editor asks for the id of its connection, which the sign-in page then gets. */
export function waitForSignIn(socket: WebSocket, state: State): void {
  const connectionId = randomUUID();
  onMessage(socket, (message) => {
    if (message['action'] !== 'getConnectionId') return;
    state.waitingEditors.set(connectionId, socket);
    socket.send(JSON.stringify({ type: 'connectionId', data: { connectionId } }));
  });
  socket.on('close', () => state.waitingEditors.delete(connectionId));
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
