/*
 * Registers games, finds them for the handlers and switches the network a game runs on. A route
 * with a game id goes through getGame, or through getOwnGame when it changes settings, and both
 * refuse the call instead of returning nothing. The records live in state.games and are changed in
 * place, so there is no separate step to save them.
 */
import { randomUUID } from 'node:crypto';
import type { gameEndpoints } from '@editor/platform/endpoints';
import type { Check } from '@editor/services/answers';
import { refuse } from '../handlers';
import { answerRpc } from './chain';
import { makeEconomy } from './economy';
import type { GameCall, PlatformHandlers } from './handlers';
import { getChainConfig, listNetworks } from './networks';
import type { GameRecord } from './state';

export const getGame = ({ path, state }: GameCall): GameRecord =>
  state.games.get(path.gameId) ?? refuse(404, 'not_found');

/** Refuses everybody but the wallet that put the game on the platform. */
export function getOwnGame(call: GameCall): GameRecord {
  // Asked for first, so a call without a signed-in wallet is refused before the game is looked up.
  const wallet = call.getWallet();
  const game = getGame(call);
  return game.creator === wallet ? game : refuse(403, 'not_your_game');
}

/** Prices in a token end with its link to the game. */
export function unlinkToken(game: GameRecord): void {
  // Read before the token is cleared, because the values below are compared with it. Without a
  // token it is undefined, and the values stay as they are.
  const address = game.token?.address;
  game.token = null;
  // A linked value is rebuilt from its name alone, so its rate and its limit for withdrawals go
  // together with the token. Values in other tokens keep theirs.
  game.economy.values = game.economy.values.map((value) =>
    address && value.token === address ? { currency: value.currency, claimable: false } : value,
  );
}

const describe = ({ id, name, creator }: GameRecord) => ({ id, name, creator });

/** What wallets and games ask the network, through the platform. */
export const networkHandlers: PlatformHandlers<{
  'POST /rpc/:network': { body: Record<string, unknown>; answer: Check<unknown> };
}> = {
  'POST /rpc/:network'({ path, body, state }) {
    const chain = state.chains[path.network as keyof typeof state.chains] ?? refuse(404, 'not_found');
    return answerRpc(chain, body);
  },
};

export const gameHandlers: PlatformHandlers<typeof gameEndpoints> = {
  'GET /v1/networks': ({ siteUrl }) => ({ networks: listNetworks(siteUrl) }),

  'POST /v1/games'({ getWallet, body, state }) {
    const creator = getWallet();
    const { name, projectUuid } = body;
    const known = [...state.games.values()].find((game) => game.projectUuid === projectUuid);
    if (known && known.creator !== creator) refuse(403, 'not_your_game');
    // Registering the same project again returns the known record with its first name; the name in
    // the body counts for new games.
    const game: GameRecord = known ?? {
      id: randomUUID(),
      name,
      creator,
      projectUuid,
      network: 'solana-devnet',
      mainnetWritesEnabled: false,
      token: null,
      economy: makeEconomy(),
    };
    state.games.set(game.id, game);
    return { ...describe(game), alreadyRegistered: known !== undefined };
  },
  'GET /v1/games/:gameId': (call) => describe(getGame(call)),
  'GET /v1/games/:gameId/chain-config': (call) => getChainConfig(getGame(call), call.state, call.siteUrl),
  'PUT /v1/games/:gameId/chain'(call) {
    const game = getOwnGame(call);
    // A body with this switch changes nothing else: a network sent along with it is ignored.
    if ('mainnetWritesEnabled' in call.body) {
      game.mainnetWritesEnabled = call.body.mainnetWritesEnabled;
      return;
    }
    const { network } = call.body;
    if (network === game.network) return;
    // An unknown key is refused before the assignment happens, so the game then keeps its network
    // and its token.
    game.network = listNetworks('').find(({ key }) => key === network)?.key ?? refuse(400, 'not_found');
    // A token lives on one network. What players have earned in tests must not become money on the mainnet by itself.
    unlinkToken(game);
    // unlinkToken leaves values in other tokens alone; this line cuts those links, too. The points
    // of the players are kept elsewhere and stay.
    game.economy.values = game.economy.values.map(({ currency }) => ({ currency, claimable: false }));
  },
};
