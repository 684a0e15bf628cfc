import { expect, test, vi } from 'vitest';
import { playScene } from '../testing/playScene';

test('the next scene waits for events that were lost on their way', async () => {
  const { game } = await playScene([], [], {
    data: { properties: { sceneResourcesPreloading: 'never' }, layouts: [{ name: 'Cave' }] },
  });
  const stack = game.getSceneStack();
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  vi.useFakeTimers();
  game.resources.loadEvents = vi.fn(async () => {}).mockRejectedValueOnce(new Error('offline'));
  stack.replace('Cave');
  await vi.advanceTimersByTimeAsync(1000);
  expect([stack.isLoading(), stack.getCurrentScene()?.getName()]).toEqual([true, 'Scene']);
  await vi.advanceTimersByTimeAsync(2000);
  expect([stack.isLoading(), stack.getCurrentScene()?.getName()]).toEqual([false, 'Cave']);
  vi.useRealTimers();
});
