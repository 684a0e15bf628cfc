/*
 * Checks that the objects of a container and its tree of folders stay in step when they are saved,
 * loaded, moved and removed, and how an object's default behaviors are ordered and saved. Each
 * test starts from the same small container, and trees are compared as text.
 */
import { expect, test } from 'vitest';
import { Project } from '../../project/Project';
import { ProjectHelper } from '../../project/ProjectHelper';
import type { ObjectFolderOrObject } from '../folders/ObjectFolderOrObject';
import { ObjectsContainer } from './ObjectsContainer';

ProjectHelper.initializePlatforms();
const project = new Project();

/** Folders and objects as they are nested: `A, Folder(B, C)`. */
const tree = (node: ObjectFolderOrObject): string =>
  node.children.map((child) => child.item?.name ?? `${child.folderName}(${tree(child)})`).join(' ');

/**
 * Gives 'Birds(Small(Tern) Gull) Crab'. Position 99 is past the end and puts an object last, while
 * 0 puts 'Small' before 'Gull' although it is made later.
 */
function makeObjects(): ObjectsContainer {
  const container = new ObjectsContainer(ObjectsContainer.Scene);
  const { rootFolder } = container;
  const birds = rootFolder.insertNewFolder('Birds', 0);
  container.insertNewObject(project, 'Sprite', 'Crab', 99);
  container.insertNewObjectInFolder(project, 'Sprite', 'Gull', birds, 99);
  container.insertNewObjectInFolder(project, 'Sprite', 'Tern', birds.insertNewFolder('Small', 0), 0);
  return container;
}

test('objects keep their folders when saved and loaded, and those that no folder knows come last', () => {
  const container = makeObjects();
  expect(tree(container.rootFolder)).toBe('Birds(Small(Tern) Gull) Crab');
  const data = container.save();
  const copy = new ObjectsContainer();
  copy.load(data, project);
  expect(tree(copy.rootFolder)).toBe(tree(container.rootFolder));

  // 'Gone' is not among the objects and is dropped, while the empty folder stays. 'Crab' and
  // 'Tern' are not mentioned here, so they end up in the root after the rest.
  const children = [{ objectName: 'Gone' }, { objectName: 'Gull' }, { folderName: 'Empty' }];
  copy.load({ ...data, objectsFolderStructure: { children } }, project);
  expect(tree(copy.rootFolder)).toBe('Gull Empty() Crab Tern');

  // The folder structure mentions 'Gull' once, so the first object takes that place. The second
  // gets the free name 'Gull2' and comes last.
  const twice = [{ name: 'Gull' }, { name: 'Gull' }];
  copy.load({ objects: twice, objectsFolderStructure: { children } }, project);
  expect(tree(copy.rootFolder)).toBe('Gull Empty() Gull2');
});

test('a folder can not move into itself, and leaves what it holds when it is removed', () => {
  const { rootFolder } = makeObjects();
  const birds = rootFolder.getChildAt(0);
  // The target is 'Small', which is inside 'Birds'. Such a move would cut both off from the root,
  // so the tree has to stay as it was.
  rootFolder.moveObjectFolderOrObjectToAnotherFolder(birds, birds.getChildAt(0), 0);
  expect(tree(rootFolder)).toBe('Birds(Small(Tern) Gull) Crab');
  // What the folder held takes its place in the same order, which is why 'Crab' is still last.
  rootFolder.removeFolderChild(birds);
  expect(tree(rootFolder)).toBe('Small(Tern) Gull Crab');
});

test('a folder moves to another container with its objects, which stay the same', () => {
  const [container, globals] = [makeObjects(), new ObjectsContainer(ObjectsContainer.Global)];
  const [birds, gull] = [container.rootFolder.getChildAt(0), container.getObject('Gull')];
  container.moveObjectFolderOrObjectToAnotherContainerInFolder(birds, globals, globals.rootFolder, 0);
  expect([tree(container.rootFolder), tree(globals.rootFolder)]).toEqual(['Crab', 'Birds(Small(Tern) Gull)']);
  expect(globals.getObject('Gull')).toBe(gull);
  expect(container.objects.map(({ name }) => name)).toEqual(['Crab']);
  // Destroying the former container shows that it no longer owns 'Gull', which has to outlive it.
  container.destroy();
  expect(gull.isAlive).toBe(true);
});

test('an object has the behaviors of its type after those that users gave it, and the game gets all', () => {
  const object = makeObjects().getObject('Gull');
  object.addNewBehavior(project, 'DraggableBehavior::Draggable', 'Draggable');
  const [first, ...others] = object.behaviors;
  expect(first?.name).toBe('Draggable');
  expect(others.length).toBeGreaterThan(0);
  expect(others.every((behavior) => behavior.isDefaultBehavior())).toBe(true);
  // Default behaviors are left out of the saved project data, so only 'Draggable' is counted here.
  expect(object.save()['behaviors']).toHaveLength(1);
  expect(object.saveForGame()['behaviors']).toHaveLength(object.behaviors.length);
  // A default behavior can be found by name like any other, and the lookup returns the very
  // instance in the list.
  expect(object.getBehavior(others[0]?.name ?? '')).toBe(others[0]);
});
