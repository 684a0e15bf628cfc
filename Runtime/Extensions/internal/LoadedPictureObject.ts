import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { RuntimeObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';

/** The base of objects that scale what they load, which can arrive after events have given them a size. */
export abstract class LoadedPictureObject extends RuntimeObject {
  protected scaleX = 1;
  protected scaleY = 1;
  /** A size that was asked for before there was anything to scale to it. */
  private wantedSize: { width?: number; height?: number } | null;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    this.wantedSize = instance?.customSize
      ? { width: instance.width ?? 0, height: instance.height ?? 0 }
      : null;
  }

  protected abstract hasPicture(): boolean;
  /** To call when there is another picture, or none. The scale stays. */
  protected followPicture(): void {
    const { width, height } = this.wantedSize ?? {};
    if (width !== undefined) this.setWidth(width);
    if (height !== undefined) this.setHeight(height);
    if (this.hasPicture()) this.wantedSize = null;
    this.markResized();
  }

  override getWidth(): number {
    return this.getOriginalWidth() * this.scaleX;
  }
  override getHeight(): number {
    return this.getOriginalHeight() * this.scaleY;
  }
  override setWidth(width: number): void {
    if (!this.hasPicture()) this.wantedSize = { ...this.wantedSize, width };
    this.scaleX = Math.max(0, width) / (this.getOriginalWidth() || 1);
    this.markResized();
  }
  override setHeight(height: number): void {
    if (!this.hasPicture()) this.wantedSize = { ...this.wantedSize, height };
    this.scaleY = Math.max(0, height) / (this.getOriginalHeight() || 1);
    this.markResized();
  }
  override setScaleX(scale: number): void {
    super.setScaleX(scale);
    if (this.wantedSize) this.wantedSize.width = undefined;
  }
  override setScaleY(scale: number): void {
    super.setScaleY(scale);
    if (this.wantedSize) this.wantedSize.height = undefined;
  }
}
