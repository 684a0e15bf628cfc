/*
 * Describes a loop over the instances of an object, with an optional sort expression, direction
 * and limit. The texts are held in expressions that stay the same objects for the event's
 * lifetime, while setters and load replace just their text. Saving leaves out the options that
 * have their default value, so a plain loop stores little more than its object.
 */
import { type JsonRecord, readString } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import type { EventParameter } from '../BaseEvent';
import { Expression } from '../Expression';
import { LoopEvent } from './LoopEvent';

/** Runs once for each picked instance of an object, optionally sorted and limited. */
export class ForEachEvent extends LoopEvent {
  readonly type = eventTypes.forEach;
  /** An object or a group; empty when none is chosen. */
  readonly objectToPick = new Expression();
  /** Empty for the default order. */
  readonly orderBy = new Expression();
  /**
   * Kept even while there is no sort expression, so the direction isn't lost when that expression
   * is cleared.
   */
  order: 'asc' | 'desc' = 'asc';
  /** Empty without a limit. Only counts together with an order. */
  readonly limit = new Expression();

  getObjectToPick(): string {
    return this.objectToPick.text;
  }
  setObjectToPick(name: string): void {
    this.objectToPick.text = name;
  }
  getOrderBy(): string {
    return this.orderBy.text;
  }
  setOrderBy(text: string): void {
    this.orderBy.text = text;
  }
  getOrderByExpression(): Expression {
    return this.orderBy;
  }
  getOrder(): 'asc' | 'desc' {
    return this.order;
  }
  setOrder(order: 'asc' | 'desc'): void {
    this.order = order;
  }
  getLimit(): string {
    return this.limit.text;
  }
  setLimit(text: string): void {
    this.limit.text = text;
  }
  getLimitExpression(): Expression {
    return this.limit;
  }

  override get parameters(): readonly EventParameter[] {
    // Sort expression and limit are listed as numbers even when empty, so whoever reads the list
    // has to cope with empty texts.
    return [
      { type: 'object', expression: this.objectToPick },
      { type: 'number', expression: this.orderBy },
      { type: 'number', expression: this.limit },
      ...super.parameters,
    ];
  }

  override save(): JsonRecord {
    const data = super.save();
    data['object'] = this.objectToPick.text;
    if (this.orderBy.text) data['orderBy'] = this.orderBy.text;
    // Ascending is the default and leaves no trace in the data.
    if (this.order === 'desc') data['order'] = this.order;
    if (this.limit.text) data['limit'] = this.limit.text;
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.objectToPick.text = readString(data, 'object');
    this.orderBy.text = readString(data, 'orderBy');
    // Anything but 'desc', a missing member included, is read as ascending, which matches what
    // save leaves out.
    this.order = readString(data, 'order') === 'desc' ? 'desc' : 'asc';
    this.limit.text = readString(data, 'limit');
  }
}
