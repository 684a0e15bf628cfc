/*
 * Loads the example extension into the real core library and checks that declared properties can
 * be written and read back. The extension is loaded once, before the tests, and each test then
 * builds a project of its own, so no content is carried from one test to the next. Texts pass
 * through an identity function instead of a translation.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import * as module from './JsExtension';

const vn = createCoreLibrary();
const platform = vn.JsPlatform.get();
vn.loadExtension((text) => text, vn, platform, module);

test('each object keeps a content of its own', () => {
  const project = new vn.Project();
  const type = 'MyDummyExtension::DummyObject';
  const first = project.getObjects().insertNewObject(project, type, 'First', 0).getConfiguration();
  const second = project.getObjects().insertNewObject(project, type, 'Second', 1).getConfiguration();
  expect(first.updateProperty('My third property', '456')).toBe(true);
  // Only '1' counts as true, so '0' is stored as false and reads back as 'false' below.
  expect(first.updateProperty('My other property', '0')).toBe(true);
  expect(first.updateProperty('Unknown', '456')).toBe(false);

  const valuesOf = (configuration: typeof first) =>
    [...configuration.getProperties().items.values()].map(({ value }) => value);
  // The values come in the order in which `getProperties` creates them. The second object must
  // still have the declared ones.
  expect(valuesOf(first)).toEqual(['Hello world', 'false', '456', '']);
  expect(valuesOf(second)).toEqual(['Hello world', 'true', '123', '']);

  const instance = new vn.InitialInstance();
  expect(first.updateInitialInstanceProperty(instance, 'My other instance property', '2.5')).toBe(true);
  expect(instance.getRawDoubleProperty('instanceprop2')).toBe(2.5);
});

test('behaviors keep what is set, and scenes what behaviors share', () => {
  const project = new vn.Project();
  const layout = project.insertNewLayout('Scene', 0);
  const object = layout.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
  const type = 'MyDummyExtension::DummyBehaviorWithSharedData';
  const behavior = object.addNewBehavior(project, type, 'Dummy');
  // This has to follow `addNewBehavior`: the scene gets its shared data from the behaviors that
  // its objects have by then.
  layout.updateBehaviorsSharedData(project);
  const shared = layout.getBehaviorSharedData('Dummy');

  expect(behavior?.updateProperty('My behavior property', 'Mine')).toBe(true);
  expect(shared.updateProperty('My shared property', 'Ours')).toBe(true);
  expect(behavior?.getProperties().get('My behavior property').getValue()).toBe('Mine');
  expect(shared.getProperties().get('My shared property').getValue()).toBe('Ours');
});
