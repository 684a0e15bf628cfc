/*
 * Collects events and instructions by identity, then takes them out of a list in one recursive
 * pass. The add methods fill two sets that `launch` reads at each depth and leaves filled, so
 * everything to remove must be added before it.
 */
import { BoundObject } from '../../binding/BoundObject';
import { removeWhere } from '../../binding/namedList';
import type { BaseEvent } from '../../events/BaseEvent';
import type { EventsList } from '../../events/EventsList';
import type { Instruction } from '../../events/Instruction';
import type { InstructionsList } from '../../events/InstructionsList';

/** Removes the chosen events and instructions from a sheet, at any depth. */
export class EventsRemover extends BoundObject {
  private readonly events = new Set<BaseEvent>();
  private readonly instructions = new Set<Instruction>();

  addEventToRemove(event: BaseEvent): void {
    this.events.add(event);
  }
  addInstructionToRemove(instruction: Instruction): void {
    this.instructions.add(instruction);
  }

  launch(list: EventsList): void {
    // Removing comes first, so that the loop descends only into events that stay; the content of a
    // removed one goes with it.
    removeWhere(list.events, (event) => this.events.has(event));
    for (const { whileConditions, conditions, actions, subEvents } of list.events) {
      for (const instructions of [whileConditions, conditions, actions]) this.removeIn(instructions);
      this.launch(subEvents);
    }
  }
  private removeIn(list: InstructionsList | undefined): void {
    // An event may lack some of the three lists.
    if (!list) return;
    removeWhere(list.instructions, (instruction) => this.instructions.has(instruction));
    for (const { subInstructions } of list.instructions) this.removeIn(subInstructions);
  }
}
