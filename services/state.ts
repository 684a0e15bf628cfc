import { seedAnalytics } from './analytics';
import { seedAssets } from './asset';
import { seedAuthorization } from './authorization';
import { seedBuilds } from './build';
import { seedEmbeddedPages } from './embeddedPages';
import { seedFeedback } from './feedback';
import { seedGames } from './game';
import { seedGeneration } from './generation';
import { seedIdentities } from './identity';
import { seedLeaderboards } from './leaderboards';
import { seedLearning } from './learning';
import { seedLobbies } from './lobbies';
import { seedPlayers } from './play';
import { seedPreviewPages } from './previewPages';
import { seedProjects } from './project';
import { seedReleases } from './release';
import { seedShop } from './shop';
import { seedTeams } from './teams';
import { seedUsage } from './usage';
import { seedAccounts } from './user';

/**
 * All that the local services remember, until they end. Each service's file says what it adds, and with what it starts.
 * Handlers change it, and every answer follows from it: there are no canned ones.
 */
export const makeState = () => ({
  ...seedIdentities(),
  ...seedAuthorization(),
  ...seedAccounts(),
  ...seedTeams(),
  ...seedUsage(),
  ...seedBuilds(),
  ...seedShop(),
  ...seedAssets(),
  ...seedLearning(),
  ...seedProjects(),
  ...seedReleases(),
  ...seedGames(),
  ...seedAnalytics(),
  ...seedFeedback(),
  ...seedGeneration(),
  ...seedPlayers(),
  ...seedLeaderboards(),
  ...seedEmbeddedPages(),
  ...seedLobbies(),
  ...seedPreviewPages(),
});
export type State = ReturnType<typeof makeState>;
