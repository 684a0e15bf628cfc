import { type Game, gameApi } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';

/** Makes a web build the public one of its game. Null takes the game off the games website. */
export const publishBuild = (session: Session, gameId: string, buildId: string | null): Promise<Game> =>
  gameApi('PATCH /game/:id', { path: { id: gameId }, body: { publicWebBuildId: buildId }, session });
