/*
 * Keeps the text, look, scale and wrapping width of a text object and works out its size from
 * them. The size comes from the renderer, or from an estimate while there is none; a measured one
 * is cached without the scale. Setters of the text, look and wrapping therefore end in
 * `markTextChanged`, which drops the cache, while those of the scale only report a new size. When
 * the object's data is edited, only the differences between the old and the new data are taken
 * over, so other changes made by events stay.
 */
import { newText } from '@core/tables/objectContents';
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { readColor, writeColor } from '../colors';
import { readTextLook, type TextLook } from '../drawing/textLook';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { getChangedValues } from './custom/properties';
import { type ObjectRenderer, RuntimeObject } from './RuntimeObject';

type TextContent = typeof newText;
interface TextData extends ObjectData {
  content?: Partial<TextContent>;
}

/** Custom objects also pass numbers to their texts. */
const readText = ({ content }: TextData): string => String(content?.text ?? newText.text);

/** The renderer measures the text. */
export interface TextRenderer extends ObjectRenderer {
  measure(): { width: number; height: number };
}

/**
 * The part of the size that lies before the position: at a height of 40, 'center' gives 20,
 * 'bottom' gives 40 and an unknown word counts as 'top', so 0.
 */
const alignmentFactor = (alignment: string): number => {
  if (alignment === 'center') return 0.5;
  return alignment === 'right' || alignment === 'bottom' ? 1 : 0;
};

/** A text. With a custom width it wraps there; its position is at the side that it is aligned to. */
export class TextRuntimeObject extends RuntimeObject {
  /**
   * `declare` narrows the type without making a new field, which could overwrite what the base
   * class put there.
   */
  declare renderer: TextRenderer | null;
  private text: string;
  look: TextLook;
  /**
   * In unscaled pixels, and at least 1; null means that the text doesn't wrap and is as wide as
   * measured.
   */
  wrappingWidth: number | null = null;
  private scaleX = 1;
  private scaleY = 1;
  /** Cached per style and text: measuring is slow. */
  private size: { width: number; height: number } | null = null;

  constructor(container: InstanceContainer, data: TextData, instance?: InstanceData) {
    super(container, data, instance);
    this.text = readText(data);
    this.look = readTextLook(data.content);
    if (instance?.customSize) this.wrappingWidth = Math.max(1, instance.width ?? 0);
  }
  override updateFrom(data: TextData): void {
    // Taken before `super.updateFrom` gets the new data, because both comparisons below need the
    // old one.
    const old: TextData = this.data;
    const text = readText(data);
    // A text set by events survives an edit of something else, such as the color; it is replaced
    // only when the text in the data differs.
    if (text !== readText(old)) this.text = text;
    Object.assign(this.look, getChangedValues(readTextLook(old.content), readTextLook(data.content)));
    super.updateFrom(data);
    this.markTextChanged();
  }
  override showAgain(): void {
    // The renderer may measure something else now, for instance with a font that has loaded since,
    // so the cached size can't be kept.
    this.markTextChanged();
  }
  private markTextChanged(): void {
    this.size = null;
    this.markResized();
  }
  /**
   * Setters of the look use this instead of writing to `look`, as a direct write would leave the
   * cached size of the old style.
   */
  private changeLook(change: Partial<TextLook>): void {
    Object.assign(this.look, change);
    this.markTextChanged();
  }

  getText(): string {
    return this.text;
  }
  setText(text: string): void {
    if (text === this.text) return;
    this.text = text;
    this.markTextChanged();
  }

  // --- Size

  private measure(): { width: number; height: number } {
    // An estimate isn't kept: an object that isn't preloaded gets its renderer later.
    if (!this.renderer) return estimateSize(this.text, this.look);
    // Measured on the first request after a change only; later calls get the same object until
    // `markTextChanged` clears it.
    this.size ??= this.renderer.measure();
    return this.size;
  }
  override getOriginalWidth(): number {
    // A wrapping text is as wide as its wrapping width, even if its lines are shorter.
    return this.wrappingWidth ?? this.measure().width;
  }
  override getOriginalHeight(): number {
    return this.measure().height;
  }
  override getWidth(): number {
    return this.getOriginalWidth() * this.scaleX;
  }
  override getHeight(): number {
    return this.getOriginalHeight() * this.scaleY;
  }
  /** A text isn't stretched to a width: it wraps there. */
  override setWidth(width: number): void {
    // The wrapping width is unscaled, so at scale 2 a width of 100 is stored as 50, and `getWidth`
    // gives 100 again. At scale 0 it is divided by 1, as a division by 0 would store an endless
    // width.
    this.setWrappingWidth(width / (this.scaleX || 1));
  }
  isWrapping(): boolean {
    return this.wrappingWidth !== null;
  }
  setWrapping(isWrapping: boolean): void {
    // Wrapping starts at the present unscaled width, so the text doesn't jump. Asking for the
    // state that it already has keeps the wrapping width.
    if (isWrapping !== this.isWrapping()) this.wrappingWidth = isWrapping ? this.measure().width : null;
    this.markTextChanged();
  }
  getWrappingWidth(): number {
    return this.wrappingWidth ?? 0;
  }
  setWrappingWidth(width: number): void {
    this.wrappingWidth = Math.max(1, width);
    this.markTextChanged();
  }
  override getScaleX(): number {
    return this.scaleX;
  }
  override getScaleY(): number {
    return this.scaleY;
  }
  override setScaleX(scale: number): void {
    // Negative scales become 0. The cached size stays valid because it doesn't contain the scale.
    this.scaleX = Math.max(0, scale);
    this.markResized();
  }
  override setScaleY(scale: number): void {
    this.scaleY = Math.max(0, scale);
    this.markResized();
  }
  override getOriginY(): number {
    // Uses the scaled height, so the position stays at the aligned side when the text is scaled or
    // gets more lines.
    return this.getHeight() * alignmentFactor(this.look.verticalAlignment);
  }

  // --- Look

  getFontName(): string {
    return this.look.font;
  }
  setFontName(font: string): void {
    this.changeLook({ font });
  }
  getCharacterSize(): number {
    return this.look.characterSize;
  }
  setCharacterSize(characterSize: number): void {
    this.changeLook({ characterSize: Math.max(1, characterSize) });
  }
  getLineHeight(): number {
    return this.look.lineHeight;
  }
  setLineHeight(lineHeight: number): void {
    this.changeLook({ lineHeight });
  }
  getColor(): string {
    return writeColor(this.look.color);
  }
  setColor(color: string): void {
    this.changeLook({ color: readColor(color) });
  }
  isBold(): boolean {
    return this.look.isBold;
  }
  setBold(isBold: boolean): void {
    this.changeLook({ isBold });
  }
  isItalic(): boolean {
    return this.look.isItalic;
  }
  setItalic(isItalic: boolean): void {
    this.changeLook({ isItalic });
  }
  getTextAlignment(): string {
    return this.look.alignment;
  }
  setTextAlignment(alignment: string): void {
    this.changeLook({ alignment });
  }
  getVerticalTextAlignment(): string {
    return this.look.verticalAlignment;
  }
  setVerticalTextAlignment(verticalAlignment: string): void {
    this.changeLook({ verticalAlignment });
  }
  isOutlineEnabled(): boolean {
    return this.look.hasOutline;
  }
  setOutlineEnabled(hasOutline: boolean): void {
    this.changeLook({ hasOutline });
  }
  getOutlineThickness(): number {
    return this.look.outlineThickness;
  }
  setOutlineThickness(outlineThickness: number): void {
    this.changeLook({ outlineThickness });
  }
  getOutlineColor(): string {
    return writeColor(this.look.outlineColor);
  }
  setOutlineColor(color: string): void {
    this.changeLook({ outlineColor: readColor(color) });
  }
  isShadowEnabled(): boolean {
    return this.look.hasShadow;
  }
  setShadowEnabled(hasShadow: boolean): void {
    this.changeLook({ hasShadow });
  }
  getShadowDistance(): number {
    return this.look.shadowDistance;
  }
  setShadowDistance(shadowDistance: number): void {
    this.changeLook({ shadowDistance });
  }
  getShadowAngle(): number {
    return this.look.shadowAngle;
  }
  setShadowAngle(shadowAngle: number): void {
    this.changeLook({ shadowAngle });
  }
  getShadowColor(): string {
    return writeColor(this.look.shadowColor);
  }
  setShadowColor(color: string): void {
    this.changeLook({ shadowColor: readColor(color) });
  }
  getShadowOpacity(): number {
    return this.look.shadowOpacity;
  }
  setShadowOpacity(shadowOpacity: number): void {
    this.changeLook({ shadowOpacity });
  }
  getShadowBlurRadius(): number {
    return this.look.shadowBlurRadius;
  }
  setShadowBlurRadius(shadowBlurRadius: number): void {
    this.changeLook({ shadowBlurRadius });
  }
}

/** An estimate, good enough for a headless game. */
function estimateSize(
  text: string,
  { characterSize, lineHeight }: TextLook,
): { width: number; height: number } {
  // Only line breaks in the text count here; wrapping is ignored. With a character size of 20 and
  // no line height, "ab\nabcd" has 2 lines and at most 4 characters: 4 * 20 * 0.5 = 40 wide and 2
  // * 20 * 1.15 = 46 high.
  const lines = text.split('\n');
  const longest = Math.max(...lines.map((line) => line.length));
  return {
    width: longest * characterSize * 0.5,
    height: lines.length * (lineHeight || characterSize * 1.15),
  };
}
