import { seedIdentities } from './identity';
import { seedReleases } from './release';
import { seedUsage } from './usage';
import { seedAccounts } from './user';

/**
 * All that the local services remember, until they end. Each service's file says what it adds, and with what it starts.
 * Handlers change it, and every answer follows from it: there are no canned ones.
 */
export const makeState = () => ({
  ...seedIdentities(),
  ...seedReleases(),
  ...seedUsage(),
  ...seedAccounts(),
});
export type State = ReturnType<typeof makeState>;
