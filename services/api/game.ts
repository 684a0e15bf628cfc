/*
 * Registers games and lets their owners change, share, publish and promote them. Most handlers
 * fetch the stored game with getOwnedGame, change it in place, and answer with a copy from toGame
 * or toPublicGame that lacks the internal fields. Featuring is paid from the credits in the shared
 * state. Pictures need two steps: "POST /resource-signed-url" reserves an id with a signature, and
 * a PUT to serveGamePicture then fills it.
 */
import { randomUUID } from 'node:crypto';
import type {
  Game,
  GameCategory,
  GameFeaturing,
  GameUserAcl,
  gameApi,
  MarketingPlan,
  PublicGame,
} from '@editor/services/game';
import { type Handlers, refuse } from '../handlers';
import type { HostedRequest } from '../hosts/hosts';
import { people } from '../people';
import type { State } from '../state';

/**
 * The owners decide who may change the game; the authors are only those who are named for it.
 */
interface StoredGame extends Game {
  ownerIds: string[];
  authorIds: string[];
}

interface GamesState {
  games: Map<string, StoredGame>;
  /** By game. */
  gameFeaturings: Map<string, GameFeaturing[]>;
  /** By id. Their content is null until it is uploaded, with the signature. */
  gamePictures: Map<string, { type: string; signature: string; content: Uint8Array | null }>;
}

/**
 * In seconds, as all times of games and featurings are here. Builds use milliseconds, so the two
 * can't be compared directly.
 */
const getNow = (): number => Math.floor(Date.now() / 1000);
const mostGames = 100;

/**
 * What is given in "more" replaces the defaults, such as the times. The owners and authors come
 * after it, so they are always the given owner.
 */
const makeGame = (
  id: string,
  gameName: string,
  owner: { id: string; username: string },
  more: Partial<Game> = {},
): StoredGame => ({
  id,
  gameName,
  authorName: owner.username,
  categories: [],
  description: '',
  orientation: 'default',
  playWithKeyboard: true,
  playWithGamepad: false,
  playWithMobile: false,
  screenshotUrls: [],
  publicWebBuildId: null,
  discoverable: false,
  acceptsBuildComments: true,
  acceptsGameComments: true,
  displayAdsOnGamePage: true,
  savedStatus: 'saved',
  createdAt: getNow(),
  updatedAt: getNow(),
  ...more,
  ownerIds: [owner.id],
  authorIds: [owner.id],
});

const getPicture = (template: string): string => `{server}/files/public-assets/${template}/preview.png`;
/**
 * Worked out once, when the module is loaded.
 */
const aWeekAgo = getNow() - 7 * 86_400;

/**
 * Comments, sessions and builds are seeded for "ada-game-1", so its id has to stay the same in all
 * of them.
 */
export const seedGames = (): GamesState => ({
  games: new Map(
    [
      makeGame('ada-game-1', 'Rooftop Robots', people.ada, {
        description: 'Jump from roof to roof, and wake the robots.',
        categories: ['platformer', 'adventure'],
        thumbnailUrl: getPicture('rooftop-robots'),
        publicWebBuildId: 'ada-build-1',
        discoverable: true,
        createdAt: aWeekAgo,
        updatedAt: aWeekAgo,
        cachedCurrentSlug: { username: people.ada.username, gameSlug: 'rooftop-robots' },
        cachedTotalSessionsCount: 1240,
        cachedLastWeekSessionsCount: 86,
      }),
      makeGame('ada-game-2', 'Lantern Lake', people.ada, {
        createdAt: aWeekAgo - 86_400,
        updatedAt: aWeekAgo - 86_400,
        cachedTotalSessionsCount: 12,
        cachedLastWeekSessionsCount: 0,
      }),
      makeGame('ben-game-1', 'Mole Patrol', people.ben),
    ].map((game) => [game.id, game]),
  ),
  gameFeaturings: new Map(),
  gamePictures: new Map(),
});

const categories: GameCategory[] = [
  ...['action', 'adventure', 'platformer', 'puzzle', 'racing', 'shooter', 'strategy'].map((name) => ({
    name,
    type: 'user-defined',
  })),
  { name: 'editors-choice', type: 'admin-only' },
];

/** In credits. */
export const marketingPlanPrices: Record<string, number> = {
  'featuring-basic': 500,
  'featuring-pro': 3000,
};
/**
 * Used for the text of the plans and for their expiry, so both change together.
 */
const featuringDays = 7;

const makePlan = (
  id: keyof typeof marketingPlanPrices,
  name: string,
  more: Partial<MarketingPlan> = {},
): MarketingPlan => ({
  id,
  nameByLocale: { en: name },
  descriptionByLocale: { en: `Your game on the first page for ${featuringDays} days.` },
  bulletPointsByLocale: [{ en: 'Among the featured games' }, { en: 'In the newsletter' }],
  ownedBulletPointsByLocale: [{ en: 'Your game is among the featured games' }],
  canExtend: true,
  requiresManualContact: false,
  ...more,
});
/**
 * Each id needs a price in marketingPlanPrices: buying reads it without a check.
 */
const marketingPlans: MarketingPlan[] = [
  makePlan('featuring-basic', 'Basic'),
  makePlan('featuring-pro', 'Pro', { canExtend: false, requiresManualContact: true }),
];

/** Returns a game that the user owns. */
export function getOwnedGame({ games }: State, id: string, userId: string | null): StoredGame {
  // An unknown game is answered with 404, and one of somebody else with 403, as is a caller
  // without a user.
  const game = games.get(id) ?? refuse(404);
  return userId && game.ownerIds.includes(userId) ? game : refuse(403);
}

const toGame = ({ ownerIds: _, authorIds: __, ...game }: StoredGame): Game => game;

function toPublicGame({ accounts }: State, stored: StoredGame): PublicGame {
  // The slug is taken out here to be given as two flat fields below, while the saved status and
  // the numbers of sessions aren't for the public.
  const { savedStatus: _, cachedCurrentSlug, ...game } = toGame(stored);
  const { cachedTotalSessionsCount: __, cachedLastWeekSessionsCount: ___, ...shown } = game;
  // An author whose account is gone stays in the list, with null as username.
  return {
    ...shown,
    authors: stored.authorIds.map((id) => ({ id, username: accounts.get(id)?.username ?? null })),
    owners: stored.ownerIds.map((id) => ({ id })),
    ...(cachedCurrentSlug && {
      userSlug: cachedCurrentSlug.username,
      gameSlug: cachedCurrentSlug.gameSlug,
    }),
  };
}

function readAcls({ accounts }: State, acls: GameUserAcl[]): string[] {
  // Somebody who is listed twice counts once. A single unknown account refuses the whole list, but
  // an empty list passes, which is why the owners are checked for that separately.
  const ids = [...new Set(acls.map(({ userId }) => userId))];
  return ids.every((id) => accounts.has(id)) ? ids : refuse(400);
}

export const gameHandlers: Handlers<typeof gameApi> = {
  'GET /game': ({ userId, state }) =>
    [...state.games.values()].filter(({ ownerIds }) => ownerIds.includes(userId)).map(toGame),
  'POST /game/:id'({ path, body, userId, state }) {
    const registered = state.games.get(path.id);
    // Registering a game again updates it, and the limit below doesn't matter then. If the id
    // belongs to somebody else's game, getOwnedGame refuses.
    if (registered) return toGame(Object.assign(getOwnedGame(state, path.id, userId), body));
    const count = [...state.games.values()].filter(({ ownerIds }) => ownerIds.includes(userId)).length;
    // Who owns 99 games can add one more; who owns 100 can't. Games that they are only an author
    // of don't count.
    if (count >= mostGames) refuse(403, 'game-creation/too-many-games');
    const { gameName, authorName, savedStatus } = body;
    // The name comes from the request, but the id of the owner is that of the user who sent it.
    const owner = { id: userId, username: authorName };
    const game = makeGame(path.id, gameName, owner, { savedStatus });
    state.games.set(game.id, game);
    return toGame(game);
  },
  'GET /game/:id': ({ path, userId, state }) => toGame(getOwnedGame(state, path.id, userId)),
  'PATCH /game/:id': ({ path, body, userId, state }) =>
    toGame(Object.assign(getOwnedGame(state, path.id, userId), body, { updatedAt: getNow() })),
  'DELETE /game/:id'({ path, userId, state }) {
    const { id } = getOwnedGame(state, path.id, userId);
    // Leaderboards have to be deleted first, or they would belong to a game that doesn't exist.
    if ([...state.leaderboards.values()].some(({ gameId }) => gameId === id))
      refuse(409, 'game-deletion/leaderboards-exist');
    state.games.delete(id);
  },
  'POST /game/action/set-acls'({ body: { gameId, newAcls }, userId, state }) {
    const game = getOwnedGame(state, gameId, userId);
    if (newAcls.ownership) {
      const ownerIds = readAcls(state, newAcls.ownership);
      // A game without owners could never be changed again, as getOwnedGame would refuse
      // everybody.
      if (ownerIds.length === 0) refuse(400);
      // The list replaces the old one, so owners who aren't in it lose their access, even the one
      // who sends it.
      game.ownerIds = ownerIds;
    }
    if (newAcls.author) game.authorIds = readAcls(state, newAcls.author);
  },
  'POST /game/action/set-slug'({ body: { gameId, userSlug, gameSlug }, userId, state }) {
    const game = getOwnedGame(state, gameId, userId);
    // "rooftop-robots" is fine with its 14 characters, while "lake" is too short and "lantern
    // lake" has a space.
    if (!/^[a-zA-Z0-9-]{6,30}$/.test(gameSlug)) refuse(400, 'game-slug/invalid');
    if (userSlug !== state.accounts.get(userId)?.username) refuse(403);
    // Slugs only have to differ within one username. The game itself is left out, so setting its
    // own slug again is no conflict.
    const isTaken = [...state.games.values()].some(
      ({ id, cachedCurrentSlug: slug }) =>
        id !== gameId && slug?.username === userSlug && slug.gameSlug === gameSlug,
    );
    if (isTaken) refuse(409, 'game-slug/already-used');
    game.cachedCurrentSlug = { username: userSlug, gameSlug };
  },
  'GET /public-game/:id': {
    public: ({ path, state }) => toPublicGame(state, state.games.get(path.id) ?? refuse(404)),
  },
  'GET /game-category': { public: () => categories },

  'GET /game-featuring': ({ query, userId, state }) =>
    state.gameFeaturings.get(getOwnedGame(state, query.gameId ?? '', userId).id) ?? [],
  'GET /marketing-plan': {
    public({ query, userId, state }) {
      // Without a game, anybody can see the plans. With one, the user has to own it.
      if (!query.gameId) return marketingPlans;
      // Who hasn't published yet has nothing to feature.
      return getOwnedGame(state, query.gameId, userId).publicWebBuildId ? marketingPlans : [];
    },
  },
  'POST /game/action/buy-with-credits'({ query, userId, state }) {
    const game = getOwnedGame(state, query.gameId ?? '', userId);
    const plan = marketingPlans.find(({ id }) => id === query.usageType) ?? refuse(404);
    const price = marketingPlanPrices[plan.id]!;
    const balance = state.credits.get(userId) ?? 0;
    // A balance that equals the price is enough, and leaves 0.
    if (balance < price) refuse(403, 'game-featuring/not-enough-credits');
    const featurings = state.gameFeaturings.get(game.id) ?? [];
    const current = featurings.find(({ marketingPlanId }) => marketingPlanId === plan.id);
    // A plan that can't be extended can be bought again once it has expired.
    if (current && current.expiresAt > getNow() && !plan.canExtend) refuse(409, 'game-featuring/active');
    // Comes after all checks, so that a refused purchase costs nothing.
    state.credits.set(userId, balance - price);
    // An active plan is continued from its end: with 3 days left, it then lasts 10. An expired or
    // new one starts now.
    const start = Math.max(current?.expiresAt ?? 0, getNow());
    // The old entry is replaced, so a game has at most one for each plan, and other plans stay.
    state.gameFeaturings.set(game.id, [
      ...featurings.filter((other) => other !== current),
      { marketingPlanId: plan.id, expiresAt: start + featuringDays * 86_400 },
    ]);
  },

  'POST /resource-signed-url': {
    public: ({ body, state, siteUrl }) => ({
      signedUrls: body.files.map(({ contentType }) => {
        // Two separate ids, because the public address contains the first: whoever sees the
        // picture doesn't learn the signature that the upload needs.
        const [id, signature] = [randomUUID(), randomUUID()];
        state.gamePictures.set(id, { type: contentType, signature, content: null });
        const publicUrl = `${siteUrl}${picturesPath}${id}`;
        return { signedUrl: `${publicUrl}?signature=${signature}`, publicUrl };
      }),
    }),
  },
};

/**
 * Also used by the handler above, which is fine because that reads it only when a request comes.
 * The addresses made there have to begin with it, as the id is cut out by its length.
 */
const picturesPath = '/files/game-pictures/';

/** A picture can be uploaded once, with the type that was asked for. */
export async function serveGamePicture({
  request,
  url,
  state,
  readBody,
  send,
}: HostedRequest): Promise<void> {
  const picture = state.gamePictures.get(url.pathname.slice(picturesPath.length));
  if (request.method === 'PUT') {
    // Once there is content, the same signature is refused, so a picture can't be replaced.
    const isSigned = picture && !picture.content && url.searchParams.get('signature') === picture.signature;
    if (!isSigned || request.headers['content-type'] !== picture.type) return send(403, 'text/plain', '');
    picture.content = await readBody();
    return send(200, 'text/plain', '');
  }
  // A picture that is reserved but not uploaded yet is answered like an unknown one.
  if (picture?.content) send(200, picture.type, picture.content);
  else send(404, 'text/plain', '');
}
