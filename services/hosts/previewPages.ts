/** The host of previews for browsers without service workers. */
import { randomUUID } from 'node:crypto';
import type { State } from '../state';
import type { HostedRequest } from './hosts';

const path = '/files/game-previews/';

/** The pages by key, and the keys by the signature in the URL that they may be uploaded to. */
export const seedPreviewPages = () => ({
  previewPages: new Map<string, Buffer>(),
  previewPermits: new Map<string, string>(),
});

/** Returns the path to upload to. */
export function permitPreviewPage(state: State, key: string): string {
  const signature = randomUUID();
  state.previewPermits.set(signature, key);
  return `${path}${key}?signature=${signature}`;
}

/** The games of all users are on this host: each has an origin that nothing else has. */
export async function servePreviewPage(hosted: HostedRequest): Promise<void> {
  const { request, response, url, state, readBody, send } = hosted;
  const key = url.pathname.slice(path.length);
  if (request.method === 'PUT') {
    const isPermitted = state.previewPermits.get(url.searchParams.get('signature') ?? '') === key;
    if (isPermitted) state.previewPages.set(key, await readBody());
    return send(isPermitted ? 200 : 403, 'text/plain', '');
  }
  const page = state.previewPages.get(key);
  response.setHeader('Content-Security-Policy', 'sandbox allow-scripts allow-pointer-lock allow-popups');
  send(page ? 200 : 404, 'text/html; charset=utf-8', page ?? '');
}
