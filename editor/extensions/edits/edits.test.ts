/*
 * Runs the edits of extensions on projects built in memory and compares what becomes of names,
 * parameters and calls. Each test starts from `setUp`, then usually loads events from plain
 * records, makes an edit and reads the instructions back as text. Whenever functions or parameters
 * have changed, `declareExtensions` has to run before calls are loaded or edited that rely on the
 * new signature. Tests of undo steps open a history, change the events there, edit the extension
 * and only then undo, so that the calls under test sit in the history during the edit.
 */
import { createCoreLibrary } from '@core/initialize';
import type { EventsList, FunctionFolderOrFunction } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { instructionsIn } from '@core/testing/actions';
import { declareExtensions } from '@core/testing/declareExtensions';
import { action, always, condition, once, when } from '@core/testing/writeEvents';
import { canUndoEdit, edit, openHistory, undoEdit } from '@editor/project/edits/edit';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { ExtensionScopeContainers } from '@editor/project/scope/ExtensionScopeContainers';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { type ExtensionScope, type FunctionScope, getFunctionsContainer } from './ExtensionScope';
import { addObject, renameEntity } from './entityEdits';
import {
  addFunction,
  moveFunctionsToExtension,
  pasteFunction,
  removeFunctions,
  renameFunction,
} from './functionEdits';
import { getSentenceErrorText } from './getSentenceErrorText';
import { makeFunctionFromEvents } from './makeFunctionFromEvents';
import {
  addParameter,
  changeParameterType,
  changeReturnType,
  copyParameter,
  duplicateParameter,
  moveParameter,
  pasteParameters,
  removeParameter,
  renameParameter,
} from './parameters';
import {
  addProperty,
  copyProperties,
  generateGetterAndSetter,
  getPropertyLists,
  pastePropertiesFromClipboard,
  removePropertyNode,
  renameProperty,
  setPropertyType,
} from './properties';

// Vitest hoists this call above the imports, so the edits already get the mocked message boxes
// when their modules load.
vi.mock('@foundation/messageBoxes');

// The edits read `vn` as a global at the time they run, so it has to be set before the first test
// calls `setUp`. All tests share this one library, while the projects are made anew.
globalThis.vn = createCoreLibrary();

/** The behavior Health with the property Life, its getter and its setter, on the object Hero of a scene. */
function setUp() {
  const project = new vn.Project();
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Tools', 0);
  const eventsBasedBehavior = eventsFunctionsExtension.getEventsBasedBehaviors().insertNew('Health', 0);
  const scope = { project, eventsFunctionsExtension, eventsBasedBehavior };
  // A behavior has two property lists, its own and the shared one. This accessor has no function
  // in its scope, which is enough for properties; the one made below adds the getter, because
  // edits of parameters need to know their function.
  const [own, shared] = getPropertyLists(new ExtensionScopeContainers().makeAccessor(scope));
  const life = addProperty(own, { name: 'Life' });
  generateGetterAndSetter(own, life);
  const getter = eventsBasedBehavior.getEventsFunctions().getEventsFunction('Life');
  const accessor = new ExtensionScopeContainers().makeAccessor({ ...scope, eventsFunction: getter });
  // Comes after the getter and the setter exist, so that events can call Tools::Health::Life and
  // Tools::Health::SetLife, and before Hero takes the behavior. Tests that add parameters later
  // declare again before they load calls that pass them.
  declareExtensions(project);
  const layout = project.insertNewLayout('Level', 0);
  const hero = layout.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
  const health = hero.addNewBehavior(project, 'Tools::Health', 'Health');
  // Gives one text for each instruction: its type, a space, then its values with "|" between them.
  // Without an argument it reads the scene, where the calls from outside the extension are.
  const read = (events: EventsList = layout.getEvents()) => instructionsIn(project, events);
  return { ...scope, own, shared: shared!, life, getter, accessor, layout, health, read };
}

// The sheet is empty while the extension changes, so the calls exist only in the undo step. Their
// values start as 1, 2. Adding at position 2 gives (empty), 1, 2; moving 4 to 2 gives 2, (empty),
// 1; removing the parameter that held 1 leaves 2, (empty), hence "2||" before the operator. The
// second "Health" in the calls is the name of the behavior on Hero, which renaming its type does
// not touch.
it('undo steps of events follow what changes in an extension', () => {
  const { project, eventsFunctionsExtension, eventsBasedBehavior, getter, accessor, ...rest } = setUp();
  const { layout, own, life, read } = rest;
  const first = addParameter(accessor, { type: 'number' });
  addParameter(accessor, { type: 'number' });
  declareExtensions(project);
  const events = { kind: 'events', place: { project, layout }, events: layout.getEvents() } as const;
  // What `openHistory` returns is run when the test ends, so that no history stays open for the
  // tests that follow.
  onTestFinished(openHistory(events, 10));
  unserializeFromJSObject(events.events, [
    when(
      [condition('Tools::Health::Life', 'Hero', 'Health', '1', '2', '>', '0')],
      [action('Tools::Health::SetLife', 'Hero', 'Health', '1', '2', '=', '0')],
    ),
  ]);
  // The events were loaded without `edit`, so this call without a change comes before the one that
  // clears them. The later undo then has the loaded calls to go back to.
  edit(events);
  edit(events, () => events.events.clear());

  const scope = { project, eventsFunctionsExtension, eventsBasedBehavior };
  renameFunction({ ...scope, eventsFunction: getter }, 'Points');
  renameEntity(scope, 'Shield');
  renameProperty(own, life, 'Energy');
  addParameter(accessor, { position: 2 });
  moveParameter(accessor, 4, 2);
  removeParameter(accessor, first);
  undoEdit(events);
  expect(read()).toEqual([
    'Tools::Shield::Points Hero|Health|2||>|0|',
    'Tools::Shield::SetLife Hero|Health|2||=|0|',
  ]);
});

// Health2 is free again once the object is called Door, so the second attempt gets the same number
// and not Health3. The behavior Health still holds the plain name at that point.
it('gives no object the name of a behavior, whose functions would take the place of its own', () => {
  const { project, eventsFunctionsExtension } = setUp();
  const added = addObject({ project, eventsFunctionsExtension }, false, 'Health');
  expect(added.eventsBasedObject?.getName()).toBe('Health2');
  expect(renameEntity(added, 'Door')).toBe('Door');
  expect(renameEntity(added, 'Health')).toBe('Health2');
});

it('moves an action with operator with its getter, and reports it when that is deleted', () => {
  const { project, eventsFunctionsExtension, layout, read } = setUp();
  const getRoot = (extension = eventsFunctionsExtension) => extension.getEventsFunctions().getRootFolder();
  const owner = { project, eventsFunctionsExtension };
  // Functions go in at position 0, so the one added last stands first. The tests that use such a
  // helper look functions up by name or sort the names, and do not depend on that order.
  const add = (name: string, functionType: number) =>
    addFunction(owner, { name, functionType }, { folder: getRoot(), position: 0 }).eventsFunction;
  add('Score', vn.EventsFunction.ExpressionAndCondition);
  // This link is what ties the two together: an action with operator finds its getter by name
  // among the functions of the same container. Moved alone, SetScore would look for a Score that
  // is not there.
  add('SetScore', vn.EventsFunction.ActionWithOperator).setGetterName('Score');
  declareExtensions(project);
  unserializeFromJSObject(layout.getEvents(), [always(action('Tools::SetScore', '=', '1'))]);
  // Declares first, because the search for problems goes by the declared instructions; without it,
  // a function just moved or removed would still be judged by its former declaration.
  const readProblems = () => {
    declareExtensions(project);
    return findProjectDiagnosticErrors(project, []).map(({ type, instructionType }) => [
      type,
      instructionType,
    ]);
  };

  const other = project.insertNewEventsFunctionsExtension('Other', 1);
  moveFunctionsToExtension(owner, getRoot().getFunctionNamed('SetScore'), other);
  // Only the node of SetScore was passed, so an empty root folder shows that Score went along.
  expect([...getRoot().items()]).toEqual([]);
  expect(read()).toEqual(['Other::SetScore |=|1|']);
  expect(readProblems()).toEqual([]);
  removeFunctions({ project, eventsFunctionsExtension: other }, getRoot(other).getFunctionNamed('Score'));
  expect(readProblems()).toEqual([['missing-instruction', 'Other::SetScore']]);
});

// Another function could take a numbered name where its own is taken, but the game would no longer
// call onScenePreEvents under a different one. So that function stays behind in its folder, while
// onScenePostEvents and Help, whose names are free in the target, move.
it('moves no function that the game calls by its name to where that is taken', () => {
  const { project, eventsFunctionsExtension } = setUp();
  const other = project.insertNewEventsFunctionsExtension('Other', 1);
  const [owner, target] = [eventsFunctionsExtension, other].map((each) => ({
    project,
    eventsFunctionsExtension: each,
  })) as [ExtensionScope, ExtensionScope];
  const getRoot = (scope: ExtensionScope) => getFunctionsContainer(scope).getRootFolder();
  const add = (scope: ExtensionScope, folder: FunctionFolderOrFunction, name: string) =>
    addFunction(scope, { name, functionType: vn.EventsFunction.Action }, { folder, position: 0 });
  const folder = getRoot(owner).insertNewFolder('Steps', 0);
  for (const name of ['onScenePreEvents', 'onScenePostEvents', 'Help']) add(owner, folder, name);
  add(target, getRoot(target), 'onScenePreEvents');

  const newNames = moveFunctionsToExtension(owner, folder, other);
  // The result has an entry for the two functions that moved and none for the one that stayed. The
  // names are sorted, since their order does not matter here.
  expect([...newNames.keys()].sort()).toEqual(['Help', 'onScenePostEvents']);
  expect([...folder.items()].map(({ name }) => name)).toEqual(['onScenePreEvents']);
  expect([...getRoot(target).items()].map(({ name }) => name).sort()).toEqual([
    'Help',
    'onScenePostEvents',
    'onScenePreEvents',
  ]);
});

// Each sheet is first loaded with the same event twice and then loses one of them. One instruction
// per sheet therefore means the current events, and two mean the undo step, so the expectations
// below tell which of them was converted.
it('events of a getter and its setter follow what it returns, and so do their undo steps', () => {
  const { project, eventsFunctionsExtension, eventsBasedBehavior, getter, accessor, read } = setUp();
  const setter = eventsBasedBehavior.getEventsFunctions().getEventsFunction('SetLife');
  const place = { project, eventsFunctionsExtension, eventsBasedBehavior };
  const sheets = [
    { eventsFunction: getter, event: always(action('SetReturnNumber', 'Life')) },
    { eventsFunction: setter, event: when([condition('NumberVariable', 'Value', '=', '1')], []) },
  ].map(({ eventsFunction, event }) => {
    const events = eventsFunction.getEvents();
    const target = { kind: 'events', place: { ...place, eventsFunction }, events } as const;
    onTestFinished(openHistory(target, 10));
    edit(target, () => unserializeFromJSObject(events, [event, event]));
    edit(target, () => events.removeEventAt(0));
    return target;
  });
  // The accessor knows only the getter, yet the setter has to follow: its parameter Value takes
  // what the getter returns. So SetReturnNumber becomes SetReturnString in one sheet and
  // NumberVariable becomes StringVariable in the other, with the values Life and 1 kept as they
  // are.
  changeReturnType(accessor, () => getter.getExpressionType().setName('string'));
  const readAll = () => sheets.map(({ events }) => read(events));
  expect(readAll()).toEqual([['SetReturnString |Life'], ['StringVariable Value|=|1']]);
  for (const sheet of sheets) undoEdit(sheet);
  expect(readAll()).toEqual([
    ['SetReturnString |Life', 'SetReturnString |Life'],
    ['StringVariable Value|=|1', 'StringVariable Value|=|1'],
  ]);
});

describe('parameters', () => {
  // The object and the behavior are parameters 0 and 1, so the added ones start at 2. Adding at 3
  // turns the values 1, 2 into 1, (empty), 2, and the sentence now names 2 and 4. Moving 4 to 2
  // gives 2, 1, (empty). Without Parameter3, which is the empty one, and without the first, only 2
  // is left. The placeholder of the deleted parameter vanishes from the sentence, but the spaces
  // around it stay, which is why two follow each other.
  it('keep their values in all calls, and the operator its place, as others come, move and go', () => {
    const { project, accessor, getter, layout, read } = setUp();
    const first = addParameter(accessor, { type: 'number' });
    addParameter(accessor, { type: 'number' });
    getter.setSentence('life _PARAM2_ _PARAM3_');
    declareExtensions(project);
    unserializeFromJSObject(layout.getEvents(), [
      when(
        [condition('Tools::Health::Life', 'Hero', 'Health', '1', '2', '>', '0')],
        [action('Tools::Health::SetLife', 'Hero', 'Health', '1', '2', '=', 'Hero.Health::Life(1, 2)')],
      ),
    ]);
    // Declares after each step, so that the next edit meets calls and declarations with the same
    // parameters. The pattern cuts off the instruction's type, the object and the behavior;
    // expressions are left whole, because they write "Hero.Health::" and not "Hero|Health|".
    const change = (run: () => void) => {
      run();
      declareExtensions(project);
      return [getter.getSentence(), ...read().map((text) => text.replace(/^.*Hero\|Health\|/, ''))];
    };

    const added = change(() => addParameter(accessor, { type: 'number', position: 3 }));
    expect(added).toEqual(['life _PARAM2_ _PARAM4_', '1||2|>|0|', '1||2|=|Hero.Health::Life(1, , 2)|']);
    change(() => moveParameter(accessor, 4, 2));
    change(() => removeParameter(accessor, getter.getParameters().getParameter('Parameter3')));
    expect(change(() => removeParameter(accessor, first))).toEqual([
      'life  _PARAM2_',
      '2|>|0|',
      '2|=|Hero.Health::Life(2)|',
    ]);
  });

  // Speed was passed as 7 by the action and as 8 by the expression. The values return to the
  // parameter that bears the name, wherever it stands now: Speed was first, the new one comes
  // after the parameter with the value 2, and so the calls end as "2|7|" and "Life(2, 8)".
  it('get the values back that calls passed for a deleted one of their name', () => {
    const { project, accessor, layout, read } = setUp();
    const speed = addParameter(accessor, { name: 'Speed', type: 'number' });
    addParameter(accessor, { type: 'number' });
    declareExtensions(project);
    unserializeFromJSObject(layout.getEvents(), [
      always(action('Tools::Health::SetLife', 'Hero', 'Health', '7', '2', '=', 'Hero.Health::Life(8, 2)')),
    ]);
    removeParameter(accessor, speed);
    declareExtensions(project);
    // Has another name than Speed, so nothing comes back yet. The action shows the empty value as
    // "2||", while the expression leaves an empty last argument out and stays "Life(2)".
    const added = addParameter(accessor, { type: 'number' });
    declareExtensions(project);
    expect(read()).toEqual(['Tools::Health::SetLife Hero|Health|2||=|Hero.Health::Life(2)|']);
    renameParameter(accessor, added, 'Speed');
    expect(read()).toEqual(['Tools::Health::SetLife Hero|Health|2|7|=|Hero.Health::Life(2, 8)|']);
  });

  // These calls are not in instructions but in fields of the events themselves: the count of a
  // repeat, and the order and limit of a loop over objects. `read` lists instructions only, so the
  // saved records are compared instead.
  it('get the values back that the fields of events themselves passed', () => {
    const { project, accessor, layout } = setUp();
    const speed = addParameter(accessor, { name: 'Speed', type: 'number' });
    declareExtensions(project);
    const events = { kind: 'events', place: { project, layout }, events: layout.getEvents() } as const;
    onTestFinished(openHistory(events, 10));
    const [orderBy, limit] = ['Hero.Health::Life(1)', 'Hero.Health::Life(2)'];
    unserializeFromJSObject(events.events, [
      { type: eventTypes.repeat, repeatExpression: 'Hero.Health::Life(3)' },
      { type: eventTypes.forEach, object: 'Hero', orderBy, limit },
    ]);
    edit(events);
    const initial = events.events.save();
    removeParameter(accessor, speed);
    declareExtensions(project);
    // Looks for a digit right after "Life(", so it fails if even one of the three fields still
    // passes a value.
    expect(JSON.stringify(events.events.save())).not.toMatch(/Life\(\d/);
    edit(events, () => events.events.clear());
    undoEdit(events);
    // By now the events were cleared and brought back by an undo, after the values were taken out
    // of them. The values must be found for these events as well, or the result would differ from
    // the first record.
    addParameter(accessor, { name: 'Speed', type: 'number' });
    expect(events.events.save()).toEqual(initial);
  });

  // The bonus is 1, 2 and 3 in the three actions and 4, 5 and 6 in their expressions. While the
  // parameter is gone, the first action is replaced by a new one and the expression of the second
  // is rewritten. Afterwards the new action has no bonus instead of 1, and the rewritten
  // expression gets neither 4 nor 5. What was left alone has its 2, 3 and 6 again.
  it('never get the values back that other calls passed', () => {
    const { project, accessor, layout, read } = setUp();
    const bonus = addParameter(accessor, { name: 'Bonus', type: 'number' });
    declareExtensions(project);
    const events = { kind: 'events', place: { project, layout }, events: layout.getEvents() } as const;
    onTestFinished(openHistory(events, 10));
    const set = (...values: string[]) =>
      always(action('Tools::Health::SetLife', 'Hero', 'Health', ...values));
    const changed = 'Hero.Health::Life(4) - Hero.Health::Life(5)';
    const records = [set('1', '=', '0'), set('2', '=', changed), set('3', '=', 'Hero.Health::Life(6)')];
    unserializeFromJSObject(events.events, records);
    edit(events);
    const initial = read();

    removeParameter(accessor, bonus);
    declareExtensions(project);
    // Has to happen between removing and adding Bonus, as the calls have no value for it then. The
    // removal shifts the second event to index 0, and index 3 is the value after the operator:
    // object, behavior and operator come before it.
    edit(events, () => {
      events.events.removeEventAt(0);
      const [action] = events.events.getEventAt(0).actions!.instructions;
      action!.setParameter(3, 'Hero.Health::Life()');
      // Puts a new call where the deleted one stood. If values were given back by position alone,
      // it would wrongly receive the 1.
      events.events.load([set('=', '7'), ...events.events.save()]);
    });
    addParameter(accessor, { name: 'Bonus', type: 'number' });
    expect(read().map((text) => text.replace(/^.*Hero\|Health\|/, ''))).toEqual([
      '|=|7|',
      '2|=|Hero.Health::Life()|',
      '3|=|Hero.Health::Life(6)|',
    ]);
    // Returns to the events before that edit, which were stored without a bonus. As the parameter
    // exists again, they have to come back with all six values.
    undoEdit(events);
    expect(read()).toEqual(initial);
  });

  // Life is a property of the behavior, so a parameter of that name would hide it in "Life +
  // Bonus". The parameter becomes Life2 in the current events and in the earlier "Bonus + 1"
  // alike.
  it('get names that hide nothing, also in the events of the function and their undo steps', () => {
    const { accessor, getter, read } = setUp();
    const parameter = addParameter(accessor, { name: 'Bonus', type: 'number' });
    const events = { kind: 'events', place: accessor.getScope(), events: getter.getEvents() } as const;
    onTestFinished(openHistory(events, 10));
    for (const value of ['Bonus + 1', 'Life + Bonus'])
      edit(events, () => unserializeFromJSObject(events.events, [always(action('SetReturnNumber', value))]));
    renameParameter(accessor, parameter, 'Life');
    // Asking for Life again must leave Life2 alone: its own present name does not count as taken,
    // so it does not move on to Life3.
    renameParameter(accessor, parameter, 'Life');
    expect(read(events.events).join()).toContain('Life + Life2');
    undoEdit(events);
    expect(read(events.events).join()).toContain('Life2 + 1');
  });

  // Sum is declared on the very event that uses the property and the parameter, and would hide
  // either of them under that name. The parameter takes Sum2, and since that is then taken too,
  // the property gets Sum3.
  it('and properties get no name of a local variable where events use them', () => {
    const { accessor, getter, own, life } = setUp();
    const parameter = addParameter(accessor, { name: 'Bonus', type: 'number' });
    const variables = [{ name: 'Sum', type: 'number', value: 0 }];
    unserializeFromJSObject(getter.getEvents(), [
      { ...always(action('SetReturnNumber', 'Life + Bonus + Sum')), variables },
    ]);
    renameParameter(accessor, parameter, 'Sum');
    renameProperty(own, life, 'Sum');
    expect([parameter.getName(), life.getName()]).toEqual(['Sum2', 'Sum3']);
  });

  // A required behavior is filled in where a call passes nothing: the empty value of the action
  // and the missing argument of `Score(Hero)` both become Health, the behavior of that type on
  // Hero. The 5 is kept although it names no behavior. The duplicate is filled in the same way
  // instead of copying its neighbor, so the last call reads `Score(Hero, 5, Health)`.
  it('have calls pass a behavior once they require one', () => {
    const { project, eventsFunctionsExtension, layout, read } = setUp();
    const scope = { project, eventsFunctionsExtension };
    const folder = eventsFunctionsExtension.getEventsFunctions().getRootFolder();
    const add = (name: string, functionType: number) =>
      addFunction(scope, { name, functionType }, { folder, position: 0 }).eventsFunction;
    const getter = add('Score', vn.EventsFunction.ExpressionAndCondition);
    add('SetScore', vn.EventsFunction.ActionWithOperator).setGetterName('Score');
    const accessor = new ExtensionScopeContainers().makeAccessor({ ...scope, eventsFunction: getter });
    addParameter(accessor, { name: 'Target' });
    const required = addParameter(accessor, { type: 'number' });
    declareExtensions(project);
    unserializeFromJSObject(layout.getEvents(), [
      always(action('Tools::SetScore', 'Hero', '', '=', 'Tools::Score(Hero) + Tools::Score(Hero, 5)')),
    ]);
    changeParameterType(accessor, required, () => required.setType('behavior').setExtraInfo('Tools::Health'));
    // Not even a value that makes no sense is lost while somebody tries out the types.
    const last = 'Tools::Score(Hero, Health) + Tools::Score(Hero, 5)';
    expect(read()).toEqual([`Tools::SetScore |Hero|Health|=|${last}|`]);
    declareExtensions(project);
    duplicateParameter(accessor, required);
    expect(read()).toEqual([
      `Tools::SetScore |Hero|Health|Health|=|${last.replace('Health', 'Health, Health').replace('5', '5, Health')}|`,
    ]);
  });

  // Hero has Health and Health2 of one type and Armor of another. Empty values are filled with the
  // first match, Health. With Health2, Health2, Health chosen by hand, trying out Armor gives
  // Armor three times, and going back must give the chosen names and not Health three times.
  it('have calls pass the behavior again that they passed before somebody tried out another type', () => {
    const { project, eventsFunctionsExtension, accessor, layout, read } = setUp();
    eventsFunctionsExtension.getEventsBasedBehaviors().insertNew('Armor', 0);
    const hero = layout.getObjects().getObject('Hero');
    for (const [type, name] of [
      ['Tools::Health', 'Health2'],
      ['Tools::Armor', 'Armor'],
    ] as const)
      hero.addNewBehavior(project, type, name);
    const required = addParameter(accessor, { type: 'number' });
    declareExtensions(project);
    // Replaces the events of the scene and returns them as text, so that an expected result has
    // the same form as a real one. It also ends what the former events had, which matters for when
    // it may be called.
    const load = (own: string, first: string, second: string) => {
      const last = `Hero.Health::Life(${first}) + Hero.Health::Life(${second})`;
      unserializeFromJSObject(layout.getEvents(), [
        always(action('Tools::Health::SetLife', 'Hero', 'Health', own, '=', last)),
      ]);
      return read();
    };
    const require = (name: string) => {
      const change = () => required.setType('behavior').setExtraInfo(`Tools::${name}`);
      changeParameterType(accessor, required, change);
      declareExtensions(project);
      return read();
    };
    load('', '', '');
    const filled = require('Health');
    expect(filled).toEqual(load('Health', 'Health', 'Health'));
    const chosen = load('Health2', 'Health2', 'Health');
    const tried = require('Armor');
    expect(require('Health')).toEqual(chosen);
    // Compared last, because `load` overwrites the events: called before the type goes back to
    // Health, it would leave no earlier choice to return to.
    expect(tried).toEqual(load('Armor', 'Armor', 'Armor'));
  });

  // A behavior parameter belongs to the object parameter before it. In From, To, Health that is
  // Coin, whose behavior is Worth; after moving Health to index 1 it is Hero, whose first match is
  // Health. Shield is then chosen by hand, so that finding it again later cannot be mistaken for
  // filling in the first match.
  it('have calls pass a behavior of the object to which it belongs once one of them was moved', () => {
    const { project, eventsFunctionsExtension, layout, read } = setUp();
    const coin = layout.getObjects().insertNewObject(project, 'Sprite', 'Coin', 1);
    coin.addNewBehavior(project, 'Tools::Health', 'Worth');
    const hero = layout.getObjects().getObject('Hero');
    hero.addNewBehavior(project, 'Tools::Health', 'Shield');
    const functions = eventsFunctionsExtension.getEventsFunctions();
    const eventsFunction = functions.insertNewEventsFunction('Gap', 0);
    eventsFunction.setFunctionType(vn.EventsFunction.ExpressionAndCondition);
    const parameters = eventsFunction.getParameters();
    for (const name of ['From', 'To']) parameters.addNewParameter(name).setType('objectList');
    parameters.addNewParameter('Health').setType('behavior').setExtraInfo('Tools::Health');
    const accessor = new ExtensionScopeContainers().makeAccessor({
      project,
      eventsFunctionsExtension,
      eventsFunction,
    });
    declareExtensions(project);
    const load = (...values: string[]) => {
      // The function is both a condition and an expression, so one event covers both kinds of call
      // with the same values.
      const call = condition('Tools::Gap', ...values, '>', `Tools::Gap(${values.join(', ')})`);
      unserializeFromJSObject(layout.getEvents(), [when([call], [])]);
      return read();
    };
    const move = (from: number, to: number) => {
      moveParameter(accessor, from, to);
      declareExtensions(project);
      return read();
    };
    load('Hero', 'Coin', 'Worth');
    const moved = move(2, 1);
    expect(moved).toEqual(load('Hero', 'Health', 'Coin'));
    const chosen = load('Hero', 'Shield', 'Coin');
    // Once another object comes between them, and goes again.
    const between = move(2, 1);
    expect(move(1, 2)).toEqual(chosen);
    expect(between).toEqual(load('Hero', 'Coin', 'Worth'));
  });

  // `expect.unreachable` stands in for the question whether to replace, so the test fails if that
  // is asked. The copied Object parameter is one of the fixed ones: pasting it gives null without
  // a question.
  it('are pasted after the fixed ones, which are never replaced', async () => {
    const { accessor, getter } = setUp();
    const parameters = getter.getParameters();
    copyParameter(parameters.getParameter('Object'));
    expect(await pasteParameters(accessor, 0, () => expect.unreachable())).toBeNull();

    const flag = addParameter(accessor, { name: 'Flag', type: 'boolean' });
    copyParameter(flag);
    // Makes the parameter differ from its copy, so that the confirmed paste shows as a change of
    // this same parameter. The type boolean reads back as "yesorno".
    flag.setType('string');
    await pasteParameters(accessor, 0, async () => true);
    expect(flag.getType()).toBe('yesorno');
    renameParameter(accessor, flag, 'Other');
    // Once the parameter is called Other, the name Flag is free and nothing is asked. Position 0
    // lies before the fixed parameters, so the pasted one lands right after Object and Behavior.
    await pasteParameters(accessor, 0, () => expect.unreachable());
    expect(parameters.parameters.map(({ name }) => name)).toEqual(['Object', 'Behavior', 'Flag', 'Other']);
  });

  // The added parameter has index 2, after the object and the behavior, which the sentence may
  // leave out. In the last case 5 is beyond the list and 2 is missing, so both complaints are
  // joined, and the wrong one is listed as often as it occurs.
  it.each([
    ['the life _PARAM2_', null],
    ['', 'Enter the sentence that will be displayed in the events sheet'],
    [
      '_PARAM5_ _PARAM5_',
      'The sentence is probably missing this/these parameter(s): _PARAM2_ - The sentence displays one or more wrongs parameters: _PARAM5_, _PARAM5_',
    ],
  ])('are checked against the sentence "%s"', (sentence, error) => {
    const { accessor, getter } = setUp();
    addParameter(accessor);
    getter.setSentence(sentence);
    expect(getSentenceErrorText(accessor.getScope())).toBe(error);
  });
});

describe('properties', () => {
  // The renames build on each other: Life becomes type2, that becomes Rate2 next to the shared
  // Rate, then Bonus2 next to the parameter, then Value. The 7 set on Hero and the expression in
  // the getter have to survive each of the four.
  it('keep their values and their events through a rename, and avoid names that mean something else there', () => {
    const { own, shared, accessor, life, health, getter, read } = setUp();
    health.updateProperty('Life', '7');
    addProperty(shared, { name: 'Rate' });
    addParameter(accessor, { name: 'Bonus', type: 'number' });
    unserializeFromJSObject(getter.getEvents(), [always(action('SetReturnNumber', 'Life + Bonus'))]);
    // The setter has a parameter "Value", but only sets the property.
    const names = ['type', 'Rate', 'Bonus', 'Value'].map((name) => {
      renameProperty(own, life, name);
      expect(health.getProperties().get(life.getName()).getValue()).toBe('7');
      expect(read(getter.getEvents()).join()).toContain(`${life.getName()} + Bonus`);
      return life.getName();
    });
    expect(names).toEqual(['type2', 'Rate2', 'Bonus2', 'Value']);
  });

  // The generated setter sets the own property, so it changes to text with that one. The shared
  // property named alike becomes a Boolean afterwards; if events were matched by name alone, the
  // setter would be converted a second time.
  it('convert their events with their type, but not with that of a shared property of the same name', () => {
    const { own, shared, life, eventsBasedBehavior, read } = setUp();
    const { events } = eventsBasedBehavior.getEventsFunctions().getEventsFunction('SetLife');
    setPropertyType(own, life, 'String');
    expect(read(events).join()).toContain('SetStringVariable');
    setPropertyType(shared, addProperty(shared, { name: 'Life' }), 'Boolean');
    expect(read(events).join()).toContain('SetStringVariable');
  });

  // The sheet is empty while both types change, so the two conditions can only be converted in the
  // undo step. The value 1 is kept.
  it('and parameters convert the undo steps of events with their type', () => {
    const { own, life, accessor, getter, read } = setUp();
    const bonus = addParameter(accessor, { name: 'Bonus', type: 'number' });
    const events = { kind: 'events', place: accessor.getScope(), events: getter.getEvents() } as const;
    onTestFinished(openHistory(events, 10));
    const used = ['Life', 'Bonus'].map((name) => condition('NumberVariable', name, '=', '1'));
    edit(events, () => unserializeFromJSObject(events.events, [when(used, [])]));
    edit(events, () => events.events.clear());
    setPropertyType(own, life, 'String');
    changeParameterType(accessor, bonus, () => bonus.setType('string'));
    undoEdit(events);
    expect(read(events.events)).toEqual(['StringVariable Life|=|1', 'StringVariable Bonus|=|1']);
    // One undo goes back over the clearing; the step that loaded the events is still there to be
    // undone.
    expect(canUndoEdit(events)).toBe(true);
  });

  // The whole tree is copied before the folder goes, so Speed can come back although it was
  // deleted with Moves. Of the three names only Life and Last still exist, so only these are asked
  // about; the answer is yes for exactly this list. Life then has its copied empty value again
  // instead of "changed", and Moves is made anew behind Last.
  it('are deleted with their folder, and pasted back into it', async () => {
    const { own, life } = setUp();
    const root = own.properties.getRootFolder();
    const getPaths = () => [...root.items()].map(({ name, group }) => `${group}/${name}`).join(' ');
    const folder = root.insertNewFolder('Moves', 1);
    addProperty(own, { name: 'Speed', folder });
    addProperty(own, { name: 'Last' });
    expect(getPaths()).toBe('/Life Moves/Speed /Last');

    copyProperties(root);
    removePropertyNode(own, folder);
    life.setValue('changed');
    await pastePropertiesFromClipboard(own, root, 0, async (names) => names.join() === 'Life,Last');
    expect([getPaths(), life.getValue()]).toEqual(['/Life /Last Moves/Speed', '']);
  });
});

// The last two columns are the parameters in order and the number of object groups in the new
// function. Objects come first, each followed by its behaviors, then variables. A group used alone
// becomes a single object parameter. Once a member is used by itself as well, or two groups share
// one, the members become the parameters and the groups are rebuilt from them: All and Living
// share Hero, which gives Coin, Hero, Bird and two groups.
it.each([
  [
    'two objects with behaviors of the same name',
    [
      action('Tools::Health::SetLife', 'Hero', 'Health', '=', '1'),
      action('ActivateBehavior', 'Coin', 'Health', 'no'),
    ],
    'Hero Health(Tools::Health) Coin Health(DraggableBehavior::Draggable)',
    0,
  ],
  [
    'a variable of the scene, and change another',
    [action('SetNumberVariable', 'Best', '=', 'Score.last + Coin.Worth')],
    'Coin Score',
    0,
  ],
  [
    'variables which they look up in the scene and in the game',
    [action('ModVarScene', 'Score', '=', '1'), action('ModVarGlobal', 'Best', '=', 'Score')],
    '',
    0,
  ],
  [
    'a variable that only a real variable can stand for',
    [action('SetX', 'Hero', '=', 'Hero.Health::Life(Score)')],
    'Hero Health(Tools::Health)',
    0,
  ],
  [
    'a variable named like a behavior',
    [action('ActivateBehavior', 'Hero', 'Health', 'no'), action('SetX', 'Hero', '=', 'Health')],
    'Hero Health(Tools::Health) Health',
    0,
  ],
  ['a group alone', [action('Delete', 'All')], 'All', 0],
  ['a group and its member', [action('Delete', 'All'), action('Delete', 'Coin')], 'Coin Hero', 1],
  ['groups that share a member', [action('Delete', 'All'), action('Delete', 'Living')], 'Coin Hero Bird', 2],
  [
    'a behavior of a group and of its member',
    [action('ActivateBehavior', 'All', 'Drag', 'no'), action('ActivateBehavior', 'Coin', 'Drag', 'yes')],
    'Coin Drag(DraggableBehavior::Draggable) Hero Drag(DraggableBehavior::Draggable)',
    1,
  ],
])('extracts events that use %s', (_what, actions, parameterNames, groupsCount) => {
  const { project, layout, accessor } = setUp();
  // Gives Life a parameter that takes a real variable. In `Life(Score)`, Score therefore gets no
  // parameter, since a parameter could not stand for it there.
  addParameter(accessor, { type: 'variable' });
  declareExtensions(project);
  const coin = layout.getObjects().insertNewObject(project, 'Sprite', 'Coin', 0);
  // Named like Hero's behavior but of another type, so two parameters called Health are right as
  // long as each follows its own object.
  coin.addNewBehavior(project, 'DraggableBehavior::Draggable', 'Health');
  for (const each of [coin, layout.getObjects().getObject('Hero')])
    each.addNewBehavior(project, 'DraggableBehavior::Draggable', 'Drag');
  // Only these two are declared. Best is not, and gets no parameter; Health shares its name with
  // the behaviors on purpose.
  for (const name of ['Score', 'Health']) layout.getVariables().insertNew(name, 0);
  layout.getObjects().insertNewObject(project, 'Sprite', 'Bird', 0);
  for (const [name, ...members] of [
    ['All', 'Coin', 'Hero'],
    ['Living', 'Hero', 'Bird'],
  ] as const) {
    const group = layout.getObjects().getObjectGroups().insertNew(name, 0);
    for (const member of members) group.addObject(member);
  }
  const { eventsFunction: made } = makeFunctionFromEvents(
    new ProjectScopedContainersAccessor({ project, layout }),
    [always(...actions)],
  );
  expect(
    made
      .getParameters()
      .parameters.map(({ name, valueType }) =>
        valueType.isBehavior() ? `${name}(${valueType.extraInfo})` : name,
      )
      .join(' '),
  ).toBe(parameterNames);
  expect(made.getObjectGroups().count()).toBe(groupsCount);
});

// Here the events come from a function, so Noise and Volume are its parameters and not things of a
// scene. The new function has to take both, the variable before the resource, and Noise keeps its
// type.
it('extracts events that use a resource and a variable which their function was given', () => {
  const { accessor } = setUp();
  addParameter(accessor, { name: 'Noise', type: 'audioResource' });
  addParameter(accessor, { name: 'Volume', type: 'variable' });
  const { eventsFunction } = makeFunctionFromEvents(accessor, [
    always(action('PlaySound', 'Noise', 'no', 'Volume', '1')),
  ]);
  expect(
    eventsFunction.getParameters().parameters.map(({ name, valueType }) => [name, valueType.type]),
  ).toEqual([
    ['Volume', 'variableOrPropertyOrParameter'],
    ['Noise', 'audioResource'],
  ]);
});

// The third argument of `when` holds sub-events, so the instruction that ends an asynchronous
// function is found one level down. SetX is not listed, because the object it moves can be passed
// along as a parameter. The link is reported apart from the instructions, by the sheet it names.
it('tells what extracted events can only do where they are', () => {
  const { accessor } = setUp();
  const { boundInstructions, linkedSheets } = makeFunctionFromEvents(accessor, [
    when([once()], [action('SetReturnNumber', '1'), action('SetX', 'Object', '=', '1')]),
    when([], [], always(action('BuiltinAsync::EndAsynchronousFunction'))),
    { type: eventTypes.link, target: 'Enemies' },
  ]);
  expect(boundInstructions).toEqual([
    'Trigger once while true',
    'Set number result',
    'End asynchronous function',
  ]);
  expect(linkedSheets).toEqual(['Enemies']);
});

// By the time a wait is over, the loops have moved on, so passing their variables would show later
// values. Round is declared as a number and is passed as an expression; Item and Key are passed as
// strings. Score belongs to no loop and stays a variable, whose current value is wanted.
it('gives a function that waits the values of the loops around it, which have others by then', () => {
  const { project, layout } = setUp();
  layout.getVariables().insertNew('Item', 0).setString('');
  const loops = [
    { loopIndexVariable: 'Round', variables: [{ name: 'Round', type: 'number' }] },
    { valueIteratorVariable: 'Item', keyIteratorVariable: 'Key' },
  ];
  const names = ['Round', 'Item', 'Key', 'Score'];
  const log = action('ResetTimer', names.map((name) => `ToString(${name})`).join(' + '));
  // The given actions come before the one that reads the four variables, so with a wait among them
  // the reading happens after it.
  const getTypes = (...actions: (typeof log)[]) =>
    makeFunctionFromEvents(
      new ProjectScopedContainersAccessor({ project, layout }),
      [always(...actions, log)],
      loops,
    )
      .eventsFunction.getParameters()
      .parameters.map(({ name, valueType }) => `${name}: ${valueType.type}`);
  expect(getTypes()).toEqual(names.map((name) => `${name}: variable`));
  expect(getTypes(action('Wait', '1'))).toEqual([
    'Round: expression',
    'Item: string',
    'Key: string',
    'Score: variable',
  ]);
});

// Both objects are created inside, but only Hero is in a condition of the surrounding event, which
// is passed as the third argument. Coin is picked by nothing around and is not reported.
it('tells which objects extracted events create that the events around them have picked', () => {
  const { project, layout } = setUp();
  layout.getObjects().insertNewObject(project, 'Sprite', 'Coin', 0);
  const { createdAgain } = makeFunctionFromEvents(
    new ProjectScopedContainersAccessor({ project, layout }),
    [always(...['Hero', 'Coin'].map((name) => action('Create', name, '0', '0', '')))],
    [when([condition('X', 'Hero', '>', '0')], [])],
  );
  expect(createdAgain).toEqual(['Hero']);
});

// The parameters are Hero, Health, Coin, Health, and each Health belongs to the object before it.
// Renaming index 3 must change only the instruction on Coin; a search by name would have hit index
// 1.
it('changes the given one of two parameters of the same name', () => {
  const { project, eventsFunctionsExtension, read } = setUp();
  const eventsFunction = eventsFunctionsExtension.getEventsFunctions().insertNewEventsFunction('Drain', 0);
  const parameters = eventsFunction.getParameters();
  for (const name of ['Hero', 'Coin']) {
    parameters.addNewParameter(name).setType('objectList');
    parameters.addNewParameter('Health').setType('behavior');
  }
  const events = eventsFunction.getEvents();
  unserializeFromJSObject(events, [
    always(
      action('ActivateBehavior', 'Hero', 'Health', 'no'),
      action('ActivateBehavior', 'Coin', 'Health', 'no'),
    ),
  ]);
  const scope = { project, eventsFunctionsExtension, eventsFunction };
  const accessor = new ExtensionScopeContainers().makeAccessor(scope);
  renameParameter(accessor, parameters.getParameterAt(3), 'Grab');
  expect(read(events)).toEqual(['ActivateBehavior Hero|Health|no', 'ActivateBehavior Coin|Grab|no']);

  // Set directly and not through an edit, just to have two equal names again for the removal. What
  // the events say no longer matters from here on.
  parameters.getParameterAt(3).setName('Health');
  removeParameter(accessor, parameters.getParameterAt(3));
  expect(parameters.parameters.map(({ name }) => name)).toEqual(['Hero', 'Health', 'Coin']);
});

// A free function counts its parameters from 1 in the sentence, a method from 0 with the object
// and the behavior first. Friends is thus 1 in the original and 2 in the method. Pasted back as a
// free function, the method brings its object and behavior along as ordinary parameters, so
// Friends is the third.
it('lets the sentence of a pasted function name the same parameters, whoever owns it now', () => {
  const { project, eventsFunctionsExtension, eventsBasedBehavior } = setUp();
  const free = { project, eventsFunctionsExtension };
  const copied = eventsFunctionsExtension.getEventsFunctions().insertNewEventsFunction('Heal', 0);
  copied.getParameters().addNewParameter('Friends').setType('objectList');
  copied.setSentence('Heal _PARAM1_');
  const paste = (owner: ExtensionScope, { eventsFunction }: FunctionScope) => {
    const folder = getFunctionsContainer(owner).getRootFolder();
    const copy = { name: 'Heal', record: serializeToJSObject(eventsFunction), isTrusted: true };
    return pasteFunction(owner, copy, { folder, position: 0 });
  };
  const method = paste({ ...free, eventsBasedBehavior }, { ...free, eventsFunction: copied });
  const copies = [method, paste(free, method)];
  // After the object and the behavior.
  expect(copies.map(({ eventsFunction }) => eventsFunction.getSentence())).toEqual([
    'Heal _PARAM2_',
    'Heal _PARAM3_',
  ]);
});

it('leaves the expressions that every object has alone when a custom object has functions', () => {
  const { project, eventsFunctionsExtension, layout, read } = setUp();
  const eventsBasedObject = eventsFunctionsExtension.getEventsBasedObjects().insertNew('Bar', 0);
  const scope = { project, eventsFunctionsExtension, eventsBasedObject };
  const functions = eventsBasedObject.getEventsFunctions();
  const place = { folder: functions.getRootFolder(), position: 0 };
  const choice = { functionType: vn.EventsFunction.Action, name: 'Width' };
  expect(addFunction(scope, choice, place).eventsFunction.getName()).toBe('Width2');

  // As older projects may have it.
  const eventsFunction = functions.insertNewEventsFunction('Width', 0);
  declareExtensions(project);
  layout.getObjects().insertNewObject(project, 'Tools::Bar', 'Bar', 0);
  layout.getEvents().load([always(action('SetX', 'Bar', '=', 'Bar.Width()'), action('Tools::Bar::Width'))]);
  // Height is an expression of every object as well, hence the number. In the events only the
  // action is a call of this function and gets the new name; `Bar.Width()` means the object's own
  // width and must stay.
  expect(renameFunction({ ...scope, eventsFunction }, 'Height')).toBe('Height2');
  expect(read().join()).toMatch(/Bar\.Width\(\).*Tools::Bar::Height2/);
});
