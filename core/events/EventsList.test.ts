/*
 * Checks that events survive saving and loading, that broken data is refused as a whole, and that
 * events and parameter views keep their identity through changes. The records at the top are plain
 * JSON built out of one another, and the tests on events turn them into a fresh `EventsList`
 * through `load`, so no event is shared between tests. The canonical mode of `Serializer` is the
 * one setting that a test here switches globally, and that test has to switch it back.
 */
import { expect, test } from 'vitest';
import type { JsonRecord } from '../serialization/json';
import { Serializer } from '../serialization/Serializer';
import { SerializerElement } from '../serialization/SerializerElement';
import { eventTypes } from '../tables/eventTypes';
import { createEvent } from './createEvent';
import { EventsList } from './EventsList';
import { Instruction } from './Instruction';

const condition: JsonRecord = {
  type: { value: 'BuiltinCommonInstructions::Or', inverted: true },
  parameters: ['', 'Score.best["Anna"]'],
  subInstructions: [{ type: { value: 'DepartScene' }, parameters: [''] }],
};
const action: JsonRecord = { type: { value: 'Wait', awaited: true }, parameters: ['1 + 2'] };
const acting: JsonRecord = {
  conditions: [condition],
  actions: [action, action],
  variables: [{ name: 'Round', type: 'number', value: 3 }],
  events: [{ type: eventTypes.comment, comment: 'Inside' }],
};
/**
 * The index variable is what the loops have beyond `acting`; the test on changing types relies on
 * a standard event dropping it.
 */
const loop: JsonRecord = { ...acting, loopIndexVariable: 'Round' };

/**
 * The order matters for the first two, which the test on damaged data picks by index. The last one
 * has a type that isn't in `eventTypes`, and its arbitrary members must still come back.
 */
const samples: JsonRecord[] = [
  { type: eventTypes.standard, ...acting, disabled: true, folded: true, aiGeneratedEventId: 'ai-1' },
  { type: eventTypes.else, ...acting },
  { type: eventTypes.while, ...loop, whileConditions: [condition] },
  { type: eventTypes.repeat, ...loop, repeatExpression: '3 * Count' },
  { type: eventTypes.forEach, ...loop, object: 'Enemy', orderBy: 'Enemy.X()', order: 'desc', limit: '2' },
  {
    type: eventTypes.forEachChildVariable,
    ...loop,
    iterableVariable: 'Items',
    valueIteratorVariable: 'item',
    keyIteratorVariable: 'key',
  },
  { type: eventTypes.group, name: 'Movement', backgroundColor: '1;2;3', events: [{ type: eventTypes.link }] },
  { type: eventTypes.comment, comment: 'Two\nlines', backgroundColor: '4;5;6', textColor: '7;8;9' },
  { type: eventTypes.link, target: 'Shared events' },
  {
    type: eventTypes.jsCode,
    inlineCode: ['const a = "\\n";\r', '', '\treturn a;'],
    parameterObjects: 'Enemy',
    useStrict: false,
    eventsSheetExpanded: true,
    cursorLine: 2,
  },
  { type: 'Gone::Event', whatever: { it: ['held'] }, disabled: true },
];

const load = (data: JsonRecord[]): EventsList => {
  const events = new EventsList();
  events.load(data);
  return events;
};

test.each(samples)('an event of the type $type round-trips', (sample) => {
  const once = load([sample]).save() as JsonRecord[];
  // `toMatchObject` lets `save` add members that a sample leaves out, at any depth, but lists must
  // keep their length.
  expect(once).toMatchObject([sample]);
  // The second pass has to be exact: what was saved once must no longer change.
  expect(load(once).save()).toEqual(once);
});

test('the canonical form leaves out the view state', () => {
  const [event] = load([{ type: eventTypes.jsCode, folded: true, cursorLine: 4 }]).events;
  Serializer.setCanonicalMode(true);
  try {
    // There is one check per key, because `arrayContaining` with both keys would already fail to
    // match when just one of them is missing.
    expect(Object.keys(event!.save())).not.toEqual(expect.arrayContaining(['folded']));
    expect(Object.keys(event!.save())).not.toEqual(expect.arrayContaining(['cursorLine']));
  } finally {
    Serializer.setCanonicalMode(false);
  }
});

test('an event of another type takes over what it can hold', () => {
  const [loopEvent] = load([{ type: eventTypes.while, ...loop }]).events;
  const event = createEvent(eventTypes.standard);
  event.load(loopEvent!.save());
  // The expected value is built from `acting` alone, so the loop's type and index variable must
  // both be gone.
  expect([event.save()]).toEqual(load([{ type: eventTypes.standard, ...acting }]).save());
});

test('damaged data reports its path, and leaves the events unchanged', () => {
  const events = load([samples[0]!]);
  const inner = { type: eventTypes.standard, actions: [{ parameters: 'x' }] };
  // The first event is valid, so reading fails only after one event has been made. The path then
  // runs through the group at 1, its event 0, and action 0 of that.
  const damaged = [samples[1]!, { type: eventTypes.group, events: [inner] }];
  expect(() => events.unserializeFrom(new SerializerElement(damaged))).toThrow(
    '[1].events[0].actions[0].parameters: should be a list, but is a string',
  );
  // The damaged data has two events, so a length of 1 means that the former list is still in
  // place: `load` assigns the new one only once all of it was read.
  expect(events.events).toHaveLength(1);
});

test('moving an event keeps it the same event', () => {
  const events = load([
    { type: eventTypes.comment },
    { type: eventTypes.standard },
    { type: eventTypes.link },
  ]);
  const [comment, standard, link] = events.events;
  events.moveEventToAnotherEventsList(comment!, events, -1);
  expect(events.events).toEqual([standard, link, comment]);
  // Position 5 lies beyond the end of the empty list, and the event must simply land at its end.
  events.moveEventToAnotherEventsList(link!, standard!.subEvents, 5);
  expect(standard!.subEvents.events).toEqual([link]);
  expect(events.contains(link!, false)).toBe(false);
  expect(events.contains(link!, true)).toBe(true);
  // Moving it into itself would lose it.
  expect(events.moveEventToAnotherEventsList(standard!, standard!.subEvents, 0)).toBe(false);
  expect(events.events[0]).toBe(standard);
});

test('parameters are seen where they are, also after changes', () => {
  const instruction = new Instruction();
  const expression = instruction.getParameter(1);
  // Asking for parameter 1 makes a view but doesn't lengthen the list, so the count stays 0.
  expect([instruction.getParametersCount(), expression.getPlainString()]).toEqual([0, '']);
  instruction.setParameter(1, 'Enemy');
  expect(expression.getPlainString()).toBe('Enemy');
  expect(instruction.getParameter(1)).toBe(expression);
  // Shortening the list to one text cuts off index 1, and the view that was handed out earlier
  // reads as empty again.
  instruction.setParametersCount(1);
  expect(expression.getPlainString()).toBe('');
});
