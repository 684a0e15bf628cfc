/*
 * Runs the operations on a sheet over a small test scene and checks them mostly by `outline`,
 * which writes the event tree as one line. Before each test a new sheet gets the events `a(b c) d
 * e`: b and c are sub-events of a. Tests select events by name, operate on them, and often undo
 * and redo. The name is a parameter inside the event, so it can still be told which event is which
 * after a move, a change of type or a paste.
 */
import '@editor/instructions/testing/loadCore';
import type { BaseEvent, EventsList, VariablesContainer } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { makeInstruction, makeTestScope } from '@editor/instructions/testing/makeTestScope';
import { edit } from '@editor/project/edits/edit';
import { followVariables } from '@editor/project/followVariables';
import { Clipboard } from '@foundation/Clipboard';
import { reportLeftOut } from '@foundation/messageBoxes';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { followProject } from '../model/followProject';
import { Sheet } from '../model/Sheet';
import { emptyEventsSelection, eventsSelectionOf, selectInstruction } from '../model/selection';
import { findEventDrop } from '../tree/eventDrops';
import { flattenEventsTree } from '../tree/rows';
import {
  copySelection,
  cutSelection,
  pasteEvents,
  pasteEventsOrInstructions,
  pasteInstructionsInInstructionsList,
} from './clipboard';
import {
  addNewEvent,
  deleteSelection,
  extractEventsToFunction,
  moveEvent,
  moveEventsIntoNewGroup,
  replaceEventsByFunctionCall,
  replaceSelectedEventType,
  toggleDisabled,
} from './events';
import { editEvent, redo, undo } from './history';
import { moveSelectionToInstructionsList, submitInstruction } from './instructions';
import { changeSearchForm, goToSearchResult, replaceInEvents, searchOrGoToNextResult } from './search';
import { setFolded } from './select';

// Vitest hoists this above the imports and replaces the functions of the module by mocks, so that
// no message box opens and the calls of `reportLeftOut` can be checked.
vi.mock('@foundation/messageBoxes');

let sheet: Sheet;
let stop: () => void;

/** Each event is named by the parameter of its action, whose extension is missing. */
const record = (name: string, ...events: object[]) => ({
  type: eventTypes.standard,
  conditions: [{ type: { value: 'Gone::Is' }, parameters: [] }],
  actions: [{ type: { value: 'Gone::Do' }, parameters: [name] }],
  events,
});
/**
 * Events without an action read as `#`: comments, groups, and standard events that were just
 * added.
 */
const nameOf = (event: BaseEvent) => event.actions?.instructions[0]?.parameters[0] ?? '#';
const outline = (list: EventsList = sheet.events): string =>
  list.events
    .map((event) => nameOf(event) + (event.subEvents.isEmpty() ? '' : `(${outline(event.subEvents)})`))
    .join(' ');
/**
 * Looks the event up at each call, because undo may create events anew and one kept from before
 * would be stale. An unknown name throws, which fails the test.
 */
const named = (name: string) =>
  flattenEventsTree(sheet.events).find(({ event }) => nameOf(event) === name)!.event;
const select = (...names: string[]) => sheet.select(eventsSelectionOf(names.map(named)));
/**
 * The result describes a list; tests that select one of its instructions add `instruction` to it.
 */
const listOf = (name: string, isCondition: boolean) => {
  const event = named(name);
  return { event, isCondition, instrsList: (isCondition ? event.conditions : event.actions)! };
};

beforeEach(() => {
  const { layout, accessor } = makeTestScope();
  const events = layout.getEvents();
  events.load(JSON.parse(JSON.stringify([record('a', record('b'), record('c')), record('d'), record('e')])));
  sheet = new Sheet(() => ({ events, projectScopedContainersAccessor: accessor, isActive: true }));
  // Keeps the sheet in step with edits of the project; the returned function ends that after each
  // test.
  stop = followProject(sheet);
});
afterEach(() => stop());

// Each row has a title, the names to select, the operation and the outline expected after it.
// Names are given out of order on purpose: d, b and a are grouped as `a(b c) d`, where b comes
// along inside a and not a second time. The paste puts `a(b c) e` above the selected d.
it.each<[string, string[], () => unknown, string]>([
  ['adds an event below', ['b'], () => addNewEvent(sheet, eventTypes.standard), 'a(b # c) d e'],
  ['adds a comment above', ['b'], () => addNewEvent(sheet, eventTypes.comment), 'a(# b c) d e'],
  ['deletes', ['b', 'e'], () => deleteSelection(sheet), 'a(c) d'],
  [
    'deletes nothing that a folded event hides',
    ['b', 'e'],
    () => {
      // Folding a takes b out of the selection, so only e is deleted. The single undo after the
      // unfolding must bring e back, so folding may not add a step of its own.
      setFolded(sheet, named('a'), true);
      deleteSelection(sheet);
      setFolded(sheet, named('a'), false);
    },
    'a(b c) d',
  ],
  ['groups in the order of the sheet', ['d', 'b', 'a'], () => moveEventsIntoNewGroup(sheet), '#(a(b c) d) e'],
  [
    'pastes without nested duplicates',
    ['e', 'b', 'a'],
    () => [copySelection(sheet), select('d'), pasteEvents(sheet)],
    'a(b c) a(b c) e d e',
  ],
])('%s, as one undo step', (_title, selected, operate, expected) => {
  const saved = sheet.events.save();
  select(...selected);
  operate();
  expect(outline()).toBe(expected);
  undo(sheet);
  // Compares all the saved data and not just the outline, so that a lost condition or flag would
  // show as well.
  expect(sheet.events.save()).toEqual(saved);
  redo(sheet);
  expect(outline()).toBe(expected);
});

it('gives the focus to what has taken the place of a deleted event', () => {
  // The deletions add up. Without b, c moves up to its row; e was the last row, so the focus falls
  // back to d; deleting a takes c along and leaves d in the first row.
  const focused = ['b', 'e', 'a'].map((name) => {
    select(name);
    deleteSelection(sheet);
    return nameOf(sheet.state.revealRequest!.event);
  });
  expect(focused).toEqual(['c', 'd', 'd']);
});

it('pastes into an empty sheet, where nothing can be selected', () => {
  // b and c go with a, so the cut leaves no event beside which to paste.
  select('a', 'd', 'e');
  cutSelection(sheet);
  pasteEventsOrInstructions(sheet);
  expect(outline()).toBe('a(b c) d e');
});

it('pastes events beside the one whose action is selected, as after adding an action', () => {
  select('e');
  copySelection(sheet);
  const actions = listOf('d', false);
  sheet.select(
    selectInstruction(emptyEventsSelection, { ...actions, instruction: actions.instrsList.get(0) }),
  );
  // The selection holds an action while the clipboard holds an event. It is pasted above d, the
  // event of that action.
  pasteEventsOrInstructions(sheet);
  expect(outline()).toBe('a(b c) e d e');
});

it('says that actions were copied, when they cannot be pasted', () => {
  const actions = listOf('d', false);
  sheet.select(selectInstruction(sheet.selection, { ...actions, instruction: actions.instrsList.get(0) }));
  copySelection(sheet);
  // With only an event selected, there is no list of instructions to take the copied action.
  select('e');
  pasteEventsOrInstructions(sheet);
  expect(reportLeftOut).toHaveBeenCalledWith(['Actions']);
});

it('pastes what was copied with the names that its variables have by then', () => {
  const action = { type: { value: 'SetNumberVariable' }, parameters: ['Speed', '=', 'Speed + 1'] };
  const inner = { ...record('x'), conditions: [], actions: [action] };
  const variables = [{ name: 'Speed', type: 'number', value: 0 }];
  // The local `Speed` of the outer event hides the scene variable of the same name, so the action
  // inside refers to the local one.
  const owner = { ...record('a', inner), variables };
  const rename = (container: VariablesContainer, newName: string) => {
    // The UUIDs must exist before the old state is serialized: by them the changeset recognizes a
    // renamed variable, instead of taking it for one removed and another added.
    container.ensurePersistentUuids();
    const old = new vn.SerializerElement();
    container.serializeTo(old);
    container.rename(container.getNameAt(0), newName);
    const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(old, container);
    followVariables(sheet.project, container, changeset, old);
  };
  const sceneVariables = sheet.scope.layout!.getVariables();
  const pasted = ['event', 'action'].map((copied) => {
    sheet.events.load(JSON.parse(JSON.stringify([owner])));
    sceneVariables.clear();
    sceneVariables.insertNew('Speed', 0);
    const [event] = sheet.events.events;
    const child = event!.subEvents.events[0]!;
    const list = { event: child, isCondition: false, instrsList: child.actions! };
    sheet.select(
      copied === 'event'
        ? eventsSelectionOf([child])
        : selectInstruction(sheet.selection, { ...list, instruction: list.instrsList.get(0) }),
    );
    copySelection(sheet);
    // Renaming the scene variable must leave the copy alone, although the name is the same; only
    // the second renaming concerns it.
    rename(sceneVariables, 'Other');
    rename(event!.getVariables(), 'Pace');
    if (copied === 'event') pasteEvents(sheet);
    else pasteInstructionsInInstructionsList(sheet, list);
    const actions = event!.subEvents.events.flatMap((each) => each.actions!.instructions);
    return actions.map(({ parameters }) => parameters.join(' '));
  });
  // The outer pair is for the copied event and the copied action, the inner pair for the original
  // and what was pasted. Both the variable parameter and the expression have to follow.
  expect(pasted).toEqual(Array(2).fill(Array(2).fill('Pace = Pace + 1')));
});

it('undoes the pasting of an event that has local variables', () => {
  // This is a step of its own, before the paste. The undo below must take back only the paste.
  editEvent(sheet, named('d'), () => named('d').getVariables().insertNew('Speed', 0));
  select('d');
  copySelection(sheet);
  pasteEvents(sheet);
  undo(sheet);
  expect(outline()).toBe('a(b c) d e');
  redo(sheet);
  expect(outline()).toBe('a(b c) d d e');
});

it('renders sub-events again when a local variable above them is undone', () => {
  editEvent(sheet, named('a'), () => named('a').getVariables().insertNew('Speed', 0));
  // Read after the variable was added, so that only the undo can raise the revisions. b is inside
  // a and sees its variables; d is outside and must not be rendered again.
  const before = ['b', 'd'].map((name) => sheet.getRevision(named(name)));
  undo(sheet);
  expect(['b', 'd'].map((name, index) => sheet.getRevision(named(name)) > before[index]!)).toEqual([
    true,
    false,
  ]);
});

it('replaces the selected event, and not its neighbour, after it has shifted', () => {
  select('d');
  // The comment goes above d, which shifts from index 1 to 2 and stays selected. A remembered
  // index would now replace the comment.
  addNewEvent(sheet, eventTypes.comment);
  replaceSelectedEventType(sheet, eventTypes.else);
  expect(outline()).toBe('a(b c) # d e');
  expect(named('d').type).toBe(eventTypes.else);
});

it.each([
  [['a'], 'ad', eventTypes.standard],
  [['d'], 'd', eventTypes.else],
  [['b', 'd', 'e'], 'ade', eventTypes.standard],
])('extracts an "Else" so that it runs when it did: %s', (names, extracted, type) => {
  // Makes d the "Else" of a. Selecting a then brings d along, and a standard call replaces both. d
  // alone is the end of the chain, so its call becomes an "Else". With b, d and e, going back from
  // d adds a, which already contains b.
  select('d');
  replaceSelectedEventType(sheet, eventTypes.else);
  select(...names);
  extractEventsToFunction(sheet);
  const { dialog } = sheet.store.getState();
  const events = dialog?.kind === 'extraction' ? dialog.events : [];
  expect(events.map(nameOf).join('')).toBe(extracted);
  replaceEventsByFunctionCall(sheet, events, 'Tools', new vn.EventsFunction());
  // The call is the one event left at the top level whose first action is not the recorded one.
  const call = sheet.events.events.find((event) => event.actions?.instructions[0]?.type !== 'Gone::Do');
  expect([call?.type, call?.actions?.size()]).toEqual([type, 1]);
});

it('extracts the "Else" after a loop with it: after the call it would never run', () => {
  // After a loop, d is no valid "Else". `getChain` still takes it, because going forward it looks
  // only at the type.
  sheet.events.load(JSON.parse(JSON.stringify([{ ...record('a'), type: eventTypes.repeat }, record('d')])));
  select('d');
  replaceSelectedEventType(sheet, eventTypes.else);
  select('a');
  extractEventsToFunction(sheet);
  const { dialog } = sheet.store.getState();
  expect(dialog?.kind === 'extraction' && dialog.events.map(nameOf)).toEqual(['a', 'd']);
});

it.each(['a', '#', 'd'])('groups an "Else" with what it follows, when %s is selected', (name) => {
  select('d');
  replaceSelectedEventType(sheet, eventTypes.else);
  // The comment lands between a and d. From a the chain is followed forward over it, from d
  // backward, and from the comment itself both ways, so all three selections give the same group.
  addNewEvent(sheet, eventTypes.comment);
  select(name);
  moveEventsIntoNewGroup(sheet);
  expect(outline()).toBe('#(a(b c) # d) e');
});

// The rows are a, b, c, d and e, from 0 to 4. Below c, depth 1 stays inside a and depth 0 leaves
// it; below b, depth 0 has no effect, as c still follows inside a. Dropping a into itself changes
// nothing, and row 5, past the end, appends.
it.each<[string, number, boolean, number, string]>([
  ['e', 0, true, 0, 'e a(b c) d'],
  ['e', 0, false, 1, 'a(e b c) d'],
  ['e', 2, false, 1, 'a(b c e) d'],
  ['e', 2, false, 0, 'a(b c) e d'],
  ['e', 1, false, 0, 'a(b e c) d'],
  ['c', 2, true, 0, 'a(b) c d e'],
  ['a', 1, false, 3, 'a(b c) d e'],
  ['a', 5, false, 2, 'd e a(b c)'],
])('drops %s on row %i (upper half: %s) at depth %i', (name, rowIndex, isInUpperHalf, depth, expected) => {
  const pointer = { rowIndex, isInUpperHalf, depth };
  const drop = findEventDrop(sheet.events, flattenEventsTree(sheet.events), named(name), pointer);
  if (drop) moveEvent(sheet, named(name), drop.point);
  expect(outline()).toBe(expected);
});

it('moves only the selected instructions of the kind of the target list', () => {
  // The last argument adds to the selection, so a condition and an action of d are selected
  // together. Only the condition may move; the outline would show `#` for d if its action had gone
  // too.
  for (const list of [listOf('d', true), listOf('d', false)])
    sheet.select(selectInstruction(sheet.selection, { ...list, instruction: list.instrsList.get(0) }, true));
  moveSelectionToInstructionsList(sheet, listOf('e', true), 0);
  expect([named('d').conditions?.size(), named('e').conditions?.size(), outline()]).toEqual([
    0,
    2,
    'a(b c) d e',
  ]);
});

it('keeps a single "trigger once", as the last condition', () => {
  const list = listOf('d', true);
  const once = 'BuiltinCommonInstructions::Once';
  // The second "once" replaces the first. `Other` is then added behind it, and "once" moves to the
  // end again.
  for (const type of [once, once, 'Other']) submitInstruction(sheet, list, makeInstruction(type));
  expect(list.instrsList.instructions.map(({ type }) => type)).toEqual(['Gone::Is', 'Other', once]);
});

it('selects what was added, and nothing that is out of sight', () => {
  select('a');
  submitInstruction(sheet, listOf('d', false), makeInstruction('Other'));
  // Deletes the added action, which is selected now, and not a, which was selected before.
  deleteSelection(sheet);
  expect([outline(), named('d').actions?.size()]).toEqual(['a(b c) d e', 1]);

  select('a', 'b');
  toggleDisabled(sheet);
  setFolded(sheet, named('a'), true);
  // The undone step concerned a and b, so both are selected again; b is then dropped, as a is
  // still folded.
  undo(sheet);
  expect(sheet.selection.selectedEvents.map(nameOf)).toEqual(['a']);
});

// The last case has a well-formed event before a malformed one: the good one may not be pasted
// alone either.
it.each([['text'], [[1, 2]], [[{}]], [[record('x'), { type: eventTypes.standard, actions: 7 }]]])(
  'pastes nothing from %j',
  (eventsList) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    Clipboard.set('EventsAndInstructions', { eventsList, eventsCount: 1 });
    select('d');
    pasteEvents(sheet);
    expect(outline()).toBe('a(b c) d e');
  },
);

it('searches from the selection on, and replaces in one step', () => {
  changeSearchForm(sheet, { searchText: 'Gone', searchInInstructionNames: true });
  searchOrGoToNextResult(sheet);
  select('e');
  // Each of the five events is one result, although both its condition and its action match. From
  // e the first step finds e itself at 4, the next wraps around to 0, and the step back wraps to
  // 4.
  const offsets = ([1, 1, -1] as const).map((step) => {
    goToSearchResult(sheet, step);
    return sheet.state.searchHighlight?.focusOffset;
  });
  expect(offsets).toEqual([4, 0, 4]);
  // The capital letter still finds b, as the case is ignored here.
  changeSearchForm(sheet, { searchText: 'B' });
  replaceInEvents(sheet, 'x');
  expect(outline()).toBe('a(x c) d e');
  undo(sheet);
  expect(outline()).toBe('a(b c) d e');
});

it('closes a dialog, and drops search results, whose event a tool has removed', () => {
  changeSearchForm(sheet, { searchText: 'b' });
  searchOrGoToNextResult(sheet);
  sheet.openDialog({ kind: 'instruction', ...listOf('b', true) });
  // Removes a, and with it b, on which both the dialog and the only search result depend.
  edit(sheet.editTarget, () => sheet.events.removeEventAt(0), { origin: 'tool' });
  expect(sheet.state).toMatchObject({
    dialog: null,
    wasDialogInterrupted: true,
    searchHighlight: { results: [] },
  });
});

it('extracts no events that a tool has changed since the dialog opened', () => {
  const changeByTool = (name: string) =>
    edit(sheet.editTarget, () => named(name).actions?.get(0).setParameter(0, 'x'), { origin: 'tool' });
  select('a');
  extractEventsToFunction(sheet);
  // d is not among the events to extract, so the dialog stays open. b is, as a sub-event of a, so
  // changing it closes the dialog.
  changeByTool('d');
  expect(sheet.state.dialog?.kind).toBe('extraction');
  changeByTool('b');
  expect(sheet.state).toMatchObject({ dialog: null, wasDialogInterrupted: true });
});

it('makes one step of a spell of typing, however long its pauses', () => {
  // The same object is passed with both edits, which marks them as one spell of typing.
  const [event, mergeKey] = [named('d'), {}];
  const now = vi.spyOn(Date, 'now');
  for (const [index, text] of ['x', 'xy'].entries()) {
    // The edits are a minute apart by the mocked clock. One undo must still go back past `x` to d.
    now.mockReturnValue(index * 60_000);
    editEvent(sheet, event, () => event.actions?.get(0).setParameter(0, text), { mergeKey });
  }
  now.mockRestore();
  undo(sheet);
  expect(outline()).toBe('a(b c) d e');
});
