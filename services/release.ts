import type { Announcement, Release, releaseApi } from '@editor/services/release';
import type { Handlers } from './handlers';

interface ReleaseState {
  releases: Release[];
  announcements: Announcement[];
}

export const seedReleases = (): ReleaseState => ({
  releases: ['5.6.0', '5.5.2', '5.5.1', '5.5.0', '5.4.0'].map((name) => ({
    name,
    description: `What changed in ${name}.`,
  })),
  announcements: [
    {
      id: 'game-jam',
      type: 'info',
      level: 'normal',
      titleByLocale: { en: 'A game jam' },
      markdownMessageByLocale: { en: 'Make a game in a **weekend**, and show it to everybody.' },
    },
  ],
});

export const releaseHandlers: Handlers<typeof releaseApi> = {
  'GET /release': { public: ({ query, state }) => state.releases.slice(0, Number(query.last)) },
  'GET /announcement': { public: ({ state }) => state.announcements },
};
