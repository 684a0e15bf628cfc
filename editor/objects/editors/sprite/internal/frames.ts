/** Operations on the frames of a list of sprite animations. */
import type { Direction, Sprite, SpriteAnimationList, VectorPolygon2d } from '@core/library';

export const getAllFrames = (list: SpriteAnimationList): Sprite[] =>
  list.animations.flatMap(({ directions }) => directions.flatMap(({ sprites }) => sprites));

export const getFirstFrame = (list: SpriteAnimationList): Sprite | null =>
  list.animations[0]?.directions[0]?.sprites[0] ?? null;

export function copyFramePoints(from: Sprite, to: Sprite): void {
  if (from === to) return;
  to.origin.load(from.origin.save());
  to.center.load(from.center.save());
  to.setDefaultCenterPoint(from.isDefaultCenterPoint());
  for (const name of to.points.map((point) => point.name)) to.delPoint(name);
  for (const point of from.points) to.addPoint(point);
}

export function copyFrameMasks(from: Sprite, to: Sprite): void {
  // A copy onto itself would replace the vertices, and with them the field in which one is being typed.
  if (from === to) return;
  to.setFullImageCollisionMask(from.isFullImageCollisionMask());
  to.setCustomCollisionMask(from.getCustomCollisionMask());
}

const describePoints = ({ origin, center, points, hasDefaultCenter }: Sprite) =>
  [
    hasDefaultCenter,
    ...[origin, center, ...points].map(({ name, x, y }) => JSON.stringify([name, x, y])).sort(),
  ].join();

const describeMask = (frame: Sprite) =>
  frame.hasFullImageMask
    ? null
    : JSON.stringify(
        frame.collisionMask.items.map(({ vertices }) => vertices.items.map(({ x, y }) => [x, y])),
      );

export const framesSharePoints = (frames: readonly Sprite[]): boolean =>
  new Set(frames.map(describePoints)).size <= 1;

export const framesShareMasks = (frames: readonly Sprite[]): boolean =>
  new Set(frames.map(describeMask)).size <= 1;

/** Null stands for the full image. */
export function setMaskOnAllFrames(list: SpriteAnimationList, mask: VectorPolygon2d | null): void {
  for (const frame of getAllFrames(list)) {
    frame.setFullImageCollisionMask(!mask);
    if (mask) frame.setCustomCollisionMask(mask);
  }
}

/** Whether removing these frames leaves none, and so loses a mask that the user made. */
export const losesCustomMask = (list: SpriteAnimationList, removed: readonly Sprite[]): boolean =>
  !list.adaptCollisionMaskAutomatically() &&
  removed.length === getAllFrames(list).length &&
  removed[0]?.isFullImageCollisionMask() === false;

/** Returns a function that makes frames with the points and the mask that the object, or else the direction, shares. */
function createFrameMaker(list: SpriteAnimationList, direction: Direction): (imageName: string) => Sprite {
  const first = getFirstFrame(list);
  const candidates = [first ? getAllFrames(list) : [], direction.sprites].filter(
    (frames) => frames.length > 0,
  );
  const pointsModel = candidates.find(framesSharePoints)?.[0];
  const maskModel =
    (list.adaptCollisionMaskAutomatically() && first) || candidates.find(framesShareMasks)?.[0];
  return (imageName) => {
    const frame = new vn.Sprite();
    frame.setImageName(imageName);
    if (pointsModel) copyFramePoints(pointsModel, frame);
    if (maskModel) copyFrameMasks(maskModel, frame);
    if (first?.isFullImageCollisionMask()) frame.setFullImageCollisionMask(true);
    return frame;
  };
}

function appendFrames(direction: Direction, frames: readonly Sprite[]): void {
  for (const frame of frames) {
    direction.addSprite(frame);
    frame.delete();
  }
}

export function addFrames(
  list: SpriteAnimationList,
  direction: Direction,
  imageNames: readonly string[],
): void {
  appendFrames(direction, imageNames.map(createFrameMaker(list, direction)));
}

/** An image with an `originalIndex` keeps the points and the mask of that frame. */
export function replaceFrames(
  list: SpriteAnimationList,
  direction: Direction,
  images: readonly { name: string; originalIndex?: number }[],
): void {
  const makeFrame = createFrameMaker(list, direction);
  const frames = images.map(({ name, originalIndex = -1 }) => {
    const frame = direction.sprites[originalIndex]?.clone() ?? makeFrame(name);
    frame.setImageName(name);
    return frame;
  });
  removeFrames(direction, [...direction.sprites]);
  appendFrames(direction, frames);
}

export function removeFrames(direction: Direction, frames: readonly Sprite[]): void {
  for (const frame of frames) direction.removeSprite(direction.sprites.indexOf(frame));
}

/** Each copy goes just before its original. */
export function duplicateFrames(direction: Direction, frames: readonly Sprite[]): void {
  for (const frame of frames) {
    direction.addSprite(frame);
    direction.moveSprite(direction.sprites.length - 1, direction.sprites.indexOf(frame));
  }
}

/** Puts the frames next to each other, the first of them at a position. */
export function moveFrames(direction: Direction, frames: readonly Sprite[], position: number): void {
  const { sprites } = direction;
  const target = Math.min(position, sprites.length - frames.length);
  for (const frame of frames) direction.moveSprite(sprites.indexOf(frame), sprites.length - 1);
  for (const [offset, frame] of frames.entries())
    direction.moveSprite(sprites.indexOf(frame), target + offset);
}

/** Names are unique: an animation whose name is taken gets none. */
export function addAnimation(
  list: SpriteAnimationList,
  name = '',
  imageNames: readonly string[] = [],
): Direction {
  const animation = new vn.Animation();
  if (list.animations.every((other) => other.name !== name)) animation.setName(name);
  animation.setDirectionsCount(1);
  addFrames(list, animation.getDirection(0), imageNames);
  list.addAnimation(animation);
  animation.delete();
  return list.getAnimation(list.getAnimationsCount() - 1).getDirection(0);
}
