/*
 * Tests the leaderboard state at two levels. The first tests call the pure functions replaceAll,
 * put and remove on states made by hand. The others drive the Leaderboards store against test
 * services, where single answers can be refused or preceded by another change. They list the
 * leaderboards before they ask for entries, because entries are loaded for the current
 * leaderboard, which the list provides.
 */
import type { Leaderboard } from '@editor/services/play';
import { beforeNextAnswer } from '@editor/services/testing/beforeNextAnswer';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import { Leaderboards, put, remove, replaceAll, unloadedLeaderboards } from './Leaderboards';

/**
 * The cast hides that other fields are undefined unless a test passes them.
 */
const make = (id: string, more: Partial<Leaderboard> = {}) => ({ id, name: id, ...more }) as Leaderboard;
const withLeaderboards = (leaderboards: Leaderboard[], current = leaderboards[0]!) => ({
  ...unloadedLeaderboards,
  leaderboards,
  currentLeaderboard: current,
});

it('starts with the default leaderboard, and then stays at the one that was chosen', () => {
  // The default one is second, so that picking it can't be confused with picking the first.
  const [a, b] = [make('a'), make('b', { primary: true, playerUnicityDisplayChoice: 'PREFER_UNIQUE' })];
  expect(replaceAll(unloadedLeaderboards, [a, b])).toMatchObject({
    currentLeaderboard: b,
    displayOnlyBestEntry: true,
  });
  const renamed = make('a', { name: 'Renamed' });
  // Best entries are on although "a" has no such preference: selecting "a" anew would turn them
  // off, so this shows that a reload keeps the user's choice.
  const chosen = { ...withLeaderboards([a, b]), displayOnlyBestEntry: true };
  // While one is reset, the list is loaded every few seconds.
  expect({ ...chosen, ...replaceAll(chosen, [renamed, b]) }).toMatchObject({
    currentLeaderboard: renamed,
    displayOnlyBestEntry: true,
  });
  // A current leaderboard that is absent from the new list stays, as the same object.
  expect(replaceAll(withLeaderboards([a, b]), [b]).currentLeaderboard).toBe(a);
});

it('has one default leaderboard, and goes to the first one after a deletion', () => {
  const state = withLeaderboards([make('a', { primary: true }), make('b'), make('c')]);
  const changed = put(state, make('b', { primary: true }));
  expect(changed.leaderboards?.map(({ id, primary }) => [id, !!primary])).toEqual([
    ['a', false],
    ['b', true],
    ['c', false],
  ]);
  expect(changed.currentLeaderboard?.id).toBe('b');
  expect(put(state, make('d')).leaderboards).toHaveLength(4);
  expect(remove(state, 'b').currentLeaderboard?.id).toBe('a');
  expect(remove(withLeaderboards([make('a')]), 'a')).toMatchObject({
    leaderboards: [],
    currentLeaderboard: null,
  });
});

const services = await startTestServices();
const session = await signIn(services, people.ada);

it('turns pages both ways, shows the last request only, and leaves a page that has become empty', async () => {
  const model = new Leaderboards('ada-game-1', session);
  await model.listLeaderboards();
  // The last value tells whether the address of the next page is known.
  const getPage = () => {
    const { entries, pageIndex, pageUris } = model.getState();
    return [pageIndex, entries?.length, !!pageUris[pageIndex + 1]];
  };
  await model.fetchLeaderboardEntries();
  expect(getPage()).toEqual([0, 10, true]);
  // Page 1 has to come before page 2, because its answer holds the address of page 2. The 25
  // entries make pages of 10, 10 and 5.
  await model.fetchLeaderboardEntries(1);
  await model.fetchLeaderboardEntries(2);
  expect(getPage()).toEqual([2, 5, false]);
  // None waits for the others. Each call replaces the mark of the latest request, so the answers
  // for pages 1 and 0 are dropped in whatever order they arrive.
  await Promise.all([
    model.fetchLeaderboardEntries(1),
    model.fetchLeaderboardEntries(0),
    model.fetchLeaderboardEntries(2),
  ]);
  expect(getPage()).toEqual([2, 5, false]);
  const boardId = model.getState().currentLeaderboard!.id;
  // The loop walks the five entries of the array it started with, while each deletion loads the
  // page anew. At the last one the page holds just the deleted entry, so the store goes back to
  // page 1, which has no next page any more.
  for (const { id } of model.getState().entries!) await model.deleteLeaderboardEntry(boardId, id);
  expect(getPage()).toEqual([1, 10, false]);
  // This only sets the option; reloadEntries then forgets the page addresses and starts at page 0.
  model.setDisplayOnlyBestEntry(true);
  await model.reloadEntries();
  expect(getPage()).toEqual([0, 7, false]);
});

it('deletes an entry although the others cannot be loaded afterwards, and one that is gone already', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const model = new Leaderboards('ada-game-1', session);
  await model.listLeaderboards();
  await model.reloadEntries();
  const boardId = model.getState().currentLeaderboard!.id;
  const [{ id } = { id: '' }] = model.getState().entries!;
  // Refuses the reading, not the deletion: the entry is gone, but the page that is loaded
  // afterwards fails.
  services.failNext('play GET /game/:gameId/leaderboard/:id/entry', new Refusal(500));
  await model.deleteLeaderboardEntry(boardId, id);
  expect(model.getState()).toMatchObject({ entries: null, haveEntriesFailed: true });
  // The service no longer has the entry, and its 404 counts as success. The page then loads
  // normally.
  await model.deleteLeaderboardEntry(boardId, id);
  expect(model.getState()).toMatchObject({ haveEntriesFailed: false });
  expect(model.getState().entries!.map((entry) => entry.id)).not.toContain(id);
});

it('keeps what it shows when a change is refused', async () => {
  const model = new Leaderboards('ada-game-1', session);
  await model.listLeaderboards();
  await model.fetchLeaderboardEntries();
  const before = model.getState();
  const currentId = before.currentLeaderboard!.id;
  services.failNext('play PATCH /game/:gameId/leaderboard/:id', new Refusal(500));
  await expect(model.updateLeaderboard(currentId, { sort: 'DESC' })).rejects.toThrow('500');
  services.failNext('play DELETE /game/:gameId/leaderboard/:id', new Refusal(403));
  await expect(model.deleteLeaderboard(currentId)).rejects.toThrow('403');
  // Compares contents, so a list that was loaded again with the same leaderboards passes too.
  expect(model.getState()).toEqual(before);
});

it('lists a leaderboard that was created while an older list was on its way', async () => {
  const model = new Leaderboards('ada-game-1', session);
  await model.listLeaderboards();
  // The creation changes the state while the list is under way. The store notices that its list is
  // another one than before the request, and asks again.
  beforeNextAnswer('/leaderboard', () => model.createLeaderboard({ name: 'Newest', sort: 'ASC' }));
  await model.listLeaderboards();
  expect(model.getState().leaderboards).toContainEqual(model.getState().currentLeaderboard);
});

it("asks once for a list that can't be loaded, and again when the user opens a field", async () => {
  const model = new Leaderboards('unknown-game', session);
  services.calls.length = 0;
  model.listIfNeeded();
  model.listIfNeeded();
  // Joins the request that the first listIfNeeded started, which is why one call is counted in the
  // end.
  await expect(model.listLeaderboards()).rejects.toThrow('404');
  model.listIfNeeded();
  expect(services.calls).toHaveLength(1);
  vi.spyOn(console, 'error').mockReturnValue();
  model.listIfNeeded(true);
  // listIfNeeded returns no promise to wait for, so the calls are polled.
  await expect.poll(() => services.calls.length).toBe(2);
});
