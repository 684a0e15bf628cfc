import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import {
  BoxRuntimeObject,
  type InstanceContainer,
  type Point,
  type RuntimeObject,
  restingReach,
  type SeenPoint,
  toDegrees,
  toRadians,
} from '@runtime/engine';
import { Box3, Euler, Matrix4, Plane, type Ray, Vector3 } from 'three';
import { is3D } from '../internal/objectKinds';
import { getRayThrough } from '../internal/space';

type ObjectClass<Type extends RuntimeObject> = new (
  container: InstanceContainer,
  data: ObjectData,
  instance?: InstanceData,
) => Type;

/** The axes of an object that isn't rotated: it faces to the right, its top is toward the viewer. */
const forward = new Vector3(1, 0, 0);
const right = new Vector3(0, 1, 0);
const up = new Vector3(0, 0, 1);

const addThirdDimension = (Base: ObjectClass<RuntimeObject>) =>
  class extends Base {
    // The debugger finds these by their names.
    _z = 0;
    _rotationX = 0;
    _rotationY = 0;
    isZFlipped = false;
    depth: number;

    constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
      super(container, data, instance);
      this.depth = this.getOriginalDepth();
      if (!instance) return;
      this._z = instance.z ?? 0;
      this._rotationX = instance.rotationX ?? 0;
      this._rotationY = instance.rotationY ?? 0;
      this.isZFlipped = instance.flippedZ ?? false;
      if (instance.customDepth) this.depth = instance.depth ?? 0;
    }

    override updateFrom(data: ObjectData): void {
      const isOriginal = !this.initialInstance?.customDepth && this.depth === this.getOriginalDepth();
      super.updateFrom(data);
      if (isOriginal) this.depth = this.getOriginalDepth();
    }

    // --- Position and size

    getZ(): number {
      return this._z;
    }
    setZ(z: number): void {
      if (z === this._z) return;
      this._z = z;
      this.markPlaced();
    }
    /** The lowest point of the object when it isn't rotated. */
    getDrawableZ(): number {
      return this._z - this.getOriginZ();
    }
    getTopZ(): number {
      return this.getDrawableZ() + this.getDepth();
    }
    getOriginZ(): number {
      return 0;
    }
    getCenterZ(): number {
      return this.depth / 2;
    }
    getCenterZInScene(): number {
      return this.getDrawableZ() + this.getCenterZ();
    }
    setCenterZInScene(z: number): void {
      this.setZ(z + this.getOriginZ() - this.getCenterZ());
    }
    getOriginalDepth(): number {
      return (this.data['content'] as { depth?: number } | undefined)?.depth ?? 32;
    }
    getDepth(): number {
      return this.depth;
    }
    setDepth(depth: number): void {
      this.depth = Math.max(0, depth);
      this.markChanged();
    }
    getScaleZ(): number {
      return this.getOriginalDepth() === 0 ? 1 : this.depth / this.getOriginalDepth();
    }
    setScaleZ(scale: number): void {
      this.setDepth(this.getOriginalDepth() * Math.max(0, scale));
    }
    override getScale(): number {
      return Math.cbrt(this.getScaleX() * this.getScaleY() * this.getScaleZ());
    }
    override setScale(scale: number): void {
      super.setScale(scale);
      this.setScaleZ(scale);
    }
    flipZ(isFlipped: boolean): void {
      this.isZFlipped = isFlipped;
      this.markChanged();
    }
    isFlippedZ(): boolean {
      return this.isZFlipped;
    }
    /** How far flips have moved the object: they mirror it about its center, which can be anywhere in its box. */
    getFlipShift(shift = new Vector3()): Vector3 {
      return shift.set(
        this.isXFlipped ? 2 * this.getCenterX() - this.getWidth() : 0,
        this.isYFlipped ? 2 * this.getCenterY() - this.getHeight() : 0,
        this.isZFlipped ? 2 * this.getCenterZ() - this.getDepth() : 0,
      );
    }
    /** Where the object is seen from its center, before it is rotated. */
    getLocalBox(): Box3 {
      const min = this.getFlipShift().sub({
        x: this.getCenterX(),
        y: this.getCenterY(),
        z: this.getCenterZ(),
      });
      return new Box3(min, new Vector3(this.getWidth(), this.getHeight(), this.getDepth()).add(min));
    }

    // --- On the screen, which shows the whole box, not only where it stands

    override findSeenPoint(
      onScreen: Point,
      isPrecise: boolean,
      sought = [this.name],
      rays = new Map<string, Ray>(),
    ): SeenPoint | null {
      if (this.getParent()) return super.findSeenPoint(onScreen, isPrecise);
      const ray = rays.get(this.layer) ?? getRayThrough(this.getScene(), this.layer, onScreen);
      rays.set(this.layer, ray);
      const seen = this.findEntry(ray);
      if (!seen) return null;
      const isCovering = (other: RuntimeObject) => {
        if (!is3D(other) || other.layer !== this.layer || other.isHidden()) return false;
        const isSought = sought.includes(other.name);
        const entry = (isSought || this.isTileBeside(other)) && other.findEntry(ray);
        if (!entry || !other.isInFrontOf(this, seen.distance - entry.distance)) return false;
        // A building is no tile, even if it gets into the one below.
        const isInside = (name: string) =>
          this.container.getObjects(name).some((one) => one.collidesWith(other));
        return isSought || !sought.some(isInside);
      };
      return this.container.getAllInstances().some(isCovering) ? null : seen;
    }
    /** Where a ray gets into its box. */
    findEntry(ray: Ray): SeenPoint | null {
      const center = new Vector3(
        this.getCenterXInScene(),
        this.getCenterYInScene(),
        this.getCenterZInScene(),
      );
      const box = this.getLocalBox();
      // Fast path: most objects aren't anywhere near.
      if (ray.distanceSqToPoint(center) > box.min.lengthSq() + box.max.lengthSq()) return null;
      const toScene = new Matrix4().setPosition(center).multiply(this.getRotation());
      const ownRay = ray.clone().applyMatrix4(toScene.clone().invert());
      const entry = ownRay.intersectBox(box, new Vector3())?.applyMatrix4(toScene);
      if (!entry) return null;
      // What the camera is in covers nothing.
      const isAround = box.containsPoint(ownRay.origin);
      return { ...entry, distance: isAround ? Number.MAX_VALUE : entry.distanceTo(ray.origin) };
    }
    /** As the tiles of a board are: equally high, or side by side. */
    private isTileBeside(other: RuntimeObject3D): boolean {
      const isLevel = Math.abs(other.getTopZ() - this.getTopZ()) < 1;
      const isAbove = other.getDrawableZ() >= this.getTopZ() || this.getDrawableZ() >= other.getTopZ();
      return isLevel || (!isAbove && this.isWithin(restingReach, other));
    }
    override findPlaceAt(onScreen: Point, height: number): Point | null {
      if (this.getParent()) return super.findPlaceAt(onScreen, height);
      const ray = getRayThrough(this.getScene(), this.layer, onScreen);
      const place = ray.intersectPlane(new Plane(up, -height), new Vector3());
      // Toward the horizon, it would be taken out of sight.
      const isShown = place && place.distanceTo(ray.origin) < this.getRuntimeLayer().camera3D.farPlane;
      return isShown ? place : null;
    }

    // --- Angles. The object rotates around X first, then around Y, then by its angle.

    getRotationX(): number {
      return this._rotationX;
    }
    getRotationY(): number {
      return this._rotationY;
    }
    setRotationX(angle: number): void {
      if (angle === this._rotationX) return;
      this._rotationX = angle;
      this.markPlaced();
    }
    setRotationY(angle: number): void {
      if (angle === this._rotationY) return;
      this._rotationY = angle;
      this.markPlaced();
    }
    turnAroundX(angle: number): void {
      this.turn(new Matrix4().makeRotationX(toRadians(angle)));
    }
    turnAroundY(angle: number): void {
      this.turn(new Matrix4().makeRotationY(toRadians(angle)));
    }
    turnAroundZ(angle: number): void {
      this.turn(new Matrix4().makeRotationZ(toRadians(angle)));
    }
    /** Around axes of the scene, whatever the object's current rotation. */
    private turn(turn: Matrix4): void {
      const { x, y, z } = new Euler().setFromRotationMatrix(turn.multiply(this.getRotation()), 'ZYX');
      this.setRotationX(toDegrees(x));
      this.setRotationY(toDegrees(y));
      this.setAngle(toDegrees(z));
    }
    getRotation(): Matrix4 {
      const { _rotationX, _rotationY, angle } = this;
      return new Matrix4().makeRotationFromEuler(
        new Euler(toRadians(_rotationX), toRadians(_rotationY), toRadians(angle), 'ZYX'),
      );
    }
    private getDirection(unturned: Vector3): Vector3 {
      return unturned.clone().applyMatrix4(this.getRotation());
    }
    getForwardX(): number {
      return this.getDirection(forward).x;
    }
    getForwardY(): number {
      return this.getDirection(forward).y;
    }
    getForwardZ(): number {
      return this.getDirection(forward).z;
    }
    getRightX(): number {
      return this.getDirection(right).x;
    }
    getRightY(): number {
      return this.getDirection(right).y;
    }
    getRightZ(): number {
      return this.getDirection(right).z;
    }
    getUpX(): number {
      return this.getDirection(up).x;
    }
    getUpY(): number {
      return this.getDirection(up).y;
    }
    getUpZ(): number {
      return this.getDirection(up).z;
    }

    // --- Distances, between centers

    getDistanceToPosition3D(x: number, y: number, z: number): number {
      return Math.hypot(
        x - this.getCenterXInScene(),
        y - this.getCenterYInScene(),
        z - this.getCenterZInScene(),
      );
    }
    /** A 2D object is at 0. */
    getDistanceToObject3D(other: RuntimeObject | null): number {
      if (!other) return 0;
      const z = 'getCenterZInScene' in other ? (other as RuntimeObject3D).getCenterZInScene() : 0;
      return this.getDistanceToPosition3D(other.getCenterXInScene(), other.getCenterYInScene(), z);
    }
  };

/** A mixin that adds the 3D methods to a class. */
export const in3D = <Type extends RuntimeObject>(Base: ObjectClass<Type>) =>
  addThirdDimension(Base) as ObjectClass<Type & InstanceType<ReturnType<typeof addThirdDimension>>>;

/** The base class of 3D object types. It stores its own size and depth. */
export class RuntimeObject3D extends in3D(BoxRuntimeObject) {}
