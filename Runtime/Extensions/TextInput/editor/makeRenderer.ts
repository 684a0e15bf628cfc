/*
 * Draws the text input as a still picture in the scene editor, with a box, a border and clipped
 * text in place of a real input element. Each update gathers the content, the instance's own
 * texts, the font and the size, and redraws only when one of them changed. Positioning happens on
 * every update, as moving the instance doesn't alter the picture.
 */
import { getAlignmentFactor } from '@runtime/drawing/textAlignment';
import { Container, Graphics, Text } from 'pixi.js';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import type { ObjectsRenderingService } from '../../JsExtension';
import { defaultSize, fallbackContent, getPaddings, type TextInputContent } from '../internal/content';

export const icon = 'JsPlatform/Extensions/text_input.svg';
const placeholderColor = 0x888888;

/**
 * Returns a class, not an instance, since its base class is made from the service.
 */
export function makeRenderer(service: ObjectsRenderingService) {
  const toColor = service.rgbOrHexToHexNumber;

  /** A still picture of the field. */
  return class RenderedTextInputObjectInstance extends makeContentRenderer(service, icon, fallbackContent) {
    /**
     * Must be the first field: the ones after it add their children to it, from back to front.
     */
    private readonly view = this.setCanvasObject(new Container());
    private readonly background = this.view.addChild(new Graphics());
    private readonly text = this.view.addChild(new Text());
    private readonly textMask = this.view.addChild(new Graphics());
    /**
     * Never equal to a JSON text, so the first update draws.
     */
    private lookKey = '';

    override update(): void {
      const { _instance: instance } = this;
      const content = this.getContent();
      // An empty text on the instance counts as not set and leaves the object's own text in place.
      content.initialValue = instance.getRawStringProperty('initialValue') || content.initialValue;
      content.placeholder = instance.getRawStringProperty('placeholder') || content.placeholder;
      const fontFamily = this._canvasResourcesLoader.getLoadedFontFamily(
        this._project,
        content.fontResourceName,
      );
      const [width, height] = [this.getWidth(), this.getHeight()];
      // Has to cover whatever draw depends on. A value missing here would leave an old picture on
      // the screen when it changes.
      const lookKey = JSON.stringify([content, fontFamily, width, height]);
      if (lookKey !== this.lookKey) this.draw(content, fontFamily, width, height);
      this.lookKey = lookKey;
      this.view.pivot.set(width / 2, height / 2);
      this.placeAtCenter(this.view);
    }

    private draw(content: TextInputContent, fontFamily: string, width: number, height: number): void {
      const { text, background, textMask } = this;
      const { initialValue, fontSize, borderWidth } = content;
      text.text = initialValue || content.placeholder;
      Object.assign(text.style, {
        fontFamily,
        fontSize,
        fill: initialValue ? toColor(content.textColor) : placeholderColor,
      });

      const padding = getPaddings(content, width, height);
      // With the initial content and a width of 300, left is 1 + 2 = 3 and the text gets 300 - 6 =
      // 294 pixels. The mask below stops at 0 where the borders leave no room.
      const left = borderWidth + padding.x;
      textMask
        .clear()
        .rect(left, borderWidth, Math.max(0, width - 2 * left), Math.max(0, height - 2 * borderWidth))
        .fill(0xdddddd);
      text.mask = textMask;
      // Needs the text and style set above, because they decide the measured width. With 294
      // pixels of room and a text of 100, a factor of 0.5 gives 3 + 194 * 0.5 = 100. A text wider
      // than the room starts further left for factors above 0, and the mask cuts it.
      text.x = left + (width - 2 * left - text.width) * getAlignmentFactor(content.textAlign);
      // A text area starts at the top, while a single line is centered: a text of 24 in a height
      // of 30 starts at 3.
      text.y = content.inputType === 'text area' ? borderWidth + padding.y : (height - text.height) / 2;

      background
        .clear()
        .rect(0, 0, width, height)
        .fill({ color: toColor(content.fillColor), alpha: content.fillOpacity / 255 });
      // Inside of the box, as in the game.
      if (borderWidth > 0)
        background.stroke({
          width: borderWidth,
          alignment: 1,
          color: toColor(content.borderColor),
          alpha: content.borderOpacity / 255,
        });
    }

    override getDefaultWidth(): number {
      return defaultSize.width;
    }
    override getDefaultHeight(): number {
      return defaultSize.height;
    }
  };
}
