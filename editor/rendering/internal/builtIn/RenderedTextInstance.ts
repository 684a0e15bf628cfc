import type { TextObject } from '@core/library';
import { BoxedText } from '@runtime/drawing/BoxedText';
import { readTextLook } from '@runtime/drawing/textLook';
import { makeTextStyle } from '@runtime/drawing/textStyle';
import { RenderedInstance, type RendererArguments } from '../../RenderedInstance';

export class RenderedTextInstance extends RenderedInstance<TextObject> {
  private readonly box = new BoxedText();
  private readonly text = this.setCanvasObject(this.box.view);
  /** The inputs that the style was built from. */
  private styleKey = '';
  private drawnWidth = 0;
  private drawnHeight = 0;

  constructor(...args: RendererArguments<TextObject>) {
    super(...args);
    this.update();
  }

  override update(): void {
    const { text, _instance: instance } = this;
    this.updateText();
    const alignment = this._associatedObjectConfiguration.getTextAlignment();
    this.box.align(alignment, this.getWidth(), this.drawnHeight);
    this.placeAtCenter(text);
    // A custom height doesn't move the text: its top, middle or bottom is at the position of the instance.
    text.y = instance.getY() + this.drawnHeight * (0.5 - this.getVerticalAlignment());
  }

  private updateText(): void {
    const { text, _instance: instance, _associatedObjectConfiguration: object } = this;
    const family = this._canvasResourcesLoader.getLoadedFontFamily(this._project, object.getFontName());
    const wrappingWidth = instance.hasCustomSize() ? Math.max(1, instance.getCustomWidth()) : null;
    const content = this.getPropertyOverridings()?.get('Text') ?? object.getText();
    const styleKey = `${family} ${wrappingWidth} ${Object.values(object.content)}`;
    if (styleKey === this.styleKey && content === text.text) return;
    if (styleKey !== this.styleKey)
      text.style = makeTextStyle(readTextLook(object.content), family, wrappingWidth);
    this.styleKey = styleKey;
    text.text = content;
    this.box.fitIntoTexture();
    ({ width: this.drawnWidth, height: this.drawnHeight } = this.box.measure());
  }

  private getVerticalAlignment(): number {
    const alignment = this._associatedObjectConfiguration.getVerticalTextAlignment();
    return alignment === 'bottom' ? 1 : alignment === 'center' ? 0.5 : 0;
  }

  override onRemovedFromScene(): void {
    super.onRemovedFromScene();
    this.text.destroy({ style: true });
  }

  override getOriginY(): number {
    return this.getHeight() * this.getVerticalAlignment();
  }
  override getDefaultWidth(): number {
    return this.drawnWidth;
  }
  override getDefaultHeight(): number {
    return this.drawnHeight;
  }
}
