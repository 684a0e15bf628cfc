/*
 * Owns an ordered list of instructions: what comes in is cloned, so later changes to the caller's
 * instruction don't reach the list. `set` and `load` put the replacement in place first and
 * destroy the former instructions last.
 */
import { insertAt, itemAt, removeAt, replaceAll } from '../binding/namedList';
import { passFormerContentOn } from '../serialization/formerContent';
import { type Json, readItems } from '../serialization/json';
import { loaded, SerializableList } from '../serialization/SerializableObject';
import { Instruction } from './Instruction';

/** Conditions or actions, in the order in which they run. What callers insert is copied. */
export class InstructionsList extends SerializableList {
  instructions: Instruction[] = [];

  size(): number {
    return this.instructions.length;
  }
  get(index: number): Instruction {
    return itemAt(this.instructions, index, 'instruction');
  }
  insert(instruction: Instruction, position: number): Instruction {
    return insertAt(this.instructions, instruction.clone(), position);
  }
  push_back(instruction: Instruction): void {
    this.instructions.push(instruction.clone());
  }
  /** Copies a range of another list, which may be this one. */
  insertInstructions(source: InstructionsList, start: number, count: number, position: number): void {
    // `slice` fixes the range before anything is inserted, so a list can be copied into itself:
    // for a, b with both inserted at 1, the result is a, copy of a, copy of b, b.
    source.instructions.slice(start, start + count).forEach((instruction, index) => {
      this.insert(instruction, position + index);
    });
  }
  set(index: number, instruction: Instruction): void {
    const former = this.get(index);
    this.instructions[index] = instruction.clone();
    // Destroyed only after cloning, so that an instruction can also be set to its own place.
    former.destroy();
  }
  removeAt(index: number): void {
    removeAt(this.instructions, index);
  }
  clear(): void {
    replaceAll(this.instructions, []);
  }

  save(): Json[] {
    const data = this.instructions.map((instruction) => instruction.save());
    passFormerContentOn(this, data);
    return data;
  }
  load(data: Json): void {
    // `Object` turns null or a plain value into an object and leaves a list as it is.
    passFormerContentOn(Object(data), this);
    const { instructions } = this;
    // If an item can't be read, this throws before the assignment, and the former instructions
    // stay in use.
    this.instructions = readItems(data, (item) => loaded(new Instruction(), item));
    for (const instruction of instructions) instruction.destroy();
  }

  protected override destroyChildren(): void {
    this.clear();
  }
}
