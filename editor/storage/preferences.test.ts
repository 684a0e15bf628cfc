import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it } from 'vitest';
import { insertRecentProjectFile, removeRecentProjectFile, storagePreferences } from './preferences';

it('the projects opened last come first, without those of the cloud', () => {
  const preferences = new PreferencesStore();
  const file = (fileIdentifier: string, storageProviderName = 'LocalFile') => ({
    fileMetadata: { fileIdentifier },
    storageProviderName,
  });
  for (const name of ['a', 'b', 'a']) insertRecentProjectFile(preferences, file(name));
  insertRecentProjectFile(preferences, file('c', 'Cloud'));
  expect(preferences.get(storagePreferences.recentProjectFiles)).toEqual([file('a'), file('b')]);
  removeRecentProjectFile(preferences, file('a'));
  expect(preferences.get(storagePreferences.recentProjectFiles)).toEqual([file('b')]);
});
