/** How pending builds are followed, and what is said of them meanwhile. */
import { type Build, buildApi, startBuild } from '@editor/services/build';
import type { Session } from '@editor/services/makeServiceClient';
import { NotLoggedInError, WebApiError } from '@foundation/services/WebApiError';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BuildsWatcher } from './BuildsWatcher';
import { setBuildClock } from './buildClock';
import { getBuildLabel, isOldBuild } from './buildLabels';
import { getTimeLeft } from './buildTypeMetadata';
import { orderBuild } from './orderBuild';

// Vitest hoists this call above the imports, so the modules under test receive the mocked build
// service as well and no request leaves the tests.
vi.mock('@editor/services/build');

const minute = 60_000;
const session = {} as Session;
/**
 * The fields of more are spread last and win over the defaults even when undefined, so updatedAt:
 * undefined gives a build without an update time. Both times are read when makeBuild is called.
 */
const makeBuild = (id: string, more: Partial<Build> = {}): Build => ({
  id,
  gameId: 'moon',
  type: 'web-build',
  status: 'pending',
  createdAt: Date.now(),
  updatedAt: Date.now(),
  ...more,
});

beforeEach(() => {
  // Date.now() is faked too and moves with the timers alone, which keeps the ages computed below
  // exact.
  vi.useFakeTimers();
  vi.spyOn(console, 'info').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('follows what is pending until it is done, whatever the connection does', async () => {
  // Each request takes the next answer from the queue of its build. The builds done and forgotten
  // have no queue because no request is expected for them: one is complete, the other was created
  // 31 minutes ago.
  const answers: Record<string, (Build | Error)[]> = {
    web: [new TypeError('Failed to fetch'), makeBuild('web'), makeBuild('web', { status: 'complete' })],
    deleted: [new WebApiError('The service', 404, null, null)],
  };
  const asked: string[] = [];
  vi.mocked(buildApi).mockImplementation((async (_: string, { path }: { path: { id: string } }) => {
    // Noted before the answer is looked up, so a request without a queued answer shows up in asked
    // as well.
    asked.push(path.id);
    const answer = answers[path.id]!.shift()!;
    if (answer instanceof Error) throw answer;
    return answer;
  }) as never);
  const updates: string[] = [];
  new BuildsWatcher().start({
    builds: [
      makeBuild('web'),
      makeBuild('deleted'),
      makeBuild('done', { status: 'complete' }),
      makeBuild('forgotten', { createdAt: Date.now() - 31 * minute, updatedAt: undefined }),
    ],
    session,
    onBuildUpdated: ({ id, status }) => updates.push(`${id} ${status}`),
    onBuildDeleted: ({ id }) => updates.push(`${id} is gone`),
  });
  await vi.advanceTimersByTimeAsync(minute);
  // web is asked three times: after the failed fetch, after pending, and a last time that brings
  // complete. deleted is asked once, since a 404 ends the following and is reported as a deletion.
  expect(asked).toEqual(['web', 'deleted', 'web', 'web']);
  expect(updates).toEqual(['deleted is gone', 'web pending', 'web complete']);
});

it('asks nothing about the builds of a user who has left', async () => {
  // The reset drops the calls and answers of the test before, so the count of 1 below covers this
  // test alone.
  vi.mocked(buildApi).mockReset().mockRejectedValue(new NotLoggedInError());
  const builds = [makeBuild('web')];
  new BuildsWatcher().start({ builds, session, onBuildUpdated() {}, onBuildDeleted() {} });
  await vi.advanceTimersByTimeAsync(minute);
  expect(buildApi).toHaveBeenCalledTimes(1);
});

it('follows what was just ordered on a computer whose clock is wrong', async () => {
  // The service's time is 45 minutes behind this computer. Compared directly, the new build would
  // look older than the 31 minutes after which one is no longer followed.
  const now = Date.now() - 45 * minute;
  const ordered = makeBuild('web', { createdAt: now, updatedAt: now });
  vi.mocked(buildApi)
    .mockReset()
    .mockResolvedValue([] as never);
  vi.mocked(startBuild).mockResolvedValue(ordered);
  const order = { gameId: 'moon', key: 'key', gameName: 'Moon', gameVersion: '1', payWithCredits: false };
  const build = await orderBuild(session, { type: 'web-build' }, order);
  expect(getTimeLeft(build).state).toBe('in progress');
  vi.mocked(buildApi).mockResolvedValue({ ...ordered, status: 'complete' } as never);
  const onBuildUpdated = vi.fn();
  new BuildsWatcher().start({ builds: [build], session, onBuildUpdated, onBuildDeleted() {} });
  await vi.advanceTimersByTimeAsync(minute);
  expect(onBuildUpdated).toHaveBeenCalledTimes(1);
  // A build created at the local time tells the build clock that there is no difference any more,
  // because the tests below count from Date.now().
  setBuildClock({ ...ordered, createdAt: Date.now() });
});

// The age counts from updatedAt. 60 % after 3 seconds fits an expected length of 5 seconds; 7
// seconds is past that, and 11 is past the limit for waiting.
it.each([
  [3, { state: 'in progress', progress: 60, minutes: 0 }],
  [7, { state: 'finishing' }],
  [11, { state: 'timed out' }],
])('says what a web build shows after %d seconds', (seconds, shown) =>
  expect(getTimeLeft(makeBuild('web', { updatedAt: Date.now() - seconds * 1000 }))).toEqual(shown),
);

it('names builds after their game and date, and knows which packages are gone', () => {
  // Months count from 0, so 4 is May and gives 05 in the label. The date is built in local time,
  // as the expected label is.
  const updatedAt = new Date(2024, 4, 1, 10, 20, 30).getTime();
  const build = makeBuild('web', { updatedAt });
  expect(getBuildLabel(build, { gameName: 'My Super Game' })).toBe('my-super-game-2024-05-01-10-20-30');
  expect(getBuildLabel({ ...build, name: 'For the fair' }, { gameName: 'My Super Game' })).toBe(
    'For the fair',
  );
  // Exactly seven days is already old for a cordova-build, and one minute less is not. A web-build
  // of the same age doesn't count as old.
  const aWeekAgo = Date.now() - 7 * 24 * 60 * minute;
  expect(isOldBuild(makeBuild('apk', { type: 'cordova-build', updatedAt: aWeekAgo }))).toBe(true);
  expect(isOldBuild(makeBuild('apk', { type: 'cordova-build', updatedAt: aWeekAgo + minute }))).toBe(false);
  expect(isOldBuild(makeBuild('web', { updatedAt: aWeekAgo }))).toBe(false);
});
