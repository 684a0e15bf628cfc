/*
 * Answers requests whose host starts with `editor.localhost` out of the build folder, and leaves
 * other hosts to the caller. The two HTML pages are read anew for each request and learn the
 * platform's URL from an added script; other paths are streamed from the folder.
 */
import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import send from 'send';

const folder = 'dist/www';

/** The web editor with this platform: the desktop opens it for whatever needs a wallet. Returns false for other hosts. */
export function serveWebEditor(
  request: IncomingMessage,
  response: ServerResponse,
  platformUrl: string,
): boolean {
  if (!request.headers.host?.startsWith('editor.localhost')) return false;
  const { pathname } = new URL(request.url ?? '/', platformUrl);
  const page = { '/': 'index.html', '/wallet.html': 'wallet.html' }[pathname];
  if (!page) {
    send(request, pathname, { root: folder }).pipe(response);
    return true;
  }
  // Placed right after `<head>`, this runs before the scripts further down the page, which can
  // then read the global.
  const servers = `<script>globalThis.kelvaroServers = ${JSON.stringify({ platformUrl })};</script>`;
  try {
    const content = readFileSync(`${folder}/${page}`, 'utf8').replace('<head>', `<head>${servers}`);
    response.writeHead(200, { 'Content-Type': 'text/html; charset=utf-8' }).end(content);
  } catch {
    response.writeHead(404).end('Build the web editor first: npm run build');
  }
  return true;
}
