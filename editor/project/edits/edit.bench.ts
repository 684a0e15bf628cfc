/*
 * Measures the time and memory that undo histories take for a scene with 100,000 instances and a
 * sheet of 10,000 events. The lists are built once when the module loads; `measure` then opens a
 * history on each, fills it with 50 steps to read the heap, and registers benchmarks that go on
 * working with the same list and history.
 */
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { createCoreLibrary } from '@core/initialize';
import { eventTypes } from '@core/tables/eventTypes';
import { placeInstances } from '@core/testing/bigProject';
import { bench, describe } from 'vitest';
import type { UndoableTarget } from './EditTarget';
import { edit, openHistory, redoEdit, undoEdit } from './edit';

globalThis.vn = createCoreLibrary();
const project = vn.ProjectHelper.createNewVNRTProject();
const layout = project.insertNewLayout('Shore', 0);
const place = { project, layout };

const instances = layout.getInitialInstances();
placeInstances(instances, 100_000);

const events = layout.getEvents();
const action = new vn.Instruction();
action.load({ type: { value: 'SetX' }, parameters: ['Hero', '+', 'Speed * TimeDelta()'] });
// 1000 groups with 9 events each make 10,000 events. Each of the 9 has one condition and two
// actions.
for (let index = 0; index < 1000; index++) {
  const { subEvents } = events.insertNewEvent(project, eventTypes.group, index);
  for (let child = 0; child < 9; child++) {
    const event = subEvents.insertNewEvent(project, eventTypes.standard, child);
    for (const list of [event.conditions, event.actions, event.actions]) list?.push_back(action);
  }
}

setFlagsFromString('--expose-gc');
/**
 * The flag applies to contexts created after it is set, so `gc` is taken from a new one.
 */
const collectGarbage = runInNewContext('gc') as () => void;

function measureHeap(): number {
  collectGarbage();
  return process.memoryUsage().heapUsed;
}

function measure(
  title: string,
  target: UndoableTarget,
  item: object,
  change: () => void,
  insert: () => void,
) {
  openHistory(target, 50);
  const heapBefore = measureHeap();
  // Insertions and changes alternate, 25 of each. The history holds 50 steps, so none is dropped
  // before the heap is read. The figure includes what the insertions add to the list itself.
  for (let step = 0; step < 50; step++) edit(target, step % 2 ? change : insert, { changed: [item] });
  const megabytes = (measureHeap() - heapBefore) / 2 ** 20;

  describe(`${title} (50 steps: ${megabytes.toFixed(1)} MB)`, () => {
    bench('record a change that is named', () => edit(target, change, { changed: [item] }));
    bench('record a change by comparing everything', () => edit(target, change));
    let isUndone = false;
    bench('undo or redo', () => {
      // Going back and forth keeps the history within one step of its latest state, however often
      // this runs.
      isUndone = !isUndone;
      (isUndone ? undoEdit : redoEdit)(target);
    });
    bench('record an insertion and undo it', () => {
      edit(target, insert, { changed: [] });
      // Without the undo, the list would grow with each run and the later ones would measure a
      // longer list.
      undoEdit(target);
    });
  });
}

const instance = instances.instances[50_000] ?? instances.insertNewInitialInstance();
measure(
  '100,000 instances',
  { kind: 'instances', place, instances },
  instance,
  () => instance.setX(instance.x + 1),
  () => instances.insertNewInitialInstance(),
);

const event = events.getEventAt(500).subEvents.getEventAt(4);
measure(
  '10,000 events',
  { kind: 'events', place, events },
  event,
  () => event.setDisabled(!event.disabled),
  () => events.insertNewEvent(project, eventTypes.standard, 300),
);
