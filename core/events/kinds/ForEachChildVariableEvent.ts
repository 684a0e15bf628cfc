/*
 * Describes a loop over the children of a variable by the names of up to four variables: the
 * iterable, the child's value, its name and the inherited counter. The names are held as
 * expressions, which the parameters list exposes and which saving turns into plain text.
 */
import { type JsonRecord, readString } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import type { EventParameter } from '../BaseEvent';
import { Expression } from '../Expression';
import { LoopEvent } from './LoopEvent';

/** Runs once for each child of a structure or an array, optionally storing it and its name in variables. */
export class ForEachChildVariableEvent extends LoopEvent {
  readonly type = eventTypes.forEachChildVariable;
  readonly iterableVariable = new Expression();
  /** Receives the child; empty if unused. */
  readonly valueIteratorVariable = new Expression();
  /** Receives the name of the child; empty if unused. */
  readonly keyIteratorVariable = new Expression();

  getIterableVariableName(): string {
    return this.iterableVariable.text;
  }
  setIterableVariableName(name: string): void {
    this.iterableVariable.text = name;
  }
  getValueIteratorVariableName(): string {
    return this.valueIteratorVariable.text;
  }
  setValueIteratorVariableName(name: string): void {
    this.valueIteratorVariable.text = name;
  }
  getKeyIteratorVariableName(): string {
    return this.keyIteratorVariable.text;
  }
  setKeyIteratorVariableName(name: string): void {
    this.keyIteratorVariable.text = name;
  }

  /**
   * The array is new on each access, but it holds the event's own expressions, so changing an
   * expression's text through it changes the event.
   */
  override get parameters(): readonly EventParameter[] {
    // The three own entries come first and the inherited counter last; code that goes by position
    // depends on this order.
    return [
      { type: 'variable', expression: this.iterableVariable },
      { type: 'variable', expression: this.valueIteratorVariable },
      { type: 'variable', expression: this.keyIteratorVariable },
      ...super.parameters,
    ];
  }

  override save(): JsonRecord {
    // All three names are written even when empty, unlike the counter, which the base class leaves
    // out.
    return {
      ...super.save(),
      iterableVariable: this.iterableVariable.text,
      valueIteratorVariable: this.valueIteratorVariable.text,
      keyIteratorVariable: this.keyIteratorVariable.text,
    };
  }
  override load(data: JsonRecord): void {
    // Loads conditions, actions, sub-events and the counter before the names of this loop.
    super.load(data);
    this.iterableVariable.text = readString(data, 'iterableVariable');
    this.valueIteratorVariable.text = readString(data, 'valueIteratorVariable');
    this.keyIteratorVariable.text = readString(data, 'keyIteratorVariable');
  }
}
