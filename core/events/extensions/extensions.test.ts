/*
 * Tests how the parts of an extension stay consistent when one of them changes: folders and
 * groups, setters and their getters, variants and their custom object, and old and new versions.
 * Tests that need a project build their own with buildRichProject, so changes made in one don't
 * reach another. That fixture supplies the `Harbor` extension with its `Boat` object, whose
 * children are `Hull` and `Sail` and which has a variant `Old`.
 */
import { expect, test } from 'vitest';
import { EventsBasedObjectDependencyFinder } from '../../analysis/usage/EventsBasedObjectDependencyFinder';
import { UsedObjectTypeFinder } from '../../analysis/usage/UsedObjectTypeFinder';
import { SerializerElement } from '../../serialization/SerializerElement';
import { buildRichProject } from '../../testing/richProject';
import { PropertiesContainer } from '../properties/PropertiesContainer';
import { EventsBasedObjectVariantHelper } from './EventsBasedObjectVariantHelper';
import { EventsFunction } from './EventsFunction';
import { EventsFunctionsContainer } from './EventsFunctionsContainer';
import { EventsFunctionsExtension } from './EventsFunctionsExtension';

// The group isn't a separate text to keep up to date by hand: renaming a folder changes the group
// of the functions in it, and setting a group moves the function.
test('the folder of a function is its group, whichever of the two is changed', () => {
  const container = new EventsFunctionsContainer();
  const root = container.getRootFolder();
  const sounds = root.insertNewFolder('Sounds', 0);
  const horns = sounds.insertNewFolder('Horns', 0);
  // Position 99 is beyond the end of the empty folder and is accepted. `Toot` then goes in at 0,
  // before `Honk`.
  const honk = container.insertNewEventsFunctionInFolder('Honk', horns, 99);
  const toot = container.insertNewEventsFunctionInFolder('Toot', horns, 0);
  expect(honk.getGroup()).toBe('Sounds/Horns');
  expect(horns.getChildAt(0).getFunction()).toBe(toot);

  horns.setFolderName('Loud');
  expect(honk.getGroup()).toBe('Sounds/Loud');
  // No folder `Quiet` exists yet, so setting the group has to create it.
  toot.setGroup('Quiet');
  expect(root.getFunctionNamed('Toot').getParent().getFolderName()).toBe('Quiet');
  honk.setGroup('Sounds/Loud'); // It is there already, and keeps its position.
  root.moveFunctionFolderOrFunctionToAnotherFolder(root.getFunctionNamed('Honk'), root, 0);
  expect(honk.getGroup()).toBe('');
  // `Toot` is in `Quiet`, but its inserted copy starts in the root folder and so has no group.
  expect(container.insertEventsFunction(toot, 0).getGroup()).toBe('');
});

// The data has groups only, as texts with ` > ` between folder names, and the folders have to be
// made from them.
test('properties without a stored tree go to the folders of their groups', () => {
  const container = new PropertiesContainer();
  const properties = ['Movement', '', 'Movement > Jump'].map((group, index) => ({
    name: `P${index}`,
    group,
  }));
  container.loadFrom({ properties }, 'properties');
  const names = container
    .getAllPropertyFolderOrProperty()
    .items.map((node) => (node.isFolder() ? `[${node.getFolderName()}]` : node.getProperty().getName()));
  // Folders come before their content, depth first. `P0` creates `Movement`, `P1` has no group and
  // follows that folder in the root, and `P2` adds `Jump` inside `Movement`, so it is listed
  // before `P1` despite its later place in the data.
  expect(names).toEqual(['[Movement]', 'P0', '[Jump]', 'P2', 'P1']);
  expect(container.get('P2').getGroup()).toBe('Movement > Jump');
});

test('an action with operator takes the parameters of its getter, and the new value', () => {
  // One own parameter, as for the functions of an object. It decides where the new value goes:
  // after `Object` and before `Unit`.
  const container = new EventsFunctionsContainer(1);
  const getter = container.insertNewEventsFunction('Speed', 0);
  getter.setFunctionType(EventsFunction.ExpressionAndCondition);
  for (const name of ['Object', 'Unit']) getter.getParameters().addNewParameter(name).setType('string');
  getter.getExpressionType().setName('number');
  const setter = container.insertNewEventsFunction('SetSpeed', 1);
  setter.setFunctionType(EventsFunction.ActionWithOperator);
  const parametersOf = () => {
    const { parameters } = setter.getParametersForEvents(container);
    return parameters.map((parameter) => `${parameter.getName()}: ${parameter.getType()}`);
  };
  // Without the name of a getter there is nothing to take parameters from.
  expect(parametersOf()).toEqual([]);
  setter.setGetterName('Speed');
  expect(parametersOf()).toEqual(['Object: string', 'Value: number', 'Unit: string']);
  // The parameters are worked out on request, and the setter's own list stays empty. Later changes
  // to the getter therefore need no copying.
  expect(setter.getParameters().getParametersCount()).toBe(0);
});

test('variants get the children of their custom object, and keep their own looks', () => {
  const project = buildRichProject();
  const boat = project.getEventsBasedObject('Harbor::Boat');
  const { objects } = boat.getDefaultVariant();
  const old = boat.getVariants().getVariant('Old');
  const oldHull = old.getObjects().getObject('Hull');
  // These values exist only in the variant. The width has to survive, `Rust` has to go since the
  // custom object has no such variable, and `Rum` tests a structure that both sides have.
  oldHull.getConfiguration().updateProperty('width', '77');
  oldHull.getVariables().insertNew('Rust', 0).setValue(5);
  oldHull.getVariables().insertNew('Cargo', 0).getChild('Rum').setValue(3);

  // The default variant is the model: one child is removed, one is added in front, and `Hull` gets
  // variables, a behavior and a group.
  objects.removeObject('Sail');
  objects.insertNewObject(project, 'TextObject::Text', 'Name', 0);
  const hull = objects.getObject('Hull');
  hull.getVariables().insertNew('Leaks', 0).setValue(1);
  hull.getVariables().insertNew('Cargo', 1).getChild('Tea').setValue(2);
  hull.addNewBehavior(project, 'Harbor::Floating', 'Floating');
  objects.getObjectGroups().insertNew('Parts', 0).addObject('Hull');
  EventsBasedObjectVariantHelper.complyVariantsToEventsBasedObject(project, boat);

  expect(old.getObjects().objects.map(({ name }) => name)).toEqual(['Name', 'Hull']);
  // The same object as before, not a new one with equal values, so references to it stay valid.
  expect(old.getObjects().getObject('Hull')).toBe(oldHull);
  expect(oldHull.getConfiguration().getProperties().get('width').getValue()).toBe('77');
  expect(oldHull.getVariables().variables.map(({ name }) => name)).toEqual(['Leaks', 'Cargo']);
  // Structures with the same name are merged: the child from the default variant comes first, and
  // the variant's own child stays after it.
  expect(oldHull.getVariables().get('Cargo').getAllChildrenNames().toJSArray()).toEqual(['Tea', 'Rum']);
  expect(oldHull.hasBehaviorNamed('Floating')).toBe(true);
  expect(old.getObjects().getObjectGroups().has('Parts')).toBe(true);
  expect(old.getInitialInstances().getInstancesCount()).toBe(1);
});

test('an update of an extension keeps the variants that only the project has', () => {
  const project = buildRichProject();
  const harbor = project.getEventsFunctionsExtension('Harbor');
  // Saved before the changes below, so this data stands for a new version in which `Old` has its
  // former area and `Mine` is unknown.
  const data = harbor.save();
  const { variants } = harbor.getEventsBasedObjects().get('Boat');
  variants.getVariant('Old').setAreaMaxX(1);
  variants.insertNewVariant('Mine', 0).setAreaMaxX(2);
  project.unserializeAndInsertExtensionsFrom(new SerializerElement([data]));
  const updated = project.getEventsBasedObject('Harbor::Boat').variants.variants;
  // `Old` is in the data, which wins over the 1 set in the project. `Mine` isn't, so it is kept
  // with its 2 and placed after the loaded ones.
  expect(updated.map(({ name, area }) => [name, area.maxX])).toEqual([
    ['Old', 64],
    ['Mine', 2],
  ]);
  expect(updated[1]?.objects.objects.map(({ name }) => name)).toEqual(['Hull', 'Sail']);
});

// Only the default variant renames the behavior. The other variant has to follow without falling
// back to the default's value, which is why the two are given different ones, 1 and 2.
test('variants keep their values of a behavior that is renamed', () => {
  const project = buildRichProject();
  const boat = project.getEventsBasedObject('Harbor::Boat');
  const [hull, ofVariant] = [boat.getDefaultVariant(), boat.getVariants().getVariant('Old')].map((variant) =>
    variant.getObjects().getObject('Hull'),
  );
  if (!hull || !ofVariant) throw new Error('The fixture lacks them.');
  hull.addNewBehavior(project, 'Harbor::Floating', 'Floating').updateProperty('Draught', '1');
  ofVariant.addNewBehavior(project, 'Harbor::Floating', 'Floating').updateProperty('Draught', '2');
  hull.renameBehavior('Floating', 'Swimming');
  EventsBasedObjectVariantHelper.complyVariantsToEventsBasedObject(project, boat);

  expect(ofVariant.hasBehaviorNamed('Floating')).toBe(false);
  const { value } = ofVariant.getBehavior('Swimming').getProperties().get('Draught');
  expect(value).toBe('2');
  // Instances override values by the name of the behavior, so these entries have to be renamed
  // too, in the default variant and in the others.
  for (const { instances } of [boat.defaultVariant, ...boat.variants.variants])
    expect(instances.instances[0]?.overridings.map(({ name }) => name)).toEqual(['Swimming']);
});

test('custom objects that contain each other are found, even when they already do', () => {
  const project = buildRichProject();
  const { objects } = project.getEventsFunctionsExtension('Harbor');
  const [boat, fleet, port] = [
    objects.get('Boat'),
    objects.insertNew('Fleet', 1),
    objects.insertNew('Port', 2),
  ];
  const dependsOn = EventsBasedObjectDependencyFinder.isDependentFromEventsBasedObject;
  fleet.getObjects().insertNewObject(project, 'Harbor::Boat', 'Flagship', 0);
  const variant = port.getVariants().insertNewVariant('Busy', 0);
  variant.getObjects().insertNewObject(project, 'Harbor::Fleet', 'Fleet', 0);
  // Found through two steps: `Port` has a `Fleet`, though only in its variant `Busy`, and `Fleet`
  // has a `Boat`. The reverse doesn't hold.
  expect(dependsOn(project, port, boat)).toBe(true);
  expect(dependsOn(project, boat, port)).toBe(false);
  // An object counts as dependent on itself, which also rules out placing it directly inside
  // itself.
  expect(dependsOn(project, boat, boat)).toBe(true);
  // Closes a circle, `Boat` to `Fleet` to `Boat`. The search below has to end with a result
  // instead of following it forever.
  boat.getObjects().insertNewObject(project, 'Harbor::Fleet', 'Escort', 0);
  expect(dependsOn(project, boat, port)).toBe(false);

  expect(UsedObjectTypeFinder.scanProject(project, 'Harbor::Fleet')).toBe(true);
  expect(UsedObjectTypeFinder.scanProject(project, 'Harbor::Port')).toBe(false);
});

test('an extension can have its tags in one text', () => {
  const extension = new EventsFunctionsExtension();
  // The capital letter, the spaces and the comma at the end are all deliberate: none of them may
  // show in the resulting tags.
  extension.load({ name: 'Walking', tags: 'Platformer, movement, ' });
  expect(extension.getTags().toJSArray()).toEqual(['platformer', 'movement']);
});
