/*
 * Holds a note with its background and text colors, and reports itself as not executable. Colors
 * are saved just when they differ from the shared defaults, and loading hands over those same
 * defaults as fallbacks.
 */
import { type JsonRecord, readString } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { BaseEvent } from '../BaseEvent';
import { type Color, colorText, readColor } from '../color';

/**
 * This very array marks an unchanged color, so it must be replaced and never modified in place;
 * otherwise all comments using it would change together.
 */
const defaultBackground: Color = [250, 236, 170];
const defaultText: Color = [0, 0, 0];

/** A comment in the sheet. */
export class CommentEvent extends BaseEvent {
  readonly type = eventTypes.comment;
  comment = '';
  backgroundColor = defaultBackground;
  textColor = defaultText;

  override isExecutable(): boolean {
    return false;
  }
  override rewriteTexts(rewrite: (text: string) => string): void {
    this.comment = rewrite(this.comment);
  }
  getComment(): string {
    return this.comment;
  }
  setComment(comment: string): void {
    this.comment = comment;
  }
  getBackgroundColorRed(): number {
    return this.backgroundColor[0];
  }
  getBackgroundColorGreen(): number {
    return this.backgroundColor[1];
  }
  getBackgroundColorBlue(): number {
    return this.backgroundColor[2];
  }
  setBackgroundColor(red: number, green: number, blue: number): void {
    // Creates a new array each time. Even setting 250, 236, 170 again therefore counts as a chosen
    // color and gets saved.
    this.backgroundColor = [red, green, blue];
  }
  getTextColorRed(): number {
    return this.textColor[0];
  }
  getTextColorGreen(): number {
    return this.textColor[1];
  }
  getTextColorBlue(): number {
    return this.textColor[2];
  }
  setTextColor(red: number, green: number, blue: number): void {
    this.textColor = [red, green, blue];
  }

  override save(): JsonRecord {
    const data = super.save();
    data['comment'] = this.comment;
    // Compares identity, not the three numbers, which is why the default has to stay the same
    // array.
    if (this.backgroundColor !== defaultBackground) data['backgroundColor'] = colorText(this.backgroundColor);
    if (this.textColor !== defaultText) data['textColor'] = colorText(this.textColor);
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.comment = readString(data, 'comment');
    this.backgroundColor = readColor(data, 'backgroundColor', defaultBackground);
    this.textColor = readColor(data, 'textColor', defaultText);
  }
}
