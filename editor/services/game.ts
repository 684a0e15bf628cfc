import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { list, nothing, record } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

export type SavedStatus = 'draft' | 'saved';

/** A game of the user, as the games website knows it. */
export interface Game {
  /** The project's UUID. */
  id: string;
  gameName: string;
  authorName: string;
  /** Ids. */
  categories: string[];
  description: string;
  orientation: string;
  playWithKeyboard: boolean;
  playWithGamepad: boolean;
  playWithMobile: boolean;
  thumbnailUrl?: string;
  screenshotUrls: string[];
  /** Null until the game is published. */
  publicWebBuildId: string | null;
  /** Listed on the games website, and not only reachable by its link. */
  discoverable: boolean;
  acceptsBuildComments: boolean;
  acceptsGameComments: boolean;
  displayAdsOnGamePage: boolean;
  /** A draft until its project is saved for the first time. */
  savedStatus: SavedStatus;
  /** In seconds, as the other. */
  createdAt: number;
  updatedAt: number;
  cachedCurrentSlug?: { username: string; gameSlug: string };
  cachedTotalSessionsCount?: number;
  cachedLastWeekSessionsCount?: number;
}

/** Null unpublishes the game. Fields that are missing keep their value. */
export type GameChanges = Partial<
  Pick<
    Game,
    | 'gameName'
    | 'categories'
    | 'authorName'
    | 'publicWebBuildId'
    | 'description'
    | 'playWithKeyboard'
    | 'playWithGamepad'
    | 'playWithMobile'
    | 'orientation'
    | 'thumbnailUrl'
    | 'screenshotUrls'
    | 'discoverable'
    | 'acceptsBuildComments'
    | 'acceptsGameComments'
    | 'displayAdsOnGamePage'
    | 'savedStatus'
  >
>;

export interface GameRegistration {
  gameName: string;
  authorName: string;
  savedStatus: SavedStatus;
  /** The template that the project was made from. */
  templateSlug?: string;
}

/** What anybody may see of a game. */
export interface PublicGame
  extends Omit<
    Game,
    'savedStatus' | 'cachedCurrentSlug' | 'cachedTotalSessionsCount' | 'cachedLastWeekSessionsCount'
  > {
  authors: { id: string; username: string | null }[];
  owners: { id: string }[];
  userSlug?: string;
  gameSlug?: string;
}

export interface GameCategory {
  name: string;
  /** Only the maker of the games website chooses those that are "admin-only". */
  type: string;
}

export interface GameUserAcl {
  userId: string;
  level: 'owner';
}

/** A time for which the games website features a game. */
export interface GameFeaturing {
  /** In seconds. */
  expiresAt: number;
  /** The marketing plan that was bought. */
  marketingPlanId?: string;
}

/** A way to get more players. */
export interface MarketingPlan {
  /** Its price is that of the usage type with this name. */
  id: string;
  nameByLocale: LocalizedText;
  descriptionByLocale: LocalizedText;
  bulletPointsByLocale: LocalizedText[];
  /** Shown while the plan is active. */
  ownedBulletPointsByLocale: LocalizedText[];
  canExtend: boolean;
  requiresManualContact: boolean;
  additionalSuccessMessageByLocale?: LocalizedText;
}

export interface SignedPictureUrl {
  /** Takes the picture. */
  signedUrl: string;
  /** Has it afterwards. */
  publicUrl: string;
}

const game = record<Game>('id', 'gameName');

export const gameApi = makeServiceClient('game', {
  /** The games of which the user is an owner. */
  'GET /game': { answer: list<Game>('id', 'gameName') },
  'POST /game/:id': { body: shape<GameRegistration>(), answer: game },
  /** Refuses with 404 when nobody has registered the game, and with 403 when somebody else has. */
  'GET /game/:id': { answer: game },
  'PATCH /game/:id': { body: shape<GameChanges>(), answer: game },
  'DELETE /game/:id': { answer: nothing },
  'POST /game/action/set-acls': {
    body: shape<{ gameId: string; newAcls: { ownership?: GameUserAcl[]; author?: GameUserAcl[] } }>(),
    answer: nothing,
  },
  'POST /game/action/set-slug': {
    body: shape<{ gameId: string; userSlug: string; gameSlug: string }>(),
    answer: nothing,
  },
  'GET /public-game/:id': { isPublic: true, answer: record<PublicGame>('id', 'gameName') },
  'GET /game-category': { isPublic: true, answer: list<GameCategory>('name') },

  'GET /game-featuring': { query: shape<{ gameId: string }>(), answer: list<GameFeaturing>('expiresAt#') },
  /** All plans or, for the user's game, those that suit it, the recommended one first. */
  'GET /marketing-plan': {
    isPublic: true,
    query: shape<{ gameId?: string }>(),
    answer: list<MarketingPlan>('id'),
  },
  /** Buys a marketing plan. */
  'POST /game/action/buy-with-credits': {
    query: shape<{ gameId: string; usageType: string }>(),
    body: shape<Record<string, never>>(),
    answer: nothing,
  },

  /** Where pictures can be uploaded, one entry for each file. */
  'POST /resource-signed-url': {
    isPublic: true,
    body: shape<{ uploadType: 'game-thumbnail' | 'game-screenshot'; files: { contentType: string }[] }>(),
    answer: record<{ signedUrls: SignedPictureUrl[] }>('signedUrls{}[]'),
  },
});
