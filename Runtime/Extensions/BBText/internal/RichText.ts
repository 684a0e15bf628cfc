import { BoxedText } from '@runtime/drawing/BoxedText';
import { Color, type TextStyleOptions } from 'pixi.js';
import { parseBBCode } from './bbCode';

export interface RichTextLook {
  text: string;
  color: number;
  fontSize: number;
  fontFamily: string;
  align: string;
  wrappingWidth: number | null;
}

function isColor(text: string): boolean {
  try {
    return Boolean(new Color(text));
  } catch {
    return false;
  }
}

/** Draws a text with BBCode markup around the center of its box, in games and in the editor. */
export class RichText {
  private readonly box = new BoxedText();
  readonly view = this.box.view;
  size = { width: 0, height: 0 };
  private lookKey = '';

  constructor(private readonly warn: (message: string) => void) {}

  /** Lays the text out again only if something changed. */
  update(look: RichTextLook): void {
    const lookKey = JSON.stringify(look);
    if (lookKey === this.lookKey) return;
    this.lookKey = lookKey;
    const { box, view } = this;
    const { align, wrappingWidth } = look;
    const { runs, invalidTags } = parseBBCode(look.text, isColor);
    if (invalidTags.length > 0)
      this.warn(`Error rendering BBText (invalid color or style in BBCode): ${invalidTags.join(' ')}`);

    // The names of the tags can't be typed, so that "<b>" in a text stays what it is.
    const tagStyles: Record<string, TextStyleOptions> = {};
    view.text = runs
      .map(({ text, style }, index) => {
        const tag = `\uE000${index}`;
        tagStyles[tag] = style;
        return `<${tag}>${text}</${tag}>`;
      })
      .join('');
    view.style = {
      tagStyles,
      fill: look.color,
      fontFamily: look.fontFamily,
      fontSize: Math.max(1, look.fontSize),
      align: align === 'center' || align === 'right' ? align : 'left',
      wordWrap: wrappingWidth !== null,
      wordWrapWidth: wrappingWidth ?? 0,
      breakWords: true,
      // Shadows and italics reach beyond the letters.
      padding: 8,
    };
    box.fitIntoTexture();
    this.size = box.measure();
    box.align(align, wrappingWidth ?? this.size.width, this.size.height);
  }
}
