/*
 * Checks what works on whole sheets: search and replace, removal, folding, positions, and the
 * visits that call the page back. Expected events are written as paths of indexes, which `nameOf`
 * finds by identity. Searches read the shared sheet directly, while tests that change events load
 * a saved copy into a new list, so that the sheet stays as the other tests expect it.
 */
import { expect, test } from 'vitest';
import type { BaseEvent } from '../../events/BaseEvent';
import { EventsList } from '../../events/EventsList';
import { createCoreLibrary } from '../../initialize';
import { buildRichProject } from '../../testing/richProject';

const vn = createCoreLibrary();
const project = buildRichProject();
const sheet = project.getLayout('Shore').events;

/** What an event is called in these tests: its kind, and its place in the sheet. */
function nameOf(event: BaseEvent, list = sheet, prefix = ''): string {
  for (const [index, candidate] of list.events.entries()) {
    const name = `${prefix}${index}`;
    if (candidate === event) return name;
    const inside = nameOf(event, candidate.subEvents, `${name}.`);
    if (inside) return inside;
  }
  return '';
}

type Filters = { matchCase?: boolean; conditions?: boolean; actions?: boolean; texts?: boolean } & {
  sentences?: boolean;
  names?: boolean;
};
/**
 * Filters that a row leaves out are off, so each row shows the effect of those it names.
 */
const search = (text: string, filters: Filters) =>
  vn.EventsRefactorer.searchInEvents(
    project.getCurrentPlatform(),
    sheet,
    text,
    filters.matchCase ?? false,
    filters.conditions ?? false,
    filters.actions ?? false,
    filters.texts ?? false,
    filters.sentences ?? false,
    filters.names ?? false,
  ).items.map(({ event }) => nameOf(event));

// The two rows for `delete` differ only in `sentences`: the word is in what the action's sentence
// says, not in its parameters. An empty text finds nothing, though every string contains it, and
// `(` is searched as a plain character.
test.each<[string, Filters, string[]]>([
  ['gull', { texts: true }, ['0', '2']],
  ['gull', { texts: true, matchCase: true }, []],
  ['hunger', { conditions: true }, ['2.0']], // In a condition inside another.
  ['hunger', { actions: true }, ['2.0']],
  ['wind', { conditions: true }, ['2.0', '3']], // In the conditions that a loop repeats for.
  ['score / 2', { texts: true }, ['4']],
  ['delete', { actions: true }, []],
  ['delete', { actions: true, sentences: true }, ['2.1']],
  ['Harbor::', { actions: true, names: true }, ['2.0']],
  ['', { texts: true, actions: true, conditions: true }, []],
  ['(', { texts: true }, ['7']],
])('searching "%s" with %o finds the events %o', (text, filters, found) => {
  expect(search(text, filters)).toEqual(found);
});

test('replacing takes the text literally, and returns the changed events', () => {
  const events = new EventsList();
  events.load(sheet.save());
  const { objects } = project.getLayout('Shore');
  const replace = (text: string, replacement: string) =>
    vn.EventsRefactorer.replaceStringInEvents(
      project.objects,
      objects,
      events,
      text,
      replacement,
      false,
      true,
      true,
      false,
    ).items.length;
  // `$&` would insert the matched text if it were read as a replacement pattern. Case is ignored
  // here, so `keeper.` also matches `Keeper.`.
  expect(replace('keeper.', '$& is not a pattern: (')).toBe(1);
  expect(JSON.stringify(events.save())).toContain('"$& is not a pattern: (Health"');
  // The call before has replaced every occurrence, so no event changes and none is returned.
  expect(replace('Keeper.', '')).toBe(0);
});

test('chosen events and instructions are removed at any depth, also when nested', () => {
  const events = new EventsList();
  events.load(sheet.save());
  // Everything is fetched before the launch, because removing the first event shifts the indexes
  // of the others.
  const group = events.getEventAt(2);
  const standard = group.getSubEvents().getEventAt(0);
  const or = standard.getInstructionList('conditions').get(0);
  const remover = new vn.EventsRemover();
  remover.addEventToRemove(events.getEventAt(0));
  remover.addEventToRemove(standard.getSubEvents().getEventAt(0));
  remover.addInstructionToRemove(or);
  // Its parent is chosen as well, so it disappears with the parent, and the remover never gets to
  // it.
  remover.addInstructionToRemove(or.getSubInstructions().get(1));
  remover.addInstructionToRemove(standard.getInstructionList('actions').get(1));
  remover.launch(events);
  // Only one less, although two events were removed: the count leaves out nested events.
  expect(events.getEventsCount()).toBe(sheet.getEventsCount() - 1);
  expect(standard.getInstructionList('conditions').size()).toBe(0);
  expect(standard.getInstructionList('actions').size()).toBe(3);
  expect(standard.getSubEvents().isEmpty()).toBe(true);
});

test('folding and positions count events from top to bottom', () => {
  const events = new EventsList();
  events.load(sheet.save());
  // Lists the folded events from top to bottom, each before its sub-events.
  const folded = () => {
    const names: string[] = [];
    const visit = (event: BaseEvent) => {
      if (event.folded) names.push(nameOf(event, events));
      event.subEvents.events.forEach(visit);
    };
    events.events.forEach(visit);
    return names;
  };
  vn.EventsListUnfolder.foldAll(events);
  // Events 0, 1 and 7 are missing because they can't have sub-events.
  expect(folded()).toEqual(['2', '2.0', '2.0.0', '2.1', '3', '4', '5', '6']);
  const deepest = events.getEventAt(2).getSubEvents().getEventAt(0).getSubEvents().getEventAt(0);
  vn.EventsListUnfolder.unfoldWhenContaining(events, deepest);
  // Only the ancestors `2` and `2.0` have opened. The event `2.0.0` stays folded, as do those
  // beside the path.
  expect(folded()).toEqual(['2.0.0', '2.1', '3', '4', '5', '6']);
  vn.EventsListUnfolder.unfoldToLevel(events, 0);
  // Level 0 is the top of the sheet, so folded events inside `2` stay as they were.
  expect(folded()).toEqual(['2.0.0', '2.1']);
  vn.EventsListUnfolder.unfoldToLevel(events, -1);
  expect(folded()).toEqual([]);

  const finder = new vn.EventsPositionFinder();
  finder.addEventToSearch(events.getEventAt(3));
  finder.addEventToSearch(deepest);
  finder.addEventToSearch(sheet.getEventAt(0));
  finder.launch(events);
  // Positions count nested events: 0, 1, 2, 2.0, 2.0.0 and 2.1 take 0 to 5, so event 3 is at 6 and
  // `deepest` at 4. The last event searched belongs to the original sheet, not to the copy, hence
  // -1.
  expect(finder.getPositions().toJSArray()).toEqual([6, 4, -1]);
});

test("the page's callbacks are called for all events, with their scope", () => {
  const worker = new vn.ReadOnlyArbitraryEventsWorkerWithContextJS();
  const walk = () => {
    vn.ProjectBrowserHelper.exposeProjectEventsWithoutExtensions(project, worker);
    const harbor = project.getEventsFunctionsExtension('Harbor');
    vn.ProjectBrowserHelper.exposeEventsFunctionsExtensionEvents(project, harbor, worker);
  };
  // No callback is assigned yet, and the one for events is the first to be checked.
  expect(walk).toThrow('you forgot ReadOnlyArbitraryEventsWorkerWithContextJS::doVisitEvent.');

  let eventsCount = 0;
  const places = new Set<string>();
  const unknownVariables: string[] = [];
  worker.doVisitEvent = () => eventsCount++;
  worker.doVisitInstruction = (instruction, _isCondition, scope) => {
    // Six names joined by slashes, empty where the scope has none:
    // `//Harbor/Floating//doStepPreEvents` has no scene, external events or object.
    places.add(
      [
        scope.getLayoutName(),
        scope.getExternalEventsName(),
        scope.getEventsFunctionsExtensionName(),
        scope.getEventsBasedBehaviorName(),
        scope.getEventsBasedObjectName(),
        scope.getEventsFunctionName(),
      ].join('/'),
    );
    const name = instruction.getParameter(0).getPlainString();
    // Collects variables that the scope passed along doesn't know, to show that it includes those
    // declared by events further out.
    if (instruction.getType() === 'SetNumberVariable' && !scope.getVariablesContainersList().has(name))
      unknownVariables.push(name);
  };
  walk();
  expect([...places]).toEqual([
    'Menu/////',
    'Shore/////',
    'Shore/Weather////',
    '//Harbor///SoundHorn',
    '//Harbor/Floating//doStepPreEvents',
    '//Harbor//Boat/onCreated',
  ]);
  expect(unknownVariables).toEqual([]); // One of them is only known in the event around it.
  const allCount = eventsCount;
  // Reset, since the same callback goes on counting in the second walk.
  eventsCount = 0;
  worker.setSkipDisabledEvents(true);
  walk();
  // Exactly one event in the walked sheets is skipped for being disabled.
  expect(eventsCount).toBe(allCount - 1);
});
