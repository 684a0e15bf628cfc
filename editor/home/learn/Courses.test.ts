import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { assetApi } from '@editor/services/asset';
import { userApi } from '@editor/services/user';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { homePreferences } from '../preferences';
import { Courses } from './Courses';

vi.mock('@editor/services/asset', () => ({ assetApi: vi.fn() }));
vi.mock('@editor/services/user', () => ({ userApi: vi.fn() }));

const makeAda = () => makeUser({ session: { userId: 'ada' } as AuthenticatedUserState['session'] });
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('keeps what is ticked and saved while an older answer is on its way', async () => {
  const courses = new Courses(makeAda(), new PreferencesStore());
  vi.mocked(userApi).mockResolvedValue({ progress: [] } as never);
  vi.mocked(assetApi).mockResolvedValueOnce([] as never);
  await courses.fetchContent('design');

  let answer = (_chapters: never) => {};
  const chapters = new Promise<never>((resolve) => {
    answer = resolve;
  });
  vi.mocked(assetApi).mockReturnValueOnce(chapters);
  const loading = courses.fetchContent('design');
  courses.completeTask('design', { chapterId: 'first', taskIndex: 2, isDone: true });
  await vi.advanceTimersByTimeAsync(500);
  expect(userApi).toHaveBeenLastCalledWith('PUT /course/:id/progress', expect.anything());
  answer([] as never);
  await loading;
  expect(courses.store.getState().contents.design?.progress).toEqual([
    { chapterId: 'first', completedTasks: [2] },
  ]);
});

it('adds its ticks to those from another computer, however long a request takes', async () => {
  let progress = [{ chapterId: 'first', completedTasks: [0] }];
  let latencyMs = 0;
  vi.mocked(assetApi).mockResolvedValueOnce([] as never);
  vi.mocked(userApi).mockImplementation((async (endpoint: string, { body }: { body: { progress: [] } }) => {
    const answer = { progress };
    if (latencyMs > 0) await new Promise((resolve) => setTimeout(resolve, latencyMs));
    if (endpoint.startsWith('PUT')) ({ progress } = body);
    return answer;
  }) as never);
  const courses = new Courses(makeAda(), new PreferencesStore());
  await courses.fetchContent('design');
  progress = [{ chapterId: 'first', completedTasks: [0, 1] }];
  latencyMs = 2000;
  courses.completeTask('design', { chapterId: 'first', taskIndex: 2, isDone: true });
  await vi.advanceTimersByTimeAsync(500);
  latencyMs = 0;
  courses.completeTask('design', { chapterId: 'first', taskIndex: 3, isDone: true });
  await vi.advanceTimersByTimeAsync(3000);
  expect(progress).toEqual([{ chapterId: 'first', completedTasks: [0, 1, 2, 3] }]);
  expect(courses.store.getState().contents.design?.progress).toEqual(progress);
});

it('keeps the answer to its latest request, whichever comes last', async () => {
  const courses = new Courses(makeAda(), new PreferencesStore());
  vi.mocked(userApi).mockResolvedValue({ progress: [] } as never);
  const chapters = (isLocked: boolean) => [{ id: 'first', isLocked }] as never;
  let answer = () => {};
  const early = new Promise<never>((resolve) => {
    answer = () => resolve(chapters(true));
  });
  vi.mocked(assetApi).mockReturnValueOnce(early).mockResolvedValueOnce(chapters(false));
  const loading = courses.fetchContent('design');
  await courses.fetchContent('design');
  answer();
  await loading;
  expect(courses.store.getState().contents.design?.chapters).toEqual(chapters(false));
});

it('keeps what could not be saved for the next start, for the user who ticked it', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const preferences = new PreferencesStore();
  vi.mocked(assetApi).mockResolvedValue([] as never);
  vi.mocked(userApi).mockResolvedValueOnce({ progress: [] } as never);
  const user = makeAda();
  const courses = new Courses(user, preferences);
  await courses.fetchContent('design');
  vi.mocked(userApi).mockRejectedValue(new Error('No connection'));
  courses.completeTask('design', { chapterId: 'first', taskIndex: 2, isDone: true });
  await vi.advanceTimersByTimeAsync(500);
  vi.mocked(userApi).mockResolvedValue({ progress: [] } as never);
  user.store.update({ session: { userId: 'ben' } as never });
  await courses.fetchContent('design');
  expect(courses.store.getState().contents.design?.progress).toEqual([]);

  const next = new Courses(makeAda(), preferences);
  await next.fetchContent('design');
  const progress = [{ chapterId: 'first', completedTasks: [2] }];
  expect(next.store.getState().contents.design?.progress).toEqual(progress);
  await vi.advanceTimersByTimeAsync(500);
  expect(userApi).toHaveBeenLastCalledWith(
    'PUT /course/:id/progress',
    expect.objectContaining({ body: { progress } }),
  );
  expect(preferences.get(homePreferences.unsavedCourseTasks)).toEqual({});
});

it('asks once how far the user has come in a course, and loads no course that is not begun', async () => {
  const progress = [{ chapterId: 'first', completedTasks: [2] }];
  vi.mocked(assetApi)
    .mockReset()
    .mockResolvedValue([] as never);
  vi.mocked(userApi)
    .mockReset()
    .mockResolvedValueOnce({ progress } as never)
    .mockResolvedValueOnce({ progress: [] } as never);
  const courses = new Courses(makeAda(), new PreferencesStore());
  await courses.fetchBegunContents(['design', 'art']);
  await courses.fetchBegunContents(['design', 'art']);
  expect(courses.store.getState().contents).toEqual({ design: { chapters: [], progress } });
  expect(userApi).toHaveBeenCalledTimes(2);
  expect(assetApi).toHaveBeenCalledTimes(1);
});

it('asks again for a course that is paid for and still locked, but not for ever', async () => {
  const user = makeAda();
  const courses = new Courses(user, new PreferencesStore());
  const course = { id: 'design', specializationId: 'game-design' };
  const [locked, unlocked] = [true, false].map((isLocked) => [{ ...course, isLocked }] as never);
  vi.mocked(assetApi).mockReset().mockResolvedValue(locked!);
  await courses.fetchCourses();
  const purchase = { productId: 'design', createdAt: new Date().toISOString() };
  user.store.update({ coursePurchases: [purchase] as never });
  await vi.advanceTimersByTimeAsync(1000);
  vi.mocked(assetApi).mockResolvedValue(unlocked!);
  await vi.advanceTimersByTimeAsync(1000);
  expect(courses.store.getState().courses).toEqual(unlocked);

  vi.mocked(assetApi).mockClear().mockResolvedValue(locked!);
  user.store.update({ coursePurchases: [purchase, purchase] as never });
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(vi.mocked(assetApi).mock.calls.length).toBeLessThan(10);
});

it('unlocks what was bought although an older answer comes late, and the next one gets lost', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const user = makeAda();
  const courses = new Courses(user, new PreferencesStore());
  const answerWith = (isLocked: boolean) => [{ id: 'design', isLocked }] as never;
  vi.mocked(assetApi).mockReset().mockResolvedValueOnce(answerWith(true));
  await courses.fetchCourses();
  let answer = (_courses: never) => {};
  const late = new Promise<never>((resolve) => {
    answer = resolve;
  });
  vi.mocked(assetApi)
    .mockReturnValueOnce(late)
    .mockRejectedValueOnce(new Error('No connection'))
    .mockResolvedValueOnce(answerWith(false));
  void courses.fetchCourses();
  user.store.update({ bundlePurchases: [{ id: 'new' }] as never });
  answer(answerWith(true));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(courses.store.getState().courses).toEqual(answerWith(false));
});
