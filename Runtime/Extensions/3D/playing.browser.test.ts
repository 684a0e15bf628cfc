import { createCoreLibrary } from '@core/initialize';
import { closeBrowser } from '@core/testing/openPage';
import { playProject } from '@core/testing/playProject';
import { action, always, once, when } from '@core/testing/writeEvents';
import { afterAll, expect, test } from 'vitest';
import * as module from './JsExtension';

const vn = createCoreLibrary();
vn.loadExtension((text) => text, vn, vn.JsPlatform.get(), module);
afterAll(closeBrowser);

test('a 3D scene is made with the core library, and plays', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const scene = project.insertNewLayout('Scene', 0);
  scene.getObjects().insertNewObject(project, 'Scene3D::Cube3DObject', 'Crate', 0);
  for (const x of [150, 350]) {
    const instance = scene.getInitialInstances().insertNewInitialInstance();
    instance.setObjectName('Crate');
    instance.setX(x);
    instance.setY(250);
  }
  const turn = action('Scene3D::Base3DBehavior::SetRotationX', 'Crate', 'Object3D', '+', '1');
  const look = action('Scene3D::TurnCameraTowardPosition', '400', '300', '0', '', '', '');
  const events = [
    always(turn, action('Scene3D::SetCameraZ', '=', '500', '', '')),
    when([once()], [action('SetX', 'Crate', '+', 'Crate.Object3D::Z() + Scene3D::CameraZ("", 0)'), look]),
  ];
  scene.getEvents().unserializeFrom(project, new vn.SerializerElement(events));

  const game = await playProject(project);
  await game.run(30);
  expect(await game.look(['Crate._rotationX', 'Crate.x'])).toEqual({
    'Crate._rotationX': [30, 30],
    'Crate.x': [650, 850],
  });
  expect(game.messages).toEqual([]);
  await game.close();
});
