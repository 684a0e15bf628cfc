import type { JsonRecord } from '../../serialization/json';
import { degrees, pixels } from './numberRows';
import { RecordConfiguration } from './RecordConfiguration';

const rows = [
  { name: 'text', type: 'string', value: 'Text', label: 'Text' },
  { name: 'font', type: 'resource', value: '', label: 'Font', group: 'Font', extraInfo: 'font' },
  { name: 'characterSize', value: 20, label: 'Font size', group: 'Font', ...pixels },
  { name: 'color', type: 'color', value: '0;0;0', label: 'Color', group: 'Font' },
  { name: 'bold', type: 'boolean', value: false, label: 'Bold', group: 'Font' },
  { name: 'italic', type: 'boolean', value: false, label: 'Italic', group: 'Font' },
  { name: 'lineHeight', value: 0, label: 'Line height', group: 'Font', ...pixels },
  {
    name: 'textAlignment',
    type: 'choice',
    value: 'left',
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
    value: 'top',
    label: 'Vertical alignment',
    group: 'Font',
    choices: [
      ['top', 'Top'],
      ['center', 'Center'],
      ['bottom', 'Bottom'],
    ],
  },
  { name: 'isOutlineEnabled', type: 'boolean', value: false, label: 'Outline', group: 'Outline' },
  { name: 'outlineColor', type: 'color', value: '255;255;255', label: 'Color', group: 'Outline' },
  { name: 'outlineThickness', value: 2, label: 'Thickness', group: 'Outline', ...pixels },
  { name: 'isShadowEnabled', type: 'boolean', value: false, label: 'Shadow', group: 'Shadow' },
  { name: 'shadowColor', type: 'color', value: '0;0;0', label: 'Color', group: 'Shadow' },
  { name: 'shadowOpacity', type: 'number', value: 127, label: 'Opacity', group: 'Shadow' },
  { name: 'shadowDistance', value: 4, label: 'Distance', group: 'Shadow', ...pixels },
  { name: 'shadowAngle', value: 90, label: 'Angle', group: 'Shadow', ...degrees },
  { name: 'shadowBlurRadius', value: 2, label: 'Blur radius', group: 'Shadow', ...pixels },
] as const;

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
  setTextAlignment(value: string): void {
    this.content.textAlignment = value;
  }
  getVerticalTextAlignment(): string {
    return this.content.verticalTextAlignment;
  }
  setVerticalTextAlignment(value: string): void {
    this.content.verticalTextAlignment = value;
  }
  isOutlineEnabled(): boolean {
    return this.content.isOutlineEnabled;
  }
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
    return { ...super.save(), string: text, font, characterSize };
  }
  override load(data: JsonRecord): void {
    const { string, font, characterSize, content = { text: string, font, characterSize } } = data;
    super.load({ content });
  }
}
