import type { Project } from '@core/library';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { keepWithUser, makeOnceForUser, UserStore } from '@editor/account/UserStore';
import {
  type Game,
  type GameChanges,
  type GameUserAcl,
  gameApi,
  type SavedStatus,
} from '@editor/services/game';
import { reloadIfFailed } from '@editor/services/lostAnswers';
import type { FileMetadata } from '@editor/storage/FileMetadata';
import { storagePreferences } from '@editor/storage/preferences';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { extractWebApiError, NotLoggedInError } from '@foundation/services/WebApiError';
import { getProjectFiles } from './projectFiles';

export interface GameToRegister {
  /** The project's UUID. */
  id: string;
  name: string;
  author: string;
  templateSlug?: string;
  savedStatus: SavedStatus;
}

/** The service wants a name and an author. */
const getGameRegistrationDetails = ({ name, author, savedStatus, templateSlug }: GameToRegister) => ({
  gameName: name.trim() || 'Untitled game',
  authorName: author || 'Unspecified publisher',
  savedStatus,
  ...(templateSlug && { templateSlug }),
});

export const userIdsToOwnerAcls = (userIds: readonly string[]): GameUserAcl[] =>
  userIds.map((userId) => ({ userId, level: 'owner' }));

/** The signed-in user's registered games: one list for the whole window. */
export class UserGames {
  /** `games` is null until it is loaded, and keeps its value when that fails. */
  readonly store: UserStore<{ games: Game[] | null }>;

  constructor(
    private readonly user: AuthenticatedUser,
    private readonly preferences: Preferences,
  ) {
    this.store = new UserStore<{ games: Game[] | null }>(user, { games: null });
  }

  /** Loads the list, once for all who ask at the same time. Never rejects: the store has the reason. */
  fetchGames = (): Promise<void> => this.fetch('load');
  /** The same after a change, and for a user who wants to see the present list. */
  fetchGamesAgain = (): Promise<void> => this.fetch('reload');

  private async fetch(method: 'load' | 'reload'): Promise<void> {
    // It isn't known yet whether somebody is signed in.
    if (this.user.store.getState().loginState !== 'done') return;
    await this.store[method]('games', async (session) => (session ? gameApi('GET /game', { session }) : []));
  }

  /** Loads the list if need be. */
  find = async (gameId: string): Promise<Game | null> => {
    if (!this.store.getState().games) await this.fetchGames();
    return this.store.getState().games?.find(({ id }) => id === gameId) ?? null;
  };

  private change(change: (games: Game[]) => Game[]): void {
    this.store.change(({ games }) => ({ games: games && change(games) }));
  }

  /** Shows what the service has returned for a game of the list. Another one may belong to a former user. */
  onGameUpdated = (game: Game): void =>
    this.change((games) => games.map((other) => (other.id === game.id ? game : other)));

  onGameUnregistered = (gameId: string): void =>
    this.change((games) => games.filter(({ id }) => id !== gameId));

  /** Changes a game of the signed-in user. Rejects when the service refuses. */
  update = async (gameId: string, body: GameChanges, session = this.store.getSession()): Promise<void> => {
    if (!session) throw new NotLoggedInError();
    const change = gameApi('PATCH /game/:id', { path: { id: gameId }, body, session });
    this.onGameUpdated(await reloadIfFailed(change, this.fetchGamesAgain));
  };

  /** Call it when a project was saved. A draft takes the name under which it is saved for the first time. */
  markGameAsSavedIfRelevant = async ({ gameId, name }: FileMetadata): Promise<void> => {
    const session = this.store.getSession();
    if (!session || !gameId) return;
    const game = await this.find(gameId);
    if (game?.savedStatus !== 'draft') return;
    try {
      await this.update(gameId, { savedStatus: 'saved', ...(name && { gameName: name }) }, session);
    } catch (error) {
      console.error('Error while marking game as saved:', error);
    }
  };

  /** Registers a game for the signed-in user, who must be there. Rejects when the service refuses. */
  register = async (game: GameToRegister, session = this.store.getSession()): Promise<Game> => {
    if (!session) throw new NotLoggedInError();
    const registration = gameApi('POST /game/:id', {
      path: { id: game.id },
      body: getGameRegistrationDetails(game),
      session,
    });
    const registered = await reloadIfFailed(registration, this.fetchGamesAgain);
    // Nothing of one user is shown to the next, who may have logged in meanwhile.
    if (this.store.getSession()?.userId === session.userId)
      this.change((games) => [registered, ...games.filter(({ id }) => id !== registered.id)]);
    return registered;
  };

  /**
   * Registers a project's game unless somebody has done so already. Returns whether it did. Rejects when the service
   * can't tell, or refuses the registration.
   */
  registerProjectIfNeeded = async (project: Project): Promise<boolean> => {
    const session = this.store.getSession();
    if (!session) return false;
    const id = project.getProjectUuid();
    const game = {
      id,
      name: project.getName(),
      author: project.getAuthor(),
      templateSlug: project.getTemplateSlug(),
      savedStatus: this.getSavedStatus(id),
    };
    const authorIds = project.getAuthorIds().toJSArray();
    try {
      await gameApi('GET /game/:id', { path: { id }, session });
      return false;
    } catch (error) {
      const status = extractWebApiError(error)?.status;
      if (status === 403) return false;
      if (status !== 404) throw error;
    }
    await this.register(game, session);
    // A project from elsewhere names others: they made that game, not the user's.
    if (authorIds.includes(session.userId))
      gameApi('POST /game/action/set-acls', {
        body: { gameId: id, newAcls: { author: userIdsToOwnerAcls(authorIds) } },
        session,
      }).catch((error) => console.error('Error while updating game authors:', error));
    return true;
  };

  private getSavedStatus(gameId: string): SavedStatus {
    const { cloudProjects } = this.user.store.getState();
    const recentProjectFiles = this.preferences.get(storagePreferences.recentProjectFiles);
    return getProjectFiles({ recentProjectFiles, cloudProjects }, gameId).length > 0 ? 'saved' : 'draft';
  }
}

/** For operations outside of components. */
export const getUserGames = makeOnceForUser((user, preferences) => new UserGames(user, preferences));
export const useUserGames = keepWithUser(getUserGames);
