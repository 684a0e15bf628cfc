import { createCoreLibrary } from '@core/initialize';
import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { beforeNextAnswer } from '@editor/services/testing/beforeNextAnswer';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { storagePreferences } from '@editor/storage/preferences';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { UserGames } from './UserGames';

vi.stubGlobal('vn', createCoreLibrary());

const services = await startTestServices();

function makeUserGames(state: Partial<AuthenticatedUserState>) {
  const user = makeUser(state);
  const preferences = new PreferencesStore();
  const userGames = new UserGames(user, preferences);
  const getNames = () => userGames.store.getState().games?.map(({ gameName }) => gameName);
  return { user, preferences, userGames, getNames };
}

it("lists the games of whoever is signed in, once that is known, and nobody's afterwards", async () => {
  const { user, userGames, getNames } = makeUserGames({ loginState: 'loggingIn' });
  await userGames.fetchGames();
  expect(getNames()).toBeUndefined();
  user.store.update({ loginState: 'done', session: await signIn(services, people.ada) });
  await Promise.all([userGames.fetchGames(), userGames.fetchGames()]);
  expect(getNames()).toEqual(['Rooftop Robots', 'Lantern Lake']);
  expect(services.calls.filter(({ endpoint }) => endpoint === 'game GET /game')).toHaveLength(1);
  user.store.update({ session: null });
  await userGames.fetchGames();
  expect(getNames()).toEqual([]);
});

it('keeps a game that was registered while an older list was on its way', async () => {
  const { userGames, getNames } = makeUserGames({ session: await signIn(services, people.dan) });
  const game = { id: 'dan-1', name: ' ', author: '', savedStatus: 'draft' } as const;
  beforeNextAnswer('/game', () => userGames.register(game));
  await userGames.fetchGames();
  expect(getNames()).toEqual(['Untitled game']);
  expect(services.state.games.get('dan-1')).toMatchObject({ authorName: 'Unspecified publisher' });
});

it('shows no game of a former user whose answer arrives late', async () => {
  const { user, userGames, getNames } = makeUserGames({ session: await signIn(services, people.ada) });
  await userGames.fetchGames();
  const [game] = userGames.store.getState().games!;
  user.store.update({ session: await signIn(services, people.cleo) });
  await userGames.fetchGames();
  userGames.onGameUpdated(game!);
  expect(getNames()).toEqual([]);
});

it("registers a project's game once, as saved when it has a file, and never that of somebody else", async () => {
  const { preferences, userGames } = makeUserGames({ session: await signIn(services, people.ben) });
  const project = new vn.Project();
  project.setName('Comet');
  for (const author of [people.ada, people.ben]) project.getAuthorIds().push_back(author.id);
  const id = project.getProjectUuid();
  const file = { fileIdentifier: '/games/comet.json', gameId: id };
  preferences.set(storagePreferences.recentProjectFiles, [
    { fileMetadata: file, storageProviderName: 'LocalFile' },
  ]);

  services.failNext('game GET /game/:id', new Refusal(500));
  await expect(userGames.registerProjectIfNeeded(project)).rejects.toThrow('500');
  expect(services.state.games.has(id)).toBe(false);
  expect(await userGames.registerProjectIfNeeded(project)).toBe(true);
  expect(services.state.games.get(id)).toMatchObject({ gameName: 'Comet', savedStatus: 'saved' });
  await vi.waitFor(() => expect(services.state.games.get(id)!.authorIds).toHaveLength(2));
  expect(await userGames.registerProjectIfNeeded(project)).toBe(false);

  const other = makeUserGames({ session: await signIn(services, people.ada) });
  expect(await other.userGames.registerProjectIfNeeded(project)).toBe(false);
  expect(services.state.games.get(id)!.ownerIds).toEqual([people.ben.id]);
  project.delete();
});

it('makes nobody an author of the game whom only a project from elsewhere names', async () => {
  const { userGames } = makeUserGames({ session: await signIn(services, people.ben) });
  const project = new vn.Project();
  project.getAuthorIds().push_back(people.ada.id);
  services.calls.length = 0;
  await userGames.registerProjectIfNeeded(project);
  // The next call is answered after those that were sent before.
  await userGames.fetchGames();
  expect(services.calls.map(({ endpoint }) => endpoint)).not.toContain('game POST /game/action/set-acls');
  project.delete();
});

it('tells the service once that a draft was saved', async () => {
  const { userGames } = makeUserGames({ session: await signIn(services, people.cleo) });
  await userGames.register({ id: 'cleo-1', name: 'Draft', author: 'Cleo', savedStatus: 'draft' });
  await userGames.fetchGames();
  const file = { fileIdentifier: '/comet.json', gameId: 'cleo-1', name: 'Comet' };
  await userGames.markGameAsSavedIfRelevant(file);
  await userGames.markGameAsSavedIfRelevant(file);
  expect(services.state.games.get('cleo-1')).toMatchObject({ savedStatus: 'saved', gameName: 'Comet' });
  expect(services.calls.filter(({ endpoint }) => endpoint === 'game PATCH /game/:id')).toHaveLength(1);
});
