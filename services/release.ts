import type { Release, releaseApi } from '@editor/services/release';
import type { Handlers } from './handlers';

interface ReleaseState {
  releases: Release[];
}

export const seedReleases = (): ReleaseState => ({
  releases: ['5.6.0', '5.5.2', '5.5.1', '5.5.0', '5.4.0'].map((name) => ({
    name,
    description: `What changed in ${name}.`,
  })),
});

export const releaseHandlers: Handlers<typeof releaseApi> = {
  'GET /release': { public: ({ query, state }) => state.releases.slice(0, Number(query.last)) },
};
