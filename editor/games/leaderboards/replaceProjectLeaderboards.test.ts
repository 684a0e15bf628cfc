/*
 * Runs replaceProjectLeaderboards against test services, once for each kind of failure. Every case
 * makes a project whose events use another game's leaderboards, lets one request fail, checks
 * which ids are reported, and then retries with these. In the end the project must use exactly two
 * leaderboards of its own, and the source game's must be unchanged.
 */
import { createCoreLibrary } from '@core/initialize';
import { action, always } from '@core/testing/writeEvents';
import { makeUser } from '@editor/account/testing/makeUser';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../../../services/handlers';
import { people } from '../../../services/people';
import { signIn } from '../../../services/testing/signIn';
import { UserGames } from '../UserGames';
import { getProjectLeaderboardIds, replaceProjectLeaderboards } from './replaceProjectLeaderboards';

const core = createCoreLibrary();
// Code that reaches the core through this global gets the same instance as the test.
vi.stubGlobal('vn', core);

const services = await startTestServices();
const sourceIds = [...services.state.leaderboards.keys()].sort();

const send = (id: string) => action('Arcade::Send', `"${id}"`);
/**
 * The action is registered before a project uses it, so that the type of its parameter is known
 * when ids are looked up in events.
 */
const arcade = new core.PlatformExtension();
arcade.setExtensionInformation('Arcade', 'Arcade', '', '', '');
arcade.addAction('Send', 'Send', '', '', '', '', '').addParameter('leaderboardId', 'Board', '', false);
core.JsPlatform.get().addNewExtension(arcade);

// When the game can't be read or registered, both leaderboards fail. When a copy fails, the other
// one still succeeds, so one error is left.
it.each([
  { refused: 'game GET /game/:id', refusal: new Refusal(500), failed: 2, text: /has a problem/ },
  {
    refused: 'game POST /game/:id',
    refusal: new Refusal(403, 'game-creation/too-many-games'),
    failed: 2,
    text: /maximum number of games/,
  },
  {
    refused: 'play POST /game/:gameId/leaderboard/action/copy',
    refusal: new Refusal(500),
    failed: 1,
    text: /has a problem/,
  },
  // The game has this copy nevertheless, and gets no second one.
  {
    refused: 'play POST /game/:gameId/leaderboard/action/copy',
    refusal: 'answer is lost',
    failed: 1,
    text: /could not be reached/,
  },
] as const)('gives a game its own leaderboards after $refused failed: $refusal', async (fault) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const session = await signIn(services, people.ben);
  const userGames = new UserGames(makeUser({ session }), new PreferencesStore());
  const project = new core.Project();
  // Its events send scores to the leaderboards of another game.
  project.load({ layouts: [{ name: 'Level', events: [always(...sourceIds.map(send))] }] });
  // Gives the project an identity of its own, by which its copies are found below.
  project.resetProjectUuid();
  const replace = (leaderboardsToReplace: string[]) =>
    replaceProjectLeaderboards({
      userGames,
      session,
      project,
      sourceGameId: 'ada-game-1',
      leaderboardsToReplace,
      onProgress: () => {},
    });
  const getBoards = (gameId: string) =>
    [...services.state.leaderboards.values()].filter((stored) => stored.gameId === gameId);
  // A deep copy, because the stored objects themselves would show any change on both sides of the
  // later comparison.
  const before = structuredClone(getBoards('ada-game-1'));

  services.failNext(fault.refused, fault.refusal);
  const errors = await replace(getProjectLeaderboardIds(project));
  expect(errors).toHaveLength(fault.failed);
  for (const { error } of errors) expect(error).toMatch(fault.text);
  const failedIds = errors.map(({ leaderboardId }) => leaderboardId);
  // A failed leaderboard keeps its old id in the events, so a retry can still find it.
  expect(getProjectLeaderboardIds(project)).toEqual(expect.arrayContaining(failedIds));

  expect(await replace(failedIds)).toEqual([]);
  const ownIds = getBoards(project.getProjectUuid()).map(({ leaderboard }) => leaderboard.id);
  // Also two after a lost answer, where a careless retry would leave three.
  expect(ownIds).toHaveLength(2);
  expect(getProjectLeaderboardIds(project).sort()).toEqual(ownIds.sort());
  expect(getBoards('ada-game-1')).toEqual(before);
  // The core's objects are released by hand.
  project.delete();
});
