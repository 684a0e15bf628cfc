import type { Spine } from '@esotericsoftware/spine-pixi-v8';

/** Around what a skeleton shows, from its origin. */
export interface SkeletonBox {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** The box of an object without a skeleton. */
export const placeholderBox: SkeletonBox = { x: -128, y: -128, width: 256, height: 256 };

export function measureSkeleton({ skeleton }: Spine): SkeletonBox {
  const box = skeleton.getBoundsRect();
  // Some skeletons show nothing until they have a skin.
  return box.width > 0 && box.height > 0 ? box : placeholderBox;
}

/** Returns false when the skeleton has no such skin. An empty name is the default skin, which not all have. */
export function trySkin({ skeleton }: Spine, name: string): boolean {
  const skin = skeleton.data.findSkin(name || 'default');
  if (!skin) return !name;
  skeleton.setSkin(skin);
  skeleton.setSlotsToSetupPose();
  return true;
}

/** The animation that an instance starts with. */
export const getInitialAnimationIndex = (index: number, count: number): number =>
  Number.isInteger(index) ? Math.max(0, Math.min(index, count - 1)) : 0;
