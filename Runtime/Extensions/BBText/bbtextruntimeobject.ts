import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { registerObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { WrappingTextObject } from '../internal/WrappingTextObject';
import { type BBTextContent, initialContent } from './internal/content';

/** A text whose parts have their own styles. */
export class BBTextRuntimeObject extends WrappingTextObject<BBTextContent> {
  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance, initialContent);
    this.hidden = this.isHiddenAtFirst();
  }
  private isHiddenAtFirst(instance = this.initialInstance): boolean {
    return !this.content.visible || !!instance?.hidden;
  }
  override updateFrom(data: ObjectData): void {
    const isUntouched = this.hidden === this.isHiddenAtFirst();
    super.updateFrom(data);
    if (isUntouched) this.hide(this.isHiddenAtFirst());
  }
  override updateFromInstance(previous: InstanceData, instance: InstanceData): void {
    super.updateFromInstance(previous, instance);
    if (previous.hidden !== instance.hidden) this.hide(this.isHiddenAtFirst(instance));
  }

  getBBText(): string {
    return this.getText();
  }
  setBBText(text: string): void {
    this.setText(text);
  }
  getColor(): string {
    return this.content.color;
  }
  setColor(color: string): void {
    this.setField('color', color);
  }
  getFontSize(): number {
    return this.content.fontSize;
  }
  setFontSize(size: number): void {
    this.setField('fontSize', Math.max(1, size));
  }
  // Tweens call it the character size.
  getCharacterSize(): number {
    return this.getFontSize();
  }
  setCharacterSize(size: number): void {
    this.setFontSize(size);
  }
  getFontFamily(): string {
    return this.content.fontFamily;
  }
  setFontFamily(resourceName: string): void {
    this.setField('fontFamily', resourceName);
  }
  getAlignment(): string {
    return this.content.align;
  }
  setAlignment(alignment: string): void {
    this.setField('align', alignment);
  }
}

registerObject('BBText::BBText', BBTextRuntimeObject);
