/*
 * Stores JavaScript code along with the objects it receives and the state of its editor. In memory
 * the code is one string; in the saved data it is a list of lines, and loading accepts either
 * form. The editor's scroll and cursor positions are saved too, except in canonical mode, where
 * the data depends on the event's content and not on where the user last looked.
 */
import { type JsonRecord, readBoolean, readNumber, readString, readTexts } from '../../serialization/json';
import { Serializer } from '../../serialization/Serializer';
import { eventTypes } from '../../tables/eventTypes';
import { BaseEvent, type EventParameter } from '../BaseEvent';
import { Expression } from '../Expression';

/** Runs a piece of JavaScript. */
export class JsCodeEvent extends BaseEvent {
  readonly type = eventTypes.jsCode;
  inlineCode = '';
  useStrict = true;
  /** The object or group whose picked instances the code receives; empty for none. */
  readonly parameterObjects = new Expression();
  /** The code area takes the height of the sheet. */
  eventsSheetExpanded = false;
  // The last scroll and cursor position of the code editor.
  scrollTop = 0;
  cursorLine = 0;
  cursorColumn = 0;

  getInlineCode(): string {
    return this.inlineCode;
  }
  setInlineCode(code: string): void {
    this.inlineCode = code;
  }
  getParameterObjects(): string {
    return this.parameterObjects.text;
  }
  setParameterObjects(name: string): void {
    this.parameterObjects.text = name;
  }
  isEventsSheetExpanded(): boolean {
    return this.eventsSheetExpanded;
  }
  setEventsSheetExpanded(isExpanded: boolean): void {
    this.eventsSheetExpanded = isExpanded;
  }
  getScrollTop(): number {
    return this.scrollTop;
  }
  setScrollTop(value: number): void {
    this.scrollTop = value;
  }
  getCursorLine(): number {
    return this.cursorLine;
  }
  setCursorLine(value: number): void {
    this.cursorLine = value;
  }
  getCursorColumn(): number {
    return this.cursorColumn;
  }
  setCursorColumn(value: number): void {
    this.cursorColumn = value;
  }

  override rewriteTexts(rewrite: (text: string) => string): void {
    super.rewriteTexts(rewrite);
    // Unlike the expressions, the code is a plain string, so it has to be rewritten here in
    // addition to what the base class covers.
    this.inlineCode = rewrite(this.inlineCode);
  }

  override get parameters(): readonly EventParameter[] {
    return [{ type: 'object', expression: this.parameterObjects }];
  }

  override save(): JsonRecord {
    const data = super.save();
    // One entry per line: a code of 'a', a line break and 'b' is saved as two texts. Empty code
    // gives a list with one empty text, which joins back to an empty string.
    data['inlineCode'] = this.inlineCode.split('\n');
    data['parameterObjects'] = this.parameterObjects.text;
    data['useStrict'] = this.useStrict;
    data['eventsSheetExpanded'] = this.eventsSheetExpanded;
    // Has to come before the positions and after everything that belongs in canonical data; a new
    // member goes above or below this line accordingly.
    if (Serializer.isCanonicalMode()) return data;
    // Positions of zero are left out to keep the data short.
    if (this.scrollTop) data['scrollTop'] = this.scrollTop;
    if (this.cursorLine) data['cursorLine'] = this.cursorLine;
    if (this.cursorColumn) data['cursorColumn'] = this.cursorColumn;
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    const code = data['inlineCode'];
    // A plain string is taken as it is; a list is joined with the same line break that save splits
    // at.
    this.inlineCode = typeof code === 'string' ? code : readTexts(data, 'inlineCode').join('\n');
    this.parameterObjects.text = readString(data, 'parameterObjects');
    // Strict mode is on unless the data says otherwise, in line with the field's initial value.
    this.useStrict = readBoolean(data, 'useStrict', true);
    this.eventsSheetExpanded = readBoolean(data, 'eventsSheetExpanded');
    this.scrollTop = readNumber(data, 'scrollTop');
    this.cursorLine = readNumber(data, 'cursorLine');
    this.cursorColumn = readNumber(data, 'cursorColumn');
  }
}
