/*
 * Gathers sub-events under a name and a color, without conditions or actions of its own. The color
 * is saved just when it was replaced, which is recognized by comparing with one shared array.
 */
import { type JsonRecord, readString } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { BaseEvent } from '../BaseEvent';
import { type Color, colorText, readColor } from '../color';

/**
 * Must not be modified in place: groups with the default color share this array.
 */
const defaultColor: Color = [62, 114, 158];

/** Holds other events under a name. */
export class GroupEvent extends BaseEvent {
  readonly type = eventTypes.group;
  name = '';
  backgroundColor = defaultColor;

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getBackgroundColorR(): number {
    return this.backgroundColor[0];
  }
  getBackgroundColorG(): number {
    return this.backgroundColor[1];
  }
  getBackgroundColorB(): number {
    return this.backgroundColor[2];
  }
  setBackgroundColor(red: number, green: number, blue: number): void {
    this.backgroundColor = [red, green, blue];
  }
  override rewriteTexts(rewrite: (text: string) => string): void {
    this.name = rewrite(this.name);
  }
  override canHaveSubEvents(): boolean {
    return true;
  }

  override save(): JsonRecord {
    const data = super.save();
    data['name'] = this.name;
    // Identity decides, so a color set to the same three numbers as the default is saved too.
    if (this.backgroundColor !== defaultColor) data['backgroundColor'] = colorText(this.backgroundColor);
    // Written even for an empty group, unlike in events with conditions and actions.
    data['events'] = this.subEvents.save();
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.name = readString(data, 'name');
    this.backgroundColor = readColor(data, 'backgroundColor', defaultColor);
    this.subEvents.loadMember(data, 'events');
  }
}
