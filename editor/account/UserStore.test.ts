import { expect, it, vi } from 'vitest';
import type { SignedInIdentity } from './Authentication';
import { makeUser } from './testing/makeUser';
import { UserStore } from './UserStore';

const as = (userId: string) => ({ session: { userId } as SignedInIdentity });

function makeStore() {
  const user = makeUser(as('ada'));
  return { user, store: new UserStore<{ games: string[] | null }>(user, { games: null }) };
}

it('shows nothing of one user to the next, also when an answer comes late', async () => {
  const { user, store } = makeStore();
  await store.load('games', async (session) => [`of ${session?.userId}`]);
  expect(store.getState().games).toEqual(['of ada']);

  let answerLate = (_games: string[]) => {};
  const loading = store.load(
    'games',
    () =>
      new Promise((resolve) => {
        answerLate = resolve;
      }),
  );
  user.store.update(as('ben'));
  expect(store.getState().games).toBeNull();
  await store.load('games', async () => ['of ben']);
  answerLate(['of ada']);
  await loading;
  expect(store.getState().games).toEqual(['of ben']);
});

it('asks once for all, and keeps what it had when a request fails', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { store } = makeStore();
  const ask = vi.fn(async () => ['a game']);
  await Promise.all([store.load('games', ask), store.load('games', ask)]);
  expect(ask).toHaveBeenCalledTimes(1);
  const failure = new Error('No connection');
  await store.load('games', () => Promise.reject(failure));
  expect(store.getState()).toEqual({ games: ['a game'], loadErrors: { games: failure } });
  await store.load('games', ask);
  expect(store.getState().loadErrors.games).toBeUndefined();
});

it('asks again for what is shown, and may be outdated, until there is an answer', async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockReturnValue();
  const { store } = makeStore();
  await store.load('games', async () => ['old']);
  const ask = vi.fn(async () => ['new']);
  ask.mockRejectedValueOnce(new Error('No connection')).mockRejectedValueOnce(new Error('No connection'));
  await store.reload('games', ask);
  await vi.advanceTimersByTimeAsync(5000);
  vi.useRealTimers();
  expect([store.getState(), ask.mock.calls.length]).toEqual([{ games: ['new'], loadErrors: {} }, 3]);
});

it('asks anew after a change, and lets nobody go on with an answer from before', async () => {
  const { store } = makeStore();
  let answerLate = (_games: string[]) => {};
  const late = new Promise<string[]>((resolve) => {
    answerLate = resolve;
  });
  const first = store.load('games', () => late);
  const second = store.reload('games', async () => ['new']);
  answerLate(['old']);
  await first;
  expect(store.getState().games).toEqual(['new']);
  await second;
});
