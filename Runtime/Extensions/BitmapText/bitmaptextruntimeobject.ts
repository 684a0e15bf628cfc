import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { registerObject, type TextRenderer } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { WrappingTextObject } from '../internal/WrappingTextObject';
import type { InstalledFont } from './internal/bitmapFonts';
import { type BitmapTextContent, initialContent } from './internal/content';

/** A text whose characters are cut from an image. */
export class BitmapTextRuntimeObject extends WrappingTextObject<BitmapTextContent> {
  declare renderer: (TextRenderer & { getFont(): InstalledFont }) | null;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance, initialContent);
  }

  getFontSize(): number {
    return this.renderer?.getFont().size ?? 0;
  }
  getFontName(): string {
    return this.renderer?.getFont().name ?? '';
  }
  setBitmapFontAndTextureAtlasResourceName(fontName: string, atlasName: string): void {
    if (fontName) this.setField('bitmapFontResourceName', fontName);
    if (atlasName) this.setField('textureAtlasResourceName', atlasName);
  }
  setTint(color: string): void {
    this.setField('tint', color);
  }
  // Tweens call it a color.
  getColor(): string {
    return this.content.tint;
  }
  setColor(color: string): void {
    this.setTint(color);
  }
  getTextAlignment(): string {
    return this.content.align;
  }
  setTextAlignment(alignment: string): void {
    this.setField('align', alignment);
  }
}

registerObject('BitmapText::BitmapTextObject', BitmapTextRuntimeObject);
