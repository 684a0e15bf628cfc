/*
 * Checks how ids are gathered into one game: each remembered version points to the first one, and
 * two ids match when they lead to the same first id. It also checks that the limit on versions
 * works for each game by itself.
 */
import { Project } from '@core/library';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, test } from 'vitest';
import { isOfAnotherProject, isSameGame, rememberGameVersion } from './gameVersions';

test('a chat goes on in all versions that the creator panel makes of a game, and in no other game', () => {
  const preferences = new PreferencesStore();
  rememberGameVersion(preferences, 'first', 'second');
  rememberGameVersion(preferences, 'second', 'third');
  // The user has undone both changes, and made another one.
  rememberGameVersion(preferences, 'first', 'other');
  const project = new Project();
  // Takes a chat about gameId while the project openId is open.
  const isRefused = (gameId: string, openId: string) => {
    project.setProjectUuid(openId);
    return isOfAnotherProject({ preferences }, { gameId }, project);
  };
  expect(['first', 'second', 'third', 'other'].filter((id) => isRefused(id, 'third'))).toEqual([]);
  expect(isRefused('third', 'first')).toBe(false);
  expect(isRefused('first', 'elsewhere')).toBe(true);
  expect(isOfAnotherProject({ preferences }, { gameId: 'first' }, null)).toBe(true);
});

test('many versions of one game push out its own early ones, and none of another game', () => {
  const preferences = new PreferencesStore();
  rememberGameVersion(preferences, 'quiet', 'quiet 1');
  for (let version = 0; version < 300; version++)
    rememberGameVersion(preferences, version ? `busy ${version - 1}` : 'busy', `busy ${version}`);
  expect(isSameGame(preferences, 'quiet', 'quiet 1')).toBe(true);
  // With at most 200 versions kept, 'busy 100' to 'busy 299' remain. 'busy 1' is forgotten, so it
  // counts as its own first version and no longer matches 'busy'.
  const versions = ['busy 299', 'busy 200', 'busy 1'];
  expect(versions.map((id) => isSameGame(preferences, 'busy', id))).toEqual([true, true, false]);
});
