import {
  type AuthenticatedUser,
  type AuthenticatedUserState,
  signedOutState,
  signedOutUser,
} from '@editor/account/AuthenticatedUserContext';
import { assetApi } from '@editor/services/asset';
import { userApi } from '@editor/services/user';
import { Store } from '@foundation/Store';
import { expect, it, vi } from 'vitest';
import { Courses } from './Courses';

vi.mock('@editor/services/asset', () => ({ assetApi: vi.fn() }));
vi.mock('@editor/services/user', () => ({ userApi: vi.fn() }));

it('keeps what is ticked and saved while an older answer is on its way', async () => {
  vi.useFakeTimers();
  const store = new Store({ ...signedOutState, session: { userId: 'ada' } } as AuthenticatedUserState);
  const user: AuthenticatedUser = { ...signedOutUser, store };
  const courses = new Courses(user);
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
  vi.useRealTimers();
});
