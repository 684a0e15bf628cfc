import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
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
import { Refusal } from './handlers';
import { type HostCallName, hosts } from './hosts/hosts';
import { readToken } from './hosts/identity';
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

/** What a test makes an endpoint do instead of its work. Where the answer is lost, the work is done. */
export type Fault = Refusal | 'no answer' | 'nonsense' | 'connection ends' | 'answer is lost';

type Handle = (call: object) => unknown;
interface Route {
  name: EndpointName;
  method: string;
  pattern: RegExp;
  isPublic: boolean;
  handle: Handle;
}

const routes = Object.entries(services).flatMap(([service, handlers]) =>
  Object.entries(handlers as Record<string, Handle | { public: Handle }>).map(([route, handler]): Route => {
    const [method = '', path = ''] = route.split(' ');
    return {
      name: `${service} ${route}` as EndpointName,
      method,
      pattern: new RegExp(`^/${service}${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`),
      isPublic: typeof handler === 'object',
      handle: typeof handler === 'object' ? handler.public : handler,
    };
  }),
);

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

/** Pages of the editor are on other origins. */
function allowOtherOrigins({ headers }: IncomingMessage, response: ServerResponse): void {
  response.setHeader('Access-Control-Allow-Origin', headers.origin ?? '*');
  response.setHeader('Access-Control-Allow-Credentials', 'true');
  response.setHeader('Access-Control-Allow-Headers', headers['access-control-request-headers'] ?? '*');
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT, PATCH, DELETE');
  response.setHeader('Access-Control-Expose-Headers', 'Link');
  response.setHeader('Access-Control-Max-Age', '600');
}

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

export interface LocalServices {
  /** For `KELVARO_SERVICES_URL`. */
  url: string;
  state: State;
  /** The calls so far, with who made them. */
  calls: { endpoint: EndpointName; userId: string | null }[];
  /**
   * Makes the next calls of an endpoint, or of the sign-in service, fail: one for each fault. Only tests can: no request
   * does.
   */
  failNext(call: EndpointName | HostCallName, ...faults: Fault[]): void;
  /** Asks for every request, also for files and pages, which fault it meets. The request waits for the answer. */
  disturb(chooseFault: (path: string) => Promise<Fault | undefined>): void;
  /** Forgets the faults that are still to come. */
  workAgain(): void;
  close(): Promise<void>;
}

/**
 * Starts the online services on this computer. They forget everything when they end; pass on the port and the state to
 * start them again, as after an outage.
 */
export async function startServices({ port = 0, state = makeState() } = {}): Promise<LocalServices> {
  const faults = new Map<EndpointName | HostCallName, Fault[]>();
  let chooseFault: Parameters<LocalServices['disturb']>[0] | undefined;
  const calls: LocalServices['calls'] = [];
  let siteUrl = '';

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', siteUrl);
    allowOtherOrigins(request, response);
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();
    let isAnswerLost = false;
    const send = (status: number, type: string, content: string | Uint8Array) => {
      if (isAnswerLost) request.socket.destroy();
      else response.writeHead(status, { 'Content-Type': type }).end(content);
    };
    // URLs of this server begin with "{server}" in the catalogue, which several servers may share.
    const sendText = (status: number, type: string, content: string) =>
      send(status, type, content.replaceAll('{server}', siteUrl));
    const sendJson = (status: number, data: unknown) =>
      sendText(status, 'application/json', JSON.stringify(data ?? null));
    const refuseWith = ({ status, code, data }: Refusal) => sendJson(status, { code, data });
    const meet = (fault: Fault | undefined): boolean => {
      if (fault instanceof Refusal) throw fault;
      if (fault === 'nonsense') send(200, 'text/html', '<h1>It works!</h1>');
      if (fault === 'connection ends') request.socket.destroy();
      if (fault !== 'answer is lost') return fault !== undefined;
      isAnswerLost = true;
      return false;
    };
    const fail = (call: EndpointName | HostCallName) => meet(faults.get(call)?.shift());

    const disturbance = await chooseFault?.(url.pathname);
    if (disturbance instanceof Refusal) return refuseWith(disturbance);
    if (meet(disturbance)) return;

    const host = Object.keys(hosts).find((start) => url.pathname.startsWith(start));
    if (host) {
      const sendHtml = (status: number, content: string) =>
        sendText(status, 'text/html; charset=utf-8', `<!doctype html><title>Kelvaro</title>${content}`);
      const hosted = { request, response, url, state, siteUrl, send, sendJson, sendHtml, fail };
      return hosts[host]!({ ...hosted, readBody: () => readBody(request) });
    }

    const route = routes.find(
      ({ method, pattern }) => method === request.method && pattern.test(url.pathname),
    );
    if (!route) return sendJson(404, { code: 'no-such-endpoint' });
    try {
      const body = (await readBody(request)).toString();
      if (fail(route.name)) return;
      const userId = identifyCaller(request, url, state, route.isPublic);
      calls.push({ endpoint: route.name, userId });
      if (userId && !state.accounts.has(userId) && route.name !== 'user POST /user')
        throw new Refusal(404, 'no-such-user');
      const path = Object.entries(route.pattern.exec(url.pathname)?.groups ?? {});
      const result = await route.handle({
        path: Object.fromEntries(path.map(([name, value]) => [name, decodeURIComponent(value)])),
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
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refuseWith(error);
    }
  }

  const server = createServer((request, response) => {
    answer(request, response).catch((error) => {
      console.error(`${request.method} ${request.url?.split('?')[0]} failed:`, error);
      if (!response.headersSent) response.writeHead(500).end('{}');
    });
  });
  const endSockets = serveSockets(server, state);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  siteUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  return {
    url: siteUrl,
    state,
    calls,
    failNext: (call, ...added) => void faults.set(call, [...(faults.get(call) ?? []), ...added]),
    disturb(choose) {
      chooseFault = choose;
    },
    workAgain() {
      faults.clear();
      chooseFault = undefined;
    },
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        endSockets();
        server.closeAllConnections();
      }),
  };
}
