import type { RuntimeBehavior, RuntimeScene } from '@runtime/engine';

/**
 * The seconds of this frame for objects that one simulation moves. If the time scales of their layers differ, the
 * fastest layer counts.
 */
export function getSharedTime(scene: RuntimeScene, movers: Iterable<RuntimeBehavior>): number {
  let longest = -1;
  for (const { owner } of movers) longest = Math.max(longest, owner.getElapsedTime());
  return (longest < 0 ? scene.getElapsedTime() : longest) / 1000;
}
