/*
 * Checks what happens to behaviors that need others on the same object, and to the data that a
 * scene shares between behaviors of one name. Each test builds its own project and may change it
 * freely. The tests first change objects directly, then call the refactorer and look at what
 * followed. The extension `Harbor` gets a chain for this: `Racing` needs `Rowing`, which needs
 * `Floating`.
 */
import { expect, test } from 'vitest';
import type { Behavior } from '../model/behaviors/Behavior';
import { addActions, instructionsIn } from '../testing/actions';
import { declareExtensions } from '../testing/declareExtensions';
import { buildProjectWithUses } from '../testing/richUses';
import { WholeProjectRefactorer } from '.';

/** `Rowing` needs `Floating` on the same object, and `Racing` needs `Rowing`. */
function build() {
  const project = buildProjectWithUses();
  const { behaviors } = project.getEventsFunctionsExtension('Harbor');
  for (const [name, needed] of [
    ['Rowing', 'Floating'],
    ['Racing', 'Rowing'],
  ] as const) {
    // The count as index appends each behavior after those that are there.
    const property = behaviors.insertNew(name, behaviors.getCount()).properties.insertNew('Needed', 0);
    // The extra information holds the full type of the required behavior, such as
    // `Harbor::Floating`. The value, which stays empty here, is for the name of a behavior on the
    // object.
    property.setType('Behavior').addExtraInfo(`Harbor::${needed}`);
  }
  // Comes after the loop, because the two behaviors and their properties don't exist before it.
  declareExtensions(project);
  const { objects, events } = project.getLayout('Shore');
  return { project, crab: objects.getObject('Crab'), gull: objects.getObject('Gull'), events };
}

const neededBy = (behavior: Behavior) => behavior.getProperties().items.get('Needed')?.value;

test('a behavior brings those that it needs, and takes what the object has already', () => {
  const { project, crab } = build();
  WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(project, crab, 'Harbor::Racing', 'Racing');
  // Default behaviors are on the object without having been added, so they would disturb the list.
  const own = crab.behaviors.filter(({ isDefault }) => !isDefault);
  // The order is part of the check: the requested behavior comes first, then what it needs, one
  // step of the chain at a time.
  expect(own.map(({ name, type }) => [name, type])).toEqual([
    ['Racing', 'Harbor::Racing'],
    ['Rowing', 'Harbor::Rowing'],
    ['Floating', 'Harbor::Floating'],
  ]);
  expect(neededBy(crab.getBehavior('Racing'))).toBe('Rowing');

  // A second `Rowing` under another name uses the `Floating` that the first call brought, instead
  // of adding one more.
  WholeProjectRefactorer.addBehaviorAndRequiredBehaviors(project, crab, 'Harbor::Rowing', 'Second');
  expect(neededBy(crab.getBehavior('Second'))).toBe('Floating');
  const dependent = WholeProjectRefactorer.findDependentBehaviorNames(project, crab, 'Floating');
  // `Rowing` and `Second` need `Floating` directly. `Racing` needs it through `Rowing`, so it
  // comes after them.
  expect(dependent.items).toEqual(['Rowing', 'Second', 'Racing']);
});

test('behaviors that need a new one get it in the whole project', () => {
  const { project, gull } = build();
  // `Gone` is the name of no behavior on the gull, which makes this the one invalid property in
  // the project.
  gull.addNewBehavior(project, 'Harbor::Rowing', 'Rowing').updateProperty('Needed', 'Gone');
  const problems = WholeProjectRefactorer.findInvalidRequiredBehaviorProperties(project).items;
  expect(problems).toHaveLength(1);
  expect(problems[0]?.getSourceObject()).toBe(gull);
  expect(problems[0]?.getExpectedBehaviorTypeName()).toBe('Harbor::Floating');
  WholeProjectRefactorer.fixInvalidRequiredBehaviorProperties(project);
  expect(neededBy(gull.getBehavior('Rowing'))).toBe('Floating');
  expect(WholeProjectRefactorer.findInvalidRequiredBehaviorProperties(project).items).toEqual([]);
});

test('everything follows a behavior that was renamed on its object', () => {
  const { project, gull, events } = build();
  // Leaves only the two actions below for the comparison at the end.
  events.clear();
  // Both objects use a behavior of the same name, but only that of the gull is renamed, so the
  // line of `Keeper` must stay as it is.
  addActions(events, [
    'Harbor::Floating::SetSpeed Gull|Floating|1|2|=|Gull.Floating::Speed(1, 2)|',
    'Harbor::Floating::SetSpeed Keeper|Floating|1|2|=|Keeper.Floating::Speed(1, 2)|',
  ]);
  gull.addNewBehavior(project, 'Harbor::Rowing', 'Rowing').updateProperty('Needed', 'Floating');
  const placed = project
    .getLayout('Shore')
    .instances.instances.find(({ objectName }) => objectName === 'Gull')!;
  // Gives a placed instance a value of its own for the behavior, which must also follow the new
  // name.
  placed.addNewBehaviorOverriding(project, 'Harbor::Floating', 'Floating').updateProperty('Draught', '2');
  // The object is changed first. The refactorer gets only the scene and the name of the object, so
  // it has to tell by itself that `Swimming` is the former `Floating`, even with `Glow` removed in
  // the same go.
  gull.renameBehavior('Floating', 'Swimming');
  gull.removeBehavior('Glow');
  WholeProjectRefactorer.behaviorsAddedToObjectInScene(project, project.getLayout('Shore'), 'Gull');
  expect(neededBy(gull.getBehavior('Rowing'))).toBe('Swimming');
  expect(placed.overridings.map(({ name }) => name)).toEqual(['Swimming']);
  expect(instructionsIn(project, events)).toEqual([
    'Harbor::Floating::SetSpeed Gull|Swimming|1|2|=|Gull.Swimming::Speed(1, 2)|',
    'Harbor::Floating::SetSpeed Keeper|Floating|1|2|=|Keeper.Floating::Speed(1, 2)|',
  ]);
});

test('what a scene keeps for a behavior follows its new name, and goes and comes back with its last object', () => {
  const { project, gull } = build();
  const shore = project.getLayout('Shore');
  const update = () => WholeProjectRefactorer.updateBehaviorsSharedData(project);
  const getBrightness = (name: string) =>
    shore.getBehaviorSharedData(name).getProperties().items.get('Brightness')?.value;
  gull.renameBehavior('Glow', 'Shine');
  update();
  expect(shore.hasBehaviorSharedData('Glow')).toBe(false);
  // Not the value of fresh data, which is 1 as seen below, so the data of `Glow` was carried over.
  expect(getBrightness('Shine')).toBe('7');

  const names = ['Shine', 'Spark'];
  gull.addNewBehavior(project, 'Workshop::Glow', 'Spark');
  update();
  for (const name of names) gull.removeBehavior(name);
  update();
  expect(names.filter((name) => shore.hasBehaviorSharedData(name))).toEqual([]);
  for (const name of names) gull.addNewBehavior(project, 'Workshop::Glow', name);
  update();
  // `Shine` gets back the 7 that it had before its last behavior went, and `Spark` its 1.
  expect(names.map(getBrightness)).toEqual(['7', '1']);

  gull.removeBehavior('Spark');
  update();
  gull.renameBehavior('Shine', 'Spark');
  update();
  // `Spark` had data with 1 until its behavior was removed. The renamed behavior brings its 7
  // along, which wins over that former value.
  expect(getBrightness('Spark')).toBe('7');
});
