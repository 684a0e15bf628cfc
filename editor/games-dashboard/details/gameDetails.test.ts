/*
 * Checks how a game's details are loaded, saved and copied into a project, and how a name becomes
 * a slug. Apart from the slug table, the tests go through `save`, which signs in, reads both
 * records of a game, merges the changes and starts saving. It hands back the pending save with the
 * loaded and the changed details, so a test can await either outcome and then compare the
 * service's state. The services are started once and shared, so a test sees what earlier steps
 * left in them.
 */
import { createCoreLibrary } from '@core/initialize';
import type { Build } from '@editor/services/build';
import { gameApi } from '@editor/services/game';
import { startTestServices } from '@editor/services/testing/startTestServices';
import type { UserAccount } from '@editor/services/user';
import { beforeEach, expect, it, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import { copyDetailsToProject, type GameDetails, readGameDetails, saveGameDetails } from './gameDetails';
import { cleanUpGameSlug } from './gameSlug';

// `new vn.Project()` below reads this global, so it has to be set before a test runs.
vi.stubGlobal('vn', createCoreLibrary());

const services = await startTestServices();
beforeEach(() => services.workAgain());

const profile = { id: people.ada.id, username: people.ada.username } as UserAccount;
const webBuild = { id: 'new-build', type: 'web-build' } as Build;

/** Opens the details of one of Ada's games, changes some, and saves them. */
async function save(id: string, changes: Partial<GameDetails>) {
  const session = await signIn(services, people.ada);
  const game = await gameApi('GET /game/:id', { path: { id }, session });
  const publicGame = await gameApi('GET /public-game/:id', { path: { id } });
  const loaded = readGameDetails(game, publicGame, profile);
  // A field that isn't in `changes` keeps the very same array or string as in `loaded`.
  // `copyDetailsToProject` compares with `!==`, so it counts as unchanged.
  const details = { ...loaded, ...changes };
  const onGameUpdated = vi.fn();
  // Not awaited, and returned inside an object: an async function that returned the promise itself
  // would wait for it, and a refusal would reject before the test has `onGameUpdated`.
  const saving = saveGameDetails({ game, details, webBuild, profile, session, onGameUpdated });
  return { saving, loaded, details, onGameUpdated };
}

it('saves what was changed, and nothing else', async () => {
  // A deep copy, so that it keeps the old values even if the record is changed in place.
  const before = structuredClone(services.state.games.get('ada-game-1')!);
  const { saving, loaded, details } = await save('ada-game-1', {
    name: 'Rooftop Robots 2',
    gameSlug: 'robots-2',
    ownerIds: [people.ada.id, people.ben.id],
  });
  const updated = await saving;
  expect(services.state.games.get('ada-game-1')).toEqual({
    ...before,
    gameName: 'Rooftop Robots 2',
    cachedCurrentSlug: { username: 'Ada', gameSlug: 'robots-2' },
    ownerIds: [people.ada.id, people.ben.id],
    updatedAt: expect.any(Number),
  });
  expect(updated.cachedCurrentSlug?.gameSlug).toBe('robots-2');

  const project = new vn.Project();
  // The project differs from the service here, but neither field is in the changes, so copying
  // must leave both alone.
  project.setDescription('Newer than in the service.');
  project.setOrientation('portrait');
  // Copied twice to show that nothing is doubled: the categories are cleared before they are
  // filled, and the authors are skipped once the project has some.
  copyDetailsToProject(project, updated, details, loaded);
  copyDetailsToProject(project, updated, details, loaded);
  expect(project.getName()).toBe('Rooftop Robots 2');
  expect(project.getDescription()).toBe('Newer than in the service.');
  expect(project.getOrientation()).toBe('portrait');
  expect([...project.getAuthorUsernames().toJSArray()]).toEqual(['Ada']);
  expect([...project.getCategories().toJSArray()]).toEqual(['platformer', 'adventure']);

  project.getAuthorUsernames().push_back('Ben');
  copyDetailsToProject(project, updated, details, loaded);
  expect(project.getAuthorUsernames().size()).toBe(2);
  // An empty list is still a changed one, because it is another array than the loaded one, so both
  // author lists are emptied.
  copyDetailsToProject(project, updated, { ...details, authorIds: [], authorUsernames: [] }, loaded);
  expect(project.getAuthorUsernames().size()).toBe(0);
});

it('publishes and unpublishes', async () => {
  const getPublished = () => services.state.games.get('ada-game-2')!.publicWebBuildId;
  // The outer `await` waits for the helper, the inner one for the save itself.
  await (await save('ada-game-2', { isPublished: true })).saving;
  expect(getPublished()).toBe('new-build');
  await (await save('ada-game-2', { isPublished: false })).saving;
  expect(getPublished()).toBeNull();
});

it('says which of the changes the service refuses, and what it has taken over', async () => {
  // The first request is refused, so nothing was taken over and the callback must stay silent.
  services.failNext('game PATCH /game/:id', new Refusal(500));
  const first = await save('ada-game-2', { name: 'Never' });
  await expect(first.saving).rejects.toMatchObject({ errorId: 'game-details-update-error' });
  expect(first.onGameUpdated).not.toHaveBeenCalled();

  // Here the first request passes and reports the new name, then the slug is refused.
  // `isPublished` is needed, as the slug of an unpublished game isn't sent.
  services.failNext('game POST /game/action/set-slug', new Refusal(409));
  const second = await save('ada-game-2', { name: 'Lantern Sea', isPublished: true });
  await expect(second.saving).rejects.toMatchObject({ errorId: 'game-slug-update-error' });
  expect(second.onGameUpdated).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ gameName: 'Lantern Sea' }),
  );
});

// Accents are dropped, while other characters become one dash each, so two spaces give two dashes.
// "КОТ" has only letters that look Latin, so it isn't transliterated: three dashes, padded to six.
it.each([
  ['Go', 'go----'],
  ['Été à Paris!', 'ete-a-paris-'],
  ['a  b', 'a--b--'],
  ['🎮', '------'],
  ['КОТ', '------'],
  ['Жук и кот', 'zhuk-i-kot'],
  ['x'.repeat(40), 'x'.repeat(30)],
])('the URL of "%s" has %s', (name, slug) => expect(cleanUpGameSlug(name)).toBe(slug));
