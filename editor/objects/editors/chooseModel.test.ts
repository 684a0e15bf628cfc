/*
 * Checks that choosing a model file turns an object the way another object showing that file is
 * turned.
 */
import type { Model3DObjectConfiguration } from '@core/library';
import { vn } from '@runtime/testing/loadExtensions';
import { expect, test, vi } from 'vitest';
import { chooseModel } from './chooseModel';

vi.stubGlobal('vn', vn);

test('a model looks the way it does on other objects', () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const model = (name: string, modelResourceName: string, rotationZ: number) => ({
    name,
    type: 'Scene3D::Model3DObject',
    content: { modelResourceName, rotationZ },
  });
  project.load({
    objects: [model('Wolf', 'wolf.glb', 0), model('Bear', 'bear.glb', 45), model('New', '', 90)],
  });
  const configuration = project
    .getObjects()
    .getObject('New')
    .getConfiguration() as Model3DObjectConfiguration;
  const turnTo = (resourceName: string) => {
    chooseModel(project, configuration, resourceName);
    return configuration.getRotationZ();
  };
  // Each choice builds on the last: no other object shows fox.glb, so 90 stays, wolf.glb gives 0,
  // bear.glb gives 45, and fox.glb then keeps that 45.
  expect(['fox.glb', 'wolf.glb', 'bear.glb', 'fox.glb'].map(turnTo)).toEqual([90, 0, 45, 45]);
});
