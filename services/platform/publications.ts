/** Published games: their archives arrive in chunks, and each game is then played on an origin of its own. */
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { publicationEndpoints } from '@editor/platform/endpoints';
import { unzipSync } from 'fflate';
import { refuse } from '../handlers';
import { getOwnGame } from './games';
import type { GameCall, PlatformHandlers } from './handlers';
import type { PlatformState } from './state';

const chunkSize = 512 * 1024;
/**
 * With chunks of 512 KiB, this allows at most 64 of them.
 */
const mostBytes = 32 * 1024 * 1024;

/**
 * The first group is the game's id, the second the port with its colon. Without an id the host is
 * the website, which only redirects to games, so isGameOrigin is true for the website too.
 */
const gameHost = /^(?:([0-9a-f-]{36})\.)?games\.localhost(:\d+)?$/;
export const isGameOrigin = (origin: string): boolean => gameHost.test(origin.replace(/^http:\/\//, ''));

export const getWebsite = (siteUrl: string, gameId: string): string =>
  `${siteUrl.replace('//localhost', '//games.localhost')}/game/${gameId}`;

function readArchive(archive: Uint8Array): Record<string, Uint8Array> | null {
  try {
    return unzipSync(archive);
  } catch {
    return null;
  }
}

type UploadCall = GameCall & { path: { upload: string; count: string } };

/**
 * Both upload routes start here. The first request under an upload id creates the entry and ties
 * it to its game; another game that uses the same id gets 403.
 */
function openUpload(call: UploadCall) {
  const { path, state } = call;
  const game = getOwnGame(call);
  const count = Number(path.count);
  // Written as a negation so that NaN, from a count that isn't a number, is refused too. A count
  // of 64 is exactly 32 MiB and passes, 65 doesn't.
  if (!(count > 0 && count * chunkSize <= mostBytes)) refuse(413, 'too_large');
  const upload = state.uploads.get(path.upload) ?? { gameId: game.id, chunks: new Map(), isPublished: false };
  if (upload.gameId !== game.id) refuse(403, 'not_your_game');
  state.uploads.set(path.upload, upload);
  return { game, count, upload };
}

export const publicationHandlers: PlatformHandlers<typeof publicationEndpoints> = {
  'GET /v1/games/:gameId/publication'({ path: { gameId }, state, siteUrl }) {
    if (!state.publications.has(gameId)) refuse(404, 'not_published');
    return { website: getWebsite(siteUrl, gameId) };
  },
  'PUT /v1/games/:gameId/publication/:upload/:count/finish'(call) {
    const { path, state, siteUrl } = call;
    const { game, count, upload } = openUpload(call);
    const answer = { website: getWebsite(siteUrl, game.id) };
    // The first answer got lost.
    if (upload.isPublished) return answer;
    // Reads the chunks by index, so they may arrive in any order, and a gap shows up as undefined.
    const chunks = Array.from({ length: count }, (_, index) => upload.chunks.get(index));
    if (chunks.includes(undefined)) refuse(409, 'incomplete');
    const files = readArchive(Buffer.concat(chunks as Buffer[]));
    if (!files?.['index.html']) refuse(400, 'no_game');
    state.publications.set(game.id, files);
    // Drops the chunks to free their memory but keeps the id, so that a repeated finish gets the
    // same answer instead of "incomplete".
    state.uploads.set(path.upload, { gameId: game.id, chunks: new Map(), isPublished: true });
    return answer;
  },
  'PUT /v1/games/:gameId/publication/:upload/:count/:index'(call) {
    const { count, upload } = openUpload(call);
    const index = Number(call.path.index);
    if (!(index < count) || call.body.length > chunkSize) refuse(413, 'too_large');
    upload.chunks.set(index, call.body);
  },
};

const types: Record<string, string> = {
  css: 'text/css',
  html: 'text/html; charset=utf-8',
  js: 'text/javascript',
  json: 'application/json',
  png: 'image/png',
  svg: 'image/svg+xml',
  wasm: 'application/wasm',
};

/** Answers requests to the website and to games. Returns false for those to the platform's API. */
export function servePublication(
  { headers, url = '/' }: IncomingMessage,
  response: ServerResponse,
  { publications }: PlatformState,
): boolean {
  const { host = '' } = headers;
  if (!gameHost.test(host)) return false;
  const [, gameId, port] = gameHost.exec(host)!;
  const { pathname } = new URL(url, 'http://host');
  if (!gameId) {
    const page = /^\/game\/([0-9a-f-]{36})$/.exec(pathname);
    if (page && publications.has(page[1]!))
      response.writeHead(302, { Location: `http://${page[1]}.games.localhost${port ?? ''}/` }).end();
    else response.writeHead(404).end('There is no such game.');
    // True even after a 404: the host belongs to the website, and no other page handler may answer
    // as well.
    return true;
  }
  // The root of the origin stands for index.html, which finishing an upload requires. Other paths
  // must equal a name in the archive.
  const path = decodeURIComponent(pathname).slice(1) || 'index.html';
  const file = publications.get(gameId)?.[path];
  const type = types[path.split('.').at(-1)!] ?? 'application/octet-stream';
  if (file) response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-cache' }).end(file);
  else response.writeHead(404).end();
  return true;
}
