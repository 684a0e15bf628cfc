import { CustomRuntimeObject } from '@runtime/engine';
import { Vector3, type Vector3Like } from 'three';
import { in3D } from './A_RuntimeObject3D';

/** A 3D custom object: the base class of the code generated for such a type. */
export class CustomRuntimeObject3D extends in3D(CustomRuntimeObject) {
  override getRendererType(): string {
    return 'CustomObject3D';
  }
  override getOriginalDepth(): number {
    return this.area.maxZ - this.area.minZ;
  }
  override getOriginZ(): number {
    return (-this.area.minZ / (this.getOriginalDepth() || 1)) * this.getDepth();
  }
  getInnerScaleZ(): number {
    return this.laysOutChildren ? 1 : this.getDepth() / (this.getOriginalDepth() || 1);
  }
  /** Transforms from child coordinates to the layer, like `toOutside` for 2D children. */
  toOutside3D({ x, y, z }: Vector3Like): Vector3 {
    const fromCenter = new Vector3(
      x * this.getInnerScaleX() + this.getOriginX() - this.getCenterX(),
      y * this.getInnerScaleY() + this.getOriginY() - this.getCenterY(),
      z * this.getInnerScaleZ() + this.getOriginZ() - this.getCenterZ(),
    );
    if (this.isXFlipped) fromCenter.x *= -1;
    if (this.isYFlipped) fromCenter.y *= -1;
    if (this.isZFlipped) fromCenter.z *= -1;
    const center = new Vector3(this.getCenterXInScene(), this.getCenterYInScene(), this.getCenterZInScene());
    return fromCenter.applyMatrix4(this.getRotation()).add(center);
  }
}
