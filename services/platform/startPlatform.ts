import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Refusal, refuse } from '../handlers';
import { authenticationRoutes } from './authentication';
import { creatorEconomyRoutes } from './creatorEconomy';
import { gameRoutes } from './games';
import { playerRoutes } from './player';
import { poolRoutes } from './pools';
import { publicationRoutes, servePublication } from './publications';
import { makePlatformState, type PlatformState } from './state';
import { tokenRoutes } from './tokens';
import { serveWebEditor } from './webEditor';

export interface PlatformCall {
  /** What is in the braces of the route's path. */
  path: Record<string, string>;
  query: URLSearchParams;
  body: Record<string, unknown>;
  /** The body of a request that isn't JSON. */
  bytes: Buffer;
  /** The wallet that is signed in. Refuses the call when there is none. */
  getWallet(): string;
  /** Where the calling page is from, as the browser says. */
  origin: string;
  token: string;
  state: PlatformState;
  siteUrl: string;
}
/** By method and path, as in "GET /v1/games/{id}". */
export type PlatformRoutes = Record<string, (call: PlatformCall) => unknown>;

const routes = Object.entries({
  ...authenticationRoutes,
  ...gameRoutes,
  ...tokenRoutes,
  ...publicationRoutes,
  ...creatorEconomyRoutes,
  ...poolRoutes,
  ...playerRoutes,
}).map(([name, handle]) => {
  const [method = '', path = ''] = name.split(' ');
  return { name, method, handle, pattern: new RegExp(`^${path.replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`) };
});

export interface LocalPlatform {
  /** For `KELVARO_PLATFORM_URL`. */
  url: string;
  state: PlatformState;
  /** The routes that were called. */
  calls: string[];
  /** Makes the next calls of a route fail with these statuses. */
  failNext(route: string, ...statuses: number[]): void;
  /** The next call of a route does its work, but the answer gets lost. */
  loseNextAnswer(route: string): void;
  /** Asks for every request which fault it meets: a status, or one of these. The request waits for the answer. */
  disturb(
    chooseFault: ((path: string) => Promise<number | 'nonsense' | 'connection ends' | undefined>) | undefined,
  ): void;
  close(): Promise<void>;
}

/** Starts the games platform on this computer. It forgets everything when it ends; pass on the state to start it again. */
export async function startPlatform({ port = 0, state = makePlatformState() } = {}): Promise<LocalPlatform> {
  const failures = new Map<string, number[]>();
  const lostAnswers = new Set<string>();
  let chooseFault: Parameters<LocalPlatform['disturb']>[0];
  const calls: string[] = [];
  let siteUrl = '';

  async function answer(request: IncomingMessage): Promise<unknown> {
    const url = new URL(request.url ?? '/', siteUrl);
    const route = routes.find(
      ({ method, pattern }) => method === request.method && pattern.test(url.pathname),
    );
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk as Buffer);
    if (!route) refuse(404, 'not_found');
    calls.push(route.name);
    const failure = failures.get(route.name)?.shift();
    if (failure) refuse(failure, 'unavailable');
    const token = request.headers.authorization?.replace(/^Bearer /, '') ?? '';
    const bytes = Buffer.concat(chunks);
    const isJson = request.headers['content-type']?.startsWith('application/json');
    const result = await route.handle({
      path: { ...route.pattern.exec(url.pathname)!.groups },
      query: url.searchParams,
      body: isJson ? JSON.parse(bytes.toString()) : {},
      bytes,
      getWallet: () => state.sessions.get(token) ?? refuse(401, 'signed_out'),
      origin: request.headers.origin ?? '',
      token,
      state,
      siteUrl,
    });
    if (lostAnswers.delete(route.name)) refuse(504, 'unavailable');
    return result;
  }

  const server = createServer((request, response: ServerResponse) => {
    if (servePublication(request, response, state) || serveWebEditor(request, response, siteUrl)) return;
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Allow-Headers', 'authorization, content-type');
    response.setHeader('Access-Control-Allow-Methods', 'GET, POST, PUT, DELETE');
    const send = (status: number, data: unknown) =>
      response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(data ?? null));
    if (request.method === 'OPTIONS') return void send(204, null);
    const respond = async () => {
      const fault = await chooseFault?.(request.url ?? '');
      if (fault === 'connection ends') request.socket.destroy();
      else if (fault === 'nonsense')
        response.setHeader('Content-Type', 'text/html').end('<h1>It works!</h1>');
      else if (fault) refuse(fault, 'unavailable');
      else send(200, await answer(request));
    };
    respond().catch((error) => {
      if (!(error instanceof Refusal)) console.error(`${request.method} ${request.url} failed:`, error);
      const { status, code } = error instanceof Refusal ? error : { status: 500, code: 'error' };
      send(status, { error: { code, message: texts[code ?? ''] ?? 'The platform refused this.' } });
    });
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, '127.0.0.1', resolve);
  });
  siteUrl = `http://localhost:${(server.address() as AddressInfo).port}`;
  return {
    url: siteUrl,
    state,
    calls,
    failNext: (route, ...statuses) => void failures.set(route, [...(failures.get(route) ?? []), ...statuses]),
    loseNextAnswer: (route) => void lostAnswers.add(route),
    disturb(choose) {
      chooseFault = choose;
    },
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

/** What users read. */
const texts: Record<string, string> = {
  signed_out: 'Sign in first.',
  bad_signature: 'The signature is not valid.',
  expired: 'This request has expired.',
  nickname_taken: 'This nickname is taken.',
  not_your_game: 'Another wallet has put this game on the platform.',
  not_for_games: 'A game cannot sign in to the editor.',
  bad_request: 'The request is not valid.',
  bad_amount: 'The amount is not valid.',
  no_event: 'The economy of the game has no reward for this event.',
  no_value: 'The game has no such value.',
  no_daily: 'The game has no daily reward.',
  daily_taken: 'You have taken the reward of today. Come back tomorrow.',
  too_little: 'You do not have enough of this.',
  too_much: 'This is more than one withdrawal pays.',
  not_withdrawable: 'This value cannot be withdrawn.',
  no_pool: 'The game has no reward pool.',
  pool_closed: 'The reward pool does not pay this now.',
  pool_empty: 'The reward pool does not hold enough now.',
  no_item: 'The shop has no such item.',
  other_token: 'The item is not sold for this token.',
  too_expensive: 'The price is higher than the game allows.',
  no_board: 'The game has no such leaderboard.',
  other_period: 'A leaderboard keeps its period. Add another one.',
  impossible_score: 'The score is higher than is possible in this game.',
  no_market: 'The token of the game is not traded now.',
  price_moved: 'The price has changed. Try again.',
  paused: 'Transactions are switched off for this game.',
  not_published: 'This game is not published yet.',
  too_large: 'Reduce assets to fit a 32 MiB web archive.',
  incomplete: 'Parts of the game are missing. Publish it again.',
  no_game: 'The archive has no game.',
  not_found: 'The platform does not know this.',
  no_such_token: 'No token has this address on the network of the game.',
  bad_image: 'The coin needs a picture.',
  bad_name: 'The name is not valid.',
  needs_limit: 'A reward of a value that players can withdraw needs a limit per player.',
  has_pool: 'The game has a reward pool already.',
  no_token: 'The game has no token.',
  nobody: 'Nobody would get it.',
  too_many: 'One airdrop reaches at most 1000 players.',
  list_changed: 'Other players would get it now. Look at who gets it again.',
};
