import * as path from 'pathe';
import { expect, it, vi } from 'vitest';
import { setupLocalResourcesWatcher } from './setupLocalResourcesWatcher';

const channels = vi.hoisted(() => ({ on: vi.fn(() => () => {}), invoke: vi.fn(async () => '1') }));
vi.mock('@foundation/optionalRequire', () => ({
  optionalRequire: (name: string) => (name === 'path' ? path : channels),
}));

it('reports the files of a copied folder together, and each once', () => {
  vi.useFakeTimers();
  const reports: string[] = [];
  const stop = setupLocalResourcesWatcher({
    fileIdentifier: '/game/game.json',
    callback: ({ identifier }) => reports.push(identifier),
  });
  const [[, onChange]] = channels.on.mock.calls as unknown as [[string, (path: string) => void]];
  // The first change starts the 200 ms timer and later ones don't restart it: after three steps of
  // 50 ms, nothing is reported yet.
  for (const file of ['a.png', 'b.png', 'a.png']) {
    onChange(`/game/art/${file}`);
    vi.advanceTimersByTime(50);
  }
  expect(reports).toEqual([]);
  vi.advanceTimersToNextTimer();
  expect(reports).toEqual(['art/a.png', 'art/b.png']);

  // Stopping drops a change that is still waiting.
  onChange('/game/art/c.png');
  stop();
  vi.runAllTimers();
  expect(reports).toHaveLength(2);
});
