import { createCoreLibrary } from '@core/initialize';
import { expect, test } from 'vitest';
import * as module from './JsExtension';

const vn = createCoreLibrary();
const platform = vn.JsPlatform.get();
vn.loadExtension((text) => text, vn, platform, module);
const project = new vn.Project();

const addObject = (type: string, name: string) =>
  project.getObjects().insertNewObject(project, `Scene3D::${type}`, name, 0);
const valueOf = (box: ReturnType<typeof addObject>, property: string) =>
  box.getConfiguration().getProperties().get(property).getValue();

test.each([
  ['width', '50', true, '50'],
  ['width', 'wide', false, '100'],
  ['tileScale', '0.5', true, '0.5'],
  ['tileScale', '-2', true, '1'],
  ['tileScale', 'abc', true, '1'],
  ['facesOrientation', 'z', true, 'Z'],
  ['facesOrientation', 'x', false, 'Y'],
  ['materialType', 'BASIC', true, 'Basic'],
  ['frontFaceVisible', '1', true, 'true'],
  ['frontFaceVisible', 'true', true, 'false'],
  ['leftFaceResourceName', 'absent.png', true, 'absent.png'],
  ['isCastingShadow', '0', true, 'false'],
])('the %s of a new box, set to "%s"', (property, value, isAccepted, shown) => {
  const box = addObject('Cube3DObject', 'Box');
  expect(box.getConfiguration().updateProperty(property, value)).toBe(isAccepted);
  expect(valueOf(box, property)).toBe(shown);
});

test('a box of an older project shows what was meant before', () => {
  const box = addObject('Cube3DObject', 'Older');
  box.getConfiguration().unserializeFrom(project, new vn.SerializerElement({ content: { width: 20 } }));
  const shown = ['width', 'height', 'isCastingShadow', 'tileScale', 'facesOrientation'];
  expect(shown.map((property) => valueOf(box, property))).toEqual(['20', '0', 'false', '1', 'Y']);
});

test('objects come with the 3D capability, which nobody adds by hand', () => {
  const [model, box] = ['Model3DObject', 'Cube3DObject'].map((type) => addObject(type, type));
  const typesOf = (object = model!) => object.behaviors.map(({ type }) => type.split('::').at(-1));
  expect(typesOf(model)).toHaveLength(5);
  expect([typesOf(model).at(-1), typesOf(box).at(-1)]).toEqual(['Base3DBehavior', 'Base3DBehavior']);
  const behavior = vn.MetadataProvider.getBehaviorMetadata(platform, 'Scene3D::Base3DBehavior');
  expect(behavior.isHidden()).toBe(true);
});

test('lists only offer what the capabilities of an object lack', () => {
  const seen = (type: string) => {
    const { actions, conditions, expressions } = vn.MetadataProvider.getObjectMetadata(platform, type);
    const all = [actions, conditions, expressions].flatMap(({ items }) => [...items.values()]);
    return all.filter((instruction) => !instruction.isHidden()).map((instruction) => instruction.getName());
  };
  expect(seen('Scene3D::Model3DObject')).toEqual(['Scene3D::Model3DObject::SetCrossfadeDuration']);
  expect(seen('Scene3D::Cube3DObject').map((type) => type.split('::').at(-1))).toEqual([
    'SetFaceVisibility',
    'SetFaceResource',
    'SetTint',
    'FaceVisibility',
  ]);
});
