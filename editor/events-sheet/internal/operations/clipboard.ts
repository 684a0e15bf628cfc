/*
 * Copies, cuts and pastes events, conditions and actions through one clipboard entry, which holds
 * a list and a count for each of the three. Copying serializes the selection into that entry, and
 * the counts alone decide which kinds can be pasted. Pasting loads one list into a temporary
 * native list, checks it, and inserts it through the edit helpers. The native objects created
 * along the way are freed here.
 */
import type { EventsList, InstructionsList } from '@core/library';
import type { Json } from '@core/serialization/json';
import { eventTypes } from '@core/tables/eventTypes';
import { copyItems } from '@editor/project/edits/copyItems';
import { Clipboard } from '@foundation/Clipboard';
import { i18n, msg } from '@foundation/i18n';
import { reportDamagedClipboard, reportLeftOut } from '@foundation/messageBoxes';
import { SafeExtractor } from '@foundation/SafeExtractor';
import type { InstructionContext, InstructionsListContext } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import { deleteSelection, getSelectedTopLevelEvents } from './events';
import { editEvent, editEvents } from './history';
import { getSelectedInstructions } from './instructions';

const clipboardKind = 'EventsAndInstructions';

/**
 * The keys are also the prefixes of the clipboard's properties: `events` stands for `eventsCount`
 * and `eventsList`. Renaming one means renaming what `copySelection` writes.
 */
const partLabels = { events: msg('Events'), conditions: msg('Conditions'), actions: msg('Actions') };
type Part = keyof typeof partLabels;
const parts = Object.keys(partLabels) as Part[];

export function copySelection(sheet: Sheet): void {
  const events = getSelectedTopLevelEvents(sheet);
  const [conditions, actions] = [getSelectedInstructions(sheet, true), getSelectedInstructions(sheet, false)];
  // There, they see the same local variables.
  const list = sheet.locate(events[0])?.eventsList ?? (conditions[0] ?? actions[0])?.event.subEvents;
  // With nothing selected, the clipboard keeps what it had.
  if (!list) return;
  const save = (contexts: InstructionContext[]) => contexts.map(({ instruction }) => instruction.save());
  // Instructions travel inside a temporary standard event, so that `copyItems` gets nothing but
  // events. It goes first even when it is empty, because the callback takes the first record for
  // the instructions.
  const holder = vn.EventsList.readEvent({
    type: eventTypes.standard,
    conditions: save(conditions),
    actions: save(actions),
  });
  const target = { ...sheet.editTarget, events: list };
  copyItems(clipboardKind, target, [holder, ...events], ([instructions, ...eventsList]) => {
    const { conditions: conditionsList = [], actions: actionsList = [] } = instructions as Record<
      string,
      Json[]
    >;
    return {
      eventsList,
      eventsCount: eventsList.length,
      actionsList,
      actionsCount: actionsList.length,
      conditionsList,
      conditionsCount: conditionsList.length,
    };
  });
  // The holder was never put into a list of the project, so it is deleted by hand.
  holder.delete();
}

export function cutSelection(sheet: Sheet): void {
  // Copying has to come first, while the selected items still exist.
  copySelection(sheet);
  deleteSelection(sheet);
}

const has = (part: Part) =>
  (SafeExtractor.extractNumberProperty(Clipboard.get(clipboardKind), `${part}Count`) ?? 0) > 0;

export const hasEventsInClipboard = (): boolean => has('events');
export const hasInstructionsInClipboard = (isCondition: boolean): boolean =>
  has(isCondition ? 'conditions' : 'actions');

/**
 * Loads a part of the clipboard into a temporary list, and frees that after `paste`. Other programs can write the
 * clipboard, so nothing is pasted unless all of it could be read.
 */
function withClipboard<List extends EventsList | InstructionsList>(
  part: Part,
  list: List,
  paste: () => void,
) {
  // The `finally` frees the list on the early returns too, so `paste` must be done with it when it
  // returns.
  try {
    // Names the parts that the clipboard does have: pasting conditions when only actions were
    // copied reports the actions.
    if (!has(part)) return reportLeftOut(parts.filter(has).map((other) => i18n._(partLabels[other])));
    try {
      // A missing list is read as an empty one, which the check below then rejects, since the
      // count promised entries.
      const records = SafeExtractor.extractArrayProperty(Clipboard.get(clipboardKind), `${part}List`);
      list.load((records ?? []) as Json);
      const items: { type: string }[] = 'events' in list ? list.events : list.instructions;
      // Throwing here reports an empty list or a single bad entry in the same way as a failed
      // load.
      if (items.length === 0 || items.some(({ type }) => type === '')) throw new Error('A type is missing.');
    } catch (error) {
      return reportDamagedClipboard(error);
    }
    // This stays outside the inner `try`, so that an error during the insertion isn't reported as
    // a damaged clipboard.
    paste();
  } finally {
    list.delete();
  }
}

/**
 * In front of the last selected event, or of the one that holds the selected instructions. An empty sheet has nothing to
 * select, and takes them as they are.
 */
export function pasteEvents(sheet: Sheet): void {
  const { selectedEvents, selectedInstructions } = sheet.selection;
  const place = sheet.events.isEmpty()
    ? { eventsList: sheet.events, indexInList: 0 }
    : sheet.locate(selectedEvents.at(-1) ?? selectedInstructions.at(-1)?.event);
  // Without a selection, a sheet that has events offers no place, and nothing is pasted.
  if (!place) return;
  const { eventsList, indexInList } = place;
  const pasted = new vn.EventsList();
  // The offset keeps the copied order: two events pasted at index 3 land at 3 and 4, and the
  // selected one moves to 5.
  withClipboard('events', pasted, () =>
    editEvents(sheet, { type: 'ADD', events: [] }, () =>
      pasted.events.map((event, offset) => eventsList.insertEvent(event, indexInList + offset)),
    ),
  );
}

export function pasteInstructionsInInstructionsList(
  sheet: Sheet,
  list: InstructionsListContext,
  index = list.instrsList.size(),
): void {
  const pasted = new vn.InstructionsList();
  // Runs only after `withClipboard` has loaded the list; reading the size any earlier would give
  // 0.
  const insert = () => list.instrsList.insertInstructions(pasted, 0, pasted.size(), index);
  withClipboard(list.isCondition ? 'conditions' : 'actions', pasted, () =>
    editEvent(sheet, list.event, insert, { place: { list, index } }),
  );
}

/** In front of the last selected instruction. */
export function pasteInstructions(sheet: Sheet): void {
  // The context names the list that directly holds the instruction, so pasting at a sub-condition
  // stays among its siblings.
  const last = sheet.selection.selectedInstructions.at(-1);
  if (last)
    pasteInstructionsInInstructionsList(sheet, last, last.instrsList.instructions.indexOf(last.instruction));
}

export function pasteEventsOrInstructions(sheet: Sheet): void {
  const { selectedEvents, selectedInstructions } = sheet.selection;
  const last = selectedInstructions.at(-1);
  // Instructions of the selected kind win over events when the clipboard has both. With a
  // condition selected and only events copied, the events go in front of the condition's event.
  const isForEvents = hasEventsInClipboard() && !hasInstructionsInClipboard(!!last?.isCondition);
  if (selectedEvents.length === 0 && last && !isForEvents) pasteInstructions(sheet);
  else pasteEvents(sheet);
}
