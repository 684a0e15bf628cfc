import { randomUUID } from 'node:crypto';
import { refuse } from '../handlers';
import type { PlatformRoutes } from './startPlatform';

export const gameRoutes: PlatformRoutes = {
  'POST /v1/games'({ getWallet, body, state }) {
    const creator = getWallet();
    const projectUuid = String(body['projectUuid']);
    const known = [...state.games.values()].find((game) => game.projectUuid === projectUuid);
    if (known && known.creator !== creator) refuse(403, 'not_your_game');
    const game = known ?? { id: randomUUID(), name: String(body['name']), creator, projectUuid };
    state.games.set(game.id, game);
    return { ...game, alreadyRegistered: known !== undefined };
  },
  'GET /v1/games/{id}': ({ path, state }) => state.games.get(path['id']!) ?? refuse(404, 'not_found'),
};
