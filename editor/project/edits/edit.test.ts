/*
 * Checks what `edit`, undo and redo promise, on lists of the real core library. Tests that need a
 * filled scene start from `setUp`, which opens histories for its instances and events and collects
 * the published edits; others open and close histories themselves to act as editors do. Two tests
 * near the end run random edits and compare the list with a plain array of saved states. Whatever
 * has to outlast a failed expectation, such as closing a history, is registered with
 * `onTestFinished`.
 */
import { createCoreLibrary } from '@core/initialize';
import type { BaseEvent, EventsList, InitialInstance } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { placeInstances } from '@core/testing/bigProject';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { expect, onTestFinished, test, vi } from 'vitest';
import { renameObjectOrGroup } from '../objects/objectEdits';
import { ProjectScopedContainersAccessor } from '../scope/ProjectScopedContainersAccessor';
import { getUndoableContainer, type UndoableTarget } from './EditTarget';
import {
  canRedoEdit,
  canUndoEdit,
  edit,
  openHistory,
  type ProjectEdit,
  redoEdit,
  subscribeToEdits,
  undoEdit,
} from './edit';

globalThis.vn = createCoreLibrary();

/**
 * The scene starts with 1000 instances and no events, and both lists are open before the first
 * edit. `maxSize` is the number of steps that each history keeps.
 */
function setUp(maxSize = 50) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Shore', 0);
  const place = { project, layout };
  const instances = { kind: 'instances', place, instances: layout.getInitialInstances() } as const;
  const events = { kind: 'events', place, events: layout.getEvents() } as const;
  placeInstances(instances.instances, 1000);
  const published: ProjectEdit[] = [];
  const [closers, targets] = [new Map<UndoableTarget, () => void>(), [instances, events]];
  /** As when a tab is closed and opened again. */
  const reopen = (target: UndoableTarget) => {
    // The former history is closed first, so that a target has one open history at a time. On the
    // first call there is none to close.
    closers.get(target)?.();
    closers.set(target, openHistory(target, maxSize));
  };
  targets.forEach(reopen);
  // Reads the map only at the end, when it holds the latest closer of each target; `reopen` has
  // called the earlier ones.
  onTestFinished(() => {
    for (const close of closers.values()) close();
  });
  onTestFinished(subscribeToEdits((event) => published.push(event)));
  // Looks the instance up anew on each call: after an undo, the same index can hold another
  // object.
  const at = (index: number) => instances.instances.instances[index] ?? expect.fail('No such instance.');
  return { project, place, instances, events, published, at, reopen };
}

test('undo touches only what the step changed, and survives deleting and restoring it', () => {
  const { instances, published, at } = setUp();
  const [before, moved, x] = [[...instances.instances.instances], at(300), at(300).x];
  edit(instances, () => moved.setX(-5), { changed: [moved], type: 'EDIT', changeContext: 'move' });
  // An empty `changed` says that no remaining item has other content. The removal itself is found
  // nevertheless, as the next undo shows.
  edit(instances, () => instances.instances.removeInstance(moved), { changed: [] });
  undoEdit(instances);
  expect(at(300).x).toBe(-5);
  // Undo returns the type and context of the step that it took back, here those of the move.
  expect(undoEdit(instances)).toEqual({ type: 'EDIT', changeContext: 'move' });
  expect(at(300).x).toBe(x);
  expect([...(published.at(-1)?.changed ?? [])]).toEqual([at(300)]);
  // Compares by identity. The 999 other instances are still the same objects; only index 300 holds
  // a new one in place of `moved`, which was removed.
  expect(before.filter((instance, index) => instance !== at(index))).toEqual([moved]);
  expect(undoEdit(instances)).toBeUndefined();
});

// The second 4 changes nothing and makes no step. Of the four others the history keeps three, so
// the step to 1 is dropped, and undoing everything ends at 1 instead of the original position.
test('steps are limited, never empty, and a new one ends redo', () => {
  const { instances, at } = setUp(3);
  for (const x of [1, 2, 3, 4, 4]) edit(instances, () => at(0).setX(x));
  // Undo returns an object even for a step without a type, so the loop ends only when no step is
  // left.
  while (undoEdit(instances));
  expect(at(0).x).toBe(1);
  edit(instances, () => at(1).setX(9), { origin: 'tool' });
  expect([canUndoEdit(instances), canRedoEdit(instances)]).toEqual([true, false]);
});

// Of 25 closed lists, the first has lost its steps by the end and the last still has them. The
// test leaves open how many lists are kept in between.
test('steps wait for their list to be shown again, those of the latest lists', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const targets = Array.from({ length: 25 }, (_, index) => {
    const layout = project.insertNewLayout(`Scene ${index}`, index);
    return { kind: 'events', place: { project, layout }, events: layout.getEvents() } as const;
  });
  for (const target of targets) {
    const close = openHistory(target, 10);
    const { events } = target;
    edit(target, () => void events.insertNewEvent(project, eventTypes.group, 0));
    // The list is closed in the middle of a gesture. That undo later empties the list shows that
    // the unfinished change was not lost.
    edit(target, () => void events.insertNewEvent(project, eventTypes.comment, 0), { inProgress: true });
    close();
  }
  const [first, last] = [targets[0]!, targets.at(-1)!];
  for (const target of [first, last]) onTestFinished(openHistory(target, 10));
  expect([canUndoEdit(first), canUndoEdit(last)]).toEqual([false, true]);
  while (undoEdit(last));
  expect(last.events.getEventsCount()).toBe(0);
});

// The list of the external layout is the same throughout; only the scene of its place changes. The
// second opening finds the step made under Shore, the third finds none, as Hills has other objects
// for the instances to refer to.
test('an external layout that gets another scene starts a new history', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const externalLayout = project.insertNewExternalLayout('Waves', 0);
  const instances = externalLayout.getInitialInstances();
  const canUndo = ['Shore', 'Shore', 'Hills'].map((name) => {
    const layout = project.hasLayoutNamed(name) ? project.getLayout(name) : project.insertNewLayout(name, 0);
    // A new target object each time, so a history can't depend on the identity of its target.
    const target = { kind: 'instances', place: { project, layout, externalLayout }, instances } as const;
    const close = openHistory(target, 10);
    const result = canUndoEdit(target);
    edit(target, () => void instances.insertNewInitialInstance());
    close();
    return result;
  });
  expect(canUndo).toEqual([false, true, false]);
});

test('what tools did can be undone once an editor opens, unless the list has changed since', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const changeScene = (name: string) => {
    const layout = project.insertNewLayout(name, 0);
    const place = { project, layout };
    const events = { kind: 'events', place, events: layout.getEvents() } as const;
    const instances = { kind: 'instances', place, instances: layout.getInitialInstances() } as const;
    const origin = 'tool';
    // No history is open for either list at this point.
    edit(events, () => void events.events.insertNewEvent(project, eventTypes.group, 0), { origin });
    edit(instances, () => void instances.instances.insertNewInitialInstance(), { origin });
    return { events, instances };
  };
  const [shore, hills] = [changeScene('Shore'), changeScene('Hills')];
  // Made without `edit`, so the lists of Hills no longer are what the steps of the tools ended
  // with. Undoing those steps would have to start from a state that is gone.
  hills.events.events.insertNewEvent(project, eventTypes.comment, 0);
  hills.instances.instances.insertNewInitialInstance();
  const targets = [shore.events, shore.instances, hills.events, hills.instances];
  for (const target of targets) onTestFinished(openHistory(target, 10));
  expect(targets.map((target) => !!undoEdit(target))).toEqual([true, true, false, false]);
  expect([shore.events.events.getEventsCount(), shore.instances.instances.instances.length]).toEqual([0, 0]);
});

test('what tools did in a scene that no editor shows stays undoable until what it names is deleted', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Shore', 0);
  const place = { project, layout };
  layout.getObjects().insertNewObject(project, 'Sprite', 'Crab', 0);
  const instances = { kind: 'instances', place, instances: layout.getInitialInstances() } as const;
  // Inserted without `edit`, so the first step of this list is the removal below.
  const crab = instances.instances.insertNewInitialInstance();
  crab.setObjectName('Crab');
  const removeCrab = () => instances.instances.removeInstances(() => true);
  const refactor = (change: () => void) => edit({ kind: 'objects', place }, change, { refactors: true });
  // Opens the list just long enough to ask, so that no editor shows it during the next edit.
  const canUndo = () => {
    const close = openHistory(instances, 10);
    const result = canUndoEdit(instances);
    close();
    return result;
  };
  edit(instances, removeCrab, { origin: 'tool' });
  // An object that no step mentions leaves the steps alone.
  refactor(() => void layout.getObjects().insertNewObject(project, 'Sprite', 'Shell', 0));
  expect(canUndo()).toBe(true);

  edit(instances, () => void instances.instances.insertNewInitialInstance().setObjectName('Crab'), {
    origin: 'tool',
  });
  edit(instances, removeCrab, { origin: 'tool' });
  // The steps so far lead from a list with a Crab to an empty one, back, and to an empty one
  // again. Without the Crab all of these states are equal, and steps that change nothing are gone.
  refactor(() => layout.getObjects().removeObject('Crab'));
  expect(canUndo()).toBe(false);
});

// The steps belong to the list of Cave, but their place names Shore as the scene. Deleting Shore
// must neither throw nor leave steps that refer to it.
test('a scene can be deleted after a tool changed an external layout that shows its objects', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Shore', 0);
  const externalLayout = project.insertNewExternalLayout('Cave', 0);
  const instances = externalLayout.getInitialInstances();
  const target = { kind: 'instances', place: { project, layout, externalLayout }, instances } as const;
  edit(target, () => void instances.insertNewInitialInstance(), { origin: 'tool' });
  const removeScene = () => project.removeLayout('Shore');
  edit({ kind: 'projectItems', place: { project } }, removeScene, { refactors: true });
  expect(canUndoEdit(target)).toBe(false);
});

test('in a hidden window, no steps of tools wait for an editor', () => {
  // Registered before the spy is set, so that the window counts as visible again even if this test
  // fails.
  onTestFinished(() => void vi.restoreAllMocks());
  vi.spyOn(EditorWindow, 'isHidden').mockReturnValue(true);
  const project = vn.ProjectHelper.createNewVNRTProject();
  const events = project.insertNewLayout('Shore', 0).getEvents();
  const target = { kind: 'events', place: { project }, events } as const;
  edit(target, () => void events.insertNewEvent(project, eventTypes.group, 0), { origin: 'tool' });
  expect(canUndoEdit(target)).toBe(false);
});

// The keys separate the steps: 1 under 'other', then 2, 25 and 250 as one step under 'x'. After
// five seconds, the same key starts a new step, to 3.
test('typing in one field is one step', () => {
  const { instances, at } = setUp();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const type = (x: number, mergeKey: string) => edit(instances, () => at(0).setX(x), { mergeKey });
  type(1, 'other');
  for (const x of [2, 25, 250]) type(x, 'x');
  vi.advanceTimersByTime(5000);
  type(3, 'x');
  // Back where a step began, it is gone.
  for (const x of [5, 3, 6]) type(x, 'y');
  for (const x of [7, 6]) type(x, 'z');
  const undone = () => undoEdit(instances) && at(0).x;
  expect([undone(), undone(), undone()]).toEqual([3, 250, 1]);
});

test('a gesture, nested edits and a failed change each make one step', () => {
  const { instances, published, at } = setUp();
  const original = instances.instances.save();
  edit(instances, () => at(0).setX(7), { inProgress: true });
  // The outer edit names one instance while the inner one changes and names another. Only the
  // outer call publishes.
  edit(instances, () => edit(instances, () => at(1).setX(7), { changed: [at(1)] }), { changed: [at(0)] });
  // Throws after it has changed an instance, and its edit names no changed item. Undo has to put
  // that instance back all the same.
  const fail = () => {
    at(2).setX(7);
    throw new Error('Halfway');
  };
  expect(() => edit(instances, fail, { changed: [] })).toThrow('Halfway');
  // One published edit for each outer call: the gesture is still a draft, the nested pair and the
  // failed change are not. Two undos have to take back all three.
  expect(published.map(({ isDraft }) => isDraft)).toEqual([true, false, false]);
  undoEdit(instances);
  undoEdit(instances);
  expect(instances.instances.save()).toEqual(original);
});

test('a refactoring ends the history of the lists that it rewrote, and folding or scrolling is no change', () => {
  const { project, place, instances, events, at } = setUp();
  edit(instances, () => at(0).setX(7));
  // `edit` returns what its callback returns, so the folding happens after the step was recorded
  // and outside of any edit. The same goes for the scroll and cursor positions below.
  edit(events, () => events.events.insertNewEvent(project, eventTypes.group, 0)).setFolded(true);
  const code = vn.asJsCodeEvent(
    edit(events, () => events.events.insertNewEvent(project, eventTypes.jsCode, 0)),
  );
  code.setScrollTop(40);
  code.setCursorLine(3);
  code.setCursorColumn(5);
  // Renames an instance without a `renamedObject`, so the steps can't follow, and those of the
  // instances end. The events list was not rewritten and keeps its steps in spite of the folding.
  edit({ kind: 'objects', place }, () => at(0).setObjectName('Hero'), { refactors: true });
  expect([canUndoEdit(instances), canUndoEdit(events)]).toEqual([false, true]);
});

test('the steps of a scene follow an object that is renamed, and those of other scenes do not', () => {
  const { project, place, instances, at } = setUp();
  const other = project.insertNewLayout('Hills', 1);
  // Both scenes get an object named Hero; only the one of Shore is kept, for the rename.
  const [hero] = [place.layout, other].map((layout) =>
    layout.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0),
  );
  const elsewhere = {
    kind: 'instances',
    place: { project, layout: other },
    instances: other.getInitialInstances(),
  } as const;
  onTestFinished(openHistory(elsewhere, 50));
  edit(elsewhere, () => elsewhere.instances.insertNewInitialInstance().setObjectName('Hero'));
  // Now the instance exists only in the steps of Hills, which is where a rename that reaches too
  // far would show.
  edit(elsewhere, () => elsewhere.instances.removeInstance(elsewhere.instances.instances[0]!));

  const renamed = at(0);
  edit(instances, () => renamed.setObjectName('Hero'));
  edit(instances, () => renamed.setX(7), { changed: [renamed] });
  // Likewise, the renamed instance is left only in the steps when its object gets the new name.
  edit(instances, () => instances.instances.removeInstance(renamed), { changed: [] });
  const rename = () => {
    hero!.setName('Knight');
    for (const instance of instances.instances.instances)
      if (instance.getObjectName() === 'Hero') instance.setObjectName('Knight');
  };
  // Not global, so it concerns the steps of the scene in `place` and no others.
  const renamedObject = { oldName: 'Hero', newName: 'Knight', global: false };
  edit({ kind: 'objects', place }, rename, { refactors: true, renamedObject });
  // The first undo brings the instance back, the second takes back its move. It has to be called
  // Knight although both steps were recorded when it was Hero.
  undoEdit(instances);
  undoEdit(instances);
  expect(at(0).getObjectName()).toBe('Knight');
  undoEdit(elsewhere);
  expect(elsewhere.instances.instances[0]?.getObjectName()).toBe('Hero');
});

test('undo goes on after an object was deleted, without its instances', () => {
  const { project, place, instances, at } = setUp();
  const objects = place.layout.getObjects();
  for (const name of ['Hero', 'Crab']) objects.insertNewObject(project, 'Sprite', name, 0);
  const list = instances.instances;
  edit(instances, () => list.removeInstances(() => true));
  for (const name of ['Hero', 'Crab'])
    edit(instances, () => list.insertNewInitialInstance().setObjectName(name));
  // Kept now, as its index shifts from 1 to 0 when Hero's instance goes.
  const crab = at(1);
  edit(instances, () => at(0).setX(5), { changed: [at(0)] });
  edit(instances, () => crab.setX(5), { changed: [crab] });
  const remove = () => {
    list.removeInstance(at(0));
    objects.removeObject('Hero');
  };
  // Of the four steps that insert and move the two instances, Hero's two would change nothing any
  // more and are gone. Undo therefore goes from 'Crab 5' to 'Crab 0' and then to the empty list,
  // without a repeated state.
  edit({ kind: 'objects', place }, remove, { refactors: true });
  const read = () => list.instances.map(({ objectName, x }) => `${objectName} ${x}`);
  const states = [read()];
  // Stops at four states, since the step that removed the first 1000 instances may come next and
  // its result doesn't matter here.
  while (states.length < 4 && undoEdit(instances)) states.push(read());
  expect(states.slice(0, 3)).toEqual([['Crab 5'], ['Crab 0'], []]);
  while (redoEdit(instances));
  expect(read()).toEqual(['Crab 5']);
});

test('the steps of a scene or variant do not follow what has the same name elsewhere', () => {
  const { project, place, instances, at } = setUp();
  const accessor = new ProjectScopedContainersAccessor({ project });
  // Hero is both a global object and one of the scene. In the scene the name means the scene's
  // own, so renaming the global one to Star must not touch the scene's steps.
  const [global] = [project, place.layout].map((holder) =>
    holder.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0),
  );
  edit(instances, () => at(0).setObjectName('Hero'));
  edit(instances, () => instances.instances.removeInstance(at(0)));
  renameObjectOrGroup({ project }, accessor, global!, 'Star');
  undoEdit(instances);
  expect(at(0).getObjectName()).toBe('Hero');

  const extension = project.insertNewEventsFunctionsExtension('Things', 0);
  const eventsBasedObject = extension.getEventsBasedObjects().insertNew('Button', 0);
  const dark = eventsBasedObject.getVariants().insertNewVariant('Dark', 0);
  const variant = eventsBasedObject.getDefaultVariant();
  variant.getObjects().insertNewObject(project, 'Sprite', 'Frame', 0);
  variant.getLayers().insertNewLayer('Front', 0);
  const button = variant.getInitialInstances();
  // The place names no variant, while the instances are those of the default one.
  const inButton = { kind: 'instances', place: { project, eventsBasedObject }, instances: button } as const;
  onTestFinished(openHistory(inButton, 50));
  // The name and the layer are set inside the insertion, so that all of it is one step.
  edit(inButton, () => {
    const frame = button.insertNewInitialInstance();
    frame.setObjectName('Frame');
    frame.setLayer('Front');
  });
  edit(inButton, () => button.removeInstance(button.instances[0]!));
  const renamedLayer = { oldName: 'Front', newName: 'Top' };
  const darkPlace = { project, eventsBasedObject, eventsBasedObjectVariant: dark };
  // Nothing is changed here; the edit only says that a layer was renamed in Dark. The default
  // variant has a layer of the same name, and its steps must keep it.
  edit({ kind: 'layers', place: darkPlace }, undefined, { refactors: true, renamedLayer });
  undoEdit(inButton);
  expect(button.instances[0]?.getLayer()).toBe('Front');
});

test('the steps of an events sheet follow an object that is renamed', () => {
  const { project, place, events } = setUp();
  const hero = place.layout.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
  const write = (objectName: string, x: string) => ({
    type: eventTypes.standard,
    actions: [{ type: { value: 'SetPosition' }, parameters: [objectName, x, '0'] }],
  });
  // Takes the first two parameters of each action from the saved JSON, in order. The pattern stops
  // at the first closing bracket, so the parameters in this test must not contain one.
  const readParameters = () =>
    [...JSON.stringify(events.events.save()).matchAll(/"parameters":(\[.+?\])/g)].map(([, list]) =>
      JSON.parse(list!).slice(0, 2),
    );
  // Three steps: two events, then a single one in their place, then none. After one undo, the
  // history has steps on both sides of the present state when the rename comes.
  edit(events, () => events.events.load([write('Hero', 'Hero.Y() + 1'), write('Heroes', '2')]));
  edit(events, () => events.events.load([write('Hero', '"Hero"')]));
  edit(events, () => events.events.clear());
  undoEdit(events);

  const accessor = new ProjectScopedContainersAccessor(place);
  renameObjectOrGroup(place, accessor, hero, 'Knight');
  // The list itself is renamed, but quoted text is not: "Hero" stays, as it is a string and no
  // reference.
  expect(readParameters()).toEqual([['Knight', '"Hero"']]);
  undoEdit(events);
  // In the step, the name also changes inside the expression, while Heroes, which merely begins
  // with it, stays.
  expect(readParameters()).toEqual([
    ['Knight', 'Knight.Y() + 1'],
    ['Heroes', '2'],
  ]);
  redoEdit(events);
  redoEdit(events);
  expect([readParameters(), canRedoEdit(events)]).toEqual([[], false]);
});

test('a failing listener keeps no other from being called', () => {
  const { place } = setUp();
  const [logError, listener] = [vi.spyOn(console, 'error').mockImplementation(() => {}), vi.fn()];
  // Subscribed before the listener that is counted, so its exception comes first.
  onTestFinished(subscribeToEdits(() => expect.fail('Broken panel')));
  onTestFinished(subscribeToEdits(listener));
  edit({ kind: 'properties', place });
  expect(listener).toHaveBeenCalledOnce();
  logError.mockRestore();
});

/**
 * Edits, undoes and redoes at random, and closes and reopens the list between. `change` adds the items whose content it changes
 * to the list.
 */
function checkRandomEdits<Item extends object>(
  target: UndoableTarget,
  reopen: (target: UndoableTarget) => void,
  rounds: number,
  change: (random: (count: number) => number, changed: Item[]) => void,
) {
  // A fixed seed makes each run the same, so a failing round can be repeated. The products stay
  // below 2 ** 53 and are therefore exact. Round 0 draws 48271 and 182605794: its choice is 1 and
  // the list is not reopened, so it tries an undo with nothing to undo.
  let seed = 1;
  const random = (count: number) => {
    seed = (seed * 48271) % 2147483647;
    return seed % count;
  };
  const save = () => JSON.stringify(getUndoableContainer(target).save());
  // The model that the history is compared with: `states[position]` is the present state, those
  // before it can be reached by undo, those after it by redo.
  const states = [save()];
  let position = 0;
  for (let round = 0; round < rounds; round++) {
    const choice = random(10);
    if (random(5) === 0) reopen(target);
    // Three rounds in ten undo, two redo and five edit, on average. The position moves only if
    // there was a step.
    if (choice < 3) position -= undoEdit(target) ? 1 : 0;
    else if (choice < 5) position += redoEdit(target) ? 1 : 0;
    else {
      const changed: Item[] = [];
      // Half of the edits pass `changed`, which the callback fills while it runs; the others leave
      // `edit` to compare everything.
      edit(target, () => change(random, changed), { changed: random(2) ? changed : undefined });
      // A new state replaces all that could be redone. An edit that ends where it began adds none,
      // just as it must add no step.
      if (save() !== states[position]) states.splice(++position, Infinity, save());
    }
    // Compared outside of `expect`, so that a failure names the round instead of printing the
    // whole list.
    expect(save() === states[position], `round ${round}`).toBe(true);
  }
}

test('any sequence of edits to instances is undone and redone exactly', () => {
  // The model has no limit on its states, so the history needs room for more steps than the 300
  // rounds can make.
  const { instances, reopen } = setUp(1000);
  const container = instances.instances;
  checkRandomEdits<InitialInstance>(instances, reopen, 300, (random, changed) => {
    // Removed instances must not come back into the list by undo or redo; it has to hold live ones
    // only.
    expect(container.instances.every(({ isAlive }) => isAlive)).toBe(true);
    const start = random(container.instances.length);
    // Up to 40 neighbours, fewer at the end of the list.
    const some = new Set(container.instances.slice(start, start + 1 + random(40)));
    const operation = random(8);
    // The first three operations remove these instances, move them to the front or insert them;
    // the other five leave the order alone.
    if (operation === 0) container.removeInstances((instance) => some.has(instance));
    else if (operation === 1) container.adopt([...new Set([...some, ...container.instances])]);
    else if (operation === 2) for (const instance of some) container.insertInitialInstance(instance);
    // Only instances that are still in the list, and about one in 300 of the rest, so that changes
    // are also scattered.
    const moved = container.instances.filter((instance) => some.has(instance) || random(300) === 0);
    for (const instance of moved) instance.setX(instance.x + 1);
    // Reversed, so `changed` does not come in the order of the list.
    changed.push(...moved.reverse());
    container.insertNewInitialInstance();
    // In half of the cases the new instance goes again within the same edit, and must leave no
    // trace in the step.
    if (operation > 3) container.removeInstance(container.instances.at(-1)!);
  });
});

test('any sequence of edits to an event tree is undone and redone exactly', () => {
  const { project, events, reopen } = setUp(1000);
  // Lists the tree depth first, each event with the list that holds it, which moving and removing
  // need.
  const listAll = (list: EventsList): { event: BaseEvent; list: EventsList }[] =>
    list.events.flatMap((event) => [{ event, list }, ...listAll(event.subEvents)]);

  function changeSomething(random: (count: number) => number, changed: BaseEvent[]) {
    const all = listAll(events.events);
    const picked = all[random(all.length + 1)];
    // About half of the draws lie beyond the end and give the top level; the others give the
    // sub-events of some event.
    const other = all[random(all.length * 2 + 1)]?.event.subEvents ?? events.events;
    const position = random(other.events.length + 1);
    const operation = random(8);
    // The random id tells the inserted events apart in the saved JSON, so restoring the wrong one
    // would be noticed. An empty tree has nothing to pick and gets an insertion too.
    if (!picked || operation < 4)
      other.insertNewEvent(project, eventTypes.standard, position).setAiGeneratedEventId(`${random(1e9)}`);
    else if (operation < 6) picked.list.moveEventToAnotherEventsList(picked.event, other, position);
    else if (operation < 7) picked.list.removeEventAt(picked.list.events.indexOf(picked.event));
    else {
      picked.event.setDisabled(!picked.event.disabled);
      // Only a change of content is named. Insertions, moves and removals have to be found without
      // help, and a later change in the same edit may even remove an event that is named here.
      changed.push(picked.event);
    }
  }

  checkRandomEdits<BaseEvent>(events, reopen, 1500, (random, changed) => {
    expect(listAll(events.events).every(({ event }) => event.isAlive)).toBe(true);
    events.events.insertNewEvent(project, eventTypes.group, 0).setAiGeneratedEventId(`${random(1e9)}`);
    // Counts down to 0 inclusive, so one to four changes make up a single step.
    for (let count = random(4); count >= 0; count--) changeSomething(random, changed);
  });
});

test('what an edit of an object does to its variables is a step of their list', () => {
  const { project, place } = setUp();
  const object = place.layout.getObjects().insertNewObject(project, 'Sprite', 'Gull', 0);
  const variables = object.getVariables();
  const target = { kind: 'variables', place, variables } as const;
  onTestFinished(openHistory(target, 10));
  const names = () => variables.variables.map(({ name }) => name);
  const add = (name: string) => void variables.insertNew(name, variables.count());

  edit(target, () => add('Hunger'));
  // The target is the object and not its variables, and yet the open history of the variables has
  // to get a step.
  edit({ kind: 'objects', place, object }, () => add('Age'), { origin: 'tool' });
  // The list edits both at once: that is one step.
  edit({ kind: 'objects', place, object }, () => edit(target, () => add('Size')));
  // Here the list's edit is the outer one, and the inner edit names no object.
  edit(target, () => edit({ kind: 'objects', place }, () => add('Weight')));
  const seen = [names()];
  while (canUndoEdit(target)) {
    undoEdit(target);
    seen.push(names());
  }
  const all = ['Hunger', 'Age', 'Size', 'Weight'];
  // Each undo takes away exactly one name, from all four down to none. A nested edit that made two
  // steps would show a state twice or add one.
  expect(seen).toEqual([4, 3, 2, 1, 0].map((count) => all.slice(0, count)));
  while (canRedoEdit(target)) redoEdit(target);
  expect(names()).toEqual(all);
});
