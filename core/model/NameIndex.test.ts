/*
 * Checks that object containers find objects by their current names while these are renamed,
 * inserted, moved and removed. The steps build on each other, so their order matters.
 */
import { expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';

const vn = createCoreLibrary();

/** Does enough lookups for the container to build an index. */
function isKnown(container: { hasObjectNamed(name: string): boolean }, name: string): boolean {
  const answers = Array.from({ length: 40 }, () => container.hasObjectNamed(name));
  // A set of size one means that all forty answers agree, so the first can stand for them.
  expect(new Set(answers).size).toBe(1);
  return answers[0] as boolean;
}

test('objects are found by the names that they have at the moment', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const [globalObjects, objects] = [project.getObjects(), project.insertNewLayout('Level', 0).getObjects()];
  const hero = objects.insertNewObject(project, 'Sprite', 'Hero', 0);
  expect([isKnown(objects, 'Hero'), isKnown(objects, 'Coin')]).toEqual([true, false]);

  // The object is renamed directly, without a call to its container, whose lookups must still
  // follow.
  hero.setName('Coin');
  expect([isKnown(objects, 'Hero'), isKnown(objects, 'Coin')]).toEqual([false, true]);
  expect(objects.getObject('Coin')).toBe(hero);

  // One goes and another comes: there are as many as before.
  const wall = globalObjects.insertNewObject(project, 'Sprite', 'Wall', 0);
  expect([isKnown(objects, 'Wall'), isKnown(globalObjects, 'Wall')]).toEqual([false, true]);
  const move = (from: typeof objects, to: typeof objects, name: string) =>
    from.moveObjectFolderOrObjectToAnotherContainerInFolder(
      from.getRootFolder().getObjectNamed(name),
      to,
      to.getRootFolder(),
      0,
    );
  // No lookup happens between the two moves. The scene's container goes from one object to none
  // and back to one, so comparing lengths alone would not reveal the change.
  move(objects, globalObjects, 'Coin');
  move(globalObjects, objects, 'Wall');
  expect([isKnown(objects, 'Wall'), isKnown(objects, 'Coin')]).toEqual([true, false]);
  // Moving keeps the object itself, so references to it stay valid.
  expect(objects.getObject('Wall')).toBe(wall);

  objects.removeObject('Wall');
  expect(isKnown(objects, 'Wall')).toBe(false);
});
