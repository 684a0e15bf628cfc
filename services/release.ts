/*
 * Holds releases, announcements and promotions in memory and answers public requests for them. The
 * pictures of promotions are drawn as SVG when the state is made and travel inside the answer as
 * data URLs, so they need no image files.
 */
import type { Announcement, Promotion, Release, releaseApi } from '@editor/services/release';
import type { Handlers } from './handlers';

interface ReleaseState {
  releases: Release[];
  announcements: Announcement[];
  promotions: Promotion[];
}

/** A line of text on a colour, as wide as the store's page or as a phone. */
function drawPromotion(text: string, color: string, isMobile = false): string {
  const [width, height] = isMobile ? [720, 280] : [2196, 200];
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect width="${width}" height="${height}" fill="${color}"/><text x="${width / 2}" y="${height / 2}" dominant-baseline="central" text-anchor="middle" font-family="sans-serif" font-weight="700" font-size="${isMobile ? 28 : 72}" fill="white">${text}</text></svg>`;
  // The colour brings a `#` into the SVG. Unencoded, it would begin the fragment of the URL and
  // cut the picture off there.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/**
 * `target` is spread last, so its `type` replaces the empty one.
 */
const promote = (id: string, text: string, color: string, target: Partial<Promotion>): Promotion => ({
  id,
  type: '',
  imageUrl: drawPromotion(text, color),
  mobileImageUrl: drawPromotion(text, color, true),
  ...target,
});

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
  promotions: [
    promote('meteor-watch', 'Meteor Watch: all that explodes between the stars', '#4338ca', {
      type: 'asset-pack',
      productId: '5f1e4a52-6f0d-4b53-9a86-0d2c7a1e9b01',
    }),
    promote('airfield-drift', 'Airfield Drift: a race that is ready to play', '#be185d', {
      type: 'game-template',
      productId: '0b8d3a6e-51c2-4f0e-8a77-6c1f2b9d4e02',
    }),
  ],
});

/**
 * `last` counts from the front because the seeded releases are newest first: `last=2` gives 5.6.0
 * and 5.5.2. Without it, `Number(undefined)` is NaN, and `slice` returns an empty list.
 */
export const releaseHandlers: Handlers<typeof releaseApi> = {
  'GET /release': { public: ({ query, state }) => state.releases.slice(0, Number(query.last)) },
  'GET /promotion': { public: ({ state }) => state.promotions },
  'GET /announcement': { public: ({ state }) => state.announcements },
};
