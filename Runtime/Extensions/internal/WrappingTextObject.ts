import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { getAlignmentFactor } from '@runtime/drawing/textAlignment';
import { getChangedValues, RuntimeObject, type TextRenderer } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';

interface TextContent {
  text: string;
  align: string;
  verticalTextAlignment: string;
  opacity: number;
  scale?: number;
  scaleY?: number;
}

/** The base of texts whose renderer knows their size. A width doesn't stretch them: their lines wrap there. */
export abstract class WrappingTextObject<Content extends TextContent> extends RuntimeObject {
  declare renderer: TextRenderer | null;
  readonly content: Content;
  private wrapping: boolean;
  private wrappingWidth: number;
  private size: { width: number; height: number } | null = null;

  constructor(
    container: InstanceContainer,
    data: ObjectData,
    instance: InstanceData | undefined,
    fallbacks: Content,
  ) {
    super(container, data, instance);
    this.content = { ...fallbacks, ...data.content };
    // Custom objects also pass numbers to their texts.
    this.content.text = String(this.content.text);
    this.opacity = this.getFirstOpacity(instance);
    this.wrapping = instance?.customSize ?? false;
    this.wrappingWidth = this.wrapping ? Math.max(1, instance?.width ?? 0) : 250;
  }
  private getFirstOpacity({ opacity = 255 }: Partial<InstanceData> = {}): number {
    return (opacity * this.content.opacity) / 255;
  }
  override updateFrom(data: ObjectData): void {
    const isUntouched = this.opacity === this.getFirstOpacity(this.initialInstance);
    Object.assign(this.content, getChangedValues(this.data.content, data.content));
    this.content.text = String(this.content.text);
    super.updateFrom(data);
    if (isUntouched) this.setOpacity(this.getFirstOpacity(this.initialInstance));
  }
  override updateFromInstance(previous: InstanceData, instance: InstanceData): void {
    if (previous.opacity !== instance.opacity) this.setOpacity(this.getFirstOpacity(instance));
  }
  protected override markResized(): void {
    this.size = null;
    super.markResized();
  }
  /** Events often set the same value in each frame, and laying out a text is slow. */
  protected setField<Field extends keyof Content>(field: Field, value: Content[Field]): void {
    if (value === this.content[field]) return;
    this.content[field] = value;
    this.markResized();
  }

  getText(): string {
    return this.content.text;
  }
  setText(text: string): void {
    this.setField('text', text);
  }

  private measure(): { width: number; height: number } {
    this.size ??= this.renderer?.measure() ?? { width: 0, height: 0 };
    return this.size;
  }
  override getWidth(): number {
    return this.wrapping ? this.wrappingWidth : this.measure().width;
  }
  override getHeight(): number {
    return this.measure().height;
  }
  override setWidth(width: number): void {
    this.setWrappingWidth(width);
    this.setWrapping(true);
  }
  override getScaleX(): number {
    return this.content.scale ?? 1;
  }
  override getScaleY(): number {
    return this.content.scaleY ?? this.getScaleX();
  }
  override setScaleX(scale: number): void {
    this.content.scaleY = this.getScaleY();
    this.setField('scale', Math.max(0, scale));
  }
  override setScaleY(scale: number): void {
    this.setField('scaleY', Math.max(0, scale));
  }
  override getOriginY(): number {
    return this.getHeight() * getAlignmentFactor(this.content.verticalTextAlignment);
  }

  isWrapping(): boolean {
    return this.wrapping;
  }
  setWrapping(isWrapping: boolean): void {
    if (isWrapping === this.wrapping) return;
    this.wrapping = isWrapping;
    this.markResized();
  }
  getWrappingWidth(): number {
    return this.wrappingWidth;
  }
  setWrappingWidth(width: number): void {
    if (width === this.wrappingWidth) return;
    this.wrappingWidth = Math.max(1, width);
    this.markResized();
  }
}
