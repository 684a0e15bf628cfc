/** What the local servers have in common: how requests find their handler, and the faults that tests ask for. */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Refusal } from './handlers';

/**
 * What a test makes a call do instead of its work. In the last two, the work is done, but the connection ends before the
 * answer has come, or a gateway on the way has given up.
 */
export type Fault =
  Refusal | 'no answer' | 'nonsense' | 'connection ends' | 'answer is lost' | 'gateway gives up';

/** A request, and the ways to answer it. */
export interface Exchange<CallName> {
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
  /** Where this server is. */
  siteUrl: string;
  readBody(): Promise<Buffer>;
  /** Makes the call fail if a test wants that. Returns whether it did. */
  fail(call: CallName): boolean;
  send(status: number, type: string, content: string | Uint8Array): void;
  sendJson(status: number, data: unknown): void;
}

export interface LocalServer<CallName> {
  url: string;
  /** Makes the next calls fail: one for each fault. Only tests can: no request does. */
  failNext(call: CallName, ...faults: Fault[]): void;
  /** Asks for every request, also for files and pages, which fault it meets. The request waits for the answer. */
  disturb(chooseFault: (path: string) => Promise<Fault | undefined>): void;
  /** Forgets the faults that are still to come. */
  workAgain(): void;
  close(): Promise<void>;
}

interface Site<CallName> {
  port: number;
  /** As browsers see it: "localhost" also has hosts below it. */
  host: string;
  /** Pages that are no part of the service. Returns whether this was one. */
  servePage?(request: IncomingMessage, response: ServerResponse, siteUrl: string): boolean;
  answer(exchange: Exchange<CallName>): Promise<void>;
  /** What clients get of a refusal. */
  describe(refusal: Refusal): object;
  /** Returns the function that ends all connections. */
  serveSockets?(server: Server): () => void;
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

async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  for await (const chunk of request) chunks.push(chunk as Buffer);
  return Buffer.concat(chunks);
}

export async function startServer<CallName>(site: Site<CallName>): Promise<LocalServer<CallName>> {
  const faults = new Map<CallName, Fault[]>();
  let chooseFault: Parameters<LocalServer<CallName>['disturb']>[0] | undefined;
  let siteUrl = '';

  async function respond(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (site.servePage?.(request, response, siteUrl)) return;
    allowOtherOrigins(request, response);
    if (request.method === 'OPTIONS') return void response.writeHead(204).end();

    const url = new URL(request.url ?? '/', siteUrl);
    let lost: Fault | undefined;
    const send = (status: number, type: string, content: string | Uint8Array) => {
      if (lost === 'answer is lost') request.socket.destroy();
      else if (lost) response.writeHead(504).end();
      else response.writeHead(status, { 'Content-Type': type }).end(content);
    };
    const sendJson = (status: number, data: unknown) =>
      send(status, 'application/json', JSON.stringify(data ?? null));
    const meet = (fault: Fault | undefined): boolean => {
      if (fault instanceof Refusal) throw fault;
      if (fault === 'nonsense') send(200, 'text/html', '<h1>It works!</h1>');
      if (fault === 'connection ends') request.socket.destroy();
      if (fault !== 'answer is lost' && fault !== 'gateway gives up') return fault !== undefined;
      lost = fault;
      return false;
    };
    try {
      if (meet(await chooseFault?.(url.pathname))) return;
      await site.answer({
        request,
        response,
        url,
        siteUrl,
        readBody: () => readBody(request),
        fail: (call) => meet(faults.get(call)?.shift()),
        send,
        sendJson,
      });
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      sendJson(error.status, site.describe(error));
    }
  }

  const server = createServer((request, response) => {
    respond(request, response).catch((error) => {
      console.error(`${request.method} ${request.url?.split('?')[0]} failed:`, error);
      if (!response.headersSent) response.writeHead(500).end('{}');
    });
  });
  const endSockets = site.serveSockets?.(server);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(site.port, '127.0.0.1', resolve);
  });
  siteUrl = `http://${site.host}:${(server.address() as AddressInfo).port}`;

  return {
    url: siteUrl,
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
        endSockets?.();
        server.closeAllConnections();
      }),
  };
}

/**
 * Finds the handler of a request in a table with rows such as "GET /user/:id", or "user GET /:id" for what is below "/user".
 * The first row that fits counts.
 */
export function makeRouter<Name extends string, Handler>(handlers: Record<Name, Handler>) {
  const routes = Object.entries<Handler>(handlers).map(([name, handler]) => {
    const [, service, method, path = ''] = /^(?:(\w+) )?(\w+) (.+)$/.exec(name)!;
    const start = service ? `/${service}` : '';
    const pattern = new RegExp(`^${start}${path.replace(/:(\w+)/g, '(?<$1>[^/]+)')}$`);
    return { name: name as Name, method, pattern, handler };
  });
  return ({ request, url }: Pick<Exchange<unknown>, 'request' | 'url'>) => {
    const route = routes.find(
      ({ method, pattern }) => method === request.method && pattern.test(url.pathname),
    );
    const path = Object.entries(route?.pattern.exec(url.pathname)?.groups ?? {}).map(([name, value]) => [
      name,
      decodeURIComponent(value),
    ]);
    return route && { ...route, path: Object.fromEntries(path) as Record<string, string> };
  };
}
