/** The selection is an immutable record. Reducers return the same one when nothing changes. */
import type { BaseEvent, Instruction } from '@core/library';
import type { InstructionContext } from './eventContexts';

/** Both lists are in the order of selection. */
export interface EventsSelection {
  readonly selectedEvents: readonly BaseEvent[];
  readonly selectedInstructions: readonly InstructionContext[];
}

export const emptyEventsSelection: EventsSelection = { selectedEvents: [], selectedInstructions: [] };

/**
 * The set drops duplicates and keeps the order of first appearance. Selected instructions are
 * always dropped.
 */
export const eventsSelectionOf = (events: Iterable<BaseEvent>): EventsSelection => ({
  selectedEvents: [...new Set(events)],
  selectedInstructions: [],
});

export const isEventInSelection = (selection: EventsSelection, event: BaseEvent): boolean =>
  selection.selectedEvents.includes(event);

export const isInstructionInSelection = (selection: EventsSelection, instruction: Instruction): boolean =>
  selection.selectedInstructions.some((each) => each.instruction === instruction);

export const selectionHasAnything = (selection: EventsSelection): boolean =>
  selection.selectedEvents.length > 0 || selection.selectedInstructions.length > 0;

export function selectEvent(
  selection: EventsSelection,
  event: BaseEvent,
  multiSelect = false,
): EventsSelection {
  const isSelected = isEventInSelection(selection, event);
  // Without `multiSelect`, an event that is already selected leaves a larger selection alone: from
  // [A, B], choosing A keeps [A, B], while choosing C gives [C].
  if (!multiSelect) return isSelected ? selection : eventsSelectionOf([event]);
  const others = selection.selectedEvents.filter((each) => each !== event);
  // With `multiSelect` this toggles: from [A, B], A gives [B] and C gives [A, B, C]. Selected
  // instructions stay, so both lists can be filled at once.
  return { ...selection, selectedEvents: isSelected ? others : [...others, event] };
}

export function selectInstruction(
  selection: EventsSelection,
  context: InstructionContext,
  multiSelect = false,
): EventsSelection {
  // Unlike `selectEvent`, this never toggles: a selected instruction stays selected, whatever
  // `multiSelect` is.
  if (isInstructionInSelection(selection, context.instruction)) return selection;
  // Starting from the empty selection drops the selected events too, not just the other
  // instructions.
  const base = multiSelect ? selection : emptyEventsSelection;
  return { ...base, selectedInstructions: [...base.selectedInstructions, context] };
}

export function filterSelection(
  selection: EventsSelection,
  keepsEvent: (event: BaseEvent) => boolean,
  keepsInstruction: (context: InstructionContext) => boolean,
): EventsSelection {
  const selectedEvents = selection.selectedEvents.filter(keepsEvent);
  const selectedInstructions = selection.selectedInstructions.filter(keepsInstruction);
  // Filters can only remove, so equal lengths prove that nothing went. Returning the same record
  // matters because `Sheet.select` compares by identity to skip needless updates.
  return selectedEvents.length === selection.selectedEvents.length &&
    selectedInstructions.length === selection.selectedInstructions.length
    ? selection
    : { selectedEvents, selectedInstructions };
}

export const withoutDeadItems = (selection: EventsSelection): EventsSelection =>
  filterSelection(
    selection,
    (event) => event.isAlive,
    ({ instruction }) => instruction.isAlive,
  );

/**
 * One entry per instruction, so an event appears twice when two of its instructions are selected.
 */
export const selectionInstructionEvents = (selection: EventsSelection): BaseEvent[] =>
  selection.selectedInstructions.map(({ event }) => event);

/** The event that a command applies to: the last selected one that fits, else that of a selected instruction. */
export const selectionLastEvent = (
  selection: EventsSelection,
  fits: (event: BaseEvent) => boolean = () => true,
): BaseEvent | undefined =>
  selection.selectedEvents.findLast(fits) ?? selectionInstructionEvents(selection).findLast(fits);

/**
 * With A then B selected, and only A able to hold sub-events, this gives A.
 */
export const selectionLastEventWithSubEvents = (selection: EventsSelection) =>
  selectionLastEvent(selection, (event) => event.canHaveSubEvents());

export const selectionLastEventWithVariables = (selection: EventsSelection) =>
  selectionLastEvent(selection, (event) => event.canHaveVariables());

/**
 * Looks at selected events alone: with just instructions selected, it is false.
 */
export const selectionHasExecutableEvent = (selection: EventsSelection): boolean =>
  selection.selectedEvents.some((event) => event.isExecutable());
