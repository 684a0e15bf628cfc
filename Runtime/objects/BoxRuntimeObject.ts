import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { RuntimeObject } from './RuntimeObject';

export interface BoxData extends ObjectData {
  content?: { width?: number; height?: number };
}

/** An object whose size is its own, and not that of an image. */
export class BoxRuntimeObject extends RuntimeObject {
  protected width = 0;
  protected height = 0;
  private originalWidth = 0;
  private originalHeight = 0;

  constructor(container: InstanceContainer, data: BoxData, instance?: InstanceData) {
    super(container, data, instance);
    this.takeOriginalSize(data);
    this.width = instance?.customSize ? (instance.width ?? 0) : this.originalWidth;
    this.height = instance?.customSize ? (instance.height ?? 0) : this.originalHeight;
  }
  /** The size of instances without one of their own. */
  private takeOriginalSize({ content }: BoxData): void {
    this.originalWidth = content?.width ?? 32;
    this.originalHeight = content?.height ?? 32;
  }

  override updateFrom(data: BoxData): void {
    this.followOriginalSize(data);
    super.updateFrom(data);
  }
  /** A size of its own stays. */
  protected followOriginalSize(data: BoxData): void {
    const { originalWidth, originalHeight } = this;
    this.takeOriginalSize(data);
    if (this.initialInstance?.customSize) return;
    if (this.width === originalWidth) this.width = this.originalWidth;
    if (this.height === originalHeight) this.height = this.originalHeight;
  }

  override getWidth(): number {
    return this.width;
  }
  override getHeight(): number {
    return this.height;
  }
  override getOriginalWidth(): number {
    return this.originalWidth;
  }
  override getOriginalHeight(): number {
    return this.originalHeight;
  }
  override setWidth(width: number): void {
    const clamped = Math.max(0, width);
    if (clamped === this.width) return;
    this.width = clamped;
    this.markResized();
  }
  override setHeight(height: number): void {
    const clamped = Math.max(0, height);
    if (clamped === this.height) return;
    this.height = clamped;
    this.markResized();
  }
}
