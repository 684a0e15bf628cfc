/** What the mouse does by clicking and dragging, for the keyboard: arrows select and fold, and with Alt they move. */
import type { BaseEvent } from '@core/library';
import type { EventContext, InstructionContext } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import {
  emptyEventsSelection,
  eventsSelectionOf,
  selectEvent,
  selectInstruction,
  selectionLastEvent,
} from '../model/selection';
import { flattenEventsTree } from '../tree/rows';
import { endOf, type InsertionPoint, moveEvent } from './events';
import { moveSelectionToInstructionsList } from './instructions';
import { setFolded } from './select';

export type Direction = 'up' | 'down' | 'left' | 'right';

/**
 * Does nothing without an event, so callers can pass on a missing neighbour at either end of the
 * rows, or the missing parent of a top-level event.
 */
function goToEvent(sheet: Sheet, event: BaseEvent | undefined, extendsSelection = false): void {
  if (!event) return;
  const { selection } = sheet;
  // The last event is where the cursor stands. With [A, B] selected, extending back to A toggles B
  // off and leaves [A]; extending to C toggles C on and gives [A, B, C].
  const last = selection.selectedEvents.at(-1);
  if (!extendsSelection) sheet.select(eventsSelectionOf([event]));
  // Going back over what was just added shrinks the selection.
  else
    sheet.select(
      selectEvent(selection, last && selection.selectedEvents.includes(event) ? last : event, true),
    );
  sheet.reveal({ event, shouldFocus: true });
}

function goToInstruction(sheet: Sheet, context: InstructionContext, extendsSelection = false): void {
  // The choice of base already decides whether the old selection stays, so `multiSelect` can be
  // true in both cases.
  sheet.select(selectInstruction(extendsSelection ? sheet.selection : emptyEventsSelection, context, true));
  sheet.reveal({ event: context.event, instruction: context.instruction, shouldFocus: true });
}

/** In reading order, with sub-conditions. */
function listInstructions(event: BaseEvent): InstructionContext[] {
  // A list that the event lacks counts as empty. Each instruction comes right before its
  // sub-instructions, and its context names the list that directly holds it, which moving and
  // pasting need.
  const visit = (instrsList: BaseEvent['actions'], isCondition: boolean): InstructionContext[] =>
    instrsList?.instructions.flatMap((instruction) => [
      { event, instrsList, isCondition, instruction },
      ...visit(instruction.subInstructions, isCondition),
    ]) ?? [];
  return [
    ...visit(event.whileConditions, true),
    ...visit(event.conditions, true),
    ...visit(event.actions, false),
  ];
}

/**
 * Selected events take precedence: an instruction is the cursor only while no event is selected.
 */
const getCurrentInstruction = ({ selection }: Sheet) =>
  selection.selectedEvents.length === 0 ? selection.selectedInstructions.at(-1) : undefined;

/** Without a selection, it starts at `fallback`: the event that has the focus, or the first one in view. */
export function moveCursor(
  sheet: Sheet,
  direction: Direction,
  extendsSelection: boolean,
  fallback: BaseEvent | undefined,
): void {
  // With only instructions selected, this is the event that holds the last of them.
  const event = selectionLastEvent(sheet.selection);
  if (!event) {
    goToEvent(sheet, fallback);
    return;
  }
  // Right counts as a step forward too: on an instruction, it goes to the next one.
  const step = direction === 'up' ? -1 : 1;
  const current = getCurrentInstruction(sheet);
  if (current) {
    if (direction === 'left') {
      goToEvent(sheet, event);
      return;
    }
    const all = listInstructions(event);
    // Stepping past either end gives undefined. Up from the first instruction then goes to its
    // event, and down from the last falls through to the rows below, towards the next event.
    const next = all[all.findIndex(({ instruction }) => instruction === current.instruction) + step];
    if (next) {
      goToInstruction(sheet, next, extendsSelection);
      return;
    }
    if (direction === 'up') {
      goToEvent(sheet, event);
      return;
    }
  }
  const hasSubEvents = !event.getSubEvents().isEmpty();
  // The first press folds an open event, and the next one goes to its parent. At the top level
  // there is none, and the selection stays.
  if (direction === 'left') {
    if (hasSubEvents && !event.isFolded()) {
      setFolded(sheet, event, true);
      return;
    }
    goToEvent(sheet, sheet.locate(event)?.parent?.event);
    return;
  }
  if (direction === 'right') {
    if (hasSubEvents && event.isFolded()) {
      setFolded(sheet, event, false);
      return;
    }
    const [first] = listInstructions(event);
    // `current` is still set when right was pressed on the last instruction; without this check
    // the cursor would jump back to the first.
    if (first && !current) goToInstruction(sheet, first);
    return;
  }
  const rows = flattenEventsTree(sheet.events);
  goToEvent(sheet, rows[rows.findIndex((row) => row.event === event) + step]?.event, extendsSelection);
}

/**
 * The index is that of the gap to insert into, counted while the event is still in its list.
 */
function getMoveTarget(context: EventContext, direction: Direction): InsertionPoint | undefined {
  const { eventsList, indexInList, parent } = context;
  // Offset 0 is the gap just before the parent, and 1 the gap just after it. Top-level events have
  // no parent to leave, so they get no target.
  const besideParent = (offset: number) =>
    parent ? { eventsList: parent.eventsList, index: parent.indexInList + offset } : undefined;
  switch (direction) {
    case 'up':
      return indexInList > 0 ? { eventsList, index: indexInList - 1 } : besideParent(0);
    case 'down':
      // In [A, B, C], A moves down to gap 2, between B and C; gap 1 would leave it where it is.
      // The last event of a list moves out, to just after its parent.
      return indexInList < eventsList.events.length - 1
        ? { eventsList, index: indexInList + 2 }
        : besideParent(1);
    case 'left':
      return besideParent(1);
    case 'right': {
      // Moving right makes the event the last child of the sibling above it. A first event has no
      // such sibling.
      const previous = eventsList.events[indexInList - 1];
      return previous?.canHaveSubEvents() ? endOf(previous.getSubEvents()) : undefined;
    }
  }
}

/** Moves the last selected event, or instruction, by one place. */
export function nudgeSelection(sheet: Sheet, direction: Direction): void {
  const current = getCurrentInstruction(sheet);
  if (current) {
    const { instructions } = current.instrsList;
    const from = instructions.indexOf(current.instruction);
    // Left and right give no change, and an index outside the list finds no instruction, so an
    // instruction never leaves its own list here.
    const to = from + { up: -1, down: 1, left: 0, right: 0 }[direction];
    if (to === from || !instructions[to]) return;
    // The move below takes the whole selection, so it is first reduced to this one instruction.
    sheet.select(selectInstruction(emptyEventsSelection, current));
    // Again a gap counted before the removal: from 1 down to 2 passes 3, and from 1 up to 0 passes
    // 0.
    moveSelectionToInstructionsList(sheet, current, to > from ? to + 1 : to);
    // The instruction is looked up again at its new place, instead of selecting the reference from
    // before the move.
    goToInstruction(sheet, { ...current, instruction: current.instrsList.get(to) });
    return;
  }
  const context = sheet.locate(sheet.selection.selectedEvents.at(-1));
  const target = context && getMoveTarget(context, direction);
  if (!context || !target) return;
  moveEvent(sheet, context.event, target);
  goToEvent(sheet, context.event);
}
