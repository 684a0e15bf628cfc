/*
 * Describes a loop whose number of runs comes from an expression. That expression is kept as text
 * and isn't evaluated here; the counter, conditions and actions come from the base classes.
 */
import { type JsonRecord, readString } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import type { EventParameter } from '../BaseEvent';
import { Expression } from '../Expression';
import { LoopEvent } from './LoopEvent';

/** Runs as many times as an expression says. */
export class RepeatEvent extends LoopEvent {
  readonly type = eventTypes.repeat;
  readonly repeatExpression = new Expression();

  getRepeatExpression(): Expression {
    return this.repeatExpression;
  }
  setRepeatExpressionPlainString(text: string): void {
    this.repeatExpression.text = text;
  }

  override get parameters(): readonly EventParameter[] {
    // The number of runs precedes the inherited counter variable.
    return [{ type: 'number', expression: this.repeatExpression }, ...super.parameters];
  }

  override save(): JsonRecord {
    // Written even when empty, so the member is there for each repeat event.
    return { ...super.save(), repeatExpression: this.repeatExpression.text };
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.repeatExpression.text = readString(data, 'repeatExpression');
  }
}
