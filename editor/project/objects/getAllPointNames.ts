import type { SpriteAnimationList } from '@core/library';
import { mapFor, mapVector } from '../mapFor';

/** Returns the distinct names of the custom points of all frames, in order of first appearance. */
export function getAllPointNames(animations: SpriteAnimationList): string[] {
  const names = mapFor(0, animations.getAnimationsCount(), (index) => animations.getAnimation(index))
    .flatMap((animation) => mapFor(0, animation.getDirectionsCount(), (at) => animation.getDirection(at)))
    .flatMap((direction) => mapFor(0, direction.getSpritesCount(), (at) => direction.getSprite(at)))
    .flatMap((sprite) => mapVector(sprite.getAllNonDefaultPoints(), (point) => point.getName()));
  return [...new Set(names)];
}
