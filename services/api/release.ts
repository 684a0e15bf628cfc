/*
 * Seeds a fixed list of releases, one announcement and two promotions, and answers them through
 * public handlers. The pictures of the promotions are drawn here as SVG data URLs, one wide and
 * one for phones, so no image file has to be served.
 */
import type { Announcement, Promotion, Release, releaseApi } from '@editor/services/release';
import type { Handlers } from '../handlers';

interface ReleaseState {
  releases: Release[];
  announcements: Announcement[];
  promotions: Promotion[];
}

/** Text on a colour, as wide as the store's page or as a phone, where arrows cover both ends of the picture. */
function drawPromotion(text: string, color: string, isMobile = false): string {
  const [width, height, fontSize] = isMobile ? [720, 280, 28] : [2196, 200, 72];
  // On phones the text breaks at its colon: "Airfield Drift: a race that is ready to play" gives
  // two lines, and the colon itself is dropped.
  const lines = isMobile ? text.split(': ') : [text];
  const drawnLines = lines.map((line, index) => {
    // Centres the block of lines around the middle. Two lines on a phone get 140 - 21 = 119 and
    // 140 + 21 = 161; a single line stays at half the height.
    const y = height / 2 + (index - (lines.length - 1) / 2) * fontSize * 1.5;
    return `<text x="${width / 2}" y="${y}" dominant-baseline="central" text-anchor="middle" font-family="sans-serif" font-weight="700" font-size="${fontSize}" fill="white">${line}</text>`;
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}"><rect width="${width}" height="${height}" fill="${color}"/>${drawnLines.join('')}</svg>`;
  // The encoding is needed because a colour such as #4338ca has a hash sign, which would otherwise
  // end the data of the URL.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}

/**
 * The target is spread last, so its type replaces the empty one.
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
 * Releases are seeded newest first, so a query with last=2 answers 5.6.0 and 5.5.2.
 */
export const releaseHandlers: Handlers<typeof releaseApi> = {
  'GET /release': { public: ({ query, state }) => state.releases.slice(0, Number(query.last)) },
  'GET /promotion': { public: ({ state }) => state.promotions },
  'GET /announcement': { public: ({ state }) => state.announcements },
};
