/*
 * Builds a project with one global and one scene object, groups their names, and checks what a
 * scene offers for a single object type. The listing is then repeated after each edit on the same
 * containers list, so a stale answer about the group would show.
 */
import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import { enumerateObjectsAndGroups } from './enumerateObjects';

globalThis.vn = createCoreLibrary();

test('lists own objects before global ones, and groups whose objects all fit', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const layout = project.insertNewLayout('Shore', 0);
  const [globals, own] = [project.getObjects(), layout.getObjects()];
  globals.insertNewObject(project, 'Sprite', 'Gull', 0);
  own.insertNewObject(project, 'Sprite', 'Crab', 0);
  const group = own.getObjectGroups().insertNew('Animals', 0);
  for (const name of ['Gull', 'Crab', 'Sign']) group.addObject(name);
  const list = vn.ObjectsContainersList.makeNewObjectsContainersListForProjectAndLayout(project, layout);
  const listSprites = () => {
    const { allObjectsList, allGroupsList } = enumerateObjectsAndGroups(list, 'Sprite');
    return [
      ...allObjectsList.map(({ object, global }) => `${object.name}:${global}`),
      ...allGroupsList.map(({ group }) => group.name),
    ];
  };
  // Sign is a member by name only, as no such object exists yet, and that doesn't keep the group
  // out.
  expect(listSprites()).toEqual(['Crab:false', 'Gull:true', 'Animals']);

  // The members of groups are cached: each of these changes must be noticed.
  const sign = own.insertNewObject(project, 'TextObject::Text', 'Sign', 1);
  // Sign is now a text object, so the group no longer holds sprites alone.
  expect(listSprites()).not.toContain('Animals');
  sign.setName('Board');
  // The group still says Sign, which names no object again after the renaming.
  expect(listSprites()).toContain('Animals');
  group.addObject('Board');
  expect(listSprites()).not.toContain('Animals');
  own.removeObject('Board');
  expect(listSprites()).toContain('Animals');
});
