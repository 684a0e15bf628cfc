import { type JsonRecord, readString } from '../../serialization/json';
import type { EventParameter } from '../BaseEvent';
import { Expression } from '../Expression';
import { ActingEvent } from './ActingEvent';

/** The base class of loop events. */
export abstract class LoopEvent extends ActingEvent {
  /** One of the event's own variables, which counts the iterations; empty without a counter. */
  readonly loopIndexVariable = new Expression();

  getLoopIndexVariableName(): string {
    return this.loopIndexVariable.text;
  }
  setLoopIndexVariableName(name: string): void {
    this.loopIndexVariable.text = name;
  }

  override get parameters(): readonly EventParameter[] {
    return [{ type: 'variable', expression: this.loopIndexVariable }];
  }

  override save(): JsonRecord {
    const data = super.save();
    if (this.loopIndexVariable.text) data['loopIndexVariable'] = this.loopIndexVariable.text;
    return data;
  }
  override load(data: JsonRecord): void {
    super.load(data);
    this.loopIndexVariable.text = readString(data, 'loopIndexVariable');
  }
}
