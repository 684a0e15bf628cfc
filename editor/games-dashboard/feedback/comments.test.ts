/*
 * Checks how comments are filtered, grouped, labelled and averaged, and which ones the comment
 * endpoint's `answer` lets through. The helpers build small comments whose ids say what is special
 * about them, so most expectations can compare ids alone. The last two tests pass raw answers
 * through `answer`, one of them on to the grouping, since the list relies on what it accepts.
 */
import { type GameComment, playApi } from '@editor/services/play';
import { expect, it } from 'vitest';
import {
  filterComments,
  findBuild,
  gamePage,
  getAverageRatingRows,
  getBuildLabel,
  groupComments,
} from './comments';

/**
 * By default an unread comment on the game page: it has neither `buildId` nor `processedAt`. The
 * dates lie well inside a month, so no time zone moves them into another.
 */
const make = (id: string, more: Partial<GameComment> = {}): GameComment => ({
  id,
  gameId: 'game',
  type: 'FEEDBACK',
  createdAt: '2026-05-04T12:00:00Z',
  ...more,
});
const getIds = (comments: readonly GameComment[]) => comments.map(({ id }) => id);

const comments = [
  make('new on game'),
  make('new on build', { buildId: 'b1' }),
  make('read on build', { buildId: 'b1', processedAt: '2026-05-05' }),
  make('older', { createdAt: '2026-04-10T12:00:00Z', processedAt: '2026-05-05' }),
];

// The last row combines both conditions: "read on build" has the right place but is dropped for
// its `processedAt`.
it.each([
  { place: '', isUnreadOnly: false, ids: ['new on game', 'new on build', 'read on build', 'older'] },
  { place: gamePage, isUnreadOnly: false, ids: ['new on game', 'older'] },
  { place: 'b1', isUnreadOnly: true, ids: ['new on build'] },
])('shows the comments on "$place", unread only: $isUnreadOnly', ({ ids, ...filter }) =>
  expect(getIds(filterComments(comments, filter))).toEqual(ids),
);

it('groups comments in their order', () => {
  expect(groupComments(comments, 'month').map((group) => [group.key, group.comments.length])).toEqual([
    ['May 2026', 3],
    ['April 2026', 1],
  ]);
  // The game page comes first because its first comment does, and "older" joins that group
  // although comments on a build lie between.
  const groups = groupComments(comments, 'export').map((group) => [group.key, getIds(group.comments)]);
  expect(groups).toEqual([
    [gamePage, ['new on game', 'older']],
    ['b1', ['new on build', 'read on build']],
  ]);
});

it('names exports, also those that are gone or not loaded yet', () => {
  // The name has 16 characters, one more than a shortened label keeps, so the cut falls just
  // before the 6.
  const builds = [
    { id: 'b1-2', name: 'Spring update 26', gameId: '', type: 'web-build', status: 'complete' },
  ] as const;
  const getLabel = (id: string, ...options: [{ shorten: boolean }?]) =>
    getBuildLabel(findBuild(id, [...builds]), ...options);
  expect(getLabel('b1-2')).toBe('Spring update 26 (b1-...)');
  expect(getLabel('b1-2', { shorten: true })).toBe('Spring update 2... (b1-...)');
  expect(getLabel('b2-2')).toBe('b2-... (deleted)');
  // Null means not loaded yet, so the export must not be called deleted.
  expect(getBuildLabel(findBuild('b1-2', null))).toBe('b1-...');
});

it('averages the ratings that it knows', () => {
  const rate = (fun: number, version = 1) =>
    make('rated', { ratings: { version: version as 1, sound: 1, visuals: 2, fun, easeOfUse: 4 } });
  const rows = getAverageRatingRows([rate(3), rate(8), rate(100, 2), make('unrated')]);
  // Fun is (3 + 8) / 2 = 5.5. The 100 of version 2 would have made it 37.
  expect(rows.map(({ value }) => value)).toEqual([1, 2, 5.5, 4]);
  // No known rating must give no rows, not 0 / 0.
  expect(getAverageRatingRows([make('unrated'), rate(5, 2)])).toEqual([]);
});

it('takes the dates of comments in milliseconds, too', () => {
  // Months count from 0 here, so 4 is May.
  const answer = [make('one', { createdAt: Date.UTC(2026, 4, 4) })];
  const listed = playApi.endpoints['GET /game/:id/comment'].answer(answer, null);
  expect(groupComments(listed, 'month')).toEqual([{ key: 'May 2026', comments: answer }]);
});

it('leaves out comments that would break the list, and keeps ratings of later versions', () => {
  // Holds both ends of the range and a fraction, all of which must pass.
  const ratings = { version: 1, sound: 0, visuals: 2.5, fun: 10, easeOfUse: 4 } as const;
  const good = [
    make('plain', { text: 'Fun!', playerId: undefined, ratings }),
    make('guest', { ...({ text: null, contact: null, ratings: null } as object) }),
    make('later', { ratings: { version: 2, stars: 5 } as never }),
  ];
  // Each entry spoils one field of an otherwise valid comment, so that field alone must get it
  // dropped.
  const bad: object[] = [
    { text: { toString: 1 } },
    { text: 'x'.repeat(1e6) },
    { playerName: ['Ada'] },
    { contact: {} },
    { buildId: 7 },
    { ratings: { ...ratings, fun: {} } },
    { ratings: { ...ratings, fun: undefined } },
    { ratings: { ...ratings, fun: 1e9 } },
  ];
  // One bad comment must not cost the user the good ones in the same answer.
  const answer = [...good, ...bad.map((more) => make('bad', more))];
  const listed = playApi.endpoints['GET /game/:id/comment'].answer(answer, null);
  expect(getIds(listed)).toEqual(['plain', 'guest', 'later']);
});
