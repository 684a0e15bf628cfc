/*
 * Adds a second list of conditions to a loop event and carries it through saving and loading under
 * a key of its own.
 */
import type { JsonRecord } from '../../serialization/json';
import { eventTypes } from '../../tables/eventTypes';
import { InstructionsList } from '../InstructionsList';
import { LoopEvent } from './LoopEvent';

/** Repeats while its first conditions are true. */
export class WhileEvent extends LoopEvent {
  readonly type = eventTypes.while;
  override readonly whileConditions = new InstructionsList();

  getWhileConditions(): InstructionsList {
    return this.whileConditions;
  }

  override save(): JsonRecord {
    return { ...super.save(), whileConditions: this.whileConditions.save() };
  }
  override load(data: JsonRecord): void {
    super.load(data);
    // Must read the same key that `save` writes, or the conditions would be lost.
    this.whileConditions.loadMember(data, 'whileConditions');
  }
}
