/*
 * Checks the version rules with one extension whose changelog has two breaking entries and one
 * without breaking text. Against installed version 1.2.0, the entry 1.1.0 lies in the past and
 * 1.3.0 is still to come.
 */
import { expect, it } from 'vitest';
import {
  formatExtensionsBreakingChanges,
  getBreakingChanges,
  getBreakingChangesText,
  isCompatibleWithEditorVersion,
} from './extensionVersions';

const extension = {
  fullName: 'Health',
  changelog: [
    { version: '1.1.0', breaking: 'old\nrules' },
    { version: '1.3.0', breaking: 'new rules' },
    { version: '1.4.0' },
  ],
};

it('reports what an update breaks, and what earlier ones broke', () => {
  expect(getBreakingChanges('1.2.0', extension)).toEqual([{ version: '1.3.0', changes: 'new rules' }]);
  expect(getBreakingChangesText('1.2.0', extension)).toBe('- 1.1.0\n  old\n  rules\n');
  expect(
    formatExtensionsBreakingChanges(new Map([[extension, getBreakingChanges('1.2.0', extension)]])),
  ).toBe('- Health\n  new rules\n');
});

it('counts every breaking change when the installed version says nothing', () => {
  // `1.2` lacks the third number that semver requires, so nothing can be compared with it and both
  // breaking entries count as newer.
  expect(getBreakingChanges('1.2', extension).map(({ version }) => version)).toEqual(['1.1.0', '1.3.0']);
  expect(getBreakingChangesText('1.2', extension)).toBe('');
});

// The beta only fits because prereleases are included; an empty or absent range accepts any
// editor.
it.each([
  ['5.6.287', '>=5.5.0', true],
  ['5.6.287-beta.1', '>=5.5.0', true],
  ['5.4.0', '>=5.5.0', false],
  ['5.4.0', '', true],
  ['5.4.0', undefined, true],
])('editor %s fits the range %s: %s', (version, range, isCompatible) => {
  expect(isCompatibleWithEditorVersion(version, range)).toBe(isCompatible);
});
