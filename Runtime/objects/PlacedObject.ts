import { getAngleDifference, toDegrees, toRadians } from '../angles';
import {
  castRay,
  doPolygonsOverlap,
  getSeparations,
  isPointInPolygon,
  type Polygon,
  type Separation,
} from '../collisions/polygons';
import type { Bounded } from '../collisions/SpatialGrid';
import { type Bounds, getBounds } from './sceneCoordinates';

/**
 * In pixels: objects that only get this deep into each other don't collide. That is more than the rounding errors of their
 * positions, also with physics, and so little that who pushes slowly against a wall touches it in each frame.
 */
export const precision = 5e-4;

/** The position, size and hit boxes of an object. It rotates around its center. */
export abstract class PlacedObject implements Bounded {
  static readonly notSaved: readonly string[] = [
    'areHitBoxesOutdated',
    'isRectangle',
    'hitBoxes',
    'left',
    'top',
    'right',
    'bottom',
  ];

  x = 0;
  y = 0;
  angle = 0;

  private areHitBoxesOutdated = true;
  /** The hit box is the image itself, unrotated. */
  private isRectangle = false;
  private hitBoxes: Polygon[] = [];
  private left = 0;
  private top = 0;
  private right = 0;
  private bottom = 0;

  /** Call after any visual change. */
  abstract markChanged(): void;
  /** Only the position or the angle changed. */
  protected abstract markMoved(): void;
  /** Call after any change of the size or the hit boxes. */
  protected markResized(): void {
    this.areHitBoxesOutdated = true;
    this.markChanged();
  }
  /** Call after a change of the position or the angles alone. */
  protected markPlaced(): void {
    this.areHitBoxesOutdated = true;
    this.markMoved();
  }

  // --- Position

  getX(): number {
    return this.x;
  }
  getY(): number {
    return this.y;
  }
  setX(x: number): void {
    if (x === this.x) return;
    this.x = x;
    this.markPlaced();
  }
  setY(y: number): void {
    if (y === this.y) return;
    this.y = y;
    this.markPlaced();
  }
  setPosition(x: number, y: number): void {
    if (x === this.x && y === this.y) return;
    this.x = x;
    this.y = y;
    this.markPlaced();
  }
  /** Only changes when what it shows moves. A tile map that grows at the left has another position, but its tiles stay. */
  getContentPosition(): { x: number; y: number } {
    return { x: this.x, y: this.y };
  }
  /** The left side of the image before it is rotated. */
  getDrawableX(): number {
    return this.x - this.getOriginX();
  }
  getDrawableY(): number {
    return this.y - this.getOriginY();
  }
  getCenterXInScene(): number {
    return this.getDrawableX() + this.getCenterX();
  }
  getCenterYInScene(): number {
    return this.getDrawableY() + this.getCenterY();
  }
  setCenterXInScene(x: number): void {
    this.setX(x + this.getOriginX() - this.getCenterX());
  }
  setCenterYInScene(y: number): void {
    this.setY(y + this.getOriginY() - this.getCenterY());
  }
  setCenterPositionInScene(x: number, y: number): void {
    this.setCenterXInScene(x);
    this.setCenterYInScene(y);
  }

  // --- Size. Distances of origin and center are from the left and top of the image.

  getWidth(): number {
    return 0;
  }
  getHeight(): number {
    return 0;
  }
  setWidth(_width: number): void {}
  setHeight(_height: number): void {}
  setSize(width: number, height: number): void {
    this.setWidth(width);
    this.setHeight(height);
  }
  /** The size at a scale of 1. */
  getOriginalWidth(): number {
    return this.getWidth();
  }
  getOriginalHeight(): number {
    return this.getHeight();
  }
  getScaleX(): number {
    return this.getOriginalWidth() === 0 ? 1 : this.getWidth() / this.getOriginalWidth();
  }
  getScaleY(): number {
    return this.getOriginalHeight() === 0 ? 1 : this.getHeight() / this.getOriginalHeight();
  }
  /** The scale, or the average of the two when they differ. */
  getScale(): number {
    return Math.sqrt(this.getScaleX() * this.getScaleY());
  }
  setScaleX(scale: number): void {
    this.setWidth(this.getOriginalWidth() * Math.max(0, scale));
  }
  setScaleY(scale: number): void {
    this.setHeight(this.getOriginalHeight() * Math.max(0, scale));
  }
  setScale(scale: number): void {
    this.setScaleX(scale);
    this.setScaleY(scale);
  }
  getOriginX(): number {
    return 0;
  }
  getOriginY(): number {
    return 0;
  }
  getCenterX(): number {
    return this.getWidth() / 2;
  }
  getCenterY(): number {
    return this.getHeight() / 2;
  }

  // --- Angle

  getAngle(): number {
    return this.angle;
  }
  /** The rotation of the image. */
  getPictureAngle(): number {
    return this.angle;
  }
  setAngle(angle: number): void {
    if (angle === this.angle) return;
    this.angle = angle;
    this.markPlaced();
  }

  // --- Other places

  /** Another object as this one sees it: the coordinates can differ. */
  seeFromHere(other: PlacedObject): PlacedObject {
    return other;
  }
  getDistanceToPosition(x: number, y: number): number {
    return Math.hypot(x - this.getCenterXInScene(), y - this.getCenterYInScene());
  }
  getDistanceToObject(other: PlacedObject | null): number {
    if (!other) return 0;
    const seen = this.seeFromHere(other);
    return this.getDistanceToPosition(seen.getCenterXInScene(), seen.getCenterYInScene());
  }
  getAngleToPosition(x: number, y: number): number {
    return toDegrees(Math.atan2(y - this.getCenterYInScene(), x - this.getCenterXInScene()));
  }
  getAngleToObject(other: PlacedObject | null): number {
    if (!other) return 0;
    const seen = this.seeFromHere(other);
    return this.getAngleToPosition(seen.getCenterXInScene(), seen.getCenterYInScene());
  }
  isTurnedToward(other: PlacedObject, tolerance: number): boolean {
    return Math.abs(getAngleDifference(this.angle, this.getAngleToObject(other))) <= tolerance;
  }
  putAround(x: number, y: number, distance: number, angle: number): void {
    this.setCenterPositionInScene(
      x + Math.cos(toRadians(angle)) * distance,
      y + Math.sin(toRadians(angle)) * distance,
    );
  }

  // --- Collisions

  /** The shapes that collide, on the scene. */
  getHitBoxes(): readonly Polygon[] {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    // Fast path: most objects are only ever tested as a rectangle.
    if (this.isRectangle)
      this.hitBoxes = [
        [this.left, this.top, this.right, this.top, this.right, this.bottom, this.left, this.bottom],
      ];
    return this.hitBoxes;
  }
  /** At least the hit boxes that touch an area. Objects with very many, such as tile maps, return only those. */
  getHitBoxesAround(_left: number, _top: number, _right: number, _bottom: number): readonly Polygon[] {
    return this.getHitBoxes();
  }
  private getHitBoxesNear(other: PlacedObject): readonly Polygon[] {
    return this.getHitBoxesAround(other.getLeft(), other.getTop(), other.getRight(), other.getBottom());
  }
  getLeft(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.left;
  }
  getTop(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.top;
  }
  getRight(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.right;
  }
  getBottom(): number {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    return this.bottom;
  }

  /**
   * The hit boxes before the object is positioned and rotated: from the left and top of the image at its current size.
   * None means the whole image.
   */
  protected getLocalHitBoxes(): readonly Polygon[] | null {
    return null;
  }

  private updateHitBoxes(): void {
    this.areHitBoxesOutdated = false;
    const boxes = this.getLocalHitBoxes();
    const angle = this.getPictureAngle() % 360;
    const width = this.getWidth();
    const height = this.getHeight();
    this.isRectangle = !boxes && angle === 0;
    if (this.isRectangle) {
      this.left = this.getDrawableX();
      this.top = this.getDrawableY();
      this.right = this.left + width;
      this.bottom = this.top + height;
    } else this.placeHitBoxes(boxes ?? [[0, 0, width, 0, width, height, 0, height]], toRadians(angle));
  }
  private placeHitBoxes(boxes: readonly Polygon[], angle: number): void {
    const centerX = this.getCenterX();
    const centerY = this.getCenterY();
    const sceneX = this.getDrawableX() + centerX;
    const sceneY = this.getDrawableY() + centerY;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    this.hitBoxes = boxes.map((box) => {
      const placed: Polygon = [];
      for (let i = 0; i < box.length; i += 2) {
        const fromCenterX = box[i]! - centerX;
        const fromCenterY = box[i + 1]! - centerY;
        const x = sceneX + fromCenterX * cos - fromCenterY * sin;
        const y = sceneY + fromCenterX * sin + fromCenterY * cos;
        placed.push(x, y);
        left = Math.min(left, x);
        right = Math.max(right, x);
        top = Math.min(top, y);
        bottom = Math.max(bottom, y);
      }
      return placed;
    });
    if (left > right) [left, top, right, bottom] = [sceneX, sceneY, sceneX, sceneY];
    this.left = left;
    this.top = top;
    this.right = right;
    this.bottom = bottom;
  }

  isNear(left: number, top: number, right: number, bottom: number): boolean {
    return (
      this.getLeft() < right && this.getRight() > left && this.getTop() < bottom && this.getBottom() > top
    );
  }
  /** Whether the boxes around the two are less than that apart. */
  isWithin(distance: number, other: PlacedObject): boolean {
    return this.isNear(
      other.getLeft() - distance,
      other.getTop() - distance,
      other.getRight() + distance,
      other.getBottom() + distance,
    );
  }
  /** Whether the two overlap: edges that only touch don't. */
  collidesWith(other: PlacedObject): boolean {
    return this.overlaps(this.seeFromHere(other));
  }
  private overlaps(other: PlacedObject): boolean {
    if (this.areHitBoxesOutdated) this.updateHitBoxes();
    if (other.areHitBoxesOutdated) other.updateHitBoxes();
    // Fast path: most pairs are far apart.
    const isNear =
      this.left + precision < other.right &&
      this.right - precision > other.left &&
      this.top + precision < other.bottom &&
      this.bottom - precision > other.top;
    if (!isNear || other === this) return false;
    if (this.isRectangle && other.isRectangle) return true;
    const otherBoxes = other.getHitBoxesNear(this);
    return this.getHitBoxesNear(other).some((box) =>
      otherBoxes.some((otherBox) => doPolygonsOverlap(box, otherBox, precision)),
    );
  }
  /** Whether a point is in the box around it. Of two cells side by side, one has the edge between them. */
  isPointNear(x: number, y: number): boolean {
    return x >= this.getLeft() && x < this.getRight() && y >= this.getTop() && y < this.getBottom();
  }
  isPointInside(x: number, y: number): boolean {
    return this.getHitBoxesAround(x, y, x, y).some((box) => isPointInPolygon(box, x, y));
  }
  /** Where a ray first hits the object, from 0 (start) to 1 (end); none when it misses. */
  castRay(fromX: number, fromY: number, toX: number, toY: number): number | null {
    let nearest: number | null = null;
    const boxes = this.getHitBoxesAround(
      Math.min(fromX, toX),
      Math.min(fromY, toY),
      Math.max(fromX, toX),
      Math.max(fromY, toY),
    );
    for (const box of boxes) {
      const at = castRay(box, fromX, fromY, toX, toY);
      if (at !== null && (nearest === null || at < nearest)) nearest = at;
    }
    return nearest;
  }

  /** How deep the object is in another: about the area that their hit boxes share, in square pixels. */
  getDepthIn(other: PlacedObject): number {
    const boxes = this.seeFromHere(other).getHitBoxesNear(this);
    return boxes.reduce((sum, box) => sum + this.getSharedArea(getBounds(box)), 0);
  }
  private getSharedArea([left, top, right, bottom]: Bounds): number {
    const width = Math.min(this.getRight(), right) - Math.max(this.getLeft(), left);
    const height = Math.min(this.getBottom(), bottom) - Math.max(this.getTop(), top);
    return Math.max(0, width) * Math.max(0, height);
  }

  /** Moves the object out of the others, which it goes through twice. Returns whether it had to move. */
  separateFrom(others: Iterable<PlacedObject>): boolean {
    const area = this.getSurroundings();
    const near: PlacedObject[] = [];
    for (const each of others) {
      const other = this.seeFromHere(each);
      if (other.isNear(...area)) near.push(other);
    }
    const overlapping = near.filter((other) => this.overlaps(other));
    let hasMoved = false;
    for (const other of this.sortByDepth(overlapping, getOuterBounds))
      if (this.leave(other, near)) hasMoved = true;
    // That may have moved it into another.
    if (hasMoved) for (const other of near) this.leave(other, near);
    return hasMoved;
  }
  /** Where it can be pushed to. */
  getSurroundings(): Bounds {
    const [left, top, right, bottom] = getOuterBounds(this);
    const [width, height] = [right - left, bottom - top];
    return [left - width, top - height, right + width, bottom + height];
  }
  private leave(other: PlacedObject, near: readonly PlacedObject[]): boolean {
    if (!this.overlaps(other)) return false;
    let hasMoved = false;
    for (const otherBox of this.sortByDepth(other.getHitBoxesNear(this), getBounds))
      for (let i = 0; i < this.getHitBoxes().length; i++) {
        const ways = getSeparations(this.getHitBoxes()[i]!, otherBox);
        if (ways.length === 0) continue;
        this.takeBestWay(ways, near);
        hasMoved = true;
      }
    return hasMoved;
  }
  /** The shortest can lead into another object: at a wall made of blocks, into the next block, or through the wall. */
  private takeBestWay(ways: readonly Separation[], near: readonly PlacedObject[]): void {
    const { x, y } = this;
    let [bestX, bestY, least] = [x, y, Number.POSITIVE_INFINITY];
    for (const way of ways) {
      if (way.length >= least) break;
      this.setPosition(x + way.x, y + way.y);
      const cost = way.length + this.getDeepestOverlap(near);
      if (cost < least) [bestX, bestY, least] = [this.x, this.y, cost];
    }
    this.setPosition(bestX, bestY);
  }
  private getDeepestOverlap(near: readonly PlacedObject[]): number {
    const area = getOuterBounds(this);
    let deepest = 0;
    for (const other of near) {
      if (other === this || !other.isNear(...area)) continue;
      for (const otherBox of other.getHitBoxesNear(this))
        for (const box of this.getHitBoxes())
          deepest = Math.max(deepest, getSeparations(box, otherBox, precision)[0]?.length ?? 0);
    }
    return deepest;
  }
  /**
   * What the object is to leave, with the largest overlap first: at a wall made of blocks, the next block would push it
   * back along the wall.
   */
  private sortByDepth<T>(obstacles: readonly T[], getObstacleBounds: (obstacle: T) => Bounds): readonly T[] {
    if (obstacles.length < 2) return obstacles;
    const depths = new Map(obstacles.map((each) => [each, this.getSharedArea(getObstacleBounds(each))]));
    return [...obstacles].sort((a, b) => depths.get(b)! - depths.get(a)!);
  }
}

const getOuterBounds = (object: PlacedObject): Bounds => [
  object.getLeft(),
  object.getTop(),
  object.getRight(),
  object.getBottom(),
];
