import { CustomRuntimeObject } from '@runtime/engine';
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
}
