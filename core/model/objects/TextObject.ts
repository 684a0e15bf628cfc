/*
 * Describes the settings of a text object as a table of rows and gives typed access to them. The
 * base class handles defaults, property edits, saving and loading on one content record. Two
 * things are special here: the font size has its own parser, and the saved record repeats three
 * values outside the content. Loading uses those repeated values only for records that have no
 * content at all.
 */
import type { JsonRecord } from '../../serialization/json';
import { newText } from '../../tables/objectContents';
import { degrees, pixels } from './numberRows';
import { RecordConfiguration, withDefaults } from './RecordConfiguration';

/** A negative size would hide the text. */
function parseSize(text: string): number | undefined {
  // Reads a leading number and ignores what follows, so '12px' gives 12. Both '-3' and 'abc' give
  // undefined, the latter because NaN >= 0 is false; updateProperty then keeps the old size. Zero
  // is accepted.
  const size = Number.parseFloat(text);
  return size >= 0 ? size : undefined;
}

/**
 * Names such as 'outlineColor' are unique, but labels aren't: three rows are labelled 'Color', and
 * only their groups tell them apart. The parser of 'characterSize' applies to text from the
 * property list.
 */
const rows = withDefaults(newText, [
  { name: 'text', type: 'string', label: 'Text' },
  { name: 'font', type: 'resource', label: 'Font', group: 'Font', extraInfo: 'font' },
  { name: 'characterSize', label: 'Font size', group: 'Font', ...pixels, parse: parseSize },
  { name: 'color', type: 'color', label: 'Color', group: 'Font' },
  { name: 'bold', type: 'boolean', label: 'Bold', group: 'Font' },
  { name: 'italic', type: 'boolean', label: 'Italic', group: 'Font' },
  { name: 'lineHeight', label: 'Line height', group: 'Font', ...pixels },
  {
    name: 'textAlignment',
    type: 'choice',
    label: 'Alignment',
    group: 'Font',
    choices: [
      ['left', 'Left'],
      ['center', 'Center'],
      ['right', 'Right'],
    ],
  },
  {
    name: 'verticalTextAlignment',
    type: 'choice',
    label: 'Vertical alignment',
    group: 'Font',
    choices: [
      ['top', 'Top'],
      ['center', 'Center'],
      ['bottom', 'Bottom'],
    ],
  },
  { name: 'isOutlineEnabled', type: 'boolean', label: 'Outline', group: 'Outline' },
  { name: 'outlineColor', type: 'color', label: 'Color', group: 'Outline' },
  { name: 'outlineThickness', label: 'Thickness', group: 'Outline', ...pixels },
  { name: 'isShadowEnabled', type: 'boolean', label: 'Shadow', group: 'Shadow' },
  { name: 'shadowColor', type: 'color', label: 'Color', group: 'Shadow' },
  { name: 'shadowOpacity', type: 'number', label: 'Opacity', group: 'Shadow' },
  { name: 'shadowDistance', label: 'Distance', group: 'Shadow', ...pixels },
  { name: 'shadowAngle', label: 'Angle', group: 'Shadow', ...degrees },
  { name: 'shadowBlurRadius', label: 'Blur radius', group: 'Shadow', ...pixels },
]);

/** An object that shows a text. */
export class TextObject extends RecordConfiguration<typeof rows> {
  constructor() {
    super(rows);
  }

  getText(): string {
    return this.content.text;
  }
  setText(value: string): void {
    this.content.text = value;
  }
  getFontName(): string {
    return this.content.font;
  }
  setFontName(value: string): void {
    this.content.font = value;
  }
  getCharacterSize(): number {
    return this.content.characterSize;
  }
  /**
   * Doesn't pass through parseSize: the caller is responsible for giving a size that isn't
   * negative.
   */
  setCharacterSize(value: number): void {
    this.content.characterSize = value;
  }
  getColor(): string {
    return this.content.color;
  }
  setColor(value: string): void {
    this.content.color = value;
  }
  isBold(): boolean {
    return this.content.bold;
  }
  setBold(value: boolean): void {
    this.content.bold = value;
  }
  isItalic(): boolean {
    return this.content.italic;
  }
  setItalic(value: boolean): void {
    this.content.italic = value;
  }
  getLineHeight(): number {
    return this.content.lineHeight;
  }
  setLineHeight(value: number): void {
    this.content.lineHeight = value;
  }
  getTextAlignment(): string {
    return this.content.textAlignment;
  }
  /**
   * Expects 'left', 'center' or 'right'; the value isn't checked here.
   */
  setTextAlignment(value: string): void {
    this.content.textAlignment = value;
  }
  getVerticalTextAlignment(): string {
    return this.content.verticalTextAlignment;
  }
  /**
   * Expects 'top', 'center' or 'bottom', so only 'center' is shared with the horizontal alignment.
   */
  setVerticalTextAlignment(value: string): void {
    this.content.verticalTextAlignment = value;
  }
  isOutlineEnabled(): boolean {
    return this.content.isOutlineEnabled;
  }
  /**
   * Changes only the switch: color and thickness stay stored, and are there again when the outline
   * is turned back on.
   */
  setOutlineEnabled(value: boolean): void {
    this.content.isOutlineEnabled = value;
  }
  getOutlineColor(): string {
    return this.content.outlineColor;
  }
  setOutlineColor(value: string): void {
    this.content.outlineColor = value;
  }
  getOutlineThickness(): number {
    return this.content.outlineThickness;
  }
  setOutlineThickness(value: number): void {
    this.content.outlineThickness = value;
  }
  isShadowEnabled(): boolean {
    return this.content.isShadowEnabled;
  }
  /**
   * As for the outline, the other shadow settings keep their values while the shadow is off.
   */
  setShadowEnabled(value: boolean): void {
    this.content.isShadowEnabled = value;
  }
  getShadowColor(): string {
    return this.content.shadowColor;
  }
  setShadowColor(value: string): void {
    this.content.shadowColor = value;
  }
  getShadowOpacity(): number {
    return this.content.shadowOpacity;
  }
  setShadowOpacity(value: number): void {
    this.content.shadowOpacity = value;
  }
  getShadowDistance(): number {
    return this.content.shadowDistance;
  }
  setShadowDistance(value: number): void {
    this.content.shadowDistance = value;
  }
  /**
   * In degrees; together with the distance, it places the shadow relative to the text.
   */
  getShadowAngle(): number {
    return this.content.shadowAngle;
  }
  setShadowAngle(value: number): void {
    this.content.shadowAngle = value;
  }
  getShadowBlurRadius(): number {
    return this.content.shadowBlurRadius;
  }
  setShadowBlurRadius(value: number): void {
    this.content.shadowBlurRadius = value;
  }

  /** Text, font and size are also stored next to the content: some tools look for them there. */
  override save(): JsonRecord {
    const { text, font, characterSize } = this.content;
    // The text changes its name on the way out: a content with text 'Hi' and size 20 is saved
    // whole under 'content', with string 'Hi' and characterSize 20 beside it.
    return { ...super.save(), string: text, font, characterSize };
  }
  override load(data: JsonRecord): void {
    // The default applies only when 'content' is missing. It then rebuilds a content from the
    // three outer values, with 'string' becoming 'text' again. When both are there, the content
    // wins and the outer copies are ignored.
    const { string, font, characterSize, content = { text: string, font, characterSize } } = data;
    super.load({ content });
  }
}
