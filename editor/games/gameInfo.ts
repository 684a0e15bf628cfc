/** What screens show of games. */
import type { Game } from '@editor/services/game';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { getServiceUrl } from '@foundation/services/serviceUrls';

const getPageUrl = (...path: string[]): string =>
  [getServiceUrl('gamesWebsite'), ...path.map(encodeURIComponent)].join('/');

/** The game's page on the games website. */
export const getGameUrl = ({ id, cachedCurrentSlug: slug }: Game): string =>
  slug ? getPageUrl(slug.username.toLowerCase(), slug.gameSlug.toLowerCase()) : getPageUrl('games', id);

/** Without a thumbnail of its own, the game is shown as it last looked. */
export const getGameThumbnailUrl = ({
  thumbnailUrl,
  screenshotUrls,
}: Pick<Game, 'thumbnailUrl' | 'screenshotUrls'>): string | null =>
  thumbnailUrl || (screenshotUrls?.at(-1) ?? null);

const categoryLabels: Record<string, MessageDescriptor> = {
  action: msg('Action'),
  adventure: msg('Adventure'),
  shooter: msg('Shooter'),
  platformer: msg('Platformer'),
  rpg: msg('RPG'),
  horror: msg('Horror'),
  strategy: msg('Strategy'),
  puzzle: msg('Puzzle'),
  racing: msg('Racing'),
  simulation: msg('Simulation'),
  sport: msg('Sport'),
  'story-rich': msg('Story-Rich'),
  survival: msg('Survival'),
  building: msg('Building'),
  multiplayer: msg('Multiplayer'),
  leaderboard: msg('Leaderboard'),
  educational: msg('Educational'),
};

/** The games website may have categories that this version doesn't know. */
export const getGameCategoryLabel = (id: string): string =>
  Object.hasOwn(categoryLabels, id)
    ? i18n._(categoryLabels[id]!)
    : `${id.slice(0, 1).toUpperCase()}${id.slice(1)}`;
