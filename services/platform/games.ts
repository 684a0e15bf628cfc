import { randomUUID } from 'node:crypto';
import { refuse } from '../handlers';
import { answerRpc } from './chain';
import { makeEconomy } from './economy';
import { getChainConfig, listNetworks } from './networks';
import type { PlatformCall, PlatformRoutes } from './startPlatform';
import type { GameRecord } from './state';

export const getGame = ({ path, state }: PlatformCall): GameRecord =>
  state.games.get(path['id']!) ?? refuse(404, 'not_found');

/** Refuses everybody but the wallet that put the game on the platform. */
export function getOwnGame(call: PlatformCall): GameRecord {
  const wallet = call.getWallet();
  const game = getGame(call);
  return game.creator === wallet ? game : refuse(403, 'not_your_game');
}

/** Prices in a token end with its link to the game. */
export function unlinkToken(game: GameRecord): void {
  const address = game.token?.address;
  game.token = null;
  game.economy.values = game.economy.values.map((value) =>
    address && value.token === address ? { currency: value.currency, claimable: false } : value,
  );
}

const describe = ({ id, name, creator }: GameRecord) => ({ id, name, creator });

export const gameRoutes: PlatformRoutes = {
  'GET /v1/networks': ({ siteUrl }) => ({ networks: listNetworks(siteUrl) }),
  'POST /rpc/{network}'({ path, body, state }) {
    const chain = state.chains[path['network'] as keyof typeof state.chains] ?? refuse(404, 'not_found');
    return answerRpc(chain, body);
  },

  'POST /v1/games'({ getWallet, body, state }) {
    const creator = getWallet();
    const projectUuid = String(body['projectUuid']);
    const known = [...state.games.values()].find((game) => game.projectUuid === projectUuid);
    if (known && known.creator !== creator) refuse(403, 'not_your_game');
    const game: GameRecord = known ?? {
      id: randomUUID(),
      name: String(body['name']),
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
  'GET /v1/games/{id}': (call) => describe(getGame(call)),
  'GET /v1/games/{id}/chain-config': (call) => getChainConfig(getGame(call), call.state, call.siteUrl),
  'PUT /v1/games/{id}/chain'(call) {
    const game = getOwnGame(call);
    const { network, mainnetWritesEnabled } = call.body;
    if (typeof mainnetWritesEnabled === 'boolean') game.mainnetWritesEnabled = mainnetWritesEnabled;
    if (network === undefined || network === game.network) return;
    game.network = listNetworks('').find(({ key }) => key === network)?.key ?? refuse(400, 'not_found');
    // A token lives on one network. What players have earned in tests must not become money on the mainnet by itself.
    unlinkToken(game);
    game.economy.values = game.economy.values.map(({ currency }) => ({ currency, claimable: false }));
  },
};
