/*
 * Joins the handlers of all areas into one table of routes and runs them behind a local server,
 * over one state that they share. Pages are offered to the publications, the web editor and the
 * launchpad in turn. For an API call, the route is found, the body read, and a call object built
 * that carries the path, query, body, session and state; what the handler returns is sent as JSON.
 * Error codes become sentences for users through one table at the end, so a new code needs an
 * entry there to get its own text.
 */
import { refuse } from '../handlers';
import { type LocalServer, makeRouter, startServer } from '../server';
import { signInHandlers } from './authentication';
import { creatorEconomyHandlers } from './creatorEconomy';
import { gameHandlers, networkHandlers } from './games';
import type { PlatformCall } from './handlers';
import { playerHandlers } from './player';
import { poolHandlers } from './pools';
import { publicationHandlers, servePublication } from './publications';
import { makePlatformState, type PlatformState } from './state';
import { serveLaunchpad, tokenHandlers } from './tokens';
import { serveWebEditor } from './webEditor';

/**
 * Keys are the method and path of a route. If two of these objects had the same key, the later one
 * would silently win.
 */
const handlers = {
  ...signInHandlers,
  ...networkHandlers,
  ...gameHandlers,
  ...tokenHandlers,
  ...publicationHandlers,
  ...creatorEconomyHandlers,
  ...poolHandlers,
  ...playerHandlers,
};
type Route = keyof typeof handlers;
/**
 * Each handler expects its own type of call, so the common type takes never, and the call is cast
 * when it is passed on.
 */
const findRoute = makeRouter<Route, (call: never) => unknown>(handlers);

export interface LocalPlatform extends LocalServer<Route> {
  state: PlatformState;
}

/** Starts the games platform on this computer. It forgets everything when it ends; pass on the state to start it again. */
export async function startPlatform({ port = 0, state = makePlatformState() } = {}): Promise<LocalPlatform> {
  const server = await startServer<Route>({
    port,
    host: 'localhost',
    // Each function returns whether it has answered, and the first true ends the chain. The order
    // matters: requests to the hosts of games must be caught before the editor sees them.
    servePage: (request, response, siteUrl) =>
      servePublication(request, response, state) ||
      serveWebEditor(request, response, siteUrl) ||
      serveLaunchpad(request, response),
    async answer({ request, url, siteUrl, readBody, fail, sendJson }) {
      const route = findRoute({ request, url });
      // The body is awaited before the route is checked, so even an unknown route is refused only
      // after that.
      const content = await readBody();
      if (!route) return refuse(404, 'not_found');
      // When this returns true, the handler doesn't run and nothing is sent from here, so the
      // state stays as it was.
      if (fail(route.name)) return;
      const token = request.headers.authorization?.replace(/^Bearer /, '') ?? '';
      // Only the start is compared, so a charset may follow. Anything else stays raw bytes, which
      // the chunks of a publication rely on.
      const isJson = request.headers['content-type']?.startsWith('application/json');
      const call: PlatformCall & Record<'path' | 'query' | 'body', unknown> = {
        path: route.path,
        query: Object.fromEntries(url.searchParams),
        body: isJson ? JSON.parse(content.toString()) : content,
        // Looked up only when a handler asks, so routes that never call it also work without a
        // session. A missing header gives an empty token, which is looked up like any other.
        getWallet: () => state.sessions.get(token) ?? refuse(401, 'signed_out'),
        origin: request.headers.origin ?? '',
        token,
        state,
        siteUrl,
      };
      // Handlers without a result, such as the one that stores a chunk, are answered with 200 as
      // well. A refusal inside the handler skips this line.
      sendJson(200, await route.handler(call as never));
    },
    // An error without a code becomes "unavailable". That code has no entry in the table, so users
    // read the general sentence.
    describe: ({ code = 'unavailable' }) => ({
      error: { code, message: texts[code] ?? 'The platform refused this.' },
    }),
  });
  // The state is returned so that a caller can inspect or change it, or pass it to a later start
  // and keep its sessions and games.
  return { ...server, state };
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
