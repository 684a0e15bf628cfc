import { getServiceUrl } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { LoginProviderName } from '../AuthenticatedUserContext';
import type { ProviderToken } from '../Authentication';
import { openSignInPage } from './openSignInPage';

const longestConnectionMs = 10_000;

interface Message {
  type?: unknown;
  data?: { connectionId?: unknown } & Partial<ProviderToken>;
}

/** Null for what isn't JSON, or no object. */
function readMessage(data: unknown): Message | null {
  try {
    return Object(JSON.parse(String(data)));
  } catch {
    return null;
  }
}

/**
 * Lets the user sign in on the page of another service. That page isn't part of the editor: it delivers its result to a
 * WebSocket, under an id that only this editor and the page know.
 */
export async function askProviderForToken(
  provider: LoginProviderName,
  signal: AbortSignal,
): Promise<ProviderToken> {
  signal.throwIfAborted();
  // At once: a browser only opens windows right after a click.
  const page = openSignInPage();
  const socket = new WebSocket(getServiceUrl('authorization').replace(/^http/, 'ws'));
  let timer: ReturnType<typeof setTimeout> | undefined;
  try {
    return await new Promise((resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason), { once: true });
      timer = setTimeout(
        () => reject(new Error('Connection to authorization websocket timed out.')),
        longestConnectionMs,
      );
      const fail = () => reject(new Error('An error occurred while setting up authentication web socket.'));
      socket.addEventListener('error', fail);
      socket.addEventListener('close', fail);
      socket.addEventListener('open', () => socket.send(JSON.stringify({ action: 'getConnectionId' })));
      socket.addEventListener('message', ({ data }) => {
        const message = readMessage(data);
        const { connectionId, provider: signedInWith, data: token } = message?.data ?? {};
        if (message?.type === 'connectionId' && typeof connectionId === 'string' && connectionId) {
          clearTimeout(timer);
          const query = new URLSearchParams({
            'connection-id': connectionId,
            provider,
            env: EditorWindow.isDev() ? 'dev' : 'live',
          });
          page.show(`${getServiceUrl('signInPage')}?${query}`);
        }
        if (message?.type === 'authenticationResult' && signedInWith === provider && token)
          resolve({ provider, data: token });
      });
    });
  } finally {
    clearTimeout(timer);
    socket.close();
    page.close();
  }
}
