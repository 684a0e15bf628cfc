import { Project } from '@core/library';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, test } from 'vitest';
import { isOfAnotherProject, rememberGameVersion } from './gameVersions';

test('a chat goes on in all versions that the creator panel makes of a game, and in no other game', () => {
  const preferences = new PreferencesStore();
  rememberGameVersion(preferences, 'first', 'second');
  rememberGameVersion(preferences, 'second', 'third');
  // The user has undone both changes, and made another one.
  rememberGameVersion(preferences, 'first', 'other');
  const project = new Project();
  const isRefused = (gameId: string, openId: string) => {
    project.setProjectUuid(openId);
    return isOfAnotherProject({ preferences }, { gameId }, project);
  };
  expect(['first', 'second', 'third', 'other'].filter((id) => isRefused(id, 'third'))).toEqual([]);
  expect(isRefused('third', 'first')).toBe(false);
  expect(isRefused('first', 'elsewhere')).toBe(true);
  expect(isOfAnotherProject({ preferences }, { gameId: 'first' }, null)).toBe(true);
});
