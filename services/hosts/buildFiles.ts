/** The hosts of builds: uploaded archives of games, what was made of them, and web games that anybody can play. */
import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { makeSessionScript } from '../api/analytics';
import type { State } from '../state';
import { contentTypes, splitPath } from './files';
import type { HostedRequest } from './hosts';

export interface BuildFilesState {
  /** The key of an archive, by the signature in the URL that it may be uploaded to. */
  archivePermits: Map<string, string>;
  /** Uploaded archives, until a build takes them. */
  gameArchives: Map<string, Uint8Array>;
  /** What builds made, by key. */
  buildArtifacts: Map<string, Uint8Array>;
  /** The files of web games by path, or their folder, by the id of the build. */
  instantBuilds: Map<string, Record<string, Uint8Array> | string>;
}

export const seedBuildFiles = (): BuildFilesState => ({
  archivePermits: new Map(),
  gameArchives: new Map(),
  buildArtifacts: new Map(),
  instantBuilds: new Map([['ada-build-1', 'dist/www/templates/rooftop-robots/game/export']]),
});

const uploadPath = '/files/game-archives';

/** Returns the path to upload to. */
export function permitArchive(state: State, key: string): string {
  const signature = randomUUID();
  state.archivePermits.set(signature, key);
  return `${uploadPath}/${key}?signature=${signature}`;
}

export type BuildFileCallName = 'files upload archive';

export async function keepArchive({
  request,
  url,
  state,
  readBody,
  fail,
  sendJson,
}: HostedRequest): Promise<void> {
  const content = await readBody();
  if (fail('files upload archive')) return;
  const key = decodeURIComponent(url.pathname).slice(uploadPath.length + 1);
  const isPermitted = state.archivePermits.get(url.searchParams.get('signature') ?? '') === key;
  if (request.method !== 'PUT' || !isPermitted) return sendJson(403, {});
  state.gameArchives.set(key, content);
  sendJson(200, {});
}

/** "/files/builds/KEY". */
export function serveArtifact({ url, state, response, send, sendHtml }: HostedRequest): void {
  const key = decodeURIComponent(url.pathname).replace('/files/builds/', '');
  const content = state.buildArtifacts.get(key);
  if (!content) return void sendHtml(404, 'This build does not exist any more.');
  if (!key.endsWith('.txt')) response.setHeader('Content-Disposition', 'attachment');
  send(200, contentTypes[extname(key)] ?? 'application/octet-stream', content);
}

async function readGameFile(files: Record<string, Uint8Array> | string, path: string) {
  if (typeof files !== 'string') return Object.hasOwn(files, path) ? files[path] : undefined;
  return path.split('/').includes('..') ? undefined : readFile(join(files, path)).catch(() => undefined);
}

/** "/website/instant-builds/ID/" is the page of the game, and below it are its files. */
export async function playInstantBuild({
  url,
  state,
  response,
  send,
  sendHtml,
}: HostedRequest): Promise<void> {
  const [id = '', ...rest] = splitPath(url, '/website/instant-builds/');
  const files = state.instantBuilds.get(id);
  if (!files) return sendHtml(404, 'There is no such game.');
  if (rest.length === 0) return void response.writeHead(302, { Location: `${url.pathname}/` }).end();
  const path = rest.join('/') || 'index.html';
  const content = await readGameFile(files, path);
  if (!content) return sendHtml(404, 'The game has no such file.');
  const gameId = state.builds.find((build) => build.id === id)?.gameId;
  if (path === 'index.html' && gameId && state.games.has(gameId))
    return send(
      200,
      'text/html; charset=utf-8',
      Buffer.concat([content, Buffer.from(makeSessionScript(gameId))]),
    );
  send(200, contentTypes[extname(path)] ?? 'application/octet-stream', content);
}
