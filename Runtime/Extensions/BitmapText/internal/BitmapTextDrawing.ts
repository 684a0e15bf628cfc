import { getAnchorInBox } from '@runtime/drawing/textAlignment';
import { BitmapText, type Texture } from 'pixi.js';
import { getDefaultBitmapFont, getPageFiles, obtainBitmapFont, releaseBitmapFont } from './bitmapFonts';

export interface BitmapTextLook {
  text: string;
  align: string;
  tint: number;
  scaleX: number;
  /** In pixels of the scene. */
  wrappingWidth: number | null;
}

/** Draws a text with a bitmap font around the center of its box, in games and in the editor. Its owner scales it. */
export class BitmapTextDrawing {
  font = getDefaultBitmapFont();
  readonly view = new BitmapText({ anchor: 0.5, style: { fill: '#ffffff', breakWords: true } });
  /** Before it is scaled. */
  size = { width: 0, height: 0 };
  private description: string | null = null;
  private pageFiles: readonly string[] = [];
  private pages: readonly (Texture | null)[] = [null];

  /**
   * Without a description and its images, or when they are damaged, the default font is used.
   * @param atlas stands for the first image that the description names
   * @param getPage returns the image of a page, by its file, or null while there is none
   */
  setFont(
    description: string | null,
    atlas: Texture | null,
    getPage: (file: string) => Texture | null,
    onError: (error: unknown) => void,
  ): void {
    const isNew = description !== this.description;
    if (isNew) this.pageFiles = description === null ? [] : getPageFiles(description);
    const [first = '', ...others] = this.pageFiles;
    const pages = [atlas ?? getPage(first), ...others.map(getPage)];
    if (!isNew && pages.every((page, index) => page === this.pages[index])) return;
    Object.assign(this, { description, pages });
    this.releaseFont();
    try {
      if (description !== null && pages[0]) this.font = obtainBitmapFont(description, pages);
    } catch (error) {
      onError(error);
    }
  }
  releaseFont(): void {
    releaseBitmapFont(this.font);
    this.font = getDefaultBitmapFont();
  }

  update({ text, align, tint, scaleX, wrappingWidth }: BitmapTextLook): void {
    const { view, font } = this;
    const { style } = view;
    const boxWidth = wrappingWidth === null ? null : wrappingWidth / (scaleX || 1);
    // These setters ignore a value that they already have.
    view.text = text;
    view.tint = tint;
    style.fontFamily = font.family;
    style.fontSize = font.size;
    style.align = align === 'center' || align === 'right' ? align : 'left';
    style.wordWrap = boxWidth !== null;
    style.wordWrapWidth = boxWidth ?? 0;
    const { width, height } = view.getLocalBounds();
    this.size = { width, height };
    view.anchor.x = getAnchorInBox(align, boxWidth ?? width, width);
  }
}
