import { vn } from '@runtime/testing/loadExtensions';
import { expect, test, vi } from 'vitest';
import { makeTestEditor } from '../testing/makeTestEditor';
import { checkCustomObjectExtraction } from './checkCustomObjectExtraction';

test('behaviors that need the coordinates of the scene, or require such a behavior, stay out of custom objects', () => {
  vi.stubGlobal('vn', vn);
  const { editor, project, layout, instances } = makeTestEditor([{}]);
  const crate = layout.getObjects().getObject('Crate');
  for (const type of [
    'Juice::SmoothCamera',
    'Physics2::Physics2Behavior',
    'Physics3D::CarHandling',
    'FirstPerson::FirstPersonController',
  ])
    crate.addNewBehavior(project, type, type);
  expect(checkCustomObjectExtraction(editor.target, instances).unusableBehaviors.sort()).toEqual([
    '2D physics engine',
    'Car handling',
    'First-person controller',
  ]);
});
