/** Edits of the sheet as undo steps, which remember what to select and show when they are undone or redone. */
import type { BaseEvent } from '@core/library';
import { type EditOptions, edit, redoEdit, undoEdit } from '@editor/project/edits/edit';
import type { HistoryActionType } from '@editor/project/edits/History';
import { getEventAtPath } from '@editor/project/events/getEventAtPath';
import {
  getEventPath,
  type InstructionListLabel,
  type InstructionsListContext,
  instructionListLabelOf,
  locateEvents,
} from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import { emptyEventsSelection, eventsSelectionOf, selectInstruction } from '../model/selection';
import { deselectHidden } from './select';

/** Paths and not rows, which folding would shift; nor events, which undo may have to create anew. */
interface HistoryPositions {
  positionsBeforeAction: number[][];
  positionAfterAction: number[][];
  instructionListLabel?: InstructionListLabel;
  instructionIndex?: number;
}

interface Step extends Pick<EditOptions, 'mergeKey'> {
  type?: HistoryActionType;
  /** The existing events that the step concerns. */
  events: readonly BaseEvent[];
  /** For a step that concerns one place in a list of instructions. */
  place?: { list: InstructionsListContext; index: number };
  /** Sub-events are rendered again too: they see the local variables. */
  changesVariables?: boolean;
}

const getPaths = (sheet: Sheet, events: readonly BaseEvent[]) =>
  locateEvents(sheet.events, events).map(getEventPath);

/** The `changeContext` of a step that leaves the events where they are. */
export function getPositions(sheet: Sheet, events: readonly BaseEvent[]): HistoryPositions {
  const paths = getPaths(sheet, events);
  return { positionsBeforeAction: paths, positionAfterAction: paths };
}

/** `change` returns the events to select on redo, unless they are those of the step. */
export function editEvents(sheet: Sheet, step: Step, change?: () => readonly BaseEvent[] | undefined): void {
  const positions = getPositions(sheet, step.events);
  if (step.place) {
    const instructionListLabel = instructionListLabelOf(step.place.list);
    // Sub-conditions have no label: their event is selected instead.
    if (step.place.list.event[instructionListLabel] === step.place.list.instrsList)
      Object.assign(positions, { instructionListLabel, instructionIndex: step.place.index });
  }
  const run = () => {
    const after = change?.();
    if (after) positions.positionAfterAction = getPaths(sheet, after);
  };
  const { type = 'EDIT', events: changed, mergeKey } = step;
  edit(sheet.editTarget, run, { type, changed, mergeKey, changeContext: positions });
  if (step.changesVariables) sheet.refresh();
}

/** A step that changes the content of one event. */
export const editEvent = (
  sheet: Sheet,
  event: BaseEvent,
  change?: () => void,
  options?: Omit<Step, 'events'>,
): void => editEvents(sheet, { ...options, events: [event] }, () => void change?.());

export const undo = (sheet: Sheet): void => travel(sheet, 'undo');
export const redo = (sheet: Sheet): void => travel(sheet, 'redo');

function travel(sheet: Sheet, direction: 'undo' | 'redo'): void {
  const step = (direction === 'undo' ? undoEdit : redoEdit)(sheet.editTarget);
  if (!step) return;
  sheet.focus();
  sheet.select(emptyEventsSelection);
  const positions = step.changeContext as HistoryPositions | undefined;
  if (!positions) return;

  const {
    positionsBeforeAction,
    positionAfterAction,
    instructionListLabel,
    instructionIndex = 0,
  } = positions;
  const isUndoneAddition = direction === 'undo' && step.type === 'ADD';
  const paths = direction === 'undo' && !isUndoneAddition ? positionsBeforeAction : positionAfterAction;
  const events = paths.flatMap((path) => getEventAtPath(sheet.events, path) ?? []);
  const [event] = events;
  if (!event) return;

  const instrsList = instructionListLabel && event[instructionListLabel];
  const instruction = instrsList?.instructions[Math.min(instructionIndex, instrsList.size() - 1)];
  if (instrsList && instruction) {
    const isCondition = instructionListLabel !== 'actions';
    sheet.select(selectInstruction(emptyEventsSelection, { event, instrsList, instruction, isCondition }));
  } else if (!isUndoneAddition) {
    sheet.select(eventsSelectionOf(events));
  }
  sheet.reveal({ event, instruction });
  // The others may be in events that stay folded.
  deselectHidden(sheet);
}
