import { doPolygonsOverlap, isPolygonNear, type Polygon } from '../../collisions/polygons';
import { precision } from '../../objects/PlacedObject';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import { findPlatforms, type PlatformBehavior } from './PlatformBehavior';

/** To find a wall, whatever speed and size the character has. */
const mostHalvings = 64;

/** `findColliding` lets the character get a little into what it meets: this much farther is where it would be in the way. */
export const lookAhead = (distance: number): number => distance + Math.sign(distance) * precision;

export const isWall = (platform: PlatformBehavior): boolean => platform.getPlatformType() === 'Platform';
export const isJumpThrough = (platform: PlatformBehavior): boolean =>
  platform.getPlatformType() === 'JumpThru';
export const isLadder = (platform: PlatformBehavior): boolean => platform.getPlatformType() === 'Ladder';

/** The platforms around a character, and where it meets them. */
export class Surroundings {
  constructor(private readonly owner: RuntimeObject) {}

  /** What the character would collide with a little lower. `isSought` is asked while it is there. */
  findColliding(lower = 0, isSought = (_platform: PlatformBehavior) => true): PlatformBehavior[] {
    const { owner } = this;
    const startY = owner.getY();
    owner.setY(startY + lower);
    const near = findPlatforms(
      owner.container,
      owner.getLeft(),
      owner.getTop(),
      owner.getRight(),
      owner.getBottom(),
    );
    const colliding = near.filter((platform) => owner.collidesWith(platform.owner) && isSought(platform));
    owner.setY(startY);
    return colliding;
  }
  /**
   * Tells which platforms the character gets into as it moves from here, at most by `reach`. What it is inside of already,
   * it passes through. A tile map, or a custom object, can have another floor beside that.
   */
  watchEntries(reach: number): (platform: PlatformBehavior) => boolean {
    const { owner } = this;
    const margin = reach + precision;
    const [left, top] = [owner.getLeft() - margin, owner.getTop() - margin];
    const [right, bottom] = [owner.getRight() + margin, owner.getBottom() + margin];
    const isTouched = (box: Polygon) =>
      owner.getHitBoxes().some((ownBox) => doPolygonsOverlap(ownBox, box, precision));
    const isOther = (box: Polygon) => isPolygonNear(box, left, top, right, bottom) && !isTouched(box);
    const otherBoxes = new Map<PlatformBehavior, readonly Polygon[]>();
    for (const platform of this.findColliding(0, (each) => !isLadder(each))) {
      const boxes = platform.owner.getHitBoxes();
      otherBoxes.set(platform, boxes.length > 1 ? boxes.filter(isOther) : []);
    }
    return (platform) => otherBoxes.get(platform)?.some(isTouched) ?? true;
  }
  findFloor(reach: number): PlatformBehavior | null {
    const isEntered = this.watchEntries(reach);
    return this.findColliding(reach, (platform) => !isLadder(platform) && isEntered(platform))[0] ?? null;
  }
  findLedgesBelow(): PlatformBehavior[] {
    const below = this.findColliding(this.owner.getHeight() / 2, isJumpThrough);
    if (below.length === 0) return below;
    const passed = this.findColliding();
    return below.filter((platform) => !passed.includes(platform));
  }
  getDepthInWalls(): number {
    return this.findColliding(0, isWall).reduce((sum, { owner }) => sum + this.owner.getDepthIn(owner), 0);
  }
  /** Whether something would be in the way that far to the right. */
  isBeside(x: number, isSought: (platform: PlatformBehavior) => boolean): boolean {
    const { owner } = this;
    const startX = owner.getX();
    owner.setX(startX + x);
    const isFound = this.findColliding(0, isSought).length > 0;
    owner.setX(startX);
    return isFound;
  }

  /** Moves the character to where it meets what is in the way, between a free and a blocked position. */
  approach(
    free: number,
    blocked: number,
    place: (at: number) => void,
    isInTheWay: (platform: PlatformBehavior) => boolean,
  ): void {
    let [lastFree, firstBlocked] = [free, blocked];
    for (let left = mostHalvings; left > 0 && Math.abs(firstBlocked - lastFree) > precision; left--) {
      const middle = (lastFree + firstBlocked) / 2;
      place(middle);
      if (this.findColliding().some(isInTheWay)) firstBlocked = middle;
      else lastFree = middle;
    }
    // That is a little into it.
    const back = Math.min(precision, Math.abs(lastFree - free));
    place(lastFree + Math.sign(free - blocked) * back);
  }
}
