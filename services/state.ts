import { seedAnalytics } from './api/analytics';
import { seedAssets } from './api/asset';
import { seedBuilds } from './api/build';
import { seedFeedback } from './api/feedback';
import { seedGames } from './api/game';
import { seedGeneration } from './api/generation';
import { seedLeaderboards } from './api/leaderboards';
import { seedLearning } from './api/learning';
import { seedLobbies } from './api/lobbies';
import { seedPlayers } from './api/play';
import { seedProjects } from './api/project';
import { seedReleases } from './api/release';
import { seedShop } from './api/shop';
import { seedTeams } from './api/teams';
import { seedUsage } from './api/usage';
import { seedAccounts } from './api/user';
import { seedAuthorization } from './hosts/authorization';
import { seedEmbeddedPages } from './hosts/embeddedPages';
import { seedIdentities } from './hosts/identity';
import { seedPreviewPages } from './hosts/previewPages';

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
