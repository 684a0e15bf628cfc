import type { IncomingMessage, ServerResponse } from 'node:http';
import { analyticsHandlers } from './api/analytics';
import { assetHandlers } from './api/asset';
import { buildHandlers } from './api/build';
import { gameHandlers } from './api/game';
import { generationHandlers } from './api/generation';
import { playHandlers } from './api/play';
import { projectHandlers } from './api/project';
import { releaseHandlers } from './api/release';
import { shopHandlers } from './api/shop';
import { usageHandlers } from './api/usage';
import { userHandlers } from './api/user';
import { Refusal, refuse } from './handlers';
import { type HostCallName, hosts } from './hosts/hosts';
import { readToken } from './hosts/identity';
import { type Exchange, type LocalServer, makeRouter, startServer } from './server';
import { serveSockets } from './sockets';
import { makeState, type State } from './state';

/** The web APIs. A new service gets its row here, and its state in `state.ts`. */
const services = {
  analytics: analyticsHandlers,
  asset: assetHandlers,
  build: buildHandlers,
  game: gameHandlers,
  generation: generationHandlers,
  play: playHandlers,
  project: projectHandlers,
  release: releaseHandlers,
  shop: shopHandlers,
  usage: usageHandlers,
  user: userHandlers,
};

type Services = typeof services;
/** As in "user GET /user/:id". */
export type EndpointName = {
  [Service in keyof Services & string]: `${Service} ${keyof Services[Service] & string}`;
}[keyof Services & string];

type Handle = (call: object) => unknown;

const findRoute = makeRouter(
  Object.fromEntries(
    Object.entries(services).flatMap(([service, handlers]) =>
      Object.entries(handlers).map(([route, handler]) => [`${service} ${route}`, handler]),
    ),
  ) as Record<EndpointName, Handle | { public: Handle }>,
);

/** Only a partitioned cookie reaches another site than the one that the browser shows. */
const makeCookie = (name: string, value: string | null, path: string): string =>
  `${name}=${value ?? '; Max-Age=0'}; Path=${path}; HttpOnly; Secure; SameSite=None; Partitioned`;

/** Returns who calls; refuses old tokens, and those who act in the name of somebody else. */
function identifyCaller(
  { headers }: IncomingMessage,
  url: URL,
  state: State,
  isPublic: boolean,
): string | null {
  const { authorization } = headers;
  if (!authorization && isPublic) return null;
  const identity = readToken(authorization?.replace(/^Bearer /, '') ?? '', state);
  if (!identity) throw new Refusal(401, 'auth/invalid-token');
  if (url.searchParams.get('userId') !== identity.id) throw new Refusal(403, 'auth/wrong-user');
  return identity.id;
}

/** With `perPage`, a list comes in pages: the header `Link` says where the next one is. */
function cutPage(answer: unknown, url: URL, siteUrl: string, response: ServerResponse): unknown {
  const length = Number(url.searchParams.get('perPage'));
  if (!Array.isArray(answer) || !length) return answer;
  const start = Number(url.searchParams.get('from'));
  if (start + length < answer.length) {
    const next = new URL(url.pathname + url.search, siteUrl);
    next.searchParams.set('from', String(start + length));
    response.setHeader('Link', `<${next}>; rel="next"`);
  }
  return answer.slice(start, start + length);
}

export interface LocalServices extends LocalServer<EndpointName | HostCallName> {
  state: State;
  /** The calls so far, with who made them. */
  calls: { endpoint: EndpointName; userId: string | null }[];
}

/**
 * Starts the online services on this computer. They forget everything when they end; pass on the port and the state to
 * start them again, as after an outage.
 */
export async function startServices({ port = 0, state = makeState() } = {}): Promise<LocalServices> {
  const calls: LocalServices['calls'] = [];

  async function answer(exchange: Exchange<EndpointName | HostCallName>): Promise<void> {
    const { request, response, url, siteUrl, readBody, fail, send } = exchange;
    // URLs of this server begin with "{server}" in the catalogue, which several servers may share.
    const sendText = (status: number, type: string, content: string) =>
      send(status, type, content.replaceAll('{server}', siteUrl));
    const sendJson = (status: number, data: unknown) =>
      sendText(status, 'application/json', JSON.stringify(data ?? null));

    const host = Object.keys(hosts).find((start) => url.pathname.startsWith(start));
    if (host) {
      const sendHtml = (status: number, content: string) =>
        sendText(status, 'text/html; charset=utf-8', `<!doctype html><title>Kelvaro</title>${content}`);
      return hosts[host]!({ ...exchange, state, sendJson, sendHtml });
    }

    const route = findRoute(exchange);
    if (!route) return refuse(404, 'no-such-endpoint');
    const { name, handler, path } = route;
    const body = (await readBody()).toString();
    if (fail(name)) return;
    const userId = identifyCaller(request, url, state, typeof handler === 'object');
    calls.push({ endpoint: name, userId });
    if (userId && !state.accounts.has(userId) && name !== 'user POST /user') refuse(404, 'no-such-user');
    const handle = typeof handler === 'object' ? handler.public : handler;
    const result = await handle({
      path,
      query: Object.fromEntries(url.searchParams),
      body: body ? JSON.parse(body) : undefined,
      userId,
      state,
      siteUrl,
      setCookie: (name: string, value: string | null, path: string) =>
        response.appendHeader('Set-Cookie', makeCookie(name, value, path)),
    });
    if (result instanceof Uint8Array) send(200, 'application/octet-stream', result);
    else sendJson(200, cutPage(result, url, siteUrl, response));
  }

  const server = await startServer({
    port,
    host: '127.0.0.1',
    answer,
    describe: ({ code, data }) => ({ code, data }),
    serveSockets: (server) => serveSockets(server, state),
  });
  return { ...server, state, calls };
}
