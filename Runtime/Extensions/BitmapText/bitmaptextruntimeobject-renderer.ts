import { readColor, reportError } from '@runtime/engine';
import { PixiObjectRenderer, registerObjectRenderer, type Surroundings } from '@runtime/pixi';
import type { BitmapText } from 'pixi.js';
import type { BitmapTextRuntimeObject } from './bitmaptextruntimeobject';
import { BitmapTextDrawing } from './internal/BitmapTextDrawing';
import type { InstalledFont } from './internal/bitmapFonts';

class BitmapTextRenderer extends PixiObjectRenderer<BitmapTextRuntimeObject, BitmapText> {
  constructor(
    object: BitmapTextRuntimeObject,
    surroundings: Surroundings,
    private readonly drawing = new BitmapTextDrawing(),
  ) {
    super(object, surroundings, drawing.view);
  }

  private updateFont(): void {
    const { bitmapFontResourceName: name, textureAtlasResourceName: atlasName } = this.object.content;
    const { game, images } = this.surroundings.gameRenderer;
    const description = game.resources.texts.get(name) ?? null;
    const getImage = (imageName: string) => {
      const image = images.get(imageName);
      return image === images.get('') ? null : image;
    };
    this.drawing.setFont(
      description,
      description === null ? null : getImage(atlasName),
      (page) => getImage(game.resources.getEmbeddedResources(name)[page] ?? page),
      (error) =>
        reportError(`The bitmap font "${name}" can't be read: the default font is used instead.`, error),
    );
  }
  protected updateView(): void {
    const { object } = this;
    const { text, align, tint } = object.content;
    this.updateFont();
    this.drawing.update({
      text,
      align,
      tint: readColor(tint),
      scaleX: object.getScaleX(),
      wrappingWidth: object.isWrapping() ? object.getWrappingWidth() : null,
    });
    this.view.scale.set(object.getScaleX(), object.getScaleY());
  }
  measure(): { width: number; height: number } {
    this.updateView();
    const { width, height } = this.drawing.size;
    return { width: width * this.object.getScaleX(), height: height * this.object.getScaleY() };
  }
  getFont(): InstalledFont {
    this.updateFont();
    return this.drawing.font;
  }
  override destroy(): void {
    super.destroy();
    this.drawing.releaseFont();
  }
}

registerObjectRenderer<BitmapTextRuntimeObject>(
  'BitmapText::BitmapTextObject',
  (...made) => new BitmapTextRenderer(...made),
);
