import { doPolygonsOverlap, isPolygonNear, type Polygon } from '../../collisions/polygons';
import { precision } from '../../objects/PlacedObject';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import { findPlatforms, type PlatformBehavior } from './PlatformBehavior';

/** To find a wall, whatever speed and size the character has. */
const mostHalvings = 64;

/** `find` lets the character get a little into what it meets: this much farther is where it would be in the way. */
export const lookAhead = (distance: number): number => distance + Math.sign(distance) * precision;

export type PlatformTest = (platform: PlatformBehavior) => boolean;
export const isWall: PlatformTest = (platform) => platform.getPlatformType() === 'Platform';
export const isJumpThrough: PlatformTest = (platform) => platform.getPlatformType() === 'JumpThru';
export const isLadder: PlatformTest = (platform) => platform.getPlatformType() === 'Ladder';

/** The platforms around a character, and where it meets them. */
export class Surroundings {
  constructor(private readonly owner: RuntimeObject) {}

  /** What the character would collide with so far from here. `isSought` is asked while it is there. */
  find(isSought: PlatformTest = () => true, x = 0, y = 0): PlatformBehavior[] {
    const { owner } = this;
    const [startX, startY] = [owner.getX(), owner.getY()];
    owner.setPosition(startX + x, startY + y);
    const isFound: PlatformTest = (platform) => owner.collidesWith(platform.owner) && isSought(platform);
    const found = findPlatforms(owner).filter(isFound);
    owner.setPosition(startX, startY);
    return found;
  }
  meets(isSought: PlatformTest, x = 0, y = 0): boolean {
    return this.find(isSought, x, y).length > 0;
  }
  /**
   * Tells which platforms the character gets into as it moves from here, at most by `reach`. What it is inside of already,
   * it passes through. A tile map, or a custom object, can have another floor beside that.
   */
  watchEntries(reach: number): PlatformTest {
    const { owner } = this;
    const margin = reach + precision;
    const [left, top] = [owner.getLeft() - margin, owner.getTop() - margin];
    const [right, bottom] = [owner.getRight() + margin, owner.getBottom() + margin];
    const isTouched = (box: Polygon) =>
      owner.getHitBoxes().some((ownBox) => doPolygonsOverlap(ownBox, box, precision));
    const isOther = (box: Polygon) => isPolygonNear(box, left, top, right, bottom) && !isTouched(box);
    const otherBoxes = new Map<PlatformBehavior, readonly Polygon[]>();
    for (const platform of this.find((each) => !isLadder(each))) {
      const boxes = platform.owner.getHitBoxes();
      otherBoxes.set(platform, boxes.length > 1 ? boxes.filter(isOther) : []);
    }
    return (platform) => otherBoxes.get(platform)?.some(isTouched) ?? true;
  }
  /** What the feet would land on within `reach`, here or a little to the side. */
  findFloor(reach: number, x = 0): PlatformBehavior | null {
    const isEntered = this.watchEntries(Math.max(reach, Math.abs(x)));
    return this.find((platform) => !isLadder(platform) && isEntered(platform), x, reach)[0] ?? null;
  }
  findLedgesBelow(): PlatformBehavior[] {
    const below = this.find(isJumpThrough, 0, this.owner.getHeight() / 2);
    if (below.length === 0) return below;
    const passed = this.find();
    return below.filter((platform) => !passed.includes(platform));
  }
  getDepthInWalls(): number {
    return this.find(isWall).reduce((sum, { owner }) => sum + this.owner.getDepthIn(owner), 0);
  }

  /** Moves the character to where it meets what is in the way, between a free and a blocked position. */
  approach(free: number, blocked: number, place: (at: number) => void, isInTheWay: PlatformTest): void {
    // Fast path: on level ground, and at a wall, it is there already.
    place(free + Math.sign(blocked - free) * 2 * precision);
    if (this.meets(isInTheWay)) {
      place(free);
      return;
    }
    let [lastFree, firstBlocked] = [free, blocked];
    for (let left = mostHalvings; left > 0 && Math.abs(firstBlocked - lastFree) > precision; left--) {
      const middle = (lastFree + firstBlocked) / 2;
      place(middle);
      if (this.meets(isInTheWay)) firstBlocked = middle;
      else lastFree = middle;
    }
    // The last free place is a little inside of what is in the way.
    const back = Math.min(precision, Math.abs(lastFree - free));
    place(lastFree + Math.sign(free - blocked) * back);
  }
  /** Raises the character just above what is in the way here. */
  raiseAbove(most: number, isInTheWay: PlatformTest): void {
    const { owner } = this;
    const startY = owner.getY();
    this.approach(most, 0, (at) => owner.setY(startY - at), isInTheWay);
  }
}
