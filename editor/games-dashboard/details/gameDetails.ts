/** What the owner of a game can change about it, and how that is saved. */
import type { Project } from '@core/library';
import { userIdsToOwnerAcls } from '@editor/games/UserGames';
import { edit } from '@editor/project/edits/edit';
import type { Build } from '@editor/services/build';
import { type Game, gameApi, type PublicGame } from '@editor/services/game';
import type { Session } from '@editor/services/makeServiceClient';
import type { UserAccount } from '@editor/services/user';
import { t } from '@foundation/i18n';
import { cleanUpGameSlug } from './gameSlug';

/** The working copy of the dialog. */
export interface GameDetails {
  name: string;
  description: string;
  categories: string[];
  authorIds: string[];
  /** Whoever has no name there is left out. */
  authorUsernames: string[];
  ownerIds: string[];
  playWithKeyboard: boolean;
  playWithGamepad: boolean;
  playWithMobile: boolean;
  orientation: string;
  userSlug: string;
  gameSlug: string;
  discoverable: boolean;
  isPublished: boolean;
  displayAdsOnGamePage: boolean;
  acceptsGameComments: boolean;
}

/** What anybody can see of a game may be older than the user's own record of it. */
export function readGameDetails(
  game: Game,
  { authors, owners, userSlug, gameSlug }: PublicGame,
  { username }: UserAccount,
): GameDetails {
  const slug = game.cachedCurrentSlug;
  return {
    name: game.gameName,
    description: game.description ?? '',
    categories: game.categories ?? [],
    authorIds: (authors ?? []).map(({ id }) => id),
    authorUsernames: (authors ?? []).flatMap((author) => author.username || []),
    ownerIds: (owners ?? []).map(({ id }) => id),
    playWithKeyboard: !!game.playWithKeyboard,
    playWithGamepad: !!game.playWithGamepad,
    playWithMobile: !!game.playWithMobile,
    orientation: game.orientation || 'default',
    userSlug: slug?.username || userSlug || username || '',
    gameSlug: slug?.gameSlug || gameSlug || cleanUpGameSlug(game.gameName),
    discoverable: !!game.discoverable,
    isPublished: !!game.publicWebBuildId,
    displayAdsOnGamePage: !!game.displayAdsOnGamePage,
    acceptsGameComments: !!game.acceptsGameComments,
  };
}

/** Returns the build to publish. The service lists the newest one first. */
export const findWebBuild = (builds: readonly Build[] | null): Build | undefined =>
  builds?.find(({ type, status }) => type === 'web-build' && status === 'complete');

/** Why details couldn't be saved, or not all of them. */
export class GameDetailsError extends Error {
  constructor(
    readonly errorId: string,
    message: string,
    cause: unknown,
  ) {
    super(message, { cause });
  }
}

async function attempt<Result>(request: Promise<Result>, errorId: string, message: string): Promise<Result> {
  try {
    return await request;
  } catch (error) {
    throw new GameDetailsError(errorId, message, error);
  }
}

interface Saving {
  game: Game;
  details: GameDetails;
  /** What is published, if the game wasn't before. */
  webBuild: Build | undefined;
  profile: UserAccount;
  session: Session;
  /** Called with whatever the service has taken over, also when a later step fails. */
  onGameUpdated(game: Game): void;
}

/** Rejects with a `GameDetailsError` when the service refuses something. */
export async function saveGameDetails(saving: Saving): Promise<Game> {
  const { game, details, webBuild, profile, session, onGameUpdated } = saving;
  const { id } = game;
  const published = details.isPublished
    ? !game.publicWebBuildId && webBuild && { publicWebBuildId: webBuild.id }
    : { publicWebBuildId: null };
  let updated = await attempt(
    gameApi('PATCH /game/:id', {
      path: { id },
      // Without the author's name: the form doesn't have it, and the service keeps the one that it knows.
      body: {
        gameName: details.name.trim() || 'Untitled game',
        description: details.description,
        categories: details.categories,
        playWithKeyboard: details.playWithKeyboard,
        playWithGamepad: details.playWithGamepad,
        playWithMobile: details.playWithMobile,
        orientation: details.orientation,
        discoverable: details.discoverable,
        acceptsGameComments: details.acceptsGameComments,
        displayAdsOnGamePage: details.displayAdsOnGamePage,
        ...published,
      },
      session,
    }),
    'game-details-update-error',
    t('Unable to update the game details.'),
  );
  onGameUpdated(updated);

  const { userSlug, gameSlug } = details;
  // The address that is proposed for a game which isn't published may be taken, and can't be changed in the form.
  if (details.isPublished && gameSlug && userSlug && userSlug === profile.username) {
    await attempt(
      gameApi('POST /game/action/set-slug', { body: { gameId: id, userSlug, gameSlug }, session }),
      'game-slug-update-error',
      t(
        'Unable to update the game slug. A slug must be 6 to 30 characters long and only contains letters, digits or dashes.',
      ),
    );
    updated = { ...updated, cachedCurrentSlug: { username: userSlug, gameSlug } };
    onGameUpdated(updated);
  }
  const newAcls = {
    ownership: userIdsToOwnerAcls(details.ownerIds),
    author: userIdsToOwnerAcls(details.authorIds),
  };
  await attempt(
    gameApi('POST /game/action/set-acls', { body: { gameId: id, newAcls }, session }),
    'game-acls-update-error',
    t('Unable to update the game owners or authors. Have you removed yourself from the owners?'),
  );
  return updated;
}

/**
 * The open project of a game gets the same details. Those that are also in the project properties may be newer there than
 * in the service: they are only replaced if they were changed since they were loaded.
 */
export function copyDetailsToProject(
  project: Project,
  game: Game,
  details: GameDetails,
  loadedDetails: GameDetails,
): void {
  const isChanged = (field: keyof GameDetails) => details[field] !== loadedDetails[field];
  // New projects name nobody.
  const takesAuthors = isChanged('authorIds') || project.getAuthorIds().size() === 0;
  const lists = [
    { list: project.getCategories(), texts: game.categories },
    { list: project.getAuthorIds(), texts: takesAuthors && details.authorIds },
    { list: project.getAuthorUsernames(), texts: takesAuthors && details.authorUsernames },
  ];
  edit({ kind: 'properties', place: { project } }, () => {
    if (isChanged('name')) project.setName(game.gameName);
    if (isChanged('description')) project.setDescription(game.description || '');
    if (isChanged('orientation')) project.setOrientation(game.orientation || 'default');
    project.setPlayableWithKeyboard(!!game.playWithKeyboard);
    project.setPlayableWithGamepad(!!game.playWithGamepad);
    project.setPlayableWithMobile(!!game.playWithMobile);
    for (const { list, texts } of lists) {
      if (!texts) continue;
      list.clear();
      for (const text of texts) list.push_back(text);
    }
  });
}
