/*
 * Checks verifyIfIsNewVersion by calling it twice for each version on one preferences store.
 */
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { expect, it, vi } from 'vitest';
import { verifyIfIsNewVersion } from './launchedVersion';

/**
 * Vitest lifts vi.mock above the imports, so what its factory reads is hoisted too. An object lets
 * the test change the version later.
 */
const version = vi.hoisted(() => ({ current: '5.6.1' }));
vi.mock('@foundation/version', () => ({ getAppVersion: () => version.current }));

it('tells once that the version is new, but not at the first launch', () => {
  const preferences = new PreferencesStore();
  const launch = () => verifyIfIsNewVersion(preferences);
  expect([launch(), launch()]).toEqual([false, false]);
  version.current = '5.6.2';
  expect([launch(), launch()]).toEqual([true, false]);
});
