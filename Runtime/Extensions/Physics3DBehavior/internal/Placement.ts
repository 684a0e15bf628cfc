import { toDegrees } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Vector3 } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';

/** In pixels: a flip about the middle, as of a character that turns around, leaves the box where it is. */
const sameShift = 0.5;
const shiftNow = new Vector3();

/** Moves an object to its body, and remembers it, to notice when something else moves or resizes the object. */
export class Placement {
  private x = 0;
  private y = 0;
  private z = 0;
  private angle = 0;
  private rotationX = 0;
  private rotationY = 0;
  private width = Number.NaN;
  private height = 0;
  private depth = 0;
  private readonly shift = new Vector3();
  /** Whether the body has left the place that the object keeps. */
  isForgotten = false;

  constructor(private readonly object: RuntimeObject3D) {}

  /** From where it was to where something else has put it. */
  getWay(): Vector3 {
    const { object } = this;
    return new Vector3(object.x - this.x, object.y - this.y, object._z - this.z);
  }
  wasMoved(): boolean {
    const { object } = this;
    return object.x !== this.x || object.y !== this.y || object._z !== this.z || this.wasTurned();
  }
  wasTurned(): boolean {
    const { object } = this;
    return (
      object.angle !== this.angle ||
      object._rotationX !== this.rotationX ||
      object._rotationY !== this.rotationY
    );
  }
  /** Or its box is elsewhere, as it was flipped. */
  wasResized(): boolean {
    const { object } = this;
    return (
      object.getWidth() !== this.width ||
      object.getHeight() !== this.height ||
      object.getDepth() !== this.depth ||
      object.getFlipShift(shiftNow).distanceTo(this.shift) > sameShift
    );
  }
  rememberPose(): void {
    const { object } = this;
    this.isForgotten = false;
    this.x = object.x;
    this.y = object.y;
    this.z = object._z;
    this.angle = object.angle;
    this.rotationX = object._rotationX;
    this.rotationY = object._rotationY;
  }
  forgetPose(): void {
    this.isForgotten = true;
  }
  rememberSize(): void {
    this.width = this.object.getWidth();
    this.height = this.object.getHeight();
    this.depth = this.object.getDepth();
    this.object.getFlipShift(this.shift);
  }

  /** Runs for each moving body in each frame: it allocates nothing. */
  moveTo(body: Jolt.Body, scale: number, rotates: boolean): void {
    const { object } = this;
    const position = body.GetPosition();
    object.setCenterPositionInScene(position.GetX() * scale, position.GetY() * scale);
    object.setCenterZInScene(position.GetZ() * scale);
    if (rotates) this.rotateTo(body.GetRotation());
    this.rememberPose();
  }
  /** Objects rotate around X first, then Y, then Z. */
  private rotateTo(rotation: Jolt.Quat): void {
    const { object } = this;
    const x = rotation.GetX();
    const y = rotation.GetY();
    const z = rotation.GetZ();
    const w = rotation.GetW();
    const sine = 2 * (w * y - x * z);
    // At a right angle around Y, the other two axes are the same one.
    const isLocked = Math.abs(sine) > 0.999999;
    object.setRotationY(isLocked ? Math.sign(sine) * 90 : toDegrees(Math.asin(sine)));
    object.setRotationX(isLocked ? 0 : toDegrees(Math.atan2(2 * (w * x + y * z), 1 - 2 * (x * x + y * y))));
    object.setAngle(
      toDegrees(
        isLocked
          ? Math.atan2(2 * (w * z - x * y), 1 - 2 * (x * x + z * z))
          : Math.atan2(2 * (w * z + x * y), 1 - 2 * (y * y + z * z)),
      ),
    );
  }
}
