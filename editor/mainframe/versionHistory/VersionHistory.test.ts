/*
 * Checks the two pure functions behind the history: merging a page into the listed versions, and
 * grouping by day.
 */
import { expect, it } from 'vitest';
import { groupByDay, mergeVersions } from './VersionHistory';

/**
 * The time doubles as the id, so entries with an equal time are one version to the merge.
 */
const at = (createdAt: string, label?: string) => ({ id: createdAt, createdAt, ...(label && { label }) });

it('merges what a page brings, newest first, with the latest names', () => {
  const listed = [at('2026-03-02T10:00:00Z'), at('2026-03-01T10:00:00Z')];
  const page = [at('2026-03-03T10:00:00Z'), at('2026-03-02T10:00:00Z', 'Jam')];
  expect(mergeVersions(listed, page)).toEqual([page[0], page[1], listed[1]]);
  expect(mergeVersions(listed, [])).toEqual(listed);
});

it('groups versions by the days of the user', () => {
  // Built from local parts, so the expected days hold in whatever time zone the test runs.
  const late = new Date(2026, 2, 2, 23, 59).toISOString();
  const early = new Date(2026, 2, 2, 0, 1).toISOString();
  const before = new Date(2026, 2, 1, 23, 59).toISOString();
  expect(groupByDay([late, early, before].map((time) => at(time)))).toEqual([
    { day: new Date(2026, 2, 2).getTime(), versions: [at(late), at(early)] },
    { day: new Date(2026, 2, 1).getTime(), versions: [at(before)] },
  ]);
});
