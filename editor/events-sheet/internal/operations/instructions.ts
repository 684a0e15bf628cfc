/** Operations on conditions and actions. */
import type { Instruction, InstructionsList } from '@core/library';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import type { InstructionContext, InstructionsListContext } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import type { EditedInstruction } from '../model/SheetState';
import { emptyEventsSelection, selectInstruction } from '../model/selection';
import { editEvent, editEvents } from './history';

export const getSelectedConditions = (sheet: Sheet): InstructionContext[] =>
  sheet.selection.selectedInstructions.filter(({ isCondition }) => isCondition);

/**
 * The metadata is looked up among actions, hence `false`, so conditions are ruled out first. What
 * stays are the selected actions for which awaiting is optional.
 */
export const getSelectedAwaitableActions = (sheet: Sheet): InstructionContext[] =>
  sheet.selection.selectedInstructions.filter(
    ({ isCondition, instruction }) =>
      !isCondition && getInstructionMetadata(instruction.getType(), false).isOptionallyAsync(),
  );

/**
 * Changes all the instructions inside one `editEvents` call, so that one undo reverts them
 * together. With nothing to change it returns first, and no empty step is recorded.
 */
function editEach(sheet: Sheet, contexts: InstructionContext[], change: (instruction: Instruction) => void) {
  if (contexts.length === 0) return;
  editEvents(sheet, { events: contexts.map(({ event }) => event) }, () => {
    for (const { instruction } of contexts) change(instruction);
  });
}

export const invertSelectedConditions = (sheet: Sheet): void =>
  editEach(sheet, getSelectedConditions(sheet), (each) => each.setInverted(!each.isInverted()));

export const toggleAwaitingActions = (sheet: Sheet): void =>
  editEach(sheet, getSelectedAwaitableActions(sheet), (each) => each.setAwaited(!each.isAwaited()));

/**
 * Tells by identity whether `list` lies below the instruction, at any depth. The list that the
 * instruction itself sits in does not count.
 */
const holdsList = ({ subInstructions }: Instruction, list: InstructionsList): boolean =>
  subInstructions === list || !!subInstructions?.instructions.some((each) => holdsList(each, list));

/** The selected conditions or actions, without those inside another one of them, which come along anyway. */
export function getSelectedInstructions(sheet: Sheet, isCondition: boolean): InstructionContext[] {
  const selected = sheet.selection.selectedInstructions.filter((each) => each.isCondition === isCondition);
  return selected.filter(
    ({ instrsList }) => !selected.some((each) => holdsList(each.instruction, instrsList)),
  );
}

/** Selected instructions of the other kind stay where they are. */
export function canMoveSelectionTo(sheet: Sheet, list: InstructionsListContext): boolean {
  const moved = getSelectedInstructions(sheet, list.isCondition);
  // An instruction cannot go into its own sub-instructions: removing it from its old place would
  // take the inserted one along.
  return moved.length > 0 && !moved.some(({ instruction }) => holdsList(instruction, list.instrsList));
}

export function moveSelectionToInstructionsList(
  sheet: Sheet,
  list: InstructionsListContext,
  index: number,
  { shouldCopy = false } = {},
): void {
  if (!canMoveSelectionTo(sheet, list)) return;
  const moved = getSelectedInstructions(sheet, list.isCondition);
  sheet.focus();
  editEvents(sheet, { events: [list.event, ...moved.map(({ event }) => event)] }, () => {
    // Inserting comes before removing, so that `index` still means a place in the list as it was.
    // Moving x in [x, y, z] to index 2 gives [x, y, x, z] and then [y, x, z]. The offset keeps
    // several instructions in their order.
    for (const [offset, { instruction }] of moved.entries())
      list.instrsList.insert(instruction, index + offset);
    // Each position is looked up only now, as the insertions and earlier removals may have shifted
    // it.
    if (!shouldCopy)
      for (const { instrsList, instruction } of moved)
        instrsList.removeAt(instrsList.instructions.indexOf(instruction));
    return [list.event];
  });
}

const triggerOnceType = 'BuiltinCommonInstructions::Once';

/** "Trigger once" only does what users expect as the last condition. */
function keepTriggerOnceLast(list: InstructionsList): void {
  const isOnce = ({ type }: Instruction) => type === triggerOnceType;
  const once = list.instructions.findLast(isOnce);
  if (!once) return;
  // [A, Once, B] becomes [A, Once, B, Once] and then [A, B, Once]. The loop starts before the last
  // item and goes down, so that a removal does not shift the items still to be checked.
  if (once !== list.instructions.at(-1)) list.push_back(once);
  for (let index = list.size() - 2; index >= 0; index--) if (isOnce(list.get(index))) list.removeAt(index);
}

/**
 * Stores what the instruction editor made. An edited instruction keeps its identity, and so the selection and focus. A
 * new one is selected: the next key must not change what was selected before, and may be out of sight.
 */
export function submitInstruction(sheet: Sheet, list: EditedInstruction, edited: Instruction): void {
  const { event, instrsList, isCondition, instruction } = list;
  // A new instruction gets the index one past the end. After an undo, `travel` limits that to the
  // last instruction left.
  const index = instruction ? instrsList.instructions.indexOf(instruction) : instrsList.size();
  sheet.closeDialog();
  const change = () => {
    if (instruction) instruction.load(edited.save());
    else {
      instrsList.push_back(edited);
      // Read before `keepTriggerOnceLast` runs, which may append another instruction behind it.
      const added = instrsList.instructions.at(-1)!;
      sheet.select(
        selectInstruction(emptyEventsSelection, { event, instrsList, isCondition, instruction: added }),
      );
    }
    keepTriggerOnceLast(instrsList);
  };
  editEvent(sheet, event, change, { place: { list, index } });
}
