/*
 * Registers a project in the user's list of games with its id, name, author and template slug, as
 * 'draft' while its provider is the empty one and as 'saved' with any other.
 */
import type { Project } from '@core/library';
import { getUserGames } from '@editor/games/UserGames';
import { EmptyStorageProvider } from '@editor/storage/EmptyStorageProvider';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { hasService } from '@foundation/services/serviceUrls';
import type { Frame } from '../state/Frame';

/** Lists a new game among those of the signed-in user. Never rejects, and nobody needs to wait for it. */
export async function registerNewGame(
  { getServices }: Frame,
  project: Project,
  { internalName }: StorageProvider,
): Promise<void> {
  // The session is read once, when this is called: signing in later doesn't make up for a skipped
  // registration.
  const { authenticatedUser, preferences } = getServices();
  if (!hasService('game') || !authenticatedUser.store.getState().session) return;
  try {
    await getUserGames(authenticatedUser, preferences).register({
      id: project.getProjectUuid(),
      name: project.getName(),
      author: project.getAuthor(),
      templateSlug: project.getTemplateSlug(),
      savedStatus: internalName === EmptyStorageProvider.internalName ? 'draft' : 'saved',
    });
  } catch (error) {
    // The error ends here, without another try or a message in the editor; the project itself is
    // unchanged.
    console.error(
      'Unable to register the game to the user profile, the game will not be listed in the user profile.',
      error,
    );
  }
}
