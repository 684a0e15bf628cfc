/*
 * Keeps an instruction as plain strings and flags, and hands out `Expression` views that read and
 * write those strings in place. The views share the `parameters` array, so it may be swapped for
 * another only together with dropping them, as `load` does. Copies are made by saving and loading,
 * so anything that `save` leaves out is missing from a clone. This module and `InstructionsList`
 * import each other, which works because each uses the other only inside methods.
 */
import { passFormerContentOn } from '../serialization/formerContent';
import { type JsonRecord, readBoolean, readRecord, readString, readTexts } from '../serialization/json';
import { loaded, SerializableObject } from '../serialization/SerializableObject';
import { Expression } from './Expression';
import { InstructionsList } from './InstructionsList';

/** A condition or an action: a type and its parameters. */
export class Instruction extends SerializableObject {
  /** Empty until one is chosen. */
  type = '';
  inverted = false;
  awaited = false;
  parameters: string[] = [];
  /** Conditions inside a condition. Most instructions never have any. */
  subInstructions?: InstructionsList;
  private expressions?: Expression[];

  getType(): string {
    return this.type;
  }
  setType(type: string): void {
    this.type = type;
  }
  isInverted(): boolean {
    return this.inverted;
  }
  setInverted(isInverted: boolean): void {
    this.inverted = isInverted;
  }
  isAwaited(): boolean {
    return this.awaited;
  }
  setAwaited(isAwaited: boolean): void {
    this.awaited = isAwaited;
  }

  getParametersCount(): number {
    return this.parameters.length;
  }
  /** New parameters are empty. */
  setParametersCount(count: number): void {
    // Growing by `length` alone would leave holes instead of empty strings, so the loop fills up
    // first and the assignment below only ever shortens.
    while (this.parameters.length < count) this.parameters.push('');
    this.parameters.length = count;
  }
  /** An instruction can hold fewer parameters than its type declares: those that are missing are empty. */
  getParameter(index: number): Expression {
    this.expressions ??= [];
    this.expressions[index] ??= new Expression(this.parameters, index);
    return this.expressions[index];
  }
  setParameter(index: number, text: string): void {
    // The maximum keeps parameters behind the index. On an empty instruction, setting index 1 to
    // `Enemy` gives an empty text followed by `Enemy`.
    this.setParametersCount(Math.max(this.parameters.length, index + 1));
    this.parameters[index] = text;
  }

  getSubInstructions(): InstructionsList {
    this.subInstructions ??= new InstructionsList();
    return this.subInstructions;
  }

  clone(): Instruction {
    return loaded(new Instruction(), this.save());
  }

  save(): JsonRecord {
    const type: JsonRecord = { value: this.type };
    if (this.inverted) type['inverted'] = true;
    if (this.awaited) type['awaited'] = true;
    // The list is copied, since the views would otherwise write into the saved record.
    const data: JsonRecord = { type, parameters: [...this.parameters] };
    // Checks the length, because merely asking for the sub-instructions creates an empty list.
    if (this.subInstructions?.instructions.length) data['subInstructions'] = this.subInstructions.save();
    passFormerContentOn(this, data);
    return data;
  }
  load(data: JsonRecord): void {
    passFormerContentOn(data, this);
    const type = readRecord(data, 'type');
    this.type = readString(type, 'value');
    this.inverted = readBoolean(type, 'inverted');
    this.awaited = readBoolean(type, 'awaited');
    this.parameters = readTexts(data, 'parameters');
    // The cached views still point to the former array and would show its texts.
    this.expressions = undefined;
    // An existing list is loaded even when the data has none; skipping it would keep the former
    // sub-instructions.
    if (data['subInstructions'] || this.subInstructions)
      this.getSubInstructions().loadMember(data, 'subInstructions');
  }

  protected override destroyChildren(): void {
    this.subInstructions?.destroy();
  }
}
